#pragma once

#include "core/LockCounter.h"
#include "elements/powerups/AbstractPowerUp.h"
#include "engine/input/Pointer.h"

namespace Gemvale::Core::PowerUps {

// Waits for the player to tap a cell and does its work there. Meanwhile the board takes no swipes.
class AbstractTouchablePowerUp : public AbstractPowerUp {
public:
    Engine::Ref<Match3BoardPiece> selectedBoardPiece;

    void Select() override;
    void Deselect() override;
    void Cancel() override;

    virtual void OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer& touchInfo);
    virtual bool IsValidBoardPiece(Match3BoardPiece* boardPiece);

    void ChangeInputsToBoard();
    void ChangeInputsToTiles();
    void HandleOnTapGestureRecognized(const Engine::Pointer& eventData);

protected:
    static bool CanBeHit(const DefaultTile* tile);
    void HandleFinishUsePowerUp();

private:
    Match3Engine::LockHold dragHold;  // while it waits

    BOOST_DESCRIBE_CLASS(AbstractTouchablePowerUp, (AbstractPowerUp), (), (), ())
};

}  // namespace Gemvale::Core::PowerUps

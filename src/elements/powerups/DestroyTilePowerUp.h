/*
 * Declares a tool that keeps the tapped tile for itself, destroys it in Execute and then lets the
 * base class carry on.
 */
#pragma once

#include "elements/powerups/AbstractTouchablePowerUp.h"

namespace Gemvale::Core::PowerUps {

// The hammer: smashes the tapped tile.
class DestroyTilePowerUp : public AbstractTouchablePowerUp {
public:
    // Set on each accepted tap, from the tile in the tapped cell.
    Engine::Ref<DefaultTile> tileToDestroy;

    void Execute(Engine::Action finishCallback) override;
    void OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer& touchInfo) override;
    bool IsValidBoardPiece(Match3BoardPiece* boardPiece) override;

    virtual void DestroySelectedTile();

private:
    BOOST_DESCRIBE_CLASS(DestroyTilePowerUp, (AbstractTouchablePowerUp), (), (), ())
};

}  // namespace Gemvale::Core::PowerUps

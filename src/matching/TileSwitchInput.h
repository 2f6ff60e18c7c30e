#pragma once

#include "matching/AbstractTileInput.h"

namespace Gemvale::Core::Input {

// Swaps tiles by a swipe, or by a tap on one and a tap on its neighbour.
class TileSwitchInput : public AbstractTileInput {
public:
    bool switchEnabled = true;  // by swipes
    bool tapEnabled = true;
    Engine::Ref<Engine::Camera> cam;  // draws the board

    // Of the last swipe; tiles that go off in a direction turn by it.
    TileMoveDirection LastDragMoveDirection() const { return lastDragMoveDirection; }

    void OnDragGesture(const Engine::Pointer& data) override;
    void OnTapGesture(const Engine::Pointer& data) override;

    // The cell under a point of the screen, or none.
    Match3BoardPiece* GetBoardPieceAt(Engine::Vector3 screenPosition) const;
    static TileMoveDirection GetTileMoveDirection(Engine::Vector2 swipe);

protected:
    Engine::Ref<DefaultTile> tapSelectedTile;  // it has a frame for as long
    TileMoveDirection lastDragMoveDirection = TileMoveDirection::Left;

private:
    void EndChoice();
    DefaultTile* TileAt(Engine::Vector2 screenPosition) const;
    bool IsAllowed(DefaultTile* tile, DefaultTile* destination, TileMoveDirection direction) const;

    BOOST_DESCRIBE_CLASS(TileSwitchInput, (AbstractTileInput), (switchEnabled, tapEnabled, cam), (), ())
};

// Listens to the board's gestures and does nothing: for scenes that only show a board.
class TileTapInput : public AbstractTileInput {
public:
    void OnDragGesture(const Engine::Pointer&) override {}
    void OnTapGesture(const Engine::Pointer&) override {}

protected:
    Engine::Ref<DefaultTile> tapSelectedTile;

private:
    BOOST_DESCRIBE_CLASS(TileTapInput, (AbstractTileInput), (), (), ())
};

}  // namespace Gemvale::Core::Input

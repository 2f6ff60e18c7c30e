/*
 * Implements a coloured tile that stays fixed under a cover. It gets its colour before the base
 * initialisation, then loses its ability to move. Each hit goes through the base class, and the
 * one that brings health to 0 spawns a normal tile of the same colour in the same cell.
 */
#include "content/tiles/QP_BlockerTiles.h"

#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/level/LevelEndHold.h"
#include "board/spawning/BoardDataProvider.h"
#include "elements/Match3BoardPiece.h"
#include "engine/objects/Routine.h"
#include "engine/register/Register.h"

REGISTER_CLASS(QP_LayeredBlockerTile)
REGISTER_CLASS(QP_NormalTileBlockerTile)

void QP_NormalTileBlockerTile::InitComponent(bool forceInit) {
    if (TileColor() == TileColorType::None) ChooseColor();
    QP_DefaultTile::InitComponent(forceInit);
    SetMoveEnabled(false);
    SetIsUserMoveable(false);
}

void QP_NormalTileBlockerTile::ChooseColor() {
    TileColorType chosen = currentColor;
    // A colour set in the level data wins; without a board or provider it stays None.
    if (chosen == TileColorType::None && Board() && Board()->Provider())
        chosen = Board()->Provider()->GetRandomColorWithProbabilityInBoard();
    SetTileColor(chosen);
}

bool QP_NormalTileBlockerTile::CanBeCombined() const {
    return QP_DefaultTile::CanBeCombined() && health == 0;
}

void QP_NormalTileBlockerTile::Hit() {
    // Keeps the level from ending until 0.3 seconds after the hit, so the freed tile is in place
    // before the level can finish.
    const auto endHold = std::make_shared<LevelEndHold>(this);
    QP_DefaultTile::Hit();
    if (health == 0) {
        raiseEventTileDestroyed = true;  // a tile is set free, none has gone: the neighbours don't notice
        const Match3BoardPiece* cell = BoardPiece();
        Match3BoardRenderer* renderer = cell && Board() ? Board()->BoardRenderer() : nullptr;
        if (renderer) {
            const BoardCoord place = cell->BoardPosition();
            renderer->SpawnSpecificTileAt(place.row, place.col, TileType::NORMAL, TileColor(), {}, false, false, false,
                                          false);
        }
    }
    Engine::After(this, 0.3f, [endHold] { endHold->Release(); });
}

/*
 * Plays the movements of swapped and joined tiles, mostly in routines that go on over many frames.
 * The routines keep tiles and cells as references, since either may change during a wait. The swap
 * with a userFired flag and CombineTiles also hold the board's stability and hand both cells to a
 * callback at the end. The plain swap runs two separate slides and reports when both are over. A
 * routine calls back even if its tile couldn't move, so whoever waits for it can go on.
 */
#include "board/level/BoardAnimations.h"

#include "board/level/StabilityHold.h"
#include "elements/DefaultTile.h"
#include "elements/ElementHold.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"

namespace Gemvale::Core {

REGISTER_CLASS(BoardAnimations)

namespace {

DefaultTile* TileOf(Match3BoardPiece* cell) {
    return cell ? cell->Tile() : nullptr;
}

// Whether a tile may leave this cell, or another one come to it.
bool IsFree(const Match3BoardPiece* cell) {
    return cell && !cell->IsRetained() && !(cell->Tile() && cell->Tile()->IsDestroying());
}

// Works with local positions, so tile and cell need parents that are placed alike. Without a tile
// nothing moves and a default tween comes back; the cell must not be null.
Engine::Tween MoveTo(DefaultTile* tile, const Match3BoardPiece* cell, float seconds, Engine::Ease ease) {
    return tile ? Engine::MoveLocal(tile->Host(), cell->LocalPosition(), seconds).SetEase(ease) : Engine::Tween();
}

}  // namespace

void BoardAnimations::SwitchTiles(Match3BoardPiece* src, Match3BoardPiece* dst, bool userFired,
                                  AnimFinished onAnimFinished) {
    Engine::StartRoutine(this, Switch(src, dst, userFired, std::move(onAnimFinished)));
}

Engine::Routine BoardAnimations::Switch(Cell src, Cell dst, bool userFired, AnimFinished onAnimFinished) {
    StabilityHold busy(this);
    // The tiles are noted before the started event, whose listeners might change the cells.
    const Engine::Ref<DefaultTile> srcTile = TileOf(src);
    const Engine::Ref<DefaultTile> dstTile = TileOf(dst);
    if (srcTile) srcTile->SetIsTileSwitchingFrom(true);
    if (dstTile) dstTile->SetIsTileSwitchingFrom(true);
    RaiseOnSwitchAnimationStarted(srcTile, dstTile, userFired);
    ElementHold srcHold(src, this);
    ElementHold dstHold(dst, this);

    // A tile that can't change places is brought back into its own.
    const bool srcFree = IsFree(src) && src->Tile() == srcTile;
    // Each cell must still hold the tile noted at the start. An empty cell that isn't retained
    // counts as free too, so a single tile can move into it.
    const bool dstFree = IsFree(dst) && dst->Tile() == dstTile;
    Engine::Tween srcMove, dstMove;
    // The two trade places only if both are free. If just src is free, its tile is sent to src
    // itself and the other gets no movement.
    if (srcFree) srcMove = MoveTo(srcTile, dstFree ? dst : src, switchAnimationDuration, switchTilesEasetype);
    if (dstFree) dstMove = MoveTo(dstTile, srcFree ? src : dst, switchAnimationDuration, switchTilesEasetype);
    co_await Engine::Until([srcMove, dstMove] { return srcMove.IsDone() && dstMove.IsDone(); });

    // Everything is released before the callback, in which the caller changes the grid. The
    // finished event comes last, so its listeners run after that change.
    busy.Release();
    srcHold.Release();
    dstHold.Release();
    onAnimFinished(this, src, dst, userFired);
    RaiseOnSwitchAnimationFinished(srcTile, dstTile, userFired);
}

void BoardAnimations::SwitchTiles(Match3BoardPiece* src, Match3BoardPiece* dst, Engine::Action OnTilesSwitched) {
    const Engine::Ref<DefaultTile> srcTile = TileOf(src);
    const Engine::Ref<DefaultTile> dstTile = TileOf(dst);
    RaiseOnSwitchAnimationStarted(srcTile, dstTile, true);
    // Both slides get a copy of this action but share one counter: the first arrival takes it from
    // 2 to 1 and returns, the second takes it to 0 and reports.
    const Engine::Action arrived(this, [this, srcTile, dstTile, OnTilesSwitched, left = std::make_shared<int>(2)] {
        if (--*left > 0) return;
        RaiseOnSwitchAnimationFinished(srcTile, dstTile, true);
        OnTilesSwitched();
    });
    SwitchTile(srcTile, dst, arrived);
    SwitchTile(dstTile, src, arrived);
}

void BoardAnimations::SwitchTile(DefaultTile* tile, Match3BoardPiece* piece, Engine::Action OnSwitched) {
    Engine::StartRoutine(this, SlideTile(tile, piece, std::move(OnSwitched)));
}

Engine::Routine BoardAnimations::SlideTile(Engine::Ref<DefaultTile> tile, Cell piece, Engine::Action OnSwitched) {
    // A tile that is missing or may not go skips the movement but still calls back; otherwise the
    // counter of the plain swap would not reach 0.
    if (tile && tile->CanSwitchTo(piece)) {
        const ElementHold hold(piece, this);
        tile->SetIsTileSwitchingFrom(true);
        co_await MoveTo(tile, piece, switchAnimationDuration, switchTilesEasetype);
        // The tile may have gone during the wait.
        if (tile) tile->SetIsTileSwitchingFrom(false);
    }
    OnSwitched();
}

void BoardAnimations::CombineTiles(Match3BoardPiece* src, Match3BoardPiece* dst, bool userFired,
                                   AnimFinished onAnimFinished) {
    Engine::StartRoutine(this, Combine(src, dst, userFired, std::move(onAnimFinished)));
}

Engine::Routine BoardAnimations::Combine(Cell src, Cell dst, bool userFired, AnimFinished onAnimFinished) {
    StabilityHold busy(this);
    // Entry 0 is the tile that moves, entry 1 the one that stays; either may be null.
    const TileList tiles{TileOf(src), TileOf(dst)};
    RaiseOnCombineTilesForComboStarted(tiles, dst);
    for (const auto& tile : tiles) {
        if (tile) tile->SetIsTileCombining(true);
    }
    ElementHold srcHold(src, this);
    ElementHold dstHold(dst, this);

    Engine::Tween move;
    if (IsFree(src) && src->Tile() == tiles[0]) {
        // If the target is held or has another tile by now, the source tile settles back in its
        // own cell.
        const bool dstFree = IsFree(dst) && dst->Tile() == tiles[1];
        move = MoveTo(tiles[0], dstFree ? dst : src, switchAnimationDuration, combineTilesEasetype);
    }
    co_await move;

    // The cells are let go before the event, the stability only after it, so listeners run while
    // the board still counts as busy. The callback comes after both.
    srcHold.Release();
    dstHold.Release();
    RaiseOnCombineTilesForComboFinished(tiles, dst);
    busy.Release();
    onAnimFinished(this, src, dst, userFired);
}

void BoardAnimations::CombineTilesForComboInPiece(const TileList& tiles, Match3BoardPiece* dstBoardPiece,
                                                  Engine::Action /*onAnimFinished*/) {
    RaiseOnCombineTilesForComboStarted(tiles, dstBoardPiece);
    for (const auto& tile : tiles) {
        // A tile whose cell doesn't allow its destruction stays in place and keeps its move
        // setting.
        if (!tile || !tile->BoardPiece() || !tile->BoardPiece()->AllowTileDestroy()) continue;
        tile->SetMoveEnabled(false);
        // Nothing waits for these tweens; the method returns as soon as they have been started.
        MoveTo(tile, dstBoardPiece, combineAnimationDuration, combineTilesForComboEasetype);
    }
}

void BoardAnimations::MoveTileForCombo(DefaultTile* tile, Match3BoardPiece* resultPiece, Engine::Action OnComplete) {
    Engine::StartRoutine(this, GatherTile(tile, resultPiece, std::move(OnComplete)));
}

// The rule that waits for its tiles is also told of one that was lost on the way.
Engine::Routine BoardAnimations::GatherTile(Engine::Ref<DefaultTile> tile, Cell resultPiece,
                                            Engine::Action OnComplete) {
    if (tile && resultPiece) {
        // Shrinking and flight take equally long, so waiting for the flight covers both. The
        // flight uses world positions, so here tile and cell need not share a parent.
        Engine::ScaleTo(tile->Host(), 0.2f, moveTimeForCombineTile);
        co_await Engine::MoveWorld(tile->Host(), resultPiece->Host()->Position(), moveTimeForCombineTile)
            .SetEase(CombineEaseCurve);
    }
    if (tile) tile->CombineTileFinish(true);
    OnComplete();
}

void BoardAnimations::RaiseOnSwitchAnimationStarted(DefaultTile* src, DefaultTile* dst, bool userFired) {
    onSwitchAnimationStarted(this, src, dst, userFired);
}
void BoardAnimations::RaiseOnSwitchAnimationFinished(DefaultTile* src, DefaultTile* dst, bool userFired) {
    onSwitchAnimationFinished(this, src, dst, userFired);
}
void BoardAnimations::RaiseOnCombineTilesForComboStarted(const TileList& tiles, Match3BoardPiece* target) {
    onCombineTilesForComboStarted(this, tiles, target);
}
void BoardAnimations::RaiseOnCombineTilesForComboFinished(const TileList& tiles, Match3BoardPiece* target) {
    onCombineTilesForComboFinished(this, tiles, target);
}

}  // namespace Gemvale::Core

/*
 * Turns the moves or seconds left over into new tiles and then destroys these one after the other.
 * A single routine does both: it replaces normal tiles at random, paying a move or a second for
 * each, and gathers the new ones in TilesToDestroy, behind the specials already on the board if
 * DestroyAllCombos is set. The end comes from the routine or from a stable board, whichever is
 * first, and AutoFinish lets only one of them through.
 */
#include "board/level/ExtraMovesWinExtraAction.h"

#include <cmath>

#include "board/conditions/MoveLoseCondition.h"
#include "board/conditions/TimeLoseCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/level/StabilityChecker.h"
#include "board/spawning/TileSpawnRule.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(ExtraMovesWinExtraAction)

namespace {

bool IsSpecial(const DefaultTile* tile) {
    switch (tile->TileType()) {
        case Types::TileType::SPECIAL_ROW:
        case Types::TileType::SPECIAL_COLUMN:
        case Types::TileType::SPECIAL_BOMB:
        case Types::TileType::SPECIAL_BOMB_COLOR:
            return true;
        default:
            return false;
    }
}

}  // namespace

void ExtraMovesWinExtraAction::Init() {
    WinExtraAction::Init();
    TilesToDestroy.clear();
    if (TileSpawnRule) TileSpawnRule->boardData = BoardData::Current();
}

bool ExtraMovesWinExtraAction::IsValid(AbstractLoseCondition* loseCondition) {
    return loseCondition &&
           (Engine::As<MoveLoseCondition>(loseCondition) || Engine::As<TimeLoseCondition>(loseCondition));
}

int ExtraMovesWinExtraAction::GetTilesToSpawnCount(AbstractLoseCondition* loseCondition) {
    if (const auto* moves = Engine::As<MoveLoseCondition>(loseCondition)) return moves->MovesLeft();
    // Only whole seconds count: 12.8 left gives 12 tiles.
    if (const auto* time = Engine::As<TimeLoseCondition>(loseCondition)) return int(std::floor(time->TimeLeft()));
    return 0;
}

void ExtraMovesWinExtraAction::SubstractMove(AbstractLoseCondition* loseCondition) {
    if (auto* time = Engine::As<TimeLoseCondition>(loseCondition)) {
        time->SetTimeLeft(time->TimeLeft() - 1);
    } else {
        // Reached for whatever isn't a time condition, so IsValid has to be asked first.
        loseCondition->NewMove();
    }
}

void ExtraMovesWinExtraAction::DoActions(Finished) {
    if (!IsValid(LoseCondition) || !TileSpawnRule) {
        AutoFinish();
        return;
    }
    LoseCondition->Pause(false);
    Engine::StartRoutine(this, DoActionsCoroutine());
}

Engine::Routine ExtraMovesWinExtraAction::DoActionsCoroutine() {
    const Engine::Ref<BoardData> board = BoardData::Current();
    BoardPieceList cells;
    board->ApplyActionToAll([&](Match3BoardPiece* cell) {
        DefaultTile* tile = cell ? cell->Tile() : nullptr;
        if (!tile || !tile->IsDestructible()) return;
        if (tile->TileType() == Types::TileType::NORMAL) cells.push_back(cell);
        if (DestroyAllCombos && IsSpecial(tile)) TilesToDestroy.push_back(tile);
    });

    // The count is read once, and left falls only when a tile has been placed, so a cell that is
    // passed over costs nothing. With 5 moves and 3 cells, at most 3 tiles appear.
    for (int left = GetTilesToSpawnCount(LoseCondition); left > 0 && !cells.empty();) {
        const int index = Engine::Random::Int(0, int(cells.size()));
        const Engine::Ref<Match3BoardPiece> cell = cells[index];
        // A chosen cell leaves the list, so it isn't drawn twice.
        cells.erase(cells.begin() + index);
        const Engine::Ref<DefaultTile> old = cell ? cell->Tile() : nullptr;
        // One that can't go would stay below the new tile.
        if (!cell || (old && !old->CanBeDestroyed(this))) continue;
        DefaultTile* tile = TileSpawnRule->SpawnNewTile(false, nullptr, nullptr);
        if (!tile) break;
        board->BoardRenderer()->AttachTileToBoardAt(cell, tile);
        // The old tile had to be noted before the attach, which puts the new one in the cell.
        if (old) old->Destroy(this, true, ShowRemovedTileDestroyEffect);
        TilesToDestroy.push_back(tile);
        SubstractMove(LoseCondition);
        left--;
        co_await Engine::Seconds(TimeBetweenSpawns);
    }

    // Worked out now, because the loop below empties the list.
    const bool waitForBoard = WaitForStableBoardToFinish && !TilesToDestroy.empty();
    if (waitForBoard)
        StabilityChecker::Instance()->OnStableBoard.Add(this, &ExtraMovesWinExtraAction::HandleOnStableBoard);
    while (!TilesToDestroy.empty()) {
        const Engine::Ref<DefaultTile> tile = TilesToDestroy.front();
        // An earlier destruction may have taken this tile already; then the long wait is skipped.
        if (tile && !tile->IsDestroying()) {
            tile->Destroy(this);
            co_await Engine::Seconds(TimeBetweenDestroys);
        }
        // The entry goes only after the wait, so a board that becomes stable meanwhile doesn't end
        // the action before the last tile has had its time.
        TilesToDestroy.erase(TilesToDestroy.begin());
        co_await Engine::NextFrame();
    }
    // Sets a limit to the waiting, in case no stable board is reported.
    if (waitForBoard) co_await Engine::Seconds(AutoFinishTime);
    AutoFinish();
}

void ExtraMovesWinExtraAction::HandleOnStableBoard() {
    StabilityChecker::Instance()->OnStableBoard.Remove(this, &ExtraMovesWinExtraAction::HandleOnStableBoard);
    // The handler listens for one report only. If tiles are left at that point, the end is up to
    // the routine.
    if (TilesToDestroy.empty()) AutoFinish();
}

void ExtraMovesWinExtraAction::AutoFinish() {
    // The exchange returns the old value: false for the first caller, who finishes, and true for a
    // later one, who does nothing.
    if (!std::exchange(ProcessFinished, true)) Finish(FinishCallback);
}

}  // namespace Gemvale::Core::Data

/*
 * Turns a match into one special tile on one of its cells. RaiseMatchActions runs the base actions
 * on the first try, picks the cell and starts one of two routines: either the tiles are moved to
 * that cell, or they are destroyed where they lie. If the cell is unfit, the match is noted in
 * waitingMatches and has to be raised again by the caller; the fifth failed try destroys it
 * without a special tile. Both routines keep a stability hold and the target cell until the new
 * tile has been dealt with. Derived rules name that tile in GetTileForCombo.
 */
#include "matching/rules/MatchRuleComboBase.h"

#include <algorithm>

#include "board/conditions/AbstractWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/level/BoardAnimations.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/level/StabilityHold.h"
#include "elements/DefaultTile.h"
#include "elements/ElementHold.h"
#include "elements/Match3BoardPiece.h"
#include "elements/Move.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(MatchRuleComboBase)

namespace {

// A cell is only briefly unfit for the new tile. A match that finds none this often is destroyed without one.
constexpr int maxRoundsWithoutPiece = 5;

bool IsWantedByGoal(const DefaultTile* tile) {
    AbstractWinCondition* goal = Match3BoardGameLogic::Instance()->CurrentWinCondition();
    AbstractWinCondition* wanting = nullptr;
    // Without a current goal nothing is wanted. The call needs the variable for its third
    // argument, but its value is not used.
    return goal && goal->ContainsTileOf(tile->TileType(), tile->TileColor(), wanting);
}

}  // namespace

void MatchRuleComboBase::Init(bool /*forceInit*/) {}

bool MatchRuleComboBase::CheckRuleEnabled() {
    initialized = true;
    // The level's setting alone decides; active is not read here, so a derived rule that depends
    // on it must test it itself.
    return AreCombosEnabled();
}

// Tells how many rounds this match has waited and forgets it: one noted with 2 gives 2 and leaves
// the list, an unknown one gives 0. The caller must note it again if it still has to wait.
int MatchRuleComboBase::TakeRoundsWaited(const TileList& tileList) {
    int rounds = 0;
    std::erase_if(waitingMatches, [&](const WaitingMatch& match) {
        // Compared without regard to order, as the same match may be handed over with its tiles in
        // another sequence.
        const bool isSame =
            std::is_permutation(tileList.begin(), tileList.end(), match.tiles.begin(), match.tiles.end());
        if (isSame) rounds = match.rounds;
        // A match that has lost a tile cannot come back as it was, so its entry goes too and the
        // list does not fill up.
        return isSame || std::any_of(match.tiles.begin(), match.tiles.end(), [](const auto& tile) { return !tile; });
    });
    return rounds;
}

void MatchRuleComboBase::RaiseMatchActions(const TileList& tileList, bool avoidSpecials, bool /*destroyTileList*/) {
    const int roundsBefore = TakeRoundsWaited(tileList);
    // Only on the first try, or a waiting match would set off the base actions and the event again
    // each round.
    if (roundsBefore == 0) {
        MatchRulePoints::RaiseMatchActions(tileList, avoidSpecials, false);
        OnMatchComboCreated(this);
    }
    Match3BoardPiece* resultPiece = GetBoardPieceForAction(tileList);
    // An overlapping match may have taken the tile, and the next one may stand there already.
    const bool isStillThere = resultPiece && resultPiece->Tile() &&
                              std::find(tileList.begin(), tileList.end(), resultPiece->Tile()) != tileList.end();
    if (!isStillThere || resultPiece->IsRetained() || !CheckTileAvailability(resultPiece->Tile())) {
        // The failed tries store 1, 2, 3 and 4. On the fifth, roundsBefore is 4, and 4 + 1 is no
        // longer below 5.
        if (roundsBefore + 1 < maxRoundsWithoutPiece) {
            waitingMatches.push_back({tileList, roundsBefore + 1});
        } else {
            Engine::StartRoutine(this, AsyncTileDestroy(tileList, {}));
        }
        return;
    }
    BoardAnimations* animations = Match3BoardGameLogic::Instance()->boardAnimations;
    // Without animations the match must take the first routine, which can do without them; the
    // second reads its durations from them.
    if (!animations || animations->CanCombineTiles(tileList)) {
        Engine::StartRoutine(this, CombineAndSpawnSpecial(tileList, resultPiece));
    } else {
        Engine::StartRoutine(this, DestroyAndSpawnSpecial(tileList, resultPiece));
    }
}

Engine::Routine MatchRuleComboBase::CombineAndSpawnSpecial(TileList tileList,
                                                           Engine::Ref<Match3BoardPiece> resultPiece) {
    StabilityHold busy(this);
    if (DefaultTile* target = resultPiece->Tile()) {
        target->SetWorldPosition(target->WorldPosition() - Engine::Vector3(0, 0, 0.1f));
    }
    std::vector<ElementHold> piecesInMatch;
    piecesInMatch.push_back(ElementHold::Retaining(resultPiece, this));

    // The first tile speaks for the whole match, and is asked before any of them goes.
    const bool isWanted = IsWantedByGoal(tileList.front().Readable());
    TileList gathering;
    for (const auto& tile : tileList) {
        if (!tile) continue;
        if (!tile->CanBeCombined()) {
            tile->Destroy(this);
            continue;
        }
        // Before its tile goes, or it is refilled at once, and another match that needs the same cell builds upon it.
        piecesInMatch.emplace_back(tile->BoardPiece(), this);
        if (!tile->CombineTile(this)) continue;
        BoardAnimations* animations = Match3BoardGameLogic::Instance()->boardAnimations;
        if (isWanted || !animations) {
            tile->CombineTileFinish(true);  // it flies to the display of the goal instead
        } else {
            gathering.push_back(tile);
            animations->MoveTileForCombo(tile, resultPiece, {});
        }
    }
    const auto isOnItsWay = [](const auto& tile) { return tile && tile->IsTileCombining(); };
    // A tile that has vanished or stopped combining counts as arrived, so a lost one cannot hold
    // up the rest. With SpawnSpecialInmediate nobody is waited for.
    while (!SpawnSpecialInmediate && std::any_of(gathering.begin(), gathering.end(), isOnItsWay)) {
        co_await Engine::NextFrame();
    }
    ElementHold(SpawnNewTileIn(tileList, resultPiece), this).Release();  // who waits for its cell hears of it
    // Only after the special tile has been placed, or the target cell could be refilled first.
    piecesInMatch.clear();
    busy.Release();
}

Engine::Routine MatchRuleComboBase::DestroyAndSpawnSpecial(TileList tileList,
                                                           Engine::Ref<Match3BoardPiece> resultPiece) {
    StabilityHold busy(this);
    ElementHold building = ElementHold::Retaining(resultPiece, this);

    const Engine::Ref<BoardAnimations> animations = Match3BoardGameLogic::Instance()->boardAnimations;
    const bool isWanted = IsWantedByGoal(tileList.front().Readable());
    // Only the target cell is held here; this routine takes no hold on the cells of the other
    // tiles.
    DestroyTiles(tileList, true);
    if (SpawnSpecialInmediate) SpawnNewTileIn(tileList, resultPiece);
    // Skipped only if the goal wants the tiles and the flag is off; the special tile then follows
    // at once.
    if (WaitForCombineAnimWithTargetTiles || !isWanted) co_await Engine::Seconds(animations->combineAnimationDuration);
    if (!SpawnSpecialInmediate) SpawnNewTileIn(tileList, resultPiece);
    co_await Engine::Seconds(animations->delayBetweenCombineAndUnlockSources);
    building.Release();
    busy.Release();
}

bool MatchRuleComboBase::CanBeCombined(DefaultTile* TileA, DefaultTile* TileB) {
    return TileA->CanCombineWith(TileB) && TileB->CanCombineWith(TileA);
}

void MatchRuleComboBase::CombineTilesIn(const TileList& tileList, Match3BoardPiece* resultPiece) {
    if (BoardAnimations* animations = Match3BoardGameLogic::Instance()->boardAnimations) {
        animations->CombineTilesForComboInPiece(tileList, resultPiece, {});
    }
}

void MatchRuleComboBase::DestroyTiles(const TileList& tileList, bool useEffect) {
    for (const auto& tile : tileList) {
        // A tile may already be going because of another match, and must not be destroyed a second
        // time.
        if (tile && !tile->IsDestroying()) tile->Destroy(this, false, useEffect);
    }
}

DefaultTile* MatchRuleComboBase::SpawnNewTileIn(const TileList& tileList, Match3BoardPiece* resultPiece) {
    // Null if the rule spawns nothing, there is no cell, or GetTileForCombo has no tile, which is
    // what the base version answers. OnMatchComboAttached is raised only for a tile that was
    // placed.
    DefaultTile* tile = ShouldSpawnNewTile && resultPiece ? GetTileForCombo(tileList) : nullptr;
    if (!tile) return nullptr;
    PutNewTileOn(resultPiece, tile, true);
    OnMatchComboAttached(tile);
    return tile;
}

DefaultTile* MatchRuleComboBase::GetTileForCombo(const TileList& /*tileList*/) {
    return nullptr;
}

Match3BoardPiece* MatchRuleComboBase::GetBoardPieceForAction(const TileList& tileList) {
    if (tileList.empty()) return nullptr;
    Match3BoardPiece* moved = GetBoardPieceMovedByInput(tileList);
    // The cell that the player acted on comes first; the default is asked only if no tile was
    // moved by input.
    return moved ? moved : GetBoardPieceDefaultForAction(tileList);
}

Match3BoardPiece* MatchRuleComboBase::GetBoardPieceMovedByInput(const TileList& tileList) {
    const auto moved =
        std::find_if(tileList.begin(), tileList.end(), [](DefaultTile* tile) { return tile && tile->movedByInput; });
    return moved == tileList.end() ? nullptr : (*moved)->BoardPiece();
}

Match3BoardPiece* MatchRuleComboBase::GetBoardPieceDefaultForAction(const TileList& tileList) {
    const auto fit = std::find_if(tileList.begin(), tileList.end(), IsOnPlainPiece);
    return fit == tileList.end() ? nullptr : (*fit)->BoardPiece();
}

bool MatchRuleComboBase::IsOnPlainPiece(DefaultTile* tile) {
    const Match3BoardPiece* piece = tile ? tile->BoardPiece() : nullptr;
    return piece && piece->boardPieceType == BoardPieceType::DEFAULT && tile->TileType() == Types::TileType::NORMAL &&
           !piece->IsRetained();
}

DefaultTile* MatchRuleComboBase::GetLastTile(const TileList& tilesList) {
    DefaultTile* last = nullptr;
    float lastTime = 0;
    for (DefaultTile* tile : tilesList) {
        // On equal times the later tile in the list wins: 0.2, 0.5, 0.5 gives the third. Tiles
        // without a movement are passed over, so the answer can be null.
        if (!tile || !tile->movement || tile->movement->deltaMoveTime < lastTime) continue;
        last = tile;
        lastTime = tile->movement->deltaMoveTime;
    }
    return last;
}

bool MatchRuleComboBase::CheckTileAvailability(DefaultTile* tile) {
    // A normal tile will do even while it is being destroyed, as it makes way for the new one
    // anyway; a special one must still be whole. The tile may not be null.
    return tile->TileType() == Types::TileType::NORMAL || !tile->IsDestroying();
}

}  // namespace Gemvale::Core::Finder

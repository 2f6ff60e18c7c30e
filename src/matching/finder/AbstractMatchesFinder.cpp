/*
 * Turns a stable board into destroyed matches and decides when a cascade has gone on too long.
 * Once the board is stable, FindMatches of the derived class fills matchAdvancedData, and
 * DestroyAllMatches hands each match to its rule and empties the list. While it works and until
 * the next fixed step it holds the board busy. Rounds without a tile that the player moved are
 * counted; past the limit, such matches are left standing.
 */
#include "matching/finder/AbstractMatchesFinder.h"

#include "board/grid/BoardData.h"
#include "board/grid/ConfigurationSets.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/grid/ReplaceChildren.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/level/StabilityChecker.h"
#include "elements/DefaultTile.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "matching/rules/MatchRulePoints.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(AbstractMatchesFinder)

void AbstractMatchesFinder::OnCreate() {
    Match3BoardRenderer::OnBoardStartedSetup.Add(this, &AbstractMatchesFinder::HandleOnBoardStartedSetup);
    if (const auto* points = GetInChildren<MatchRulePoints>()) minTiles = points->MinTiles;
}

void AbstractMatchesFinder::OnEnable() {
    if (auto* stability = StabilityChecker::Instance()) {
        stability->OnStableBoard.Add(this, &AbstractMatchesFinder::HandleOnStableBoard);
    }
}

void AbstractMatchesFinder::OnDisable() {
    if (!StabilityChecker::IsInstanceValid()) return;
    StabilityChecker::Instance()->OnStableBoard.Remove(this, &AbstractMatchesFinder::HandleOnStableBoard);
}

void AbstractMatchesFinder::OnDestroy() {
    Match3BoardRenderer::OnBoardStartedSetup.Remove(this, &AbstractMatchesFinder::HandleOnBoardStartedSetup);
}

BoardData* AbstractMatchesFinder::Board() const {
    return boardData;
}
void AbstractMatchesFinder::SetBoard(BoardData* value) {
    if (boardData != value) cascadeRounds = 0;
    boardData = value;
}
Data::MatchRuleSet* AbstractMatchesFinder::MatchRulesSet() const {
    return matchRulesSet;
}
void AbstractMatchesFinder::SetMatchRulesSet(Data::MatchRuleSet* value) {
    matchRulesSet = value;
}

void AbstractMatchesFinder::HandleOnBoardStartedSetup(Match3BoardRenderer* /*renderer*/) {
    if (const auto* logic = Match3BoardGameLogic::Instance()) boardData = logic->CurrentBoardData();
}

void AbstractMatchesFinder::HandleOnStableBoard() {
    if (FindMatches()) DestroyAllMatches(true);
}

void AbstractMatchesFinder::BeginCascade(bool evenAfterCut) {
    // A count that has reached the limit stays there, so that cascades remain off; evenAfterCut
    // sets it back as well.
    if (cascadeRounds < MostCascadeRounds || evenAfterCut) cascadeRounds = 0;
    OnCascadeBegun();
}

// Chance ends every cascade long before, unless the level leaves it no choice: one colour alone, say. On such a board
// only the player's own matches go from then on.
bool AbstractMatchesFinder::CutsCascadeShort() {
    const bool isPlayers = std::ranges::any_of(matchAdvancedData, [](const auto& match) {
        return std::ranges::any_of(match->tiles, [](const auto& tile) { return tile && tile->movedByInput; });
    });
    // The round that takes the count from 99 to 100 logs the error and is still destroyed. From
    // the next round on, matches without a tile the player moved are cut, and the player's own
    // pass without lowering the count.
    if (cascadeRounds == MostCascadeRounds) return !isPlayers;
    cascadeRounds = isPlayers ? 0 : cascadeRounds + 1;
    if (cascadeRounds == MostCascadeRounds)
        Engine::Log::Error("[AbstractMatchesFinder] The board's matches never end: see the colours that it spawns");
    return false;
}

std::shared_ptr<MatchData> AbstractMatchesFinder::CollectNewFoundMatch(const TileList& matchedTiles,
                                                                       MatchRuleBase* rule) {
    UpdateMatchCount(matchedTiles);
    matchAdvancedData.push_back(std::make_shared<MatchData>(matchedTiles, rule));
    return matchAdvancedData.back();
}

void AbstractMatchesFinder::DestroyAllMatches(bool avoidSpecials) {
    if (!matchAdvancedData.empty() && CutsCascadeShort()) matchAdvancedData.clear();
    if (matchAdvancedData.empty()) return;
    StabilityHold busy(this);
    // Rules may change the list while they act, so the size is read anew each time and the match
    // is held by a pointer of its own.
    for (std::size_t i = 0; i < matchAdvancedData.size(); i++) {
        const std::shared_ptr<MatchData> match = matchAdvancedData[i];
        if (!match->rule || match->tiles.empty()) continue;
        for (const auto& tile : match->tiles) {
            // Set before the rule acts, so that the tile already knows its match by then.
            if (tile) tile->destroyMatch = match;
        }
        match->rule->RaiseMatchActions(match->tiles, avoidSpecials, true);
    }
    matchAdvancedData.clear();
    // The hold moves into the routine; if it ended with this method, the board could count as
    // stable within the same step.
    Engine::StartRoutine(this, ReleaseOnNextStep(std::move(busy)));
    OnDestroyLastFoundMatches();
}

Engine::Routine AbstractMatchesFinder::ReleaseOnNextStep(StabilityHold busy) {
    co_await Engine::NextFixedStep();
    busy.Release();
}

void AbstractMatchesFinder::InitWith(AbstractMatchesFinder* other) {
    if (!other) return;
    boardData = other->boardData;
    // The copied list shares its MatchData objects with the other finder.
    matchAdvancedData = other->matchAdvancedData;
    rules = other->rules;
    matchRulesSet = other->matchRulesSet;
    ReplaceChildren(Host(), other->Host());
}

void AbstractMatchesFinder::RaiseOnBoardMatchesFound() {
    OnBoardMatchesFound(this);
}

}  // namespace Gemvale::Core::Finder

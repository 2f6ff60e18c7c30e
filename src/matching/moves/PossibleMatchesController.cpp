/*
 * Has the finder collect the moves of the board, cuts them down to one for each tile, and hands
 * out one of these through a ponderator. The searches go through FindPossibleMatches, which
 * rewrites both matchesData and the lists kept on the tiles. InitializeController has to run
 * first, as it supplies the finder.
 */
#include "matching/moves/PossibleMatchesController.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/grid/VZ3Utils.h"
#include "board/level/Match3BoardGameLogic.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"
#include "matching/finder/MatchesFinderByTiles.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(PossibleMatchesController)

std::shared_ptr<PossibleMatchData> PossibleMatchesController::MatchDataPonderator::GetBestMatch(
    const PossibleMatchList& matches) {
    // The order made by GetPonderatedMatches decides, since the first entry wins; an empty list
    // gives null.
    const PossibleMatchList candidates = GetPonderatedMatches(matches);
    return candidates.empty() ? nullptr : candidates.front();
}

std::shared_ptr<PossibleMatchData> PossibleMatchesController::RandomMatchPonderator::GetBestMatch(
    const PossibleMatchList& matches) {
    return VZ3Utils::GetRandomElement(matches);
}

PossibleMatchList PossibleMatchesController::BestMatchPonderator::GetPonderatedMatches(
    const PossibleMatchList& matches) {
    const auto rank = [](const auto& move) { return std::pair(move->IsSpecial(), move->GetBestMatch()->tiles.size()); };
    PossibleMatchList sorted = matches;
    std::stable_sort(sorted.begin(), sorted.end(), [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
    return sorted;
}

void PossibleMatchesController::InitializeController() {
    const auto* logic = Match3BoardGameLogic::Instance();
    AbstractMatchesFinder* finder = logic ? logic->MatchesFinder : nullptr;
    // While this is null, FindPossibleMatches returns the list emptied below, and
    // HasPossibleMatches is false.
    matchesFinder = finder ? Engine::As<MatchesFinderByTiles>(finder) : nullptr;
    matchesData.clear();
}

void PossibleMatchesController::Clean() {
    matchesData.clear();
}

bool PossibleMatchesController::HasPossibleMatches() {
    return !FindPossibleMatches().empty();
}

// The result refers to the member list, which the next search clears; copy it to keep it longer.
const PossibleMatchList& PossibleMatchesController::FindPossibleMatches() {
    // Without a board the list of the last search is given back unchanged.
    if (!matchesFinder || !matchesFinder->Board()) return matchesData;
    matchesData.clear();
    matchesFinder->FindPossibleMatches();
    matchesFinder->Board()->ApplyActionToAll([this](Match3BoardPiece* piece) {
        DefaultTile* tile = piece ? piece->Tile() : nullptr;
        if (!tile || tile->matchesFromTile.empty()) return;
        std::shared_ptr<PossibleMatchData> best;
        for (const auto& move : tile->matchesFromTile) {
            // Joined before the comparison, so that whole matches are compared and not their
            // parts. On equal size the later move wins: of sizes 3, 4 and 4, the third is kept.
            FilterMatches(*move);
            if (!best || move->GetBestMatch()->tiles.size() >= best->GetBestMatch()->tiles.size()) best = move;
        }
        // Replaced only after the loop that reads it. The tile and matchesData then share the same
        // move object.
        tile->matchesFromTile = {best};
        matchesData.push_back(best);
    });
    return matchesData;
}

void PossibleMatchesController::FilterMatches(PossibleMatchData& possibleMatch) {
    possibleMatch.matchesData = {matchesFinder->Join(possibleMatch.matchesData)};
}

std::shared_ptr<PossibleMatchData> PossibleMatchesController::GetFirstPossibleMatch() {
    FirstMatchPonderator ponderator;
    return GetPossibleMatchFromPonderator(&ponderator);
}

std::shared_ptr<PossibleMatchData> PossibleMatchesController::GetRandomPossibleMatch() {
    RandomMatchPonderator ponderator;
    return GetPossibleMatchFromPonderator(&ponderator);
}

std::shared_ptr<PossibleMatchData> PossibleMatchesController::GetBestPossibleMatch() {
    BestMatchPonderator ponderator;
    return GetPossibleMatchFromPonderator(&ponderator);
}

std::shared_ptr<PossibleMatchData> PossibleMatchesController::GetPossibleMatchFromPonderator(
    MatchDataPonderator* ponderator) {
    return GetPossibleMatchFromPonderator(ponderator, FindPossibleMatches());
}

std::shared_ptr<PossibleMatchData> PossibleMatchesController::GetPossibleMatchFromPonderator(
    MatchDataPonderator* ponderator, const PossibleMatchList& matches) {
    // A null ponderator ignores the given matches and searches the board again.
    // GetFirstPossibleMatch passes a ponderator of its own, so the calls don't go round in a
    // circle.
    return ponderator ? ponderator->GetBestMatch(matches) : GetFirstPossibleMatch();
}

}  // namespace Gemvale::Core::Finder

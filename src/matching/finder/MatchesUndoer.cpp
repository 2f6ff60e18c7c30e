#include "matching/finder/MatchesUndoer.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/grid/VZ3Utils.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/spawning/ProbabilisticBoardController.h"
#include "board/spawning/TileSpawnRule.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/View.h"
#include "engine/register/Register.h"
#include "matching/ControllerManager.h"
#include "matching/finder/AbstractMatchesFinder.h"
#include "matching/moves/BoardShuffleController.h"
#include "matching/moves/PossibleMatchesController.h"
#include "matching/rules/MatchRuleBase.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(MatchesUndoer)

namespace {

using Colors = std::vector<TileColorType>;

Colors Without(Colors colors, const Colors& unwanted) {
    std::erase_if(colors, [&unwanted](TileColorType color) {
        return std::find(unwanted.begin(), unwanted.end(), color) != unwanted.end();
    });
    return colors;
}

// Where so many neighbours all share one colour, a tile of that colour would make a match.
void RemoveShared(Colors& colors, const Colors& neighbours, std::size_t count) {
    if (neighbours.size() == count && std::equal(neighbours.begin() + 1, neighbours.end(), neighbours.begin())) {
        std::erase(colors, neighbours.front());
    }
}

int CountConnections(DefaultTile* tile, const TileList& others) {
    const TileList near = VZ3Utils::Get3x3DirectionalNeighborsTiles(tile, DirectionalDiection::None);
    return int(std::count_if(near.begin(), near.end(), [&others](const auto& one) {
        return std::find(others.begin(), others.end(), one) != others.end();
    }));
}

void LogMatch(const MatchData& match) {
    Debug::Log("[MatchesUndoer] Match of ", match.rule);
    for (const auto& tile : match.tiles) {
        const auto& sides = tile->matchCount;
        Debug::Log(tile->BoardPiece(), ": left ", sides[0], ", top ", sides[1], ", right ", sides[2], ", bottom ",
                   sides[3]);
    }
}

// The one whose farthest companion is nearest.
DefaultTile* MostCentral(const TileList& tiles) {
    DefaultTile* central = nullptr;
    float smallest = 0;
    for (const auto& tile : tiles) {
        float farthest = 0;
        for (const auto& other : tiles) {
            farthest = std::max(farthest, glm::distance(tile->WorldPosition(), other->WorldPosition()));
        }
        if (central && farthest >= smallest) continue;
        central = tile;
        smallest = farthest;
    }
    return central;
}

}  // namespace

void MatchesUndoer::UndoMatches(BoardData* board) {
    boardData = board;
    if (AbstractMatchesFinder* finder = Match3BoardGameLogic::Instance()->MatchesFinder) finder->SetBoard(board);
    if (!active) return;
    for (int pass = 0; pass < maxIterations && UndoFoundMatches(); pass++) {
    }
}

void MatchesUndoer::UndoMatchesAhead(BoardData* board) {
    AbstractMatchesFinder* finder = Match3BoardGameLogic::Instance()->MatchesFinder;
    if (!finder) return;
    BoardData* played = finder->Board();
    const bool checks = std::exchange(checkPossibleMatches, false);  // moves are looked for on the played one only
    UndoMatches(board);
    checkPossibleMatches = checks;
    finder->SetBoard(played);
}

bool MatchesUndoer::UndoFoundMatches() {
    AbstractMatchesFinder* finder = Match3BoardGameLogic::Instance()->MatchesFinder;
    if (!finder || !finder->FindMatches() || finder->matchAdvancedData.empty()) return false;
    std::vector<BoardPieceList> matches;
    for (const auto& match : finder->matchAdvancedData) {
        if (activateLogging) LogMatch(*match);
        matches.push_back(VZ3Utils::GetBoardPiecesFromTiles(match->tiles));
    }
    for (const BoardPieceList& cells : matches) UndoMatch(cells);
    // Rules look at what was found last, and those tiles are gone.
    finder->matchAdvancedData.clear();
    CheckPossibleMatch();
    return true;
}

void MatchesUndoer::UndoMatch(const BoardPieceList& boardPieces) {
    TileList candidates;
    for (const auto& cell : boardPieces) {
        DefaultTile* tile = cell ? cell->Tile() : nullptr;
        const bool isKnown = std::find(candidates.begin(), candidates.end(), tile) != candidates.end();
        if (!isKnown && IsCandidateTileToUndoMatch(tile)) candidates.push_back(tile);
    }
    if (candidates.empty()) return;
    const TileList chosen = SelectTilesToUndoMatch(candidates);
    if (activateLogging) {
        VZ3Utils::LogBoardPieces("[MatchesUndoer] Candidates:", VZ3Utils::GetBoardPiecesFromTiles(candidates));
        VZ3Utils::LogBoardPieces("[MatchesUndoer] Chosen:", VZ3Utils::GetBoardPiecesFromTiles(chosen));
    }
    for (const auto& tile : chosen) ChangeTile(tile);
}

bool MatchesUndoer::IsCandidateTileToUndoMatch(DefaultTile* tile) {
    if (!tile || tile->TileColor() == TileColorType::None || !tile->CanBeMatched()) return false;
    if (!respectLevelDesignConfig) return true;
    const auto& entries = tile->BoardPiece()->initialTileSpawnRule->ruleEntries;
    return std::any_of(entries.begin(), entries.end(), [](const RuleEntry& entry) {
        return (entry.randomColor || entry.spawnColor == TileColorType::None) && entry.initialGroup == -1;
    });
}

Colors MatchesUndoer::GetPossibleColorsForChanging(DefaultTile* tile) const {
    const auto* chances = boardData->ProbabilisticBoardController();
    Colors colors;
    for (const TileColorType color : VZ3Utils::GetAvailableColors()) {
        const bool isKnown = std::find(colors.begin(), colors.end(), color) != colors.end();
        if (isKnown || color == tile->TileColor()) continue;
        if (chances && chances->GetTileProbability(tile->TileType(), color) != 0) colors.push_back(color);
    }
    for (const auto direction :
         {TileMoveDirection::Left, TileMoveDirection::Top, TileMoveDirection::Right, TileMoveDirection::Bottom}) {
        RemoveShared(colors, VZ3Utils::GetNextColorsInDirection(tile, direction, 2), 2);
    }
    for (const auto direction : {DirectionalDiection::Horizontal, DirectionalDiection::Vertical}) {
        RemoveShared(colors, VZ3Utils::Get3x3DirectionalNeighborsColors(tile, direction, true), 2);
    }
    for (const auto corner : {TileCornerDirection::TopLeft, TileCornerDirection::TopRight,
                              TileCornerDirection::BottomRight, TileCornerDirection::BottomLeft}) {
        RemoveShared(colors, VZ3Utils::Get2x2SquareNeighborsColors(tile, corner), 3);
    }
    return colors;
}

// First those that touch most others of the match, until no two of the rest touch: of three in a line the middle one.
TileList MatchesUndoer::SelectTilesToUndoMatch(const TileList& matchTiles) {
    TileList candidates;
    for (const auto& tile : matchTiles) {
        if (!GetPossibleColorsForChanging(tile).empty()) candidates.push_back(tile);
    }
    TileList chosen;
    while (!candidates.empty()) {
        int most = -1;
        TileList best;
        for (const auto& tile : candidates) {
            const int connections = CountConnections(tile, candidates);
            if (connections < most) continue;
            if (connections > most) best.clear();
            most = connections;
            best.push_back(tile);
        }
        if (most <= 0 && !chosen.empty()) break;
        chosen.push_back(SelectTileForUndo(best));
        std::erase(candidates, chosen.back());
    }
    return chosen;
}

// Those with the fewest colours to choose from, and of them the one in the middle.
DefaultTile* MatchesUndoer::SelectTileForUndo(const TileList& tiles) const {
    TileList best;
    std::size_t fewest = 0;
    for (const auto& tile : tiles) {
        const std::size_t count = GetPossibleColorsForChanging(tile).size();
        if (!best.empty() && count > fewest) continue;
        if (count < fewest) best.clear();
        fewest = count;
        best.push_back(tile);
    }
    return MostCentral(best);
}

TileColorType MatchesUndoer::SelectColorToUndoMatch(DefaultTile* tileInMatch) {
    const Colors possible = GetPossibleColorsForChanging(tileInMatch);
    Colors preferred = Without(possible, VZ3Utils::Get3x3SquareNeighborsColors(tileInMatch));
    if (preferred.empty()) {
        const auto near = VZ3Utils::Get3x3DirectionalNeighborsColors(tileInMatch, DirectionalDiection::None, false);
        preferred = Without(possible, near);
    }
    return VZ3Utils::GetRandomElement(preferred.empty() ? possible : preferred);
}

void MatchesUndoer::ChangeTile(DefaultTile* tile) {
    Match3BoardPiece* cell = tile->BoardPiece();
    const TileColorType color = SelectColorToUndoMatch(tile);
    if (color == TileColorType::None) {
        Debug::LogError("Change of color not found. Match not undoed for tile in board piece ", cell);
        return;
    }
    Match3BoardRenderer* renderer = boardData->BoardRenderer();
    DefaultTile* changed =
        renderer->SpawnSpecificTileAt(cell->BoardPosition(), tile->TileType(), color, PropertiesData(), false, false);
    if (!changed) {
        changed = renderer->SpawnSpecificTileAt(cell->BoardPosition(), tile->TileType(), TileColorType::None);
        if (!changed) return;
        changed->SetTileColor(color);
    }
    changed->SetHealth(tile->Health());
    tile->SetInitialized(false);  // goals don't count it
    changed->InitComponent(true);
    if (changed->view) changed->view->PlayShowAnimation();  // with the others: the board may be on its way in already
}

void MatchesUndoer::CheckPossibleMatch() {
    if (!checkPossibleMatches) return;
    auto* moves = ControllerManager::Find<PossibleMatchesController>();
    if (!moves || moves->HasPossibleMatches()) return;
    Debug::LogError("[MatchesUndoer] THERE ISN'T POSSIBLE MATCH. RESHUFFLING!!");
    BoardPieceList cells;
    boardData->ApplyActionToAll([&](Match3BoardPiece* cell) {
        if (cell && IsCandidateTileToUndoMatch(cell->Tile())) cells.push_back(cell);
    });
    auto* shuffle = ControllerManager::Find<BoardShuffleController>();
    if (shuffle) shuffle->ReshuffleBoard(cells, true, false);
}

}  // namespace Gemvale::Core::Finder

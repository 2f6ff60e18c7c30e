/*
 * Turns two special tiles into one joint result, looked up in a table of type pairs. RuleCompleted
 * accepts a list whose first two tiles share a row or column and have a table row that yields
 * something. RaiseMatchActions then holds their cells, destroys both tiles and starts an effect or
 * puts a new tile on the cell of the tile that the player moved. The holds sit behind a shared
 * pointer, so that they outlive the call, and UnlockAfter drops them once the row's delay is over.
 */
#include "matching/rules/ComboMatchRuleTilesCombined.h"

#include <algorithm>

#include "board/grid/BoardData.h"
#include "board/spawning/BoardDataProvider.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/AbstractDestroyElementEffect.h"
#include "elements/tiles/ComboTileBase.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Finder {

REGISTER_CLASS(ComboTilesResult)
REGISTER_CLASS(ComboMatchRuleTilesCombined)

ComboMatchRuleTilesCombined::ComboMatchRuleTilesCombined() {
    WaitForCombineAnimWithTargetTiles = true;
    ShouldSpawnNewTile = true;
}

const ComboTilesResult* ComboMatchRuleTilesCombined::GetResultForCombination(Types::TileType type1,
                                                                             Types::TileType type2) const {
    // The order of the pair does not matter: a row for {A, B} answers (A, B) and (B, A). The first
    // fitting row wins, and rows with fewer than two types are passed over. The pointer leads into
    // listComboTilesCombination, so it is good only until that vector changes.
    const auto found = std::find_if(
        listComboTilesCombination.begin(), listComboTilesCombination.end(), [&](const ComboTilesResult& result) {
            const auto& types = result.tilesTypeToCombine;
            return types.size() >= 2 &&
                   ((types[0] == type1 && types[1] == type2) || (types[0] == type2 && types[1] == type1));
        });
    return found == listComboTilesCombination.end() ? nullptr : &*found;
}

const ComboTilesResult* ComboMatchRuleTilesCombined::ResultOf(const TileList& tileList) const {
    // Needs at least two tiles; the callers see to that before they ask.
    return GetResultForCombination(tileList[0]->TileType(), tileList[1]->TileType());
}

bool ComboMatchRuleTilesCombined::CanBeMatched(DefaultTile* tile1, DefaultTile* tile2) const {
    // Any row will do here, even one that yields nothing, whereas BothTilesAreCombinable also asks
    // for an effect or a special type.
    return tile1 && tile2 && Engine::As<ComboTileBase>(tile1) && Engine::As<ComboTileBase>(tile2) &&
           GetResultForCombination(tile1->TileType(), tile2->TileType());
}

bool ComboMatchRuleTilesCombined::BothTilesAreCombinable(const TileList& tileList) const {
    const BoardCoord first = tileList[0]->BoardPiece()->BoardPosition();
    const BoardCoord second = tileList[1]->BoardPiece()->BoardPosition();
    // Only the line counts, not the distance: (2,3) and (2,7) pass, (2,3) and (3,4) do not.
    if (first.row != second.row && first.col != second.col) return false;
    const ComboTilesResult* result = ResultOf(tileList);
    return result && (result->effectResultPrefab || result->tileTypeResult != Types::TileType::NORMAL);
}

bool ComboMatchRuleTilesCombined::RuleCompleted(TileList& tilesList) {
    // The test against 2 has to come before BothTilesAreCombinable, which reads the first two
    // entries whatever MinTiles says.
    if (!active || tilesList.size() < 2 || int(tilesList.size()) < MinTiles || !CheckRuleEnabled() ||
        !BothTilesAreCombinable(tilesList)) {
        return false;
    }
    // Only the first two tiles were tested. With MinTiles at 2, a list of four is cut to that
    // pair, and RaiseMatchActions acts on exactly two.
    tilesList.resize(MinTiles);
    return true;
}

void ComboMatchRuleTilesCombined::RaiseMatchActions(const TileList& tileList, bool avoidSpecials,
                                                    bool /*destroyTileList*/) {
    if (avoidSpecials || tileList.size() != 2) return;
    OnMatchComboCreated(this);
    const ComboTilesResult* result = ResultOf(tileList);
    if (!result) return;
    const float delay = result->delayToUnlockSources;

    const auto piecesInMatch = std::make_shared<std::vector<ElementHold>>();
    Engine::Ref<Match3BoardPiece> piece;  // of the tile that the player moved
    for (const auto& tile : tileList) {
        // A cell that is locked already gets no further hold from here.
        if (!tile->BoardPiece()->IsLocked()) piecesInMatch->emplace_back(tile->BoardPiece(), this);
        if (tile->tileMovedByUser) piece = tile->BoardPiece();
    }
    // Without a moved tile there is no cell for the result, so nothing is destroyed and the holds
    // just run out.
    if (!piece) {
        Engine::StartRoutine(this, UnlockAfter(delay, piecesInMatch));
        return;
    }

    // The effect and the new tile are chosen after this by the types of the same tiles, so these
    // must stay readable once destroyed.
    DestroyComboTiles(tileList);
    if (AbstractDestroyElementEffect* effect = GetEffectForCombo(tileList)) {
        effect->Host()->SetActive(true);
        effect->Host()->SetPosition(piece->Host()->Position());
        effect->Init(tileList);
        effect->affectedRatio = result->affectedRatio;
        // The delay begins when the effect calls back, not when it starts: with a delay of 1 the
        // cells are freed one second after that call.
        effect->Execute(piece, {this, [this, delay, piecesInMatch](AbstractDestroyElementEffect*) {
                                    Engine::StartRoutine(this, UnlockAfter(delay, piecesInMatch));
                                }});
        return;
    }
    SpawnNewTileIn(tileList, piece);
    Engine::StartRoutine(this, UnlockAfter(delay, piecesInMatch));
}

Engine::Routine ComboMatchRuleTilesCombined::UnlockAfter(float delay,
                                                         std::shared_ptr<std::vector<ElementHold>> piecesInMatch) {
    if (delay > 0) co_await Engine::Seconds(delay);
    piecesInMatch->clear();
}

void ComboMatchRuleTilesCombined::DestroyComboTiles(const TileList& tileList) {
    for (const auto& tile : tileList) {
        tile->Retain(this, true);
        tile->Destroy(this, true, false);
    }
}

DefaultTile* ComboMatchRuleTilesCombined::GetTileForCombo(const TileList& tileList) {
    const ComboTilesResult* result = ResultOf(tileList);
    // An effect takes precedence: a row with both an effect and a tile type makes no tile, not
    // even when GetEffectForCombo comes back empty.
    const bool makesTile = result && !result->effectResultPrefab && result->tileTypeResult != Types::TileType::NORMAL;
    return makesTile ? MakeTile(result->tileTypeResult) : nullptr;
}

AbstractDestroyElementEffect* ComboMatchRuleTilesCombined::GetEffectForCombo(const TileList& tileList) {
    const ComboTilesResult* result = ResultOf(tileList);
    BoardData* board = BoardData::Current();
    if (!result || !result->effectResultPrefab || !board || !board->Provider()) return nullptr;
    return board->Provider()->GetDestroyEffect(result->effectResultPrefab);
}

}  // namespace Gemvale::Core::Finder

/*
 * Picks the tile or cell that a goal-seeking effect should head for. A rule says through IsRuleMet
 * whether the offered elements hold something it wants, and GetTargetBoardElement then sifts them
 * again and draws one at random. The rule for dropping tiles ignores the offer and walks down the
 * current board instead. For picked tiles, Init turns places into tiles, a destruction event
 * shrinks the lists, and Clean ends the subscription. The board controller at the end passes such
 * places on when its own board becomes current.
 */
#include "elements/effects/ObjectiveDestroyerRules.h"

#include <algorithm>

#include "board/conditions/AbstractWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/VZ3Utils.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "core/Debug.h"
#include "elements/LayeredBoardPiece.h"
#include "elements/tiles/ComboTileBase.h"
#include "engine/register/Register.h"
#include "matching/ControllerManager.h"

namespace Gemvale::Core::Controller {

REGISTER_CLASS(AbstractObjectiveDestroyerRule)
REGISTER_CLASS(TileObjectiveDestroyerRule)
REGISTER_CLASS(DropTileObjectiveDestroyerRule)
REGISTER_CLASS(BoardPieceObjectiveDestroyerRule)
REGISTER_CLASS(CustomTilesObjectiveDestroyerRule)
REGISTER_CLASS(RandomObjectiveDestroyerRule)
REGISTER_CLASS(CustomTilesObjectiveDestroyerBoardController)

void AbstractObjectiveDestroyerRule::OnDestroy() {
    // Reaches the override of the concrete rule, so a rule that listens to a static event stops
    // listening before it goes away.
    Clean();
}

void AbstractObjectiveDestroyerRule::SetWinCondition(AbstractWinCondition* condition) {
    associatedWinCondition = condition;
}

void AbstractObjectiveDestroyerRule::Init(Controller::ObjectiveDestroyerController* controller) {
    ObjectiveDestroyerController = controller;
}

bool AbstractObjectiveDestroyerRule::IsRuleFinished() {
    // A rule without a win condition does not finish by this test; rules that end for other
    // reasons override it.
    return associatedWinCondition && associatedWinCondition->isCompleted;
}

// Tiles of a kind.

bool TileObjectiveDestroyerRule::IsRuleMet(const ElementList& elements) {
    return !FilterTiles(VZ3Utils::GetTiles(elements)).empty();
}

Match3BoardElement* TileObjectiveDestroyerRule::GetTargetBoardElement(const ElementList& elements) {
    // IsRuleMet sifts in the same way, so a list that has just passed it leaves at least one tile
    // to draw from.
    return GetTargetTile(FilterTiles(VZ3Utils::GetTiles(elements)));
}

TileList TileObjectiveDestroyerRule::FilterTiles(const TileList& tiles) {
    TileList valid;
    for (const auto& tile : tiles) {
        if (tile && IsValidTile(tile)) valid.push_back(tile);
    }
    return valid;
}

DefaultTile* TileObjectiveDestroyerRule::GetTargetTile(const TileList& tiles) {
    return VZ3Utils::GetRandomElement(tiles);
}

bool TileObjectiveDestroyerRule::IsValidTile(const DefaultTile* tile) {
    // With checkColor on and tileColor None the type alone decides, just as with checkColor off.
    // With checkColor on and a real colour, both type and colour must match.
    const bool anyColor = !checkColor || tileColor == TileColorType::None;
    return tile->TileType() == tileType && (anyColor || tile->TileColor() == tileColor);
}

// Tiles that have to reach the bottom.

Match3BoardElement* DropTileObjectiveDestroyerRule::GetTargetBoardElement(const ElementList&) {
    BoardData* board = BoardData::Current();
    if (!board) return nullptr;
    // Tiles already on the board come first; the spawners are tried only if nothing below those
    // tiles will do. Null is a possible answer even though IsRuleMet always holds for this rule.
    DefaultTile* target = SearchBelow(VZ3Utils::GetBoardPiecesFromTiles(board->GetTilesByTileType(tileType)));
    return target ? target : SearchBelow(DropSpawners());
}

const BoardPieceList& DropTileObjectiveDestroyerRule::DropSpawners() {
    // The search runs once per rule. The optional tells "not searched yet" from "searched and
    // found none", so an empty result is kept as well.
    if (spawnersBoardPiece) return *spawnersBoardPiece;
    spawnersBoardPiece.emplace();
    const BoardData* board = BoardData::Current();
    // The board is not tested here because GetTargetBoardElement, the one caller, has already
    // returned without one. If the board lists no spawners, they are searched for.
    for (const auto& spawner : board->Spawners().empty() ? board->SearchSpawners() : board->Spawners()) {
        const auto& types = spawner->possibleSpecialTilesTypes;
        if (std::find(types.begin(), types.end(), tileType) != types.end())
            spawnersBoardPiece->push_back(spawner->BoardPiece());
    }
    return *spawnersBoardPiece;
}

DefaultTile* DropTileObjectiveDestroyerRule::SearchBelow(BoardPieceList cells) {
    while (!cells.empty()) {
        // The upper bound has to be exclusive, as the result is an index: three cells give 0 to 2.
        // A cell that yields nothing is dropped from the by-value list, so the loop ends after at
        // most as many tries as there were cells.
        const int index = Engine::Random::Int(0, int(cells.size()));
        if (DefaultTile* target = SelectBottomDropperTarget(cells[index])) return target;
        cells.erase(cells.begin() + index);
    }
    return nullptr;
}

// Anything that can move out of the way; else what blocks it; else a special tile.
DefaultTile* DropTileObjectiveDestroyerRule::SelectBottomDropperTarget(Match3BoardPiece* from) {
    TileList candidates;
    DefaultTile* combo = nullptr;
    BoardPieceList seen;  // cells can send their tiles in a circle
    // Starts one cell beyond the given one, so the dropping tile itself is not a candidate, and
    // stops at the first cell without a tile.
    for (Match3BoardPiece* cell = from ? from->GetDirectionNatural() : nullptr; cell && cell->Tile();
         cell = cell->GetDirectionNatural()) {
        if (std::find(seen.begin(), seen.end(), Engine::Ref(cell)) != seen.end()) break;
        seen.push_back(cell);
        DefaultTile* tile = cell->Tile();
        // Without a controller no tile counts as a valid target, which leaves special tiles as the
        // only possible result.
        if (ObjectiveDestroyerController && ObjectiveDestroyerController->IsValidTarget(this, cell)) {
            if (!tile->MoveEnabled()) {
                // A valid tile that cannot move ends the walk. Met first, it is the target itself;
                // met after two movable ones, it is left alone and the draw is between those two.
                if (candidates.empty()) return tile;
                break;
            }
            candidates.push_back(tile);
        } else if (const auto* special = Engine::As<ComboTileBase>(tile); special && IsValidComboTarget(special)) {
            // Overwritten on each hit, so the special tile farthest along the path is the one
            // kept. It is used only if the walk finds no valid target at all.
            combo = tile;
        }
    }
    if (candidates.empty()) return combo;
    return VZ3Utils::GetRandomElement(candidates);
}

bool DropTileObjectiveDestroyerRule::IsValidComboTarget(const ComboTileBase* combo) {
    // The cell is tested first because the next check reads through it. One failing state is
    // enough to rule the tile out.
    return combo->BoardPiece() && !combo->BoardPiece()->IsRetained() && !combo->IsMoving() && combo->IsDestructible() &&
           !combo->IsDestroying() && !combo->IsRetained() && !combo->IsLocked() && !combo->IsTileCombining() &&
           !combo->IsTileSwitchingFrom();
}

// Cells of a kind.

bool BoardPieceObjectiveDestroyerRule::IsRuleMet(const ElementList& elements) {
    return !FilterBoardPieces(VZ3Utils::GetBoardPieces(elements)).empty();
}

Match3BoardElement* BoardPieceObjectiveDestroyerRule::GetTargetBoardElement(const ElementList& elements) {
    return GetTargetBoardPiece(FilterBoardPieces(VZ3Utils::GetBoardPieces(elements)));
}

bool BoardPieceObjectiveDestroyerRule::IsValidBoardPiece(const Match3BoardPiece* boardPiece) {
    // The cast gives null for a cell without layers, which then passes on its type alone. A
    // layered cell must also still have a layer, so it drops out once the last one has gone.
    const auto* layered = dynamic_cast<const LayeredBoardPiece*>(boardPiece);
    return boardPiece->boardPieceType == boardPieceType && (!layered || layered->HasLayer());
}

BoardPieceList BoardPieceObjectiveDestroyerRule::FilterBoardPieces(const BoardPieceList& boardPieces) {
    BoardPieceList valid;
    for (const auto& cell : boardPieces) {
        if (cell && IsValidBoardPiece(cell)) valid.push_back(cell);
    }
    return valid;
}

Match3BoardPiece* BoardPieceObjectiveDestroyerRule::GetTargetBoardPiece(const BoardPieceList& boardPieces) {
    return VZ3Utils::GetRandomElement(boardPieces);
}

// Picked tiles.

void CustomTilesObjectiveDestroyerRule::Init(Controller::ObjectiveDestroyerController* controller) {
    // boardCoordsTiles must be filled before this runs. Places are resolved once, against the
    // current board; from then on the rule follows the tiles themselves, wherever they move.
    AbstractObjectiveDestroyerRule::Init(controller);
    const BoardData* board = BoardData::Current();
    for (const BoardCoordRefPriority& place : boardCoordsTiles) {
        DefaultTile* tile = place.GetTile(board);
        // Has to come before the map is indexed: indexing creates the entry, and an empty list at
        // the front would hide the later priorities and keep the rule from finishing.
        if (!tile) continue;
        TileList& tiles = targetTilesByPriority[place.priority];
        if (std::find(tiles.begin(), tiles.end(), Engine::Ref(tile)) == tiles.end()) tiles.push_back(tile);
    }
    Match3BoardElement::OnAnyElementDestroyed.Add(this,
                                                  &CustomTilesObjectiveDestroyerRule::HandleOnAnyElementDestroyed);
}

void CustomTilesObjectiveDestroyerRule::Clean() {
    Match3BoardElement::OnAnyElementDestroyed.Remove(this,
                                                     &CustomTilesObjectiveDestroyerRule::HandleOnAnyElementDestroyed);
}

void CustomTilesObjectiveDestroyerRule::HandleOnAnyElementDestroyed(Match3BoardElement* element) {
    const Engine::Ref<DefaultTile> tile = Engine::As<DefaultTile>(element);
    if (!tile.WasSet()) return;
    for (auto list = targetTilesByPriority.begin(); list != targetTilesByPriority.end(); ++list) {
        if (std::erase(list->second, tile) == 0) continue;
        // Empty lists are removed so that the first entry is the priority in force and an empty
        // map means finished. The erase invalidates the iterator, so the loop must not go on after
        // it; the return sees to that.
        if (list->second.empty()) targetTilesByPriority.erase(list);
        return;
    }
}

TileList CustomTilesObjectiveDestroyerRule::GetAllTargetTiles() const {
    TileList all;
    // The map is sorted by key, so priority 1 comes before priority 5.
    for (const auto& [priority, tiles] : targetTilesByPriority) all.insert(all.end(), tiles.begin(), tiles.end());
    return all;
}

TileList CustomTilesObjectiveDestroyerRule::TopTilesAmong(const ElementList& elements) const {
    if (targetTilesByPriority.empty()) return {};
    // Only the lowest number left counts. With tiles under 1 and 3, an offer that holds just a
    // tile of 3 gives an empty result until those under 1 are gone.
    const TileList& top = targetTilesByPriority.begin()->second;
    TileList found = VZ3Utils::GetTiles(elements);
    std::erase_if(found,
                  [&](const auto& tile) { return !tile || std::find(top.begin(), top.end(), tile) == top.end(); });
    return found;
}

bool CustomTilesObjectiveDestroyerRule::IsRuleMet(const ElementList& elements) {
    return !TopTilesAmong(elements).empty();
}

Match3BoardElement* CustomTilesObjectiveDestroyerRule::GetTargetBoardElement(const ElementList& elements) {
    return VZ3Utils::GetRandomElement(TopTilesAmong(elements));
}

Match3BoardElement* RandomObjectiveDestroyerRule::GetTargetBoardElement(const ElementList& elements) {
    TileList tiles = VZ3Utils::GetTiles(elements);
    // Empty entries go first, so that the draw cannot land on one while real tiles are there.
    std::erase(tiles, nullptr);
    return VZ3Utils::GetRandomElement(tiles);
}

// Not at once: a level file gives it its places only after it was made, and they mean nothing on another board.
void CustomTilesObjectiveDestroyerBoardController::InitializeController() {
    Match3BoardGameLogic::Instance()->OnChangeBoard.Add(
        this, &CustomTilesObjectiveDestroyerBoardController::HandleOnChangeBoard);
}

void CustomTilesObjectiveDestroyerBoardController::HandleOnChangeBoard(BoardData*, BoardData* current) {
    // The event reports changes to other boards too; only the board that this controller stands
    // below may hand over its places.
    if (current != GetInParents<BoardData>()) return;
    auto* controller = ControllerManager::Instance()->GetController<ObjectiveDestroyerController>();
    if (!controller) {
        Debug::LogError(
            "[CustomTilesObjectiveDestroyerBoardController] objective destroyer generic controller not found.");
        return;
    }
    controller->AddCustomTilesObjectiveDestroyerRule(boardCoordsTiles);
}

}  // namespace Gemvale::Core::Controller

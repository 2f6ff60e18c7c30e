/*
 * Counts rescue tiles that have removed themselves from the board, in two goals that share the
 * same test for such a tile and the same comparison. DropTileWinCondition sends the tile's view
 * along for the display to fly, while RescueWinCondition only counts the display down. When asked
 * for a target, the drop goal looks for a tile beneath a rescue tile and falls back to a normal
 * one.
 */
#include "board/conditions/DropTileWinCondition.h"

#include <cmath>

#include "board/grid/BoardData.h"
#include "board/grid/VZ3Utils.h"
#include "core/Debug.h"
#include "elements/Match3BoardPiece.h"
#include "elements/View.h"
#include "elements/tiles/RescueTile.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/system/Random.h"

namespace Gemvale::Core::Data::Condition {

REGISTER_CLASS(DropTileWinCondition)
REGISTER_CLASS(RescueWinCondition)

namespace {

RescueTile* Rescued(Match3BoardElement* element) {
    auto* tile = element ? Engine::As<RescueTile>(element) : nullptr;
    // IsSelfRemoved tells a rescue from a loss: a rescue tile that something else destroyed gives
    // null and is not counted.
    return tile && tile->IsSelfRemoved ? tile : nullptr;
}

bool IsReached(float current, float wanted) {
    Debug::Log("[RescueWinCondition] Check Condition: ", wanted <= current);
    return wanted <= current;
}

}  // namespace

void DropTileWinCondition::InitComponent() {
    AbstractWinCondition::InitComponent();
    // Play starts from nothing even if the goal was used before; InitWith leaves this count alone.
    CurrentDrops = 0;
}

void DropTileWinCondition::HandleOnTileDestroyed(Match3BoardElement* element) {
    RescueTile* tile = Rescued(element);
    if (!tile) return;
    CurrentDrops++;
    DropTileWinConditionUpdateInfo info;
    // Without a view flyTransform stays empty, so nothing flies, but the drop still counts.
    if (tile->view) info.flyTransform = tile->view->Host();
    info.objectivesUpdated = -1;
    info.tile = tile;
    RaiseOnConditionUpdated(&info);
    CheckWin();
}

void DropTileWinCondition::InitWith(AbstractWinCondition* other) {
    AbstractWinCondition::InitWith(other);
    const auto* source = dynamic_cast<DropTileWinCondition*>(other);
    if (!source) return;
    MinDrops = source->MinDrops;
}

bool DropTileWinCondition::Check() {
    return IsReached(CurrentDrops, MinDrops);
}

void DropTileWinCondition::SetObjective(int objective) {
    AbstractWinCondition::SetObjective(objective);
    // An objective of 0 also clears the count; another number keeps the drops made so far, so 2
    // drops and an objective of 5 leave 3.
    if (objective == 0) CurrentDrops = 0;
    MinDrops = float(objective);
}

std::string DropTileWinCondition::GetWinCondTypeDescription() {
    return Engine::Format("Rescue {0}", MinDrops);
}
std::string DropTileWinCondition::GetLevelType(AbstractLoseCondition*) {
    return GetWinCondTypeDescription();
}

Match3BoardElement* DropTileWinCondition::GetConditionTile() {
    if (!cachedTile) cachedTile = MakeConditionTile(Types::TileType::DROPPER, TileColorType::None);
    return cachedTile;
}

bool DropTileWinCondition::ContainsTileOf(Types::TileType tileType, TileColorType tileColor,
                                          AbstractWinCondition*& winCondition) {
    winCondition = this;
    // Called for its effect of filling cachedTile, whose own type and colour are compared below.
    GetConditionTile();
    return cachedTile && cachedTile->TileType() == tileType && cachedTile->TileColor() == tileColor;
}

Match3BoardElement* DropTileWinCondition::GetRandomElementTarget() {
    const BoardData* board = Board();
    if (!board) return nullptr;
    TileList below;
    // Each rescue tile on a cell that nobody holds puts forward at most one tile, so two of them
    // give two candidates at most.
    board->ApplyActionToAll([&](Match3BoardPiece* cell) {
        if (!cell || cell->IsRetained() || !IsCorrectTile(cell->Tile())) return;
        if (DefaultTile* tile = GetRandomTileBelow(cell)) below.push_back(tile);
    });
    // Reached when there is no rescue tile, or when none of them yielded a tile beneath it.
    if (below.empty()) return GetRandomElementTargetNormal();
    return VZ3Utils::GetRandomElement(below);
}

bool DropTileWinCondition::IsCorrectTile(const DefaultTile* tile) {
    return dynamic_cast<const RescueTile*>(tile);
}

DefaultTile* DropTileWinCondition::GetRandomTileBelow(const Match3BoardPiece* piece) const {
    const BoardData* board = piece->Board();
    const BoardCoord place = piece->BoardPosition();
    // Makes sure that there is a row to draw from. On a board of 9 rows, a piece in row 8 gives 9
    // >= 9 and so null, while one in row 6 draws from row 7 onwards.
    if (!board || place.row + 1 >= board->NumRows()) return nullptr;
    // Draws a single row of the same column. If that cell is missing or empty the answer is null,
    // and no other row is tried.
    const Match3BoardPiece* under = board->At(Engine::Random::Int(place.row + 1, board->NumRows()), place.col);
    return under ? under->Tile() : nullptr;
}

DefaultTile* DropTileWinCondition::GetRandomElementTargetNormal() const {
    return GetRandomTile(
        [](Match3BoardPiece*, DefaultTile* tile) { return tile->TileType() == Types::TileType::NORMAL; });
}

void RescueWinCondition::HandleOnTileDestroyed(Match3BoardElement* element) {
    // Rescues during a pause are passed over and not made up for afterwards.
    if (paused || !Rescued(element)) return;
    CurrentRescues++;
    CountDownDisplay(1);
    CheckWin();
}

void RescueWinCondition::InitWith(AbstractWinCondition* other) {
    AbstractWinCondition::InitWith(other);
    const auto* source = dynamic_cast<RescueWinCondition*>(other);
    if (!source) return;
    MinRescues = source->MinRescues;
}

bool RescueWinCondition::Check() {
    return IsReached(CurrentRescues, MinRescues);
}

std::string RescueWinCondition::GetLevelType(AbstractLoseCondition*) {
    return Engine::Format("Rescue {0}", MinRescues);
}
int RescueWinCondition::GetObjectivesLeft() {
    // Rounds down also below zero: a difference of 1.5 gives 1, and -0.5 gives -1 where a plain
    // cast would give 0.
    return int(std::floor(MinRescues - CurrentRescues));
}

}  // namespace Gemvale::Core::Data::Condition

/*
 * Chooses which row of the tile table spawns next, by weight and within caps. Attached and
 * destroyed tiles update counts per row, and each update lowers the weight of rows that already
 * fill much of the board, unless custom weights are set. A draw first calls SortList to build the
 * list of candidate rows, then picks among those below their caps; immediate spawn rules, if there
 * are any, go before a plain draw. InitComponent must run before the draws, as it fetches the
 * provider and copies its table. Rows are the common key of the weights, the counts and the
 * results, and -1 stands for no row.
 */
#include "board/spawning/ProbabilisticBoardController.h"

#include <algorithm>

#include "board/conditions/AbstractWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/grid/VZ3Utils.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/spawning/TileSpawnRule.h"
#include "elements/DefaultTile.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(ProbabilisticBoardController)

namespace {

bool Excludes(const ProbabilisticBoardController::ExcludedColors* colors, TileColorType color) {
    return colors && std::find(colors->begin(), colors->end(), color) != colors->end();
}

// A row that was never counted reads as 0, without adding an entry to the map.
int At(const std::map<int, int>& counts, int row) {
    const auto found = counts.find(row);
    return found == counts.end() ? 0 : found->second;
}

}  // namespace

void ProbabilisticBoardController::OnEnable() {
    // Before InitComponent there are no rows to count for; it links the events itself.
    if (initialized) LinkEvents();
}
void ProbabilisticBoardController::OnDisable() {
    UnlinkEvents();
}

void ProbabilisticBoardController::InitComponent(bool forceInit) {
    if (initialized && !forceInit) return;
    LinkEvents();
    provider = Get<BoardDataProvider>();
    // This is a copy: later changes have to be written both here and to the provider, as
    // SetTileProbability does.
    tilesAvailables = provider ? provider->tilesData : std::vector<LevelTilesData>();
    colorProbability.clear();
    tileColorCount.clear();
    tileColorCountInSession.clear();
    tileTotalCount = 0;
    for (int row = 0; row < int(tilesAvailables.size()); row++) {
        colorProbability[row] = tilesAvailables[row].probability;
        tileColorCount[row] = tileColorCountInSession[row] = 0;
    }
    initialized = true;
}

// Counting.

void ProbabilisticBoardController::LinkEvents() {
    // Both OnEnable and InitComponent come here, and without the flag each tile would be counted
    // twice.
    if (linked) return;
    linked = true;
    DefaultTile::OnAnyTileAttachedToBoard.Add(this, &ProbabilisticBoardController::HandleOnAnyTileAttachedToBoard);
    Match3BoardElement::OnAnyElementDestroyed.Add(this, &ProbabilisticBoardController::HandleOnAnyDestroyed);
    Match3BoardRenderer::OnBoardFinishedSetup.Add(this, &ProbabilisticBoardController::OnBoardFinishedSetupEvent);
}

void ProbabilisticBoardController::UnlinkEvents() {
    if (!linked) return;
    linked = false;
    DefaultTile::OnAnyTileAttachedToBoard.Remove(this, &ProbabilisticBoardController::HandleOnAnyTileAttachedToBoard);
    Match3BoardElement::OnAnyElementDestroyed.Remove(this, &ProbabilisticBoardController::HandleOnAnyDestroyed);
    Match3BoardRenderer::OnBoardFinishedSetup.Remove(this, &ProbabilisticBoardController::OnBoardFinishedSetupEvent);
}

void ProbabilisticBoardController::HandleOnAnyTileAttachedToBoard(DefaultTile* tile) {
    // The event is shared by all boards, so tiles of other boards must be filtered out. A typeID
    // of -1 marks a tile without a row.
    if (tile->typeID == -1 || !IsOnOwnBoard(tile)) return;
    if (const auto count = tileColorCount.find(tile->typeID); count != tileColorCount.end()) count->second++;
    if (const auto count = tileColorCountInSession.find(tile->typeID); count != tileColorCountInSession.end()) {
        count->second++;
    }
    // Has to come after the row's count was raised, since it works out the weights from the
    // counts.
    SetTileTotalCount(tileTotalCount + 1);
}

void ProbabilisticBoardController::HandleOnAnyDestroyed(Match3BoardElement* element) {
    const auto* tile = Engine::As<DefaultTile>(element);
    if (!tile || tile->typeID == -1 || !IsOnOwnBoard(tile)) return;
    if (const auto count = tileColorCount.find(tile->typeID); count != tileColorCount.end()) {
        // Only the count on the board goes down. The session count keeps growing until
        // InitComponent resets it, so a total cap, once reached, stays reached.
        count->second = std::max(count->second - 1, 0);
    }
    SetTileTotalCount(tileTotalCount - 1);
}

void ProbabilisticBoardController::OnBoardFinishedSetupEvent(Match3BoardRenderer*) {
    if (BoardData() && BoardData()->Provider()) provider = BoardData()->Provider();
}

bool ProbabilisticBoardController::IsOnOwnBoard(const Match3BoardElement* element) const {
    const Data::BoardData* board = element->Board();
    // An element that has no board is taken as the controller's own, so it is still counted.
    return !board || board == BoardData();
}

Data::BoardData* ProbabilisticBoardController::BoardData() const {
    // Looked up at the first need and then kept; while nothing is found, each call searches again.
    if (!boardData) boardData = GetInParents<Data::BoardData>();
    return boardData;
}
void ProbabilisticBoardController::SetBoardData(Data::BoardData* value) {
    boardData = value;
}

void ProbabilisticBoardController::SetTileTotalCount(float value) {
    tileTotalCount = value;
    // Custom weights stay as they were set while the counts go on, so weights can be derived again
    // at once when the custom ones end.
    if (customColorProbability) return;
    for (int row = 0; row < int(tilesAvailables.size()); row++) {
        // The more of the board a row fills, the less often it comes: 10 of 50 tiles give a share
        // of 0.2, and a table weight of 1 becomes 0.8. An empty board gives a share of 0 and so
        // the plain table weight.
        const float share = tileTotalCount == 0 ? 0 : float(At(tileColorCount, row)) / tileTotalCount;
        colorProbability[row] = (1 - share) * tilesAvailables[row].probability;
    }
}

int ProbabilisticBoardController::NumTilesInBoardOfColor(const DefaultTile* tile) const {
    return NumTilesInBoardOfColor(provider ? provider->RowOf(tile) : tile->typeID);
}

int ProbabilisticBoardController::NumTilesInBoardOfColor(int tileID) const {
    return At(tileColorCount, tileID);
}

int ProbabilisticBoardController::NumTotalTilesOfColor(const DefaultTile* tile) const {
    return At(tileColorCountInSession, provider ? provider->RowOf(tile) : tile->typeID);
}

// Looks at the table weights alone; caps and custom weights don't matter here.
bool ProbabilisticBoardController::CanSpawnType(Types::TileType tileType) const {
    return std::any_of(tilesAvailables.begin(), tilesAvailables.end(), [tileType](const LevelTilesData& row) {
        return row.probability > 0 && row.tile->TileType() == tileType;
    });
}

// Draws.

void ProbabilisticBoardController::SortList(const ExcludedColors* excluyentColors, Types::TileType tileType,
                                            bool useColorBoardProbabilistics) {
    probabilityList.clear();
    for (const auto& [row, weight] : colorProbability) {
        // Custom weights may name a row that the table doesn't have; such a row is skipped.
        const DefaultTile* tile = row < int(tilesAvailables.size()) ? tilesAvailables[row].tile : nullptr;
        if (!tile || Excludes(excluyentColors, tile->TileColor())) continue;
        const bool byColor = useColorBoardProbabilistics && tile->TileType() == tileType;
        // This weight only decides the place in the list. Draw takes the weights it sums from
        // colorProbability.
        probabilityList.push_back({row, byColor ? provider->GetProbabilityOfColor(tile->TileColor()) : weight});
    }
    // Entries that compare as equal keep the ascending row order of the map.
    std::stable_sort(probabilityList.begin(), probabilityList.end(),
                     [](const auto& a, const auto& b) { return a.CompareTo(&b) < 0; });
}

bool ProbabilisticBoardController::IsBelowCaps(int row) const {
    // A cap is the highest count allowed: with a cap of 3 and 3 tiles on the board, the row is out
    // until one of them is destroyed.
    return At(tileColorCount, row) < provider->MaxAppearancesOnBoardOfRow(row) &&
           At(tileColorCountInSession, row) < provider->MaxAppearancesOfRow(row);
}

std::vector<int> ProbabilisticBoardController::FreeRows(const Suits& suits, bool withWeight) const {
    std::vector<int> free;
    for (const ColorProbabilityOrder& entry : probabilityList) {
        const int row = entry.index;
        // The weight tested is the provider's table weight, not the current one, so a row that
        // custom weights leave out still counts as weighted.
        if ((provider->tilesData[row].probability > 0) == withWeight && suits(row) && IsBelowCaps(row))
            free.push_back(row);
    }
    return free;
}

// Picks a point on the line of all listed weights and returns the free row it falls on, or -1 if
// no row is free.
int ProbabilisticBoardController::Draw(const Suits& suits) {
    const std::vector<int> free = FreeRows(suits, true);
    if (free.empty()) return -1;
    colorProbabilitySum = 0;
    for (const ColorProbabilityOrder& entry : probabilityList) colorProbabilitySum += colorProbability.at(entry.index);
    float value = Engine::Random::Float(0, 1) * colorProbabilitySum;
    for (const ColorProbabilityOrder& entry : probabilityList) {
        const float weight = colorProbability.at(entry.index);
        // Rows that are capped or don't suit still take up their share. When the point falls on
        // one, the subtraction makes it zero or less, so the next free row with a weight of 0 or
        // more is taken. With weights 1, 2 and 1, the second row capped and a point at 2, the
        // first row leaves 1, the second leaves -1, and the third is returned.
        if (value <= weight && std::find(free.begin(), free.end(), entry.index) != free.end()) return entry.index;
        value -= weight;
    }
    return VZ3Utils::GetRandomElement(free);  // the point lay in the share of a capped row at the end
}

int ProbabilisticBoardController::DrawAskedFor(const Suits& suits, const ExcludedColors* excluyentColors) {
    const int row = Draw(suits);
    if (row >= 0) return row;
    // Nothing of the kind comes by itself, as with covered tiles: then at least its colour should.
    const std::vector<int> free = FreeRows(suits, false);
    // Prefers rows whose colour has a weight in the level; if there are none, any free row of the
    // kind will do.
    std::vector<int> ofTheLevel = free;
    std::erase_if(ofTheLevel, [this](int row) {
        return provider->GetProbabilityOfColor(tilesAvailables[row].tile->TileColor()) <= 0;
    });
    if (!free.empty()) return VZ3Utils::GetRandomElement(ofTheLevel.empty() ? free : ofTheLevel);
    // With exclusions the caller can cope with -1. Without them, any row with a weight is better
    // than none, even of another kind.
    return excluyentColors ? -1 : GetRandomRow(nullptr);
}

int ProbabilisticBoardController::GetRandomTilePrefab(const ExcludedColors* excluyentColors) {
    if (!inmediateSpawnRuleList.empty()) return ConsumeInmediateSpawnRule(excluyentColors);
    SortList(excluyentColors, Types::TileType::Count, false);
    const int row = Draw([](int) { return true; });
    // One colour alone, in spite of its cap, would cascade for ever.
    if (row < 0 && !excluyentColors && !std::exchange(hasRunOut, true)) {
        Engine::Log::Error(
            "[ProbabilisticBoardController] No tile of the board's table may be spawned: see their weights and caps");
    }
    return row;
}

int ProbabilisticBoardController::GetRandomTileColorForType(Types::TileType type,
                                                            const ExcludedColors* excluyentColors) {
    // The type is passed on so that its rows are ordered by the weight of their colour, as a
    // special type may have no weight of its own.
    SortList(excluyentColors, type, true);
    return DrawAskedFor([&](int row) { return tilesAvailables[row].tile->TileType() == type; }, excluyentColors);
}

int ProbabilisticBoardController::GetRandomTileTypeForColor(TileColorType color,
                                                            const ExcludedColors* excluyentColors) {
    SortList(excluyentColors, Types::TileType::Count, false);
    return DrawAskedFor([&](int row) { return tilesAvailables[row].tile->TileColor() == color; }, excluyentColors);
}

int ProbabilisticBoardController::GetTile(Types::TileType type, TileColorType color,
                                          const ExcludedColors* excluyentColors, bool withProbability) {
    const int wanted = provider->GetIndexForTile(type, color);
    // Without withProbability the wanted row is returned whatever its caps and the excluded
    // colours say.
    if (wanted >= 0 && (!withProbability || (IsBelowCaps(wanted) && !Excludes(excluyentColors, color)))) return wanted;
    if (withProbability && excluyentColors) return -1;
    // The wanted tile can't be had, so its colour is ruled out and a random row of another colour
    // takes its place.
    const ExcludedColors other{color};
    return GetRandomRow(&other);
}

int ProbabilisticBoardController::GetRandomRow(const ExcludedColors* excluyentColors) {
    const DefaultTile* any = provider->GetRandomTilePrefabWithNonZeroProbability(excluyentColors);
    return any ? provider->RowOf(any) : -1;
}

// Returns the colour of the fullest row that is not a goal colour. With 12 red and 9 blue tiles
// and red as the goal, that is blue. Rows are counted one by one, so a colour spread over two rows
// isn't added up, and on a tie the earlier row wins.
TileColorType ProbabilisticBoardController::GetPredominantColorInBoard(bool) {
    std::vector<std::pair<int, TileColorType>> counts;
    for (const LevelTilesData& row : tilesAvailables) {
        const int count = NumTilesInBoardOfColor(row.tile);
        if (count > 0 && row.tile->TileColor() != TileColorType::None)
            counts.emplace_back(count, row.tile->TileColor());
    }
    std::stable_sort(counts.begin(), counts.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
    AbstractWinCondition* goal = Match3BoardGameLogic::Instance()->CurrentWinCondition();
    const ExcludedColors wanted = goal ? goal->GetWinConditionColors() : ExcludedColors();
    for (const auto& [count, color] : counts) {
        if (!Excludes(&wanted, color)) return color;
    }
    if (!counts.empty()) return counts.front().second;  // every colour is a goal
    // No coloured tile is on the board yet, so a normal one is drawn to stand for it, leaving out
    // those without a colour.
    const ExcludedColors colorless{TileColorType::None};
    const int row = GetRandomTileColorForType(Types::TileType::NORMAL, &colorless);
    return row < 0 ? TileColorType::None : tilesAvailables[row].tile->TileColor();
}

// Reads the list left by the last SortList: before the first draw, or for a colour that draw
// excluded, the answer is -1. A row at its cap gives -1 as well.
float ProbabilisticBoardController::GetTileProbability(Types::TileType type, TileColorType color) const {
    for (const ColorProbabilityOrder& entry : probabilityList) {
        const DefaultTile* tile = tilesAvailables[entry.index].tile;
        if (tile->TileType() == type && tile->TileColor() == color && IsBelowCaps(entry.index)) {
            return colorProbability.at(entry.index);
        }
    }
    return -1;
}

// Unlike GetTileProbability, this also finds a row that has reached its cap.
int ProbabilisticBoardController::GetTileProbabilityIndex(Types::TileType type, TileColorType color) const {
    for (const ColorProbabilityOrder& entry : probabilityList) {
        const DefaultTile* tile = tilesAvailables[entry.index].tile;
        if (tile->TileType() == type && tile->TileColor() == color) return entry.index;
    }
    return -1;
}

std::vector<LevelTilesData> ProbabilisticBoardController::FilterTilesAvailable(
    const ExcludedColors* excluyentColors) const {
    std::vector<LevelTilesData> rows = tilesAvailables;
    std::erase_if(rows, [&](const LevelTilesData& row) { return Excludes(excluyentColors, row.tile->TileColor()); });
    // If the exclusions would leave nothing, they are dropped and the whole table is returned.
    return rows.empty() ? tilesAvailables : rows;
}

void ProbabilisticBoardController::AddInmediateSpawnRule(std::shared_ptr<TileSpawnRule> spawnRule) {
    // Keeping null and empty rules out means that ConsumeInmediateSpawnRule can pick an entry
    // without testing.
    if (spawnRule && !spawnRule->ruleEntries.empty()) inmediateSpawnRuleList.push_back(std::move(spawnRule));
}

int ProbabilisticBoardController::ConsumeInmediateSpawnRule(const ExcludedColors*) {
    if (inmediateSpawnRuleList.empty()) return -1;
    const auto rule = inmediateSpawnRuleList.begin() + Engine::Random::Int(0, int(inmediateSpawnRuleList.size()));
    // Must be a copy, because erasing the rule may destroy the entries it holds.
    RuleEntry entry = VZ3Utils::GetRandomElement((*rule)->ruleEntries);
    inmediateSpawnRuleList.erase(rule);  // first: the entry may draw again
    entry.boardData = BoardData();
    const DefaultTile* prefab = entry.GetRandomTile(false, false);
    return prefab ? provider->RowOf(prefab) : -1;
}

// Weights and caps that are changed during play.

void ProbabilisticBoardController::SetCustomColorProbability(const std::map<int, float>& probs) {
    // Set so that the next counted tile doesn't replace the weights. Rows that the map doesn't
    // name keep their current weight.
    customColorProbability = true;
    for (const auto& [row, probability] : probs) colorProbability[row] = probability;
}

void ProbabilisticBoardController::DisableCustomColorProbability() {
    EqualColorProbability();
    // From now on the next tile that is counted makes SetTileTotalCount derive the weights from
    // the table again, so the equal weights last only until then.
    customColorProbability = false;
}

void ProbabilisticBoardController::EqualColorProbability() {
    for (auto& [row, weight] : colorProbability) weight = 1;
}

void ProbabilisticBoardController::SetTileProbability(Types::TileType type, TileColorType color, float probability) {
    const int row = provider ? provider->GetIndexForTile(type, color) : -1;
    if (row < 0) return;
    // The current weight serves the next draw, while the copied table keeps the value when the
    // weights are derived again. The provider needs it too, because FreeRows tests the weight
    // there.
    colorProbability[row] = tilesAvailables[row].probability = probability;
    provider->SetProbabilityForTile(tilesAvailables[row].tile, probability);
}

void ProbabilisticBoardController::SetMaxInBoad(Types::TileType type, TileColorType color, int maxInBoard) {
    const int row = provider ? provider->GetIndexForTile(type, color) : -1;
    if (row < 0) return;
    tilesAvailables[row].numMaxInBoard = maxInBoard;
    // IsBelowCaps asks the provider, so this call is what makes the cap act on draws. The total
    // cap is passed along unchanged.
    provider->SetMaxTilesInBoard(tilesAvailables[row].tile, maxInBoard, tilesAvailables[row].numMaxTotal);
}

}  // namespace Gemvale::Core::Data

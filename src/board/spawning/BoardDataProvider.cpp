/*
 * Turns the level's tile table into indexes by colour and type, and uses them and the table to
 * choose templates, make copies and answer questions about colours, weights and caps.
 * InitComponent builds it all; GetTile, GetBoardPiece and HasBoardPieceOfType build the indexes
 * themselves if they are asked earlier. The row number ties the parts together: it is the typeID
 * of a tile and the index for the caps. The list of rows with a weight above zero is a copy, so a
 * changed weight shows there after GetTilesWithNonZeroProbability has run again.
 */
#include "board/spawning/BoardDataProvider.h"

#include <algorithm>
#include <limits>

#include "board/grid/BoardData.h"
#include "board/grid/ConfigurationSets.h"
#include "board/grid/VZ3Utils.h"
#include "board/spawning/ProbabilisticBoardController.h"
#include "core/Debug.h"
#include "elements/Match3BoardPiece.h"
#include "elements/effects/AbstractDestroyElementEffect.h"
#include "elements/effects/TargetTravellerElementEffect.h"
#include "elements/tiles/ComboTileBase.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(LevelTilesData)
REGISTER_CLASS(BoardDataProvider)

namespace {

// The largest int stands for no cap, so a count can be compared with it like with any other cap.
constexpr int NoCap = std::numeric_limits<int>::max();

template <class T>
bool Contains(const std::vector<T>& list, const T& value) {
    return std::find(list.begin(), list.end(), value) != list.end();
}

template <class Key>
DefaultTile* AnyOf(const std::map<Key, TileList>& index, Key key) {
    const auto found = index.find(key);
    return found == index.end() ? nullptr : static_cast<DefaultTile*>(VZ3Utils::GetRandomElement(found->second));
}

}  // namespace

void BoardDataProvider::InitComponent() {
    // Goes first because it strikes the rows without a tile, which the next step would otherwise
    // copy into its list.
    InitDictionaries();
    GetTilesWithNonZeroProbability();
    LoadCache();
    probabilisticBoardController = Get<ProbabilisticBoardController>();
}

void BoardDataProvider::InitBoardPieceDatabase() {
    boardPiecesPrefabs.clear();
    const auto* board = Get<BoardData>();
    if (!board || !board->BoardPieceSet()) return;
    for (Match3BoardPiece* cell : board->BoardPieceSet()->GetAllPrefabs<Match3BoardPiece>()) {
        boardPiecesPrefabs.push_back(cell);
        // emplace doesn't overwrite: of two prefabs with the same type the earlier one is what
        // GetBoardPiece copies, while the list above keeps both.
        boardPiecesPrefabsDictionary.emplace(cell->boardPieceType, cell);
    }
}

void BoardDataProvider::InitDictionaries() {
    InitBoardPieceDatabase();
    tilePrefabsByColor.clear();
    tilePrefabsByType.clear();
    tilesAvailables.clear();
    // Must happen before the rows are numbered, so that typeID and position agree: of a tile, an
    // empty row and another tile, the two that remain get 0 and 1. Several methods below also read
    // row.tile without a check.
    std::erase_if(tilesData, [](const LevelTilesData& row) { return !row.tile; });
    for (int i = 0; i < int(tilesData.size()); i++) {
        LevelTilesData& row = tilesData[i];
        tilePrefabsByColor[row.tile->TileColor()].push_back(row.tile);
        tilePrefabsByType[row.tile->TileType()].push_back(row.tile);
        tilesAvailables.push_back(row.tile);
        // A total cap alone limits the board as well: -1 on the board and 5 in total become 5 and
        // 5.
        if (row.numMaxInBoard == -1 && row.numMaxTotal >= 0) row.numMaxInBoard = row.numMaxTotal;
        // Written into the template itself, which another board may number differently; RowOf
        // therefore looks in the table before it trusts this value.
        row.tile->typeID = i;
    }
    infoInitialized = true;
}

void BoardDataProvider::GetTilesWithNonZeroProbability() {
    tilesAvailablesWithNonProbabilityZero.clear();
    std::copy_if(tilesData.begin(), tilesData.end(), std::back_inserter(tilesAvailablesWithNonProbabilityZero),
                 [](const LevelTilesData& row) { return row.probability > 0; });
}

// Templates.

DefaultTile* BoardDataProvider::GetTilePrefab(Types::TileType tileType, TileColorType tileColor) {
    const int row = GetIndexForTile(tileType, tileColor);
    return row < 0 ? nullptr : static_cast<DefaultTile*>(tilesData[row].tile);
}

DefaultTile* BoardDataProvider::GetTilePrefabOfColor(TileColorType tileColor) {
    const auto found = tilePrefabsByColor.find(tileColor);
    // front needs no check, since InitDictionaries creates a colour's list just when it has a tile
    // to put in.
    return found == tilePrefabsByColor.end() ? nullptr : static_cast<DefaultTile*>(found->second.front());
}

DefaultTile* BoardDataProvider::GetTilePrebabForIndex(int index) {
    DefaultTile* prefab = tilesData.at(index).tile;
    if (prefab->Name() == "TileWinCondition") Debug::LogError("error");
    return prefab;
}

DefaultTile* BoardDataProvider::GetRandomTilePrefab() {
    const BoardData* board = BoardData::Current();
    // The controller of the current board goes before the one beside this component.
    auto* chances = board ? board->ProbabilisticBoardController() : Get<ProbabilisticBoardController>();
    const int row = chances ? chances->GetRandomTilePrefab(nullptr) : -1;
    // The row may come from another board's controller, so it is held against this table: with 6
    // rows, both -1 and 6 give null.
    return row < 0 || row >= int(tilesData.size()) ? nullptr : GetTilePrebabForIndex(row);
}

DefaultTile* BoardDataProvider::GetRandomTilePrefabOfColor(TileColorType tileColor) {
    return AnyOf(tilePrefabsByColor, tileColor);
}
DefaultTile* BoardDataProvider::GetRandomTilePrefabOfType(Types::TileType tileType) {
    return AnyOf(tilePrefabsByType, tileType);
}

// The size of a weight plays no part here: a row of weight 90 and one of weight 1 enter the draw
// once each. A null excluyentColors excludes nothing.
DefaultTile* BoardDataProvider::GetRandomTilePrefabWithNonZeroProbability(
    const std::vector<TileColorType>* excluyentColors) {
    TileList all, allowed;
    for (const LevelTilesData& row : tilesAvailablesWithNonProbabilityZero) {
        if (!row.tile) continue;
        all.push_back(row.tile);
        if (!excluyentColors || !Contains(*excluyentColors, row.tile->TileColor())) allowed.push_back(row.tile);
    }
    // Better a colour that was not wanted than none.
    const TileList& rows = allowed.empty() ? all : allowed;
    return VZ3Utils::GetRandomElement(rows);
}

// Copies.

DefaultTile* BoardDataProvider::InstantiateTile(DefaultTile* prefab) {
    if (!prefab) return nullptr;
    DefaultTile* tile = Engine::Instantiate(prefab);
    // Set anew on the copy, because the template's own typeID may be its row on another board.
    tile->typeID = RowOf(prefab);
    return tile;
}

DefaultTile* BoardDataProvider::GetTile(Types::TileType tileType, TileColorType tileColor) {
    if (!infoInitialized) InitDictionaries();
    const auto found = tilePrefabsByType.find(tileType);
    if (found == tilePrefabsByType.end()) return nullptr;
    for (const auto& prefab : found->second) {
        // The index is by type alone, so the colour is searched for within it, and the first
        // template with both is copied.
        if (prefab->TileColor() != tileColor) continue;
        DefaultTile* tile = InstantiateTile(prefab);
        if (tile) tile->SetLocalPosition({1000, 1000, 1000});
        return tile;
    }
    return nullptr;
}

DefaultTile* BoardDataProvider::GetRandomTile() {
    return InstantiateTile(VZ3Utils::GetRandomElement(tilesAvailables));
}

DefaultTile* BoardDataProvider::GetFirstTile(const Engine::ClassInfo& type) {
    for (const auto& prefab : tilesAvailables) {
        // Made through GetTile, so that the copy gets its typeID and its place out of sight like
        // the others.
        if (prefab->Class().IsA(type)) return GetTile(prefab->TileType(), prefab->TileColor());
    }
    return nullptr;
}

Match3BoardPiece* BoardDataProvider::GetBoardPiece(BoardPieceType pieceType) {
    if (!infoInitialized) InitDictionaries();
    // at throws for a type without a prefab; HasBoardPieceOfType tells beforehand.
    return Engine::Instantiate(boardPiecesPrefabsDictionary.at(pieceType));
}
bool BoardDataProvider::HasBoardPieceOfType(BoardPieceType pieceType) {
    if (!infoInitialized) InitDictionaries();
    return boardPiecesPrefabsDictionary.contains(pieceType);
}

AbstractDestroyElementEffect* BoardDataProvider::GetDestroyEffect(const Engine::SceneObject* prefab) {
    return prefab ? Engine::Instantiate(prefab)->Get<AbstractDestroyElementEffect>() : nullptr;
}

TargetTravellerElementEffect* BoardDataProvider::GetTravellerEffect(const Engine::SceneObject* prefab,
                                                                    Engine::Vector3 position) {
    if (!prefab) return nullptr;
    return Engine::Instantiate(prefab, position, Engine::Quaternion(1, 0, 0, 0))->Get<TargetTravellerElementEffect>();
}

// Colours.

std::vector<TileColorType> BoardDataProvider::GetAvailableColors(bool onlyInBoard) const {
    std::vector<TileColorType> colors;
    for (const auto& prefab : tilesAvailables) {
        const TileColorType color = prefab->TileColor();
        if (color == TileColorType::None || Contains(colors, color)) continue;
        if (onlyInBoard &&
            (!probabilisticBoardController || probabilisticBoardController->NumTilesInBoardOfColor(prefab) <= 0)) {
            continue;
        }
        colors.push_back(color);
    }
    return colors;
}

int BoardDataProvider::numMaxColors() const {
    return int(GetAvailableColors(false).size());
}
TileColorType BoardDataProvider::GetColorForIndex(int position) const {
    // Throws when the position is negative or not below numMaxColors.
    return GetAvailableColors(false).at(position);
}

int BoardDataProvider::GetIndexForColor(TileColorType color) const {
    const auto colors = GetAvailableColors(false);
    const auto found = std::find(colors.begin(), colors.end(), color);
    return found == colors.end() ? -1 : int(found - colors.begin());
}

TileColorType BoardDataProvider::GetRandomColor() const {
    return VZ3Utils::GetRandomElement(GetAvailableColors(false));
}

std::vector<TileColorType> BoardDataProvider::GetColorsWithProbabilityInBoard() {
    // Refreshed first, so that weights changed since the last call count.
    GetTilesWithNonZeroProbability();
    std::vector<TileColorType> colors;
    // Repeats stay in: a colour with two weighted rows is listed twice, and so stands twice in the
    // draw of GetRandomColorWithProbabilityInBoard.
    for (const LevelTilesData& row : tilesAvailablesWithNonProbabilityZero) colors.push_back(row.tile->TileColor());
    return colors;
}

TileColorType BoardDataProvider::GetRandomColorWithProbabilityInBoard() {
    return VZ3Utils::GetRandomElement(GetColorsWithProbabilityInBoard());
}

std::vector<TileColorType> BoardDataProvider::GetColorsForGroups(const std::vector<int>& groups) const {
    std::vector<TileColorType> colors;
    for (const int group : groups) {
        const auto found = tileGroups.find(group);
        // An unknown group is left out, so the result can be shorter than the input and its
        // positions need not match: groups 1, 2 and 3 with 2 unknown give two colours.
        if (found != tileGroups.end()) colors.push_back(found->second);
    }
    return colors;
}

float BoardDataProvider::GetProbabilityOfColor(TileColorType color) const {
    for (const LevelTilesData& row : tilesData) {
        // The first row of the colour that may appear at all decides, and weights aren't added up:
        // rows of 0.2 and 0.5 give 0.2, but 0.5 if the first has a total cap of 0.
        if (row.tile->TileColor() == color && row.numMaxTotal != 0) return row.probability;
    }
    return 0;
}

std::vector<TileColorType> BoardDataProvider::GetColorsForType(Types::TileType tileType) const {
    const auto found = tilePrefabsByType.find(tileType);
    if (found == tilePrefabsByType.end()) return {};
    return VZ3Utils::GetTilesColorsFromTiles(found->second, false);
}

TileColorType BoardDataProvider::GetPredominantColor() const {
    const auto colors = GetAvailableColors(false);
    // max_element keeps the first of equals, so on a tie the colour that comes earlier in the
    // table wins. An empty table gives None.
    const auto most = std::max_element(colors.begin(), colors.end(), [this](TileColorType a, TileColorType b) {
        return GetProbabilityOfColor(a) < GetProbabilityOfColor(b);
    });
    return most == colors.end() ? TileColorType::None : *most;
}

int BoardDataProvider::GetMaxAppearancesOfColor(TileColorType color) const {
    const auto found = tilePrefabsByColor.find(color);
    return found == tilePrefabsByColor.end() ? 0 : GetMaxAppearancesOfTile(found->second.front());
}

int BoardDataProvider::GetMaxAppearancesOnBoardOfColor(TileColorType color) const {
    const auto found = tilePrefabsByColor.find(color);
    return found == tilePrefabsByColor.end() ? 0 : GetMaxAppearancesOnBoardOfTile(found->second.front());
}

// Rows of the table.

int BoardDataProvider::GetIndexForTile(Types::TileType tileType, TileColorType color) const {
    for (int i = 0; i < int(tilesData.size()); i++) {
        const auto& tile = tilesData[i].tile;
        // The tile is checked here because the table can still hold empty rows until
        // InitDictionaries has run.
        if (tile && tile->TileType() == tileType && tile->TileColor() == color) return i;
    }
    return -1;
}

float BoardDataProvider::GetProbabilityForTile(const DefaultTile* prefab) const {
    for (const LevelTilesData& row : tilesData) {
        // Compares with the templates themselves, so a copy from the board finds no row and gets
        // 0.
        if (row.tile == prefab) return row.probability;
    }
    return 0;
}

void BoardDataProvider::SetProbabilityForTile(const DefaultTile* prefab, float probability) {
    for (LevelTilesData& row : tilesData) {
        if (row.tile != prefab) continue;
        row.probability = probability;
        return;
    }
}

void BoardDataProvider::SetMaxTilesInBoard(const DefaultTile* prefab, int maxInBoard, int maxInTotal) {
    for (LevelTilesData& row : tilesData) {
        if (row.tile != prefab) continue;
        // Both caps are stored as given. The board cap is filled in from the total by
        // InitDictionaries alone, so -1 and 5 set here leave the board without a cap until that
        // runs again.
        row.numMaxInBoard = maxInBoard;
        row.numMaxTotal = maxInTotal;
        return;
    }
}

int BoardDataProvider::RowOf(const DefaultTile* tile) const {
    // Searched from the end, so a template that stands in rows 1 and 4 gives 4, the same number
    // that InitDictionaries left in its typeID.
    for (int i = int(tilesData.size()) - 1; i >= 0; i--) {
        if (tilesData[i].tile == tile) return i;
    }
    // A copy isn't in the table itself and answers with the row it got from InstantiateTile.
    return tile->typeID;
}

int BoardDataProvider::GetMaxAppearancesOfTile(const DefaultTile* tile) const {
    return MaxAppearancesOfRow(RowOf(tile));
}
int BoardDataProvider::GetMaxAppearancesOnBoardOfTile(const DefaultTile* tile) const {
    return MaxAppearancesOnBoardOfRow(RowOf(tile));
}

int BoardDataProvider::MaxAppearancesOfRow(int index) const {
    const LevelTilesData& row = tilesData.at(index);
    // A negative total means no cap, even beside a board cap: 4 and -1 give NoCap. Otherwise the
    // larger of the two counts: 3 and 10 give 10.
    return row.numMaxTotal < 0 ? NoCap : std::max(row.numMaxInBoard, row.numMaxTotal);
}
int BoardDataProvider::MaxAppearancesOnBoardOfRow(int index) const {
    const LevelTilesData& row = tilesData.at(index);
    return row.numMaxInBoard < 0 ? NoCap : row.numMaxInBoard;
}

TileList BoardDataProvider::GetAvailableCombos() const {
    TileList combos;
    for (const auto& prefab : tilesAvailables) {
        // tilesAvailables has an entry for each row, so a template that fills two rows would be
        // listed twice without the second test.
        if (Engine::As<ComboTileBase>(prefab) && !Contains(combos, prefab)) combos.push_back(prefab);
    }
    return combos;
}

}  // namespace Gemvale::Core::Data

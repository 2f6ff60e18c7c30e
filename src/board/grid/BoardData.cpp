/*
 * Keeps a board's cells in one flat array and, beside it, an index of its tiles by type and a list
 * of its spawners. InitComponent makes the grid first, then sets up the provider, renderer, goal
 * and limit, and fills the index near the end. From then on two shared events keep the index up to
 * date while the board is enabled. The walks over the cells fetch them through At, which gives
 * none for an empty slot, so callbacks must accept that. By default they stop at bottomRow, and so
 * does the filling of the index.
 */
#include "board/grid/BoardData.h"

#include <algorithm>

#include "board/conditions/AbstractLoseCondition.h"
#include "board/conditions/AbstractWinCondition.h"
#include "board/grid/ConfigLevel.h"
#include "board/grid/ConfigurationSets.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/level/LevelData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/level/WinExtraAction.h"
#include "board/spawning/BoardDataProvider.h"
#include "board/spawning/ProbabilisticBoardController.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(BoardData)

BoardData* BoardData::Current() {
    return Match3BoardGameLogic::IsInstanceValid() ? Match3BoardGameLogic::Instance()->CurrentBoardData() : nullptr;
}

void BoardData::OnEnable() {
    // Tiles that came and went while the board was hidden.
    InitializeTilesDatabase();
    // Both events are shared by all boards, so the handlers must cope with tiles that belong to
    // another one.
    DefaultTile::OnAnyTileAttachedToBoard.Add(this, &BoardData::HandleOnAnyTileAttachedToBoard);
    Match3BoardElement::OnAnyElementDestroyed.Add(this, &BoardData::HandleOnAnyElementDestroyed);
}

void BoardData::OnDisable() {
    // The events outlive the board, so a handler left behind would be called on a board that is
    // hidden or gone.
    DefaultTile::OnAnyTileAttachedToBoard.Remove(this, &BoardData::HandleOnAnyTileAttachedToBoard);
    Match3BoardElement::OnAnyElementDestroyed.Remove(this, &BoardData::HandleOnAnyElementDestroyed);
}

void BoardData::InitComponent() {
    SetProvider(Get<BoardDataProvider>());
    // The grid comes before SetBottomRow, whose event may lead listeners to ask for cells, and
    // before InitializeTilesDatabase, which reads them.
    CreateGrid();
    SetBottomRow(numRows - 1);
    FirstEmptyRow = -1;
    if (provider) provider->InitComponent();
    if (auto* chances = ProbabilisticBoardController()) chances->InitComponent(false);
    if (Match3BoardRenderer* renderer = BoardRenderer()) renderer->InitComponent();
    if (AbstractWinCondition* goal = WinCondition()) goal->InitComponent();
    if (AbstractLoseCondition* limit = LoseCondition()) limit->InitComponent();
    InitializeTilesDatabase();
    // Emptied first, so that a second InitComponent doesn't list a controller twice. GetController
    // gives the first that fits, in this order.
    boardControllers.clear();
    for (AbstractBoardController* controller : GetAllInChildren<AbstractBoardController>()) {
        boardControllers.push_back(controller);
    }
}

// The grid.

void BoardData::CreateGrid() {
    // The size is kept apart from numRows and numColumns, which their setters change without
    // touching the grid. A negative size becomes 0, as it would turn into a huge count in
    // std::size_t.
    gridRows = std::max(numRows, 0);
    gridColumns = std::max(numColumns, 0);
    grid.assign(std::size_t(gridRows) * gridColumns, nullptr);
}

Match3BoardPiece* BoardData::At(int row, int column) const {
    // Both sizes are checked: after SetNumRows(10) on a grid made with 8 rows, row 9 is a valid
    // position but has no slot. With 8 columns, row 2 and column 3 lie at 3 + 2 * 8 = 19.
    if (!IsValidBoardPosition(row, column) || row >= gridRows || column >= gridColumns) return nullptr;
    return grid[column + row * gridColumns];
}

void BoardData::Set(int row, int column, Match3BoardPiece* cell) {
    if (row < 0 || row >= gridRows || column < 0 || column >= gridColumns) {
        Engine::Log::Error("[BoardData] No place on the board for " +
                           (cell ? "\"" + cell->Name() + "\"" : "an empty slot") + " at " +
                           BoardCoord{row, column}.ToString());
        return;
    }
    grid[column + row * gridColumns] = cell;
    // None just empties the slot. The cell that stood there before isn't told of it here.
    if (!cell) return;
    cell->SetBoard(this);
    cell->SetBoardPosition(row, column);
}

bool BoardData::IsValidBoardPosition(int row, int col) const {
    return row >= 0 && row < numRows && col >= 0 && col < numColumns;
}

bool BoardData::IsValidCoord(int row, int col) const {
    return row >= 0 && row <= bottomRow && col >= 0 && col < numColumns;
}

bool BoardData::IsLaterBoard() const {
    const auto* level = GetInParents<LevelData>();
    return level && level->BoardDatas().front() != this;
}

BoardCoord BoardData::GetBoardPosition(int row, int column) const {
    const Match3BoardPiece* cell = At(row, column);
    return cell ? cell->BoardPosition() : BoardCoord::None();
}

void BoardData::SetBottomRow(int value) {
    if (value == bottomRow) return;
    // The visible rows stay in play. With 12 rows, 8 of them visible, the value is held between 7
    // and 11, so 3 becomes 7; with 5 rows only 4 is possible.
    bottomRow = std::clamp(value, std::min(NumVisibleRows, numRows) - 1, numRows - 1);
    OnBottomRowChanged();
}

void BoardData::SwitchTiles(DefaultTile* src, DefaultTile* dst, bool immediate) {
    SwitchTiles(src->BoardPiece(), dst->BoardPiece(), immediate);
}

void BoardData::SwitchTiles(Match3BoardPiece* srcBP, Match3BoardPiece* dstBP, bool immediate) {
    DefaultTile* moved = srcBP->Tile();
    srcBP->Tile(dstBP->Tile());
    dstBP->Tile(moved);
    if (!immediate) return;
    srcBP->ResetTilePosition();
    dstBP->ResetTilePosition();
}

void BoardData::ApplyCancellableActionToAll(const std::function<bool(Match3BoardPiece*)>& func,
                                            bool takeCareOfBottomRow) const {
    if (!func) return;
    // Rows beneath bottomRow are left out unless the caller passes false. Taking the smaller value
    // guards against a bottomRow left over from a taller board.
    const int last = takeCareOfBottomRow ? std::min(numRows - 1, bottomRow) : numRows - 1;
    for (int row = 0; row <= last; row++) {
        for (int column = 0; column < numColumns; column++) {
            if (!func(At(row, column))) return;
        }
    }
}

void BoardData::ApplyActionToAll(const std::function<void(Match3BoardPiece*)>& action, bool takeCareOfBottomRow) const {
    if (!action) return;
    ApplyCancellableActionToAll(
        [&action](Match3BoardPiece* cell) {
            action(cell);
            return true;
        },
        takeCareOfBottomRow);
}

void BoardData::ApplyActionToColumn(int columnIdx, const std::function<void(Match3BoardPiece*)>& action,
                                    bool takeCareOfBottomRow) const {
    if (!action) return;
    const int last = takeCareOfBottomRow ? std::min(numRows - 1, bottomRow) : numRows - 1;
    // A column outside the grid still calls the action, once a row, with none.
    for (int row = 0; row <= last; row++) action(At(row, columnIdx));
}

void BoardData::ApplyActionToRow(int rowIdx, const std::function<void(Match3BoardPiece*)>& action, bool) const {
    if (!action || rowIdx > bottomRow) return;
    for (int column = 0; column < numColumns; column++) action(At(rowIdx, column));
}

std::string BoardData::ToString() const {
    std::string picture;
    for (int row = 0; row < numRows; row++) {
        if (row > 0) picture += '\n';
        for (int column = 0; column < numColumns; column++) {
            const Match3BoardPiece* cell = At(row, column);
            const DefaultTile* tile = cell ? cell->Tile() : nullptr;
            const TileColorType color = tile ? tile->TileColor() : TileColorType::None;
            picture += color == TileColorType::None ? "  " : Engine::NameOf(color).substr(0, 1);
            picture += "   ";
        }
    }
    return picture;
}

// The index of tiles and spawners.

void BoardData::InitializeTilesDatabase() {
    // Clearing ends the life of the lists, so a reference from GetTilesByTileType mustn't be kept
    // across this call.
    tilesByTileType.clear();
    ApplyActionToAll([this](Match3BoardPiece* cell) {
        if (cell) AddTileToDatabase(cell->Tile());
    });
    spawners = SearchSpawners();
}

std::vector<Engine::Ref<TileSpawnerBehaviour>> BoardData::SearchSpawners() const {
    std::vector<Engine::Ref<TileSpawnerBehaviour>> found;
    ApplyActionToAll([&found](Match3BoardPiece* cell) {
        if (!cell || !cell->IsTileSpawner()) return;
        if (auto* spawner = cell->Get<TileSpawnerBehaviour>()) found.push_back(spawner);
    });
    return found;
}

const TileList& BoardData::GetTilesByTileType(Types::TileType tileType) {
    // A type not met before gets an empty list here, so there is always something to refer to.
    // Adding other types later doesn't move it, since std::map keeps its entries in place.
    return tilesByTileType[tileType];
}

const TileList* BoardData::GetTilesByType(DefaultTile* tile) {
    return tile ? &GetTilesByTileType(tile->TileType()) : nullptr;
}

void BoardData::AddTileToDatabase(DefaultTile* tile) {
    if (!tile) return;
    // A tile that is put onto another cell is told of again.
    TileList& tiles = tilesByTileType[tile->TileType()];
    if (std::find(tiles.begin(), tiles.end(), Engine::Ref<DefaultTile>(tile)) == tiles.end()) tiles.push_back(tile);
}

void BoardData::RemoveTileFromDatabase(DefaultTile* tile) {
    // Looks only under the tile's present type, so the tile must still have the type it was added
    // with. One that isn't listed changes nothing, which lets HandleOnAnyElementDestroyed pass on
    // tiles of other boards.
    if (tile) std::erase(tilesByTileType[tile->TileType()], Engine::Ref<DefaultTile>(tile));
}

void BoardData::HandleOnAnyTileAttachedToBoard(DefaultTile* tile) {
    if (tile && tile->Board() == this) AddTileToDatabase(tile);
}

void BoardData::HandleOnAnyElementDestroyed(Match3BoardElement* element) {
    if (element) RemoveTileFromDatabase(Engine::As<DefaultTile>(element));
}

// What it is made from.

Data::BoardPieceSet* BoardData::BoardPieceSet() const {
    return boardPieceSet;
}
void BoardData::SetBoardPieceSet(Data::BoardPieceSet* value) {
    boardPieceSet = value;
}
Data::BorderSet* BoardData::BorderSet() const {
    return borderSet;
}
void BoardData::SetBorderSet(Data::BorderSet* value) {
    borderSet = value;
}
Data::TileSet* BoardData::TileSet() const {
    return tileSet;
}
void BoardData::SetTileSet(Data::TileSet* value) {
    tileSet = value;
}
Data::WinConditionSet* BoardData::WinConditionsSet() const {
    return winConditionsSet;
}
void BoardData::SetWinConditionsSet(Data::WinConditionSet* value) {
    winConditionsSet = value;
}
Data::LoseConditionSet* BoardData::LoseConditionsSet() const {
    return loseConditionsSet;
}
void BoardData::SetLoseConditionsSet(Data::LoseConditionSet* value) {
    loseConditionsSet = value;
}
BoardDataProvider* BoardData::Provider() const {
    return provider;
}
void BoardData::SetProvider(BoardDataProvider* value) {
    provider = value;
}

bool BoardData::SpawnersEnabled() const {
    const Data::ConfigLevel* config = ConfigLevel();
    // A board without a ConfigLevel has its spawners off.
    return config && config->SpawnersEnabled;
}

AbstractWinCondition* BoardData::WinCondition() const {
    // A find is kept for later calls, but while nothing is found each call searches again. The
    // getters below work alike.
    if (!winCondition) winCondition = GetInChildren<AbstractWinCondition>();
    return winCondition;
}

AbstractLoseCondition* BoardData::LoseCondition() const {
    if (!loseCondition) loseCondition = GetInChildren<AbstractLoseCondition>();
    return loseCondition;
}

Match3BoardRenderer* BoardData::BoardRenderer() const {
    if (!boardRenderer) boardRenderer = Get<Match3BoardRenderer>();
    return boardRenderer;
}

Data::ConfigLevel* BoardData::ConfigLevel() const {
    if (!configLevel) configLevel = GetInChildren<Data::ConfigLevel>();
    return configLevel;
}

Data::ProbabilisticBoardController* BoardData::ProbabilisticBoardController() const {
    // Data:: is needed because inside the class the plain name means this method.
    if (!probabilisticBoardController) probabilisticBoardController = Get<Data::ProbabilisticBoardController>();
    return probabilisticBoardController;
}

}  // namespace Gemvale::Core::Data

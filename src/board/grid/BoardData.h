#pragma once

#include <functional>
#include <map>

#include "core/Framework.h"
#include "engine/objects/Component.h"
#include "matching/AbstractBoardController.h"

namespace Gemvale::Core::Data {

// One board of a level: a grid of cells, row 0 on top, with its goal, its limit and everything it is made from. A tall
// board shows only some of its rows; those from 0 to BottomRow are in play.
class BoardData : public Engine::Component {
public:
    static inline Engine::Event<> OnBottomRowChanged;

    // The board in play; none outside a level.
    static BoardData* Current();

    int NumVisibleRows = 8;
    int FirstEmptyRow = -1;  // lowest row of those that were cleared and have scrolled away
    std::string boardTemplateId;
    Engine::Ref<Data::WinExtraAction> WinExtraAction;  // the bonus phase after this board is won
    // Rules that any spawner of the board carries out before its own.
    std::vector<std::shared_ptr<TileSpawnRule>> initSpawnList;

    void OnEnable() override;
    void OnDisable() override;

    void InitComponent();
    void CreateGrid();
    void InitializeTilesDatabase();

    // None outside the grid.
    Match3BoardPiece* At(int row, int column) const;
    Match3BoardPiece* At(BoardCoord place) const { return At(place.row, place.col); }
    // Tells the cell its board and place. Outside the grid it is logged and nothing changes.
    void Set(int row, int column, Match3BoardPiece* cell);
    void Set(BoardCoord place, Match3BoardPiece* cell) { Set(place.row, place.col, cell); }
    bool IsValidBoardPosition(int row, int col) const;
    bool IsValidCoord(int row, int col) const;  // and in play
    BoardCoord GetBoardPosition(int row, int column) const;
    bool IsLaterBoard() const;  // one that its level doesn't begin with

    int NumRows() const { return numRows; }
    void SetNumRows(int value) { numRows = value; }
    int NumColumns() const { return numColumns; }
    void SetNumColumns(int value) { numColumns = value; }
    int BottomRow() const { return bottomRow; }
    void SetBottomRow(int value);
    Data::BoardPieceSet* BoardPieceSet() const;
    void SetBoardPieceSet(Data::BoardPieceSet* value);
    Data::BorderSet* BorderSet() const;
    void SetBorderSet(Data::BorderSet* value);
    Data::TileSet* TileSet() const;
    void SetTileSet(Data::TileSet* value);
    Data::WinConditionSet* WinConditionsSet() const;
    void SetWinConditionsSet(Data::WinConditionSet* value);
    Data::LoseConditionSet* LoseConditionsSet() const;
    void SetLoseConditionsSet(Data::LoseConditionSet* value);
    BoardDataProvider* Provider() const;
    void SetProvider(BoardDataProvider* value);
    bool SpawnersEnabled() const;

    // Looked up when first asked for; none when the board has none.
    AbstractWinCondition* WinCondition() const;
    AbstractLoseCondition* LoseCondition() const;
    Match3BoardRenderer* BoardRenderer() const;
    Data::ConfigLevel* ConfigLevel() const;
    Data::ProbabilisticBoardController* ProbabilisticBoardController() const;
    const std::vector<Engine::Ref<TileSpawnerBehaviour>>& Spawners() const { return spawners; }
    std::vector<Engine::Ref<TileSpawnerBehaviour>> SearchSpawners() const;
    template <class T>
    T* GetController() const {
        for (const auto& controller : boardControllers) {
            if (!controller) continue;
            if (T* found = Engine::As<T>(controller)) return found;
        }
        return nullptr;
    }

    // Exchanges the tiles of two cells; immediate also moves their pictures.
    void SwitchTiles(DefaultTile* src, DefaultTile* dst, bool immediate);
    void SwitchTiles(Match3BoardPiece* srcBP, Match3BoardPiece* dstBP, bool immediate);

    // Row by row from the top. An empty slot is passed on as none.
    void ApplyActionToAll(const std::function<void(Match3BoardPiece*)>& action, bool takeCareOfBottomRow = true) const;
    // Until a call gives false.
    void ApplyCancellableActionToAll(const std::function<bool(Match3BoardPiece*)>& func,
                                     bool takeCareOfBottomRow = true) const;
    void ApplyActionToColumn(int columnIdx, const std::function<void(Match3BoardPiece*)>& action,
                             bool takeCareOfBottomRow = true) const;
    void ApplyActionToRow(int rowIdx, const std::function<void(Match3BoardPiece*)>& action,
                          bool takeCareOfBottomRow = true) const;

    // The live list; copy it before anything is destroyed.
    const TileList& GetTilesByTileType(Types::TileType tileType);
    const TileList* GetTilesByType(DefaultTile* tile);
    template <class T>
    std::vector<T*> GetTilesByTileType(Types::TileType tileType) {
        std::vector<T*> found;
        for (const auto& tile : GetTilesByTileType(tileType)) {
            if (T* known = Engine::As<T>(tile)) found.push_back(known);
        }
        return found;
    }
    void AddTileToDatabase(DefaultTile* tile);
    void RemoveTileFromDatabase(DefaultTile* tile);

    // A picture of the board in letters, one line a row.
    std::string ToString() const;

protected:
    int numColumns = 8;
    int numRows = 8;
    int bottomRow = 0;
    int gridRows = 0;  // the size the grid was made with
    int gridColumns = 0;
    std::vector<Engine::Ref<Match3BoardPiece>> grid;
    Engine::Ref<Data::BoardPieceSet> boardPieceSet;
    Engine::Ref<Data::BorderSet> borderSet;
    Engine::Ref<Data::TileSet> tileSet;
    Engine::Ref<Data::WinConditionSet> winConditionsSet;
    Engine::Ref<Data::LoseConditionSet> loseConditionsSet;
    mutable Engine::Ref<AbstractWinCondition> winCondition;
    mutable Engine::Ref<AbstractLoseCondition> loseCondition;
    mutable Engine::Ref<Match3BoardRenderer> boardRenderer;
    mutable Engine::Ref<Data::ConfigLevel> configLevel;
    mutable Engine::Ref<Data::ProbabilisticBoardController> probabilisticBoardController;
    Engine::Ref<BoardDataProvider> provider;
    std::map<Types::TileType, TileList> tilesByTileType;
    std::vector<Engine::Ref<TileSpawnerBehaviour>> spawners;
    std::vector<Engine::Ref<AbstractBoardController>> boardControllers;

private:
    void HandleOnAnyTileAttachedToBoard(DefaultTile* tile);
    void HandleOnAnyElementDestroyed(Match3BoardElement* element);

    BOOST_DESCRIBE_CLASS(BoardData, (Engine::Component),
                         (NumRows, SetNumRows, NumColumns, SetNumColumns, BottomRow, SetBottomRow, BoardPieceSet,
                          SetBoardPieceSet, BorderSet, SetBorderSet, TileSet, SetTileSet, WinConditionsSet,
                          SetWinConditionsSet, LoseConditionsSet, SetLoseConditionsSet, NumVisibleRows, boardTemplateId,
                          WinExtraAction),
                         (numColumns, numRows, boardPieceSet, borderSet, tileSet, winConditionsSet, loseConditionsSet),
                         ())
};

}  // namespace Gemvale::Core::Data

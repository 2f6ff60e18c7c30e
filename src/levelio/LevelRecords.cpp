/*
 * Turns live levels and boards into records for storing, and builds them again from such records.
 * On the way out a board record notes its sets by name, its size, flags and tile table, and hands
 * conditions, controllers and cells to Serializer for records of their own. On the way back the
 * order counts: sets come first because tiles, conditions and cells are looked up in them, then
 * sizes and grid, then cells, and last the controllers, which point at cells by coordinate. A full
 * board's record must have passed Check before Deserialize, which reads the size and the cell list
 * without testing that they are there.
 */
#include "levelio/LevelRecords.h"

#include <set>

#include "board/conditions/AbstractLoseCondition.h"
#include "board/conditions/AbstractWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/BorderManager.h"
#include "board/grid/ConfigLevel.h"
#include "board/grid/ConfigurationSets.h"
#include "board/grid/DataController.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/level/LevelData.h"
#include "board/spawning/BoardDataProvider.h"
#include "board/spawning/ProbabilisticBoardController.h"
#include "core/Debug.h"
#include "core/ReflectionUtils.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/JsonText.h"
#include "engine/system/Log.h"
#include "levelio/LevelGameObjectSerializer.h"
#include "levelio/Serializer.h"
#include "matching/BoardPiecesBoardController.h"

namespace Gemvale::Serialization {

using Core::Debug;
using Engine::ContentError;

namespace {

// The limit is on the product, 4096, and not on a side: 1 x 4096 passes, 65 x 64 doesn't.
constexpr int mostCells = 64 * 64;

// A board may do without a goal or a limit, but not without the one that it names.
void TellMissing(const char* kind, const SerializableObject* record) {
    const std::string text =
        std::string("[BoardDataSO] There is no ") + kind + " Condition Set selected or it is empty.";
    if (record) {
        // The name stands in when the id is empty, so the log still says which condition was asked
        // for. Neither branch throws; the board is built without the condition.
        Engine::Log::Error(text + " Condition = " + (record->id.empty() ? record->name : record->id));
    } else {
        Debug::LogWarning(text);
    }
}

// A missing set becomes an empty name. AbstractLevelSO::Deserialize reads that as no set named and
// leaves the level's set alone.
template <class T>
std::string NameOfSet(const T* set) {
    return set ? set->Name() : std::string();
}

std::string CellName(int row, int column) {
    return "[" + std::to_string(row) + "," + std::to_string(column) + "]";
}

// Count stands for no kind here, and finding it in one of the two fields is enough to refuse the
// entry.
void Check(const RuleEntryInfo& entry, const std::string& place) {
    if (entry.spawnType == Types::TileType::Count || entry.spawnColor == TileColorType::Count) {
        throw ContentError("the cell " + place + " asks for a tile of no kind");
    }
}

// A rule without entries passes, for it asks for nothing that could be wrong.
void Check(const TileSpawnRuleInfo& rule, const std::string& place) {
    if (!rule.ruleEntries) return;
    for (const RuleEntryInfo& entry : *rule.ruleEntries) Check(entry, place);
}

void Check(const BoardPieceSO& piece) {
    const std::string place = CellName(piece.row, piece.col);
    if (piece.gravityDirection == TileMoveDirection::Count) throw ContentError("the cell " + place + " has no gravity");
    if (piece.initialTileSpawnRule) Check(*piece.initialTileSpawnRule, place);
    // A cell may have an initial rule without having a spawner, so this early return has to stay
    // behind the check of the initial rule.
    if (!piece.tileSpawnerInfo || !piece.tileSpawnerInfo->tileSpawnRules) return;
    for (const TileSpawnRuleInfo& rule : *piece.tileSpawnerInfo->tileSpawnRules) Check(rule, place);
}

// Controllers don't remember from which template they were made.
AbstractBoardController* TemplateOf(const AbstractBoardController& controller) {
    // Compares class descriptions by address, so the class must be exactly the same and a template
    // of a base class doesn't count. If two templates share a class, the first in the list is
    // taken.
    for (AbstractBoardController* one : DataController::GetAllControllers()) {
        if (&one->Class() == &controller.Class()) return one;
    }
    return nullptr;
}

// The template of a hole, or none.
const Match3BoardPiece* HoleOf(const BoardPieceSet& set) {
    // Holes are known by class and not by name, and classes derived from EmptyBoardPiece count
    // too. Without a class description there is nothing to compare with and the result is null.
    const Engine::ClassInfo* hole = Engine::ClassSlot<EmptyBoardPiece>::info;
    for (const Match3BoardPiece* piece : set.GetAllPrefabs<Match3BoardPiece>()) {
        if (hole && piece->Class().IsA(*hole)) return piece;
    }
    return nullptr;
}

}  // namespace

// --- Controllers -----------------------------------------------------------------------------------------------------

void BoardControllerSO::Serialize(Engine::Component* obj) {
    // The class is noted beside the id because AddControllers falls back on it when the id leads
    // to no controller.
    controllerName = obj->Class().name;
    SerializableObject::Serialize(obj);
}

void BoardControllerSO::Deserialize(Engine::Component* obj) {
    SerializableObject::Deserialize(obj);
    // Has to follow the base call, which names the object after the record's own name; here the
    // class name replaces it.
    obj->Host()->SetName(controllerName);
}

void BoardPiecesBoardControllerSO::Serialize(Engine::Component* obj) {
    BoardControllerSO::Serialize(obj);
    // The list starts out absent and is made at the first cell, so a controller without cells
    // stores no list instead of an empty one.
    boardPieces.reset();
    for (const auto& piece : static_cast<BoardPiecesBoardController*>(obj)->boardPieces) {
        if (!piece) continue;
        if (!boardPieces) boardPieces.emplace();
        boardPieces->emplace_back(piece);
    }
}

void BoardPiecesBoardControllerSO::Deserialize(Engine::Component* obj) {
    BoardControllerSO::Deserialize(obj);
    // The component was picked by id or class name and the record's type was settled apart from
    // that, so the two may disagree. Hence a checked cast here, where Serialize can use a static
    // one.
    auto* controller = Engine::As<BoardPiecesBoardController>(obj);
    if (!controller) throw ContentError("a " + obj->Class().name + " takes no cells");
    // Found by walking up, so the controller must already hang below its board. AddControllers
    // sets the parent before it calls Deserialize for this reason.
    const auto* board = obj->GetInParents<BoardData>();
    // Cells that came along with the template are dropped even when the record has no list. A
    // coordinate that leads to no cell is passed over below.
    controller->boardPieces.clear();
    for (const BoardCoordRef& place : boardPieces.value_or(std::vector<BoardCoordRef>())) {
        if (Match3BoardPiece* piece = place.GetMatch3BoardPiece(board)) controller->boardPieces.push_back(piece);
    }
}

// --- Boards ----------------------------------------------------------------------------------------------------------

void BoardDataInfoSO::Serialize(Engine::Component* obj) {
    const auto& board = *static_cast<BoardData*>(obj);
    id = board.Name();
    // Runs until no mark is left, so the copy of a copy is covered: "Main(Clone)(Clone)" becomes
    // "Main". The 7 is the length of "(Clone)".
    for (std::size_t at; (at = id.find("(Clone)")) != std::string::npos;) id.erase(at, 7);
    boardTemplateId = board.boardTemplateId;
    if (const auto* provider = board.Get<BoardDataProvider>()) {
        tilesData.emplace();
        for (const LevelTilesData& row : provider->tilesData) {
            // Tiles are stored by name, so a row without a tile has nothing to be found by later
            // and is left out.
            if (row.tile) tilesData->push_back({row.tile->Name(), row.probability, row.numMaxInBoard, row.numMaxTotal});
        }
    }
    // The set goes along because AddConditions later looks the condition up in the board's set by
    // the recorded id.
    winCond = Serializer::As<AbstractWinConditionSO>(
        Serializer::SerializeWithDataSet(board.WinCondition(), board.WinConditionsSet()));
    loseCond = Serializer::As<AbstractLoseConditionSO>(
        Serializer::SerializeWithDataSet(board.LoseCondition(), board.LoseConditionsSet()));
}

// Expects a board that already has its sets, since tiles and conditions are looked up in them.
// BoardDataSO doesn't call this version: it must put its sets in place halfway through, so it
// repeats these steps, and a step added here has to be added there as well.
void BoardDataInfoSO::Deserialize(Engine::Component* obj) {
    auto& board = *static_cast<BoardData*>(obj);
    board.Host()->SetName(id);
    board.boardTemplateId = boardTemplateId;
    FillTileTable(board);
    AddConditions(board);
}

void BoardDataInfoSO::FillTileTable(BoardData& board) const {
    // A missing or empty table leaves the board's provider as it is; a table with rows replaces
    // the old one whole.
    if (!tilesData || tilesData->empty()) return;
    auto* provider = board.Host()->GetOrAdd<BoardDataProvider>();
    provider->tilesData.clear();
    // Tested after the clearing, so a board without a tile set ends up with an empty table and not
    // with old rows.
    if (!board.TileSet()) return;
    for (const LevelTileInfo& row : *tilesData) {
        if (auto* tile = board.TileSet()->GetPrefabByName<DefaultTile>(row.name)) {
            provider->tilesData.push_back({tile, row.probability, row.numMaxInBoard, row.numMaxTotal});
        } else {
            // An unknown tile costs its own row; the other rows are still added.
            Engine::Log::Error("[BoardDataSO] There is no tile \"" + row.name + "\"");
        }
    }
}

void BoardDataInfoSO::AddConditions(BoardData& board) const {
    // Without a record the lookup is skipped and TellMissing gets null, which makes a warning. A
    // record whose condition can't be made gives an error instead. The limit below follows the
    // same pattern.
    const bool hasGoal = winCond && LevelGameObjectSerializer::DeserializeSetItemById<AbstractWinCondition>(
                                        board.WinConditionsSet(), *winCond, winCond->id, board.Host());
    if (!hasGoal) TellMissing("Win", winCond.get());
    const bool hasLimit = loseCond && LevelGameObjectSerializer::DeserializeSetItemById<AbstractLoseCondition>(
                                          board.LoseConditionsSet(), *loseCond, loseCond->id, board.Host());
    if (!hasLimit) TellMissing("Lose", loseCond.get());
}

void BoardDataSO::Check() const {
    // An empty list gets through here. It is AddPieces that throws when no cell comes of it.
    if (!boardPieces) throw ContentError("a board has no cells");
    if (!boardSetup) throw ContentError("a board has cells but no size");
    const BoardSetupInfo& size = *boardSetup;
    // Dividing keeps the test free of overflow: for 100000 x 100000 the product doesn't fit an
    // int, but 4096 / 100000 is 0 and 100000 > 0 refuses it. The tests for less than 1 must come
    // first, or zero columns would divide by zero.
    if (size.rows < 1 || size.columns < 1 || size.rows > mostCells / size.columns) {
        throw ContentError("no board can have " + std::to_string(size.rows) + " x " + std::to_string(size.columns) +
                           " cells");
    }
    std::set<BoardCoord> taken;
    for (const auto& piece : *boardPieces) {
        // Empty entries are tolerated, as AddPieces skips them too.
        if (!piece) continue;
        if (piece->row < 0 || piece->row >= size.rows || piece->col < 0 || piece->col >= size.columns) {
            throw ContentError("the cell " + CellName(piece->row, piece->col) + " lies outside the grid");
        }
        // Inserting fails when the coordinate is already there, so the second record for a cell is
        // refused whatever else it says.
        if (!taken.insert({piece->row, piece->col}).second) {
            throw ContentError("there are two cells " + CellName(piece->row, piece->col));
        }
        // Must be qualified: inside the class the plain name finds the member Check, which takes
        // no argument and hides the functions above.
        Serialization::Check(*piece);
    }
}

void BoardDataSO::Serialize(Engine::Component* obj) {
    BoardDataInfoSO::Serialize(obj);
    auto& board = *static_cast<BoardData*>(obj);
    const Engine::Vector3 place = board.Host()->Position();
    position = {place.x, place.y, place.z};
    // Filled by position, in the order in which DatabaseInfo declares its members. They are all
    // strings, so a swapped pair would compile and store the wrong set.
    databaseSetup = {NameOfSet(board.BoardPieceSet()), NameOfSet(board.BorderSet()), NameOfSet(board.TileSet()),
                     NameOfSet(board.WinConditionsSet()), NameOfSet(board.LoseConditionsSet())};
    BoardSetupInfo& size = boardSetup.emplace();
    size.rows = board.NumRows();
    size.columns = board.NumColumns();
    size.visibleRows = board.NumVisibleRows;
    // Without a renderer the fresh record keeps its defaults: the default configuration, with
    // distances and offsets of 0.
    if (const Match3BoardRenderer* renderer = board.BoardRenderer()) {
        size.useDefaultConfiguration = renderer->useDefaultConfiguration;
        size.horizontalTileDistance = renderer->horizontalTileDistance;
        size.verticalTileDistance = renderer->verticalTileDistance;
        size.horizontalTileOffset = renderer->horizontalTileOffset;
        size.verticalTileOffset = renderer->verticalTileOffset;
    }
    configLevel.reset();
    if (const Data::ConfigLevel* flags = board.ConfigLevel()) {
        // Both flags and an actual BorderManager are needed, so a board that merely asks for
        // borders is stored as having none.
        const bool hasBorders = flags->EnableBorders && flags->asksForBorderManager && board.Get<BorderManager>();
        // Six bools by position, in the order of ConfigLevelInfo. A board without flags leaves
        // configLevel absent.
        configLevel = {flags->CombosEnabled,   flags->SideMoves, flags->Reshuffle,
                       flags->SpawnersEnabled, hasBorders,       flags->EnableFinalParty};
    }
    controllers.emplace();
    for (auto* controller : board.GetAllInChildren<AbstractBoardController>(true)) {
        // A controller is compared with the template of its own class, as it keeps no link to the
        // one it came from.
        auto record = Serializer::As<BoardControllerSO>(
            Serializer::SerializeComparingWithPrefab(controller, TemplateOf(*controller)));
        if (record) controllers->push_back(record);
    }
    // Each one that is built stands before those built earlier.
    std::reverse(controllers->begin(), controllers->end());
    // Made even when the board has no cells, so that Check finds a list.
    boardPieces.emplace();
    for (auto* piece : board.GetAllInChildren<Match3BoardPiece>(true)) {
        auto record = Serializer::As<BoardPieceSO>(Serializer::SerializeWithDataSet(piece, board.BoardPieceSet()));
        if (record) boardPieces->push_back(record);
    }
}

// The caller must have made sure of boardSetup and boardPieces. The sets stand at the top because
// each later lookup of a tile, condition or cell goes through them.
void BoardDataSO::Deserialize(Engine::Component* obj) {
    auto& board = *static_cast<BoardData*>(obj);
    board.Host()->SetName(id);
    board.Host()->SetPosition({position.x, position.y, position.z});
    board.boardTemplateId = boardTemplateId;
    if (databaseSetup) {
        board.SetBoardPieceSet(DataController::GetConfigSet<BoardPieceSet>(databaseSetup->boardPieceSet));
        board.SetBorderSet(DataController::GetConfigSet<BorderSet>(databaseSetup->borderSet));
        board.SetTileSet(DataController::GetConfigSet<TileSet>(databaseSetup->tileSet));
        board.SetWinConditionsSet(DataController::GetConfigSet<WinConditionSet>(databaseSetup->winConditionsSet));
        board.SetLoseConditionsSet(DataController::GetConfigSet<LoseConditionSet>(databaseSetup->loseConditionsSet));
    } else {
        // Doesn't stop the building, which goes on with whatever sets the board already has.
        Debug::LogError("[BoardDataSO] Wrong database");
    }
    board.SetNumRows(boardSetup->rows);
    board.SetNumColumns(boardSetup->columns);
    const int visible = boardSetup->visibleRows;
    // Less than 1 means that all rows are visible, and more than there are is cut down. With 9
    // rows, 0 gives 9, 12 gives 9 and 7 stays 7.
    board.NumVisibleRows = visible < 1 ? boardSetup->rows : std::min(visible, boardSetup->rows);
    auto* renderer = board.Host()->GetOrAdd<Match3BoardRenderer>();
    renderer->useDefaultConfiguration = boardSetup->useDefaultConfiguration;
    renderer->horizontalTileDistance = boardSetup->horizontalTileDistance;
    renderer->verticalTileDistance = boardSetup->verticalTileDistance;
    renderer->horizontalTileOffset = boardSetup->horizontalTileOffset;
    renderer->verticalTileOffset = boardSetup->verticalTileOffset;

    FillTileTable(board);
    board.Host()->GetOrAdd<ProbabilisticBoardController>();
    AddFlags(board);
    AddConditions(board);
    // A record without configLevel adds no manager, although a ConfigLevelInfo left at its
    // defaults would ask for one.
    if (configLevel && configLevel->enableBorderManager) board.Host()->GetOrAdd<BorderManager>();
    // Belongs between the sizes, which have to be known by now, and AddPieces, which puts cells
    // into the grid.
    board.CreateGrid();
    AddPieces(board);
    // Comes last because controllers that act on chosen cells turn their coordinates into cells of
    // the finished board.
    AddControllers(board);
}

void BoardDataSO::AddFlags(BoardData& board) const {
    // No record means no flags component, so such a board is stored without flags again.
    if (!configLevel) return;
    auto* flags = Engine::NewObject("ConfigLevel", board.Host())->AddComponent<Data::ConfigLevel>();
    flags->CombosEnabled = configLevel->enableCombos;
    flags->SideMoves = configLevel->enableSideMoves;
    flags->Reshuffle = configLevel->enableReshuffle;
    flags->SpawnersEnabled = configLevel->enableSpawners;
    flags->asksForBorderManager = configLevel->enableBorderManager;
    flags->EnableFinalParty = configLevel->enableFinalParty;
}

Match3BoardPiece* BoardDataSO::AddPiece(BoardData& board, const std::string& pieceId, int row, int column) const {
    auto* piece =
        LevelGameObjectSerializer::InstantiateItemById<Match3BoardPiece>(board.BoardPieceSet(), pieceId, board.Host());
    // Nothing has been put into the grid at this point, so an unknown id leaves the place free for
    // a hole.
    if (!piece) return nullptr;
    // Columns run to the right and rows run down, hence the minus. With distances 1.5 and 2 and
    // offsets 0.5 and 1, row 2, column 3 lies at x = 1.5 * 3 + 0.5 = 5 and y = -2 * 2 + 1 = -3.
    piece->Host()->SetLocalPosition({boardSetup->horizontalTileDistance * column + boardSetup->horizontalTileOffset,
                                     -boardSetup->verticalTileDistance * row + boardSetup->verticalTileOffset, 0});
    board.Set(row, column, piece);
    return piece;
}

void BoardDataSO::AddPieces(BoardData& board) const {
    // Works in two passes: first the pieces are made and placed, then the records fill them in. A
    // record that looks around the board thus finds the other recorded cells in place.
    std::vector<std::pair<BoardPieceSO*, Match3BoardPiece*>> made;
    std::set<std::string> missing;
    for (const auto& record : *boardPieces) {
        if (!record) continue;
        Match3BoardPiece* piece = AddPiece(board, record->id, record->row, record->col);
        if (piece) {
            made.emplace_back(record.get(), piece);
        } else if (missing.insert(record->id).second) {
            Engine::Log::Error("[BoardDataSO] There is no Board Piece Set selected or it is empty. Piece = " +
                               record->id);
        }
    }
    // Some missing cells are bearable, none at all is not. The use of the set below relies on this
    // throw, for without a single piece made there may be no set.
    if (made.empty()) throw ContentError("none of the board's cells can be made");
    for (const auto& [record, piece] : made) record->Deserialize(piece);

    // Whoever walks the board expects a cell everywhere.
    const Match3BoardPiece* hole = HoleOf(*board.BoardPieceSet());
    // Without a template for holes the loop doesn't run and the gaps stay. Otherwise it also fills
    // the places of records whose id wasn't found.
    for (int row = 0; hole && row < boardSetup->rows; row++) {
        for (int column = 0; column < boardSetup->columns; column++) {
            if (board.At(row, column)) continue;
            Match3BoardPiece* piece = AddPiece(board, hole->Name(), row, column);
            // A hole has no record to name it, so it gets its name here.
            if (piece) piece->Host()->SetName(piece->GetFormattedName(row, column));
        }
    }
}

void BoardDataSO::AddControllers(BoardData& board) const {
    // Returns before the container is made, so a board without controllers gets no empty object.
    if (!controllers || controllers->empty()) return;
    Engine::SceneObject* container = Engine::NewObject("BoardControllers");
    container->SetParent(board.Host());
    for (const auto& record : *controllers) {
        if (!record) continue;
        // The id is tried first, then the class name. If neither is known, this controller is left
        // out without a message and the rest are still built.
        const AbstractBoardController* original = DataController::GetController(record->id);
        if (!original) original = DataController::GetController(record->controllerName);
        if (!original) continue;
        AbstractBoardController* controller = Engine::Instantiate(original);
        controller->Host()->SetParent(container, false);
        // Undoes the reversed order in which Serialize stores them: A, B, C is stored as C, B, A,
        // and as each new one goes to the front, the children end up as A, B, C. Changing one side
        // means changing the other.
        controller->Host()->SetFirstSibling();
        // Waits until the controller has its parent, since the record may search upwards for the
        // board.
        record->Deserialize(controller);
    }
}

// --- Levels ----------------------------------------------------------------------------------------------------------

void AbstractLevelSO::Serialize(Engine::Component* obj) {
    auto& level = *static_cast<LevelData*>(obj);
    id = level.Name();
    AbstractLoseCondition* limit = level.SearchGlobalLoseCondition();
    // A limit without a set is given the default one, so that there is a set to store it against.
    // This changes the level that is being saved, and must come before the set's name is noted.
    if (limit && !level.LoseConditionsSet())
        level.SetLoseConditionsSet(DataController::GetDefaultConfigSet<LoseConditionSet>());
    loseConditionsSet = NameOfSet(level.LoseConditionsSet());
    globalLoseCondition =
        Serializer::As<AbstractLoseConditionSO>(Serializer::SerializeWithDataSet(limit, level.LoseConditionsSet()));
}

void AbstractLevelSO::Deserialize(Engine::Component* obj) {
    auto& level = *static_cast<LevelData*>(obj);
    level.Host()->SetName(id);
    if (!loseConditionsSet.empty())
        level.SetLoseConditionsSet(DataController::GetConfigSet<LoseConditionSet>(loseConditionsSet));
    // A level without a limit of its own is normal and gives no message. One with a limit but no
    // set gets the default set to search.
    if (globalLoseCondition) {
        if (!level.LoseConditionsSet())
            level.SetLoseConditionsSet(DataController::GetDefaultConfigSet<LoseConditionSet>());
        // Looked up by the record's name, where the conditions of a board go by id.
        const bool hasLimit = LevelGameObjectSerializer::DeserializeSetItem<AbstractLoseCondition>(
            level.LoseConditionsSet(), *globalLoseCondition, globalLoseCondition->name, level.Host());
        if (!hasLimit) TellMissing("Lose", globalLoseCondition.get());
    }
    // Boards is virtual, so the same loop builds full boards or those of a preview.
    for (const auto& record : Boards()) {
        if (!record) continue;
        LevelGameObjectSerializer::BuildBoard(*record, nullptr)->SetParent(level.Host());
    }
}

std::vector<std::shared_ptr<BoardDataInfoSO>> LevelDataSO::Boards() const {
    if (!boardDatas) return {};
    // Makes a new list of pointers to the base class. The records themselves are shared with
    // boardDatas, not copied.
    return {boardDatas->begin(), boardDatas->end()};
}

void LevelDataSO::Serialize(Engine::Component* obj) {
    AbstractLevelSO::Serialize(obj);
    boardDatas.emplace();
    for (BoardData* board : static_cast<LevelData*>(obj)->BoardDatas()) {
        // A board for which no fitting record comes back is left out of the list.
        if (auto record = Serializer::As<BoardDataSO>(Serializer::Serialize(board))) boardDatas->push_back(record);
    }
}

// An absent list gives an empty one, so callers need no test of their own.
std::vector<std::shared_ptr<BoardDataInfoSO>> LevelDataInfoSO::Boards() const {
    return boardDatas.value_or(std::vector<std::shared_ptr<BoardDataInfoSO>>());
}

}  // namespace Gemvale::Serialization

using namespace Gemvale::Serialization;

// The short names are the keys of stored levels, so changing one cuts off files written with it.
// The same key may serve different classes: "bp" is a set's name here and the list of cells in
// BoardDataSO. Both kinds of level use "bs" for their boards, which lets one text be read in full
// or as a preview.
REGISTER_CLASS(DatabaseInfo, .Named("boardPieceSet", "bp")
                                 .Named("borderSet", "b")
                                 .Named("tileSet", "t")
                                 .Named("winConditionsSet", "wc")
                                 .Named("loseConditionsSet", "lc"))
REGISTER_CLASS(BoardSetupInfo, .Named("useDefaultConfiguration", "udc")
                                   .Named("rows", "r")
                                   .Named("columns", "c")
                                   .Named("visibleRows", "vr")
                                   .Named("horizontalTileDistance", "hd")
                                   .Named("verticalTileDistance", "vd")
                                   .Named("verticalTileOffset", "vo")
                                   .Named("horizontalTileOffset", "ho"))
REGISTER_CLASS(LevelTileInfo, .TakesAnyNumber("numMaxInBoard")
                                  .TakesAnyNumber("numMaxTotal")
                                  .Named("name", "n")
                                  .Named("probability", "p")
                                  .Named("numMaxInBoard", "mib")
                                  .Named("numMaxTotal", "mit"))
REGISTER_CLASS(ConfigLevelInfo, .Named("enableCombos", "c")
                                    .Named("enableSideMoves", "sm")
                                    .Named("enableReshuffle", "r")
                                    .Named("enableSpawners", "s")
                                    .Named("enableBorderManager", "bm")
                                    .Named("enableFinalParty", "fp"))
REGISTER_CLASS(PositionInfo)
REGISTER_CLASS(BoardControllerSO)
REGISTER_CLASS(BoardPiecesBoardControllerSO, .Named("boardPieces", "bp"))
REGISTER_CLASS(BoardDataInfoSO,
               .Named("boardTemplateId", "ti").Named("tilesData", "td").Named("winCond", "wc").Named("loseCond", "lc"))
REGISTER_CLASS(BoardDataSO, .Named("position", "p")
                                .Named("databaseSetup", "ds")
                                .Named("boardSetup", "bs")
                                .Named("configLevel", "cl")
                                .Named("controllers", "ctrs")
                                .Named("boardPieces", "bp"))
REGISTER_CLASS(AbstractLevelSO, .Named("loseConditionsSet", "lcs").Named("globalLoseCondition", "glc"))
REGISTER_CLASS(LevelDataSO, .Named("boardDatas", "bs"))
REGISTER_CLASS(LevelDataInfoSO, .Named("boardDatas", "bs"))

BIND_TYPE(CustomSerializerAttribute, LevelDataSO, LevelData)
BIND_TYPE(CustomSerializerAttribute, BoardDataSO, BoardData)
BIND_TYPE(CustomSerializerAttribute, BoardControllerSO, AbstractBoardController)
BIND_TYPE(CustomSerializerAttribute, BoardPiecesBoardControllerSO, BoardPiecesBoardController)

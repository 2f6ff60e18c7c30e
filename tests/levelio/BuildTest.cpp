// Levels that are built from their text, and written back from the scene.
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "board/conditions/CombinedWinCondition.h"
#include "board/conditions/MoveLoseCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/BorderManager.h"
#include "board/grid/ConfigLevel.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/grid/WallData.h"
#include "board/level/LevelData.h"
#include "board/spawning/BoardDataProvider.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "elements/DefaultBoardPiece.h"
#include "elements/DefaultTile.h"
#include "engine/Game.h"
#include "engine/TemporaryFolder.h"
#include "engine/content/Resources.h"
#include "engine/register/JsonText.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"
#include "levelio/FileController.h"
#include "levelio/LevelGameObjectSerializer.h"
#include "levelio/Serializer.h"
#include "matching/BoardPiecesBoardController.h"

namespace Gemvale::Serialization {
namespace {

using Engine::Json;
using Engine::SceneObject;

// A controller with members of its own, as the game's are.
class TestController : public BoardPiecesBoardController {
public:
    // The board text writes this enum in two forms, as a tagged object with a value and as a bare
    // number.
    TileColorType favourite = TileColorType::None;
    std::vector<std::shared_ptr<WallData>> walls;
    // Naming the base class brings its members along, and the two listed here can then be filled
    // from a controller's "ep" by name.
    BOOST_DESCRIBE_CLASS(TestController, (BoardPiecesBoardController), (favourite, walls), (), ())
};

// Two rows of three cells with flaws on purpose: the tile "Nothing" and the controller "Gone"
// don't exist, a controller refers to a cell [9,9], and [1,0] and [1,1] are left out. Tests change
// it through JSON pointers such as /bp/1 or /ctrs/1, so the order inside its lists matters.
const char* const board = R"({"id":"Garden","p":{"x":3.0,"y":0.0,"z":0.0},
    "ds":{"bp":"Cells","b":"","t":"Tiles","wc":"Goals","lc":"Limits"},
    "bs":{"r":2,"c":3,"hd":1.0,"vd":2.0,"vo":4.0,"ho":-4.0,"udc":false},
    "td":[{"n":"Pink","p":1.0,"mib":-1,"mit":-1},{"n":"Nothing","p":1.0}],
    "cl":{"bm":false,"sm":true},
    "wc":{"$type":"Gemvale.Serialization.CombinedWinConditionSO, Game","n":"All","i":"Several","conds":[
        {"n":"Roses","i":"Several","comb":true},{"i":"Unknown"}]},
    "lc":{"n":"Moves","i":"Moves","ep":{"MaxMoves":25,"CheckMoves":false,"movesLeft":9}},
    "ctrs":[{"i":"First","controllerName":"First","ep":{"favourite":{"$enumType":"Gemvale.Core.Types.TileColorType","value":3},
                "walls":{"$type":"List","$values":[{"BoardPieceRef":{"row":1,"col":2},"WallType":1,"WallDirection":"Left"}]}}},
            {"$type":"Gemvale.Serialization.BoardPiecesBoardControllerSO, Game","i":"Gone","controllerName":"First",
                "ep":{"favourite":2},"bp":[{"r":0,"c":1},{"r":9,"c":9},{"r":1,"c":0}]}],
    "bp":[{"i":"Floor","r":0,"c":0,"td":true,"l":true,"h":2,"tsr":{"cp":true,"sr":[{"noe":2,"re":[{"rt":false}]}]},"isr":{"re":[]}},
          {"i":"Floor","r":0,"c":1,"gv":0,"isr":{"re":[{"c":1,"rc":false,"wc":"Roses","exg":[2]}]}},
          {"$type":"EmptyBoardPieceSO, Game","i":"Hole","t":1,"r":0,"c":2,"e":true},
          {"i":"Floor","r":1,"c":2}]})";

// Gives a test an empty engine and a small content folder of its own, with just the templates and
// sets that the board text names. TearDown clears the scene while the folder still exists, since
// members are destroyed after it.
class LevelBuild : public testing::Test {
protected:
    void SetUp() override {
        Engine::Game::ResetAll();
        const std::string sets = "Gemvale/Configuration/Sets/";
        Write("Templates/Floor", R"({"components":{"DefaultBoardPiece":{}}})");
        Write("Templates/Hole", R"({"components":{"EmptyBoardPiece":{}}})");
        Write("Templates/Pink", R"({"components":{"DefaultTile":{"TileColor":"Pink"}}})");
        Write("Templates/Several", R"({"components":{"CombinedWinCondition":{}}})");
        Write("Templates/Moves", R"({"components":{"MoveLoseCondition":{}}})");
        // A set lists the templates that a board may use. The board's "ds" names a set, and an "i"
        // such as "Floor" then picks a template from it.
        Write(sets + "Cells", R"({"class":"BoardPieceSet","prefabs":["Templates/Floor","Templates/Hole"]})");
        Write(sets + "Tiles", R"({"class":"TileSet","prefabs":["Templates/Pink"]})");
        Write(sets + "Goals", R"({"class":"WinConditionSet","prefabs":["Templates/Several"]})");
        Write(sets + "Limits", R"({"class":"LoseConditionSet","prefabs":["Templates/Moves"]})");
        Write("Controllers/First", R"({"components":{"TestController":{}}})");
        // This template has no BorderManager, so a board gets one here only if a test adds it.
        Write("Gemvale/Configuration/BoardTemplates/DefaultBoardTemplate",
              R"({"components":{"BoardData":{"WinConditionsSet":")" + sets + R"(Goals","LoseConditionsSet":")" + sets +
                  R"(Limits"},"Match3BoardRenderer":{},"BoardDataProvider":{}}})");
        Engine::Resources::SetFolders({folder / "content"});
    }
    void TearDown() override { Engine::Game::ResetAll(); }

    // The name is a resource path without its ending: "Templates/Floor" becomes
    // content/Templates/Floor.json in the temporary folder.
    void Write(const std::string& name, const std::string& text) {
        Engine::Files::Write(folder / ("content/" + name + ".json"), text);
    }
    // Gives null if nothing could be built. Otherwise the tree stands in the scene until it is
    // destroyed or the engine is reset.
    static SceneObject* Build(const std::string& text) {
        return LevelGameObjectSerializer::DeserializeLevelDataToGameObjectFromStringText(text);
    }
    // Wraps one board text, or several with commas between them, in a level. The level has a limit
    // of 7 moves, distinct from the board's 25, so a test can tell which of the two it reads.
    static std::string Level(const std::string& boards) {
        return R"({"id":"Hotel","lcs":"Limits","glc":{"n":"Moves","ep":{"MaxMoves":7}},"bs":[)" + boards + "]}";
    }
    // Lists the direct children in their order, without going deeper.
    static std::vector<std::string> Names(const SceneObject* object) {
        std::vector<std::string> names;
        for (const SceneObject* child : object->Children()) names.push_back(child->NameText());
        return names;
    }

    TemporaryFolder folder;
    // Collects the log from before SetUp to the end of the test, so counts taken from it add up
    // over all that a test builds.
    Engine::Log::Capture log;
};

TEST_F(LevelBuild, ATextBecomesATree) {
    SceneObject* level = Build(Level(std::string(board) + "," + board));
    ASSERT_TRUE(level);
    // Two flaws in each of two boards make four. The goal "Unknown" and the reference to [9,9] are
    // passed over without an error.
    EXPECT_EQ(log.Errors(), 4) << "each board names a tile and a controller that are gone";
    EXPECT_TRUE(log.Contains("\"Nothing\"") && log.Contains("Gone"));
    EXPECT_EQ(level->NameText(), "Hotel");
    EXPECT_EQ(Names(level), (std::vector<std::string>{"Moves", "Garden", "Garden"}));
    EXPECT_EQ(level->Child(0)->Get<MoveLoseCondition>()->MaxMoves, 7);

    auto* garden = level->Child(1)->Get<BoardData>();
    // Goal and limit come before the cells, the cells keep the order of the text, and the holes
    // for [1,0] and [1,1] follow after the last written cell.
    EXPECT_EQ(Names(garden->Host()),
              (std::vector<std::string>{"ConfigLevel", "All", "Moves", "[0,0] Floor", "[0,1] Floor", "[0,2] Hole",
                                        "[1,2] Floor", "[1,0] Hole", "[1,1] Hole", "BoardControllers"}))
        << "places without a cell become holes";
    EXPECT_EQ(garden->Host()->Position().x, 3);
    EXPECT_EQ(garden->NumVisibleRows, 2);
    EXPECT_EQ(garden->Get<BorderManager>(), nullptr);
    // The text says nothing about combos, so that one is on by default.
    EXPECT_TRUE(garden->ConfigLevel()->SideMoves && garden->ConfigLevel()->CombosEnabled);
    // The unknown tile is left out and takes no empty place in the list.
    ASSERT_EQ(garden->Get<BoardDataProvider>()->tilesData.size(), 1u);
    EXPECT_EQ(garden->Get<BoardDataProvider>()->tilesData[0].tile->TileColor(), TileColorType::Pink);
    const auto* moves = Engine::As<MoveLoseCondition>(garden->LoseCondition());
    EXPECT_EQ(moves->MaxMoves, 25);
    EXPECT_FALSE(moves->CheckMoves);

    const Match3BoardPiece* corner = garden->At(0, 0);
    EXPECT_EQ(corner->Health(), 2);
    // An initial rule with an empty list is kept as it is and means no tile, unlike a missing
    // rule, which the last cell shows.
    EXPECT_TRUE(corner->IsTileSpawner() && corner->AllowTileDestroy() &&
                corner->initialTileSpawnRule->ruleEntries.empty());
    EXPECT_EQ(corner->Get<TileSpawnerBehaviour>()->tileSpawnRules[0]->numberOfExecutions, 2);
    const Match3BoardPiece* second = garden->At(0, 1);
    // Direction 0 is Left, a value like the others and not a sign that none was given.
    EXPECT_EQ(second->GravityDirection, TileMoveDirection::Left);
    EXPECT_EQ(second->initialTileSpawnRule->ruleEntries[0].winCondition->Name(), "Roses") << "goals are linked by name";
    const Match3BoardPiece* last = garden->At(1, 2);
    EXPECT_EQ(last->initialTileSpawnRule->ruleEntries.size(), 1u) << "without a rule any tile comes";
    // Columns go right from "ho" and rows go down from "vo": x is -4 + 2 * 1 = -2 and y is 4 - 1 *
    // 2 = 2.
    EXPECT_EQ(last->Host()->LocalPosition(), Engine::Vector3(-2, 2, 0));

    const SceneObject* controllers = garden->Host()->Find("BoardControllers");
    ASSERT_EQ(controllers->ChildCount(), 2);
    // The controllers stand in reverse: the second entry of the text is the first child. Its "i"
    // leads nowhere, so its controllerName "First" supplied the template.
    const auto *later = controllers->Child(0)->Get<TestController>(),
               *first = controllers->Child(1)->Get<TestController>();
    EXPECT_EQ(first->favourite, TileColorType::Blue);
    ASSERT_EQ(first->walls.size(), 1u);
    EXPECT_EQ(first->walls[0]->WallDirection, BoardElement::LinkType::Left);
    EXPECT_EQ(later->favourite, TileColorType::White);
    // Of three references the one to [9,9] is dropped. The one to [1,0] finds a hole that was
    // filled in, so controllers must be linked after the grid is complete.
    ASSERT_EQ(later->boardPieces.size(), 2u);
    EXPECT_EQ(later->boardPieces[1], garden->At(1, 0));
}

TEST_F(LevelBuild, TheSceneIsWrittenBackAsItWasRead) {
    // Builds the text, takes the record from the scene and destroys the scene before writing. The
    // record must therefore hold its values itself and not lean on the objects.
    const auto rewritten = [](const std::string& text) {
        SceneObject* level = Build(text);
        const auto record = LevelGameObjectSerializer::SerializeLevelDataFromGameObject(level);
        Engine::DestroyNow(level);
        return FileController::Serialize(*record);
    };
    const std::string text = rewritten(Level(board));
    const Json written = Engine::ParseJson(text)["bs"][0];
    // MaxMoves comes back as 25.0, and movesLeft from the text is gone.
    EXPECT_EQ(written["lc"]["ep"].dump(), R"({"MaxMoves":25.0,"CheckMoves":false})")
        << "only what the template has different";
    EXPECT_EQ(written["cl"]["bm"], false);
    EXPECT_EQ(written["wc"]["conds"][0]["i"], "Several") << "a renamed goal knows its template";
    EXPECT_EQ(written["bp"][0]["i"], "Floor");
    EXPECT_EQ(written["ctrs"][0]["ep"]["walls"].size(), 1u);
    // The reference outside the grid is lost for good and the others keep their order. The
    // controllers are back in the order of the text, so the reversal in the scene is undone on
    // writing.
    EXPECT_EQ(written["ctrs"][1]["bp"].dump(), R"([{"r":0,"c":1},{"r":1,"c":0}])");
    // Controllers are named after their class from now on.
    EXPECT_EQ(rewritten(rewritten(text)), rewritten(text));
}

TEST_F(LevelBuild, ASingleBoardAndAPreview) {
    SceneObject* single = Build(board);
    ASSERT_TRUE(single);
    EXPECT_TRUE(single->Get<BoardData>());
    // A text is tried as a level first. That fails because a board's "bs" is an object where a
    // level has a list, and it leaves this line before the text is taken as a board.
    EXPECT_TRUE(log.Contains("[FileController] Error in deserialization = "));
    Engine::DestroyNow(single);
    const int before = log.Errors();
    SceneObject* preview =
        LevelGameObjectSerializer::DeserializeLevelDataInfoToGameObjectFromStringText(Level(board), nullptr);
    ASSERT_TRUE(preview);
    // A full build of the same text logs two errors. The preview logs none, as it makes neither
    // tiles nor controllers, just the goal and the limit.
    EXPECT_EQ(log.Errors(), before);
    EXPECT_EQ(Names(preview->Child(1)), (std::vector<std::string>{"All", "Moves"}));

    EXPECT_FALSE(LevelGameObjectSerializer::DeserializeLevelDataOrBoardDataToGameObjectFromStringText("neither"));
    EXPECT_EQ(log.Errors(), before + 3) << "as a level, as its only board, and as a board";
}

TEST_F(LevelBuild, WhatCantBeBuiltLeavesNothing) {
    // A case is the place to change, the JSON to put there and a part of the message expected.
    // With two rows, row 2 is the first one outside; moving the second cell to column 0 makes it
    // meet the first; and a size of null is told apart from a size that makes no sense.
    const struct {
        const char *where, *what, *fault;
    } cases[] = {
        {"/bp/1/r", "2", "the cell [2,1] lies outside the grid"},
        {"/bp/1/c", "-1", "the cell [0,-1] lies outside the grid"},
        {"/bp/1/c", "0", "there are two cells [0,0]"},
        {"/bp/1/gv", "4", "the cell [0,1] has no gravity"},
        {"/bp/1/isr/re/0/c", "9", "the cell [0,1] asks for a tile of no kind"},
        {"/bp", "null", "a board has no cells"},
        {"/bs", "null", "a board has cells but no size"},
        {"/bs/r", "-3", "no board can have -3 x 3 cells"},
        {"/bs/c", "9999999", "no board can have 2 x 9999999 cells"},
        {"/lc/ep/MaxMoves", "2147483647", "is too large a number"},
        {"/ds/bp", "\"../../Cells\"", "none of the board's cells can be made"},
        {"/lc/ep/MaxMoves", "\"many\"", "is no number"},
        {"/ctrs/1/ep/favourite", "77", "is no TileColorType"},
        {"/wc/$type", "\"Gemvale.Serialization.DestroyTileWinConditionSO\"", "doesn't fit a CombinedWinCondition"},
    };
    for (const auto& [where, what, fault] : cases) {
        Json broken = Engine::ParseJson(board);
        // The change is made on a fresh copy, so one case doesn't carry over into the next.
        broken[Json::json_pointer(where)] = Engine::ParseJson(what);
        // A capture for this case alone, so that a message from an earlier case can't satisfy the
        // check.
        Engine::Log::Capture here;
        // The first board is sound and must go too.
        EXPECT_EQ(Build(Level(std::string(board) + "," + broken.dump())), nullptr) << where;
        EXPECT_TRUE(here.Contains(fault)) << where;
        // No root object may be left: the sound board, built before the broken one, has to go
        // along with the level.
        EXPECT_TRUE(Engine::AllRoots().empty()) << where;
    }
}

TEST_F(LevelBuild, UnknownKeysCapsAndTallBoardsAreTaken) {
    // Values that look odd but are allowed. The largest int is fine as "mit", though MaxMoves
    // refuses it, and 70 rows of 3 give 210 places, of which the 206 without a cell become holes.
    const std::pair<const char*, const char*> cases[] = {
        {"/savedAt", "1700000000"}, {"/lc/ep/savedAt", "1700000000"}, {"/td/0/mit", "2147483647"}, {"/bs/r", "70"}};
    for (const auto& [where, what] : cases) {
        Json odd = Engine::ParseJson(board);
        odd[Json::json_pointer(where)] = Engine::ParseJson(what);
        EXPECT_TRUE(Build(Level(odd.dump()))) << where;
    }
}

TEST_F(LevelBuild, EmptyItemsOfAControllersListsAreDropped) {
    Json odd = Engine::ParseJson(board);
    odd["ctrs"][1]["ep"]["walls"] = Engine::ParseJson("[null, {}]");
    // The second entry is the first controller in the tree, so this finds the changed one. Its
    // null is dropped, while {} becomes a wall with default values.
    const auto& walls = Build(Level(odd.dump()))->GetInChildren<TestController>(true)->walls;
    ASSERT_EQ(walls.size(), 1u);
    EXPECT_TRUE(walls[0]);
}

TEST_F(LevelBuild, LevelsAndBoardsGoThroughFiles) {
    using Files = LevelGameObjectSerializer;
    SceneObject* level = Build(Level(board));
    level->Child(1)->AddComponent<BorderManager>();  // as the game's board template brings one
    Files::SerializeLevelDataFromGameObject(level, folder / "level.json");
    Files::SerializeBoardDataFromGameObject(level->Child(1), folder / "board.json");
    // The board was read with "bm" false and is written that way, even though a BorderManager now
    // stands on it.
    EXPECT_FALSE(FileController::LoadJsonInPath<BoardDataSO>(folder / "board.json")->configLevel->enableBorderManager);
    // One function reads both kinds of file, and the component on the root tells which kind it
    // was.
    EXPECT_TRUE(
        Files::DeserializeLevelDataOrBoardDataToGameObjectFromPath(folder / "level.json", nullptr)->Get<LevelData>());
    EXPECT_TRUE(
        Files::DeserializeLevelDataOrBoardDataToGameObjectFromPath(folder / "board.json", nullptr)->Get<BoardData>());
    EXPECT_FALSE(Files::DeserializeLevelDataOrBoardDataToGameObjectFromPath(folder / "none.json", nullptr));
    EXPECT_TRUE(log.Contains("Loading error from path = "));

    const auto record = FileController::LoadJsonInPath<BoardDataSO>(folder / "board.json");
    // The steps upwards are cut from the name, so the file ends up as mine.json inside the
    // persistent folder.
    FileController::SaveJsonInExternalPath("../../mine.json", record.get());
    EXPECT_TRUE(Engine::Files::Exists(FileController::JSON_PERSISTENT_FULL_PATH() + "mine.json"));
    const auto again = FileController::LoadJsonInExternalPath<BoardDataSO>("mine.json");
    ASSERT_TRUE(again);
    EXPECT_EQ(FileController::Serialize(*again), FileController::Serialize(*record));
}

TEST_F(LevelBuild, RecordsThatNoLevelUsesCarryTheirValues) {
    const struct {
        const char *component, *record, *values;
    } cases[] = {
        {"RescueLoseCondition", "RescueLoseConditionSO", R"({"MaxMoves":9.0})"},
        {"LayeredTile", "LayeredTileSO", R"({"Health":3})"},
        {"JailBlockerBoardPiece", "LayeredBoardPieceSO", R"({"DestroyLayerOnNearbyMatch":true,"canMatchTile":false})"},
        {"TestBoardController", "BoardControllerSO", R"({"testInt":12})"},
    };
    // The shelf is inactive, so the components can be filled and compared without taking part in a
    // running scene.
    SceneObject* shelf = Engine::NewObject("Shelf");
    shelf->SetActive(false);
    for (const auto& [component, recordName, values] : cases) {
        const Engine::ClassInfo& type = *Engine::Register::Find(component);
        Engine::Component* from = Engine::NewObject("From", shelf)->AddComponent(type);
        Engine::Component* to = Engine::NewObject("To", shelf)->AddComponent(type);
        const Json wanted = Engine::ParseJson(values);
        // The values go from JSON into one component, through a record into a fresh second one and
        // back to JSON. The second starts with its defaults, so what is found there came through
        // the record.
        Engine::Populate(Engine::SelfOf(from), type, wanted);
        const auto record = Serializer::SerializePrefab(from);
        EXPECT_EQ(Serializer::FindCustomSerializer(&type)->shortName, recordName);
        record->Deserialize(to);
        Json taken = Engine::ToJson(Engine::SelfOf(to), type);
        // Just the wanted names are compared. A name that is missing from the result reads as null
        // and so fails the check.
        for (const auto& [name, value] : wanted.items()) EXPECT_EQ(taken[name], value) << component << "." << name;
    }
}

TEST_F(LevelBuild, ARecordBecomesAnObjectOfItsOwn) {
    auto* tile = Engine::NewObject("Tile")->AddComponent<DefaultTile>();
    tile->SetTileColor(TileColorType::Blue);
    // The record makes a new object with the same values and doesn't hand back the tile it was
    // taken from.
    const auto* made = Serializer::Deserialize<DefaultTile>(*Serializer::Serialize(tile));
    ASSERT_TRUE(made && made != tile);
    EXPECT_EQ(made->TileColor(), TileColorType::Blue);
    // A record class that can't be made from the given argument throws and doesn't return null.
    EXPECT_THROW(ReflectionUtils::CreateInstance(*Engine::Register::Find("DefaultTileSO"), 7), std::invalid_argument);
}

TEST_F(LevelBuild, RecordsStandForTheNearestClass) {
    // The search goes from a class up through its bases and takes the first record found.
    // EmptyBoardPiece has one of its own, DefaultBoardPiece falls back to the one for board
    // pieces, and BoardDataProvider finds none.
    const auto recordOf = [](const char* component) {
        const Engine::ClassInfo* found = Serializer::FindCustomSerializer(Engine::Register::Find(component));
        return found ? found->shortName : "none";
    };
    EXPECT_EQ(recordOf("MoveLoseCondition"), "AbstractLoseConditionSO");
    EXPECT_EQ(recordOf("EmptyBoardPiece"), "EmptyBoardPieceSO");
    EXPECT_EQ(recordOf("DefaultBoardPiece"), "BoardPieceSO");
    EXPECT_EQ(recordOf("WallsController"), "BoardControllerSO");
    EXPECT_EQ(recordOf("BoardDataProvider"), "none");
    const Engine::ClassInfo* common = Engine::Register::Find("SerializableObject");
    // The way back, from record to component, gives null for the common base, which stands for no
    // component.
    EXPECT_EQ(Serializer::GetSerializedTypeFromCustomSerializer(common), nullptr);
}

}  // namespace
}  // namespace Gemvale::Serialization

// Registers the class by name, so that the template Controllers/First can ask for
// "TestController". It stands outside the namespaces and therefore needs the full name.
REGISTER_CLASS(Gemvale::Serialization::TestController)

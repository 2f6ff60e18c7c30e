#pragma once

// A small level, made in code from a text picture, with everything in its scene that a level needs:
//
//     TEST_F(TestBoard, AMatchIsDestroyed) {
//         Play("R G B\n"
//              "G R R\n"
//              "B . G");
//         EXPECT_TRUE(Swap({0, 0}, TileMoveDirection::Bottom));
//         Rest();
//         EXPECT_EQ(Picture(), "_ _ _\n"
//                              "G G B\n"
//                              "B . G");
//     }
//
// Letters are colours (see Letters below), '.' is a hole, '_' a cell without a tile. Nothing refills the board unless
// options.spawners is set, and ready-made matches stay unless options.undoMatches is.

#include <gtest/gtest.h>

#include <sstream>

#include "board/conditions/AbstractWinCondition.h"
#include "board/conditions/MoveLoseCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/BorderManager.h"
#include "board/grid/ConfigLevel.h"
#include "board/grid/ConfigurationSets.h"
#include "board/grid/Match3BoardRenderer.h"
#include "board/level/BoardAnimations.h"
#include "board/level/LevelData.h"
#include "board/level/LevelLoader.h"
#include "board/level/LockChecker.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/level/StabilityChecker.h"
#include "board/spawning/BoardDataProvider.h"
#include "board/spawning/ProbabilisticBoardController.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "elements/DefaultBoardPiece.h"
#include "elements/DefaultTile.h"
#include "elements/Move.h"
#include "elements/effects/EffectsController.h"
#include "engine/Game.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/physics/KinematicBody.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "matching/ControllerManager.h"
#include "matching/MoveController.h"
#include "matching/finder/MatchesFinderByTiles.h"
#include "matching/finder/MatchesUndoer.h"
#include "matching/moves/BoardShuffleController.h"
#include "matching/moves/PossibleMatchesController.h"
#include "matching/rules/MatchRulePoints.h"

namespace Gemvale::Core {

// A goal that is reached when the test says so.
class TestGoal : public AbstractWinCondition {
public:
    bool reached = false;

    bool Check() override { return reached; }
    std::string GetLevelType(AbstractLoseCondition*) override { return "Test"; }
    int GetObjectivesLeft() override { return reached ? 0 : 1; }
    void Reach() {
        reached = true;
        CheckWin();
    }

    BOOST_DESCRIBE_CLASS(TestGoal, (AbstractWinCondition), (reached), (), ())
};

// Gives the level controller the level that the test has drawn.
class TestLevelLoader : public LevelLoader {
public:
    std::function<Engine::SceneObject*()> build;
    Engine::SceneObject* LoadLevel() override { return build ? build() : nullptr; }

    BOOST_DESCRIBE_CLASS(TestLevelLoader, (LevelLoader), (), (), ())
};

inline const Engine::ClassInfo& registeredTestGoal = Engine::Detail::RegisterClass<TestGoal>();
inline const Engine::ClassInfo& registeredTestLevelLoader = Engine::Detail::RegisterClass<TestLevelLoader>();

class TestBoard : public testing::Test {
protected:
    struct Options {
        bool spawners = false;     // the top row refills the board
        bool undoMatches = false;  // matches in the picture are broken before play
        bool borders = false;
        bool shuffle = false;
        int moves = 20;
        int visibleRows = 0;  // 0: all
    } options;

    static constexpr std::string_view Letters = " KWBYPORG";  // by TileColorType: pinK, White, Blue, Yellow, Purple...

    void SetUp() override {
        Engine::Game::ResetAll();
        Engine::Random::Seed(1);
        templates = Engine::NewObject("Templates");
        templates->SetActive(false);
        Engine::KeepAcrossScenes(templates);
        for (int color = 1; color < int(TileColorType::Count); color++) {
            DefaultTile* tile = AddTemplate<DefaultTile>(Letters[color], Types::TileType::NORMAL, TileColorType(color));
            tile->Host()->SetName("Tile" + Engine::NameOf(TileColorType(color)));
        }
        AddCellTemplate<DefaultBoardPiece>("DefaultBoardPiece", BoardPieceType::DEFAULT);
        AddCellTemplate<EmptyBoardPiece>("EmptyBoardPiece", BoardPieceType::EMPTY);
    }
    void TearDown() override { Engine::Game::ResetAll(); }

    // A kind of tile for the picture: AddTemplate<BombTile>('*', TileType::SPECIAL_BOMB). Before the board is built.
    template <class T>
    T* AddTemplate(char letter, Types::TileType type, TileColorType color = TileColorType::None) {
        Engine::SceneObject* object = Engine::NewObject("Tile" + std::string(1, letter), templates);
        object->AddComponent<Engine::BoxCollider>();
        object->AddComponent<Engine::KinematicBody>();
        object->AddComponent<Move>();
        T* tile = object->AddComponent<T>();
        tile->SetTileType(type);
        tile->SetTileColor(color);
        tileTemplates.emplace_back(letter, tile);
        return tile;
    }
    // Tiles as the game has them.
    void AddShippedTiles(std::initializer_list<std::pair<char, const char*>> tiles) {
        Engine::Resources::SetFolders(Engine::Resources::ShippedFolders());
        for (const auto& [letter, name] : tiles) {
            auto* tile = Engine::Load<DefaultTile>("Gemvale/Prefabs/Tiles/" + std::string(name));
            ASSERT_TRUE(tile) << name;
            tileTemplates.emplace_back(letter, tile);
        }
    }
    // A kind of cell, which cells[place] then names: cells[{1, 2}] = "LayeredBoardPiece".
    template <class T>
    T* AddCellTemplate(const std::string& name, BoardPieceType type) {
        T* cell = Engine::NewObject(name, templates)->AddComponent<T>();
        cell->boardPieceType = type;
        cellTemplates.push_back(cell->Host());
        return cell;
    }
    std::map<BoardCoord, std::string> cells;
    // The last touch to each level before it is initialised: more goals, walls, controllers.
    std::function<void(BoardData*)> prepare;

    // Scene singletons and controllers only.
    void MakeScene() {
        Engine::SceneObject* scene = Engine::NewObject("Game");
        scene->SetActive(false);  // until everybody is there

        Engine::SceneObject* controllers = Engine::NewObject("Controllers", scene);
        auto* manager = controllers->AddComponent<ControllerManager>();
        AddController<EffectsController>(manager);
        if (options.shuffle) AddController<BoardShuffleController>(manager);
        AddController<MoveController>(manager);
        AddController<PossibleMatchesController>(manager);
        for (const char* name : extraControllers) {
            manager->controllers.push_back(
                static_cast<AbstractController*>(Add(Engine::NewObject(name, controllers), name)));
        }

        Engine::SceneObject* finding = Engine::NewObject("Matches", scene);
        finder = finding->AddComponent<MatchesFinderByTiles>();
        finder->rules.push_back(Engine::NewObject("Line", finding)->AddComponent<MatchRulePoints>());
        auto* undoer = finding->AddComponent<MatchesUndoer>();
        undoer->active = options.undoMatches;
        undoer->respectLevelDesignConfig = false;  // the picture fixes all colours
        Add(Engine::NewObject("Input", scene), "TileSwitchInput");
        Engine::NewObject("Stability", scene)->AddComponent<StabilityChecker>();
        Engine::NewObject("Locks", scene)->AddComponent<LockChecker>();

        Engine::SceneObject* level = Engine::NewObject("Logic", scene);
        level->AddComponent<BoardAnimations>();
        logic = level->AddComponent<Match3BoardGameLogic>();
        logic->boardVisualContainer = Engine::NewObject("Boards", scene);
        loader = level->AddComponent<TestLevelLoader>();
        logic->levelLoader = loader;
        scene->SetActive(true);
    }

    // The level's objects, as a level file would give them. One picture a board.
    Engine::SceneObject* MakeLevel(const std::vector<std::string>& pictures) {
        Engine::SceneObject* level = Engine::NewObject("Level");
        auto* data = level->AddComponent<LevelData>();
        for (const std::string& picture : pictures) data->AddBoardData(MakeBoard(picture));
        return level;
    }

    BoardData* MakeBoard(const std::string& picture) {
        std::vector<std::vector<char>> rows;
        std::istringstream lines(picture);
        for (std::string line; std::getline(lines, line);) {
            std::istringstream words(line);
            rows.emplace_back();
            for (std::string word; words >> word;) rows.back().push_back(word[0]);
        }
        Engine::SceneObject* object = Engine::NewObject("Board");
        object->SetActive(false);  // as its level will be
        auto* data = object->AddComponent<BoardData>();
        data->SetNumRows(int(rows.size()));
        data->SetNumColumns(int(rows.front().size()));
        data->NumVisibleRows = options.visibleRows ? options.visibleRows : data->NumRows();
        object->AddComponent<Match3BoardRenderer>()->useDefaultConfiguration = false;
        auto* provider = object->AddComponent<BoardDataProvider>();
        object->AddComponent<ProbabilisticBoardController>();
        object->AddComponent<BorderManager>();
        data->SetBoardPieceSet(MakeSet<Data::BoardPieceSet>(cellTemplates));
        std::vector<Engine::Ref<Engine::SceneObject>> tiles;
        for (const auto& [letter, tile] : tileTemplates) {
            tiles.push_back(tile->Host());
            provider->tilesData.push_back(
                {tile, picture.find(letter) != std::string::npos && tile->TileType() == Types::TileType::NORMAL
                           ? 1.0f
                           : 0.0f});
        }
        data->SetTileSet(MakeSet<Data::TileSet>(tiles));

        auto* config = Engine::NewObject("ConfigLevel", object)->AddComponent<Data::ConfigLevel>();
        config->CombosEnabled = true;
        config->SpawnersEnabled = options.spawners;
        config->EnableBorders = options.borders;
        config->Reshuffle = options.shuffle;
        Engine::NewObject("Goal", object)->AddComponent<TestGoal>();
        Engine::NewObject("Limit", object)->AddComponent<MoveLoseCondition>()->MaxMoves = float(options.moves);

        data->CreateGrid();
        for (int row = 0; row < data->NumRows(); row++) {
            for (int column = 0; column < data->NumColumns(); column++) MakeCell(data, row, column, rows[row][column]);
        }
        if (prepare) prepare(data);
        object->SetActive(true);
        return data;
    }

    // Builds the level and begins to play.
    BoardData* Play(const std::vector<std::string>& pictures) {
        Load(pictures);
        logic->StartGame();
        Engine::Game::Frames(3);
        return Board();
    }
    BoardData* Play(const std::string& picture) { return Play(std::vector<std::string>{picture}); }
    // Builds it only.
    BoardData* Load(const std::vector<std::string>& pictures) {
        if (!logic) MakeScene();
        loader->build = [this, pictures] { return MakeLevel(pictures); };
        logic->LoadLevel();
        return Board();
    }
    BoardData* Load(const std::string& picture) { return Load(std::vector<std::string>{picture}); }

    BoardData* Board() const { return logic->CurrentBoardData(); }
    Match3BoardPiece* Cell(int row, int column) const { return Board()->At(row, column); }
    DefaultTile* Tile(int row, int column) const { return Cell(row, column) ? Cell(row, column)->Tile() : nullptr; }
    TestGoal* Goal() const { return static_cast<TestGoal*>(Board()->WinCondition()); }
    int MovesLeft() const { return static_cast<MoveLoseCondition*>(Board()->LoseCondition())->MovesLeft(); }

    // The board as it was drawn.
    std::string Picture() const {
        std::string picture;
        const BoardData* board = Board();
        for (int row = 0; row < board->NumRows(); row++) {
            if (row > 0) picture += '\n';
            for (int column = 0; column < board->NumColumns(); column++) {
                if (column > 0) picture += ' ';
                picture += LetterOf(board->At(row, column));
            }
        }
        return picture;
    }

    char LetterOf(Match3BoardPiece* cell) const {
        if (!cell || cell->IsEmpty()) return '.';
        return cell->Tile() ? LetterOf(cell->Tile()) : '_';
    }

    char LetterOf(const DefaultTile* tile) const {
        for (const auto& [letter, known] : tileTemplates) {
            if (known->TileType() == tile->TileType() && known->TileColor() == tile->TileColor()) return letter;
        }
        return '?';
    }

    bool Swap(BoardCoord place, TileMoveDirection direction) {
        return logic->TryToMoveTile(Tile(place.row, place.col), direction);
    }
    // Until nothing moves any more; false when that takes too long.
    bool Rest(float seconds = 20) {
        for (int frame = 0; frame < int(seconds * 60); frame++) {
            Engine::Game::Frames(1);
            quietFrames = IsQuiet() ? quietFrames + 1 : 0;
            if (quietFrames >= 3) {
                quietFrames = 0;
                return true;
            }
        }
        ADD_FAILURE() << "The board doesn't come to rest:\n"
                      << StabilityChecker::Instance()->DumpLocks() << LockChecker::Instance()->DumpLocks();
        return false;
    }

    Engine::Ref<Match3BoardGameLogic> logic;
    Engine::Ref<MatchesFinderByTiles> finder;
    Engine::Ref<TestLevelLoader> loader;
    std::vector<const char*> extraControllers;  // class names, set before the scene is made
    Engine::Ref<Engine::SceneObject> templates;
    std::vector<std::pair<char, Engine::Ref<DefaultTile>>> tileTemplates;
    std::vector<Engine::Ref<Engine::SceneObject>> cellTemplates;
    Engine::Log::Capture log;

private:
    static Engine::Component* Add(Engine::SceneObject* object, const char* className) {
        const Engine::ClassInfo* type = Engine::Register::Find(className);
        return type ? object->AddComponent(*type) : nullptr;
    }
    template <class T>
    void AddController(ControllerManager* manager) {
        const std::string& name = Engine::ClassOf<T>().shortName;
        manager->controllers.push_back(Engine::NewObject(name, manager->Host())->template AddComponent<T>());
    }
    template <class T>
    static T* MakeSet(const std::vector<Engine::Ref<Engine::SceneObject>>& prefabs) {
        T* set = Engine::CreateAsset<T>();
        set->prefabs = prefabs;
        return set;
    }

    void MakeCell(BoardData* board, int row, int column, char letter) {
        const auto wanted = cells.find({row, column});
        const std::string kind = wanted != cells.end() ? wanted->second
                                 : letter == '.'       ? "EmptyBoardPiece"
                                                       : "DefaultBoardPiece";
        Engine::SceneObject* source = board->BoardPieceSet()->GetPrefab(kind);
        ASSERT_TRUE(source) << kind;
        Engine::SceneObject* object = Engine::Instantiate(source, board->Host());
        object->SetName("[" + std::to_string(row) + "," + std::to_string(column) + "] " + kind);
        auto* cell = object->Get<Match3BoardPiece>();
        cell->GravityIndex = row;  // lower tiles make way first, as in level files
        cell->initialTileSpawnRule = std::make_shared<TileSpawnRule>();
        cell->initialTileSpawnRule->ruleEntries.clear();
        for (const auto& [known, tile] : tileTemplates) {
            if (known != letter) continue;
            RuleEntry entry(tile->TileType(), tile->TileColor());
            entry.randomColor = entry.randomType = false;
            cell->initialTileSpawnRule->ruleEntries.push_back(entry);
        }
        if (options.spawners && row == 0 && letter != '.') {
            auto* spawner = object->AddComponent<TileSpawnerBehaviour>();
            spawner->tileSpawnRules.push_back(std::make_shared<TileSpawnRule>(&spawner->tileSpawnRules));
            cell->SetIsTileSpawner(true);
        }
        board->Set(row, column, cell);
    }

    bool IsQuiet() const {
        return StabilityChecker::Instance()->IsStable() && !LockChecker::Instance()->IsLocked() &&
               !logic->CheckAnyTilePendingAction();
    }

    int quietFrames = 0;
};

}  // namespace Gemvale::Core

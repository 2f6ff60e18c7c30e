// What the framework offers beside the way that our own levels take.
#include "TestBoard.h"
#include "board/grid/VZ3ObjectUtils.h"
#include "board/level/LevelManager.h"
#include "board/spawning/DynamicDiffucultyData.h"
#include "board/spawning/TileProvider.h"
#include "board/spawning/TileSpawnerPull.h"
#include "core/CorvidworksSingleton.h"
#include "core/GameObjectEvent.h"
#include "core/SingletonScriptableObject.h"
#include "elements/Sound.h"
#include "elements/camera/VZ3BackgroundCamera.h"
#include "elements/powerups/DestroyTilePowerUp.h"
#include "elements/powerups/DestroyTilePowerUpView.h"
#include "elements/powerups/PowerUpsProvider.h"
#include "elements/tiles/ComboTiles.h"
#include "engine/TemporaryFolder.h"
#include "engine/drawing/Camera.h"
#include "matching/finder/ColorIslandMatchesFinder.h"
#include "matching/rules/MatchRuleComboBase.h"

namespace Gemvale::Core {
namespace {

class Porter : public Corvidworks::Core::Utils::Singleton<Porter> {
public:
    std::string heard;

    void Ring(std::string name) { heard += name; }
    void Knock() { heard += '!'; }

    BOOST_DESCRIBE_CLASS(Porter, (Engine::Component), (Ring, Knock), (), ())
};
REGISTER_CLASS(Porter)

class HouseRules : public SingletonScriptableObject<HouseRules> {
    BOOST_DESCRIBE_CLASS(HouseRules, (Engine::Asset), (), (), ())
};
REGISTER_CLASS(HouseRules)

class SidePaths : public TestBoard {};

TEST_F(SidePaths, AnEventReachesTheOperationsThatItNames) {
    Porter* porter = Porter::Instance();
    Match3Engine::GameObjectEvent event("door", {porter->Host(), templates}, {"Ring", "Nothing"});
    for (int i = 0; i < 2; i++) Match3Engine::GameObjectExtensions::RegisterToEvent(templates, &event, "Knock", false);
    event.RaiseEvent();
    EXPECT_EQ(Porter::Instance()->heard, "door!");
}

TEST_F(SidePaths, AssetsAreFoundAndRecordsCopied) {
    EXPECT_FALSE(HouseRules::Instance());
    HouseRules* rules = Engine::Copy(Engine::CreateAsset<HouseRules>());
    EXPECT_TRUE(HouseRules::Instance());

    VZ3Utils::AssetsByName assets;
    VZ3Utils::AddToDictionary<HouseRules>(assets, rules);
    EXPECT_EQ(VZ3Utils::GetSelectedSet<HouseRules>(0, assets), rules);
    LevelConfig level;
    level.id = 7;
    EXPECT_EQ(VZ3Utils::Cast<LevelConfig>(level).id, 7);
}

TEST_F(SidePaths, ProvidersMakeCopies) {
    auto* tiles = Engine::NewObject("Tiles")->AddComponent<TileProvider>();
    for (const auto& [letter, tile] : tileTemplates) tiles->tilesPrefabs.push_back(tile);
    tiles->OnEnable();
    EXPECT_EQ(LetterOf(tiles->GetTile(Types::TileType::NORMAL, TileColorType::Blue)), 'B');
    EXPECT_FALSE(tiles->GetTile(Types::TileType::DROPPER, TileColorType::Blue));

    auto* hammer = Engine::NewObject("Hammer", templates)->AddComponent<DestroyTilePowerUp>();
    hammer->id = "Hammer";
    auto* tools = Engine::NewObject("Tools")->AddComponent<PowerUpsProvider>();
    tools->PowerUpsAvailables = {hammer};
    EXPECT_TRUE(tools->GetPowerUp<DestroyTilePowerUp>("Hammer"));
    EXPECT_FALSE(tools->GetPowerUp("Saw"));
}

TEST_F(SidePaths, ALoaderWithoutFileOrTemplateGivesNoLevel) {
    EXPECT_FALSE(Engine::NewObject("Loader")->AddComponent<LevelLoader>()->LoadLevel());
}

TEST_F(SidePaths, ATapTakesAMatchAndAPauseHoldsTheRefill) {
    AddCellTemplate<BorderBoardPiece>("Rim", BoardPieceType::DEFAULT);
    AddTemplate<RainbowColorTile>('*', Types::TileType::SPECIAL_BOMB_COLOR);
    cells[{1, 0}] = "Rim";
    options.spawners = true;
    Load("R G R\nG * B");
    Engine::NewObject("Sound")->AddComponent<Sound>();
    logic->StartGame();
    Rest();
    EXPECT_EQ(static_cast<RainbowColorTile*>(Tile(1, 1))->GetNeighborTile(-1, 0), Tile(1, 0));
    EXPECT_FALSE(logic->TryToTapTile(Tile(0, 1)));

    Tile(0, 1)->SetTileColor(TileColorType::Red);
    EXPECT_TRUE(logic->TryToTapTile(Tile(0, 1)));
    EXPECT_EQ(MovesLeft(), 19);
    Rest();

    logic->SetPauseResumeGame(false);
    Tile(0, 0)->Destroy(nullptr, true, false);
    Engine::Game::Frames(5);
    EXPECT_FALSE(Tile(0, 0));
    logic->SetPauseResumeGame(true);
    Rest();
    EXPECT_TRUE(Tile(0, 0));
}

TEST_F(SidePaths, APlainSwapIsToldOnceAndLeavesNothingLocked) {
    Play("R G");
    int told = 0;
    logic->boardAnimations->SwitchTiles(Cell(0, 0), Cell(0, 1), [&] { told++; });
    Engine::Game::RunFor(1);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(Tile(0, 0)->LocalPosition(), Cell(0, 1)->LocalPosition());
    EXPECT_EQ(Tile(0, 1)->LocalPosition(), Cell(0, 0)->LocalPosition());
    EXPECT_FALSE(LockChecker::Instance()->IsLocked());
}

TEST_F(SidePaths, APreviewOfAllBoardsComesBeforeTheFirst) {
    extraControllers = {"MultiboardController"};
    Load(std::vector<std::string>(2, "R G\nG R"));
    logic->showMultiboardPreview = true;
    logic->StartGame();
    Engine::Game::RunFor(2.5f);
    EXPECT_FALSE(logic->IsReady());
    Engine::Game::RunFor(1);
    EXPECT_TRUE(logic->IsReady());
    EXPECT_EQ(Board(), logic->FirstBoardData());
}

TEST_F(SidePaths, TheHammerAndTheBackgroundEndByThemselves) {
    auto* hammer = Engine::NewObject("Hammer")->AddComponent<DestroyTilePowerUpView>();
    hammer->sprite = Engine::NewObject("Picture", hammer->Host());
    bool hasStruck = false;
    hammer->Use([&] { hasStruck = true; });
    Engine::SceneObject* background = Engine::NewObject("Background");
    background->AddComponent<Engine::Camera>();
    background->AddComponent<VZ3BackgroundCamera>();
    Engine::Game::RunFor(2);
    EXPECT_TRUE(hasStruck);
    EXPECT_FALSE(background->ActiveSelf());
}

TEST_F(SidePaths, ALevelMayBeATemplateOfItsChapter) {
    TemporaryFolder folder;
    Engine::Files::Write(folder / "VZ3Framework/Levels/Levels_2.json",
                         R"({"class": "Levels", "content": [{"id": 5, "prefabLevel": "Cellar"}]})");
    Engine::Files::Write(folder / "Cellar.json", R"({"components": {"LevelData": {}}})");
    Engine::Resources::SetFolders({folder / ""});
    auto* plain = Engine::NewObject("Loader")->AddComponent<LevelLoader>();
    LevelManager::Instance()->SetLevel(2, 5);
    const Engine::SceneObject* level = plain->LoadLevel();
    EXPECT_TRUE(level && level->Get<LevelData>());
    EXPECT_FALSE(LevelManager::Instance()->LoadLevel(2, 6));
}

TEST_F(SidePaths, ABoardCanBeLeftToChance) {
    options.spawners = options.undoMatches = true;
    prepare = [](BoardData* board) {
        for (Match3BoardPiece* cell : board->GetAllInChildren<Match3BoardPiece>(true)) Engine::DestroyNow(cell->Host());
        board->Get<Match3BoardRenderer>()->autoGenerateRandom = true;
    };
    MakeScene();
    MakeBoard("R G B Y\nO P K W\nR G B Y")->Host()->SetParent(logic->Host());  // one that is loaded is never random
    logic->LoadLevel();
    logic->StartGame();
    Rest();
    ASSERT_EQ(Picture().find_first_of("_.?"), std::string::npos) << Picture();
    Tile(2, 1)->Destroy(nullptr);
    Rest();
    EXPECT_EQ(Picture().find('_'), std::string::npos) << "it refills\n" << Picture();
}

TEST_F(SidePaths, ARuleCanDrawTilesTogetherAndATileTellsOfAVainTap) {
    Play("R G B");
    DefaultTile* tapped = nullptr;
    DefaultTile::OnTileTapFail.Add(logic, [&](DefaultTile* tile) { tapped = tile; });
    Tile(0, 1)->TapFail();
    EXPECT_EQ(tapped, Tile(0, 1));

    Engine::NewObject("Rule")->AddComponent<MatchRuleComboBase>()->CombineTilesIn({Tile(0, 0), Tile(0, 2)}, Cell(0, 1));
    Engine::Game::RunFor(1);
    for (const int column : {0, 2}) EXPECT_EQ(Tile(0, column)->LocalPosition().x, Cell(0, 1)->LocalPosition().x);
}

TEST_F(SidePaths, AFinderTakesOverTheRulesOfAnother) {
    Play("R G B");
    auto* island = Engine::NewObject("Island", templates)->AddComponent<ColorIslandMatchesFinder>();
    island->InitWith(finder);
    island->MatchWithAdjacentsOnly = !island->MatchWithAdjacentsOnly;
    auto* second = Engine::NewObject("Second", templates)->AddComponent<ColorIslandMatchesFinder>();
    second->InitWith(island);
    EXPECT_EQ(second->MatchWithAdjacentsOnly, island->MatchWithAdjacentsOnly);
    auto* third = Engine::NewObject("Third", templates)->AddComponent<MatchesFinderByTiles>();
    third->InitWith(second);
    EXPECT_EQ(third->rules, finder->rules);
    EXPECT_TRUE(third->GetInChildren<MatchRulePoints>(true));
}

TEST_F(SidePaths, ASpawnedTileThatCannotFallStandsInItsCell) {
    options.spawners = true;
    for (const auto& [letter, tile] : tileTemplates) tile->Get<Move>()->Actived = false;
    Play("R G");
    Tile(0, 0)->Destroy(nullptr, true, false);
    Rest();
    ASSERT_TRUE(Tile(0, 0));
    EXPECT_EQ(Tile(0, 0)->LocalPosition().y, Cell(0, 0)->LocalPosition().y);
}

TEST_F(SidePaths, ASpawnerGivesUpOnABoardThatNeverRests) {
    options.spawners = true;
    Play("R G");
    StabilityChecker::Instance()->IncreaseLock(logic);
    for (int round = 0; round < 400 && Tile(0, 0); round++) {
        Tile(0, 0)->Destroy(nullptr, true, false);
        Engine::Game::Frames(30);
    }
    EXPECT_FALSE(Tile(0, 0));
    EXPECT_EQ(log.Errors(), 1);
}

TEST_F(SidePaths, TheCatalogueAnswersForItsColours) {
    using enum TileColorType;
    BoardDataProvider* tiles = Play("R G")->Provider();
    DefaultTile* red = tiles->GetTilePrefab(Types::TileType::NORMAL, Red);
    tiles->SetProbabilityForTile(red, 3);
    tiles->SetMaxTilesInBoard(red, 4, 9);
    EXPECT_EQ(tiles->GetPredominantColor(), Red);
    EXPECT_EQ(tiles->GetMaxAppearancesOnBoardOfColor(Red), 4);
    EXPECT_EQ(tiles->GetMaxAppearancesOfColor(Red), 9);
    EXPECT_EQ(tiles->GetRandomTilePrefabOfColor(Red), red);
    EXPECT_EQ(tiles->GetColorForIndex(tiles->GetIndexForColor(Green)), Green);
    EXPECT_EQ(int(tiles->GetColorsForType(Types::TileType::NORMAL).size()), tiles->numMaxColors());
    EXPECT_TRUE(tiles->IsColorAvailable(tiles->GetRandomColor()));
    EXPECT_FALSE(tiles->GetRandomTilePrefabOfType(Types::TileType::DROPPER));
    const std::vector unwanted{Red};
    EXPECT_EQ(LetterOf(tiles->GetRandomTilePrefabWithNonZeroProbability(&unwanted)), 'G');
    EXPECT_TRUE(tiles->GetRandomTile() && tiles->GetFirstTile<DefaultTile>());
}

TEST_F(SidePaths, SmallHelpersStandAlone) {
    const Engine::Ref<TileSpawnerPull> spares = TileSpawnerPull::Instance();
    EXPECT_EQ(spares->cachedTransform, spares->Host());

    auto* view = Engine::NewObject("View")->AddComponent<PowerUpView>();
    view->Init(nullptr);
    bool isSeen = false;
    view->Use([&] { isSeen = true; });
    EXPECT_TRUE(isSeen) << "a tool without pictures strikes at once";

    DynamicDiffucultyData::DDRange range;
    range.toLevel = 12;
    EXPECT_NE(range.ToString().find("ToLevel:12\n"), std::string::npos);
}

}  // namespace
}  // namespace Gemvale::Core

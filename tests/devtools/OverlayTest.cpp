// The overlay over a level and the play test, in the game's own scene.
#include <SDL.h>

#include <set>

#include "board/conditions/AbstractLoseCondition.h"
#include "board/conditions/AbstractWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/ConfigurationSets.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "core/Debug.h"
#include "core/UseFramework.h"
#include "devtools/overlay/DebugLabels.h"
#include "devtools/overlay/GameCheatsController.h"
#include "devtools/players/Match3AutomationGamePlayer.h"
#include "devtools/players/Match3IAPlayer.h"
#include "devtools/trials/TestComponents.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/powerups/PowerUpsController.h"
#include "engine/DebugControls.h"
#include "engine/Time.h"
#include "engine/drawing/Batches.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Window.h"
#include "engine/input/EventSystem.h"
#include "engine/objects/Scene.h"
#include "engine/system/Random.h"
#include "matching/AbstractTileInput.h"
#include "matching/ControllerManager.h"
#include "matching/finder/AbstractMatchesFinder.h"
#include "services/ServicesTest.h"
#include "services/state/PellwynBlackboard.h"

namespace {

using namespace DebugControls;
using Engine::Game::Frames;
using Engine::Game::RunFor;

// Runs the game scene with the overlay over it, clicking its controls by their text. Load only
// brings the scene up; Play also waits until the level takes input. The logic is null until one of
// them has been called.
class Overlay : public ServicesTest {
protected:
    void SetUp() override {
        WriteContent("Blackboard.json", R"({"components": {"AssetBundleManager": {}, "PellwynBlackboard":
            {"assetBundleManager": "@", "disableTutorials": true, "enablePlaygroundCheats": true}}})");
        // The same seed for each test, so chance falls alike from run to run.
        Engine::Random::Seed(1);
    }
    // The flag is static and would stay on for later tests if one that sets it stopped early.
    void TearDown() override {
        Gemvale::Core::Debug::Enabled = false;
        ServicesTest::TearDown();
    }

    void Load(int level = 2) {
        // Set before the scene loads, so that the level is known when the game starts.
        Savegame::Current().SetNextLevel(level);
        Engine::LoadScene("Game");
        Frames(1);
        logic = Match3BoardGameLogic::Instance();
    }
    void Play(int level = 2) {
        Load(level);
        ASSERT_TRUE(Wait(30, [&] { return logic->IsReady() && InputIsOn(); }));
        // The level is ready by now; the extra time lets the board calm down before a test counts
        // matches or places tiles.
        RunFor(2);
    }
    // Counts time in frames, 60 to the second, so Wait(1, ...) runs at most 60. The condition is
    // asked before each frame and once more at the end, so it must still hold when asked twice in
    // a row.
    static bool Wait(float seconds, const std::function<bool()>& done) {
        for (int frame = 0; frame < seconds * 60 && !done(); frame++) Frames(1);
        return done();
    }
    static bool InputIsOn() { return AbstractTileInput::Instance()->IsEnabled() && Engine::EventSystem::Current(); }
    GameCheatsController* Cheats() const { return logic->Get<GameCheatsController>(); }
    Match3BoardPiece* Cell(int row, int column) const { return logic->CurrentBoardData()->At(row, column); }
    // Cells lie in the world and clicks on the screen, so the position goes through the game
    // camera first.
    static void ClickOn(const Match3BoardPiece* cell) {
        const auto* camera = Engine::FindByTag("GameCamera")->Get<Engine::Camera>();
        ClickAt(Engine::Vector2(camera->WorldToScreen(cell->Host()->Position())));
    }
    // Gives the lowest colour from 1 up that no tile has: with 1, 2 and 4 in use it is 3. Tiles
    // placed in it can match only with each other, as long as no new ones of that colour fall.
    TileColorType ColorNotOnBoard() const {
        std::set<TileColorType> seen;
        for (const DefaultTile* tile : Engine::FindAll<DefaultTile>()) seen.insert(tile->TileColor());
        int color = 1;
        while (seen.contains(TileColorType(color))) color++;
        return TileColorType(color);
    }
    // Counts from this call on, so it belongs after the moves or settling that should not count.
    // It needs the logic, which is named as the listener's owner.
    void CountMatches() {
        AbstractMatchesFinder::OnDestroyLastFoundMatches.Add(logic, [this] { matches++; });
    }

    DebugBuild debug{720, 1280};
    Engine::Ref<Match3BoardGameLogic> logic;
    int matches = 0;
};

TEST_F(Overlay, AppearsInARunningLevelAndWinsIt) {
    Play();
    ASSERT_TRUE(Cheats());
    EXPECT_FALSE(Find("Win/Lose Status: NONE")->tint);
    // This level has no further board to go to; level 20, in a test below, has two.
    EXPECT_FALSE(Find("Next Board"));
    Click("Win");
    ASSERT_TRUE(Wait(90, [] { return Find("Win/Lose Status: WIN"); }));
    EXPECT_EQ(Find("Win/Lose Status: WIN")->tint, Cheats()->winColor);
    EXPECT_EQ(log.Errors(), 0);
}

TEST_F(Overlay, ThePanelIsPaintedOverItsOwnAreaOnly) {
    Play();
    // Must outlive the drawing, as it holds for the scope in which it stands.
    const Engine::Window::Offstage stage;
    SDL_Renderer* renderer = Engine::Window::Renderer();
    ASSERT_TRUE(renderer);
    SDL_Texture* canvas = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_TARGET, 720, 1280);
    SDL_SetRenderTarget(renderer, canvas);
    // On a white ground, full red means that nothing was painted there.
    SDL_SetRenderDrawColor(renderer, 255, 255, 255, 255);
    SDL_RenderClear(renderer);
    Engine::Batches panel;
    Engine::Window::OnOverlay(panel);
    panel.Draw(renderer);
    const auto redAt = [&](Engine::Vector2 place) {
        const SDL_Rect pixel{int(place.x), int(place.y), 1, 1};
        SDL_Color colour{};
        // RGBA32 has its bytes in the order of SDL_Color's fields, so one pixel can be read
        // straight into the struct.
        SDL_RenderReadPixels(renderer, &pixel, SDL_PIXELFORMAT_RGBA32, &colour, sizeof colour);
        return colour.r;
    };
    const Engine::Area button = Find("Show Tiles")->area;
    // Just inside the button's corner it must be dark, and 30 beyond the opposite corner still
    // white.
    EXPECT_LT(redAt(button.min + 8.0f), 100);
    EXPECT_EQ(redAt(button.Max() + 30.0f), 255);
    // The renderer lets go of the canvas before it is destroyed, so later drawing doesn't go into
    // a texture that is gone.
    SDL_SetRenderTarget(renderer, nullptr);
    SDL_DestroyTexture(canvas);
}

TEST_F(Overlay, IsNeverSeenUnforcedOrInARelease) {
    Engine::NewObject("ByHand")->AddComponent<GameCheatsController>();
    Frames(1);
    EXPECT_FALSE(Find("Cheats"));
    // A controller added by hand doesn't survive its first frame, even in a debug build.
    EXPECT_FALSE(Engine::FindFirst<GameCheatsController>());

    // Set before the restart, so the program starts up as a release. After that neither Show nor
    // the key F1 may bring anything up.
    Engine::Device::Current().application.isDebugBuild = false;
    Restart();
    Play();
    EXPECT_FALSE(Cheats());
    GameCheatsController::Show();
    Engine::Input::SimulateKey(Engine::Key::F1);
    Frames(5);
    EXPECT_TRUE(Engine::DebugUI::Shown().empty());
}

TEST_F(Overlay, PlacedTilesMatchAtOnceWhileTheLocksAreListed) {
    Play();
    Cheats()->SetCheckStabilityChecker(true);
    const TileColorType color = ColorNotOnBoard();
    for (const char* control : {"Show Tiles", "By Types", "NORMAL"}) Click(control);
    Click(Engine::NameOf(color));
    // While tiles are being placed the board's own input is off, so a click puts a tile down and
    // doesn't also make a move.
    EXPECT_FALSE(InputIsOn());
    CountMatches();
    ClickOn(Cell(4, 3));
    ClickOn(Cell(4, 4));
    EXPECT_EQ(Cell(4, 4)->Tile()->TileColor(), color);
    // Two in a row are no match yet. The third, beside them, makes exactly one, without a move by
    // the player.
    EXPECT_EQ(matches, 0);
    ClickOn(Cell(4, 5));
    EXPECT_EQ(matches, 1);
    EXPECT_TRUE(Wait(1, [] { return Find("Stable Board: False"); }));
    EXPECT_TRUE(Find("Obj = "));
    // While the match is worked off the board is unstable and its locks are listed by object. Six
    // seconds later the count is back to 0 and the list is empty.
    EXPECT_FALSE(Find("UnStableLock = 0"));

    RunFor(6);
    EXPECT_TRUE(Find("UnStableLock = 0"));
    EXPECT_FALSE(Find("Obj = "));
    Click("Hide Tiles");
    EXPECT_TRUE(InputIsOn());
}

TEST_F(Overlay, PlacesATileThatIsChosenByItsTemplate) {
    Play();
    auto* first = logic->CurrentBoardData()->TileSet()->GetAllPrefabs<DefaultTile>().front();
    Click("Show Tiles");
    Click(GameCheatsController::GetTileName(first));
    Cheats()->SpawnTile({4, 4});
    // Compared by its end only, since the placed tile's name may have something before the
    // template's.
    EXPECT_TRUE(Cell(4, 4)->Tile()->Name().ends_with(first->Name()));
    EXPECT_TRUE(Cheats()->GetTileImage(Cell(4, 4)->Tile()));
}

TEST_F(Overlay, GivesBackOnlyTheInputThatItHasTaken) {
    Play();
    Click("Show Tiles");
    // The overlay took the input when the tiles were shown, so closing it must give the input back
    // without Hide Tiles.
    GameCheatsController::Toggle();
    EXPECT_TRUE(InputIsOn());

    GameCheatsController::Toggle();
    Frames(3);
    // This time the test switches the input off, not the overlay, so closing the overlay has to
    // leave it off.
    AbstractTileInput::Instance()->DisableInput();
    GameCheatsController::Toggle();
    EXPECT_FALSE(InputIsOn());
}

TEST_F(Overlay, QueuedTilesAreASpawnersNextAndItsOwnRulesGoOn) {
    Play();
    TileSpawnerBehaviour* spawner = logic->CurrentBoardData()->Spawners().at(3);
    Match3BoardPiece* cell = spawner->BoardPiece();
    // A copy, because queuing adds to the spawner's own list.
    const auto ownRules = spawner->tileSpawnRules;
    for (const char* control : {"Show Tiles", "By Types", "SPECIAL_BOMB", "Set next tile to spawn"}) Click(control);
    ClickOn(cell);
    ClickOn(cell);
    // The cell below has no spawner of its own, so this click queues nothing and the list grows by
    // two, not three.
    ClickOn(cell->Bottom());
    EXPECT_EQ(spawner->tileSpawnRules.size(), ownRules.size() + 2);
    EXPECT_EQ(GameCheatsController::GetNextTileToSpawn(cell).first, TileType::SPECIAL_BOMB);

    std::vector<TileType> spawned;
    for (int i = 0; i < 3; i++) {
        DefaultTile* tile = cell->Tile();
        // Detached first, so the cell is empty at once and the wait below can't take the old tile
        // for the new one.
        tile->DetachFromBoard();
        Engine::Destroy(tile->Host());
        // At once: it may become a part of a match, and another tile come of that.
        ASSERT_TRUE(Wait(1, [cell] { return bool(cell->Tile()); }));
        spawned.push_back(cell->Tile()->TileType());
        RunFor(1);
    }
    // The two queued bombs come first and use themselves up; the third tile follows the spawner's
    // own rules, which are then as before.
    EXPECT_EQ(spawned, (std::vector{TileType::SPECIAL_BOMB, TileType::SPECIAL_BOMB, TileType::NORMAL}));
    EXPECT_EQ(spawner->tileSpawnRules, ownRules);
}

TEST_F(Overlay, TellsOfAClickedCellAndItsTile) {
    Play();
    for (const char* control :
         {"Show Debug Tools", "Show Board Pieces Status", "Show Tiles Status", "Show board elements info", "[4,4]"}) {
        Click(control);
    }
    EXPECT_TRUE(Find("Name = " + Cell(4, 4)->Name()));
    EXPECT_TRUE(Find("Name = " + Cell(4, 4)->Tile()->Name()));
    // Replaces the tile whose details are on show. They must vanish with it, and without an error
    // from reading a tile that is gone.
    Cheats()->SpawnTile({4, 4}, TileType::NORMAL, TileColorType::White);
    Frames(2);
    EXPECT_FALSE(Find("Tile Info: ")) << "that tile is gone";
    EXPECT_EQ(log.Errors(), 0);
}

TEST_F(Overlay, FollowsTheLevelToItsNextBoardAndHandsOutPowerUps) {
    Play(20);
    Engine::NewObject("Labels")->AddComponent<HUD>();
    Click("Next Board");
    EXPECT_TRUE(Wait(10, [] { return Find("Board: 2/2"); }));
    EXPECT_FALSE(Find("Next Board"));

    auto* powerUps = ControllerManager::Instance()->GetController<PowerUpsController>();
    Click("Show New Power Ups");
    Click("Area");
    EXPECT_EQ(powerUps->ActivePowerUps.size(), 1u);
    // The label must not be there already, or finding it after the win would prove nothing.
    EXPECT_FALSE(Find("YOU "));
    // The win is reported by hand on the condition in force now, without playing the board to its
    // goal.
    logic->CurrentWinCondition()->OnWinChecked();
    Frames(2);
    EXPECT_TRUE(Find("YOU WIN!!!")) << "by the second board's goal";
}

TEST_F(Overlay, TheRandomPlayerRestsWithoutMovesAndThenPlaysToTheEnd) {
    Play();
    Engine::NewObject("Labels")->AddComponent<HUD>();
    Gemvale::Core::Debug::Enabled = true;
    auto* player = Engine::NewObject("Player")->AddComponent<Match3IAPlayer>();
    player->useOnlyRandomMoves = true;  // and only possible ones: none
    CountMatches();
    RunFor(5);
    EXPECT_TRUE(log.Contains("Taking a break"));
    Gemvale::Core::Debug::Enabled = false;
    player->useOnlyRandomMoves = false;
    RunFor(1.5f);
    // Changing the settings doesn't cut the break short: 1.5 seconds on there is still no match.
    // After it the player goes on until the level is won or lost; either will do.
    EXPECT_EQ(matches, 0);
    EXPECT_TRUE(Wait(300, [] { return !Find("Win/Lose Status: NONE"); }));
    EXPECT_TRUE(Find("YOU "));
}

TEST_F(Overlay, TheRandomPlayerAlsoSwapsBlindly) {
    Play();
    Engine::NewObject("Trial")->AddComponent<Gemvale::Core::Data::TestBoard>();
    Engine::Input::SimulateKey(Engine::Key::F);
    auto* player = Engine::NewObject("Player")->AddComponent<Match3IAPlayer>();
    player->useOnlyRandomMoves = true;
    // Swaps are now tried without asking whether they lead to anything, so matches come by luck
    // and the test waits for the first.
    player->useOnlyPossibleMoves = false;
    CountMatches();
    EXPECT_TRUE(Wait(30, [&] { return matches > 0; }));
    EXPECT_EQ(log.Errors(), 0);
}

TEST_F(Overlay, TheCounterLeavesOutWhatIsSwitchedOff) {
    Engine::SceneObject* root = Engine::NewObject("Root");
    root->AddComponent<GameObjectCounter>()->parent = root;
    Engine::SceneObject* branch = Engine::NewObject("Branch", root);
    Engine::NewObject("Leaf", branch);
    Frames(2);
    // Counts the parent itself too: Root, Branch and Leaf. Switching Branch off takes Leaf out
    // with it, which leaves 1.
    EXPECT_TRUE(Find("Board gameobjects: 3"));
    branch->SetActive(false);
    Frames(1);
    EXPECT_TRUE(Find("Board gameobjects: 1"));
}

TEST_F(Overlay, ThePlayTestKeepsALevelOpenForItsTimeAndWinsItWithFifteenMoves) {
    Load();
    // Set before the level is ready, as the play time is what the checks below depend on.
    Engine::NewObject("Driver")->AddComponent<Match3AutomationGamePlayer>()->playtestTimeSeconds = 30;
    ASSERT_TRUE(Wait(30, [&] { return logic->IsReady(); }));
    RunFor(29.5f);
    EXPECT_FALSE(logic->IsGameOver());
    // The limit is put so high that the level can't be lost in the meantime, yet it must have
    // fallen below 9990, as moves are being made.
    EXPECT_GT(logic->CurrentLoseCondition()->GetLoseCondLeft(), 9000);
    EXPECT_LT(logic->CurrentLoseCondition()->GetLoseCondLeft(), 9990) << "it plays";
    int forBonus = 0;
    // Taken at the moment the game is over, since the bonus may use up moves before the status
    // turns to WIN.
    logic->OnGameOver.Add(logic, [&] { forBonus = logic->CurrentLoseCondition()->GetLoseCondLeft(); });
    ASSERT_TRUE(Wait(20, [&] { return logic->IsGameOver(); }));
    EXPECT_EQ(forBonus, 15);
    EXPECT_TRUE(Wait(120, [] { return Find("Win/Lose Status: WIN"); }));
}

}  // namespace

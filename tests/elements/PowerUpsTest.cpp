// Tools that the player uses on the board, the bonus after a victory, and what seeks a goal.
#include <gtest/gtest.h>

#include <set>

#include "TestBoard.h"
#include "board/conditions/DestroyTileWinCondition.h"
#include "board/level/FinalPartyWinExtraAction.h"
#include "elements/bonus/FinalPartyController.h"
#include "elements/bonus/FinalPartySpawnComboTraveller.h"
#include "elements/effects/LineDestroyElementEffect.h"
#include "elements/effects/ObjectiveDestroyerRules.h"
#include "elements/powerups/BasicPowerUp.h"
#include "elements/powerups/DestroyTilePowerUp.h"
#include "elements/powerups/InstanceEffectPowerUp.h"
#include "elements/powerups/InstanceTilesPowerUp.h"
#include "elements/powerups/PowerUpsController.h"
#include "elements/tiles/ComboTiles.h"
#include "elements/views/EffectViews.h"
#include "engine/TemporaryFolder.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/system/Files.h"
#include "matching/TileSwitchInput.h"
#include "services/CorvidGestureRecognizer.h"
#include "services/state/Savegame.h"

namespace Gemvale::Core {
namespace {

using Type = Types::TileType;

// Prepares a board on which tools are chosen and used by touch. Tests first call AddPowerUp, then
// Start, because Start hands the collected prefabs to the controller and loads them; one added
// later would not be in that set.
class PowerUpsOnBoard : public TestBoard {
protected:
    void SetUp() override {
        TestBoard::SetUp();
        // The folder list is shared by all tests, and one of them extends it, so each test begins
        // by setting it back.
        Engine::Resources::SetFolders(Engine::Resources::ShippedFolders());
        row = Engine::NewObject("Row", templates)->AddComponent<LineDestroyElementEffect>();
        row->destroyRow = true;
        AddTemplate<DestroyLineTile>('-', Type::SPECIAL_ROW)->destroyEffectPrefab = row->Host();
        AddTemplate<DestroyLineTile>('|', Type::SPECIAL_COLUMN);
        // These names have to be listed before MakeScene, so that Controller() can find the
        // controllers afterwards.
        extraControllers = {"PowerUpsController", "FinalPartyController", "ObjectiveDestroyerController"};
    }

    template <class T>
    static T* Controller() {
        return ControllerManager::Instance()->GetController<T>();
    }

    template <class T>
    T* AddPowerUp(const std::string& id) {
        T* powerUp = Engine::NewObject(id, templates)->template AddComponent<T>();
        // The id is the name by which the controller selects, cancels and finishes this tool.
        powerUp->id = id;
        powerUps.push_back(powerUp->Host());
        return powerUp;
    }

    void Start(const std::string& picture) {
        // The scene comes first: the input that is looked up below and the controllers belong to
        // it.
        MakeScene();
        camera = Engine::NewObject("Camera")->AddComponent<Engine::Camera>();
        camera->Host()->SetPosition({0, 0, -10});
        recognizer = Engine::NewObject("Recognizer")->AddComponent<::CorvidGestureRecognizer>();
        auto* input = Engine::FindFirst<TileSwitchInput>();
        // The input is inactive while its camera and recognizer are replaced, so it becomes active
        // with both in place.
        input->Host()->SetActive(false);
        input->cam = camera;
        input->corvidGestureRecognizer = recognizer;
        input->Host()->SetActive(true);

        controller = Controller<PowerUpsController>();
        auto* set = Engine::CreateAsset<Data::PowerUpsSet>();
        set->prefabs = powerUps;
        controller->PowerUpsSet = set;
        controller->LoadPowerUps();
        // Builds one handler for each kind of notice. Together they write a log such as "selected
        // Hammer, used Hammer, ", so comparing the whole text checks the order and finds surplus
        // notices too.
        const auto note = [this](const char* what) {
            return [this, what](const std::string& id) { heard += std::string(what) + " " + id + ", "; };
        };
        controller->OnPowerUpSelected.Add(logic, note("selected"));
        controller->OnPowerUpUsed.Add(logic, note("used"));
        controller->OnPowerUpDeselected.Add(logic, note("deselected"));
        controller->OnPowerUpFinished.Add(logic, note("finished"));
        // The level starts last, when the tools are loaded and the handlers are listening.
        Play(picture);
    }

    // Turns a cell into the screen point where the camera shows it. Press and current position are
    // equal, so the pointer describes a touch that has not moved.
    Engine::Pointer At(int row, int column) const {
        const Engine::Vector3 place = camera->WorldToScreen(Cell(row, column)->Host()->Position());
        auto pointer = std::make_shared<Engine::PointerData>();
        pointer->pressPosition = pointer->position = {place.x, place.y};
        return pointer;
    }
    void Tap(int row, int column) {
        recognizer->OnPointerDown(At(row, column));
        recognizer->OnPointerClick(At(row, column));
    }
    // Whether a swipe to the right moves a tile.
    bool SwipeWorks(int row, int column) {
        bool started = false;
        // Registered under the controller and not under logic, so RemoveAll takes away just this
        // handler. It has to go before the method returns, because it writes to a local variable.
        logic->OnUserStartedTilesSwitch.Add(controller, [&](DefaultTile*, DefaultTile*) { started = true; });
        const Engine::Pointer pointer = At(row, column);
        recognizer->OnPointerDown(pointer);
        // Twenty to the right and nothing up or down makes the direction clear.
        pointer->delta = {20, 0};
        recognizer->OnBeginDrag(pointer);
        logic->OnUserStartedTilesSwitch.RemoveAll(controller);
        // Lets a swap that has begun run to its end, so the next check finds a board at rest.
        Rest();
        return started;
    }
    int CountOf(char letter) const {
        const std::string picture = Picture();
        return int(std::count(picture.begin(), picture.end(), letter));
    }

    LineDestroyElementEffect* row = nullptr;
    std::vector<Engine::Ref<Engine::SceneObject>> powerUps;
    Engine::Ref<Engine::Camera> camera;
    Engine::Ref<::CorvidGestureRecognizer> recognizer;
    Engine::Ref<PowerUpsController> controller;
    std::string heard;
};

TEST_F(PowerUpsOnBoard, TheHammerSmashesOneTile) {
    AddPowerUp<DestroyTilePowerUp>("Hammer");
    Start("R G B\nG R Y\nB Y G");
    // An id that no tool has gives no power-up instead of failing.
    EXPECT_FALSE(controller->SelectPowerUp("Unknown", true));
    controller->SelectPowerUp("Hammer", true);
    EXPECT_TRUE(controller->IsAnyPowerUpRunning());
    EXPECT_FALSE(controller->SelectPowerUp("Hammer", false)) << "it is chosen already";
    // While a tool is chosen, swipes must not move tiles.
    EXPECT_FALSE(SwipeWorks(0, 0));

    Tile(2, 1)->Retain(logic, false);  // somebody else's target: the blow would be wasted
    Tap(2, 1);
    Tile(2, 1)->Release(logic);
    Cell(2, 1)->Retain(logic, false);  // as a butterfly does on its way to the moss there
    Tap(2, 1);
    Cell(2, 1)->Release(logic);
    // Neither a held tile nor a held cell accepts the blow: after both taps the tool is still
    // selected and unused.
    EXPECT_EQ(heard, "selected Hammer, ");

    // The first tap removes G at (0,1) and uses the hammer up. The second finds no tool selected,
    // so B at (0,2) stays.
    Tap(0, 1);
    Tap(0, 2);
    Rest();
    EXPECT_EQ(Picture(), "R _ B\nG R Y\nB Y G");
    EXPECT_EQ(heard, "selected Hammer, used Hammer, deselected Hammer, finished Hammer, ");
    EXPECT_FALSE(controller->IsAnyPowerUpRunning());
    EXPECT_TRUE(SwipeWorks(2, 0));
}

TEST_F(PowerUpsOnBoard, APowerUpThatIsPutBackChangesNothing) {
    AddPowerUp<DestroyTilePowerUp>("Hammer");
    AddPowerUp<DestroyTilePowerUp>("Area");
    Start("R G B\nG R Y\nB Y G");
    auto* input = AbstractTileInput::Instance();
    // Dragging is already switched off by another party. The tools may take back only their own
    // request, so swipes have to stay off until that party allows them again.
    input->DeactivateDrag();  // by somebody else
    controller->SelectPowerUp("Hammer", true);
    // Choosing a second tool puts the first one away, which the log shows as "deselected Hammer".
    controller->SelectPowerUp("Area", true);
    AbstractPowerUp* area = controller->GetActivePowerUp("Area");
    // Marked as running so that the cancelling below meets a tool in use. Cancelling and
    // deselecting both put things back, yet "deselected Area" may be heard just once.
    area->IsRunning = true;
    controller->CancelPowerUp("Area");  // gives the taps back, as putting it away does
    controller->DeselectAll();
    EXPECT_EQ(heard, "selected Hammer, deselected Hammer, selected Area, deselected Area, ");
    EXPECT_FALSE(SwipeWorks(0, 0));
    input->ActivateDrag();
    EXPECT_TRUE(SwipeWorks(0, 0));
    // The swipe that worked gives G R B above G R Y, which is no match, so the tiles have
    // returned.
    EXPECT_EQ(Picture(), "R G B\nG R Y\nB Y G");
}

TEST_F(PowerUpsOnBoard, AnEffectIsDroppedOnTheTappedCell) {
    TemporaryFolder content;
    Engine::Files::Write(content / "Row.json", R"({"components": {"LineDestroyElementEffect": {"destroyRow": true}}})");
    Engine::Files::Write(content / "Colour.json", R"({"components": {"DestroyByColorElementEffect": {}}})");
    // A path ending in Row.prefab is served by Row.json in one of the resource folders.
    AddPowerUp<InstanceEffectPowerUp>("Cross")->effect = "Assets/Resources/Row.prefab";
    AddPowerUp<DestroyColorEffectPowerUp>("ExtraColorBombs")->effect = "Assets/Resources/Colour.prefab";
    AddPowerUp<InstanceEffectPowerUp>("Area")->effect = "Assets/Resources/Missing.prefab";
    Start("R G B\nG R Y\nB Y G");
    std::vector<std::string> folders = Engine::Resources::Folders();
    // Added to the list instead of replacing it, so the shipped resources stay within reach. Start
    // has already run, so the effects have to be looked up later than the loading of the tools.
    folders.push_back(content / "");
    Engine::Resources::SetFolders(folders);

    controller->SelectPowerUp("Area", true);
    Tap(0, 1);
    // The effect cannot be loaded, so the tool is used and put away, but "finished" is missing
    // from the log.
    EXPECT_EQ(heard, "selected Area, used Area, deselected Area, ") << "not spent";
    heard.clear();
    controller->SelectPowerUp("Cross", true);
    Tap(0, 1);
    Rest();
    // The effect in the file destroys a row, so the tap at (0,1) clears row 0.
    EXPECT_EQ(Picture(), "_ _ _\nG R Y\nB Y G");
    EXPECT_EQ(heard, "selected Cross, used Cross, deselected Cross, finished Cross, ");
    controller->SelectPowerUp("ExtraColorBombs", true);
    Tap(2, 2);
    Rest();
    // The tapped G at (2,2) goes together with the one at (1,0). Y then falls from (1,2) into the
    // corner.
    EXPECT_EQ(Picture(), "_ _ _\n_ R _\nB Y Y");
    EXPECT_FALSE(controller->IsAnyPowerUpRunning());
}

TEST_F(PowerUpsOnBoard, SomeToolsNeedNoController) {
    // Every tool is used at (1,1), on a red tile. It clears that tile, its column, the three by
    // three square around it or all three reds, or it turns the tile purple.
    const struct {
        const char* tool;
        const char* after;
    } cases[] = {{"SingleTileDestroyPowerUp", "R G B\nG _ Y\nB Y R\nG B Y"},
                 {"LineDestroyPowerUp", "R _ B\nG _ Y\nB _ R\nG _ Y"},
                 {"SquareDestroyPowerUp", "_ _ _\n_ _ _\n_ _ _\nG B Y"},
                 {"DestroyTilesByColorPowerUp", "_ G B\nG _ Y\nB Y _\nG B Y"},
                 {"ChangeTileColorPowerUp", "R G B\nG P Y\nB Y R\nG B Y"}};
    // This board only serves to set up scene and input; each round plays its own.
    Start("P");
    for (const auto& [name, after] : cases) {
        Play("R G B\nG R Y\nB Y R\nG B Y");
        // With falling switched off the gaps stay where the tool made them, and the picture shows
        // exactly what it hit.
        Board()->ApplyActionToAll([](Match3BoardPiece* cell) { cell->SetAllowTileFalling(false); });
        // The class is found in the register by its name, so a single loop can test all the tools.
        auto* tool = static_cast<BasicPowerUp*>(Engine::NewObject(name)->AddComponent(*Engine::Register::Find(name)));
        int started = 0, finished = 0;
        BasicPowerUp::OnStartUsingAnyPowerUp.Add(tool, [&](BasicPowerUp*) { started++; });
        BasicPowerUp::OnFinishUsingPowerUp.Add(tool, [&](BasicPowerUp*) { finished++; });
        // Gives the tools that start on their own the time to do so; the others are still at 0 and
        // are activated by hand.
        Engine::Game::Frames(125);
        if (!started) tool->ActivatePowerUp();  // some begin by themselves
        Tap(1, 1);
        // This tool needs a colour as well as a tile, so it finishes only after the choice.
        if (auto* changer = dynamic_cast<ChangeTileColorPowerUp*>(tool)) changer->PickColor(TileColorType::Purple);
        EXPECT_EQ(Picture(), after) << name;
        EXPECT_EQ(finished, 1) << name;
        Board()->ApplyActionToAll([](Match3BoardPiece* cell) { cell->SetAllowTileFalling(true); });
        Rest();
        // A finished tool has to hand swiping back. The tile at (3,0) is left standing by every
        // tool in the table.
        EXPECT_TRUE(SwipeWorks(3, 0)) << name;
    }
}

TEST_F(PowerUpsOnBoard, WhatThePlayerOwnsIsKeptByKind) {
    TemporaryFolder data;
    auto* cross = AddPowerUp<DestroyTilePowerUp>("cross");
    auto* hammer = AddPowerUp<DestroyTilePowerUp>("Hammer");
    auto* unknown = AddPowerUp<DestroyTilePowerUp>("Spoon");
    EXPECT_EQ(cross->Amount(), 0);
    cross->SetAmount(2);
    hammer->SetAmount(5);
    // The id is written in lower case here and still leads to the entry for Cross.
    EXPECT_EQ(Savegame::Current().powerUps[PowerupType::Cross].amount, 2);
    // An id of no known kind shares the hammer's entry, so it shows 5 though nothing was set for
    // it.
    EXPECT_EQ(unknown->Amount(), 5) << "taken for a hammer";
    // Only the hammer is given an unlock level; the cross keeps its default and stays locked.
    hammer->unlockLevel = 1;
    EXPECT_TRUE(hammer->IsUnlocked());
    EXPECT_FALSE(cross->IsUnlocked());
}

TEST_F(PowerUpsOnBoard, ABoosterMakesAsManySpecialsAsFit) {
    auto* booster = AddPowerUp<InstanceTilesPowerUp>("ExtraRockets");
    // Five specials are asked for, but the board has just four ordinary tiles: R, G, B and Y. Two
    // rows and two columns are made, which with the one of each already there gives 3 and 3.
    booster->tilesConfig = {{Type::SPECIAL_ROW, TileColorType::None, 2},
                            {Type::SPECIAL_COLUMN, TileColorType::None, 3}};
    booster->timeBetweenSpawns = 0.2f;
    Start("R G . .\nB Y - |");
    AbstractPowerUp* used = controller->SelectPowerUp("ExtraRockets", false);
    // Two specials stood there before, so a count of 3 means that one was made within the call.
    EXPECT_EQ(CountOf('-') + CountOf('|'), 3) << "the first one at once";
    EXPECT_EQ(heard, "selected ExtraRockets, ");
    EXPECT_TRUE(used->IsRunning);
    // The three specials that follow come 0.2 seconds apart, so one second is enough for all.
    Engine::Game::Frames(60);
    EXPECT_FALSE(used->IsRunning);
    controller->FinishPowerUp("ExtraRockets");
    Rest();
    EXPECT_EQ(CountOf('-'), 3);
    EXPECT_EQ(CountOf('|'), 3);
    // A hold left behind would shut the cell out of later hits, as the hammer's test shows.
    Board()->ApplyActionToAll([](Match3BoardPiece* cell) { EXPECT_FALSE(cell->IsRetained()); });
    EXPECT_TRUE(Swap({1, 2}, TileMoveDirection::Left));
    Rest();
    EXPECT_LT(CountOf('-'), 3) << "and play goes on";
}

TEST_F(PowerUpsOnBoard, ABoosterWaitsForItsBoard) {
    auto* booster = AddPowerUp<InstanceTilesPowerUp>("ExtraBombs");
    booster->tilesConfig = {{Type::SPECIAL_ROW, TileColorType::None, 1}};
    // Does the needed steps of Start by hand, because the booster has to be chosen between loading
    // the board and starting the game.
    MakeScene();
    auto* set = Engine::CreateAsset<Data::PowerUpsSet>();
    set->prefabs = powerUps;
    controller = Controller<PowerUpsController>();
    controller->PowerUpsSet = set;
    controller->LoadPowerUps();
    Load("R G\nB Y");
    controller->SelectPowerUp("ExtraBombs", false);
    logic->StartGame();
    // Nothing may appear in the first 80 frames after the start; the special is due within the
    // next 20.
    Engine::Game::Frames(80);
    EXPECT_EQ(CountOf('-'), 0);
    Engine::Game::Frames(20);
    EXPECT_EQ(CountOf('-'), 1);
}

// The bonus.

class Party : public PowerUpsOnBoard {
protected:
    void Win(const std::string& picture, int moves) {
        // The moves are an option of the level and have to be set before it is built.
        options.moves = moves;
        MakeScene();
        party = Controller<FinalPartyController>();
        party->traveller =
            Engine::NewObject("Traveller", templates)->AddComponent<FinalPartySpawnComboTraveller>()->Host();
        party->timeDisableCombos = 0;
        logic->WinExtraActionToDo = Engine::NewObject("Bonus", templates)->AddComponent<FinalPartyWinExtraAction>();
        party->OnFinalPartyStarted.Add(logic, [this] { heard += "started, "; });
        party->OnFinalPartySkipped.Add(logic, [this] { heard += "skipped, "; });
        party->OnFinalPartyFinished.Add(logic, [this] { heard += "finished, "; });
        logic->OnWinFinished.Add(logic, [this] { heard += "won, "; });
        logic->OnLoseFinished.Add(logic, [this] { heard += "lost, "; });
        // Listens to every element on the board and counts the special tiles at the moment they
        // start to go off.
        Match3BoardElement::OnStartElementDestroy.Add(logic, [this](Match3BoardElement* element) {
            if (Engine::As<ComboTileBase>(element)) specials++;
        });
        Play(picture);
        // The goal is reached at once, without a single move by the player, so all the moves given
        // are left for the bonus.
        Goal()->Reach();
    }
    // Frames until it is heard.
    bool WaitFor(const std::string& what, int seconds) {
        // Goes frame by frame and stops at the word or when the time is up. What has already been
        // heard returns true without a frame passing.
        for (int i = 0; i < seconds * 60 && heard.find(what) == std::string::npos; i++) Engine::Game::Frames(1);
        return heard.find(what) != std::string::npos;
    }

    Engine::Ref<FinalPartyController> party;
    int specials = 0;
};

TEST_F(Party, MovesBecomeSpecialTilesThatGoOff) {
    Win("R . G\n. . .\nB . .", 5);
    EXPECT_TRUE(WaitFor("won", 60));
    EXPECT_EQ(heard, "started, finished, won, ");
    // Five moves meet only three tiles, so three specials go off. The two moves without a tile
    // must not hold up the end, and the count still comes down to 0.
    EXPECT_EQ(specials, 3);
    EXPECT_EQ(MovesLeft(), 0);
    EXPECT_EQ(Picture(), "_ . _\n. . .\n_ . .");
}

TEST_F(Party, ItEndsOnABoardThatFillsUpAgain) {
    options.spawners = true;
    Win("R G B Y R\nG B Y R G\nB Y R G B\nY R G B Y\nR G B Y R", 12);
    EXPECT_TRUE(WaitFor("won", 120));
    // Each of the twelve moves makes a special. Refilled tiles can add more through matches, so
    // there is no upper bound.
    EXPECT_GE(specials, 12);
    EXPECT_EQ(MovesLeft(), 0);
    // Neither a special nor a gap may remain once the spawners have filled the board again.
    EXPECT_EQ(CountOf('-') + CountOf('_'), 0);
}

TEST_F(Party, TheSpecialsOfTheBoardGoOffWithoutAMoveLeft) {
    Win("R G - B", 0);
    EXPECT_TRUE(WaitFor("won", 60));
    EXPECT_EQ(specials, 1);
    EXPECT_EQ(Picture(), "_ _ _ _");
}

TEST_F(Party, NobodyWaitsForWhatAChainHasSetOff) {
    Win("- - - - - - - -", 0);
    // Seven seconds for eight specials leave less than one second each. The first sets off the
    // whole row, so waiting for them one after another would take too long.
    EXPECT_TRUE(WaitFor("won", 7));
    EXPECT_EQ(specials, 8);
}

TEST_F(Party, ARescueLimitHasMovesToGiveToo) {
    prepare = [](BoardData* board) {
        // The object is fetched before its condition is destroyed, because it is reached through
        // that condition and then receives the new one.
        Engine::SceneObject* limit = board->GetInChildren<MoveLoseCondition>(true)->Host();
        Engine::DestroyNow(limit->Get<MoveLoseCondition>());
        limit->AddComponent<RescueLoseCondition>()->MaxMoves = 2;
    };
    Win("R . G\n. . .\nB . .", 0);
    EXPECT_TRUE(WaitFor("won", 60));
    // The two moves come from MaxMoves, since Win was given none. Three tiles are there, but only
    // two become specials.
    EXPECT_EQ(specials, 2);
}

// On a board of one colour every cascade has to be cut short.
TEST_F(Party, WhatThePlayerHasEarnedBeginsACascadeOfItsOwn) {
    options.spawners = true;
    Win("R R R\nR R -", 0);
    ASSERT_TRUE(WaitFor("started", 300));
    // Counting begins once the bonus has started, so matches from before it do not count. More
    // than one round shows that matches go on after the first.
    int rounds = 0;
    AbstractMatchesFinder::OnDestroyLastFoundMatches.Add(logic, [&] { rounds++; });
    EXPECT_TRUE(WaitFor("won", 60));
    EXPECT_GT(rounds, 1);
}

TEST_F(Party, SkippingEndsIt) {
    Win("R . G\n. . .\nB . .", 5);
    EXPECT_TRUE(WaitFor("started", 5));
    Engine::Game::Frames(90);
    party->Skip();
    EXPECT_TRUE(WaitFor("won", 1));
    // Skipping again after the end must change nothing; the two seconds that follow would bring a
    // late notice to light.
    party->Skip();
    Engine::Game::Frames(120);
    EXPECT_EQ(heard, "started, skipped, finished, won, ");
}

TEST_F(Party, ASpecialThatRefusesToGoDoesNotHoldThePlayer) {
    Win("R . -\n. . .\nB . .", 0);
    // Forbidden after the goal is reached but before the next frame runs, so the bonus meets a
    // special that cannot go off and still has to end.
    Tile(0, 2)->SetIsDestructible(false);
    EXPECT_TRUE(WaitFor("won", 60));
}

// Targets.

class Targets : public PowerUpsOnBoard {
protected:
    // Hides the Start of the base and sets up no camera, recognizer or tools, so taps and swipes
    // are not available in these tests.
    void Start(const std::string& picture, int boards = 1) {
        MakeScene();
        seeker = Controller<ObjectiveDestroyerController>();
        auto* set = Engine::CreateAsset<ObjectiveDestroyerRuleSet>();
        set->prefabs = {
            Engine::NewObject("Tiles", templates)->AddComponent<TileObjectiveDestroyerRule>()->Host(),
            Engine::NewObject("Random", templates)->AddComponent<RandomObjectiveDestroyerRule>()->Host(),
            Engine::NewObject("Picked", templates)->AddComponent<CustomTilesObjectiveDestroyerRule>()->Host()};
        seeker->ruleSet = set;
        Play(std::vector(boards, picture));
    }
    // The kinds of tile that it has aimed at in many tries.
    std::string Aims() {
        std::string aims;
        // Targets are drawn at random, so many draws are needed before every possible letter has
        // very probably turned up.
        for (int i = 0; i < 200; i++) {
            const auto* tile = dynamic_cast<DefaultTile*>(seeker->GetTarget(logic));
            // No target, or one that is not a tile, becomes a question mark and so spoils the
            // expected text.
            const char letter = tile ? LetterOf(tile->BoardPiece()) : '?';
            if (aims.find(letter) == std::string::npos) aims += letter;
        }
        // Sorted, so that the order of the draws does not matter.
        std::sort(aims.begin(), aims.end());
        return aims;
    }

    Engine::Ref<ObjectiveDestroyerController> seeker;
};

TEST_F(Targets, OpenGoalsComeFirst) {
    Engine::Ref<DestroyTileWinCondition> goal;
    prepare = [&](BoardData* board) {
        // The goal of the test board is removed, so the red tiles are the only thing left to aim
        // for.
        Engine::DestroyNow(board->GetInChildren<TestGoal>(true)->Host());
        goal = Engine::NewObject("Goal", board->Host())->AddComponent<DestroyTileWinCondition>();
        goal->TileColor = TileColorType::Red;
        goal->CheckTileColor = true;
    };
    Start("R G B\nG R Y\nB Y R");
    EXPECT_EQ(Aims(), "R");
    // One red tile is taken, and the other two still come before the rest of the board.
    Tile(0, 0)->Retain(seeker, false);
    EXPECT_EQ(Aims(), "R");
    goal->isCompleted = true;
    // With no open goal left, every tile is a possible target.
    EXPECT_EQ(Aims(), "BGRY");
}

TEST_F(Targets, PickedTilesComeInTheirOrder) {
    prepare = [](BoardData* board) {
        auto* picked =
            Engine::NewObject("Picked", board->Host())->AddComponent<CustomTilesObjectiveDestroyerBoardController>();
        picked->autoInit = true;
        // The picks are G, R and Y. G gets priority 2 and the others keep their default, and the
        // lower number is served first: R and Y, then G, then the tiles nobody picked.
        picked->boardCoordsTiles = {{0, 1}, {0, 0}, {1, 2}};
        picked->boardCoordsTiles[0].priority = 2;
    };
    Start("R G B\nB K Y");
    EXPECT_EQ(Aims(), "RY");
    Tile(0, 0)->Destroy(logic, true, false);
    Engine::Game::Frames(1);
    EXPECT_EQ(Aims(), "Y");
    Tile(1, 2)->Destroy(logic, true, false);
    Engine::Game::Frames(1);
    // The pick at (1,2) is done with once its Y is gone, even though a B stands above that cell.
    EXPECT_EQ(Aims(), "G");
    Tile(0, 1)->Destroy(logic, true, false);
    Engine::Game::Frames(1);
    EXPECT_EQ(Aims(), "BK");
}

TEST_F(Targets, EachBoardHasItsOwnPickedTiles) {
    extraControllers.push_back("MultiboardController");
    // The counter lives in the lambda and goes up with each board: the first picks (0,0), which is
    // R, the second (0,1), which is G.
    prepare = [column = 0](BoardData* board) mutable {
        auto* picked =
            Engine::NewObject("Picked", board->Host())->AddComponent<CustomTilesObjectiveDestroyerBoardController>();
        picked->Initialize(false);
        picked->boardCoordsTiles = {{0, column++}};  // a level file fills it when it is there
    };
    Start("R G B", 2);
    Engine::Game::RunFor(1);
    EXPECT_EQ(Aims(), "R");
    Goal()->Reach();
    // Allows time to change to the second board, whose own pick then counts.
    Engine::Game::RunFor(8);
    EXPECT_EQ(Aims(), "G");
}

TEST_F(Targets, WhatLiesBelowAnItemThatMustComeDown) {
    AddTemplate<DefaultTile>('D', Type::DROPPER);
    Start("D R D\nR G -\nB Y .");
    // The rule is asked directly and not through the seeker, so the other rules cannot answer in
    // its place.
    auto* rule = Engine::NewObject("Drop", seeker->Host())->AddComponent<DropTileObjectiveDestroyerRule>();
    rule->tileType = Type::DROPPER;
    rule->Init(seeker);
    const auto aims = [&] {
        std::set<char> letters;
        for (int i = 0; i < 50; i++) {
            // The cast is unchecked: every draw is expected to give a tile.
            letters.insert(LetterOf(static_cast<DefaultTile*>(rule->GetTargetBoardElement({}))->BoardPiece()));
        }
        return std::string(letters.begin(), letters.end());
    };
    // Items stand in columns 0 and 2, so R and B below the first and the line tile below the
    // second are wanted. G and Y lie under no item.
    EXPECT_EQ(aims(), "-BR");
    Tile(1, 2)->SetIsDestructible(false);
    Tile(1, 0)->SetMoveEnabled(false);
    // The line tile can no longer be destroyed and drops out. R at (1,0) can no longer move, so
    // taking B from under it would bring the item no further.
    EXPECT_EQ(aims(), "R") << "it blocks the way";
}

// How long each view takes to show an end, and that every one gives notice.
TEST_F(PowerUpsOnBoard, ViewsShowTheirEndInTime) {
    // Returns tenths of a second, rounded so that the length of a frame does not matter. A view
    // that never gives notice yields -10. All the waiting happens in here, while the variables
    // that the callback writes to still exist.
    const auto time = [](View* view, bool useEffect) {
        const float start = Engine::Time::Now();
        float end = -1;
        view->DestroyView(nullptr, useEffect, [&](BoardElementComponent*) { end = Engine::Time::Now() - start; });
        Engine::Game::Frames(120);
        return int(std::lround(end * 10));
    };
    const auto late = [](StrechyEffectView* view) {
        view->effect = Engine::NewObject("Effect", view->Host());
        view->delayToStartEffect = 0.3f;
        return view;
    };
    for (const char* name : {"LineEffectView", "CrossEffectView", "StrechyEffectView"}) {
        for (const bool useEffect : {true, false}) {
            Engine::Component* view = Engine::NewObject(name)->AddComponent(*Engine::Register::Find(name));
            // With an effect the end comes after 0.8 seconds, of which 0.3 are the delay set
            // above. Without one the notice comes at once.
            EXPECT_EQ(time(late(static_cast<StrechyEffectView*>(view)), useEffect), useEffect ? 8 : 0) << name;
        }
    }
    // These views have nothing to wait for and give notice at once, even when an effect is asked
    // for.
    for (const char* name : {"ColorTrailEffectView", "LayerBoardPieceView", "StrechyLayerTileView", "TestPieceView"}) {
        Engine::Component* view = Engine::NewObject(name)->AddComponent(*Engine::Register::Find(name));
        EXPECT_EQ(time(static_cast<View*>(view), true), 0) << name;
    }
}

}  // namespace
}  // namespace Gemvale::Core

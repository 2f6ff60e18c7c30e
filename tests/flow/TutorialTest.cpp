/*
 * Plays the levels' tutorials with simulated touches and checks that a step yields to what it
 * teaches and to nothing else. Open() loads a level and waits for its first step, MakeMistakes()
 * tries wrong input, and DoAsShown() picks the right gesture by the type of the step.
 * PellwynTutorialManager::Instance() turns null once the lessons are over; the tests wait for
 * that, and Step() may only be called before it. The tests at the end use the same taps on the
 * booster places of the popup that comes before a level.
 */
#include "board/conditions/MoveLoseCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/ConfigurationSets.h"
#include "board/level/Match3BoardGameLogic.h"
#include "content/play/QP_BoostersController.h"
#include "content/play/QP_HintsController.h"
#include "elements/Match3BoardPiece.h"
#include "elements/powerups/AbstractPowerUp.h"
#include "elements/powerups/PowerUpsController.h"
#include "elements/tiles/ComboTileBase.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "engine/system/Random.h"
#include "flow/FlowTest.h"
#include "flow/dialogs/DialogManager.h"
#include "flow/economy/PowerupPurchasePopup.h"
#include "flow/popups/PopupManager.h"
#include "flow/popups/level/BoostersDisplayer.h"
#include "flow/popups/level/LevelInfoPopup.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/scenes/level/GamePowerupButton.h"
#include "flow/tutorials/PellwynTutorialManager.h"
#include "flow/tutorials/PellwynTutorialSteps.h"
#include "matching/AbstractTileInput.h"
#include "matching/ControllerManager.h"
#include "services/state/PellwynBlackboard.h"

// Tutorials as a player meets them: only the pointer is used.
class TutorialTest : public FlowTest {
protected:
    // Runs single frames, 60 to the second, until the condition holds or the time is up. If it
    // holds from the start, no frame runs. It is asked once more for the result, so it must not
    // change anything.
    static bool Wait(float seconds, const std::function<bool()>& isOver) {
        for (int frame = 0; frame < int(seconds * 60) && !isOver(); frame++) Engine::Game::Frames(1);
        return isOver();
    }

    // Up to the first step.
    void Open(int level) {
        // Seeded before the level loads, so that the random numbers drawn from then on are the
        // same in each run.
        Engine::Random::Seed(1);
        Savegame::Current().SetNextLevel(level);
        Engine::LoadScene("Game");
        Engine::Game::Frames(2);
        ASSERT_TRUE(Tutorial());
        // actionIdx is 1 while the first step runs, not 0.
        ASSERT_TRUE(Wait(8, [] { return Tutorial()->actionIdx == 1; }));
        Engine::Game::Frames(2);
    }
    static PellwynTutorialManager* Tutorial() { return PellwynTutorialManager::Instance(); }
    // Turns the count from 1 into an index from 0. Needs a living tutorial whose first step has
    // begun.
    static PellwynTutorialBase* Step() { return Tutorial()->actions[Tutorial()->actionIdx - 1]; }
    // Whatever the level counts down: moves in level 1, but seconds in level 17.
    static int MovesLeft() { return Match3BoardGameLogic::Instance()->CurrentLoseCondition()->GetLoseCondLeft(); }

    static Engine::Vector2 PlaceOf(const Engine::SceneObject* object) {
        const Engine::Camera* camera = Engine::MainCamera();
        // Board pieces are seen by another camera than the rest. Through the main camera their
        // position would give the wrong point on the screen.
        if (object->Get<Match3BoardPiece>()) camera = Engine::FindByTag("GameCamera")->Get<Engine::Camera>();
        return Engine::Vector2(camera->WorldToScreen(object->Position()));
    }
    static Engine::SceneObject* Cell(int row, int column) { return BoardData::Current()->At(row, column)->Host(); }
    static void Tap(const Engine::SceneObject* object) {
        Engine::Input::SimulateTap(PlaceOf(object));
        Engine::Game::Frames(20);
    }
    static void Swipe(const Engine::SceneObject* from, const Engine::SceneObject* to) {
        // Both ends are fixed before the press, since the tiles may start to move under the
        // finger.
        const Engine::Vector2 begin = PlaceOf(from);
        const Engine::Vector2 way = PlaceOf(to) - begin;
        Engine::Input::SimulatePress(begin);
        Engine::Game::Frames(1);
        // Five moves, one a frame: from x = 100 to x = 200 the pointer passes 120, 140, 160, 180
        // and 200, and is released at 200.
        for (int i = 1; i <= 5; i++) {
            Engine::Input::SimulateMove(begin + way * (float(i) / 5));
            Engine::Game::Frames(1);
        }
        Engine::Input::SimulateRelease(begin + way);
        Engine::Game::Frames(2);
    }

    // How a player swaps two tiles; the hand shows the first way.
    enum Way { Swiped, SwipedBack, Tapped, TappedBack };
    static void Swap(const Engine::SceneObject* one, const Engine::SceneObject* other, Way way) {
        // The two ways back only trade the ends, so TappedBack taps the second tile first.
        if (way == SwipedBack || way == TappedBack) std::swap(one, other);
        if (way == Swiped || way == SwipedBack) return Swipe(one, other);
        Tap(one);
        Tap(other);
    }
    // The way matters only for a step that moves a piece. A step of a type not named here is done
    // by tapping the first object it highlights, as with the hammer, whose target stands there.
    static void DoAsShown(PellwynTutorialBase* step, Way way = Swiped) {
        if (auto* move = dynamic_cast<PellwynTutorialMovePiece*>(step)) {
            Swap(move->pieceToMove.gameObject(), move->pieceToMoveDestination.gameObject(), way);
        } else if (auto* twice = dynamic_cast<PellwynTutorialDobleTap*>(step)) {
            Tap(twice->pieceToDobleTap.gameObject());
            Tap(twice->pieceToDobleTap.gameObject());
        } else if (auto* button = dynamic_cast<PellwynTutorialTapButton*>(step)) {
            Tap(button->button.GetItem());
        } else if (dynamic_cast<PellwynTutorialJustTap*>(step)) {
            Tap(GameFSM::Instance()->tutorialsHighlight);
        } else {
            Tap(step->highlightObjects.front().GetItem());
        }
    }

    // All that the player might do instead: turns the window, presses Escape, taps and swipes every tile. Only the
    // taught swap is left out.
    static void MakeMistakes(PellwynTutorialBase* step) {
        // Height and width trade places, so 720 by 1280 becomes 1280 by 720, and each further call
        // turns the window back.
        Engine::Screen::SetSize(Engine::Screen::Height(), Engine::Screen::Width());
        Engine::Game::Frames(3);
        PressBack();
        if (dynamic_cast<PellwynTutorialJustTap*>(step)) return;  // takes any touch
        // The tiles that the step is about. Both stay null for the other types, and then no cell
        // is spared.
        const Engine::SceneObject *one = nullptr, *other = nullptr;
        if (auto* move = dynamic_cast<PellwynTutorialMovePiece*>(step)) {
            one = move->pieceToMove.gameObject();
            other = move->pieceToMoveDestination.gameObject();
        } else if (auto* twice = dynamic_cast<PellwynTutorialDobleTap*>(step)) {
            one = twice->pieceToDobleTap.gameObject();
        } else if (auto* hammer = dynamic_cast<PellwynTutorialUseHammerPowerUp*>(step)) {
            one = hammer->highlightObjects.front().GetItem();
        }
        const BoardData* board = BoardData::Current();
        for (int row = 0; row < board->NumRows(); row++) {
            for (int column = 0; column < board->NumColumns(); column++) {
                const Engine::SceneObject* cell = Cell(row, column);
                // The taught tiles are left out, because tapping one and then the other is itself
                // a way to swap them, and a tap on a double-tap tile would be half of the lesson.
                if (cell != one && cell != other) Engine::Input::SimulateTap(PlaceOf(cell));
                Engine::Game::Frames(2);
                // The next row and the next column are enough: the pair with the cell before was
                // tried from that cell. Swiping there and back covers both directions.
                for (const auto& [toRow, toColumn] : {std::pair(row + 1, column), std::pair(row, column + 1)}) {
                    if (!board->IsValidCoord(toRow, toColumn)) continue;
                    const Engine::SceneObject* neighbour = Cell(toRow, toColumn);
                    // True only if both ends are the taught ones. A double tap has no second tile,
                    // so even swipes that start on its tile are tried.
                    const bool isTaught =
                        other && (cell == one || cell == other) && (neighbour == one || neighbour == other);
                    if (isTaught) continue;
                    Swipe(cell, neighbour);
                    Swipe(neighbour, cell);
                }
            }
        }
    }
};

TEST_F(TutorialTest, TheFirstLevelTakesOnlyTheShownSwipe) {
    std::vector<int> told;
    bool finished = false;
    // Both listeners are added before Open(), or the start of step 1 would be missed and told
    // couldn't begin with 1.
    PellwynTutorialManager::OnStartAnyAction.Add(PellwynBlackboard::Instance(),
                                                 [&](int step) { told.push_back(step); });
    PellwynTutorialManager::OnFinishAllActions.Add(PellwynBlackboard::Instance(), [&] { finished = true; });
    Open(1);
    const auto& hints = ControllerManager::Instance()->GetController<QP_HintsController>()->blockHintLock;
    const auto& boosters = ControllerManager::Instance()->GetController<QP_BoostersController>()->throwLock;
    EXPECT_FALSE(hints.IsUnlocked());
    EXPECT_FALSE(boosters.IsUnlocked());

    const int moves = MovesLeft();
    auto* step = dynamic_cast<PellwynTutorialMovePiece*>(Step());
    ASSERT_TRUE(step);
    const Engine::SceneObject* tile = step->pieceToMove.gameObject();
    const Engine::SceneObject* destination = step->pieceToMoveDestination.gameObject();
    // The right tile, drawn to the wrong place: the step stays and no move is paid.
    Swipe(tile, Cell(3, 5));
    EXPECT_EQ(Step(), step);
    EXPECT_EQ(MovesLeft(), moves);

    Swipe(tile, destination);
    Engine::Game::Frames(20);
    EXPECT_EQ(MovesLeft(), moves - 1);
    ASSERT_TRUE(Wait(5, [] { return Tutorial()->actionIdx == 2; }));
    // The locks belong to the whole tutorial, not to a step, so they still hold between the first
    // and the second.
    EXPECT_FALSE(hints.IsUnlocked());
    // The second step takes a touch anywhere, so a corner cell will do.
    Tap(Cell(0, 0));
    ASSERT_TRUE(Wait(3, [] { return !Tutorial(); }));
    EXPECT_EQ(told, (std::vector{1, 2}));
    EXPECT_TRUE(finished);
    EXPECT_TRUE(hints.IsUnlocked());
    EXPECT_TRUE(boosters.IsUnlocked());
    EXPECT_TRUE(AbstractTileInput::Instance()->IsEnabled());
    EXPECT_FALSE(GameFSM::Instance()->tutorialsHighlight->ActiveInHierarchy());
}

// Every other level begins on a screen that lies on its side.
TEST_F(TutorialTest, NoMistakeSpoilsALesson) {
    for (const Way way : {Swiped, SwipedBack, Tapped, TappedBack}) {
        // Stops at the first number without a level, so a gap in the numbering would end the round
        // early. Levels without a tutorial are passed over.
        for (int level = 1; Engine::Resources::Exists("Levels/Level_" + std::to_string(level)); level++) {
            if (!Engine::LoadTemplate("Levels/Tutorials/Tutorial_Level_" + std::to_string(level))) continue;
            SCOPED_TRACE(std::to_string(level) + ", way " + std::to_string(way));
            level % 2 ? Engine::Screen::SetSize(720, 1280) : Engine::Screen::SetSize(1280, 720);
            Open(level);
            // Counted now, because the manager is gone after the last step.
            const int steps = int(Tutorial()->actions.size());
            for (int step = 1; step <= steps; step++) {
                ASSERT_TRUE(Tutorial());
                ASSERT_EQ(Tutorial()->actionIdx, step);
                SCOPED_TRACE(Step()->messageKey);
                const int moves = MovesLeft();
                // The board as text, to show that the mistakes moved no tile.
                const std::string board = BoardData::Current()->ToString();
                // The mistakes don't depend on the way the step is solved, so they are made in one
                // of the four rounds.
                if (way == Swiped) MakeMistakes(Step());
                EXPECT_EQ(BoardData::Current()->ToString(), board);
                ASSERT_TRUE(Tutorial());
                ASSERT_EQ(Tutorial()->actionIdx, step);
                const bool isMove =
                    dynamic_cast<PellwynTutorialDobleTap*>(Step()) || dynamic_cast<PellwynTutorialMovePiece*>(Step());
                DoAsShown(Step(), way);
                // After the last step there is no tutorial left to ask, so its absence counts as
                // going on.
                ASSERT_TRUE(Wait(6, [step] { return !Tutorial() || Tutorial()->actionIdx > step; }));
                // Only here does the number mean moves; with a clock it would change by itself.
                // isMove counts as 1, so with 20 left a swap or double tap must leave 19 and any
                // other step 20.
                if (Engine::As<MoveLoseCondition>(Match3BoardGameLogic::Instance()->CurrentLoseCondition()))
                    EXPECT_EQ(MovesLeft(), moves - isMove);
                Engine::Game::Frames(10);
            }
            EXPECT_FALSE(Tutorial());
            EXPECT_FALSE(Match3BoardGameLogic::Instance()->IsLevelWon()) << "nothing is left to the player";
        }
    }
    EXPECT_EQ(log.Errors(), 0);
}

TEST_F(TutorialTest, TheClockWaitsForIt) {
    Open(17);
    const int seconds = MovesLeft();
    // The pause menu comes and goes during the lesson, and neither that nor the six seconds may
    // cost any time.
    GameFSM::Instance()->stateRunning.UIButtonClick_onAnyButtonClick("BtnPause", nullptr);
    Engine::Game::RunFor(1);
    PressBack();
    Engine::Game::RunFor(5);
    EXPECT_EQ(MovesLeft(), seconds);
    Engine::DestroyNow(Tutorial()->Host());
    Engine::Game::RunFor(5);
    // Without the tutorial the clock runs. One second either way is allowed, as the count is in
    // whole seconds and may start in the middle of one.
    EXPECT_NEAR(MovesLeft(), seconds - 5, 1);
}

TEST_F(TutorialTest, APopupHidesItAndTheEndOfTheLevelEndsIt) {
    Open(2);
    Engine::Input::SimulateKey(Engine::Key::Escape);
    Engine::Game::Frames(40);
    EXPECT_FALSE(PopupManager::Instance()->IsShowingPopups()) << "the back key rests";
    GameFSM::Instance()->stateRunning.UIButtonClick_onAnyButtonClick("BtnPause", nullptr);
    Engine::Game::Frames(40);
    Popup* pause = PopupManager::Instance()->FrontPopup();
    ASSERT_TRUE(pause);
    // The tutorial draws with a camera of its own, which is switched off while a popup is open and
    // comes back only after the popup has had time to leave.
    EXPECT_FALSE(PellwynTutorialManager::TutorialRoot()->GetInChildren<Engine::Camera>()->Enabled());
    pause->OnPopupPanelButtonClick("close");
    Engine::Game::Frames(2);
    EXPECT_FALSE(PellwynTutorialManager::TutorialRoot()->GetInChildren<Engine::Camera>()->Enabled())
        << "it would show parts of the popup that leaves";
    Engine::Game::Frames(60);
    EXPECT_TRUE(PellwynTutorialManager::TutorialRoot()->GetInChildren<Engine::Camera>()->Enabled());

    // Winning must remove the tutorial although its steps aren't done.
    Match3BoardGameLogic::Instance()->SetIsLevelWon(true);
    Engine::Game::Frames(3);
    EXPECT_FALSE(Tutorial());
}

// A button tells of its click a moment later, and by then the next step has begun.
TEST_F(TutorialTest, AnImpatientSecondTapDoesNotPutTheHammerBack) {
    Open(5);
    EXPECT_EQ(Savegame::Current().powerUps[PowerupType::Hammer].amount, 0) << "one is lent, and never saved";
    // Taken once, because the taps go on to the same point after the step that knows the button
    // has ended. The cast to a reference throws if the first step is of another type.
    const Engine::Vector2 button = PlaceOf(dynamic_cast<PellwynTutorialTapButton&>(*Step()).button.GetItem());
    // A tap every five frames until the step changes. The limit on the clock keeps a step that
    // never ends from hanging the test.
    while (Tutorial()->actionIdx == 1 && Engine::Time::Now() < 20) {
        Engine::Input::SimulateTap(button);
        Engine::Game::Frames(5);
    }
    Engine::Game::RunFor(1);
    DoAsShown(Step());
    EXPECT_TRUE(Wait(6, [] { return !Tutorial() || Tutorial()->actionIdx > 2; }));
    EXPECT_EQ(Savegame::Current().powerUps[PowerupType::Hammer].amount, 0);
}

// The second tap reaches the button between two steps and is told in the next one, which nobody could do with a tool in
// hand.
TEST_F(TutorialTest, TwoTapsOnTheHammerGoOnAndDoNotTakeIt) {
    Open(16);
    // One hammer of the player's own, so that the button has something to take up at the end.
    Savegame::Current().powerUps[PowerupType::Hammer].amount = 1;
    const auto* tools = ControllerManager::Instance()->GetController<PowerUpsController>();
    const Engine::Vector2 hammer = PlaceOf(GameFSM::Instance()->gameUI->GetInChildren<GamePowerupButton>()->Host());
    // The second tap comes eight frames after the first. Together they must lead exactly one step
    // on, to 2, with no tool in hand.
    for (int tap = 0; tap < 2; tap++) {
        Engine::Input::SimulateTap(hammer);
        Engine::Game::Frames(8);
    }
    Engine::Game::RunFor(1);
    EXPECT_EQ(Tutorial()->actionIdx, 2);
    EXPECT_FALSE(tools->IsAnyPowerUpRunning());
    DoAsShown(Step());
    EXPECT_TRUE(Wait(6, [] { return !Tutorial() && Match3BoardGameLogic::Instance()->CanFinishBoard(); }));
    // The same point as before. That it works now also shows that the earlier taps were aimed at
    // the button.
    Engine::Input::SimulateTap(hammer);
    Engine::Game::RunFor(1);
    EXPECT_TRUE(tools->IsAnyPowerUpRunning()) << "now it is the player's";
}

TEST_F(TutorialTest, AStepThatMissesItsButterflySaysSoAndIsOver) {
    // Replaces the tutorial of level 1 by a single step that looks for a tile this board doesn't
    // have. It must end by itself within 12 s and leave the board's input enabled.
    WriteContent("Levels/Tutorials/Tutorial_Level_1.json", R"({"components": {
        "SceneSingletonManager": {}, "PellwynTutorialManager": {}, "PellwynTutorialSetButterflyObjective": {}}})");
    Engine::LoadScene("Game");
    Engine::Game::Frames(2);
    ASSERT_TRUE(Tutorial());
    EXPECT_TRUE(Wait(12, [] { return !Tutorial(); }));
    EXPECT_TRUE(log.Contains("SPECIAL_AIRPLANE tile not found"));
    EXPECT_TRUE(AbstractTileInput::Instance()->IsEnabled());
}

TEST_F(TutorialTest, WhatIsNotThereIsNotTaught) {
    // A double tap on a rocket that isn't there, then a step that waits for a touch. Both must
    // pass without any touch, so nothing is tapped before the tutorial is gone.
    WriteContent("Levels/Tutorials/Tutorial_Level_1.json", R"({"components": {
        "SceneSingletonManager": {}, "PellwynTutorialManager": {},
        "PellwynTutorialDobleTap": {"messageKey": "TUTORIAL_ROCKET_TAP"}, "PellwynTutorialJustTap": {}}})");
    Engine::LoadScene("Game");
    Engine::Game::Frames(2);
    ASSERT_TRUE(Wait(12, [] { return !Tutorial(); }));
    EXPECT_FALSE(GameFSM::Instance()->tutorialsHighlight->ActiveInHierarchy());
    const int moves = MovesLeft();
    // This swap is one that the first level accepts, so a board still held back would show in the
    // count.
    Swipe(Cell(3, 4), Cell(2, 4));
    Engine::Game::Frames(60);
    EXPECT_EQ(MovesLeft(), moves - 1) << "the board is the player's";
}

// The places of the boosters in the popup that opens a level.
class BoosterSlotsTest : public TutorialTest {
protected:
    // Opens the map and the popup over it instead of the level itself. Each call loads the scene
    // anew, so popup and slots hold only until the next one.
    void Open(int level) {
        Savegame::Current().SetNextLevel(level);
        Engine::LoadScene("Map");
        Engine::Game::Frames(3);
        popup = LevelInfoPopup::Show(false, {}, {});
        Engine::Game::Frames(60);
        slots = popup->GetInChildren<BoostersDisplayer>();
    }
    static void SetStock(PowerupType type, int amount) {
        PowerUpsSet::Instance()->GetPrefabByPowerUpType(type)->SetAmount(amount);
    }
    void TapSlot(int place) {
        // Places count from 0: extra rockets, then extra bombs, then the third.
        Tap(slots->Host()->Child(place));
        Engine::Game::Frames(60);
    }

    LevelInfoPopup* popup = nullptr;
    BoostersDisplayer* slots = nullptr;
};

TEST_F(BoosterSlotsTest, LockedOnesDoNothingAndEmptyOnesAreForSale) {
    SetStock(PowerupType::ExtraRockets, 2);
    SetStock(PowerupType::ExtraBombs, 0);
    Savegame::Current().coins = 10000;
    Open(12);  // the third comes later
    TapSlot(2);
    EXPECT_EQ(PopupManager::Instance()->FrontPopup(), popup);
    EXPECT_TRUE(slots->GetSelectedBoosters().empty());

    TapSlot(0);
    EXPECT_EQ(slots->GetSelectedBoosters(), std::vector{PowerupType::ExtraRockets});
    TapSlot(0);
    EXPECT_TRUE(slots->GetSelectedBoosters().empty());
    // Each tap turns the choice round, so after three the rockets are chosen, which the sizes
    // below rely on.
    TapSlot(0);

    // Refused first, then bought. The refusal must leave the place empty, so that the same tap
    // brings the offer again; the purchase also chooses the booster, without another tap.
    for (const char* answer : {"close", "purchase"}) {
        TapSlot(1);
        Popup* offer = PopupManager::Instance()->FrontPopup();
        ASSERT_TRUE(dynamic_cast<PowerupPurchasePopup*>(offer));
        EXPECT_EQ(slots->GetSelectedBoosters().size(), 1u);
        offer->OnPopupPanelButtonClick(answer);
        Engine::Game::Frames(60);
    }
    const std::vector both{PowerupType::ExtraRockets, PowerupType::ExtraBombs};
    EXPECT_EQ(slots->GetSelectedBoosters(), both);
    EXPECT_EQ(PowerUpsSet::Instance()->GetPrefabByPowerUpType(PowerupType::ExtraRockets)->Amount(), 2)
        << "they are paid when the level starts";
    popup->OnPopupPanelButtonClick("play");
    // The choice is handed on in the order in which it was made.
    EXPECT_EQ(PellwynBlackboard::Instance()->boostersToExecuteInGame, both);
}

TEST_F(BoosterSlotsTest, ANewBoosterIsIntroducedOnce) {
    SetStock(PowerupType::ExtraRockets, 2);
    // The same level is opened twice on the same save game, and the dialog may appear only the
    // first time.
    for (const bool isNew : {true, false}) {
        Open(7);
        const auto* dialog = DialogManager::Instance();
        EXPECT_EQ(dialog->Host()->ActiveSelf(), isNew);
        if (!isNew) continue;
        // Taps are tried only once the text is written out, so that they meet the finished dialog.
        ASSERT_TRUE(Wait(10, [dialog] { return dialog->DoneWriting(); }));
        TapSlot(1);
        EXPECT_TRUE(dialog->Host()->ActiveSelf()) << "only what it points at leads on";
        TapSlot(0);
        EXPECT_FALSE(dialog->Host()->ActiveSelf());
        EXPECT_EQ(slots->GetSelectedBoosters(), std::vector{PowerupType::ExtraRockets}) << "the tap also reached it";
    }
}

#include <set>

#include "engine/animation/StateMachine.h"
#include "engine/ui/Image.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "minigames/MiniGameTest.h"
#include "minigames/draganddrop/BabyPigMiniGame.h"

namespace {

class DragAndDrop : public MiniGameTest {
protected:
    static DragAndDropMinigame& Clearing() { return static_cast<DragAndDropMinigame&>(Game()); }
    static Engine::SceneObject* Hinted() { return Game().ItemTransformToHighlight(); }
    static void ClearAway() {
        while (Clearing().DraggedImagesCount() < Clearing().ImagesToDragCount()) {
            const int before = Clearing().DraggedImagesCount();
            Tap(Hinted());
            Settle(0.5f);
            ASSERT_EQ(Clearing().DraggedImagesCount(), before + 1);
        }
    }
};

TEST_F(DragAndDrop, OnlyTheTopNewspaperComesOffAndTheNextIsFreeWhileItFades) {
    ASSERT_NO_FATAL_FAILURE(Begin("Tuesday/Newspapers"));
    Engine::SceneObject* top = Part("Paper1");
    ASSERT_EQ(Hinted(), top);

    Press(At(0, 0));
    Slide(At(0, 0), At(0, 700));
    Press(At(0, -200), 1);
    Release(At(0, -200), 1);
    EXPECT_EQ(Clearing().DraggedImagesCount(), 0);

    Slide(At(0, 700), At(0, 0));
    Release(At(0, 0));
    EXPECT_EQ(Hinted(), Part("Paper2"));
    Press(At(0, 0));
    Release(At(0, 0));
    EXPECT_TRUE(top->ActiveSelf());
    EXPECT_EQ(Hinted(), Part("Paper3"));

    Settle();
    EXPECT_FALSE(top->ActiveSelf());
    EXPECT_FALSE(Part("Paper2")->ActiveSelf());
    EXPECT_EQ(Clearing().DraggedImagesCount(), 2);
}

TEST_F(DragAndDrop, TheThirdKeyFitsWhicheverItIs) {
    ASSERT_NO_FATAL_FAILURE(Begin("Friday/Keys"));
    Settle(1);
    for (const char* place : {"Place3", "Place1", "Place2"}) {
        EXPECT_FALSE(Part("LidOpen")->ActiveSelf());
        Engine::SceneObject* key = Part(place)->Child(0);
        Drag(PlaceOf(key), PlaceOf(Part("Lock")));
        EXPECT_EQ(Part("Lock")->Find("Key")->Get<Engine::Image>()->Sprite(), key->Get<Engine::Image>()->Sprite());
        Settle(1.6f);
    }
    EXPECT_TRUE(Part("LidOpen")->ActiveSelf());
    EXPECT_FALSE(Game().IsOver());
    Settle(1);
    EXPECT_TRUE(Game().IsOver());
}

TEST_F(DragAndDrop, WithoutTheFadeADropFinishesAtOnce) {
    ASSERT_NO_FATAL_FAILURE(Begin("Thursday/Leaves"));
    Clearing().autoFadesWhenDropped = false;
    Engine::SceneObject* drift = Hinted();
    Tap(drift);
    EXPECT_FALSE(drift->ActiveSelf());
    ASSERT_NO_FATAL_FAILURE(ClearAway());
    EXPECT_TRUE(Wait(1, [] { return Game().IsOver(); }));
}

TEST_F(DragAndDrop, ASkipWhileTheGiftOpensEndsItOnceWithoutTheOutro) {
    ASSERT_NO_FATAL_FAILURE(Begin("Saturday/Gift"));
    ASSERT_NO_FATAL_FAILURE(ClearAway());
    ASSERT_TRUE(Wait(1, [] { return Game().Get<Engine::StateMachine>()->CurrentState() == "Opens"; }));
    Settle(2.2f);  // the win falls due while the panel goes
    ASSERT_FALSE(Game().IsOver());
    Tap(Panel().skipButton->Host());
    EXPECT_FALSE(Wait(3, IsTalking));
    EXPECT_EQ(Endings(), std::vector<std::string>{"Skip"});
    EXPECT_EQ(log.Errors(), 0);
}

TEST_F(DragAndDrop, ThePigletIsCaughtFromEveryStart) {
    // From each of four bushes either way; at the ends of the row both ways are one.
    constexpr std::size_t firstRuns = 6;
    OpenDay(Steps(100, Play("Thursday/Piglet")));
    std::set<std::pair<long, std::string>> seen;
    while (seen.size() < firstRuns) {
        ASSERT_TRUE(Wait(10, IsShown));
        const long start = std::lround(Part("Pig")->LocalPosition().y);
        HearOut();
        for (int tap = 0; tap < BabyPigMiniGame::MAX_TOUCHES; tap++) {
            Settle(1.2f);
            HearOut();
            Settle(0.1f);
            Engine::SceneObject* bush = Hinted();
            ASSERT_TRUE(bush);
            if (tap == 0) seen.emplace(start, bush->Name());
            for (int i = 0; i < 4; i++) {
                const bool isHere = i == bush->SiblingIndex();
                ASSERT_EQ(Part("Bushes")->Get<Engine::StateMachine>()->CurrentState(i) == "Rustles", isHere);
                if (!isHere) Tap(Part("Bushes")->Child(i));
            }
            Tap(bush);
        }
        ASSERT_TRUE(Wait(3, IsTalking));
        HearOut();
        ASSERT_NO_FATAL_FAILURE(ClearAway());
        ASSERT_TRUE(Wait(3, IsTalking));
        const Engine::Ref<MiniGameActivity> game = &Game();
        while (game && IsTalking()) {
            Tap(Engine::Vector2(20, 20));
            Settle(0.2f);
        }
        ASSERT_TRUE(Wait(3, [&] { return !game; }));
    }
    EXPECT_EQ(log.Errors(), 0);
}

}  // namespace

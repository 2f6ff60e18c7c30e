// Repairing and furnishing: items, their edit, and masks.
#include "characters/Character.h"
#include "characters/CharactersCache.h"
#include "engine/animation/StateMachine.h"
#include "engine/drawing/MeshStandIn.h"
#include "engine/system/Device.h"
#include "engine/ui/LayoutGroup.h"
#include "flow/economy/StorePopup.h"
#include "flow/popups/MainUIAnimations.h"
#include "services/UniqueId.h"
#include "story/SmallHotelTest.h"
#include "story/camera/MapCamera.h"
#include "story/items/CustomizableItemBasicAnimation.h"
#include "story/items/MaterialSwapper.h"

namespace {

// Edits the benches of the small hotel, either through a choice in a cut-scene (Play) or as a
// later change by the player (OpenWithBench). In both, changing to a variant that isn't owned
// costs 500.
class ItemsTest : public SmallHotelTest {
protected:
    void Play(const Steps& cutScene) {
        WriteStory({{{CutScene("Repair", cutScene), TaskStep("Next")}}});
        OpenMap();
        TweaksSystem::Instance()->intValues["Yard_Benches_ChangeCost"] = 500;
    }
    // The bench was repaired on an earlier day.
    void OpenWithBench(int variant, int coins) {
        WriteStory({{{TaskStep("Next")}}});
        // Filled in before the map opens, because the bench is built from it. The flags tell which
        // variants are paid for: 0 is, so going back to it is free, while 1 and 2 still cost.
        Savegame::Current().customizedItems["Yard_Benches"] = {variant, {true, false, false}};
        Savegame::Current().coins = coins;
        OpenMap();
        TweaksSystem::Instance()->intValues["Yard_Benches_ChangeCost"] = 500;
    }
    static CustomizableItem& Bench() { return Item("Yard_Benches"); }
    // The variant that is shown, the one that is saved, and the coins.
    static std::tuple<int, int, int> State() {
        // Shown and saved differ while a variant is being tried: (1, 0, 600) means 1 is on
        // display, 0 is saved and nothing has been paid.
        return {Bench().DisplayingRendererIdx(), Bench().Data()->SelectedSkinIdx(), Savegame::Current().coins};
    }
    static void ChangeBenchTo(int variant, const char* button = "BtnDone") {
        LongPress(Bench().Host());
        // This ASSERT ends the helper, not the test, so a test goes on after it with the bench
        // unchanged.
        ASSERT_TRUE(IsEditing());
        TryVariant(variant);
        TapOn(button);
    }
    static bool IsShown(const char* part) { return Map().editUI->Find(part)->ActiveInHierarchy(); }
};

TEST_F(ItemsTest, TheFirstChoiceIsFreeAndCannotBeCancelled) {
    // The wait keeps the cut-scene running after the choice, so the test can look at the moment
    // between the finished bench and the end of the scene.
    Play({Choose("Yard_Benches"), Node("NodeWaitForSeconds", {{"seconds", 2}})});
    const int coins = Savegame::Current().coins;
    Settle();
    PressBack();
    EXPECT_TRUE(IsEditing() && !Map().cameraInputLock.IsUnlocked());
    EXPECT_FALSE(ButtonNamed("BtnCancel"));
    PressBack();
    EXPECT_TRUE(IsEditing());
    EXPECT_FALSE(Item("Cushion").rendererPivot->ActiveSelf());
    // Variant 0 is on display as a suggestion, while -1 in the savegame says that nothing has been
    // chosen yet.
    EXPECT_EQ(State(), std::tuple(0, -1, coins));
    EXPECT_TRUE(IsShown("Slide/Tray/Hint"));

    TryVariant(2);
    // Trying a variant removes the hint, and the arrow to the button comes after a while. No cost
    // is shown because a first choice is free.
    EXPECT_FALSE(IsShown("Slide/Tray/Hint") || IsShown("Slide/Tray/DoneArrow") || IsShown("Slide/Cost"));
    Settle(5);
    EXPECT_TRUE(IsShown("Slide/Tray/DoneArrow"));
    TapOn("BtnDone");
    EXPECT_TRUE(IsEditing()) << "until it is built";
    // Comes after BtnDone and so too late: the event and the savegame below still say 2.
    TryVariant(1);
    EXPECT_TRUE(Map().IsIn(Map().stateSequence));
    EXPECT_TRUE(Item("Cushion").rendererPivot->ActiveSelf());
    // The choice is told when the cut-scene is over, not when the bench is built.
    EXPECT_TRUE(Told("firstChoice").empty());

    ASSERT_TRUE(Wait(3, IsIdle));
    EXPECT_TRUE(Map().cameraInputLock.IsUnlocked());
    ASSERT_EQ(Told("firstChoice").size(), 1u);
    EXPECT_EQ(Told("firstChoice")[0]["taskChoice"], "2_Yard_Benches");
    EXPECT_EQ(Told("firstChoice")[0]["numberChanges"], 1);
    EXPECT_EQ(log.Errors(), 0);
    Relaunch();
    EXPECT_EQ(State(), std::tuple(2, 2, coins));
}

TEST_F(ItemsTest, NothingStaysHeldBelowAPopupOrHiddenBehindAnEdit) {
    OpenWithBench(0, 0);
    const Engine::Vector2 place = PlaceOf(Bench().Host());
    Engine::Input::SimulatePress(place);
    // The finger is down for too short a time for a long press when the popup opens. Held on for 1
    // more, it must not start an edit below the popup.
    Settle(0.5f);
    StorePopup::Show();
    Settle(1);
    EXPECT_FALSE(IsEditing());
    Engine::Input::SimulateRelease(place);
    PressBack();

    LongPress(Bench().Host());
    EXPECT_TRUE(IsEditing() && !Item("Cushion").rendererPivot->ActiveSelf());
    // Leaves the edit without either of its buttons. The cushion it had hidden has to come back
    // all the same.
    Map().ChangeState(Map().stateIdle);
    EXPECT_TRUE(Item("Cushion").rendererPivot->ActiveSelf());
}

TEST_F(ItemsTest, AChangeIsPaidOnceAndACancelCostsNothing) {
    OpenWithBench(0, 600);
    LongPress(Item("Yard_Benches2").Host());
    EXPECT_TRUE(IsIdle()) << "a ruin can't be changed";

    LongPress(Bench().Host());
    TryVariant(1);
    EXPECT_EQ(State(), std::tuple(1, 0, 600));
    // A change can be cancelled and has a price, and the camera stays free, whereas a first choice
    // locks it.
    EXPECT_TRUE(IsShown("Slide/Cost") && Map().cameraInputLock.IsUnlocked());
    TapOn("BtnCancel");
    EXPECT_TRUE(IsIdle());
    EXPECT_EQ(State(), std::tuple(0, 0, 600));
    LongPress(Bench().Host());
    TryVariant(2);
    PressBack();
    EXPECT_TRUE(IsIdle());
    EXPECT_EQ(State(), std::tuple(0, 0, 600));
    EXPECT_TRUE(Told("changeChoice").empty());

    ChangeBenchTo(1);
    // 600 - 500 leaves 100. That would not pay for a second purchase, so returning to 1 below
    // works because it is owned already.
    EXPECT_EQ(State(), std::tuple(1, 1, 100));
    ChangeBenchTo(0);
    ChangeBenchTo(1);
    Json prices;
    for (const Json& change : Told("changeChoice")) prices.push_back(change["resourceCostSC"]);
    EXPECT_EQ(prices.dump(), "[500,0,0]");
    EXPECT_EQ(log.Errors(), 0);
    Relaunch();
    EXPECT_EQ(State(), std::tuple(1, 1, 100));
}

TEST_F(ItemsTest, TooFewCoinsLeadToTheStoreAndBackToTheEdit) {
    OpenWithBench(0, 499);
    ChangeBenchTo(2);
    EXPECT_EQ(Front(), "FakeStorePopup");
    PressBack();
    EXPECT_TRUE(IsEditing());
    // The visit to the store keeps the edit as it was, with variant 2 on display, 0 saved and one
    // coin too few.
    EXPECT_EQ(State(), std::tuple(2, 0, 499));
    EXPECT_EQ(Map().mainUIAnimations->Get<Engine::StateMachine>()->CurrentState(), "ShowNothing");
    // Exactly the price is enough and leaves 0.
    Savegame::Current().coins = 500;
    TapOn("BtnDone");
    EXPECT_EQ(State(), std::tuple(2, 2, 0));
}

TEST_F(ItemsTest, TwoChoicesInARowBothWait) {
    // The first two choices wait for the player. The third is not put to them: the cushion ends up
    // with variant 0 without a tap.
    Play({Choose("Yard_Benches"), Choose("Yard_Benches2"), Choose("Cushion")});
    TryVariant(1);
    TapOn("BtnDone");
    Settle(5);
    ASSERT_TRUE(IsEditing());
    EXPECT_EQ(Item("Yard_Benches2").DisplayingRendererIdx(), 1) << "it begins like its twin";
    EXPECT_FALSE(IsShown("Slide/Tray/Hint"));
    TryVariant(2);
    TapOn("BtnDone");
    ASSERT_TRUE(Wait(5, IsIdle));
    EXPECT_TRUE(Map().cameraInputLock.IsUnlocked());
    Relaunch();
    EXPECT_EQ(std::tuple(Bench().DisplayingRendererIdx(), Item("Yard_Benches2").DisplayingRendererIdx(),
                         Item("Cushion").DisplayingRendererIdx()),
              std::tuple(1, 2, 0));
}

TEST_F(ItemsTest, AChoiceThatIsBrokenOffIsAskedForAgain) {
    Play({Choose("Yard_Benches")});
    TryVariant(1);
    TapOn("BtnDone");
    // Quits after BtnDone but before the bench is built, so the choice has not been kept and is
    // asked for again.
    Relaunch();
    EXPECT_TRUE(IsEditing());
    EXPECT_FALSE(Bench().Data()->IsRepaired());
}

TEST_F(ItemsTest, ADamagedVariantCanStillBeChanged) {
    // 7 is no variant of the bench. It is read as 0, and a change from there is paid as usual.
    OpenWithBench(7, 500);
    EXPECT_EQ(State(), std::tuple(0, 0, 500));
    ChangeBenchTo(2);
    EXPECT_EQ(State(), std::tuple(2, 2, 0));

    // A negative number other than -1 is read as unrepaired, and an entry for an unknown item
    // doesn't disturb the loading.
    Savegame::Current().customizedItems["Yard_Benches"].selectedSkinIdx = -9;
    Savegame::Current().customizedItems["NoSuchItem"].selectedSkinIdx = 1;
    OpenMap();
    EXPECT_EQ(State(), std::tuple(-1, -1, 0));
}

TEST_F(ItemsTest, ADragThatBeginsOnAnItemMovesTheMap) {
    OpenWithBench(0, 0);
    const Engine::Vector2 from = PlaceOf(Bench().Host());
    Engine::Input::SimulatePress(from);
    // 70 steps of 3 carry the finger 210 to the right. The bench has to follow by more than 150,
    // which leaves room for the part of the drag that passes before the map moves.
    for (int step = 1; step <= 70; step++) {
        Engine::Input::SimulateMove(from + Engine::Vector2(step * 3, 0));
        Engine::Game::Frames(1);
    }
    EXPECT_TRUE(IsIdle());
    EXPECT_GT(PlaceOf(Bench().Host()).x, from.x + 150);
}

TEST_F(ItemsTest, APinchZoomsWhateverTheFingersComeDownOn) {
    OpenWithBench(0, 0);
    Character& marlo = *CharactersCache::Find({"Cast/Marlo/Data"});
    marlo.SetPositionAndRotation({-2, 0, -5}, Engine::FromEuler({0, 180, 0}));
    const auto onScreen = [](Engine::Vector3 place) {
        return Engine::Vector2(Engine::MainCamera()->WorldToScreen(place));
    };
    const Engine::Vector3 bench = Bench().Host()->Position(), person{-2, 1.2f, -5}, ground{3, 0, -7};
    // An item, the ground and a character, in pairs, so that each kind of thing lies under a
    // finger in two of the rounds.
    for (const auto& [first, second] : {std::pair(bench, ground), {ground, person}, {person, bench}}) {
        // Each round starts from the same view, or the zoom of the round before would still count.
        MapCamera::Main()->MoveToTarget(bench, 0, 60, Engine::Ease::Linear);
        Settle(0.1f);
        const float height = Engine::MainCamera()->Host()->Position().y;
        const Engine::Vector2 places[] = {onScreen(first), onScreen(second)};
        const auto spread = [&](int finger, int step) {
            // Moves each finger away from the other by step / 200 of their first distance. At step
            // 70 that is 0.35 on both sides, so the distance grows to 1.7 times what it was.
            return places[finger] + (places[finger] - places[1 - finger]) * (float(step) / 200);
        };
        for (const int finger : {0, 1}) Engine::Input::SimulatePress(places[finger], finger);
        for (int step = 1; step <= 70; step++) {
            Engine::Game::Frames(1);
            for (const int finger : {0, 1}) Engine::Input::SimulateMove(spread(finger, step), finger);
        }
        for (const int finger : {0, 1}) Engine::Input::SimulateRelease(spread(finger, 70), finger);
        Settle(2);
        EXPECT_LT(Engine::MainCamera()->Host()->Position().y, height * 0.85f) << first.x << ", " << second.x;
        EXPECT_TRUE(IsIdle()) << "no long press";
    }
}

TEST_F(ItemsTest, TheStoryFollowsTheChosenVariant) {
    Json branches = Node("CustomizableItemBranches", {{"customizableItemRef", "Yard_Benches"}});
    branches["connections"] = {{"output", {"@Country"}}, {"output2", {"@Grand"}}};
    Json country = TaskStep("Country");
    // Without this Country would run on into Grand, the next step in the list.
    country["connections"] = Json::object();
    WriteStory({{{branches, country, TaskStep("Grand")}}});
    // Variant 1 takes output2. Unrepaired, at -1, the story takes the first output without a
    // message. Variant 2 has no output of its own, so it takes the first as well, but logs that.
    for (const auto& [variant, open] : {std::pair(-1, "Country"), {1, "Grand"}, {2, "Country"}}) {
        Savegame::Current().SetOpenNodesIDs({});
        Savegame::Current().customizedItems["Yard_Benches"].selectedSkinIdx = variant;
        OpenMap();
        EXPECT_EQ(OpenSteps(), open);
        EXPECT_EQ(log.Contains("Branches with empty output"), variant == 2);
    }
}

TEST_F(ItemsTest, PartsPopInOneAfterTheOther) {
    OpenWithBench(0, 0);
    auto* build = Bench().GetInChildren<CustomizableItemBasicAnimation>();
    const auto sizeOf = [&](int part) { return build->Host()->Child(part)->LocalScale().x; };
    // A mirrored part must keep its sign: it grows from 0 towards -1, not towards 1.
    build->Host()->Child(0)->SetLocalScale({-1, 1, 1});
    EXPECT_NEAR(build->PlayBuildAnimation(), 1.1f, 0.001f);
    EXPECT_EQ(sizeOf(0), 0);
    Settle(0.36f);
    // At 0.36 the first part has overshot its size, the second is growing and the third hasn't
    // begun.
    EXPECT_TRUE(sizeOf(0) < -1 && sizeOf(1) > 0 && sizeOf(1) < 1 && sizeOf(2) == 0);
    // The puffs become children of the same object: 3 parts and 1 puff make 4, and 3 puffs make 6
    // when all have landed.
    EXPECT_EQ(build->Host()->ChildCount(), 4) << "a puff where the first has landed";
    Settle(0.9f);
    EXPECT_EQ(std::tuple(sizeOf(0), sizeOf(2), build->Host()->ChildCount()), std::tuple(-1, 1, 6));
    Settle(2);
    EXPECT_EQ(build->Host()->ChildCount(), 3) << "the dust has settled";
}

TEST_F(ItemsTest, AMaskFadesAndStaysAway) {
    const auto unmask = [](const char* mask) { return Node("UnmaskArea", {{"areaMask", mask}}); };
    // Mist is unmasked twice and two names don't exist. None of this may hold up the story or
    // leave more than one entry in the savegame.
    Play({unmask("Mist"), unmask("NoSuchMask"), Choose("NoSuchItem"), unmask("Mist")});
    // Looked up anew at each call, because the relaunch below replaces the object.
    const auto mist = [] { return (*UniqueIdManager::Instance())["Mist"]->Get<Engine::MeshRenderer>(); };
    EXPECT_EQ(OpenSteps(), "Next");
    Settle(0.3f);
    EXPECT_TRUE(mist()->Enabled());
    // Caught in the middle of the fade, so anything from 0.2 to 0.8 will do.
    EXPECT_NEAR(mist()->SharedMaterial()->Colour().a, 0.5f, 0.3f);
    Settle();
    EXPECT_FALSE(mist()->Enabled());
    Relaunch();
    EXPECT_FALSE(mist()->Enabled());
    EXPECT_EQ(Savegame::Current().unmaskedAreas, std::vector<std::string>{"Mist"});
}

// Another version of the game may have put it there.
TEST_F(ItemsTest, WhatLiesBehindThePlayerIsRepairedFreeOfCharge) {
    const Json repair = CutScene("Repair", {Choose("Yard_Benches"), Node("UnmaskArea", {{"areaMask", "Mist"}})});
    const Steps rest{TaskStep("Next"), CutScene("Later", {Choose("Sign")})};
    // The repair comes either before the open step of the same day or on the day before. In both
    // cases the savegame says it was passed without holding its results.
    for (const bool isEarlierDay : {false, true}) {
        WriteStory(isEarlierDay ? std::vector<Chapter>{{{repair}, rest}}
                                : std::vector<Chapter>{{{repair, rest[0], rest[1]}}});
        Engine::Files::Delete(folder / "savegame.tsg");
        Savegame::Current().currentChapterPart = isEarlierDay;
        // The story stands at Next, so Repair lies behind it and is made up for, while the choice
        // in Later lies ahead and Sign stays a ruin.
        Savegame::Current().SetOpenNodesIDs({{"Next"}});
        OpenMap();
        EXPECT_EQ(Bench().Data()->SelectedSkinIdx(), 0);
        EXPECT_EQ(Bench().DisplayingRendererIdx(), 0);
        EXPECT_FALSE(Savegame::Current().unmaskedAreas.empty());
        EXPECT_FALSE(Item("Sign").Data()->IsRepaired());
        EXPECT_EQ(Savegame::Current().coins, 1000);
    }
}

TEST_F(ItemsTest, MaterialsAreSwappedByName) {
    for (const std::string name : {"Grey", "Cream", "Slate"})
        WriteContent("Test/" + name + ".json", R"({"class": "Material"})");
    // Wall is inactive but must be swapped too, Roof has a material that no swap names, and Air
    // has none at all.
    WriteContent("Test/House.json", R"({
        "components": {"MaterialSwapper": {"parentObject": "@", "swaps": [{"fromMaterial": "Test/Grey", "toMaterial": "Test/Cream"}]}},
        "children": [{"name": "Wall", "active": false, "components": {"MeshRenderer": {"materials": ["Test/Grey"]}}},
                     {"name": "Roof", "components": {"MeshRenderer": {"materials": ["Test/Slate"]}}},
                     {"name": "Air", "components": {"MeshRenderer": {}}}]})");
    const auto* house = Engine::Instantiate(Engine::LoadTemplate("Test/House"));
    // Inactive children are included, so index 0 is Wall and index 1 Roof.
    const auto renderers = house->GetAllInChildren<Engine::MeshRenderer>(true);
    renderers[0]->Materials();
    house->Get<MaterialSwapper>()->Swap();
    EXPECT_EQ(renderers[0]->SharedMaterial()->Name() + renderers[1]->SharedMaterial()->Name(), "CreamSlate");
}

TEST_F(ItemsTest, NotesKeepAMarginInThePlaceOfAMissingOne) {
    WriteContent("Test/Notes.json", R"({"components": {"Rect": {}, "ColumnGroup": {"padding": {"left": 3, "top": 99}}},
        "children": [{"name": "Price", "components": {"NotesComposition": {"layoutGroup": "@"}}}]})");
    const auto* notes = Engine::Instantiate(Engine::LoadTemplate("Test/Notes"));
    // While Price is shown, the 99 at the top is taken away. When it is hidden, a margin of 10
    // takes its place. The 3 on the left is kept both times.
    EXPECT_EQ(notes->Get<Engine::LayoutGroup>()->Padding(), Engine::Padding{.left = 3});
    notes->Find("Price")->SetActive(false);
    EXPECT_EQ(notes->Get<Engine::LayoutGroup>()->Padding(), (Engine::Padding{.left = 3, .top = 10}));
}

}  // namespace

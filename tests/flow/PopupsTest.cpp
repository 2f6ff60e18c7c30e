/*
 * Drives the popup manager through a running game: popups are shown, covered, closed and clicked,
 * and frames are advanced by hand between steps. The fixture writes a small popup prefab and loads
 * a scene before each test. Button tags reach the test popup, which logs them in a static string
 * and closes itself on "close". Results are read from that log, the popup states, the manager's
 * show and hide events and the active flag of the background sheet.
 */
#include "flow/FlowTest.h"
#include "flow/popups/PopupBG.h"
#include "flow/popups/PopupButton.h"
#include "flow/popups/PopupManager.h"
#include "flow/uikit/buttons/UIButtonClick.h"

namespace {

// Closes on "close" and notes everything else.
class TestPopup : public Popup {
public:
    // Static, so it outlives each popup and each test; SetUp clears it. Every tag gets a trailing
    // space, so one press of the play button reads "play ".
    static inline std::string heard;
    Engine::Action onClose;

    static TestPopup* Show(bool over = false, Engine::Action onClose = {}) {
        auto* popup = PopupManager::Create<TestPopup>("Test/TestPopup");
        popup->showOverPrevious = over;
        popup->onClose = std::move(onClose);
        PopupManager::Instance()->Show(popup);
        return popup;
    }
    void OnPopupPanelButtonClick(const std::string& tag) override {
        heard += tag + " ";
        if (tag == "close") Close(onClose);
    }
    BOOST_DESCRIBE_CLASS(TestPopup, (Popup), (), (), ())
};
REGISTER_CLASS(TestPopup)

class PopupsTest : public FlowTest {
protected:
    void SetUp() override {
        FlowTest::SetUp();
        // Must be written before Show asks for "Test/TestPopup". The id "play" is the tag the
        // popup hears. Panel/ButtonClose, used further down, is not listed here and comes from the
        // extended UI/PopupFrame.
        WriteContent("Popups/Test/TestPopup.json", R"({"extends": "UI/PopupFrame", "components": {"TestPopup": {}},
            "children": [{"name": "Panel", "children": [{"name": "ButtonPlay", "extends": "UI/ButtonGreen",
                "components": {"PopupButton": {"id": "play"}}}]}]})");
        LoadScene();
        TestPopup::heard.clear();
        manager = PopupManager::Instance();
        // The sheet is inactive while no popup is up, and the search has to find it even then.
        sheet = Engine::FindFirst<PopupBG>(true)->Host();
    }
    // Long enough for a popup to finish coming in or going out; a few frames are not, which the
    // tests use to catch popups midway.
    static void Settle() { Engine::Game::RunFor(0.7f); }

    PopupManager* manager = nullptr;
    Engine::SceneObject* sheet = nullptr;
};

TEST_F(PopupsTest, APopupOverAnotherHidesItAndBringsItBack) {
    std::string events;
    manager->OnPopupShow.Add(manager, [&](Popup*) { events += "+"; });
    manager->OnPopupHide.Add(manager, [&](Popup*) { events += "-"; });
    EXPECT_FALSE(sheet->ActiveSelf());
    // Held by Ref because the test outlives the popups: a Ref turns false once its popup is
    // destroyed, which the checks below rely on.
    Engine::Ref<TestPopup> first = TestPopup::Show();
    EXPECT_EQ(first->Host()->Name(), "TestPopup");
    Settle();
    EXPECT_EQ(first->state, Popup::State::Idle);

    Engine::Ref<TestPopup> second = TestPopup::Show();
    Settle();
    EXPECT_FALSE(first->Host()->ActiveSelf());
    EXPECT_EQ(manager->FrontPopup(), second);

    Engine::Ref<TestPopup> third = TestPopup::Show(true);
    Settle();
    EXPECT_EQ(second->state, Popup::State::Idle) << "stays visible behind the third";

    manager->Done(first);  // covered and closed for good
    Engine::Game::Frames(2);
    EXPECT_FALSE(first);

    manager->Done(third);
    Settle();
    EXPECT_FALSE(third);
    EXPECT_EQ(manager->FrontPopup(), second);
    EXPECT_TRUE(sheet->ActiveSelf());

    Engine::Ref<TestPopup> fourth = TestPopup::Show();
    Engine::Game::Frames(3);
    EXPECT_EQ(second->state, Popup::State::AnimatingOut);
    manager->Done(second);  // while it makes room for the fourth
    Settle();
    EXPECT_FALSE(second);
    manager->Done(fourth);
    Settle();
    EXPECT_FALSE(manager->IsShowingPopups());
    EXPECT_FALSE(sheet->ActiveSelf());
    // Being covered counts as a hide, and closing a covered popup adds no second one. So: first
    // "+", second "+-", third over it "+", closing first nothing, closing third "-", fourth "+-"
    // as second leaves, closing second nothing more, closing fourth "-".
    EXPECT_EQ(events, "++-+-+--");
}

TEST_F(PopupsTest, ClosesOnlyAsItAllows) {
    const auto beside = Engine::Vector2(20, 20);
    TestPopup* popup = TestPopup::Show();
    Engine::Input::SimulateTap(beside);
    Engine::Game::Frames(3);
    EXPECT_EQ(TestPopup::heard, "") << "it is still coming in";
    Settle();
    popup->closeOnBackgroundClicked = false;
    PressBack();
    Engine::Input::SimulateTap(beside);
    Engine::Game::Frames(3);
    EXPECT_EQ(TestPopup::heard, "");

    Tap(popup->Host()->Find("Panel/ButtonPlay"));
    Settle();
    // Exchange reads the log and empties it, so the next check sees only what came after.
    EXPECT_EQ(std::exchange(TestPopup::heard, ""), "play ");

    TestPopup* over = TestPopup::Show(true);
    Settle();
    // Calls the button directly, as a real tap could land on the popup in front.
    popup->Host()->Find("Panel/ButtonPlay")->Get<PopupButton>()->OnPointerUp(std::make_shared<Engine::PointerData>());
    Settle();
    EXPECT_EQ(TestPopup::heard, "") << "a button in the background";
    PressBack();
    EXPECT_EQ(std::exchange(TestPopup::heard, ""), "close ");
    EXPECT_EQ(over->state, Popup::State::AnimatingOut);
    // The upper popup must be gone before the next tap, which is meant for the one below.
    Settle();

    popup->closeOnBackgroundClicked = true;
    Engine::Input::SimulateTap(beside);
    Engine::Game::Frames(3);
    EXPECT_EQ(TestPopup::heard, "close ");
}

// A button reports a moment after its release.
TEST_F(PopupsTest, AClickThatAPopupHasOvertakenIsDropped) {
    LoadScene(R"({"name": "Play", "components": {"Rect": {}, "Image": {}, "Button": {}, "UIButtonClick": {}}})");
    std::string clicked;
    UIButtonClick::onAnyButtonClick.Add(PopupManager::Instance(),
                                        [&](const std::string& id, UIButtonClick*) { clicked += id; });
    // Runs a single frame, less than the delay before a button reports, so the click is still
    // pending when the next popup is shown.
    const auto release = [](ClickableControl* button) {
        button->OnPointerUp(std::make_shared<Engine::PointerData>());
        Engine::Game::Frames(1);
    };
    auto* play = Engine::FindFirst<UIButtonClick>();
    release(play);
    Settle();
    EXPECT_EQ(std::exchange(clicked, ""), "Play");
    release(play);
    const TestPopup* popup = TestPopup::Show();
    Settle();
    EXPECT_EQ(clicked, "");

    // Two clicks are overtaken here: the popup's own button is released just before the new popup,
    // while Play is pressed before it and released after.
    play->OnPointerDown(std::make_shared<Engine::PointerData>());
    release(popup->Host()->Find("Panel/ButtonPlay")->Get<PopupButton>());
    TestPopup::Show(true);
    release(play);
    Settle();
    EXPECT_EQ(TestPopup::heard, "");
    EXPECT_EQ(clicked, "") << "it was pressed before the popup came";
}

TEST_F(PopupsTest, TheSheetStaysWhenTheNextPopupOpensInTheCallback) {
    TestPopup* popup = TestPopup::Show(false, [] { TestPopup::Show(); });
    Settle();
    Tap(popup->Host()->Find("Panel/ButtonClose"));
    // Checked on every frame, since a sheet that blinked off between the two popups would be back
    // on by the end. Sixty frames make one second, enough for the close and the next opening.
    for (int frame = 0; frame < 60; frame++) {
        Engine::Game::Frame(1 / 60.0f);
        ASSERT_TRUE(sheet->ActiveSelf());
    }
    EXPECT_EQ(manager->Popups().size(), 1u);
    EXPECT_EQ(manager->FrontPopup()->state, Popup::State::Idle);
}

}  // namespace

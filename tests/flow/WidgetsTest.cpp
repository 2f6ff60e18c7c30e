/*
 * Runs small interface parts and camera helpers in a loaded scene and checks what the player would
 * see. A test loads a scene, mostly with extra objects given as JSON, then drives them through
 * direct calls, simulated touches or simulated time, and reads back texts, sizes and scales. The
 * savegame and the device are put in place before LoadScene, so that components find them when
 * they start. Frames counts in frames and RunFor in seconds.
 */
#include <cmath>

#include "engine/system/Clock.h"
#include "engine/system/Device.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "flow/FlowTest.h"
#include "flow/popups/IngameDownloadPopup.h"
#include "flow/popups/PopupManager.h"
#include "flow/uikit/FovFixer.h"
#include "flow/uikit/UIAnimations.h"
#include "flow/uikit/UIHelpShiftButton.h"
#include "flow/uikit/UIProgressBar.h"
#include "flow/uikit/texts/UICountdownText.h"
#include "services/state/LocalizationManager.h"
#include "services/state/PellwynBlackboard.h"

namespace {

using WidgetsTest = FlowTest;

// Takes the first Text on the object or below it: the countdown carries its own, while the help
// button has it on a child. The path must lead to an object with such a text.
const std::string& TextOf(const char* path) {
    return Engine::Find(path)->GetInChildren<Engine::Text>()->Content();
}

TEST_F(WidgetsTest, TheFrameStaysInViewWhateverTheWindow) {
    LoadScene();
    auto* camera = Engine::MainCamera();
    camera->SetFieldOfView(60);
    camera->SetAspect(16.0f / 9);
    auto* fixer = camera->Host()->AddComponent<FovFixer>();
    int changes = 0;
    fixer->onFovChanged.Add(fixer, [&] { changes++; });
    Engine::Game::Frames(2);
    // The angle belongs to a 4:3 picture, not to the 16:9 window: 2 * atan(tan(30°) * 4/3) is
    // 75.18°.
    EXPECT_NEAR(fixer->OriginalFovH(), 75.18f, 0.01f);

    struct Case {
        float aspect;
        ADJUST_MODE mode;
        float fov;
    };
    // FIXED_MINIMUM takes the larger of the angles that keep the height and the width. At 1.25 the
    // width needs 2 * atan(tan(37.59°) / 1.25) = 63.25°, more than 60°; at 16:9 it needs just
    // 46.83°, so 60° stays.
    for (const Case& one :
         {Case{16.0f / 9, ADJUST_MODE::FIXED_MINIMUM, 60}, Case{1.25f, ADJUST_MODE::FIXED_MINIMUM, 63.25f},
          Case{1.25f, ADJUST_MODE::FIXED_H, 60}, Case{16.0f / 9, ADJUST_MODE::FIXED_W, 46.83f}}) {
        camera->SetAspect(one.aspect);
        fixer->adjustMode = one.mode;
        Engine::Game::Frames(2);
        EXPECT_NEAR(camera->FieldOfView(), one.fov, 0.01f);
        // The orthographic size grows with the tangent of the half angle, from 9.6 at 60° to about
        // 10.24 at 63.25°.
        EXPECT_NEAR(camera->OrthographicSize(),
                    9.6f * std::tan(glm::radians(one.fov / 2)) / std::tan(glm::radians(30.0f)), 0.01f);
    }
    // The listener was there before the first of ten frames, so four calls mean that it hears
    // changes, not frames.
    EXPECT_EQ(changes, 4);
}

TEST_F(WidgetsTest, TextsFollowTheLanguageAndTheClock) {
    LoadScene(R"({"name": "Loading", "components": {"Rect": {}, "Text": {}, "TextStyle": {"styleName": "Header"},
                    "LocalizedText": {"key": " LOADING ", "uppercase": true}}},
                 {"name": "Countdown", "components": {"Rect": {}, "Text": {}, "UICountdownText": {}}})");
    EXPECT_EQ(TextOf("Interface/Loading"), "LOADING");
    LocalizationManager::Instance()->LoadLanguage(SystemLanguage::Test);
    EXPECT_EQ(TextOf("Interface/Loading"), "LOADING OH");
    EXPECT_GT(Engine::Find("Interface/Loading")->Get<Engine::Text>()->ShadowColour().a, 0);

    auto* countdown = Engine::Find("Interface/Countdown")->Get<UICountdownText>();
    // 65 seconds read as 01:05. The extra ticks are a margin, without which the first moment to
    // pass could tip the text to 01:04.
    countdown->Init(PellwynBlackboard::NowLocal() + 65 * Engine::Clock::TicksPerSecond + 1000000);
    EXPECT_EQ(TextOf("Interface/Countdown"), "01:05");
    Engine::Game::RunFor(1);
    EXPECT_EQ(TextOf("Interface/Countdown"), "01:04");
    // The remaining time is taken from the end time, not counted down: 65 seconds less 1 and less
    // the 5 spent disabled leave 59.
    countdown->SetEnabled(false);
    Engine::Game::RunFor(5);
    countdown->SetEnabled(true);
    Engine::Game::Frames(1);
    EXPECT_EQ(TextOf("Interface/Countdown"), "00:59") << "the player's clock went on";
}

TEST_F(WidgetsTest, PanelsAndBarsTellWhenTheyAreDone) {
    LoadScene(
        R"({"name": "Panel", "components": {"Rect": {}, "CanvasGroup": {}, "StateMachine": {"graph": "UI/Animations/ShowHide"},
                    "UIAnimations": {}}}, {"name": "Bar", "extends": "UI/ProgressBar"})");
    std::string told;
    auto* panel = Engine::Find("Interface/Panel")->Get<UIAnimations>();
    panel->PlayShowAnimation([&] { told += "shown "; });
    Engine::Game::RunFor(0.1f);
    // The hide cuts in while the panel is still being shown, and the replaced show gives up its
    // callback.
    panel->PlayHideAnimation([&] { told += "hidden "; });
    Engine::Game::RunFor(0.5f);
    EXPECT_EQ(told, "hidden ");

    auto* bar = Engine::Find("Interface/Bar")->Get<UIProgressBar>();
    // Nothing out of nothing must read as 0% and not end in a division by zero.
    bar->SetProgress(false, 0, 0);
    EXPECT_EQ(TextOf("Interface/Bar"), "0%");
    // With true the bar moves to its value over time: 3 of 4 is 75%, at 0.6 seconds it is still on
    // its way, and the callback has run by 1.3 seconds.
    bar->SetProgress(true, 3, 4, [&] { told += "full "; });
    Engine::Game::RunFor(0.6f);
    EXPECT_EQ(TextOf("Interface/Bar"), "62%");
    Engine::Game::RunFor(0.7f);
    EXPECT_EQ(TextOf("Interface/Bar"), "75%");
    EXPECT_EQ(told, "hidden full ");
}

TEST_F(WidgetsTest, TheHelpButtonCountsUnreadAnswers) {
    Savegame::Current().currentChapter = 3;
    Savegame::Current().Save();
    LoadScene(
        R"({"name": "Help", "components": {"UIHelpShiftButton": {"goAlert": "@Interface/Help/Badge"}}, "children": [
                    {"name": "Badge", "components": {"Rect": {}, "Text": {}}}]},
                 {"name": "Desk", "components": {"PellwynHelpShiftManager": {}}})");
    auto* desk = HelpShiftManager::Instance();
    const auto* badge = Engine::Find("Interface/Help")->Find("Badge");
    EXPECT_FALSE(badge->ActiveSelf());
    desk->didReceiveUnreadMessagesCount("3");
    EXPECT_TRUE(badge->ActiveSelf());
    EXPECT_EQ(TextOf("Interface/Help"), "3");
    // A count that is no number leaves the last good one standing.
    desk->didReceiveUnreadMessagesCount("many");
    EXPECT_EQ(desk->CurrentUnreadMesssages(), 3);
    // Opening the conversation counts as reading: the badge goes, and the manager asks to be
    // initialized on the next awake.
    EXPECT_FALSE(HelpShiftManager::NeedInitializeOnAwake());
    desk->ShowConversation();
    EXPECT_FALSE(badge->ActiveSelf());
    EXPECT_TRUE(HelpShiftManager::NeedInitializeOnAwake());
}

TEST_F(WidgetsTest, PanelsAndCamerasKeepClearOfANotch) {
    struct Notched : Engine::Device {
        std::array<int, 4> HiddenEdges() const override { return {72, 0, 0, 0}; }  // a tenth of the width
    };
    // The device must be swapped before the scene loads, so that the adjusters meet the notch when
    // they start.
    Engine::Device::Use(std::make_unique<Notched>());
    LoadScene(R"({"name": "Panel", "components": {
                      "Rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]}, "NotchAdjuster": {}}},
                 {"name": "Lens", "components": {"Camera": {}, "FovFixer": {}, "NotchFovAdjuster": {}}})");
    const auto width = [](const char* path) { return Engine::Find(path)->Get<Engine::Rect>()->LocalArea().size.x; };
    // Just the left edge is hidden, yet the panel gives up a tenth on both sides and stays
    // centred, which leaves 0.8.
    EXPECT_NEAR(width("Interface/Panel") / width("Interface"), 0.8f, 0.01f);
    EXPECT_NEAR(Engine::FindFirst<FovFixer>()->originalAspectRatio, 4.0f / 3 / 0.8f, 0.01f);
    // The device is shared beyond this test, so the plain one is put back; EXPECT lets a failed
    // test get this far.
    Engine::Device::Use(std::make_unique<Engine::Device>());
}

TEST_F(WidgetsTest, TheVersionIsShown) {
    LoadScene(R"({"name": "Version", "components": {"Rect": {}, "Text": {}, "BuildVersionLabel": {}}})");
    EXPECT_EQ(TextOf("Interface/Version"), "v1.0(1)");
}

TEST_F(WidgetsTest, APictureFollowsTheFingerAndAHeldOneShrinks) {
    LoadScene(R"({"name": "Picture", "components": {"Rect": {"size": [300, 300]}, "Image": {},
        "UIDraggableImage": {"uiCamera": "@Camera", "alphaHitTestMinimumThreshold": 0}}},
        {"name": "Held", "components": {"Rect": {"size": [300, 300], "offset": [0, -600]}, "Image": {},
        "UILongPress": {}, "UILongPressScale": {}}})");
    const Engine::SceneObject* picture = Engine::Find("Interface/Picture");
    const Engine::Vector2 start = PlaceOf(picture);
    Engine::Input::SimulatePress(start);
    // A frame between the moves lets the picture see them as separate steps of one drag.
    for (const float way : {50.f, 100.f, 150.f}) {
        Engine::Game::Frames(1);
        Engine::Input::SimulateMove(start + Engine::Vector2(way, 0));
    }
    Engine::Game::Frames(1);
    Engine::Input::SimulateRelease(start + Engine::Vector2(150, 0));
    Engine::Game::Frames(2);
    // At least 99 of the 150 units are asked for, which leaves room for a first step of 50 spent
    // on starting the drag.
    EXPECT_GE(PlaceOf(picture).x - start.x, 99);

    const Engine::SceneObject* held = Engine::Find("Interface/Held");
    Engine::Input::SimulatePress(PlaceOf(held));
    // The smallest scale is kept over the whole press, so the moment at which it is reached
    // doesn't matter.
    float smallest = 1;
    for (int frame = 0; frame < 180; frame++) {
        Engine::Game::Frames(1);
        smallest = std::min(smallest, held->LocalScale().x);
    }
    Engine::Input::SimulateRelease(PlaceOf(held));
    Engine::Game::Frames(2);
    EXPECT_FLOAT_EQ(smallest, 0.95f);
    EXPECT_FLOAT_EQ(held->LocalScale().x, 1);
}

TEST_F(WidgetsTest, TheDownloadPopupSaysWhetherAllIsThere) {
    LoadScene();
    for (const bool cancels : {true, false}) {
        std::vector<bool> answers;
        IngameDownloadPopup::Show([&](bool success) { answers.push_back(success); });
        if (cancels) PopupManager::Instance()->FrontPopup()->OnPopupPanelButtonClick("close");
        Engine::Game::RunFor(3);
        // Comparing the whole list also proves that the callback came exactly once, with false
        // after a close and true otherwise.
        EXPECT_EQ(answers, std::vector{!cancels});
    }
}

}  // namespace

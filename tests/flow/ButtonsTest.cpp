#include <nlohmann/json.hpp>
#include <sstream>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "flow/FlowTest.h"
#include "flow/popups/ExitGamePopup.h"
#include "flow/popups/PopupButton.h"
#include "flow/popups/PopupManager.h"
#include "flow/uikit/buttons/AnalyticsUIEventsListener.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "flow/uikit/buttons/UILongPress.h"
#include "services/outside/Analytics.h"

namespace {

class ButtonsTest : public FlowTest {
protected:
    void Load(const std::string& more = "") {
        LoadScene(
            R"({"name": "BtnPlay", "extends": "UI/ButtonGreen", "components": {"UIButtonClick": {})" + more +
            R"(}}, {"name": "Ring", "extends": "UI/LongPressRing", "components": {"Rect": {"offset": [300, 0]}}})");
        button = Engine::Find("Interface/BtnPlay");
        UIButtonClick::onAnyButtonClick.Add(button,
                                            [this](const std::string& id, UIButtonClick*) { heard += id + " "; });
        button->Get<UIButtonClick>()->onClick.Add(button,
                                                  [this](const std::string&, UIButtonClick*) { heard += "own "; });
    }
    void Drag(Engine::Vector2 way) {
        const Engine::Vector2 start = PlaceOf(button);
        Engine::Input::SimulatePress(start);
        Engine::Game::Frames(2);
        Engine::Input::SimulateMove(start + way);
        Engine::Game::Frames(2);
        Engine::Input::SimulateRelease(start + way);
        Engine::Game::RunFor(0.5f);
    }

    Engine::SceneObject* button = nullptr;
    std::string heard;
};

TEST_F(ButtonsTest, AClickShrinksTheButtonAndIsToldOnce) {
    Load();
    const Engine::Vector2 place = PlaceOf(button);
    Engine::Input::SimulatePress(place);
    Engine::Game::RunFor(0.3f);
    EXPECT_NEAR(button->LocalScale().x, 0.85f, 1e-4);
    Engine::Input::SimulateRelease(place);
    Engine::Game::Frames(3);
    Tap(button);  // while the first click waits for the button to come back
    Engine::Game::RunFor(0.5f);
    EXPECT_EQ(std::exchange(heard, ""), "BtnPlay own ");
    EXPECT_EQ(button->LocalScale().x, 1);

    Drag({60, 0});
    EXPECT_EQ(heard, "");
    EXPECT_EQ(button->LocalScale().x, 1);

    button->Get<Engine::Button>()->SetInteractable(false);
    Tap(button);
    Engine::Game::RunFor(0.5f);
    EXPECT_EQ(heard, "");

    // Hidden in the middle of a click, it loses that one and works again.
    button->Get<Engine::Button>()->SetInteractable(true);
    Tap(button);
    button->SetActive(false);
    Engine::Game::RunFor(0.5f);
    button->SetActive(true);
    EXPECT_EQ(button->LocalScale().x, 1);
    Tap(button);
    Engine::Game::RunFor(0.5f);
    EXPECT_EQ(heard, "BtnPlay own ");

    // Switched off under the finger, it still comes back.
    Engine::Input::SimulatePress(place);
    Engine::Game::RunFor(0.3f);
    button->Get<UIButtonClick>()->SetEnabled(false);
    Engine::Input::SimulateRelease(place);
    Engine::Game::RunFor(0.5f);
    EXPECT_EQ(button->LocalScale().x, 1);
}

TEST_F(ButtonsTest, WhoStaysSubscribedIsNamed) {
    LoadScene();
    Engine::NewObject("Analytics")->AddComponent<AnalyticsUIEventsListener>();
    EXPECT_TRUE(UIButtonClick::HasZeroSubscribers());
    auto* press = Engine::NewObject("Other")->AddComponent<UILongPress>();
    UIButtonClick::onAnyButtonClick.Add(press, [](const std::string&, UIButtonClick*) {});
    EXPECT_FALSE(UIButtonClick::HasZeroSubscribers());
    EXPECT_TRUE(log.Contains("UILongPress has static button subscriptions"));
    Engine::DestroyNow(press);
    EXPECT_TRUE(UIButtonClick::HasZeroSubscribers());
}

TEST_F(ButtonsTest, TheAnalyticsHearOfClicksAndLongPresses) {
    Load(R"(, "UILongPress": {})");
    DeltaDNAAnalytics::Load(Engine::NewObject("Analytics"), false)->AddComponent<AnalyticsUIEventsListener>();
    for (const float seconds : {0.1f, 1.f}) {
        Engine::Input::SimulatePress(PlaceOf(button));
        Engine::Game::RunFor(seconds);
        Engine::Input::SimulateRelease(PlaceOf(button));
        Engine::Game::RunFor(0.6f);
    }
    ExitGamePopup::Show();
    Engine::Game::RunFor(1);
    const auto answers = PopupManager::Instance()->FrontPopup()->GetAllInChildren<PopupButton>();
    Tap((*std::ranges::find(answers, "close", &PopupButton::id))->Host());
    Engine::Game::RunFor(1);

    std::string told;
    std::istringstream lines(Engine::Files::ReadText(folder / "analytics.log").value_or(""));
    for (std::string line; std::getline(lines, line);) {
        if (line.find("uiInteraction") == std::string::npos) continue;
        const Engine::Json event = Engine::Json::parse(line)["parameters"];
        for (const char* key : {"UIAction", "UIName", "UILocation"}) told += event[key].get<std::string>() + " ";
    }
    EXPECT_EQ(told, "click BtnPlay Test longPress BtnPlay Test click close ExitGamePopup ");
}

TEST_F(ButtonsTest, HoldingFillsTheRingAndATapIsAClick) {
    Load(R"(, "UILongPress": {})");
    std::string phases;
    float progress = 0;
    auto* press = button->Get<UILongPress>();
    press->OnLongPressStarted.Add(press, [&](UILongPress*) { phases += "started "; });
    press->OnLongPressUpdated.Add(press, [&](UILongPress*, float value) {
        EXPECT_GE(value, progress);
        progress = value;
    });
    press->OnLongPressFinished.Add(press, [&](UILongPress*) { phases += "finished "; });
    press->OnLongPressCanceled.Add(press, [&](UILongPress*) { phases += "cancelled "; });
    const auto* ring = Engine::Find("Interface/Ring")->Find("Pivot");
    const auto hold = [&](float seconds) {
        Engine::Input::SimulatePress(PlaceOf(button));
        Engine::Game::RunFor(seconds);
    };
    const auto release = [&] {
        Engine::Input::SimulateRelease(PlaceOf(button));
        Engine::Game::RunFor(0.6f);
    };

    hold(0.1f);
    release();
    EXPECT_EQ(phases, "");
    EXPECT_EQ(heard, "BtnPlay own ");

    hold(0.5f);
    EXPECT_TRUE(ring->ActiveSelf());
    EXPECT_NEAR(PlaceOf(ring).x, PlaceOf(button).x, 1);
    EXPECT_NEAR(ring->Find("Fill")->Get<Engine::Image>()->FillAmount(), 0.5f, 0.05f);
    release();
    EXPECT_EQ(std::exchange(phases, ""), "started cancelled ");
    EXPECT_FALSE(ring->ActiveSelf());

    progress = 0;
    hold(0.9f);
    EXPECT_EQ(phases, "started finished ");
    release();
    EXPECT_EQ(phases, "started finished ");
    Drag({60, 0});
    EXPECT_EQ(phases, "started finished ");
    EXPECT_EQ(heard, "BtnPlay own ");
}

}  // namespace

// The debug interface and the option panel.
#include "DebugControls.h"
#include "engine/Time.h"
#include "engine/debug/OptionPanel.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Scene.h"
#include "engine/system/Log.h"

namespace Engine {

// Notes each call as a letter, "s" for the start and "d" for a draw, so one string shows both the
// number and the order of calls.
class TestDrawer : public Component, public DebugDrawer {
public:
    std::function<void()> draw;
    std::string calls;
    int presses = 0;  // that the game has seen

    void OnStart() override { calls += "s"; }
    void OnUpdate() override { presses += Input::PointerPressed(); }
    void OnDebugDraw() override {
        calls += "d";
        if (draw) draw();
    }

    BOOST_DESCRIBE_CLASS(TestDrawer, (Component), (), (), ())
};
REGISTER_CLASS(TestDrawer)

namespace {

using namespace DebugControls;
using DebugControls::Find;

// The debug build is a member, so it stands from before SetUp until after TearDown.
class DebugInterface : public testing::Test {
protected:
    void SetUp() override { Game::ResetAll(); }
    void TearDown() override { Game::ResetAll(); }

    // Runs three frames before it returns, so the controls are already shown when a test asks for
    // their place. The callbacks hold the test's locals by reference.
    static TestDrawer* Draw(std::function<void()> draw) {
        auto* drawer = NewObject("Drawer")->AddComponent<TestDrawer>();
        drawer->draw = std::move(draw);
        Game::Frames(3);
        return drawer;
    }

    DebugBuild debug{360, 640};
};

TEST_F(DebugInterface, IsDrawnOnceAFrameAfterTheStartAndOnlyInDebugBuilds) {
    TestDrawer* made = nullptr;
    // Made in the middle of the maker's first draw, and only once. It starts a frame later, so
    // three frames give the maker "sddd" and the new one "sdd".
    TestDrawer* maker = Draw([&] { made = made ? made : NewObject("Made")->AddComponent<TestDrawer>(); });
    EXPECT_EQ(maker->calls, "sddd");
    EXPECT_EQ(made->calls, "sdd");

    maker->SetEnabled(false);
    Game::Frames(1);
    // The disabled maker misses both frames. The other is drawn in the first and not in the
    // second, when the build is no debug build, which makes three draws in all.
    Device::Current().application.isDebugBuild = false;
    Game::Frames(1);
    EXPECT_EQ(maker->calls, "sddd");
    EXPECT_EQ(made->calls, "sddd");
}

TEST_F(DebugInterface, WorksWhileTimeStandsAndKeepsItsClicks) {
    Time::SetScale(0);
    int above = 0, below = 0;
    bool on = false;
    float value = 0;
    TestDrawer* drawer = Draw([&] {
        DebugUI::ScrollArea("Panel", {{0, 100}, {200, 300}}, [&] {
            above += DebugUI::Button("Above");
            DebugUI::Toggle("On", on);
            DebugUI::Slider("Value", value, 0, 10);
        });
        // Lies partly under the panel, so a click that fell through one of the panel's controls
        // would be counted here.
        below += DebugUI::Button({{0, 100}, {300, 400}}, "Below");
        DebugUI::Label({{0, 0}, {300, 90}}, "Label");
    });
    for (const char* control : {"Above", "On", "Value"}) Click(control);
    EXPECT_EQ(above, 1);
    EXPECT_EQ(below, 0);
    EXPECT_TRUE(on);
    // A click lands on the slider's centre, which is halfway from 0 to 10.
    EXPECT_NEAR(value, 5, 0.2f);

    // No frame runs between press and release, so both reach the interface in the same one.
    Input::SimulatePress(PlaceOf("Below"));
    Input::SimulateRelease(PlaceOf("Below"));
    Game::Frames(3);
    EXPECT_EQ(below, 1) << "a click may be shorter than a frame";
    EXPECT_EQ(drawer->presses, 0);
    // A label takes no clicks, so this press goes on to the game, unlike those on buttons.
    Click("Label");
    EXPECT_EQ(drawer->presses, 1);

    const Window::Picture picture = Window::Capture();
    const Vector2 button = PlaceOf("Above");
    // The second point is right of all controls, which end at 300. Equal colours mean that the
    // capture holds the scene without the interface.
    EXPECT_EQ(picture.At(int(button.x) - 60, int(button.y)), picture.At(350, 10)) << "it is in no picture";
}

TEST_F(DebugInterface, ADragScrollsWithoutAClickAndAFaultLeavesItWhole) {
    int clicks = 0;
    const Log::Capture log;
    Draw([&] {
        DebugUI::ScrollArea("List", {{0, 100}, {200, 300}}, [&] {
            for (int i = 0; i < 40; i++) clicks += DebugUI::Button("Row" + std::to_string(i));
            DebugUI::Columns({[&] {
                // Thrown inside a column inside a scroll area, so both are still open when the
                // exception leaves.
                if (DebugUI::Button("Fault")) throw std::runtime_error("on purpose");
            }});
        });
    });
    const Vector2 start = PlaceOf("Row8");
    Input::SimulatePress(start);
    // Moves ten pixels a frame, 100 in all, and the row must follow the pointer by about as much.
    for (int step = 0; step <= 10; step++) {
        Input::SimulateMove(start + Vector2(0, step * 10));
        Game::Frames(1);
    }
    Input::SimulateRelease(start + Vector2(0, 100));
    Game::Frames(3);
    EXPECT_NEAR(PlaceOf("Row8").y, start.y + 100, 15);
    EXPECT_EQ(clicks, 0);

    // A negative turn brings up what is further down; the faulty button comes after forty rows.
    Input::SimulateWheel(start, -50);
    Game::Frames(3);
    ClickAt(PlaceOf("Fault"));
    EXPECT_TRUE(log.Contains("on purpose"));
    // ClickAt runs further frames after the fault, and the button must still be shown in them.
    EXPECT_TRUE(Find("Fault"));
}

struct Counted : OptionContainer {
    int count = 1, reads = 0;

    std::vector<DebugOption> Options() override {
        // The getter counts its own calls through the comma and then returns the value, so a test
        // can tell a fresh read from a remembered one.
        return {DebugOption::Of(
                    "Test", "Count", [this] { return reads++, count; }, [this](int value) { count = value; }),
                DebugOption::Action("Test/More", "Double", [this] { count *= 2; })};
    }
};

TEST_F(DebugInterface, ThePanelEditsOptionsAndReadsOnlyWhatIsShownAndStale) {
    OptionPanel::Start();
    auto options = std::make_unique<Counted>();
    OptionPanel::Add(options.get());
    // A change while the panel is closed must cost no read.
    options->OnPropertyChanged("Count");
    Game::Frames(3);
    EXPECT_EQ(options->reads, 0);

    Input::SimulateKey(Key::F1);
    Game::Frames(5);
    // Five frames with the panel open need a single read, as the value is kept until it is
    // reported as changed.
    EXPECT_EQ(options->reads, 1);
    Type("Count", "20");
    Click("+");
    Click("Double");
    Type("Count", "no number");
    // 20 is typed, "+" makes it 21 and doubling 42; text that is no number leaves that as it is.
    EXPECT_EQ(options->count, 42);
    const int reads = options->reads;
    options->OnPropertyChanged("Count");
    Game::Frames(3);
    EXPECT_EQ(options->reads, reads + 1);

    OptionPanel::Pin("Count");
    Click("Close");
    EXPECT_TRUE(Find("Count"));
    EXPECT_FALSE(Find("Double"));
    // Destroying the container is enough to take its pinned option off the screen.
    options.reset();
    Game::Frames(1);
    EXPECT_FALSE(Find("Count"));
}

}  // namespace
}  // namespace Engine

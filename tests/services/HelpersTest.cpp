// The small helpers and components that content may use.
#include <nlohmann/json.hpp>
#include <numeric>

#include "engine/Zip.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Window.h"
#include "engine/register/JsonText.h"
#include "engine/system/Device.h"
#include "engine/ui/Rect.h"
#include "services/GameObjectExtensions2.h"
#include "services/PellwynTools.h"
#include "services/PoolManager.h"
#include "services/ServicesTest.h"
#include "services/TimeSpanExtensions.h"
#include "services/Utils.h"
#include "services/device/AndroidBenchmark.h"
#include "services/device/DeviceInfoUtilities.h"
#include "services/device/OrientationListener.h"
#include "services/device/ScreenCapture.h"
#include "services/device/UnzipUtility.h"
#include "services/outside/Analytics.h"
#include "services/outside/AttributionClient.h"
#include "services/outside/LocalLog.h"
#include "services/state/LocalizationManager.h"
#include "services/state/PellwynBlackboard.h"
#include "services/state/TweaksSystem.h"

namespace {

// Gives the tests a way to build objects from JSON as the game's content would, and puts back the
// device flag that some of them change.
class HelpersTest : public ServicesTest {
protected:
    void TearDown() override {
        // The device is shared by the tests, and two of them switch it to a debug build. Without
        // this reset, a later test would run as a debug build too.
        Engine::Device::Current().application.isDebugBuild = false;
        ServicesTest::TearDown();
    }
    Engine::SceneObject* Make(const std::string& json) {
        // Each call uses the same file name, so a second call in one test replaces the content of
        // the first.
        WriteContent("Thing.json", json);
        return Engine::Instantiate(Engine::LoadTemplate("Thing"));
    }
};

TEST_F(HelpersTest, DrawnNumbersDifferAndAShuffleMovesEveryone) {
    std::vector<int> all(10);
    // The numbers 5 to 14, which is what a draw from 5 up to but not including 15 can give.
    std::iota(all.begin(), all.end(), 5);
    // Ten draws from ten possible numbers must give each of them exactly once, so any repetition
    // shows up here. An eleventh different number doesn't exist, so asking for eleven has to throw
    // instead of searching forever.
    EXPECT_TRUE(std::ranges::is_permutation(Utils::GenerateRandom(10, 5, 15), all));
    EXPECT_THROW(Utils::GenerateRandom(11, 5, 15), std::out_of_range);

    std::vector<int> shuffled = all;
    ListExtensions::Shuffle(shuffled);
    EXPECT_TRUE(std::ranges::is_permutation(shuffled, all));
    // A place-by-place comparison: no number may stay where it was. An ordinary shuffle may leave
    // some in place and would fail here now and then. The check works because the ten numbers all
    // differ.
    EXPECT_TRUE(std::ranges::equal(shuffled, all, std::not_equal_to()));
}

TEST_F(HelpersTest, AParabolaPassesThroughItsPoints) {
    // The three given points lie on y = x * x + 1. The last pair, 3 and 10, isn't among them and
    // shows that the curve is also right between the points.
    for (const auto& [x, y] : {std::pair{1.f, 2.f}, {2.f, 5.f}, {4.f, 17.f}, {3.f, 10.f}}) {
        EXPECT_NEAR(PellwynTools::Parabola({1, 2}, {2, 5}, {4, 17}, x), y, 0.001f);
    }
}

TEST_F(HelpersTest, APanelIsMeasuredAndBroughtIntoView) {
    Engine::SceneObject* root = Make(R"({"children": [
        {"name": "Camera", "position": [0, 0, -20], "components": {"Camera": {"orthographicSize": 10}}},
        {"name": "Panel", "scale": [2, 2, 2], "components": {"Rect": {"size": [2, 1]}}}]})");
    auto* camera = root->GetInChildren<Engine::Camera>();
    Engine::SceneObject* panel = root->Find("Panel");
    panel->SetPosition({0, 30, 0});
    // The local bounds leave the panel's scale out and give the 2 of its Rect; the others include
    // it, 2 * 2 = 4.
    EXPECT_NEAR(GameObjectExtensions2::GetLocalBounds(panel).size.x, 2, 0.001f);
    EXPECT_NEAR(GameObjectExtensions2::GetBounds(panel).size.x, 4, 0.001f);
    // The panel starts at height 30, far above the view, which reaches from -10 to 10. Its upper
    // edge has to come down to 0.9 of the view, which is height 8.
    GameObjectExtensions2::ClampInsideViewport(panel, camera, 0, 1, 0, 0.9f);
    const Engine::Area seen = Utils::GetRectFromTransform(panel, camera).value();
    EXPECT_NEAR(seen.Max().y, 0.9f, 0.001f);
    // The panel is 1 * 2 = 2 units high and the view 20, so it takes up 0.1 of it. Clamping moves
    // the panel but doesn't shrink it.
    EXPECT_NEAR(seen.size.y, 0.1f, 0.001f);
}

TEST_F(HelpersTest, SmallQuestionsGetTheirAnswers) {
    Engine::SceneObject* root = Make(R"({"children": [{"name": "Taken", "children": [{"name": "Guest"}]},
        {"name": "Free", "position": [0, 0, -20], "components": {"Camera": {"orthographicSize": 10}}}]})");
    // Taken already has a child of its own, so the search goes past it to Free.
    EXPECT_EQ(Utils::GetFirstNonPopulatedChild(root), root->Find("Free"));
    auto* camera = root->GetInChildren<Engine::Camera>();
    const Engine::Area seen = Utils::GetRectInViewportFromBounds({{0, 5, 0}, {2, 2, 2}}, camera);
    // The second vector is the full size, not half of it: the box reaches from 5 - 1 = 4 to 6, and
    // 4 lies at (4 + 10) / 20 = 0.7 of the view.
    EXPECT_TRUE(Utils::IsApproximately(seen.min.y, 0.7f, 0.001f));
    // Each axis is clamped by itself: 0.5 is inside and stays, 9 comes down to the upper edge.
    EXPECT_EQ(Utils::ClampInsideRect({0.5f, 9}, seen), Engine::Vector2(0.5f, seen.Max().y));
    EXPECT_EQ(Utils::ToDebugString(std::map<std::string, int>{{"a", 1}, {"b", 2}}), "{a=1,b=2}");

    Engine::Event<> event;
    auto* capture = root->AddComponent<ScreenCapture>();
    EXPECT_FALSE(Utils::EventContainsMethod(event, &ScreenCapture::TakeScreenshot, capture));
    event.Add(capture, &ScreenCapture::TakeScreenshot);
    EXPECT_TRUE(Utils::EventContainsMethod(event, &ScreenCapture::TakeScreenshot, capture));
    // The component that is there already has to come back, not a second one.
    EXPECT_EQ(GameObjectExtensions2::GetOrAddComponent(root, capture->Class()), capture);
    EXPECT_TRUE(SystemObjectExtensions::IsKindOfType(capture, Engine::ClassOf<Engine::Component>()));
    // With false as the last argument the class itself must match; being derived from Component is
    // no longer enough.
    EXPECT_FALSE(SystemObjectExtensions::IsKindOfType(capture, Engine::ClassOf<Engine::Component>(), false));
    // Taken before the object is destroyed. Afterwards the plain pointer can't tell that its
    // component is gone, but the reference can.
    const Engine::Ref<Engine::Object> reference = capture;
    Engine::DestroyNow(root);
    EXPECT_TRUE(Utils::IsNull(reference));

    UDateTime date;
    Engine::Populate(date, Engine::ParseJson(R"({"dateTime": 638500000000000001})"));
    // At this size doubles lie 128 apart, so a detour through one would lose the final 1.
    EXPECT_EQ(std::int64_t(date), 638'500'000'000'000'001) << "more digits than a double holds";
}

TEST_F(HelpersTest, AnArchiveWaitsForTheOneBeforeIt) {
    Zip(folder / "a.zip", {{"note.txt", "hello"}});
    UnzipUtility::UnzipFile(folder / "a.zip", folder / "first");
    // Asked for while the first archive isn't yet reported as completed, so it is turned down. It
    // isn't kept for later either: the folder is still missing after both completions.
    UnzipUtility::UnzipFile(folder / "a.zip", folder / "early");
    UnzipUtility::UnzipCompleted();
    UnzipUtility::UnzipFile(folder / "a.zip", folder / "second");
    UnzipUtility::UnzipCompleted();
    EXPECT_EQ(Engine::Files::ReadText(folder / "first/note.txt"), "hello");
    EXPECT_FALSE(Engine::Files::FolderExists(folder / "early"));
    EXPECT_EQ(Engine::Files::ReadText(folder / "second/note.txt"), "hello");
}

TEST_F(HelpersTest, APictureIsNamedAfterSceneAndLevel) {
    WriteContent("Scenes/Attic.json",
                 R"({"objects": [{"components": {"Camera": {}, "ScreenCapture": {"includeLevel": true}}}]})");
    Savegame::Current().SetNextLevel(7);
    Engine::LoadScene("Attic");
    Engine::Game::Frames(2);
    Engine::FindFirst<ScreenCapture>()->TakeScreenshot();
    Engine::Game::Frames(2);
    // The name is the scene, a dash and the next level filled up to four digits, so 7 becomes
    // 0007.
    EXPECT_TRUE(Engine::Files::Exists(folder / "Attic-0007.png"));
}

TEST_F(HelpersTest, TheDeviceTellsOfItselfInWords) {
    using namespace DeviceInfoUtilities;
    EXPECT_EQ(FormatNumber(1234567.4), "1,234,567");
    EXPECT_EQ(FormatCurrencyForLocale(1234.5), "1,234.50");
    // stod reads the number at the start and ignores what follows, so a unit may come after it.
    // Text without a number makes it throw, which fails the test too.
    EXPECT_GT(std::stod(GetMemoryAvailable()), 0);
    EXPECT_GE(std::stod(GetRealTimeSinceStartup()), 0);
    EXPECT_EQ(GetBundleId(), Engine::Device::Current().application.packageId);
    EXPECT_NE(LocalizationManager::NormalizeLanguage(GetCultureCode()), "");
}

TEST_F(HelpersTest, OnlyAWeakDeviceGoesWithout) {
    for (const int segment : {1, 2}) {
        Engine::Settings::SetInt(AndroidBenchmark::DEVICE_SEGMENT, segment);
        // The object is asked right after it is made, so the component has to switch it off while
        // it is being created. The level counts as too weak itself: segment 1 goes without,
        // segment 2 keeps the object.
        EXPECT_EQ(Make(R"({"components": {"DisableOnDevices": {"qualityLevel": 1}}})")->ActiveSelf(), segment > 1);
    }
}

TEST_F(HelpersTest, AWeakDeviceDrawsFewerPixelsThanItsWindowHas) {
    const struct {
        // In segment 1 a window of 481 is drawn 385 wide, about four fifths, while 480 is still
        // drawn in full. Segment 2 keeps its 481, so both the segment and the width decide.
        int segment, width, drawn;
    } cases[] = {{1, 481, 385}, {1, 480, 480}, {2, 481, 481}};
    for (const auto& [segment, width, drawn] : cases) {
        Engine::Settings::SetInt(AndroidBenchmark::DEVICE_SEGMENT, segment);
        Engine::Window::Open({.headless = false, .width = width, .height = 600});
        AndroidBenchmark::RunBenchmark(true);
        EXPECT_EQ(Engine::Screen::Width(), drawn);
        // Mouse positions come in window pixels counted from the top, and the screen counts from
        // the bottom. The window's upper right corner must therefore become the full drawn width
        // and height, even when fewer pixels are drawn.
        EXPECT_EQ(Engine::Window::ToScreen(float(width), 0), Engine::Screen::Size()) << "where the mouse is";
        Engine::Window::Close();
    }
    // The size is shared with the tests that follow, so the screen is made upright again.
    Engine::Screen::SetSize(720, 1280);
}

TEST_F(HelpersTest, AnObjectBringsItsTemplateAlong) {
    WriteContent("Part.json", "{}");
    EXPECT_EQ(Make(R"({"components": {"InstantianteOnParent": {"prefab": "Part"}}})")->ChildCount(), 1);
}

TEST_F(HelpersTest, TheOrientationIsToldAtFirstAndWhenItChanges) {
    OrientationListener* listener = OrientationListener::Instance();
    int told = 0;
    listener->OnOrientationChanged.Add(listener, [&](ScreenOrientation) { told++; });
    Engine::Game::Frames(3);
    // Three frames pass but the listener is told once, for the orientation found at first.
    EXPECT_EQ(told, 1);

    const Engine::Vector2 before = Engine::Screen::Size();
    // One pixel wider than high is already landscape. Again three frames bring a single call.
    Engine::Screen::SetSize(1001, 1000);
    Engine::Game::Frames(3);
    EXPECT_EQ(std::pair(told, listener->GetCurrentOrientation()), std::pair(2, ScreenOrientation::LandscapeLeft));
    Engine::Screen::SetSize(int(before.x), int(before.y));
}

TEST_F(HelpersTest, TheAnalyticsHearWhereThePlayerCameFrom) {
    DeltaDNAAnalytics::Load(Engine::NewObject("Services"), false);
    Engine::Game::Frames(2);
    // The status is written in capitals, the source as it came.
    AttributionClient::OnConversionData({{"status", "Non-organic"}, {"media_source", "poster"}});
    const std::string events = Engine::Files::ReadText(folder / "analytics.log").value_or("");
    EXPECT_NE(events.find(R"("attributionStatus":"NON-ORGANIC")"), std::string::npos);
    EXPECT_NE(events.find(R"("acquisitionChannel":"poster")"), std::string::npos);
}

TEST_F(HelpersTest, OnlyADebugBuildTellsWhatTheAnalyticsHear) {
    // The release build goes first, so a line found in the log can't be left over from the debug
    // round.
    for (const bool isDebugBuild : {false, true}) {
        Restart();
        Engine::Device::Current().application.isDebugBuild = isDebugBuild;
        DeltaDNAAnalytics::Load(Engine::NewObject("Services"), false);
        Engine::Game::Frames(2);
        Analytics::Instance()->LogFtueInteraction("First");
        EXPECT_EQ(log.Contains("[Analytics] Logging event: ftueInteraction"), isDebugBuild);
    }
}

TEST_F(HelpersTest, AFullLogIsBegunAnew) {
    // One entry of 1,048,576 characters fills the log. The next one replaces it instead of being
    // added, and gets its line end from the function.
    AppendToLocalLog("some.log", std::string(1 << 20, 'x'));
    AppendToLocalLog("some.log", "more");
    EXPECT_EQ(Engine::Files::ReadText(folder / "some.log"), "more\n");
}

TEST_F(HelpersTest, ValuesForTryingOutGetTheirKinds) {
    Make(R"({"components": {"TweaksOverride": {"tweaks": {"A": "3", "B": "0.5", "C": "word"}}}})")
        ->Get<TweaksOverride>()
        ->OverrideTweaks();
    // The defaults given below differ from the expected values, so a tweak that wasn't taken over
    // can't pass unnoticed.
    const TweaksSystem* tweaks = TweaksSystem::Instance();
    EXPECT_EQ(tweaks->TryGetIntValue("A", 0), 3);
    EXPECT_EQ(tweaks->TryGetFloatValue("B", 0), 0.5f);
    EXPECT_EQ(tweaks->TryGetStringValue("C", ""), "word");
}

TEST_F(HelpersTest, OnlyADebugBuildFakesProgressAndSkipsTutorials) {
    // The function is static and outlives the test, so the old one is kept and put back at the
    // end. The checks in between are EXPECTs, which go on after a failure, so that the end is
    // reached.
    const auto before = std::exchange(PellwynBlackboard::dayGraphNodes, [](int, int) {
        return std::vector<std::string>{"a", "b", "c"};
    });
    WriteContent("Blackboard.json", R"({"components": {"PellwynBlackboard": {"enablePlaygroundCheats": true}}})");
    PellwynBlackboard* blackboard = PellwynBlackboard::Instance();
    blackboard->SetDisableTutorials(true);
    blackboard->FakeChapterProgress(1, 0, "2,7,0");
    // Both switches were turned on, one by the content and one by the call, and still answer false
    // in a release build.
    EXPECT_FALSE(blackboard->DisableTutorials() || blackboard->EnablePlaygroundCheats());
    EXPECT_FALSE(blackboard->savegame.OpenNodesIDs());

    Engine::Device::Current().application.isDebugBuild = true;
    EXPECT_TRUE(blackboard->DisableTutorials() && blackboard->EnablePlaygroundCheats());
    // The numbers in the text are places in the graph's list of a, b and c: 2 is c, 7 has no node
    // and is merely logged, 0 is a. The order of the text is kept.
    EXPECT_EQ(blackboard->savegame.OpenNodesIDs(), (std::vector<std::string>{"c", "a"}));
    EXPECT_TRUE(log.Contains("Node 7 not found in graph!"));
    PellwynBlackboard::dayGraphNodes = before;
}

}  // namespace

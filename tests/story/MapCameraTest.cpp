#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "services/ServicesTest.h"
#include "services/state/Savegame.h"
#include "story/camera/CameraLimits.h"
#include "story/camera/CameraUtils.h"
#include "story/camera/GyroCam.h"
#include "story/camera/MapCamera.h"

using Engine::Vector2, Engine::Vector3, Engine::Game::Frames;
namespace Input = Engine::Input;

// The map's own camera over empty ground.
class MapCameraTest : public ServicesTest {
protected:
    static constexpr Vector2 Phone{1080, 1920};
    static constexpr Vector2 Windows[] = {Phone, {1080, 2400}, {1200, 1600}, {1600, 1200}, {1920, 1080}, {2400, 1080}};
    static constexpr Engine::Ease Linear = Engine::Ease::Linear;

    void Open(Vector2 window = Phone, int chapter = 3) {
        WriteContent("Scenes/Test.json", R"({"objects": [
            {"name": "Events", "components": {"EventSystem": {}}}, {"name": "Camera", "extends": "Map/Camera"}]})");
        Engine::Screen::SetSize(int(window.x), int(window.y));
        Savegame::Current().currentChapter = chapter;
        Engine::LoadScene("Test");
        Frames(3);
        Input::SetMultiTouch(true);
        limits = Engine::FindFirst<CameraLimits>();
        LookAt(Engine::Zero, 60);
    }
    static void LookAt(Vector3 place, float distance) { MapCamera::Main()->MoveToTarget(place, 0, distance, Linear); }
    static Vector3 Eye() { return Engine::MainCamera()->Host()->Position(); }
    static Vector2 OnScreen(Vector2 viewport) { return viewport * Engine::Screen::Size(); }
    static Vector3 GroundAt(Vector2 viewport) {
        const Engine::Ray ray = Engine::MainCamera()->ViewportRay(viewport);
        return ray.At(-ray.origin.y / ray.direction.y);
    }
    // Presses, and moves just far enough to begin a drag there.
    static void Grab(Vector2 viewport, int finger = 0) {
        Input::SimulatePress(OnScreen(viewport) + Vector2(0, 40), finger);
        Input::SimulateMove(OnScreen(viewport), finger);
        Frames(1);
    }
    static void Pull(Vector2 from, Vector2 to, int frames, int finger = 0) {
        for (int frame = 1; frame <= frames; frame++) {
            Input::SimulateMove(OnScreen(Engine::Lerp(from, to, float(frame) / float(frames))), finger);
            Frames(1);
        }
    }
    static void LetGo(Vector2 viewport, int finger = 0) {
        Input::SimulateRelease(OnScreen(viewport), finger);
        Frames(1);
    }
    // Flings the map as far as it goes, and expects that the view never leaves this part of the ground.
    static void FlingAllRound(const CameraLimits::Limits& ground) {
        const Vector2 middle{0.5f, 0.5f};
        for (const Vector2 corner : {Vector2{0, 0}, {1, 1}, {0, 1}, {1, 0}}) {
            for (int fling = 0; fling < 3; fling++) {
                Grab(middle);
                Pull(middle, corner, 3);
                LetGo(corner);
                for (int frame = 0; frame < 30; frame++, Frames(1)) {
                    ASSERT_GE(GroundAt({0, 1}).x, ground.left - 0.01f);
                    ASSERT_LE(GroundAt({1, 1}).x, ground.right + 0.01f);
                    ASSERT_GE(GroundAt({0, 0}).z, ground.bottom - 0.01f);
                    ASSERT_LE(GroundAt({0, 1}).z, ground.top + 0.01f);
                }
            }
        }
    }

    CameraLimits* limits = nullptr;
};

TEST_F(MapCameraTest, TheGroundStaysUnderTheFingerAndGlidesOn) {
    Open();
    const Vector2 from{0.3f, 0.4f}, to{0.6f, 0.55f};
    const Vector3 held = GroundAt(from);
    Grab(from);
    Pull(from, to, 20);
    EXPECT_LT(Engine::Distance(GroundAt(to), held), 0.01f);

    const auto step = [] {
        const Vector3 before = Eye();
        Frames(1);
        return Engine::Distance(before, Eye());
    };
    LetGo(to);
    const float first = step();
    EXPECT_GT(first, 0.1f);
    Frames(19);
    EXPECT_NEAR(step() / first, 0.36f, 0.01f);
    Grab(from);
    EXPECT_EQ(step(), 0) << "a finger stops it";
}

TEST_F(MapCameraTest, APinchZoomsWithinTheHeights) {
    Open();
    const Vector2 first{0.1f, 0.5f}, near{0.2f, 0.5f}, far{0.95f, 0.5f};
    Grab(first);
    Grab(near, 1);
    Pull(near, far, 30, 1);
    EXPECT_NEAR(Eye().y, limits->limits.minH, 0.01f);
    Pull(far, first, 30, 1);
    EXPECT_NEAR(Eye().y, limits->limits.maxH, 0.01f) << "also when the fingers meet";
    Pull(first, far, 30, 1);
    EXPECT_NEAR(Eye().y, limits->limits.minH, 0.01f);
    EXPECT_NEAR(Engine::MainCamera()->Host()->Forward().x, 0, 1e-5f) << "it never turns";
}

TEST_F(MapCameraTest, TheWheelZoomsAroundTheMouse) {
    Open();
    const Vector2 mouse{0.8f, 0.3f};
    const Vector3 below = GroundAt(mouse);
    const float height = Eye().y;
    Input::SimulateWheel(OnScreen(mouse), 1);
    Frames(60);
    EXPECT_LT(Eye().y, height * 0.95f);
    EXPECT_LT(Engine::Distance(GroundAt(mouse), below), 0.2f);
    Input::SimulateWheel(OnScreen(mouse), -30);
    Frames(60);
    EXPECT_NEAR(Eye().y, limits->limits.maxH, 0.01f);
}

TEST_F(MapCameraTest, NothingBeyondTheEdgeShowsInAnyWindow) {
    const CameraLimits::Limits country{.top = 60, .bottom = -40, .left = -70, .right = 70};
    for (const Vector2 window : Windows) {
        SCOPED_TRACE(window.x / window.y);
        Open(window);
        LookAt(Engine::Zero, 200);
        FlingAllRound(country);
        limits->innerLimmit = false;
        Frames(1);
        FlingAllRound(limits->limits);
    }
}

TEST_F(MapCameraTest, EachChapterLetsTheCameraLookAtItsPlaces) {
    const std::vector<Vector3> cornersByChapter[] = {
        {{-10, 0, -20}, {10, 0, 14}}, {{-24.5f, 0, 16}}, {{-27, 0, -14}}, {{25, 0, 16}, {27, 0, -20}}};
    for (const Vector2 window : {Phone, {1080, 2400}, {1920, 1080}}) {
        for (int chapter = 0; chapter < 4; chapter++) {
            Open(window, chapter);
            for (int earlier = 0; earlier <= chapter; earlier++) {
                for (const Vector3 place : cornersByChapter[earlier]) {
                    LookAt(place, 45);
                    EXPECT_LT(Engine::Distance(GroundAt({0.5f, 0.5f}), place), 0.01f) << chapter << ", " << place.x;
                }
            }
            LookAt({25, 0, 10}, 45);
            EXPECT_EQ(GroundAt({0.5f, 0.5f}).x > 24, chapter == 3) << "the terrace";
        }
    }
}

TEST_F(MapCameraTest, ASecondMoveEndsTheFirstAndGoesOnFromWhereTheCameraIs) {
    Open();
    std::string ends;
    MapCamera::Main()->MoveToTarget({20, 0, 0}, 1, -1, Linear, [&ends] { ends += "first "; });
    Frames(30);
    const Vector3 halfway = Eye();
    EXPECT_NEAR(halfway.x, 10, 0.5f);
    MapCamera::Main()->MoveToTarget({-8, 0, 5}, 1, 45, Linear, [&ends] { ends += "second"; });
    EXPECT_EQ(ends, "first ");
    EXPECT_EQ(Eye(), halfway);
    Frames(62);
    EXPECT_EQ(ends, "first second");
    EXPECT_LT(Engine::Distance(GroundAt({0.5f, 0.5f}), {-8, 0, 5}), 0.01f);
    EXPECT_NEAR(Engine::Distance(Eye(), {-8, 0, 5}), 45, 0.01f);
}

TEST_F(MapCameraTest, OnlyThePictureIsTilted) {
    Open();
    auto* gyro = Engine::FindFirst<GyroCam>();
    gyro->rotXExtraCamLimits = 7;
    LookAt(Engine::Zero, 10);
    const Vector3 eye = Eye();
    Input::SimulateGyroscope({-5, 0, 0});
    Frames(10);
    EXPECT_EQ(Eye(), eye);

    const Vector3 lookedAt = GroundAt({0.5f, 0.5f});
    gyro->OnLateUpdate();
    EXPECT_NEAR(gyro->Host()->Euler().x, 35 - 7 - gyro->maxX, 0.01f);
    EXPECT_LT(Engine::Distance(GroundAt({0.5f, 0.5f}), lookedAt), 0.01f);
}

TEST_F(MapCameraTest, AnotherCameraShowsAPointOfTheMapAtTheSamePlace) {
    Open();
    auto* flat = Engine::NewObject("Flat")->AddComponent<Engine::Camera>();
    const Vector3 point = GroundAt({0.25f, 0.75f});
    for (const auto convert :
         {CameraUtils::ConvertPositionByScreenReference, CameraUtils::ConvertPositionByViewportReference}) {
        const Vector3 shown = flat->WorldToViewport(convert(point, Engine::MainCamera(), flat, 7));
        EXPECT_LT(Engine::Distance(shown, {0.25f, 0.75f, 7}), 0.001f);
    }
}

TEST_F(MapCameraTest, AFlatViewIsMeasuredInTheDirectionThatHasToFit) {
    using enum CameraLimits::FitType;
    Open();
    auto* flat = Engine::NewObject("Flat")->AddComponent<Engine::Camera>();
    const struct {
        CameraLimits::FitType fit;
        int width;  // of a screen that is 1000 high
        float size;
    } cases[] = {{FitWidth, 500, 8}, {FitWidth, 2000, 2}, {FitHeight, 500, 4}, {FitMin, 500, 8}, {FitMin, 2000, 4}};
    for (const auto& [fit, width, size] : cases) {
        Engine::Screen::SetSize(width, 1000);
        limits->fit = fit;
        limits->SetCameraOrthographicSizeW(flat, 4);
        EXPECT_EQ(flat->OrthographicSize(), size);
        EXPECT_EQ(limits->GetCameraOrthographicSizeW(flat), 4);
    }
}

/*
 * Renders small scenes and reads single pixels back to check drawing order, light, materials,
 * texture placement and particles. The fixture starts each test from a reset engine with one
 * tilted camera and a plain white texture. A test builds its objects, runs a frame where
 * components must react, takes a picture and looks up world points in it. The lookup uses the
 * camera as it stands at that moment, so take the picture and read it before moving the camera.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshStandIn.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/SortingGroup.h"
#include "engine/drawing/Upright.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"

using namespace Engine;

namespace {

const Colour Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1}, Black{0, 0, 0, 1}, White;

// Flat ground and upright cards, seen from above as the map is.
class StageTest : public testing::Test {
protected:
    void SetUp() override {
        Game::ResetAll();
        Resources::SetFolders(Resources::ShippedFolders());
        Screen::SetSize(180, 320);
        camera = NewObject("Camera")->AddComponent<Camera>();
        camera->SetOrthographic(false);
        camera->SetFieldOfView(20);
        camera->SetSortMode(TransparencySortMode::CustomAxis);
        camera->Host()->SetEuler({35, 0, 0});
        LookAt(Zero, 40);
        white.SetPixels(256, 256, std::vector<std::uint8_t>(256 * 256 * 4, 255));
    }
    void TearDown() override { Game::ResetAll(); }

    // Backs the camera off from the point along its own view direction, so the angle must be set
    // first; after a later turn it has to be called again.
    void LookAt(Vector3 point, float distance) {
        camera->Host()->SetPosition(point - camera->Host()->Forward() * distance);
    }

    // A plain square of two units that stands on its lower edge.
    MeshStandIn* Card(Vector3 position, Colour colour, SceneObject* parent = nullptr) {
        SceneObject* object = NewObject("Card", parent);
        object->SetLocalPosition(position);
        // A lone card takes the camera's tilt of 35 degrees and so faces it squarely; a child
        // leaves its turning to the parent.
        if (!parent) object->SetEuler({35, 0, 0});
        auto* card = object->AddComponent<MeshRenderer>();
        card->SetSprite(Sprite::Make(&white, {0.5f, 0}));
        card->SetColour(colour);
        return card;
    }

    static Material* MakeMaterial(const char* text) {
        auto* material = CreateAsset<Material>();
        Populate(*material, ParseJson(text));
        return material;
    }

    Colour At(const Window::Picture& picture, Vector3 world) const {
        const Vector3 pixel = camera->WorldToScreen(world);
        return picture.At(int(pixel.x), int(pixel.y));
    }
    Colour At(Vector3 world) const { return At(Window::Capture(), world); }

    Camera* camera = nullptr;
    Texture white;
};

TEST_F(StageTest, AFigureIsWhollyBeforeOrBehindACardHoweverItIsTurned) {
    Card(Zero, Green)->Host()->SetLocalScale(3);
    SceneObject* walker = NewObject("Walker");
    SceneObject* figure = NewObject("Figure", walker);
    figure->AddComponent<Upright>();
    figure->AddComponent<SortingGroup>();
    // The arm comes first and reaches up, which is away; only its order puts it before the body.
    MeshStandIn* arm = Card({0.8f, 1, 0}, Red, figure);
    arm->SetSortingOrder(5);
    MeshStandIn* body = Card(Zero, Blue, figure);
    body->SetSortingOrder(-5);
    // Black at half strength as a second pass: where the figure is in front, red 1 becomes 1 -
    // 128/255, about 0.5. Behind the card the green must stay pure, so this pass has to keep the
    // figure's place in the order.
    Material* night = MakeMaterial(R"({"colour": "#00000080", "queue": 3100})");

    for (const bool dark : {false, true}) {
        for (MeshStandIn* part : {arm, body}) {
            if (dark) part->SetMaterials({part->SharedMaterial(), night});
        }
        // Right is (cos, 0, -sin) of the angle, so 15, 75 and 135 put the walker at negative z,
        // before the card, and 195, 255 and 315 put it behind. No step lands on 0 or 180, where z
        // would be 0.
        for (int angle = 15; angle < 360; angle += 60) {
            SCOPED_TRACE(angle);
            walker->SetEuler({0, angle, 0});
            walker->SetPosition(walker->Right() * 0.4f);
            Game::Frames(1);
            EXPECT_EQ(arm->Host()->Position().x > walker->Position().x, angle < 180) << "it reaches where it heads";
            const Window::Picture picture = Window::Capture();
            // Both parts cover this point, the arm from x -0.2 and y 1 upwards, the body up to x 1
            // and y 2, so it tells which is on top. The next point lies on the body alone.
            const Colour atArm = At(picture, figure->PointToWorld({0.4f, 1.5f, 0}));
            const Colour atBody = At(picture, figure->PointToWorld({0, 0.6f, 0}));
            if (walker->Position().z > 0) {
                EXPECT_EQ(atArm, Green);
                EXPECT_EQ(atBody, Green);
            } else {
                EXPECT_NEAR(atArm.r, dark ? 0.5f : 1, 0.01f);
                EXPECT_NEAR(atBody.b, dark ? 0.5f : 1, 0.01f);
            }
        }
    }
}

TEST_F(StageTest, AFigureShowsItsBackOnlyWhileItHeadsAway) {
    SceneObject* walker = NewObject("Walker");
    SceneObject* figure = NewObject("Figure", walker);
    const SceneObject *front = NewObject("Front", figure), *back = NewObject("Back", NewObject("Head", figure));
    figure->AddComponent<Upright>();
    // 56 degrees comes twice with different answers: the front stays after 180, the back stays
    // after 20. The order of these steps therefore matters.
    const std::pair<float, bool> turns[] = {{180, false}, {56, false}, {20, true}, {56, true}, {90, false}};
    for (const auto& [angle, away] : turns) {
        walker->SetEuler({0, angle, 0});
        Game::Frames(1);
        EXPECT_EQ(back->ActiveSelf(), away) << angle;
        EXPECT_EQ(front->ActiveSelf(), !away) << angle;
    }
}

TEST_F(StageTest, TheAmbientLightTintsAllButWhatShines) {
    camera->SetBackground(White);
    Card({-2, 0, 0}, White);
    Card({2, 0, 0}, White)->SetShines(true);
    Card({0, 0, 3}, White)
        ->SetMaterials({Material::Plain(), MakeMaterial(R"({"shader": "OwnLight", "colour": "#FF0000"})")});
    auto* hour = NewObject("Hour")->AddComponent<MeshRenderer>();
    // The light multiplies, so white times blue gives blue. The point (0, 1, 0) lies between the
    // cards and shows that the background is tinted too.
    hour->SetSharedMaterial(MakeMaterial(R"({"shader": "Ambient", "colour": "#0000FF"})"));
    const Window::Picture picture = Window::Capture();
    EXPECT_EQ(At(picture, {-2, 1, 0}), Blue);
    EXPECT_EQ(At(picture, {0, 1, 0}), Blue);
    EXPECT_EQ(At(picture, {2, 1, 0}), White);
    EXPECT_EQ(At(picture, {0, 1, 3}), Red);
    hour->Host()->SetActive(false);
    EXPECT_EQ(At({-2, 1, 0}), White);
}

TEST_F(StageTest, OwnMaterialsNeverChangeTheSharedOnes) {
    MeshStandIn *fading = Card({-2, 0, 0}, Red), *other = Card({2, 0, 0}, Red);
    fading->Materials().front()->SetColour(White.WithAlpha(0));
    EXPECT_EQ(At({-2, 1, 0}), Black);
    // Taking over the other card's shared materials has to end the ownership of the earlier
    // copies: the next call of Materials must copy again, or the other card would fade as well.
    fading->SetMaterials(other->SharedMaterials());
    fading->Materials().front()->SetColour(White.WithAlpha(0));
    EXPECT_EQ(other->SharedMaterial()->Colour(), White);
}

TEST_F(StageTest, GroundIsWithinAPixelOfWhereItBelongs) {
    // Brightness rises steadily across the picture, steeply enough to tell parts of a pixel apart.
    constexpr int size = 512, period = 16;
    // A triangle wave: 1 at pixel 0, 0 at 16 and 1 again at 32. As 32 divides 512, it runs on
    // without a seam where the texture repeats.
    const auto wave = [](float pixel) { return std::abs(std::fmod(pixel / period, 2.0f) - 1); };
    std::vector<std::uint8_t> rgba(size * size * 4, 255);
    for (int i = 0; i < size * size; i++) {
        rgba[i * 4] = std::uint8_t(255 * wave(float(i % size) + 0.5f) + 0.5f);
        rgba[i * 4 + 1] = std::uint8_t(255 * wave(float(i / size) + 0.5f) + 0.5f);
    }
    Texture waves;
    waves.SetPixels(size, size, std::move(rgba));
    Screen::SetSize(720, 1280);
    SceneObject* ground = NewObject("Ground");
    ground->SetEuler({90, 0, 0});
    auto* lawn = ground->AddComponent<MeshRenderer>();
    lawn->SetSprite(Sprite::Make(&waves));

    for (const bool tiled : {false, true}) {
        ground->SetLocalScale(tiled ? 2 : 16);
        if (tiled) Populate(*lawn, ParseJson(R"({"tiled": [30, 30]})"));
        // 512 pixels at 128 per unit are 4 units, or 64 at scale 16, so the edge lies 32 from the
        // middle. Tiled, 30 units at scale 2 are 60, with the edge at 30.
        const float pixelsPerUnit = Sprite::PixelsPerUnit / ground->LocalScale().x, edge = tiled ? 30 : 32;
        // Follows the pixel's ray down to y = 0 and counts texture pixels from the ground's
        // corner: untiled, x = 0 gives (0 + 32) * 8 = 256, a peak of the wave.
        const auto expected = [&](Vector2 pixel) {
            const Ray ray = camera->ScreenRay(pixel);
            const Vector3 point = ray.At(-ray.origin.y / ray.direction.y);
            return Vector2(wave((point.x + edge) * pixelsPerUnit), wave((point.z + edge) * pixelsPerUnit));
        };
        for (const float distance : {25, 40, 60}) {
            LookAt({distance / 37, 0, -distance / 23}, distance);
            const Window::Picture picture = Window::Capture();
            int wrong = 0;
            for (int i = 0; i < 720 * 1280; i += 97) {
                const Vector2 pixel(i % 720 + 0.5f, i / 720 + 0.5f);
                const Colour seen = picture.At(int(pixel.x), int(pixel.y));
                // The pixel and its four neighbours span the brightness allowed, which gives the
                // one pixel of leeway.
                Vector2 low = expected(pixel), high = low;
                for (const Vector2 step : {Vector2(1, 0), {-1, 0}, {0, 1}, {0, -1}}) {
                    low = glm::min(low, expected(pixel + step));
                    high = glm::max(high, expected(pixel + step));
                }
                // The wave's tips are rounded off by the filter.
                const auto off = [](float value, float low, float high) {
                    return low > 0.1f && high < 0.9f && (value < low - 0.005f || value > high + 0.005f);
                };
                // Blue is full all over the texture, so less of it means that the ground is
                // missing there.
                wrong += off(seen.r, low.x, high.x) || off(seen.g, low.y, high.y) || seen.b < 1;
            }
            EXPECT_EQ(wrong, 0) << (tiled ? "tiled, from " : "whole, from ") << distance;
        }
    }
}

TEST_F(StageTest, ParticlesFaceTheCamera) {
    camera->Host()->SetEuler({90, 0, 0});
    LookAt(Zero, 40);
    auto* dust = NewObject("Dust")->AddComponent<Particles>();
    dust->SetStartSize(4);
    dust->Emit(1);
    // From straight above, a particle that stood upright would be no more than a line and leave
    // this point black.
    EXPECT_GT(At({0, 0, 0.5f}).r, 0.5f);
}

}  // namespace

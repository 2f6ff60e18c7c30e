/*
 * Builds small scenes, draws them on a screen of 200 x 100 pixels and compares single pixels of
 * the captured picture with expected colours. The fixture resets the game around each test and
 * gives it a camera and a plain white texture, from which the squares are made. Pixel positions
 * count from the lower left, so the world's origin is at (100, 50). Other checks need no picture:
 * they compare bounds, visibility, sprite pieces and text layouts by their numbers.
 */
#include <gtest/gtest.h>

#include "engine/Game.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Font.h"
#include "engine/drawing/Layers.h"
#include "engine/drawing/Mask.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/Trail.h"
#include "engine/drawing/Window.h"
#include "engine/drawing/WorldText.h"
#include "engine/objects/Scene.h"
#include "engine/system/Random.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/MaskedImage.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Rect.h"

using namespace Engine;

namespace {

// Each component is 0 or 1, so a captured pixel can be compared exactly. Black is also what the
// tests expect where nothing is drawn.
const Colour Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1}, Black{0, 0, 0, 1};

// A camera that shows ten units of the world on a screen of 200 x 100 pixels: ten pixels a unit, the origin in the
// middle.
class DrawingTest : public testing::Test {
protected:
    void SetUp() override {
        Game::ResetAll();
        Resources::SetFolders(Resources::ShippedFolders());
        Screen::SetSize(200, 100);
        camera = NewObject("Camera")->AddComponent<Camera>();
        // The camera looks towards greater z, so of two objects the one with the smaller z is
        // nearer.
        camera->Host()->SetPosition({0, 0, -10});
        // This is half the visible height: 5 gives ten units on 100 pixels, and twenty units
        // across.
        camera->SetOrthographicSize(5);
        // Four bytes a pixel, all 255, is opaque white, so a sprite shows exactly the colour it is
        // given. 128 pixels make one unit.
        white.SetPixels(128, 128, std::vector<std::uint8_t>(128 * 128 * 4, 255));
    }
    void TearDown() override { Game::ResetAll(); }

    // A plain square of one unit.
    SpriteRenderer* Square(Vector3 position, Colour colour, SceneObject* parent = nullptr) {
        // Without a parent the object stands at the top of the scene; the order in which squares
        // are made can decide which is in front.
        SceneObject* object = NewObject("Square", parent);
        object->SetPosition(position);
        auto* square = object->AddComponent<SpriteRenderer>();
        square->SetSprite(Sprite::Make(&white));
        square->SetColour(colour);
        return square;
    }
    // Draws anew on each call, so it shows changes made since the last one. The world point (3, 2)
    // is read at pixel (130, 70).
    static Colour At(Vector2 world) { return Window::Capture().At(int(100 + world.x * 10), int(50 + world.y * 10)); }

    Camera* camera = nullptr;
    // Sprites are made from its address, so it is a member, which outlasts the test's body and
    // TearDown.
    Texture white;
};

TEST_F(DrawingTest, SpritesAppearWhereTheyStandAndMasksCutThem) {
    Square({3, 2, 0}, Red)->Host()->SetLayer(LayerIndex("BoardTile"));
    Square({3, 1, 0}, Green);
    Square({4, 2, -3}, Blue)->Host()->SetLayer(LayerIndex("BoardTile"));
    Window::Picture picture = Window::Capture();
    // The red square is centred on (130, 70) and ten pixels wide, so it covers 125 to 135 across
    // and 65 to 75 up. The first two points are just inside opposite corners, the other two just
    // outside its left and upper edges.
    EXPECT_EQ(picture.At(126, 66), Red);
    EXPECT_EQ(picture.At(134, 74), Red);
    EXPECT_EQ(picture.At(124, 70), Black);
    EXPECT_EQ(picture.At(130, 76), Black);

    auto* mask = NewObject("Mask")->AddComponent<Mask>();
    // Covers 130 to 140 across and 50 to 90 up, which is the right half of the red square and the
    // left half of the blue one. At z -1 it stands between red at 0 and blue at -3.
    mask->Host()->SetPosition({3.5f, 2, -1});
    mask->SetSize({1, 4});
    mask->SetLayers({"BoardTile"});
    picture = Window::Capture();
    EXPECT_EQ(picture.At(127, 70), Red);    // beside the mask
    EXPECT_EQ(picture.At(133, 70), Black);  // behind it
    EXPECT_EQ(picture.At(133, 60), Green);  // on a layer that it doesn't name
    EXPECT_EQ(picture.At(137, 70), Blue);   // before it
}

TEST_F(DrawingTest, SortsByLayerThenOrderThenDistanceThenHierarchy) {
    SpriteRenderer* first = Square({0, 0, 0}, Red);
    SpriteRenderer* second = Square({0, 0, 0}, Green);
    EXPECT_EQ(At({0, 0}), Green) << "the later one is in front";
    // Being last among its siblings would now put red in front, but it is also moved farther away,
    // and distance outweighs the hierarchy.
    first->Host()->SetLastSibling();
    first->Host()->SetPosition({0, 0, 1});
    EXPECT_EQ(At({0, 0}), Green) << "the nearer one is in front";
    first->SetSortingOrder(1);
    EXPECT_EQ(At({0, 0}), Red) << "order counts more than distance";
    second->SetSortingLayer("Overlay");
    EXPECT_EQ(At({0, 0}), Green) << "the layer counts most";

    // Clears a single bit of the mask, so the camera still sees the other layers and red stays
    // visible when green moves to this one.
    camera->SetLayerMask(camera->LayerMask() & ~(1 << LayerIndex("UI")));
    second->Host()->SetLayer(LayerIndex("UI"));
    EXPECT_EQ(At({0, 0}), Red) << "cameras see their own layers only";
}

TEST_F(DrawingTest, ScreenAndWorldLeadIntoEachOther) {
    // 100 + 3 * 10 is 130 and 50 + 2 * 10 is 70. The third number is the depth, from the camera at
    // z -10 to the point at 0.
    EXPECT_EQ(camera->WorldToScreen({3, 2, 0}), Vector3(130, 70, 10));
    // Turned about two axes, so that a mistake in the rotation can't hide behind zeros.
    camera->Host()->SetEuler({30, 20, 0});
    for (const bool orthographic : {true, false}) {
        camera->SetOrthographic(orthographic);
        const Vector3 world(1.5f, -2, 7);
        const Vector3 screen = camera->WorldToScreen(world);
        EXPECT_LT(Distance(camera->ScreenToWorld(screen), world), 1e-3f);
        const Ray ray = camera->ScreenRay(screen);
        // The cross product vanishes when the point lies on the ray's line. The line also runs
        // backwards, so the dot product checks that the point is ahead of the origin.
        EXPECT_LT(Length(glm::cross(world - ray.origin, ray.direction)), 1e-3f);
        EXPECT_GT(glm::dot(world - ray.origin, ray.direction), 0);
    }
}

TEST_F(DrawingTest, WhatIsInViewIsKnownWithoutDrawing) {
    // The view ends 10 units from the middle. A square at 10.4 begins at 9.9 and just reaches in;
    // one at 10.6 begins at 10.1 and doesn't.
    SpriteRenderer* inside = Square({10.4f, 0, 0}, Red);
    SpriteRenderer* outside = Square({10.6f, 0, 0}, Red);
    EXPECT_TRUE(inside->IsVisible());
    EXPECT_FALSE(outside->IsVisible());
    camera->SetEnabled(false);
    EXPECT_FALSE(inside->IsVisible());
}

TEST_F(DrawingTest, TrailsAndParticlesBeginWhereTheirObjectWasPut) {
    auto* trail = NewObject("Comet")->AddComponent<Trail>();
    trail->Host()->SetPosition({-8, 0, 0});
    Game::Frames(2);
    trail->Host()->SetPosition({6, 0, 0});
    // Forgets the way from -8 to 6, which would otherwise leave a stroke through the middle of the
    // screen. Only the move from 6 to 8 may be seen, and pixel 170 is its midpoint.
    trail->Clear();
    Game::Frame(1.0f / 60);
    trail->Host()->SetPosition({8, 0, 0});
    Game::Frame(1.0f / 60);
    const Window::Picture picture = Window::Capture();
    EXPECT_EQ(picture.At(100, 50), Black);
    EXPECT_GT(picture.At(170, 50).r, 0.5f);

    Random::Seed(7);
    const int expected = Random::Int(0, 1000000);
    // Seeding again makes the next number equal the expected one, unless the particles draw from
    // the game's generator in between.
    Random::Seed(7);
    auto* particles = NewObject("Sparks")->AddComponent<Particles>();
    particles->SetMaximum(5);
    particles->SetStartSpeed(0);
    particles->Host()->SetPosition({0, 4, 0});
    particles->Emit(3);
    particles->Host()->SetPosition({0, -4, 0});
    // Only two of these ten fit under the maximum of five. The first three stay at y 4 although
    // their object has moved to -4, so the bounds are about 8 high.
    particles->Emit(10);
    EXPECT_EQ(particles->Count(), 5);
    EXPECT_NEAR(particles->WorldBounds().size.y, 8, 0.5f);
    EXPECT_EQ(Random::Int(0, 1000000), expected) << "what is only seen doesn't change the game";
    Game::Frames(70);
    EXPECT_TRUE(particles->IsOver());
}

TEST_F(DrawingTest, RenderTexturesKeepTheirPictureUntilCleared) {
    auto* canvas = CreateAsset<RenderTexture>();
    canvas->SetSize(50, 50);
    auto* brushCamera = NewObject("Brush camera")->AddComponent<Camera>();
    // This camera sees only the brush's layer and the main camera only layer 0, so the brush
    // reaches the screen solely through the texture.
    brushCamera->SetLayerMask(1 << LayerIndex("Board"));
    brushCamera->SetTargetTexture(canvas);
    brushCamera->SetBackground({0, 0, 0, 0});
    brushCamera->SetOrthographicSize(1);
    SpriteRenderer* brush = Square({-0.5f, 0, 1}, Red);
    brush->Host()->SetLayer(LayerIndex("Board"));
    camera->SetLayerMask(1);
    SpriteRenderer* shown = Square({0, 0, 0}, Colour());
    shown->SetSprite(Sprite::Make(canvas));
    // The texture shows two units of the brush's world on ten units of the main one, so the brush
    // appears five times as large: the red stroke covers pixels 50 to 100 across and 25 to 75 up.
    shown->SetSize({10, 10});

    EXPECT_EQ(At({-2, 0}), Red);
    // From here on the old picture stays, and the blue stroke is added beside the red one.
    brushCamera->SetClearScreen(false);
    brush->Host()->SetPosition({0.5f, 0, 1});
    brush->SetColour(Blue);
    const Window::Picture picture = Window::Capture();
    EXPECT_EQ(picture.At(80, 50), Red);
    EXPECT_EQ(picture.At(120, 50), Blue);
    EXPECT_EQ(picture.At(80, 90), Black);
}

TEST_F(DrawingTest, AllStrokesOfABrushUncoverAPictureAlsoWithoutAWindow) {
    auto* strokes = CreateAsset<RenderTexture>();
    strokes->SetSize(50, 50);
    auto* painter = NewObject("Painter")->AddComponent<Camera>();
    // Stands 100 units aside, so the brush is never in the main camera's view. It sees 98 to 102
    // across and -2 to 2 up.
    painter->Host()->SetPosition({100, 0, -1});
    painter->SetOrthographicSize(2);
    painter->SetTargetTexture(strokes);
    painter->SetBackground({0, 0, 0, 0});
    // Clears the texture once while clearing is still on; afterwards strokes add up.
    painter->Render();
    painter->SetClearScreen(false);

    Square({0, 0, 500}, Blue)->Host()->SetLocalScale(30);
    auto* glass = NewObject("Glass", NewObject("Canvas")->AddComponent<Canvas>()->Host())->AddComponent<Rect>();
    glass->SetSize({1080, 1080});
    auto* clean = glass->Host()->AddComponent<MaskedImage>();
    clean->SetSprite(Sprite::Make(&white));
    clean->SetColour(Green);
    clean->SetMask(strokes);

    SpriteRenderer* brush = Square({99, 1, 0}, Red);
    // Each stroke needs a frame of its own before the brush moves on. No picture is captured in
    // between, so the frame itself must draw into the texture.
    Game::Frames(1);
    brush->Host()->SetPosition({101, 1, 0});
    Game::Frames(1);
    const auto corners = glass->WorldCorners();
    // Takes a place as a fraction of the glass, from its lower left corner to the opposite one,
    // whatever size the canvas gives it.
    const auto at = [&](float x, float y) {
        return At(Vector2(Lerp(corners[0].x, corners[2].x, x), Lerp(corners[0].y, corners[2].y, y)));
    };
    // The brush at (99, 1) is a quarter across the painter's view and three quarters up it, and
    // the one at (101, 1) three quarters across. The glass is green in these two places and lets
    // the blue behind it through elsewhere.
    EXPECT_EQ(at(0.25f, 0.75f), Green);
    EXPECT_EQ(at(0.75f, 0.75f), Green);
    EXPECT_EQ(at(0.5f, 0.75f), Blue);
    EXPECT_EQ(at(0.25f, 0.25f), Blue);
}

TEST_F(DrawingTest, ATextureFillsItsRectangleOrKeepsItsShape) {
    auto* rect = NewObject("Film", NewObject("Canvas")->AddComponent<Canvas>()->Host())->AddComponent<Rect>();
    rect->SetSize({1000, 500});
    auto* image = rect->Host()->AddComponent<RawImage>();
    image->SetColour(Green);
    Game::Frames(1);
    const auto corners = rect->WorldCorners();
    const Vector2 middle(Lerp(corners[0], corners[2], 0.5f)), side(Lerp(corners[0].x, corners[2].x, 0.1f), middle.y);
    EXPECT_EQ(At(side), Green) << "a surface of its colour";
    image->SetTexture(&white);
    EXPECT_EQ(At(side), Green);
    // The square picture now fills only the middle half of a rectangle twice as wide as high, from
    // 0.25 to 0.75, so the point at 0.1 is bare.
    image->SetKeepAspect(true);
    EXPECT_EQ(At(side), Black);
    EXPECT_EQ(At(middle), Green);
    // The full width and half the height of a square is two to one, just like the rectangle.
    image->SetPart({{0, 0}, {1, 0.5f}});
    EXPECT_EQ(At(side), Green) << "this part has the rectangle's shape";

    Destroy(image);
    auto* icon = rect->Host()->AddComponent<Image>();
    icon->SetSprite(Sprite::Make(&white));
    icon->SetColour(Green);
    icon->SetKeepAspect(true);
    Game::Frames(1);
    EXPECT_EQ(At(side), Black);
    EXPECT_EQ(At(middle), Green);
}

TEST_F(DrawingTest, TextInTheWorldIsDrawnWithinItsBounds) {
    auto* label = NewObject("Label")->AddComponent<WorldText>();
    label->Host()->SetPosition({3, 1, 0});
    label->SetSize(4);
    label->SetColour(Red);
    float lastWidth = 0;
    for (const char* text : {"+5", "+500"}) {
        label->SetText(text);
        const Bounds bounds = label->WorldBounds();
        EXPECT_LT(Distance(bounds.centre, {3, 1, 0}), 0.001f);
        // Compares with the width of the text before and stores this one for the next round; the
        // first is compared with 0.
        EXPECT_GT(bounds.size.x, std::exchange(lastWidth, bounds.size.x));

        // The lower left corner in pixels, and the size at ten pixels a unit.
        const Area onScreen{Vector2(camera->WorldToScreen(bounds.Min())), Vector2(bounds.size) * 10.0f};
        const Window::Picture picture = Window::Capture();
        int inside = 0, outside = 0;
        for (int y = 0; y < 100; y++) {
            for (int x = 0; x < 200; x++) {
                // The condition picks which of the two counters goes up. Faint pixels at the edges
                // of letters are left out.
                if (picture.At(x, y).r > 0.5f) (onScreen.Contains(Vector2(x, y)) ? inside : outside)++;
            }
        }
        EXPECT_GT(inside, 100) << text;
        EXPECT_EQ(outside, 0) << text;
    }
}

TEST_F(DrawingTest, AtlasPicturesStandWhereTheWholePictureWould) {
    const Sprite* tile = Load<Sprite>("Art/Board/TileRed");
    ASSERT_TRUE(tile);
    EXPECT_EQ(tile->Size(), Vector2(128, 128));
    EXPECT_EQ(Load<Object>("Art/Board/TileRed"), tile) << "asked for as any asset";
    EXPECT_EQ(Load<Sprite>("Art/Board/NoSuchTile"), nullptr);
    // Copied before the screen grows, since the sprite's pieces then come from a picture with more
    // pixels. The place within the whole picture must stay the same but for rounding.
    const Area small = tile->Pieces().front().inside;
    Screen::SetSize(1536, 2048);
    const Area large = tile->Pieces().front().inside;
    EXPECT_GT(tile->Pieces().front().pixels.size.x, 128);
    EXPECT_LT(glm::length(small.Centre() - large.Centre()), 0.02f);
    EXPECT_EQ(tile->AlphaAt({0, 0}), 0);
    EXPECT_EQ(tile->AlphaAt({0.5f, 0.5f}), 1);
}

TEST_F(DrawingTest, TextBreaksAlikeAtEverySize) {
    const std::string text = "The old hotel needs a <color=#ff0000ff>new roof</color>, and the garden a friend.";
    TextStyle style;
    style.size = 20;
    style.wrapWidth = 240;
    const TextLayout layout(text, style);
    EXPECT_GT(layout.LineCount(), 2);
    EXPECT_LE(layout.Size().x, 240);
    for (const float scale : {0.37f, 1.9f, 0.01f}) {
        // Letter size and wrap width shrink or grow together, so the lines must break at the same
        // words and the width must scale exactly.
        TextStyle scaled = style;
        scaled.size *= scale;
        scaled.wrapWidth *= scale;
        const TextLayout other(text, scaled);
        EXPECT_EQ(other.LineCount(), layout.LineCount());
        EXPECT_NEAR(other.Size().x / scale, layout.Size().x, 0.01f);
    }
    // Tags are not letters, but spaces are, also where a line breaks.
    EXPECT_EQ(layout.Letters().size(), std::string("The old hotel needs a new roof, and the garden a friend.").size());
    // Letter 22 is the "n" of "new", the first within the tag, and has the text's first colour.
    // Letter 30 is the comma after "roof", where -1 means no colour of its own.
    EXPECT_EQ(layout.Letters()[22].colour, 0);
    EXPECT_EQ(layout.Letters()[30].colour, -1);

    const float fitting = BestFit(text, style, {240, 40});
    EXPECT_LT(fitting, 20);
    style.size = fitting;
    EXPECT_LE(MeasureText(text, style).y, 40);
    // One size larger must be too high, which shows that the fit is not merely small enough but
    // close to the largest.
    style.size = fitting + 1;
    EXPECT_GT(MeasureText(text, style).y, 40);

    style.wrapWidth = 60;
    // The height of 200 would leave room for a word cut into several lines, so only the width can
    // make it shrink.
    style.size = BestFit("Housekeeping", style, {60, 200});
    EXPECT_EQ(TextLayout("Housekeeping", style).LineCount(), 1) << "a long word shrinks rather than being cut";
}

}  // namespace

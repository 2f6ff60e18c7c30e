/*
 * Draws striped cards in a real window to check when atlas pages are loaded and released, how
 * cards look from afar and which rendering a screen gets. SetUp writes pictures, atlas
 * descriptions and two scenes to a temporary folder, then makes it a content folder before the
 * window opens. Window, screen and resources are shared state, so TearDown sets the screen back
 * for later tests.
 */
#include "engine/drawing/AtlasPage.h"

#include <SDL_image.h>
#include <gtest/gtest.h>

#include "engine/Game.h"
#include "engine/TemporaryFolder.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshStandIn.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Scene.h"
#include "engine/system/Files.h"

namespace Engine {
namespace {

// In a window that nobody sees, with two atlases of one picture each. It is made of two pieces, both finely striped.
class AtlasPageTest : public testing::Test {
protected:
    void SetUp() override {
        Game::ResetAll();
        SDL_Surface* stripes = SDL_CreateRGBSurfaceWithFormat(0, 256, 256, 32, SDL_PIXELFORMAT_RGBA32);
        // The width is even, so odd and even pixels line up as upright stripes one pixel wide,
        // white and opaque black. Blurred evenly they give 0.5.
        for (int i = 0; i < 256 * 256; i++) static_cast<Uint32*>(stripes->pixels)[i] = i % 2 ? 0xFFFFFFFF : 0xFF000000;
        for (const std::string name : {"Near@1", "Near@2", "Far@1"}) {
            // The halves are swapped: the picture's left half is the card's right one. The seam in
            // the middle therefore joins pixels from opposite edges of the page.
            Files::Write(folder / (name + ".json"), R"({"pages": [")" + name + R"(.png"], "sprites": {"Card": {
                "size": [256, 256], "pivot": [0.5, 0.5], "border": [0, 0, 0, 0], "pieces": [
                {"page": 0, "pixels": [0, 0, 128, 256], "inside": [0.5, 0, 0.5, 1]},
                {"page": 0, "pixels": [128, 0, 128, 256], "inside": [0, 0, 0.5, 1]}]}}})");
            IMG_SavePNG(stripes, (folder / (name + ".png")).c_str());
        }
        SDL_FreeSurface(stripes);
        // Left open on purpose: each scene below adds its own ending, and the large one another
        // card first.
        const std::string near = R"({"objects": [
            {"name": "Camera", "position": [0, 0, -40], "components": {"Camera": {"orthographic": false, "fieldOfView": 20}}},
            {"components": {"MeshRenderer": {"sprite": "Near/Card"}}})";
        Files::Write(folder / "Scenes/Small.json", near + "]}");
        Files::Write(folder / "Scenes/Large.json",
                     near + R"(, {"position": [90, 0, 0], "components": {"MeshRenderer": {"sprite": "Far/Card"}}}]})");
        Resources::SetFolders({folder / "", Resources::ShippedFolders().back()});
        Game::Settings settings;
        settings.headless = false;
        settings.width = settings.height = 300;
        Window::Open(settings);
    }
    void TearDown() override {
        Game::ResetAll();
        Window::Close();
        Screen::SetSize(720, 1280);
        Screen::SetQualityLevel(Screen::BestQuality);
    }

    static void Visit(const char* scene) {
        LoadScene(scene);
        Game::Frames(1);
    }
    static bool IsLoaded(const char* sprite) { return Load<Sprite>(sprite)->Pieces().front().texture->IsLoaded(); }

    TemporaryFolder folder;
};

TEST_F(AtlasPageTest, ASceneHasAllItsPagesAfterOneFrameAndGivesThemBack) {
    Visit("Large");
    EXPECT_TRUE(IsLoaded("Far/Card")) << "though it is out of view";
    Resources::ReleaseUnused();
    Visit("Small");
    Resources::ReleaseUnused();
    // Only now is Far without a user. The earlier release ran while the large scene was still
    // there.
    EXPECT_FALSE(IsLoaded("Far/Card"));
    EXPECT_TRUE(IsLoaded("Near/Card"));
}

TEST_F(AtlasPageTest, FarCardsNeitherShimmerNorComeApart) {
    Visit("Small");
    for (const float distance : {22, 31, 43, 60}) {
        // The sideways shift grows with the distance, so the seam stays about 0.85 of a pixel from
        // the centre of a picture 300 wide. The columns read below lie on both sides of it; a gap
        // or a visible stripe would leave the range around 0.5.
        MainCamera()->Host()->SetPosition({distance / 1000, 0, -distance});
        const Window::Picture picture = Window::Capture();
        for (int x = -10; x <= 10; x++) {
            EXPECT_NEAR(picture.At(picture.width / 2 + x, picture.height / 2).r, 0.5f, 0.1f) << distance << ", " << x;
        }
    }
}

TEST_F(AtlasPageTest, OnlyADenseScreenThatIsCloseTakesTheLargeRendering) {
    const Sprite* card = Load<Sprite>("Near/Card");
    const Texture* small = card->Pieces().front().texture;
    // The sprite is not loaded again: the same card answers with other pieces once the screen has
    // changed.
    Screen::OnWindowSized(1536, 2048, 1);
    Texture* large = card->Pieces().front().texture;
    EXPECT_EQ(card->PiecesAt(2).front().texture, small) << "until the large one is there";
    large->Ready();
    EXPECT_EQ(card->PiecesAt(2).front().texture, large);
    EXPECT_EQ(card->PiecesAt(1).front().texture, small);
    Screen::SetQualityLevel(0);
    EXPECT_EQ(card->PiecesAt(2).front().texture, small);
}

}  // namespace
}  // namespace Engine

#include "engine/drawing/Window.h"

#include <gtest/gtest.h>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/objects/Scene.h"

using namespace Engine;

TEST(WindowTest, OnlyWhatHasChangedIsDrawnAgain) {
    Game::ResetAll();
    Window::Open({.headless = false, .width = 300, .height = 300});
    Texture pixels;
    const auto fill = [&](std::uint8_t value) { pixels.SetPixels(8, 8, std::vector<std::uint8_t>(8 * 8 * 4, value)); };
    fill(255);
    auto* camera = NewObject("Camera")->AddComponent<Camera>();
    camera->Host()->SetPosition({0, 0, -10});
    auto* card = NewObject("Card")->AddComponent<SpriteRenderer>();
    card->SetSprite(Sprite::Make(&pixels));

    const std::pair<const char*, std::function<void()>> changes[] = {
        {"the first picture", [] {}},
        {"a thing moves",
         [&] {
             card->Host()->SetPosition({1, 0, 0});
         }},
        {"a picture is painted over", [&] { fill(128); }},
        {"the ground has another colour",
         [&] {
             camera->SetBackground({0, 0, 1, 1});
         }},
        {"the window has another size", [] { Window::Resize(320, 300); }},
        {"something goes", [&] { DestroyNow(card->Host()); }},
    };
    for (const auto& [name, change] : changes) {
        change();
        Game::Frames(1);
        EXPECT_FALSE(Window::IsStill()) << name;
        Game::Frames(2);
        EXPECT_TRUE(Window::IsStill()) << name;
    }
    Game::ResetAll();
    Window::Close();
    Screen::SetSize(720, 1280);
}

#include "flow/dialogs/HighlightShade.h"

#include <gtest/gtest.h>

#include "engine/Game.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rect.h"
#include "flow/dialogs/DialogManagerSelector.h"

using Engine::NewObject, Engine::Vector2;

TEST(HighlightShade, DarkensAndCatchesAllButWhatIsFramed) {
    constexpr Engine::Colour Lit{1, 1, 1, 1}, Dark{0, 0, 1, 1};
    Engine::Game::ResetAll();
    Engine::Screen::SetSize(100, 100);
    auto* camera = NewObject("Camera")->AddComponent<Engine::Camera>();
    camera->Host()->SetPosition({0, 0, -10});
    camera->SetBackground(Lit);
    Engine::SceneObject* canvas = NewObject("Canvas")->AddComponent<Engine::Canvas>()->Host();
    Engine::SceneObject* sheet = NewObject("Shade", canvas);
    sheet->AddComponent<Engine::Rect>()->SetSize({1000, 1000});
    auto* shade = sheet->AddComponent<HighlightShade>();
    shade->SetColour(Dark);
    Engine::Game::Frames(1);

    // Two that overlap, and one that reaches over the edge.
    for (const Vector2 middle : {Vector2{-200, 0}, {-100, 100}, {450, 0}}) {
        Engine::SceneObject* frame = NewObject("Frame", canvas);
        frame->AddComponent<Engine::Rect>()->SetSize({200, 200});
        frame->SetLocalPosition({middle, 0});
        frame->AddComponent<DialogManagerSelector>()->SetTarget(frame);
    }
    const Engine::Window::Picture picture = Engine::Window::Capture();
    const std::pair<Vector2, bool> places[] = {{{-250, -50}, true}, {{-150, 50}, true},   {{-50, 150}, true},
                                               {{420, 0}, true},    {{-250, 150}, false}, {{-50, -50}, false},
                                               {{200, 0}, false},   {{420, 300}, false}};
    for (const auto& [place, isFramed] : places) {
        const Engine::Vector3 pixel = camera->WorldToScreen(sheet->PointToWorld({place, 0}));
        EXPECT_EQ(picture.At(int(pixel.x), int(pixel.y)), isFramed ? Lit : Dark) << place.x << " " << place.y;
        EXPECT_NE(shade->IsHit(place), isFramed) << place.x << " " << place.y;
    }
    Engine::Game::ResetAll();
}

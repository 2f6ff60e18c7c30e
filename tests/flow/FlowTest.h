#pragma once

#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "services/ServicesTest.h"

// A scene with a camera, popups and whatever objects a test adds to its interface.
class FlowTest : public ServicesTest {
protected:
    // The real map and its loading screen need the story; here it is only a place to come back to. So do the
    // chapters' places behind the board, and Odalie's outfits.
    void SetUp() override {
        WriteContent("Game/Background.json", R"({"components": {"Canvas": {}}})");
        WriteContent("Game/Outfits.json", R"({"components": {"Rect": {}}})");
        WriteContent("LoadingMap.json", R"({"extends": "Loading/Screen"})");
        WriteContent("Scenes/Map.json", SceneWith("", R"(, {"name": "Dialogs", "extends": "UI/DialogScreen"})"));
    }

    static std::string SceneWith(const std::string& elements, const std::string& moreObjects = "") {
        return R"({"objects": [
            {"name": "Events", "components": {"EventSystem": {}}},
            {"name": "Camera", "position": [0, 0, -20], "components": {"Camera": {"orthographicSize": 9.6}}},
            {"name": "Interface", "layer": "UI", "components": {"Canvas": {"order": -10}}, "children": [)" +
               elements + R"(]},
            {"name": "Popups", "extends": "UI/PopupManager"})" +
               moreObjects + "]}";
    }
    void LoadScene(const std::string& elements = "") {
        WriteContent("Scenes/Test.json", SceneWith(elements));
        Engine::LoadScene("Test");
        Engine::Game::Frames(3);
    }

    static Engine::Vector2 PlaceOf(const Engine::SceneObject* object) {
        return Engine::Vector2(Engine::MainCamera()->WorldToScreen(object->Position()));
    }
    static void Tap(const Engine::SceneObject* object) {
        Engine::Input::SimulateTap(PlaceOf(object));
        Engine::Game::Frames(3);
    }
    static void PressBack() {
        Engine::Input::SimulateKey(Engine::Key::Escape);
        Engine::Game::Frames(3);
    }
};

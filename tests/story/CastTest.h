#pragma once

#include "characters/Character.h"
#include "characters/CharactersCache.h"
#include "characters/speech/SpeechBubble.h"
#include "engine/ui/Text.h"
#include "story/MapTest.h"

// The game's own cast on a bare stage: a lawn from -10 to 10 with a pond around its middle, and an island at x 20.
class CastTest : public MapTest {
protected:
    void SetUp() override {
        WriteContent("Scenes/Stage.json", R"({"objects": [
            {"name": "Scene", "components": {"EventSystem": {}, "CharactersCache": {}}},
            {"name": "Camera", "tag": "MainCamera", "position": [0, 40, -57], "rotation": [35, 0, 0], "components": {
                "Camera": {"orthographic": false, "fieldOfView": 20, "layers": ["Character"]}}},
            {"name": "Ground", "components": {
                "NavigationSurface": {"points": [[-10, -10], [10, -10], [10, 10], [-10, 10]]},
                "NavigationSurface#2": {"points": [[-2, -2], [2, -2], [2, 2], [-2, 2]], "priority": 1, "walkable": false},
                "NavigationSurface#3": {"points": [[17, -3], [23, -3], [23, 3], [17, 3]]}}},
            {"name": "UICamera", "position": [0, 0, -200], "components": {"Camera": {"depth": 1, "layers": ["UI"]}}},
            {"name": "Bubbles", "tag": "BubblesPivot", "layer": "UI", "components": {"Canvas": {"camera": "@UICamera", "order": -10}}}]})");
        EnterStage();
    }
    static void EnterStage() {
        OpenBundles();
        Engine::LoadScene("Stage");
        Engine::Game::Frames(2);
    }

    static AssetBundleAssetReference DataOf(const std::string& id) { return {"Cast/" + id + "/Data"}; }
    static Engine::Quaternion Facing(float degrees) { return Engine::FromEuler({0, degrees, 0}); }
    static Character* OnMap(const std::string& id) { return CharactersCache::Find(DataOf(id), false); }
    static Character& Place(const std::string& id, Engine::Vector3 position = {-5, 0, 0}) {
        Character& character = *CharactersCache::Find(DataOf(id));
        character.SetPositionAndRotation(position, Facing(180));
        return character;
    }

    static std::string ClipOf(const Character& character) {
        const AnimationPlayer::AnimData* current = character.GetInChildren<AnimationPlayer>()->CurrentAnim();
        return current && current->request.MainClip() ? current->request.MainClip()->Name() : "";
    }
    // Empty while the bubble is closed.
    static std::string SaidBy(const Character& character) {
        const SpeechBubble& bubble = *character.speechBubble;
        return bubble.Host()->ActiveSelf() ? bubble.GetInChildren<Engine::Text>()->Content() : "";
    }
};

#pragma once

#include <deque>
#include <map>

#include "engine/objects/Scene.h"

namespace Engine {

struct Doomed {
    Ref<Object> object;
    double due;
};

// Components in the order in which one pass calls them.
struct HookList {
    std::vector<Component*> running;
    std::vector<Component*> arrived;
    bool stale = false;  // some have left
};

// All that lives, and what the passes of a frame have left to do. Only the engine's own files use it.
struct World {
    std::vector<std::unique_ptr<Scene>> scenes;
    std::vector<Scene*> sceneList;
    Scene* active = nullptr;
    std::vector<SceneObject*> kept;
    std::vector<std::shared_ptr<SceneLoad::State>> loads;

    // Memory outlives objects until the scene changes: many steps look at what has just gone. The oldest first.
    std::deque<Object*> buried;

    std::vector<Component*> toStart;
    std::map<unsigned, HookList> hooks;
    std::vector<Doomed> doomed;
    std::uint32_t made = 0;

    void ListScenes() {
        sceneList.clear();
        for (const auto& scene : scenes) sceneList.push_back(scene.get());
    }
};

World& TheWorld();

}  // namespace Engine

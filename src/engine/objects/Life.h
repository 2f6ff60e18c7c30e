#pragma once

#include "engine/objects/Scene.h"

namespace Engine {

// What a component's life consists of: waking, starting, sleeping, leaving. Only the engine's own files use it.
class Life {
public:
    static SceneObject* Make(std::string_view name);  // belongs nowhere yet, and sleeps
    static Component* AddSleeping(SceneObject* object, const ClassInfo& type);
    static void Settle(Component* component, SceneObject* object, const ClassInfo& type);
    static void MakeTemplate(SceneObject* object);  // the whole tree, for good
    // While a template is put together, before any of it has lived.
    static void Adopt(SceneObject* parent, SceneObject* child);
    static void Switch(SceneObject* object, bool active) { object->activeSelf = active; }
    static void Drop(SceneObject* object);
    static void Drop(Component* component);
    static void Attach(SceneObject* object, SceneObject* parent, Scene* scene);  // none and none: kept across scenes
    static void Detach(SceneObject* object);

    static void Wake(SceneObject* object);   // it became active in its hierarchy
    static void Sleep(SceneObject* object);  // it no longer is
    static void Enable(Component* component);
    static void Disable(Component* component);

    static void Remove(SceneObject* object);
    static void Remove(Component* component);
    static void FreeTemplate(SceneObject* object);

    // The passes of a frame.
    static bool ChangeScenes();  // whether one was asked for
    static void StartNew();
    static void FixedUpdate();
    static void Update();
    static void LateUpdate();
    static void DestroyDoomed();
    static void FreeOldest();  // memory of what was removed long ago
    static void TellPause(bool paused);
    static void TellQuit();
    static void RemoveEverything();

    static std::unique_ptr<Scene> NewScene(std::string_view name);
    static void MarkLoaded(Scene* scene);
    static void RemoveScenes(const std::vector<Scene*>& leaving);
    static bool Doom(Object* object);

private:
    static bool Before(const Component* a, const Component* b);  // by order number, then by age
    static void WakeAll(const std::vector<SceneObject*>& objects);
    static void RemoveTrees(const std::vector<SceneObject*>& roots);
    static void FreeBuried(std::size_t count = SIZE_MAX);
    static void List(Component* component);
    static void Run(unsigned hook, void (Component::*call)());
};

// The root objects that belong to no scene.
const std::vector<SceneObject*>& KeptRoots();

// Graphs, what refers to them, and the assets that code has made.
void FreeContentOfScene();

// Logs what a call into game code has thrown.
template <class F>
void Guarded(const Object* who, F&& call) {
    try {
        call();
    } catch (...) {
        LogCurrentException(who);
    }
}

}  // namespace Engine

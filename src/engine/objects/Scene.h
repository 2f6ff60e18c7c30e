#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

namespace Engine {

enum class LoadMode { Single, Additive };

// One loaded scene: a name and its root objects.
class Scene {
public:
    const std::string& Name() const { return name; }
    bool IsLoaded() const { return loaded; }
    const std::vector<SceneObject*>& Roots() const { return roots; }

private:
    friend class SceneObject;
    friend class Life;
    friend class Copier;
    std::string name;
    bool loaded = false;
    std::vector<SceneObject*> roots;
};

// Can be awaited; gives whether the scene could be loaded.
class SceneLoad {
public:
    struct State {
        std::string name;
        LoadMode mode = LoadMode::Single;
        bool done = false;
        bool succeeded = false;
    };
    explicit SceneLoad(std::shared_ptr<State> state) : state(std::move(state)) {}
    bool IsDone() const { return state->done; }
    bool Result() const { return state->succeeded; }

private:
    std::shared_ptr<State> state;
};

// The scene changes between two frames. An unknown scene is logged and nothing changes.
SceneLoad LoadScene(std::string_view name, LoadMode mode = LoadMode::Single);
Scene* ActiveScene();
const std::vector<Scene*>& Scenes();  // the newest last, also while it is still loading
extern Event<const std::string&> OnSceneLoaded;
extern Event<const std::string&> OnSceneUnloaded;

// A new empty object: below the parent, or at the root of the active scene.
SceneObject* NewObject(std::string_view name, SceneObject* parent = nullptr);

// A copy of a template or of a living object, with its name. Described members are copied; references inside the tree
// point into the copy; subscriptions, routines and tweens are not copied. All members are set first, then every
// OnCreate of the tree runs, then every OnEnable.
SceneObject* Instantiate(const SceneObject* source, SceneObject* parent = nullptr);
SceneObject* Instantiate(const SceneObject* source, Vector3 position, Quaternion rotation,
                         SceneObject* parent = nullptr);
Component* InstantiateComponent(const Component* source, SceneObject* parent);
template <class T>
    requires std::is_base_of_v<Component, T>
T* Instantiate(const T* source, SceneObject* parent = nullptr) {
    return static_cast<T*>(InstantiateComponent(source, parent));
}
template <class T>
    requires std::is_base_of_v<Component, T>
T* Instantiate(const Ref<T>& source, SceneObject* parent = nullptr) {
    return Instantiate(source.Readable(), parent);
}
inline SceneObject* Instantiate(const Ref<SceneObject>& source, SceneObject* parent = nullptr) {
    return Instantiate(source.Readable(), parent);
}

// At the end of the frame, after so much game time; of several calls the earliest counts. Takes a scene object or a
// component.
void Destroy(Object* object, float seconds = 0);
// At once, hooks and all.
void DestroyNow(Object* object);
// Moves a root object out of the scenes: it stays when they change.
void KeepAcrossScenes(SceneObject* object);

// Scene by scene, in hierarchy order, kept objects last.
SceneObject* Find(std::string_view path);  // active objects only, like the two below
SceneObject* FindByTag(std::string_view tag);
std::vector<SceneObject*> FindAllByTag(std::string_view tag);
std::vector<SceneObject*> AllRoots();
template <class T>
std::vector<T*> FindAll(bool includeInactive = false) {
    std::vector<T*> found;
    for (SceneObject* root : AllRoots()) {
        if (!includeInactive && !root->ActiveSelf()) continue;
        for (T* one : root->GetAllInChildren<T>(includeInactive)) found.push_back(one);
    }
    return found;
}
template <class T>
T* FindFirst(bool includeInactive = false) {
    for (SceneObject* root : AllRoots()) {
        if (!includeInactive && !root->ActiveSelf()) continue;
        if (T* one = root->GetInChildren<T>(includeInactive)) return one;
    }
    return nullptr;
}

// Calls a described member function with at most one argument on every component that has it; needs no receiver.
void Send(SceneObject* object, std::string_view operation);
void Send(SceneObject* object, std::string_view operation, const std::string& argument);

}  // namespace Engine

/*
 * Changes scenes, makes and copies objects, looks them up, and calls their operations by name.
 * LoadScene only queues a request; ChangeScenes later takes the whole queue, removes the old
 * scenes for a Single load, reads the new one, wakes its objects and then lets waiting routines go
 * on. New objects and copies follow one order too: they are attached first, then made a template
 * or woken as the parent demands. The shared state lives in the World that TheWorld returns.
 */
#include "engine/objects/Scene.h"

#include <nlohmann/json.hpp>

#include "engine/content/SceneFile.h"
#include "engine/objects/Copier.h"
#include "engine/objects/Life.h"
#include "engine/objects/RoutineScheduler.h"
#include "engine/objects/World.h"
#include "engine/register/JsonText.h"
#include "engine/system/Log.h"

namespace Engine {

Event<const std::string&> OnSceneLoaded;
Event<const std::string&> OnSceneUnloaded;

// --- Scenes ----------------------------------------------------------------------------------------------------------

std::unique_ptr<Scene> Life::NewScene(std::string_view name) {
    auto scene = std::make_unique<Scene>();
    scene->name = name;
    return scene;
}

Scene* ActiveScene() {
    World& world = TheWorld();
    if (!world.active) {
        // Tests and the first moments of the program work in a scene without a name.
        world.scenes.push_back(Life::NewScene(""));
        world.active = world.scenes.back().get();
        Life::MarkLoaded(world.active);
        world.ListScenes();
    }
    return world.active;
}

void Life::MarkLoaded(Scene* scene) {
    scene->loaded = true;
}

const std::vector<Scene*>& Scenes() {
    return TheWorld().sceneList;
}

SceneLoad LoadScene(std::string_view name, LoadMode mode) {
    auto state = std::make_shared<SceneLoad::State>();
    state->name = name;
    state->mode = mode;
    TheWorld().loads.push_back(state);
    return SceneLoad(state);
}

bool Life::ChangeScenes() {
    World& world = TheWorld();
    if (world.loads.empty()) return false;
    std::vector<std::shared_ptr<SceneLoad::State>> loads;
    // Hooks may call LoadScene while this runs; their requests go into the emptied queue and wait
    // for the next call.
    loads.swap(world.loads);
    for (const auto& load : loads) {
        if (!CanReadScene(load->name)) {
            // Done without succeeded: the awaiting routine goes on and gets false.
            load->done = true;
            continue;
        }
        // Collected before the new scene is added, so that one is not among those removed.
        std::vector<Scene*> leaving;
        if (load->mode == LoadMode::Single) {
            for (const auto& scene : world.scenes) leaving.push_back(scene.get());
        }
        world.scenes.push_back(NewScene(load->name));
        Scene* fresh = world.scenes.back().get();
        world.ListScenes();
        if (!leaving.empty()) {
            RemoveScenes(leaving);
            // The names are copied because the scenes are freed before OnSceneUnloaded is raised.
            std::vector<std::string> names;
            for (const Scene* scene : leaving) names.push_back(scene->name);
            std::erase_if(world.scenes, [&](const auto& scene) { return scene.get() != fresh; });
            world.ListScenes();
            // The former active scene was freed by the erase above, so the pointer has to be
            // replaced before anything asks for it.
            world.active = fresh;
            FreeBuried();
            FreeContentOfScene();
            for (const std::string& name : names) OnSceneUnloaded.Raise(name);
        }
        if (!world.active) world.active = fresh;  // what the first scene's hooks make belongs to it
        std::vector<SceneObject*> roots;
        ReadScene(load->name, roots);
        // All roots are attached before the first one wakes, so hooks find the complete hierarchy.
        // IsLoaded still gives false to them, as the flag is set after waking.
        for (SceneObject* root : roots) Attach(root, nullptr, fresh);
        WakeAll(roots);
        fresh->loaded = true;
        load->succeeded = true;
        load->done = true;
        OnSceneLoaded.Raise(fresh->name);
    }
    // Reached after failed loads as well, since the routines awaiting those are due too.
    RoutineScheduler::ResumeAfterSceneLoad();
    return true;
}

const std::vector<SceneObject*>& KeptRoots() {
    return TheWorld().kept;
}

std::vector<SceneObject*> AllRoots() {
    std::vector<SceneObject*> roots;
    for (const Scene* scene : TheWorld().sceneList) {
        roots.insert(roots.end(), scene->Roots().begin(), scene->Roots().end());
    }
    roots.insert(roots.end(), TheWorld().kept.begin(), TheWorld().kept.end());
    return roots;
}

void KeepAcrossScenes(SceneObject* object) {
    if (!object || object->IsTemplate()) return;
    if (object->Parent()) {
        Log::Warning("[" + object->NameText() + "] only a root object can be kept across scenes");
        return;
    }
    // An object that is in no scene is left as it is.
    if (!object->Scene()) return;
    Life::Detach(object);
    Life::Attach(object, nullptr, nullptr);
}

SceneObject* NewObject(std::string_view name, SceneObject* parent) {
    SceneObject* object = Life::Make(name);
    Life::Attach(object, parent, parent ? nullptr : ActiveScene());
    // Below a template the object becomes part of it and is not woken; below an inactive parent it
    // is only attached and stays asleep.
    if (parent && parent->IsTemplate()) {
        Life::MakeTemplate(object);
    } else if (!parent || parent->ActiveInHierarchy()) {
        Life::Wake(object);
    }
    return object;
}

// --- Copies ----------------------------------------------------------------------------------------------------------

namespace {
template <class F>
SceneObject* PutInto(SceneObject* copy, SceneObject* parent, F&& pose) {
    Life::Attach(copy, parent, parent ? nullptr : ActiveScene());
    // The pose is set after attaching and before waking, so hooks already see the copy in its
    // final place.
    pose();
    if (parent && parent->IsTemplate()) {
        Life::MakeTemplate(copy);
    } else if (!parent || parent->ActiveInHierarchy()) {
        Life::Wake(copy);
    }
    return copy;
}
}  // namespace

SceneObject* Instantiate(const SceneObject* source, SceneObject* parent) {
    if (!source) {
        Log::Error("Nothing to make a copy of");
        return nullptr;
    }
    return PutInto(Copier::CopyTree(source), parent, [] {});
}

SceneObject* Instantiate(const SceneObject* source, Vector3 position, Quaternion rotation, SceneObject* parent) {
    if (!source) {
        Log::Error("Nothing to make a copy of");
        return nullptr;
    }
    SceneObject* copy = Copier::CopyTree(source);
    return PutInto(copy, parent, [&] {
        copy->SetPosition(position);
        copy->SetRotation(rotation);
    });
}

Component* InstantiateComponent(const Component* source, SceneObject* parent) {
    if (!source) {
        Log::Error("Nothing to make a copy of");
        return nullptr;
    }
    Component* twin = nullptr;
    // The component's whole object is copied, not the component alone; twin receives the
    // counterpart of source inside that copy.
    PutInto(Copier::CopyTree(source->Host(), source, &twin), parent, [] {});
    return twin;
}

// --- Looking things up -----------------------------------------------------------------------------------------------

SceneObject* Find(std::string_view path) {
    const std::size_t slash = path.find('/');
    // For "Ship/Deck/Door" the first part is "Ship", which may match at any depth; "Deck/Door" is
    // then looked up from that object. Without a slash the whole path is the first part.
    const std::string_view first = path.substr(0, slash);
    const std::function<SceneObject*(SceneObject*)> search = [&](SceneObject* object) -> SceneObject* {
        if (!object->ActiveInHierarchy()) return nullptr;
        if (object->NameText() == first) {
            SceneObject* found = slash == std::string_view::npos ? object : object->Find(path.substr(slash + 1));
            // A match whose remaining path leads nowhere does not end the search: its children and
            // the later roots are still tried.
            if (found && found->ActiveInHierarchy()) return found;
        }
        for (SceneObject* child : object->Children()) {
            if (SceneObject* found = search(child)) return found;
        }
        return nullptr;
    };
    for (SceneObject* root : AllRoots()) {
        if (SceneObject* found = search(root)) return found;
    }
    return nullptr;
}

std::vector<SceneObject*> FindAllByTag(std::string_view tag) {
    std::vector<SceneObject*> found;
    // Parents are added before their children, so the front element that FindByTag takes is the
    // first in hierarchy order. An inactive object hides its whole subtree.
    const std::function<void(SceneObject*)> search = [&](SceneObject* object) {
        if (!object->ActiveInHierarchy()) return;
        if (object->Tag() == tag) found.push_back(object);
        for (SceneObject* child : object->Children()) search(child);
    };
    for (SceneObject* root : AllRoots()) search(root);
    return found;
}

SceneObject* FindByTag(std::string_view tag) {
    const auto found = FindAllByTag(tag);
    return found.empty() ? nullptr : found.front();
}

// --- Calls by name ---------------------------------------------------------------------------------------------------

namespace {

const Operation* OperationOf(const Component* component, std::string_view name) {
    return component->Class().FindOperation(name);
}

template <class Call>
void SendTo(SceneObject* object, std::string_view operation, Call&& call) {
    if (!object) return;
    // A copy, because a called operation may add or remove components. One that an earlier call
    // destroyed is passed over by the IsAlive test.
    const std::vector<Component*> components = object->Components();
    for (Component* component : components) {
        if (const Operation* found = OperationOf(component, operation); found && component->IsAlive()) {
            Guarded(component, [&] { call(component, *found); });
        }
    }
}

}  // namespace

void Send(SceneObject* object, std::string_view operation) {
    SendTo(object, operation, [](Component* component, const Operation& found) {
        // Operations that take an argument are passed over here.
        if (!found.argument) found.call(static_cast<Object*>(component), nullptr, nullptr);
    });
}

void Send(SceneObject* object, std::string_view operation, const std::string& argument) {
    SendTo(object, operation, [&](Component* component, const Operation& found) {
        if (!found.argument) {
            found.call(static_cast<Object*>(component), nullptr, nullptr);
            return;
        }
        const TypeInfo& type = found.argument();
        // The argument's type is known only at run time, so its TypeInfo makes the value and also
        // destroys it when this call is left.
        const std::unique_ptr<void, void (*)(void*)> value(type.create(), type.destroy);
        // With false as its last argument, parse reports bad input as a discarded value instead of
        // throwing. The argument 12 is read as a number for a numeric parameter but stays the text
        // "12" for Kind::Text, while hello does not parse and is handed on as a JSON string.
        Json json = Json::parse(argument, nullptr, false);
        ReadValue(value.get(), type, type.kind == Kind::Text || json.is_discarded() ? Json(argument) : json);
        found.call(static_cast<Object*>(component), value.get(), nullptr);
    });
}

}  // namespace Engine

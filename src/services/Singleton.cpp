/*
 * Keeps track of the one object of each manager class. Find looks in the scenes and makes the
 * object if needed, while Register and Unregister follow its creation and destruction. A reset
 * clears every record.
 */
#include "services/Singleton.h"

#include <stdexcept>

#include "engine/Game.h"
#include "engine/objects/Scene.h"

namespace {

// Records are static objects in different source files, constructed in no fixed order, so the list
// is made on first use. It is never freed and so outlasts them all.
std::vector<SingletonInstance*>& AllInstances() {
    static auto* const instances = new std::vector<SingletonInstance*>();
    return *instances;
}
const Engine::Game::Reset forgetsInstances([] {
    for (SingletonInstance* one : AllInstances()) one->Reset();
});

}  // namespace

SingletonInstance::SingletonInstance() {
    AllInstances().push_back(this);
}

Engine::Component* SingletonInstance::Find(const Engine::ClassInfo& type) {
    // After the instance was destroyed this gives null, so a late request doesn't create a new
    // object.
    if (instance || appIsQuitting) return instance;

    std::vector<Engine::Component*> found;
    for (Engine::Component* component : Engine::FindAll<Engine::Component>()) {
        if (Engine::IsA(*component, type)) found.push_back(component);
    }
    if (found.size() > 1) throw std::logic_error("There are more than one instance of a " + type.name);
    if (!found.empty()) {
        instance = found.front();
    } else if (!type.IsAbstract()) {
        Engine::Component* made = Engine::NewObject(type.name)->AddComponent(type);
        instance = made;
    }
    return instance;
}

void SingletonInstance::Register(Engine::Component* component) {
    if (instance == component) return;
    if (instance) {
        // The second object goes as a whole, with its other components.
        Engine::Destroy(component->Host());
        return;
    }
    instance = component;
    if (!component->Host()->Parent()) Engine::KeepAcrossScenes(component->Host());
}

void SingletonInstance::Unregister(Engine::Component* component) {
    if (instance != component) return;
    appIsQuitting = true;
    instance = nullptr;
}

void SingletonInstance::Reset() {
    instance = nullptr;
    appIsQuitting = false;
}

/*
 * Finds, makes and remembers the one object of a singleton class, for the Singleton template and
 * for a second framework, whose own Find stands at the end. Both versions of Find answer from the
 * remembered instance if they can, then search the loaded scenes, and make an object last. Exists
 * takes a similar way but never makes one. The states of the first framework enter themselves in a
 * shared list when they are constructed, and a game reset walks that list to clear them.
 */
#include "core/Singleton.h"

#include <set>
#include <stdexcept>

#include "core/CorvidworksSingleton.h"
#include "core/Debug.h"
#include "engine/Game.h"
#include "engine/Time.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"
#include "engine/system/Log.h"

namespace Gemvale::Core::Utils {

namespace {

// Made on first use and never freed, because the states are static members of class templates:
// they are constructed in no fixed order, perhaps before the statics of this file.
std::vector<SingletonState*>& AllStates() {
    static auto* const states = new std::vector<SingletonState*>();
    return *states;
}
const Engine::Game::Reset forgetsSingletons([] {
    for (SingletonState* state : AllStates()) state->Reset();
});

// Switched-off ones count: the tile input switches its own object off.
std::vector<Engine::Component*> InLoadedScenes(const Engine::ClassInfo& type) {
    std::vector<Engine::Component*> found;
    for (Engine::Component* component : Engine::FindAll<Engine::Component>(true)) {
        if (Engine::IsA(*component, type)) found.push_back(component);
    }
    return found;
}

// While a scene is replaced by itself both are listed, and a new object would be lost with the old one.
bool IsPossibleInvalidUsing() {
    std::set<std::string_view> names;
    for (const Engine::Scene* scene : Engine::Scenes()) {
        if (!names.insert(scene->Name()).second) return true;
    }
    return false;
}

std::string QuitWarning(const Engine::ClassInfo& type) {
    return "[Singleton] Instance '" + type.name +
           "' already destroyed on application quit. Won't create again - returning null.";
}

std::logic_error SeveralError(const Engine::ClassInfo& type) {
    return std::logic_error("[Singleton] " + type.shortName +
                            "  Something went really wrong - there should never be more than 1 singleton! Reopenning "
                            "the scene might fix it.");
}

Engine::Component* Make(const Engine::ClassInfo& type, const std::string& folder) {
    Engine::SceneObject* source = Engine::LoadTemplate(folder + type.shortName);
    Engine::SceneObject* object = source ? Engine::Instantiate(source) : Engine::NewObject(type.shortName);
    object->SetName(type.shortName);
    // A template may carry a derived class, which also fits. An abstract class can't be added, so
    // it gives null unless its template brings such a component.
    for (Engine::Component* component : object->Components()) {
        if (Engine::IsA(*component, type)) return component;
    }
    return type.IsAbstract() ? nullptr : object->AddComponent(type);
}

}  // namespace

SingletonState::SingletonState() {
    AllStates().push_back(this);
}

Engine::Component* SingletonState::Find(const Engine::ClassInfo& type) {
    if (disallowToCreate) {
        Debug::LogWarning(QuitWarning(type));
        return nullptr;
    }
    if (instance) return instance;
    if (IsPossibleInvalidUsing()) {
        Debug::LogError("[Singleton] Possible singleton ", type.shortName,
                        " wrong using when quit scene and trying to access to destroyed Instance. Use IsInstanceValid "
                        "checking");
        return nullptr;
    }
    const auto found = InLoadedScenes(type);
    // The instance stays empty when this throws, so the next call searches and throws again.
    if (found.size() > 1) {
        Debug::LogError(found.size());
        throw SeveralError(type);
    }
    instance = found.empty() ? Make(type, "Singletons/") : found.front();
    return instance;
}

bool SingletonState::Exists(const Engine::ClassInfo& type) {
    if (disallowToCreate) return false;
    if (instance) return true;
    if (IsPossibleInvalidUsing()) return false;  // what is still there has said goodbye, and Find gives none
    // Many ask this while a level is torn down: one search in a frame is enough.
    if (lastTimeExistenceCheck < Engine::Time::Now()) {
        lastTimeExistenceCheck = Engine::Time::Now();
        exist = !InLoadedScenes(type).empty();
    }
    return exist;
}

void SingletonState::Reset() {
    instance = nullptr;
    // Without this, Find would go on giving null in the game that follows a quit.
    disallowToCreate = false;
    lastTimeExistenceCheck = -99999;
    exist = false;
}

}  // namespace Gemvale::Core::Utils

Engine::Component* Corvidworks::Core::Utils::SingletonState::Find(const Engine::ClassInfo& type) {
    using namespace Gemvale::Core::Utils;
    if (disallowToCreate) {
        Engine::Log::Warning(QuitWarning(type));
        return nullptr;
    }
    if (instance) return instance;
    const auto found = InLoadedScenes(type);
    // Stored before the check for several, unlike above: the call that finds two throws, but a
    // later one returns the first of them.
    instance = found.empty() ? Make(type, "Singleton/") : found.front();
    if (found.size() > 1) throw SeveralError(type);
    return instance;
}

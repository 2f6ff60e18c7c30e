#pragma once

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Utils {

// What a singleton class knows of its one object.
class SingletonState {
public:
    SingletonState();

    // The object in the loaded scenes, else a copy of the template "Singletons/" + class name, else a new one.
    // None when the game is quitting or a scene is being replaced by itself. Throws when there are several.
    Engine::Component* Find(const Engine::ClassInfo& type);
    bool Exists(const Engine::ClassInfo& type);
    void Reset();

    Engine::Ref<Engine::Component> instance;
    bool disallowToCreate = false;

private:
    float lastTimeExistenceCheck = -99999;
    bool exist = false;
};

// Base of the framework's managers, of which a level has exactly one: Match3BoardGameLogic::Instance(). Asking makes it
// when there is none, so whoever only wants to say goodbye asks Existing().
template <class T>
class Singleton : public Engine::Component {
public:
    static constexpr const char* SINGLETON_RESOURCES_FOLDER = "Singletons/";

    static T* Instance() {
        // The first cast alone answers nearly every call.
        if (Engine::Component* known = state.disallowToCreate ? nullptr : state.instance) return static_cast<T*>(known);
        return static_cast<T*>(state.Find(Engine::ClassOf<T>()));
    }
    template <class M>
    static M* GetInstance() {
        return dynamic_cast<M*>(Instance());
    }
    // These never make anything.
    static bool IsInstanceValid() { return state.Exists(Engine::ClassOf<T>()); }
    static T* Existing() { return IsInstanceValid() ? Instance() : nullptr; }
    static bool AppIsQuitting() { return state.disallowToCreate; }
    static void Preload() { Instance(); }

    // Called when the application quits, while other singletons can still be reached.
    Engine::Action OnBeforeApplicationQuit;

    // Who overrides these calls them first.
    void OnDestroy() override { state.instance = nullptr; }
    void OnApplicationQuit() override {
        OnBeforeApplicationQuit();
        state.disallowToCreate = true;
    }

private:
    static inline SingletonState state;

    BOOST_DESCRIBE_CLASS(Singleton, (Engine::Component), (), (), ())
};

}  // namespace Gemvale::Core::Utils

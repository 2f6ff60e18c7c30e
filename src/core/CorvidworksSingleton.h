#pragma once

#include "core/Singleton.h"

namespace Corvidworks::Core::Utils {

class SingletonState : public Gemvale::Core::Utils::SingletonState {
public:
    Engine::Component* Find(const Engine::ClassInfo& type);
};

// A singleton for managers outside the match-3 framework. Its template lies in "Singleton/", it always warns aloud, and
// it can be reached while a scene is replaced by itself.
template <class T>
class Singleton : public Engine::Component {
public:
    static T* Instance() { return static_cast<T*>(state.Find(Engine::ClassOf<T>())); }
    template <class M>
    static M* GetInstance() {
        return dynamic_cast<M*>(Instance());
    }
    static bool IsInstanceValid() { return state.Exists(Engine::ClassOf<T>()); }
    static bool AppIsQuitting() { return state.disallowToCreate; }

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

}  // namespace Corvidworks::Core::Utils

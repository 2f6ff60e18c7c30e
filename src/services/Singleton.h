#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// What a manager's class knows of its one object.
class SingletonInstance {
public:
    SingletonInstance();

    Engine::Component* Find(const Engine::ClassInfo& type);
    void Register(Engine::Component* component);
    void Unregister(Engine::Component* component);
    void Reset();

    Engine::Ref<Engine::Component> instance;
    bool appIsQuitting = false;
};

// Base of the game's own managers that live across scenes; the match-3 framework has one of its own. Asking for the
// instance makes it when the scenes hold none. One on a root object stays for the run, and a later scene's copy ends
// itself; one below another object ends with its scene, and the next scene's takes its place.
template <class T>
class Singleton : public Engine::Component {
public:
    // None for an abstract class that no scene brings, and after the instance was destroyed. Throws when the scenes
    // hold several.
    static T* Instance() {
        // The cast alone answers nearly every call.
        if (Engine::Component* known = state.instance) return static_cast<T*>(known);
        return static_cast<T*>(state.Find(Engine::ClassOf<T>()));
    }
    // Stays false once an instance was destroyed, whoever came after it.
    static bool IsInstanceValid() { return !state.appIsQuitting; }

    // Who overrides these calls them first.
    void OnCreate() override { state.Register(this); }
    void OnDestroy() override { state.Unregister(this); }

private:
    static inline SingletonInstance state;

    BOOST_DESCRIBE_CLASS(Singleton, (Engine::Component), (), (), ())
};

#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// Stands beside the one manager of its scene and makes it known to everybody while the scene lasts.
class SceneSingletonManager : public Engine::Component {
public:
    class SceneSingletonBase : public Engine::Component {
    public:
        // Makes this the instance of its class, or leaves the class without one.
        virtual void SetAsInstance(bool /*known*/) {}

        BOOST_DESCRIBE_CLASS(SceneSingletonBase, (Engine::Component), (), (), ())
    };

    void OnCreate() override;
    void OnDestroy() override;

    BOOST_DESCRIBE_CLASS(SceneSingletonManager, (Engine::Component), (), (), ())
};

// Base of managers that belong to one scene: its state machine, its tutorials.
template <class T>
class SceneSingleton : public SceneSingletonManager::SceneSingletonBase {
public:
    static T* Instance() { return static_cast<T*>(static_cast<Engine::Component*>(instance)); }
    static void SetInstance(T* value) { instance = value; }

    void SetAsInstance(bool known) override { SetInstance(known ? static_cast<T*>(this) : nullptr); }

private:
    static inline Engine::Ref<Engine::Component> instance;

    BOOST_DESCRIBE_CLASS(SceneSingleton, (SceneSingletonManager::SceneSingletonBase), (), (), ())
};

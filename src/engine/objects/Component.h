#pragma once

#include <vector>

#include "engine/objects/Object.h"

namespace Engine {

class SceneObject;

// Something that a scene object does or is. The engine calls the hooks; they are public so that it can tell which ones
// a class has.
class Component : public Object {
public:
    // It stands on its object now; its members are not read or copied yet. The only hook that templates have too.
    virtual void OnAttach() {}
    // In order of a component's life. OnCreate and OnEnable run inside Instantiate, AddComponent or SetActive when the
    // object is active in its hierarchy, else at its first activation; OnStart comes once, before its first frame.
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnFixedUpdate() {}
    virtual void OnUpdate() {}
    virtual void OnLateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    virtual void OnApplicationPause(bool /*paused*/) {}
    virtual void OnApplicationQuit() {}

    // The scene object that this component stands on. Readable in every hook.
    SceneObject* Host() const { return host; }
    std::string Name() const override;

    bool Enabled() const { return enabledSwitch; }
    void SetEnabled(bool value);
    // Enabled and active in its hierarchy.
    bool ActiveAndEnabled() const;

    // The same look-ups as on the scene object.
    template <class T>
    T* Get() const;
    template <class T>
    std::vector<T*> GetAll() const;
    template <class T>
    T* GetInChildren(bool includeInactive = false) const;
    template <class T>
    std::vector<T*> GetAllInChildren(bool includeInactive = false) const;
    template <class T>
    T* GetInParents() const;

private:
    friend class SceneObject;
    friend class Life;
    friend class Copier;
    friend class RoutineRun;
    friend void StopAllRoutines(Component*);

    SceneObject* host = nullptr;
    bool enabledSwitch = true;
    bool created = false;
    bool enabled = false;  // OnEnable has run, OnDisable has not
    bool started = false;
    bool leaving = false;
    bool doomed = false;
    bool startQueued = false;
    std::uint8_t listed = 0;         // in which of the update lists it stands
    int order = 0;                   // its class's order number
    std::uint32_t sequence = 0;      // order of making
    std::uint32_t routineEpoch = 0;  // counts up when all its routines are stopped
};

}  // namespace Engine

#include "engine/objects/SceneObject.h"

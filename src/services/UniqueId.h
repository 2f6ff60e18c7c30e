#pragma once

#include <map>
#include <string>

#include "engine/objects/Component.h"

// Finds scene objects by the ids under which stories, tutorials and clips name them. Each scene has one, made on first
// use.
class UniqueIdManager : public Engine::Component {
public:
    static UniqueIdManager* Instance();
    static bool IsInstantiated();
    // The scene's object with this id, or its component; none when there is no such thing.
    static Engine::SceneObject* Find(const std::string& id) { return id.empty() ? nullptr : (*Instance())[id]; }
    template <class T>
    static T* Find(const std::string& id) {
        const Engine::SceneObject* object = Find(id);
        return object ? object->Get<T>() : nullptr;
    }

    // Inactive objects never registered themselves: they are looked for. None when no loaded object carries the id.
    Engine::SceneObject* operator[](const std::string& id);
    void Set(const std::string& id, Engine::SceneObject* object);
    void Remove(const std::string& id) { uniqueIds.erase(id); }

    void OnDestroy() override;

private:
    friend class UniqueId;
    std::map<std::string, Engine::Ref<Engine::SceneObject>> uniqueIds;

    BOOST_DESCRIBE_CLASS(UniqueIdManager, (Engine::Component), (), (), ())
};

// Gives its object an id.
class UniqueId : public Engine::Component {
public:
    std::string uniqueId;

    void OnCreate() override;
    void OnDestroy() override;

    BOOST_DESCRIBE_CLASS(UniqueId, (Engine::Component), (uniqueId), (), ())
};

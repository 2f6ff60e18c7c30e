/*
 * Keeps the templates and offers typed ways to fetch or copy them. The fetching methods give the
 * template's own component, so a change to the result changes what later copies are made from; the
 * Instantiate methods hand it to the engine and return the new copy. In a single look-up a miss
 * travels through as null, whether the name is unknown or the component is missing.
 */
#pragma once

#include "core/Framework.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"

namespace Gemvale::Core::Data {

// A list of templates from which a board is put together. Level files name the set and the template in it. Every
// look-up gives the first match, so order matters.
class BaseSet : public Engine::Asset {
public:
    // Slots may be empty; the look-ups skip them.
    std::vector<Engine::Ref<Engine::SceneObject>> prefabs;

    Engine::SceneObject* GetPrefab(const std::string& name) const { return GetPrefabByName(name); }
    Engine::SceneObject* GetPrefab(std::int64_t instanceId) const;
    Engine::SceneObject* GetPrefabByName(const std::string& name) const;
    Engine::SceneObject* GetPrefabById(const std::string& id) const;
    std::int64_t GetPrefabInstanceId(const std::string& name) const;
    // From which template of this set an object was made; empty when from none.
    virtual std::string GetPrefabId(const Engine::SceneObject* gameObject) const;
    std::vector<std::string> GetAllNames() const;

    template <class T>
    T* GetPrefabByName(const std::string& name) const {
        return ComponentOf<T>(GetPrefabByName(name));
    }
    template <class T>
    std::vector<T*> GetAllPrefabs() const {
        // Keeps the order of the list and leaves out templates without a T, so the result can be
        // shorter than prefabs, or empty.
        std::vector<T*> found;
        for (const auto& prefab : prefabs) {
            if (T* component = ComponentOf<T>(prefab)) found.push_back(component);
        }
        return found;
    }
    template <class T>
    T* GetFirstPrefab() const {
        const auto all = GetAllPrefabs<T>();
        return all.empty() ? nullptr : all.front();
    }

    template <class T>
    static T* InstantiateTransform(const T* prefab) {
        // Null is stopped here, so the methods below can pass on a failed look-up unchecked.
        return prefab ? Engine::Instantiate(prefab) : nullptr;
    }
    template <class T>
    T* InstantiatePrefab(const std::string& name) const {
        return InstantiateTransform(GetPrefabByName<T>(name));
    }
    template <class T>
    T* InstantiatePrefab(std::int64_t instanceId) const {
        return InstantiateTransform(ComponentOf<T>(GetPrefab(instanceId)));
    }
    template <class T>
    T* InstantiatePrefabById(const std::string& id) const {
        return InstantiateTransform(ComponentOf<T>(GetPrefabById(id)));
    }
    template <class T>
    T* InstantiateFirstPrefab() const {
        return InstantiateTransform(GetFirstPrefab<T>());
    }

protected:
    template <class T>
    static T* ComponentOf(const Engine::SceneObject* prefab) {
        // Takes null as well, so that the result of a look-up can go straight in.
        return prefab ? prefab->Get<T>() : nullptr;
    }
    std::string IdByFirstComponent(const Engine::SceneObject* gameObject) const;

private:
    BOOST_DESCRIBE_CLASS(BaseSet, (Engine::Asset), (prefabs), (), ())
};

}  // namespace Gemvale::Core::Data

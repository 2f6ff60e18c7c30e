/*
 * Finds templates in a set by name, instance id or text id. The look-ups run through FirstOf,
 * which passes over empty slots and gives null when nothing fits. The text id ties an object back
 * to its template, by its name or, failing that, by its first game component.
 */
#include "board/grid/BaseSet.h"

#include "engine/register/Register.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(BaseSet)

using Engine::SceneObject;

namespace {

// The class of the first component that the game itself brought.
std::string FirstComponentOf(const SceneObject* gameObject) {
    for (const Engine::Component* component : gameObject->Components()) {
        if (!component->Class().isEngineType) return component->Class().shortName;
    }
    return {};
}

template <class F>
SceneObject* FirstOf(const std::vector<Engine::Ref<SceneObject>>& prefabs, F fits) {
    for (const auto& prefab : prefabs) {
        if (prefab && fits(static_cast<SceneObject*>(prefab))) return prefab;
    }
    return nullptr;
}

}  // namespace

SceneObject* BaseSet::GetPrefabByName(const std::string& name) const {
    return FirstOf(prefabs, [&](const SceneObject* prefab) { return prefab->NameText() == name; });
}

SceneObject* BaseSet::GetPrefab(std::int64_t instanceId) const {
    return FirstOf(prefabs, [&](const SceneObject* prefab) { return prefab->InstanceId() == instanceId; });
}

SceneObject* BaseSet::GetPrefabById(const std::string& id) const {
    // Asks the virtual GetPrefabId, so a derived set with ids of its own changes this look-up too.
    // In this class a template's id is its own name.
    return FirstOf(prefabs, [&](const SceneObject* prefab) { return GetPrefabId(prefab) == id; });
}

std::int64_t BaseSet::GetPrefabInstanceId(const std::string& name) const {
    const SceneObject* prefab = GetPrefabByName(name);
    // 0 stands for no such template.
    return prefab ? prefab->InstanceId() : 0;
}

std::string BaseSet::GetPrefabId(const SceneObject* gameObject) const {
    return GetPrefabByName(gameObject->NameText()) ? gameObject->NameText() : IdByFirstComponent(gameObject);
}

std::string BaseSet::IdByFirstComponent(const SceneObject* gameObject) const {
    const std::string type = FirstComponentOf(gameObject);
    // An object under an unknown name whose first game component is a Foo gets the id Foo,
    // provided that some template's first game component is also a Foo.
    const bool known =
        !type.empty() && FirstOf(prefabs, [&](const SceneObject* prefab) { return FirstComponentOf(prefab) == type; });
    return known ? type : std::string();
}

std::vector<std::string> BaseSet::GetAllNames() const {
    std::vector<std::string> names;
    for (const auto& prefab : prefabs) {
        if (prefab) names.push_back(prefab->NameText());
    }
    return names;
}

}  // namespace Gemvale::Core::Data

/*
 * Keeps a map from ids to scene objects, which the id components fill and clear as they are
 * created and destroyed. A lookup that misses the map searches the scene and stores what it finds.
 */
#include "services/UniqueId.h"

#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "services/PellwynTools.h"

REGISTER_CLASS(UniqueIdManager)
REGISTER_CLASS(UniqueId, .Single())

namespace {

Engine::Ref<UniqueIdManager> instance;

}  // namespace

UniqueIdManager* UniqueIdManager::Instance() {
    if (!instance) instance = Engine::NewObject("UniqueIdsManager")->AddComponent<UniqueIdManager>();
    return instance;
}

bool UniqueIdManager::IsInstantiated() {
    return bool(instance);
}

void UniqueIdManager::OnDestroy() {
    // A manager that is not the current one must not clear the reference.
    if (instance == this) instance = nullptr;
}

Engine::SceneObject* UniqueIdManager::operator[](const std::string& id) {
    // An entry whose object is gone counts as a miss and leads to the search.
    if (const auto found = uniqueIds.find(id); found != uniqueIds.end() && found->second) return found->second;
    for (const UniqueId* one : PellwynTools::FindObjectsOfTypeInScene<UniqueId>()) {
        if (one->uniqueId != id) continue;
        Set(id, one->Host());
        return one->Host();
    }
    return nullptr;
}

void UniqueIdManager::Set(const std::string& id, Engine::SceneObject* object) {
    if (id.empty()) {
        Engine::Log::Warning("Empty unique id");
        return;
    }
    uniqueIds[id] = object;
}

void UniqueId::OnCreate() {
    if (uniqueId.empty()) uniqueId = Engine::Random::Guid();
    UniqueIdManager::Instance()->Set(uniqueId, Host());
}

void UniqueId::OnDestroy() {
    // Instance() would make a new manager here, even while the scene is being torn down.
    if (!instance) return;
    const auto found = instance->uniqueIds.find(uniqueId);
    // Set lets the latest object win an id, so the entry may belong to another by now.
    if (found != instance->uniqueIds.end() && found->second == Host()) instance->Remove(uniqueId);
}

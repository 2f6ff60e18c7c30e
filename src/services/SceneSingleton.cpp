#include "services/SceneSingleton.h"

// Before all others of its scene, so that they find the manager in their own OnCreate.
REGISTER_CLASS(SceneSingletonManager, .Order(-1000).Single())
REGISTER_CLASS(SceneSingletonManager::SceneSingletonBase, .As("SceneSingletonManager+SceneSingletonBase"))

void SceneSingletonManager::OnCreate() {
    if (auto* singleton = Get<SceneSingletonBase>()) singleton->SetAsInstance(true);
}

void SceneSingletonManager::OnDestroy() {
    if (auto* singleton = Get<SceneSingletonBase>()) singleton->SetAsInstance(false);
}

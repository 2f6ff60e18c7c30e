/*
 * Changes the scene in a single call: a node looks up its target, acts if it is there, and the
 * shared PlayImp then reports that it is done.
 */
#include "story/nodes/ObjectNodes.h"

#include "engine/objects/Scene.h"
#include "engine/system/Log.h"
#include "services/UniqueId.h"
#include "story/items/MaterialSwapper.h"

REGISTER_CLASS(InstantActionNode)
REGISTER_CLASS(SetObjectStatusNode)
REGISTER_CLASS(SwapMaterialsNode)
REGISTER_CLASS(DestroyObjectNode)
REGISTER_CLASS(InstantiatePrefabNode)

void InstantActionNode::PlayImp(Engine::Action onComplete) {
    // The change comes before onComplete, so that what follows in the sequence already finds the
    // scene changed.
    PlayInstantlyImp();
    onComplete();
}

void SetObjectStatusNode::PlayInstantlyImp() {
    if (auto* object = UniqueIdManager::Find(objectRefId)) object->SetActive(enabled);
}

void SwapMaterialsNode::PlayInstantlyImp() {
    if (auto* swapper = UniqueIdManager::Find<MaterialSwapper>(componentRef)) swapper->Swap();
}

void DestroyObjectNode::PlayInstantlyImp() {
    if (auto* object = UniqueIdManager::Find(objectRefId)) Engine::Destroy(object);
}

void InstantiatePrefabNode::PlayInstantlyImp() {
    const Engine::SceneObject* prefab = Prefab();
    if (!prefab) {
        // A missing template is logged and nothing more: PlayImp still completes, and the sequence
        // doesn't hang.
        Engine::Log::Error("INSTANTIATE PREFAB NODE: Prefab not found");
    } else if (overridePos) {
        Engine::Instantiate(prefab, worldPos, worldRot);
    } else {
        Engine::Instantiate(prefab);
    }
}

#pragma once

#include <string>

#include "engine/Math.h"
#include "sequences/SequenceBaseNode.h"
#include "services/bundles/BundleAssets.h"

// A change of the scene that takes no time, and is made again when the day is replayed. Objects are named by their
// unique ids; one that isn't there is passed over.
class InstantActionNode : public SequenceBaseNode {
protected:
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(InstantActionNode, (SequenceBaseNode), (), (), ())
};

// Switches an object on or off.
class SetObjectStatusNode : public InstantActionNode {
public:
    std::string objectRefId;
    bool enabled = false;

private:
    void PlayInstantlyImp() override;

    BOOST_DESCRIBE_CLASS(SetObjectStatusNode, (InstantActionNode), (objectRefId, enabled), (), ())
};

// Lets an object's MaterialSwapper do its work.
class SwapMaterialsNode : public InstantActionNode {
public:
    std::string componentRef;

private:
    void PlayInstantlyImp() override;

    BOOST_DESCRIBE_CLASS(SwapMaterialsNode, (InstantActionNode), (componentRef), (), ())
};

// Takes an object off the map for the rest of the day.
class DestroyObjectNode : public InstantActionNode {
public:
    std::string description;  // for people
    std::string objectRefId;

private:
    void PlayInstantlyImp() override;

    BOOST_DESCRIBE_CLASS(DestroyObjectNode, (InstantActionNode), (description, objectRefId), (), ())
};

// Puts a copy of a template into the scene: where the template stands, unless another place is given.
class InstantiatePrefabNode : public InstantActionNode {
public:
    AssetBundleAssetReference prefabRef;
    bool overridePos = false;
    Engine::Vector3 worldPos{0, 0, 0};
    Engine::Quaternion worldRot{1, 0, 0, 0};

    Engine::SceneObject* Prefab() const { return LoadReferenced<Engine::SceneObject>(prefabRef); }

private:
    void PlayInstantlyImp() override;

    BOOST_DESCRIBE_CLASS(InstantiatePrefabNode, (InstantActionNode), (prefabRef, overridePos, worldPos, worldRot), (),
                         ())
};

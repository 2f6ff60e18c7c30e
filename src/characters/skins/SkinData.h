#pragma once

#include <string>
#include <vector>

#include "flow/dialogs/DialogSpeaker.h"
#include "services/bundles/BundleAssets.h"

namespace Engine {
class Sprite;
}

// An outfit: the body that wears it on the map, and the portraits that show it.
class SkinData : public PersistentDataObject {
public:
    // The portrait in this outfit for one of the named expressions.
    struct ExpressionData {
        Engine::Ref<ExpressionIdentifier> identifier;
        AssetBundleAssetReference expressionRef;  // a sprite or a template
        AssetBundleAssetReference eyesShutRef;    // cover a sprite's eyes and mouth, while it blinks and talks
        AssetBundleAssetReference mouthOpenRef;

        Engine::Sprite* ExpresionSprite() const;
        Engine::Object* ExpressionObj() const;
        Engine::SceneObject* InstantiateExpression() const;

        BOOST_DESCRIBE_CLASS(ExpressionData, (), (identifier, expressionRef, eyesShutRef, mouthOpenRef), (), ())
    };

    AssetBundleAssetReference skinPrefabRef;
    std::vector<ExpressionData> expressionsData;  // the usual face first

    Engine::SceneObject* SkinPrefab() const;

    // For a face that it lacks, or none, these give its first.
    Engine::Sprite* GetExpression(const ExpressionIdentifier* id) const;
    Engine::SceneObject* InstantiateExpression(const ExpressionIdentifier* id) const;
    Engine::SceneObject* InstantiateDefaultExpression() const;

    ExpressionIdentifier* FindExpressionId(const std::string& persistendId) const;

    BOOST_DESCRIBE_CLASS(SkinData, (PersistentDataObject), (skinPrefabRef, expressionsData), (), ())
};

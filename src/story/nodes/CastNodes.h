#pragma once

#include "sequences/SequenceBaseNode.h"
#include "services/bundles/BundleAssets.h"

// Says who keeps the player company in the popups from now on, and with which face. An empty reference means nobody.
class GameSetCompanionNode : public SequenceBaseNode {
public:
    AssetBundleAssetReference mainCompanion;
    AssetBundleAssetReference mainCompanionExpression;
    AssetBundleAssetReference secondaryCompanion;
    AssetBundleAssetReference secondaryCompanionExpression;

private:
    void PlayImp(Engine::Action onComplete) override;
    void PlayInstantlyImp() override { SimulateImp(); }
    void SimulateImp() override;
    void SetCompanions() const;

    BOOST_DESCRIBE_CLASS(GameSetCompanionNode, (SequenceBaseNode),
                         (mainCompanion, mainCompanionExpression, secondaryCompanion, secondaryCompanionExpression), (),
                         ())
};

// Somebody takes the chapter's photograph, and the player looks at it.
class DayPhotoNode : public SequenceBaseNode {
public:
    AssetBundleAssetReference characterRef;

private:
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(DayPhotoNode, (SequenceBaseNode), (characterRef), (), ())
};

// The player names the piglet.
class NamePiggyNode : public SequenceBaseNode {
public:
    AssetBundleAssetReference characterRef;

private:
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(NamePiggyNode, (SequenceBaseNode), (characterRef), (), ())
};

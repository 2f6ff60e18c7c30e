#pragma once

#include "sequences/SequenceBaseGraph.h"
#include "services/bundles/BundleAssets.h"

// Plays a mini-game in the map's panel, and completes when that has gone again. A replay passes over it.
class MiniGameNode : public SequenceBaseNode {
public:
    AssetBundleAssetReference prefabReference;
    Engine::Ref<SequenceGraph> minigameIntro;
    Engine::Ref<SequenceGraph> minigameOutro;

protected:
    void PlayImp(Engine::Action onComplete) override;

private:
    void Report(const std::string& game, bool skipped) const;

    BOOST_DESCRIBE_CLASS(MiniGameNode, (SequenceBaseNode), (prefabReference, minigameIntro, minigameOutro), (), ())
};

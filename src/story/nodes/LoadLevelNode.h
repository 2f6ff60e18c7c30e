#pragma once

#include "sequences/SequenceBaseNode.h"

// Holds the day up until a level is won, and sends the player there whenever the map finds it open. It belongs in a
// day's graph, not in a cut-scene.
class LoadLevelNode : public SequenceBaseNode {
public:
    int requiredLevel = 1;

private:
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(LoadLevelNode, (SequenceBaseNode), (requiredLevel), (), ())
};

#pragma once

#include <string>

#include "sequences/SequenceBaseNode.h"

// Covers the map with a text for two seconds, and ends when the curtain is gone again.
class CurtainInNode : public SequenceBaseNode {
public:
    std::string textId;

    float ImmediateDuration() override { return 2; }

private:
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(CurtainInNode, (SequenceBaseNode), (textId), (), ())
};

// The same for as long as the author wants.
class CurtainNode : public CurtainInNode {
public:
    float duration = 3;

    float ImmediateDuration() override { return duration; }

    BOOST_DESCRIBE_CLASS(CurtainNode, (CurtainInNode), (duration), (), ())
};

// Marks the end of what happens behind a curtain; the curtain leaves by itself.
class CurtainOutNode : public SequenceBaseNode {
    void PlayImp(Engine::Action onComplete) override { onComplete(); }

    BOOST_DESCRIBE_CLASS(CurtainOutNode, (SequenceBaseNode), (), (), ())
};

#pragma once

#include <string>

#include "sequences/SequenceBaseNode.h"

// Goes on by the variant that the player has chosen for an item: "output", "output2" or "output3".
class CustomizableItemBranches : public SequenceBaseNode {
public:
    std::string customizableItemRef;  // the unique id of its object

    std::span<const std::string_view> OutputPorts() const override;

protected:
    void PlayImp(Engine::Action onComplete) override;
    void IteratePorts(bool inputs, const Condition& continueCond) override;

private:
    bool instantPlaying = true;  // until it has been played, a replay follows all branches

    BOOST_DESCRIBE_CLASS(CustomizableItemBranches, (SequenceBaseNode), (customizableItemRef), (), ())
};

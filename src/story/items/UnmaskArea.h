#pragma once

#include <string>

#include "sequences/SequenceBaseNode.h"

class AreaMask;

// Lifts a mask from the map; the cut-scene goes on while it fades.
class UnmaskArea : public SequenceBaseNode {
public:
    std::string areaMask;  // the unique id of its object
    bool show = false;     // covers the area again instead

    float ImmediateDuration() override { return 1; }
    AreaMask* GetAreaMask() const;
    void Unmask(bool animated);

protected:
    void PlayImp(Engine::Action onComplete) override;
    void PlayInstantlyImp() override { SimulateImp(); }
    void SimulateImp() override;

    BOOST_DESCRIBE_CLASS(UnmaskArea, (SequenceBaseNode), (areaMask, show), (), ())
};

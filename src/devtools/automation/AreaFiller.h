#pragma once

#include "engine/objects/Component.h"

// Repairs all items below its object at once, to look at an area as it will be.
class AreaFiller : public Engine::Component {
public:
    bool animated = false;

    // With this variant, or as near as an item has one; below 0 with any.
    void Fill(int fillOption);

    BOOST_DESCRIBE_CLASS(AreaFiller, (Engine::Component), (animated, Fill), (), ())
};

#pragma once

#include "engine/objects/Component.h"

// Marks the parts of a template that belong to the layer of tiles.
class TileLayer : public Engine::Component {
    BOOST_DESCRIBE_CLASS(TileLayer, (Engine::Component), (), (), ())
};

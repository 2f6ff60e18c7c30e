/*
 * Holds the tuning values for moving tiles as two assets, one for speed and one for stretch, whose
 * defaults DataController loads. Each field also stands in its class's Boost.Describe list, which
 * must be kept in step with the fields.
 */
#pragma once

#include <boost/describe/class.hpp>

#include "engine/content/Resources.h"
#include "engine/tween/Curve.h"

namespace Gemvale::Core::Data {

// How falling tiles gain speed.
class MoveDefinition : public Engine::Asset {
public:
    float maxSpeed = 13;
    float accelerationMax = 1;
    Engine::Curve accelerationCurve = Engine::Curve::Linear(0, 0, 1, 1);
    float accelerationCurveTime = 0.8f;

    BOOST_DESCRIBE_CLASS(MoveDefinition, (Engine::Asset),
                         (maxSpeed, accelerationMax, accelerationCurve, accelerationCurveTime), (), ())
};

// How far a moving tile stretches along its way.
class RendererMoveDefinition : public Engine::Asset {
public:
    // Both limits lie 0.05 from the normal size of 1, one below and one above.
    float minScale = 0.95f;
    float maxScale = 1.05f;
    float animTime = 0.25f;

    BOOST_DESCRIBE_CLASS(RendererMoveDefinition, (Engine::Asset), (minScale, maxScale, animTime), (), ())
};

}  // namespace Gemvale::Core::Data

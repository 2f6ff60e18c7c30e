#pragma once

#include <boost/describe/class.hpp>

#include "engine/objects/Component.h"

// The arms of a paper figure. From the front their parts lie between the body's; seen from behind, the sorting group on
// this object takes them all beyond the body, whatever a clip does with them.
class PaperArms : public Engine::Component {
public:
    void OnLateUpdate() override;

    BOOST_DESCRIBE_CLASS(PaperArms, (Engine::Component), (), (), ())
};

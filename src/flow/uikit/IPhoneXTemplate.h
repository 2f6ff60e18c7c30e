#pragma once

#include "engine/objects/Component.h"

// Names the object that shows an author where a notch would lie.
class IPhoneXTemplate : public Engine::Component {
public:
    Engine::Ref<Engine::SceneObject> templateObj;

    BOOST_DESCRIBE_CLASS(IPhoneXTemplate, (Engine::Component), (templateObj), (), ())
};

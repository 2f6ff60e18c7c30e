#pragma once

#include <string>

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"

// Covers the screen with a text for a while: "Three weeks later".
class UICurtain : public Engine::Component {
public:
    void Show(const std::string& textId, float duration, Engine::Action onFinish = {});

    BOOST_DESCRIBE_CLASS(UICurtain, (Engine::Component), (), (), ())
};

#pragma once

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"

// What a service needs of the game's progress bar.
class ProgressWidget : public Engine::Component {
public:
    virtual void SetProgress(bool animated, int current, int total, Engine::Action onComplete = {}) = 0;
    virtual float CachedRatio() const = 0;  // the last one that was set

    BOOST_DESCRIBE_CLASS(ProgressWidget, (Engine::Component), (), (), ())
};

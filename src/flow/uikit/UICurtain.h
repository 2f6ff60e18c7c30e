#pragma once

#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

// Covers the screen with a text for a while: "Three weeks later".
class UICurtain : public Engine::Component {
public:
    // Calls back when the screen is uncovered again; the callback may show the next curtain. One that is shown over
    // another takes its place, and both end together.
    void Show(const std::string& textId, float duration, Engine::Action onFinish = {});

private:
    void Hold(float duration);
    void OnHidden();

    std::vector<Engine::Action> waiting;  // one for each Show that hasn't ended
    Engine::RoutineHandle holding;

    BOOST_DESCRIBE_CLASS(UICurtain, (Engine::Component), (), (), ())
};

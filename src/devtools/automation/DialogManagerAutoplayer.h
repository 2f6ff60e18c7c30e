#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

class DialogManager;

// Leads on from every phrase a moment after it can be read, in whatever scene it is said.
class DialogManagerAutoplayer : public Engine::Component {
public:
    bool autoplay = false;  // only tells that a bot has asked for it
    float waitSeconds = 0.5f;

    void StartPolling();

    void OnCreate() override;
    void OnStart() override { StartPolling(); }

private:
    Engine::Routine Poll();
    void OnPhraseTextEnded();

    Engine::Ref<DialogManager> dialogManager;
    Engine::RoutineHandle pollCoroutine;

    BOOST_DESCRIBE_CLASS(DialogManagerAutoplayer, (Engine::Component), (autoplay, waitSeconds), (), ())
};

#pragma once

#include <string>

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

namespace Engine {
class StateMachine;
}

// Shows and hides a panel by the state machine on its object, whose triggers are named like the states that they lead
// to.
class UIAnimations : public Engine::Component {
public:
    static constexpr const char* SHOW_TRIGGER_NAME = "Show";
    static constexpr const char* HIDE_TRIGGER_NAME = "Hide";

    void PlayShowAnimation(Engine::Action onDone = {});
    void PlayHideAnimation(Engine::Action onDone = {});
    // Calls back when the state of this name has played; a later call takes the place of one that still waits.
    void PlayAnimation(const std::string& name, Engine::Action onDone = {});

    Engine::StateMachine* MyController() const;

private:
    std::string showEventSound;
    std::string hideEventSound;
    Engine::RoutineHandle notifyCoroutine;

    BOOST_DESCRIBE_CLASS(UIAnimations, (Engine::Component), (), (), (showEventSound, hideEventSound))
};

/*
 * Keeps the last trigger asked for in a frame and hands it to the state machine once, in
 * OnLateUpdate.
 */
#include "flow/popups/MainUIAnimations.h"

#include "engine/animation/StateMachine.h"
#include "engine/register/Register.h"

REGISTER_CLASS(MainUIAnimations)

void MainUIAnimations::OnLateUpdate() {
    if (!thisFrameTrigger) return;
    const std::string wanted = Engine::NameOf(*thisFrameTrigger);
    thisFrameTrigger.reset();
    auto* animator = Get<Engine::StateMachine>();
    if (!animator) return;
    // A trigger still waiting from an earlier frame would otherwise compete with this one.
    for (const char* trigger : {"ShowAll", "ShowOnlyTop", "ShowOnlyCoins", "ShowNothing"}) {
        animator->ResetTrigger(trigger);
    }
    animator->SetTrigger(wanted);
}

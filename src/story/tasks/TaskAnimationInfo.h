#pragma once

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"
#include "engine/tween/Tween.h"

// Flies a task's card into its slot, and back to where it came from when the next phrase has been read.
class TaskAnimationInfo : public Engine::Component {
public:
    // Cards of later slots come and go a little later.
    void ShowTask(int slot, Engine::Action whenLeaving, Engine::Action whenGone);
    // On its way out it is done at once; one that is still to be read stays.
    void Kill() { disappearTweener.Kill(); }

private:
    void OnPhraseDisplayed(bool skipped);

    float taskAnimInTime = 0.4f;
    Engine::Curve curveIn = Engine::Curve::Of(Engine::Ease::OutQuad);
    float animInDelay = 0.1f;
    float taskAnimOutTime = 0.4f;
    Engine::Curve curveOut = Engine::Curve::Of(Engine::Ease::InQuad);
    float animOutDelay = 0.1f;
    float skipExtraDelay = 2.5f;  // who skips the phrase still gets to read the card

    int displayIdx = 0;
    Engine::Vector3 originalLocalPos{0, 0, 0};
    Engine::Tween appearTweener;
    Engine::Tween disappearTweener;
    Engine::Action onStartHiding;
    Engine::Action onDone;

    BOOST_DESCRIBE_CLASS(TaskAnimationInfo, (Engine::Component), (), (),
                         (taskAnimInTime, curveIn, animInDelay, taskAnimOutTime, curveOut, animOutDelay,
                          skipExtraDelay))
};

#include "story/tasks/TaskAnimationInfo.h"

#include <utility>

#include "engine/animation/ClipPlayer.h"
#include "flow/dialogs/DialogManager.h"
#include "services/MonoBehaviorExtensions.h"

REGISTER_CLASS(TaskAnimationInfo)

void TaskAnimationInfo::ShowTask(int slot, Engine::Action whenLeaving, Engine::Action whenGone) {
    displayIdx = slot;
    disappearTweener.Kill();
    if (auto* dialogs = DialogManager::Instance()) {
        dialogs->OnPhraseDisplayed.Add(this, &TaskAnimationInfo::OnPhraseDisplayed);
    }
    onStartHiding = std::move(whenLeaving);
    onDone = std::move(whenGone);
    originalLocalPos = Host()->LocalPosition();

    const float delay = animInDelay * float(displayIdx + 1);
    appearTweener = Engine::MoveLocal(Host(), {0, 0, 0}, taskAnimInTime).SetDelay(delay).SetEase(curveIn);
    MonoBehaviorExtensions::DoAfterSeconds(this, delay, [this] {
        if (auto* clips = Get<Engine::ClipPlayer>()) clips->Play("TaskInfo-Enter");
    });
}

void TaskAnimationInfo::OnPhraseDisplayed(bool skipped) {
    DialogManager::Instance()->OnPhraseDisplayed.Remove(this, &TaskAnimationInfo::OnPhraseDisplayed);
    // A card that stays to be read after a skip has to arrive first.
    if (!skipped) appearTweener.Kill();
    std::exchange(onStartHiding, {})();
    disappearTweener = Engine::MoveLocal(Host(), originalLocalPos, taskAnimOutTime)
                           .SetDelay(animOutDelay * float(displayIdx) + (skipped ? skipExtraDelay : 0))
                           .SetEase(curveOut)
                           .OnKill({this, [this] { std::exchange(onDone, {})(); }});
}

/*
 * Runs a loading screen both ways through one helper, which logs the step, then plays a clip or
 * fades the canvas group, and hands on the caller's callback for the end. The content check passes
 * its callback on in the same manner. The tips are a separate component that hides its whole list
 * on creation, so that at start it only has to switch one on.
 */
#include "flow/scenes/PellwynTransition.h"

#include <nlohmann/json.hpp>

#include "engine/animation/ClipPlayer.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"
#include "engine/tween/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/bundles/RequiredAssetBundlesChecker.h"
#include "services/outside/Analytics.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(PellwynTransition)
REGISTER_CLASS(LoadingTipsBackground)

void PellwynTransition::OnCreate() {
    if (!abChecker) abChecker = GetInChildren<RequiredAssetBundlesChecker>();
}

void PellwynTransition::Enter(Engine::Action onDone) {
    Show("loadingScreenStarted", SHOW_ANIM_NAME, 0, 1, std::move(onDone));
}

void PellwynTransition::Exit(Engine::Action onDone) {
    Show("loadingScreenCompleted", HIDE_ANIM_NAME, 1, 0, std::move(onDone));
}

void PellwynTransition::Show(const char* analyticsEvent, const char* clip, float from, float to,
                             Engine::Action onDone) {
    Analytics::LogEvent(analyticsEvent, {{"choiceItem", Name()}});
    // A clip player on the object takes the place of the fade, and canvasGroup is then left
    // untouched.
    if (auto* animation = Get<Engine::ClipPlayer>()) {
        MonoBehaviorExtensions::DoAfterAnimation(this, animation, clip, 1, std::move(onDone));
        return;
    }
    canvasGroup->SetAlpha(from);
    Engine::Fade(canvasGroup, to, 0.5f).OnComplete(std::move(onDone));
}

void PellwynTransition::DoCustomActions(Engine::Action onDone) {
    if (abChecker) {
        abChecker->Check(std::move(onDone));
    } else {
        // The callback has to run without a checker too, or whoever waits for it would never go
        // on.
        onDone();
    }
}

void LoadingTipsBackground::OnCreate() {
    for (const auto& tip : tips) tip->SetActive(false);
}

void LoadingTipsBackground::OnStart() {
    Savegame& player = Savegame::Current();
    if (player.CurrentGameContext() == Savegame::GameContext::NormalProgression) {
        // A level without a tip of its own falls through to the random choice below.
        if (const auto* tip = tutorialTips.Find(player.GetNextLevel())) {
            (*tip)->SetActive(true);
            return;
        }
    }
    if (!tips.empty()) tips[Engine::Random::Cosmetic().Int(0, int(tips.size()))]->SetActive(true);
}

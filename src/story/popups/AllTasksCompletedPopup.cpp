/*
 * Shows the chest for the finished day and queues the payment of what is in it. Show creates the
 * popup and has Configure fill it before the popup manager gets it; AnimateIn then plays the
 * chest's intro, and the "close" button plays the exit animation before the popup closes. The
 * rewards are read once, and the same list is both displayed and queued, so the two can't differ.
 */
#include "story/popups/AllTasksCompletedPopup.h"

#include <nlohmann/json.hpp>

#include "engine/animation/StateMachine.h"
#include "engine/objects/Scene.h"
#include "engine/system/Format.h"
#include "flow/economy/RewardsConfig.h"
#include "flow/popups/PopupManager.h"
#include "flow/uikit/UIAnimations.h"
#include "sequences/SequencePlayer.h"
#include "services/outside/Analytics.h"
#include "services/state/TweaksSystem.h"
#include "story/chapters/CurrentChapter.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(AllTasksCompletedPopup, .Requires<UIAnimations>())

namespace {

std::vector<Reward> RewardsOfTheDay() {
    // Chapter 3, part 1 looks for "Chapter3Part1Reward"; the fallback is 3003 coins and 2 lives.
    const std::string name = Engine::Format("Chapter{0}Part{1}Reward", CurrentChapter::Index(), CurrentChapter::Part());
    return Reward::TryParseRewards(TweaksSystem::Instance()->TryGetStringValue(name, "3003xCoins|2xLives"));
}

// A cut-scene that was broken off is played again, chest and all. So nothing is given before it has ended, when the
// day's next step is saved with it.
void AwardAfterCutScene(std::vector<Reward> rewards) {
    Engine::Json reward = Reward::GetAnalyticsInfo(rewards);
    reward["rewardName"] = "chapterCompleteReward";
    // Chapter and part are read now and not inside the action, which runs later, when the current
    // day may be another. Chapter 3 is written as "Chapter_0003".
    const Engine::Json parameters = {{"chapterID", Engine::Format("Chapter_{0:D4}", CurrentChapter::Index())},
                                     {"chapterPart", CurrentChapter::Part()},
                                     {"reward", reward}};
    const auto award = [rewards = std::move(rewards), parameters] {
        Reward::Award(rewards);
        Analytics::LogEvent("chapterEnd", parameters);
    };
    MapFSM::Instance()->animationsSequencePlayer->EnqueueAction(award);
}

}  // namespace

void AllTasksCompletedPopup::Show(Engine::Action onClose) {
    auto* popup = PopupManager::Create<AllTasksCompletedPopup>("Map/AllTasksCompletedPopup");
    if (!popup) return onClose();
    popup->onClose = std::move(onClose);
    popup->Configure();
    PopupManager::Instance()->Show(popup);
}

void AllTasksCompletedPopup::Configure() {
    const bool endsChapter = CurrentChapter::IsLastPart();
    ShowPart(goParticlesChapter, endsChapter);
    ShowPart(goCompleteTextChapter, endsChapter);
    ShowPart(goParticlesPart, !endsChapter);
    ShowPart(goCompleteTextPart, !endsChapter);
    // The chest has to be under the pivot before AnimateIn runs, which looks for its state machine
    // there.
    Engine::Instantiate(endsChapter ? rewardBoxEndChapter : rewardBoxEndPart, rewardBoxPivot);

    const std::vector<Reward> rewards = RewardsOfTheDay();
    for (const Reward& reward : rewards) Engine::Instantiate(rewardItemPrefab, rewardContent)->SetRewardInfo(reward);
    AwardAfterCutScene(rewards);
    Engine::After(this, TIME_TO_ACTIVATE_BUTTON, [this] { closeOnBackgroundClicked = true; });
}

void AllTasksCompletedPopup::AnimateIn(Engine::Action onDone) {
    Popup::AnimateIn(std::move(onDone));
    // A popup that is animated in again can be closed again.
    closing = false;
    Get<UIAnimations>()->PlayShowAnimation();
    rewardBoxPivot->GetInChildren<Engine::StateMachine>()->SetTrigger("Intro");
}

void AllTasksCompletedPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    // The exchange sets the flag and returns its old value, so a second click during the exit
    // animation is dropped and Close is called once. Other buttons leave the flag alone, because
    // their tag is tested first.
    if (buttonTag != "close" || std::exchange(closing, true)) return;
    Get<UIAnimations>()->PlayAnimation(ANIM_REWARD_EXIT, {this, [this] { Close(onClose); }});
}

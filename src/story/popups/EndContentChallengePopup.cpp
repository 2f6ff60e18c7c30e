/*
 * Runs a repeating challenge made of levels the player has already passed. OnCreate reads the
 * chests from the tweaks, and draws new levels when the last round is finished and its cooldown is
 * over. OnStart first shows the progress as last counted; if nextLevel has moved on since, it
 * animates the step from lastAnimLevel and hands out the chest this opens. Buttons are ignored
 * until that animation has ended.
 */
#include "story/popups/EndContentChallengePopup.h"

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/animation/StateMachine.h"
#include "engine/objects/Scene.h"
#include "engine/system/Clock.h"
#include "engine/system/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"
#include "flow/economy/RewardPopup.h"
#include "flow/economy/RewardsConfig.h"
#include "flow/popups/NoMoreContentPopups.h"
#include "flow/popups/PopupButton.h"
#include "flow/popups/PopupManager.h"
#include "flow/uikit/texts/UICountdownText.h"
#include "services/outside/Analytics.h"
#include "services/state/PellwynBlackboard.h"
#include "services/state/TweaksSystem.h"
#include "story/map/MapFSM.h"

REGISTER_CLASS(EndContentChallengePopup)
REGISTER_CLASS(EndContentChallengePopup::RewardView, .As("EndContentChallengePopup+RewardView"))

namespace {

constexpr std::array DefaultRewards{"100xCoins", "500xCoins|1xLives", "1000xCoins|2xLives|1xHammerPowerUp"};
constexpr float WonChestAlpha = 0.25f;
constexpr float TimeBeforeChestOpens = 0.25f;

// Set at startup, so that NoMoreLevelsPopup can open the challenge through a function pointer.
const Engine::Game::Startup connect([] { NoMoreLevelsPopup::showChallenge = &EndContentChallengePopup::Show; });

// Between two challenges.
std::int64_t Cooldown() {
    const int hours = TweaksSystem::Instance()->TryGetIntValue("EndContentChallenge_CooldownHours", 24);
    // In clock ticks, like endTime and NowLocal: 24 hours make one day of them.
    return hours * (Engine::Clock::TicksPerDay / 24);
}

}  // namespace

void EndContentChallengePopup::Show() {
    if (auto* popup = PopupManager::Create<EndContentChallengePopup>("Map/EndContentChallengePopup")) {
        PopupManager::Instance()->Show(popup);
    }
}

Savegame::EndLevelContentProgressionInfo& EndContentChallengePopup::Challenge() {
    return Savegame::Current().GetProgressionInfo<Savegame::EndLevelContentProgressionInfo>(
        Savegame::GameContext::EndLevelContent);
}

bool EndContentChallengePopup::IsFinished() {
    // lastAnimLevel is one more than the levels counted: with ten drawn, 10 means nine are done
    // and 11 means all. With no levels drawn, 1 is already enough, which makes way for the first
    // draw.
    return Challenge().lastAnimLevel > int(Challenge().levelsIdxs.size());
}

void EndContentChallengePopup::OnCreate() {
    // Must come first, as Draw below gets its number of levels from the chests.
    FillChests();
    // It may have been finished while the clock was ahead.
    if (const std::int64_t latest = PellwynBlackboard::NowLocal() + Cooldown(); Challenge().endTime > latest) {
        // No wait can be longer than one cooldown from now, so a later end is cut down to that. A
        // cooldown shortened in the tweaks thus also shortens a wait that has begun.
        Challenge().endTime = latest;
        Savegame::Current().Save();
    }
    if (IsFinished() && PellwynBlackboard::NowLocal() >= Challenge().endTime) {
        // The chests' numbers are totals and not steps: chests at 2, 5 and 10 need ten levels, not
        // seventeen. There must be at least one chest, since max needs an element.
        Draw(std::ranges::max(rewardViews, {}, &RewardView::requiredLevels).requiredLevels);
    }
}

void EndContentChallengePopup::FillChests() {
    const TweaksSystem* tweaks = TweaksSystem::Instance();
    rewardTemplate->Host()->SetActive(false);
    for (std::size_t i = 0; i < rewardViews.size(); i++) {
        RewardView& chest = rewardViews[i];
        // Names count from 1: the first chest reads "EndContentChallenge_Chest1NumLevels" and
        // "EndContentChallenge_Chest1Reward".
        const std::string name = Engine::Format("EndContentChallenge_Chest{0}", i + 1);
        chest.requiredLevels = tweaks->TryGetIntValue(name + "NumLevels", 1);
        chest.requiredLevelsLabel->SetContent(std::to_string(chest.requiredLevels));
        chest.rewards = Reward::TryParseRewards(
            tweaks->TryGetStringValue(name + "Reward", i < DefaultRewards.size() ? DefaultRewards[i] : ""));
        // All chests share one row of items, which ShowRewardsOf fills anew, so it grows to the
        // longest list and no further: chests with 1, 2 and 3 rewards need three copies.
        while (instantiatedRewards.size() < chest.rewards.size()) {
            instantiatedRewards.push_back(Engine::Instantiate(rewardTemplate, rewardTemplate->Host()->Parent()));
        }
    }
}

void EndContentChallengePopup::Draw(int levels) {
    const int first = std::max(1, TweaksSystem::Instance()->TryGetIntValue("EndContentChallenge_MinLevel", 15));
    const int next = Savegame::Current().GetNextLevel(Savegame::GameContext::NormalProgression);
    std::vector<int> drawn;
    // The level the player would reach next is left out: from 15 with next at 18, the choice is
    // 15, 16 and 17.
    for (int level = first; level < next; level++) drawn.push_back(level);
    ListExtensions::Shuffle(drawn);
    // Shuffling and then cutting draws without repeats. If ten are asked for and three are there,
    // the round has three.
    drawn.resize(std::clamp(levels, 0, int(drawn.size())));

    auto& challenge = Challenge();
    challenge.levelsIdxs = std::move(drawn);
    // Equal numbers tell OnStart that there is nothing to animate.
    challenge.nextLevel = challenge.lastAnimLevel = 1;
    challenge.generationsCount++;
    challenge.missionId = Engine::Random::Guid();
    // Saved at once, so that opening the popup again finds this draw and doesn't make another.
    Savegame::Current().Save();
    LogEvent("challengeStarted", Engine::Json::object());
}

void EndContentChallengePopup::OnStart() {
    Refresh();
    if (Challenge().lastAnimLevel == Challenge().nextLevel) return;
    animating = true;
    activePivot->Get<Engine::StateMachine>()->SetTrigger("Active_Key");
    Engine::After(this, newKeyAnimationDuration, [this] { CountNewKeys(); });
}

std::size_t EndContentChallengePopup::ChestAt(int level) const {
    // The level is one past the number won, hence "at least" and not "more than". With chests at
    // 2, 5 and 10, level 2 (one won) gives the first chest, level 3 the second, and level 11 the
    // number of chests. The chests must be listed in rising order.
    const auto isAhead = [level](const RewardView& chest) { return chest.requiredLevels >= level; };
    return std::ranges::find_if(rewardViews, isAhead) - rewardViews.begin();
}

void EndContentChallengePopup::Refresh() {
    const bool isFinished = IsFinished();
    // A finished round counts all chests as won, even if fewer levels were drawn than the last
    // chest asks for.
    const std::size_t current = isFinished ? rewardViews.size() : ChestAt(Challenge().lastAnimLevel);
    for (std::size_t i = 0; i < current; i++) {
        rewardViews[i].canvas->SetAlpha(WonChestAlpha);
        rewardViews[i].button->Get<Engine::Button>()->SetInteractable(false);
    }
    ShowRewardsOf(current);
    ShowProgress(Challenge().lastAnimLevel);
    activePivot->SetActive(!isFinished);
    cooldownPivot->SetActive(isFinished);
    if (isFinished) countdown->Init(Challenge().endTime);
}

void EndContentChallengePopup::ShowRewardsOf(std::size_t chest) {
    for (std::size_t i = 0; i < rewardViews.size(); i++) rewardViews[i].indicator->SetActive(i == chest);
    for (std::size_t i = 0; i < instantiatedRewards.size(); i++) {
        // An index equal to the number of chests stands for none, and switches all items and
        // indicators off.
        const bool isInChest = chest < rewardViews.size() && i < rewardViews[chest].rewards.size();
        instantiatedRewards[i]->Host()->SetActive(isInChest);
        if (isInChest) instantiatedRewards[i]->SetRewardInfo(rewardViews[chest].rewards[i]);
    }
}

void EndContentChallengePopup::ShowProgress(int level) {
    // Level 4 of ten is shown as "3/10".
    progressionText->SetContent(Engine::Format("{0}/{1}", level - 1, Challenge().levelsIdxs.size()));
}

// Those that open a chest are kept as counted only with what is in it.
void EndContentChallengePopup::CountNewKeys() {
    const int level = Challenge().nextLevel;
    const std::size_t chest = ChestAt(Challenge().lastAnimLevel);
    ShowProgress(level);
    // A chest opens when the new level lies past it. With chests at 2 and 5, going from 2 to 3
    // opens the first, while 3 to 4 stays before the second and is merely counted.
    if (ChestAt(level) <= chest) {
        Challenge().lastAnimLevel = level;
        return EndAnimation();
    }
    Engine::After(this, TimeBeforeChestOpens, [this, chest] {
        RewardPopup::Show(rewardViews[chest].rewards, {this, [this, chest] { OnChestCollected(chest); }});
    });
}

void EndContentChallengePopup::OnChestCollected(std::size_t chest) {
    // Has to come before IsFinished and Refresh, which both go by this number.
    Challenge().lastAnimLevel = Challenge().nextLevel;
    Engine::Json reward = Reward::GetAnalyticsInfo(rewardViews[chest].rewards);
    reward["rewardName"] = Engine::Format("Chest_{0}", chest + 1);
    LogEvent("challengeRewarded", {{"reward", reward}, {"isTutorial", false}});
    if (IsFinished()) {
        // The cooldown starts when the last chest is collected, not when the last level is won.
        Challenge().endTime = PellwynBlackboard::NowLocal() + Cooldown();
        LogEvent("challengeCompleted", Engine::Json::object());
    }
    EndAnimation();
}

void EndContentChallengePopup::EndAnimation() {
    Refresh();
    animating = false;
}

void EndContentChallengePopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (animating) return;
    if (buttonTag == "close") Close();
    if (buttonTag == "play" && !IsFinished()) {
        // The next level is asked for through Close, so that the popup is out of the way first.
        Close([] { MapFSM::Instance()->stateIdle.CheckLivesAndShowNextLevel(); });
    }
    for (std::size_t i = 0; i < rewardViews.size(); i++) {
        // This just looks into a chest; the next Refresh goes back to the current one.
        if (rewardViews[i].button->id == buttonTag) ShowRewardsOf(i);
    }
}

void EndContentChallengePopup::LogEvent(const std::string& _eventName, const Engine::Json& _customParams) {
    const auto& challenge = Challenge();
    Engine::Json parameters = {{"missionID", challenge.missionId},
                               {"context", "EndLevelContent"},
                               {"missionName", Engine::Format("EndLevelContent_{0:D4}", challenge.generationsCount)}};
    for (const auto& [key, value] : _customParams.items()) {
        // The three entries above win over a custom one of the same name.
        if (!parameters.contains(key)) parameters[key] = value;
    }
    Analytics::LogEvent(_eventName, parameters);
}

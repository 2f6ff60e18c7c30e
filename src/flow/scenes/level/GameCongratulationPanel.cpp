/*
 * Shows the reward of a won level and counts it onto the player's totals. Initialize has to come
 * first: it sets the counters back to where they stood before the reward and fetches the
 * animations that DoExtraAnimations uses. The star or key and the coins are started by separate
 * calls. The coins run as a routine that sends them off one by one, raises the total at each
 * landing and calls back after a last pause.
 */
#include "flow/scenes/level/GameCongratulationPanel.h"

#include <algorithm>

#include "engine/animation/StateMachine.h"
#include "engine/objects/Scene.h"
#include "engine/tween/Tween.h"
#include "flow/economy/UICoins.h"
#include "flow/uikit/UIAnimations.h"
#include "flow/uikit/UIStars.h"
#include "services/sound/SoundManager.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(GameCongratulationPanel)

namespace {

constexpr float TimeBetweenCoins = 0.15f;
constexpr float TimeToShrinkLabel = 0.5f;
constexpr float TimeAfterLastCoin = 1.5f;
// What GetNEffects adds to the worth of a flying coin in each round.
constexpr int CurrencyStep = 5;

}  // namespace

void GameCongratulationPanel::Initialize(int totalLevelCompletedCoins, Engine::Action onDone) {
    Host()->SetActive(true);
    goCoinsLabel->SetCoins(totalLevelCompletedCoins);
    // With 130 coins saved and 30 of them just won, the counter begins at 100. It never begins
    // below 0.
    oldCoins = std::max(0, Savegame::Current().coins - totalLevelCompletedCoins);
    goUICoins->SetCoins(oldCoins);
    // The challenge pays a key, not a star.
    const bool hasNewStar = Savegame::Current().CurrentGameContext() == Savegame::GameContext::NormalProgression;
    goUIStars->animationDuration = ANIMATION_TIME;
    goUIStars->SetStars(std::max(0, Savegame::Current().starsCount - (hasNewStar ? 1 : 0)));
    animations = Get<UIAnimations>();
    animations->PlayShowAnimation(std::move(onDone));
    // Both rewards stay hidden until a clip calls ActivateMainReward.
    starRewardPivot->SetActive(false);
    keyRewardPivot->SetActive(false);
}

void GameCongratulationPanel::DoExtraAnimations() {
    animations->PlayAnimation("Hide");
}

void GameCongratulationPanel::DoMainRewardAnimation() {
    if (Savegame::Current().CurrentGameContext() != Savegame::GameContext::NormalProgression) {
        if (auto* machine = keyRewardPivot->Get<Engine::StateMachine>()) machine->SetTrigger("exit");
        return;
    }
    SoundManager::Play(SoundEvents::WIN_STAR_UP);
    Engine::SceneObject* icon = goUIStars->Host()->Find("Icon");
    goUIStars->StarsAnimation(starToMove->Parent(), icon, {this, [this, icon] {
                                                               if (starParticleEffect) {
                                                                   Engine::Instantiate(starParticleEffect, icon);
                                                               }
                                                               // On arrival the number comes from the save game,
                                                               // which includes the new star.
                                                               goUIStars->UpdateStarsWithSaveGame();
                                                           }});
    starToMove->SetActive(false);
}

int GameCongratulationPanel::GetNEffects(int totalLevelCompletedCoins, int& currency) const {
    // Rounds up, so that a remainder gets a coin of its own: 25 coins at 10 each make (25 + 9) /
    // 10 = 3. No coins make 0. The worth must be above 0.
    const auto count = [&] { return (totalLevelCompletedCoins + currency - 1) / currency; };
    int effects = count();
    // One coin flies however long it takes.
    while (effects > 1 && goUICoins->animationDuration * float(effects) > COINS_MAX_ANIM_DURATION) {
        currency += CurrencyStep;
        effects = count();
    }
    return effects;
}

void GameCongratulationPanel::DoCoinsAnimation(int totalLevelCompletedCoins, Engine::Action onDone) {
    Engine::StartRoutine(this, CoinsAnimation(totalLevelCompletedCoins, std::move(onDone)));
}

Engine::Routine GameCongratulationPanel::CoinsAnimation(int totalLevelCompletedCoins, Engine::Action onDone) {
    int currency = DEFAULT_CURRENCY_VALUE;
    const int effects = GetNEffects(totalLevelCompletedCoins, currency);
    int remaining = totalLevelCompletedCoins;
    // Landings are counted from 0 in each run, as both the total and the wait below depend on
    // them.
    arrived = 0;
    for (int i = 0; i < effects; i++) {
        // True for the last coin only, so the label shrinks while that coin takes off.
        if (remaining <= currency) Engine::ScaleTo(goCoinsLabel->Host()->Parent(), 0, TimeToShrinkLabel);
        remaining = std::max(0, remaining - currency);
        goCoinsLabel->SetCoins(remaining);
        const Engine::Action onArrival(this, [this, totalLevelCompletedCoins, currency] {
            SoundManager::Play(SoundEvents::WIN_COIN_UP);
            arrived++;
            // The last coin may be worth less than the others, hence the cap: 25 coins at 10 each
            // add 10, 20 and then 25.
            goUICoins->SetCoins(oldCoins + std::min(totalLevelCompletedCoins, currency * arrived));
        });
        goUICoins->CoinsAnimation(goCoinsIcon, nullptr, onArrival);
        co_await Engine::Seconds(TimeBetweenCoins);
    }
    // Coins leave faster than they may land, so the loop's end isn't the end of the counting. With
    // no coins at all this is true at once, and onDone still follows after the pause.
    co_await Engine::Until([this, effects] { return arrived >= effects; });
    co_await Engine::Seconds(TimeAfterLastCoin);
    onDone();
}

void GameCongratulationPanel::ActivateMainReward() {
    const bool isChallenge = Savegame::Current().CurrentGameContext() == Savegame::GameContext::EndLevelContent;
    (isChallenge ? keyRewardPivot : starRewardPivot)->SetActive(true);
}

void GameCongratulationPanel::LaunchWellDoneSoundEvent() {
    SoundManager::Play(SoundEvents::WIN_WELL_DONE);
}
void GameCongratulationPanel::LaunchConfettiSoundEvent() {
    SoundManager::Play(SoundEvents::WIN_CONFETTI);
}
void GameCongratulationPanel::LaunchShowStarSoundEvent() {
    SoundManager::Play(SoundEvents::WIN_STAR);
}

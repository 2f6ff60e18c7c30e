#pragma once

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"
#include "engine/register/Register.h"

class CoinsLabel;
class UIAnimations;
class UICoins;
class UIStars;

// The celebration of a won level. When the player takes the reward, the star and the coins fly to their counters.
class GameCongratulationPanel : public Engine::Component {
public:
    static constexpr float ANIMATION_TIME = 1;  // of the stars' counter
    static constexpr float COINS_MAX_ANIM_DURATION = 3;
    static constexpr int DEFAULT_CURRENCY_VALUE = 10;  // coins that one flying coin stands for

    // The save game holds the reward already; the counters begin without it.
    void Initialize(int totalLevelCompletedCoins, Engine::Action onDone);
    void DoExtraAnimations();
    void DoMainRewardAnimation();
    void DoCoinsAnimation(int totalLevelCompletedCoins, Engine::Action onDone);
    // How many coins fly. Raises what each stands for until they all arrive in time.
    int GetNEffects(int totalLevelCompletedCoins, int& currency) const;

    // Called by the panel's clips.
    void ActivateMainReward();
    void LaunchWellDoneSoundEvent();
    void LaunchConfettiSoundEvent();
    void LaunchShowStarSoundEvent();

private:
    Engine::Routine CoinsAnimation(int totalLevelCompletedCoins, Engine::Action onDone);

    Engine::Ref<CoinsLabel> goCoinsLabel;
    Engine::Ref<Engine::SceneObject> goCoinsIcon;
    Engine::Ref<UICoins> goUICoins;
    Engine::Ref<UIStars> goUIStars;
    Engine::Ref<Engine::SceneObject> starToMove;
    Engine::Ref<Engine::SceneObject> starParticleEffect;
    Engine::Ref<Engine::SceneObject> starRewardPivot;
    Engine::Ref<Engine::SceneObject> keyRewardPivot;  // in place of the star when no new level was won
    int oldCoins = 0;
    int arrived = 0;
    Engine::Ref<UIAnimations> animations;

    BOOST_DESCRIBE_CLASS(GameCongratulationPanel, (Engine::Component),
                         (ActivateMainReward, LaunchWellDoneSoundEvent, LaunchConfettiSoundEvent,
                          LaunchShowStarSoundEvent),
                         (),
                         (goCoinsLabel, goCoinsIcon, goUICoins, goUIStars, starToMove, starParticleEffect,
                          starRewardPivot, keyRewardPivot))
};

#include "flow/economy/LivesDestroyer.h"

#include "board/level/Match3BoardGameLogic.h"
#include "elements/powerups/PowerUpsController.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "flow/economy/LivesSystem.h"
#include "matching/ControllerManager.h"

REGISTER_CLASS(LivesDestroyer)

using namespace Gemvale::Core;

void LivesDestroyer::OnStart() {
    auto* level = Match3BoardGameLogic::Instance();
    if (!level) return;
    level->OnUserMove.Add(this, &LivesDestroyer::Arm);
    level->OnStartGame.Add(this, &LivesDestroyer::OnStartGame);
    level->OnWinPending.Add(this, &LivesDestroyer::Disarm);
    level->OnLoseFinished.Add(this, &LivesDestroyer::Settle);
    level->OnRestartGame.Add(this, [this] { settled.reset(); });
}

void LivesDestroyer::OnStartGame() {
    if (auto* powerUps = Controller::ControllerManager::Find<Controller::PowerUpsController>())
        powerUps->OnPowerUpUsed.Add(this, &LivesDestroyer::OnPowerUpUsed);
}

void LivesDestroyer::OnPowerUpUsed(const std::string&) {
    Arm();
}

void LivesDestroyer::Arm() {
    armed = true;
    settled.reset();
}

// For good: the level is won.
void LivesDestroyer::Disarm() {
    armed = false;
    settled = false;
    Match3BoardGameLogic::Instance()->OnUserMove.Remove(this, &LivesDestroyer::Arm);
    if (auto* powerUps = Controller::ControllerManager::Find<Controller::PowerUpsController>())
        powerUps->OnPowerUpUsed.Remove(this, &LivesDestroyer::OnPowerUpUsed);
}

void LivesDestroyer::Settle() {
    settled = CanDestroyLife();
}

bool LivesDestroyer::CanDestroyLife() const {
    return settled.value_or(armed && !LivesSystem::InfiniteLives());
}

bool LivesDestroyer::IsLifeAtStake() {
    const auto* level = Engine::FindFirst<LivesDestroyer>();
    return level && level->CanDestroyLife();
}

void LivesDestroyer::DestroyLife() {
    LivesSystem::Instance().Consume(1);
    armed = false;
    settled = false;
}

void LivesDestroyer::OnApplicationPause(bool paused) {
    if (paused && CanDestroyLife() && !pauseLifeDestroyed) {
        pauseLifeDestroyed = LivesSystem::Instance().Consume(1);
    } else if (!paused && pauseLifeDestroyed) {
        LivesSystem::Instance().AddLives(1);
        pauseLifeDestroyed = false;
    }
}

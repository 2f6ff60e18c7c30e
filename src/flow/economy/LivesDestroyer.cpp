#include "flow/economy/LivesDestroyer.h"

#include "board/conditions/AbstractLoseCondition.h"
#include "board/conditions/AbstractWinCondition.h"
#include "board/level/Match3BoardGameLogic.h"
#include "elements/powerups/PowerUpsController.h"
#include "engine/register/Register.h"
#include "flow/economy/LivesSystem.h"
#include "matching/ControllerManager.h"

// It reads the level's conditions in its first frame: after the level's state machine, which loads them in its own.
REGISTER_CLASS(LivesDestroyer, .Order(50))

using namespace Gemvale::Core;

namespace {

Controller::PowerUpsController* ToolsInPlay() {
    using Controller::ControllerManager;
    if (!ControllerManager::IsInstanceValid()) return nullptr;
    return ControllerManager::Instance()->GetController<Controller::PowerUpsController>();
}

}  // namespace

void LivesDestroyer::OnStart() {
    boardLogic = Match3BoardGameLogic::Instance();
    if (!boardLogic) return;
    if (auto* limit = boardLogic->CurrentLoseCondition()) limit->OnNewMove.Add(this, &LivesDestroyer::Arm);
    if (auto* goal = boardLogic->CurrentWinCondition()) goal->OnWinChecked.Add(this, &LivesDestroyer::Disarm);
    boardLogic->OnStartGame.Add(this, &LivesDestroyer::OnStartGame);
}

void LivesDestroyer::OnStartGame() {
    boardLogic->OnStartGame.Remove(this, &LivesDestroyer::OnStartGame);
    if (auto* powerUps = ToolsInPlay()) powerUps->OnPowerUpUsed.Add(this, &LivesDestroyer::OnPowerUpUsed);
}

void LivesDestroyer::OnPowerUpUsed(const std::string&) {
    Arm();
}

void LivesDestroyer::Arm() {
    if (auto* limit = boardLogic->CurrentLoseCondition()) limit->OnNewMove.Remove(this, &LivesDestroyer::Arm);
    if (auto* powerUps = ToolsInPlay()) powerUps->OnPowerUpUsed.Remove(this, &LivesDestroyer::OnPowerUpUsed);
    armed = true;
}

void LivesDestroyer::Disarm() {
    armed = false;
}

bool LivesDestroyer::CanDestroyLife() const {
    return armed && !LivesSystem::InfiniteLives();
}

void LivesDestroyer::DestroyLife() {
    LivesSystem::Instance().Consume(1);
    armed = false;
}

void LivesDestroyer::OnApplicationPause(bool paused) {
    if (paused && CanDestroyLife() && !pauseLifeDestroyed) {
        pauseLifeDestroyed = LivesSystem::Instance().Consume(1);
    } else if (!paused && pauseLifeDestroyed) {
        LivesSystem::Instance().AddLives(1);
        pauseLifeDestroyed = false;
    }
}

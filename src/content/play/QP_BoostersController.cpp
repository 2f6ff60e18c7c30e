/*
 * Runs the chosen boosters once, at the first start of the level. The handler of that start stops
 * listening and begins a routine, which waits for the board to rest, then selects the boosters one
 * by one, waits for each to end and finishes it. Tile input is held meanwhile. At the end the list
 * of chosen boosters is emptied, so that they don't run again, and the game is saved.
 */
#include "content/play/QP_BoostersController.h"

#include "board/grid/ConfigurationSets.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/level/StabilityChecker.h"
#include "elements/powerups/PowerUpsController.h"
#include "engine/register/Register.h"
#include "matching/AbstractTileInput.h"
#include "matching/ControllerManager.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(QP_BoostersController)

PowerUpsController* QP_BoostersController::PowerUpsController() {
    // Looked up on first use and then kept. While none is found, the next call looks again.
    if (!powerUpsController)
        powerUpsController = ControllerManager::Find<Gemvale::Core::Controller::PowerUpsController>();
    return powerUpsController;
}

void QP_BoostersController::InitializeController() {
    Match3BoardGameLogic::Instance()->OnStartGame.Add(this,
                                                      &QP_BoostersController::HandleOnInitializePowerUpsController);
}

void QP_BoostersController::Clean() {
    if (!Match3BoardGameLogic::IsInstanceValid()) return;
    Match3BoardGameLogic::Instance()->OnStartGame.Remove(this,
                                                         &QP_BoostersController::HandleOnInitializePowerUpsController);
}

// The first start only: a level that begins again has had its boosters.
void QP_BoostersController::HandleOnInitializePowerUpsController() {
    Match3BoardGameLogic::Instance()->OnStartGame.Remove(this,
                                                         &QP_BoostersController::HandleOnInitializePowerUpsController);
    const auto& chosen = PellwynBlackboard::Instance()->boostersToExecuteInGame;
    // The routine takes the list by value. It needs its own copy, as it runs over many frames and
    // empties the original at its end.
    if (!chosen.empty()) Engine::StartRoutine(this, ExecuteAndConsumeBoosters(chosen));
}

Engine::Routine QP_BoostersController::ExecuteAndConsumeBoosters(std::vector<PowerupType> boosterIdsToExecute) {
    co_await Engine::NextFrame();  // with its first rest a tall board settles which rows can be seen
    // All three have to hold in the same check; a board that rests while the lock is still held
    // goes on waiting.
    co_await Engine::Until([this] {
        return throwLock.IsUnlocked() && StabilityChecker::Instance()->IsStable() &&
               !Match3BoardGameLogic::Instance()->IsReshuffling();
    });
    // Taken after the wait, so a tutorial that holds the boosters back doesn't lock the player's
    // input through this hold.
    Match3Engine::LockHold inputHold = AbstractTileInput::Hold();
    for (const PowerupType type : boosterIdsToExecute) {
        const std::string id = Engine::NameOf(type);
        const Engine::Ref<AbstractPowerUp> booster = PowerUpsController()->SelectPowerUp(id, false);
        if (!booster) continue;
        // It begins when it is selected. One that has ended by then found no tile to change, and stays in stock.
        if (booster->IsRunning) {
            // The stock is counted on the set's prefab, not on the booster that was just selected.
            // A type that was chosen twice is paid for twice.
            AbstractPowerUp* owned = PowerUpsSet::Instance()->GetPrefabByPowerUpType(type);
            owned->SetAmount(owned->Amount() - 1);
        }
        co_await Engine::NextFrame();
        // The booster may be destroyed when it ends. An empty reference therefore counts as ended,
        // and is tested before IsRunning is read.
        co_await Engine::Until([booster] { return !booster || !booster->IsRunning; });
        co_await Engine::Seconds(delayBetweenBoosters);
        PowerUpsController()->FinishPowerUp(id);
    }
    PellwynBlackboard::Instance()->boostersToExecuteInGame.clear();
    Savegame::Current().Save();
    // Lets go of the input now. The hold would otherwise last until the routine itself is gone, a
    // frame later.
    inputHold = {};
    co_await Engine::NextFrame();
}

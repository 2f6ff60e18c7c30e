/*
 * Keeps the templates of a power-up set and the working copies made from them. SelectPowerUp
 * instantiates a template under the common parent, records the copy as active and selects it; its
 * first later use is passed on as OnPowerUpUsed. Finishing and putting back both go through
 * DeselectPowerUp, which takes the copy off the active lists. Those two lists run in parallel, so
 * they must be changed together. The end-of-level events put back tools that were chosen but are
 * not running.
 */
#include "elements/powerups/PowerUpsController.h"

#include <algorithm>

#include "board/grid/ConfigurationSets.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/Debug.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Controller {

REGISTER_CLASS(PowerUpsController)

namespace {

// Empty references are skipped, and the first of several equal ids wins.
AbstractPowerUp* FindById(const std::vector<Engine::Ref<AbstractPowerUp>>& powerUps, const std::string& id) {
    const auto found = std::find_if(powerUps.begin(), powerUps.end(),
                                    [&](const auto& powerUp) { return powerUp && powerUp->id == id; });
    return found != powerUps.end() ? *found : nullptr;
}

}  // namespace

void PowerUpsController::InitializeController() {
    if (!parent) parent = Engine::NewObject(parentName, Host());
    LoadPowerUps();
    // With initialized already true logic stays null, so a repeated call reloads the lists without
    // adding the handlers again.
    auto* logic = initialized ? nullptr : Match3BoardGameLogic::Instance();
    if (!logic) return;
    for (auto* end : {&logic->OnWinPending, &logic->OnLosePending, &logic->OnGameOver}) {
        end->Add(this, &PowerUpsController::PutBackUnused);
    }
}

void PowerUpsController::LoadPowerUps() {
    ActivePowerUps.clear();
    activePowerUpsIds.clear();
    PowerUpsCount.clear();
    PowerUpsAvailables.clear();
    if (!PowerUpsSet) return;
    for (AbstractPowerUp* powerUp : PowerUpsSet->GetAllPrefabs<AbstractPowerUp>()) {
        PowerUpsAvailables.push_back(powerUp);
        PowerUpsCount[powerUp->id] = GetPowerUpsAvailables(powerUp->id);
    }
}

AbstractPowerUp* PowerUpsController::SelectPowerUp(const std::string& id, bool deselectPreviousPowerUps) {
    // Comes before CanSelect on purpose: choosing an active id again gives a fresh copy when this
    // flag is set, and null when it isn't.
    if (deselectPreviousPowerUps) DeselectAll();
    if (!CanSelect(id)) return nullptr;
    const AbstractPowerUp* original = GetPowerUp(id);
    if (!original) {
        Debug::LogError("[PowerUpsController] PowerUp id not found ", id);
        return nullptr;
    }
    AbstractPowerUp* powerUp = Engine::Instantiate(original, parent);
    // Recorded before Select runs, so that a lookup by id already finds the copy during it.
    ActivatePowerUp(powerUp);
    powerUp->Select();
    // One that used itself while it was selected is no use by the player, and isn't told as one.
    powerUp->OnUsing.Add(this, &PowerUpsController::PowerUpObject_OnUsing);
    currentPowerUpInUse = powerUp->id;
    OnPowerUpSelected(powerUp->id);
    return powerUp;
}

void PowerUpsController::DeselectAll() {
    // A copy, because DeselectPowerUp erases from the list that would be walked.
    const std::vector<std::string> ids = activePowerUpsIds;
    for (const std::string& id : ids) DeselectPowerUp(id);
}

// Boosters work by themselves, and whoever runs them puts them away.
void PowerUpsController::PutBackUnused() {
    // Walks a copy for the same reason; running power-ups stay active.
    for (const auto& powerUp : std::vector(ActivePowerUps)) {
        if (powerUp && powerUp->subType == PowerupSubType::PowerUp && !powerUp->IsRunning) DeselectPowerUp(powerUp->id);
    }
}

void PowerUpsController::ActivatePowerUp(AbstractPowerUp* powerUp) {
    ActivePowerUps.push_back(powerUp);
    activePowerUpsIds.push_back(powerUp->id);
}

void PowerUpsController::DeselectPowerUp(const std::string& id) {
    const auto found = std::find(activePowerUpsIds.begin(), activePowerUpsIds.end(), id);
    if (found == activePowerUpsIds.end()) return;
    const auto index = found - activePowerUpsIds.begin();
    // Taken out before the erase, since Deselect still needs it afterwards.
    const Engine::Ref<AbstractPowerUp> powerUp = ActivePowerUps[index];
    const std::string closedId = *found;  // the caller's may be the very one that is emptied here
    // The entry goes before Deselect and the event, so a listener may select the same id again,
    // and a nested call for it returns early.
    activePowerUpsIds.erase(found);
    ActivePowerUps.erase(ActivePowerUps.begin() + index);
    currentPowerUpInUse.clear();
    if (powerUp) powerUp->Deselect();
    OnPowerUpDeselected(closedId);
}

void PowerUpsController::CancelPowerUp(const std::string& id) {
    AbstractPowerUp* powerUp = GetActivePowerUp(id);
    if (!powerUp) {
        Debug::LogError("[PowerUpsController] No active PowerUp to cancel: ", id);
        return;
    }
    // One that is only selected is left alone and no event is sent. Cancelling doesn't take the
    // copy off the active lists here.
    if (!powerUp->IsRunning) return;
    powerUp->Cancel();
    OnPowerUpCancelled(powerUp->id);
}

void PowerUpsController::FinishPowerUp(const std::string& id) {
    AbstractPowerUp* powerUp = GetActivePowerUp(id);
    if (!powerUp) {
        Debug::LogError("[PowerUpsController] No active PowerUp to finish: ", id);
        return;
    }
    powerUp->Finish();
    // Listeners therefore hear OnPowerUpDeselected before OnPowerUpFinished.
    DeselectPowerUp(powerUp->id);
    OnPowerUpFinished(powerUp->id);
}

void PowerUpsController::PowerUpObject_OnUsing(AbstractPowerUp* powerUp) {
    // Unsubscribes on the first call, so one copy is reported as used at most once.
    powerUp->OnUsing.Remove(this, &PowerUpsController::PowerUpObject_OnUsing);
    OnPowerUpUsed(powerUp->id);
}

AbstractPowerUp* PowerUpsController::GetPowerUp(const std::string& id) const {
    return FindById(PowerUpsAvailables, id);
}

AbstractPowerUp* PowerUpsController::GetActivePowerUp(const std::string& id) const {
    return FindById(ActivePowerUps, id);
}

bool PowerUpsController::IsAnyPowerUpRunning() const {
    return !currentPowerUpInUse.empty();
}

bool PowerUpsController::IsRunningPowerUp(const std::string& id) const {
    const AbstractPowerUp* powerUp = GetActivePowerUp(id);
    return powerUp && powerUp->IsRunning;
}

bool PowerUpsController::CanSelect(const std::string& id) const {
    // Looks at the active ids only: an unknown id passes here and is turned down later by
    // SelectPowerUp.
    return std::find(activePowerUpsIds.begin(), activePowerUpsIds.end(), id) == activePowerUpsIds.end();
}

}  // namespace Gemvale::Core::Controller

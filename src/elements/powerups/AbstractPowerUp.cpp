/*
 * Carries the common life of a power-up: selecting it builds its view, using it runs the view's
 * animation, and finishing or deselecting it winds that up. Use passes a callback through Execute
 * to the view and does not call Finish itself, so IsRunning and the end hold last until somebody
 * calls Finish. Prices, amounts and unlock levels come from the tweaks, texts from the
 * localization and the owned amount from the save game, all looked up by the power-up's type.
 */
#include "elements/powerups/AbstractPowerUp.h"

#include "core/Debug.h"
#include "elements/powerups/PowerUpView.h"
#include "engine/drawing/Sprite.h"
#include "engine/objects/Scene.h"
#include "engine/system/Format.h"
#include "services/AssetPath.h"
#include "services/state/LocalizationManager.h"
#include "services/state/Savegame.h"
#include "services/state/TweaksSystem.h"

namespace Gemvale::Core::PowerUps {

REGISTER_CLASS(AbstractPowerUp)

namespace {

// The key is the type's name followed by what is asked for: Hammer and "PurchaseCost" give
// "HammerPurchaseCost". Without a tweaks system the default counts.
int Tuned(PowerupType type, const char* what, int byDefault) {
    const TweaksSystem* tweaks = TweaksSystem::Instance();
    return tweaks ? tweaks->TryGetIntValue(Engine::NameOf(type) + what, byDefault) : byDefault;
}

// Hammer with the prefix "PU_NAME_" looks up "PU_NAME_HAMMER".
std::string TextOf(const char* prefix, PowerupType type) {
    return LocalizationManager::Instance()->GetText(prefix + Engine::ToUpper(Engine::NameOf(type)));
}

int NextNormalLevel() {
    return Savegame::Current().GetNextLevel(Savegame::GameContext::NormalProgression);
}

}  // namespace

void AbstractPowerUp::Clean() {
    Engine::Destroy(Host());
}

void AbstractPowerUp::Init() {
    const auto* viewTemplate = AssetPath::Load<Engine::SceneObject>(View);
    // Without a template there is no view, and Execute then calls its callback at once.
    if (!viewTemplate) return;
    viewGO = Engine::Instantiate(viewTemplate, Host());
    powerUpView = viewGO->Get<PowerUpView>();
    if (powerUpView) powerUpView->Init(this);
}

void AbstractPowerUp::Select() {
    // The view is built first, so that listeners of OnSelected already find it.
    Init();
    OnSelected(this);
    if (powerUpView) powerUpView->Select();
}

void AbstractPowerUp::Deselect() {
    OnDeselected(this);
    if (powerUpView) powerUpView->Deselect();
    // Must stay last, since it destroys the host that the listeners and the view still need.
    Clean();
}

void AbstractPowerUp::Use(Engine::Action finishCallback) {
    IsRunning = true;
    endHold = LevelEndHold(this);
    OnUsing(this);
    Execute(finishCallback);
}

void AbstractPowerUp::Execute(Engine::Action finishCallback) {
    if (powerUpView) {
        powerUpView->Use(finishCallback);
    } else {
        finishCallback();
    }
}

void AbstractPowerUp::Cancel() {
    OnCancel(this);
}

void AbstractPowerUp::Finish() {
    IsRunning = false;
    OnFinish(this);
    if (powerUpView) powerUpView->Finish();
    endHold.Release();
}

std::optional<PowerupType> AbstractPowerUp::PowerUpIdToType(const std::string& id) {
    const auto found = Engine::ParseEnum<PowerupType>(id, true);
    if (!found) Debug::LogError("Unable to find matching power up with id ", id);
    return found;
}

// Looked up once and then kept, so a later change of id has no effect. An unknown id falls back to
// Hammer, which is kept too, so the error is not logged on each call.
PowerupType AbstractPowerUp::type() const {
    if (_type) return *_type;
    _type = PowerUpIdToType(id);
    if (!_type) {
        Debug::LogError("Type ", id, " not found in PowerupType");
        _type = PowerupType::Hammer;
    }
    return *_type;
}

int AbstractPowerUp::PurchaseCost() const {
    return Tuned(type(), "PurchaseCost", 1900);
}

int AbstractPowerUp::PurchaseAmount() const {
    return Tuned(type(), "PurchaseAmount", 3);
}

int AbstractPowerUp::UnlockLevel() const {
    return Tuned(type(), "UnlockLevel", unlockLevel);
}

int AbstractPowerUp::FreeAmount() const {
    return Tuned(type(), "FreeAmount", freeAmount);
}

std::string AbstractPowerUp::Name() const {
    return TextOf("PU_NAME_", type());
}

std::string AbstractPowerUp::Description() const {
    return TextOf("PU_DESCRIPTION_", type());
}

Savegame::PowerUpInfo& AbstractPowerUp::GetPowerUpInfo(PowerupType type) {
    return Savegame::Current().powerUps[type];
}

int AbstractPowerUp::Amount() const {
    return GetPowerUpInfo(type()).amount;
}

void AbstractPowerUp::SetAmount(int value) {
    GetPowerUpInfo(type()).amount = value;
}

bool AbstractPowerUp::IsUnlocked() const {
    return NextNormalLevel() >= UnlockLevel();
}

bool AbstractPowerUp::JustUnlocked() const {
    // With an unlock level of 5, a next level of 5 is both unlocked and just unlocked, while 6 is
    // only unlocked.
    return NextNormalLevel() == UnlockLevel() &&
           Savegame::Current().CurrentGameContext() == Savegame::GameContext::NormalProgression;
}

}  // namespace Gemvale::Core::PowerUps

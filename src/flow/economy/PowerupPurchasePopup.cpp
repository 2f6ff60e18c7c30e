#include "flow/economy/PowerupPurchasePopup.h"

#include <nlohmann/json.hpp>

#include "elements/powerups/AbstractPowerUp.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/ui/Text.h"
#include "flow/economy/Reward.h"
#include "flow/economy/StorePopup.h"
#include "flow/popups/MainUIAnimations.h"
#include "flow/popups/PopupManager.h"
#include "flow/popups/level/BoostersDisplayer.h"
#include "services/outside/Analytics.h"
#include "services/state/LocalizationManager.h"
#include "services/state/Savegame.h"

REGISTER_CLASS(PowerupPurchasePopup)

void PowerupPurchasePopup::Show(Gemvale::Core::PowerUps::AbstractPowerUp* powerup, Engine::Action onPurchase,
                                Engine::Action onClose) {
    auto* popup = PopupManager::Create<PowerupPurchasePopup>("Game/PowerupPurchasePopup");
    if (!popup) return onClose();
    popup->powerup = powerup;
    popup->onPurchase = std::move(onPurchase);
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
}

void PowerupPurchasePopup::OnStart() {
    if (!powerup) return;
    const std::string type = Engine::NameOf(powerup->type());
    const std::string titleKey = Engine::ToUpper(Engine::Format("POWERUP_{0}_PURCHASE_TITLE", type));
    if (titleLabel) titleLabel->SetContent(LocalizationManager::Instance()->GetText(titleKey));
    if (amountLabel) amountLabel->SetContent(Engine::Format("x{0}", powerup->PurchaseAmount()));
    if (costLabel) costLabel->SetContent(std::to_string(powerup->PurchaseCost()));
    if (description) description->SetContent(powerup->Description());
    if (auto* viewer = GetInChildren<PUAndBoostersViewer>()) viewer->SetPowerUp(powerup);
    // The map's display shows the coins itself.
    if (coinsUI && Engine::FindFirst<MainUIAnimations>()) coinsUI->SetActive(false);
}

void PowerupPurchasePopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "close") Close(onClose);
    if (buttonTag == "purchase") Purchase();
}

void PowerupPurchasePopup::Purchase() {
    Savegame& savegame = Savegame::Current();
    const int cost = powerup->PurchaseCost();
    if (savegame.coins < cost) return StorePopup::Show();
    const int amount = powerup->PurchaseAmount();
    savegame.coins -= cost;
    powerup->SetAmount(powerup->Amount() + amount);
    savegame.Save();
    const auto bought = Reward::GetPowerUpRewardName(powerup->type());
    if (auto* analytics = bought ? Analytics::Instance() : nullptr) {
        analytics->LogVCTransaction("PowerUpPurchase", std::vector(1, Reward(*bought, amount).GetAnalyticsInfo()),
                                    cost);
    }
    Close(onPurchase);
}

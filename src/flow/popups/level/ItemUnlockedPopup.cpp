#include "flow/popups/level/ItemUnlockedPopup.h"

#include "elements/powerups/AbstractPowerUp.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/ui/Text.h"
#include "flow/popups/PopupManager.h"
#include "flow/popups/level/BoostersDisplayer.h"
#include "services/state/LocalizationManager.h"

REGISTER_CLASS(ItemUnlockedPopup)

void ItemUnlockedPopup::Show(Gemvale::Core::PowerUps::AbstractPowerUp* powerup, Engine::Action onClose) {
    auto* popup = PopupManager::Create<ItemUnlockedPopup>("Game/ItemUnlockedPopup");
    if (!popup) return onClose();
    popup->powerup = powerup;
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
}

void ItemUnlockedPopup::OnStart() {
    if (!powerup) return;
    const auto text = [type = Engine::NameOf(powerup->type())](std::string_view key) {
        return LocalizationManager::Instance()->GetText(Engine::ToUpper(Engine::Format(key, type)));
    };
    if (titleText) titleText->SetContent(text("POWERUP_{0}_UNLOCK_TITLE"));
    if (descriptionText) descriptionText->SetContent(text("POWERUP_{0}_UNLOCK_MESSAGE"));
    if (auto* viewer = GetInChildren<PUAndBoostersViewer>()) viewer->SetPowerUp(powerup);
}

void ItemUnlockedPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "close") Close(onClose);
}

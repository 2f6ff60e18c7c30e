/*
 * Builds a popup with one button per authored language and hands the chosen language to the
 * caller's callback. The buttons are copied from a template and named after their languages. A
 * click arrives as such a name and is matched against the same list.
 */
#include "devtools/popups/LanguageSelectorPopup.h"

#include "engine/objects/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Text.h"
#include "flow/popups/PopupManager.h"
#include "services/MonoBehaviorExtensions.h"

REGISTER_CLASS(LanguageButton)
REGISTER_CLASS(LanguageSelectorPopup)

void LanguageSelectorPopup::Show(Engine::Callback<SystemLanguage> onClose) {
    auto* popup = PopupManager::Create<LanguageSelectorPopup>("Map/UICheatsLanguageSelectorPopup");
    if (!popup) return;
    popup->onClose = std::move(onClose);
    popup->AddButtons();
    PopupManager::Instance()->Show(popup);
}

void LanguageSelectorPopup::AddButtons() {
    for (const auto& [language, flag] : actionScriptableObj->languages) {
        LanguageButton* button = Engine::Instantiate(languageBtn, grid->Host());
        button->language = language;
        button->flag->SetSprite(flag);
        button->countryText->SetContent(Engine::NameOf(language));
        button->Host()->SetName(Engine::NameOf(language));  // which is its id too
    }
    // Hidden only after the loop, so that the copies are made from a template not yet switched off
    // here.
    languageBtn->Host()->SetActive(false);
}

void LanguageSelectorPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    // Closes without calling onClose, so the caller hears of no choice.
    if (buttonTag == "close") return CloseAfter(0);
    for (const Languages& offered : actionScriptableObj->languages) {
        if (Engine::NameOf(offered.language) != buttonTag) continue;
        onClose(offered.language);
        // The callback has already run; the popup just stays for another 0.2 seconds.
        return CloseAfter(0.2f);
    }
}

void LanguageSelectorPopup::CloseAfter(float seconds) {
    MonoBehaviorExtensions::DoAfterSeconds(this, seconds, [this] { Close(); });
}

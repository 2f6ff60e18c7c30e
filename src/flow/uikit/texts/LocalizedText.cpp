/*
 * Fetches the text of a key from LocalizationManager and puts it on the object's label: once at
 * the start, then whenever the key or the language changes.
 */
#include "flow/uikit/texts/LocalizedText.h"

#include "engine/drawing/WorldText.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/ui/Text.h"
#include "services/state/LocalizationManager.h"

REGISTER_CLASS(LocalizedText)

void LocalizedText::OnStart() {
    // Spaces around a key typed into the data would make the lookup miss; SetKey takes its value
    // as it comes.
    key = Engine::Trim(key);
    if (auto* label = Get<Engine::Text>(); label && !Get<Engine::WorldText>()) label->SetBestFit(true);
    LocalizationManager::Instance()->OnLanguageChanged.Add(this, &LocalizedText::Refresh);
    Refresh();
}

// The language hardly ever changes: without this, whoever is gone would be kept until then.
void LocalizedText::OnDestroy() {
    if (auto* texts = LocalizationManager::Instance()) texts->OnLanguageChanged.Remove(this, &LocalizedText::Refresh);
}

void LocalizedText::SetKey(const std::string& value) {
    if (key == value) return;
    key = value;
    Refresh();
}

void LocalizedText::Refresh() {
    std::string text = LocalizationManager::Instance()->GetText(key);
    if (uppercase) text = Engine::ToUpper(text);
    // Text in the world goes first, and a plain label is used only without it.
    if (auto* inWorld = Get<Engine::WorldText>()) {
        inWorld->SetText(text);
    } else if (auto* label = Get<Engine::Text>()) {
        label->SetContent(text);
    }
}

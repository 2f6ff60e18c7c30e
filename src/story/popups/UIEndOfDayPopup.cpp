/*
 * Shows the chapter's closing picture with its caption, and passes the caller's action to Close
 * when the player presses "close".
 */
#include "story/popups/UIEndOfDayPopup.h"

#include "engine/register/Register.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "flow/popups/PopupManager.h"
#include "services/state/LocalizationManager.h"
#include "story/chapters/CurrentChapter.h"

REGISTER_CLASS(UIEndOfDayPopup)

void UIEndOfDayPopup::Show(Engine::Action onClose) {
    auto* popup = PopupManager::Create<UIEndOfDayPopup>("Map/EndOfDayUIPopup");
    if (!popup) return onClose();
    popup->onClose = std::move(onClose);
    // Without chapter data the popup is still shown, with the picture and caption it was created
    // with.
    if (const ChapterData* chapter = CurrentChapter::Data()) {
        CurrentChapter::ShowPicture(chapter->endImage, popup->picture);
        const std::string caption = LocalizationManager::Instance()->GetText(chapter->endImage.textKey);
        if (popup->caption) popup->caption->SetContent(caption);
    }
    PopupManager::Instance()->Show(popup);
}

void UIEndOfDayPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    // A press in any state but Idle is ignored.
    if (buttonTag == "close" && state == State::Idle) Close(onClose);
}

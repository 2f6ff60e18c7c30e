/*
 * Shows a message with one button, and provides it to two services through function hooks that are
 * set at startup. Show fills in the texts at once but only stores the picture, which OnStart then
 * places. The action runs after the button is pressed, or straight away if there is no popup.
 */
#include "flow/popups/InfoPopup.h"

#include "engine/Game.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Sprite.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "flow/popups/PopupManager.h"
#include "services/bundles/RequiredAssetBundlesCheckerInfoErrorSO.h"
#include "services/outside/HelpShiftManager.h"
#include "services/state/LocalizationManager.h"

REGISTER_CLASS(InfoPopup)

// What keeps the content from coming is told on loading screens too, which have no popups of their own.
static const Engine::Game::Startup tellsErrorsOfContent([] {
    RequiredAssetBundlesCheckerInfoErrorSO::showPopup = [](const std::string& title, const std::string& message,
                                                           const std::string& button, Engine::Sprite* picture,
                                                           Engine::Action onDone) {
        // InfoPopup::Show goes through the PopupManager, so one has to exist first; the template
        // is only instantiated when none is found, to avoid a second.
        if (!Engine::FindFirst<PopupManager>()) Engine::Instantiate(Engine::LoadTemplate("Loading/Popups"));
        InfoPopup::Show(title, message, button, picture, std::move(onDone));
    };
});

static const Engine::Game::Startup answersForTheHelpDesk([] {
    HelpDeskClient::showClosedDesk = [] {
        // Unlike the content errors above, this message is simply left out where there is no
        // PopupManager.
        if (!Engine::FindFirst<PopupManager>()) return;
        auto* texts = LocalizationManager::Instance();
        InfoPopup::Show(texts->GetText("HELP_TITLE"), texts->GetText("HELP_MESSAGE"), texts->GetText("OK"),
                        Engine::Load<Engine::Sprite>("Art/Board/TileBlue"), {});
    };
});

void InfoPopup::Show(const std::string& title, const std::string& message, const std::string& btnText,
                     Engine::Sprite* imgInfo, Engine::Action onAction) {
    auto* popup = PopupManager::Create<InfoPopup>("Common/InfoPopup");
    // The caller's next step hangs on onAction, so it must not wait for a button that never
    // appears.
    if (!popup) return onAction();
    // Each text part is optional, so a layout may leave out its title, for example.
    if (popup->titleText) popup->titleText->SetContent(title);
    if (popup->messageText) popup->messageText->SetContent(message);
    if (popup->btnText) popup->btnText->SetContent(btnText);
    popup->imgInfo = imgInfo;
    popup->onAction = std::move(onAction);
    PopupManager::Instance()->Show(popup);
}

void InfoPopup::OnStart() {
    if (!imgInfoPivot) return;
    // Without a picture the whole pivot is hidden, so that no empty frame or placeholder stays
    // visible.
    imgInfoPivot->SetActive(bool(imgInfo));
    if (!imgInfo) return;
    if (auto* image = imgInfoPivot->GetInChildren<Engine::Image>()) image->SetSprite(imgInfo);
}

void InfoPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    // The tag is compared exactly, capital A included; a button tagged "close" does nothing here.
    if (buttonTag == "Action") Close(onAction);
}

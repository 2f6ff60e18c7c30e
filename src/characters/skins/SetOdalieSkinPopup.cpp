#include "characters/skins/SetOdalieSkinPopup.h"

#include <nlohmann/json.hpp>

#include "characters/CharacterData.h"
#include "characters/skins/SkinData.h"
#include "engine/system/Format.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "flow/popups/PopupButton.h"
#include "flow/popups/PopupManager.h"
#include "services/ButtonSkin.h"
#include "services/outside/Analytics.h"
#include "services/state/LocalizationManager.h"

REGISTER_CLASS(SetOdalieSkinPopup)
REGISTER_CLASS(SetOdalieSkinPopup::ButtonSkinInfo, .As("SetOdalieSkinPopup+ButtonSkinInfo"))

namespace {

constexpr Engine::Colour Silhouette{0, 0, 0, 0.4f};

Engine::Sprite* PortraitOf(const SkinData& skin) {
    return skin.GetExpression(nullptr);
}

void ShowOutfit(const ButtonSkin& button, const SkinData& skin, bool worn) {
    const std::string key = Engine::ToUpper("skin_description_" + skin.friendlyId);
    button.title->SetContent(LocalizationManager::Instance()->GetText(key));
    button.skinImg->SetSprite(PortraitOf(skin));
    button.goLocked->SetActive(false);
    button.goSelected->SetActive(worn);
}

void ShowOutfitToCome(const ButtonSkin& button, const SkinData& worn) {
    button.title->SetContent(LocalizationManager::Instance()->GetText("MORE_SOON"));
    button.skinImg->SetSprite(PortraitOf(worn));
    button.skinImg->SetColour(Silhouette);
    button.goSelected->SetActive(false);
    if (auto* pressable = button.Get<Engine::Button>()) pressable->SetInteractable(false);
}

}  // namespace

void SetOdalieSkinPopup::Show(SetSkinPopupOptionView view, Engine::Action onClose) {
    auto* popup = PopupManager::Create<SetOdalieSkinPopup>("Map/SetOdalieSkinPopup");
    if (!popup) return onClose();
    popup->currentView = view;
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
}

void SetOdalieSkinPopup::OnStart() {
    ShowPart(selectSkinView, currentView == SetSkinPopupOptionView::SetSkinView);
    ShowPart(infoView, currentView == SetSkinPopupOptionView::InfoView);
    const auto* odalie = LoadReferenced<CharacterData>(characterRef);
    const SkinData* worn = odalie ? odalie->GetCurrentSkinData() : nullptr;
    if (!worn) return;
    bigOdalie->SetSprite(PortraitOf(*worn));
    Engine::SceneObject* givenEarly = nullptr;
    Engine::SceneObject* placeholder = nullptr;
    for (const ButtonSkinInfo& info : allButtonSkins) {
        const ButtonSkin& button = *info.skinPopupButton->Get<ButtonSkin>();
        if (const auto* skin = LoadReferenced<SkinData>(info.skinRef)) {
            ShowOutfit(button, *skin, skin == worn);
            if (odalie->IsUnlocked(*skin) && !button.Host()->ActiveSelf()) givenEarly = button.Host();
        } else {
            ShowOutfitToCome(button, *worn);
            placeholder = button.Host();
        }
    }
    // The story gives her an outfit before the chapter that offers it.
    if (!givenEarly) return;
    givenEarly->SetActive(true);
    ShowPart(placeholder, false);
}

void SetOdalieSkinPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "close") {
        Close(onClose);
        return;
    }
    const ButtonSkinInfo* chosen = nullptr;
    for (const ButtonSkinInfo& info : allButtonSkins) {
        if (!IsAValidRef(info.skinRef.assetGUID)) continue;
        if (!chosen && info.skinPopupButton->Id() == buttonTag) chosen = &info;
        ShowPart(info.skinPopupButton->Get<ButtonSkin>()->goSelected, chosen == &info);
    }
    if (chosen) SetSkin(chosen->skinRef);
}

void SetOdalieSkinPopup::SetSkin(const AssetBundleAssetReference& skinRef) {
    auto* odalie = LoadReferenced<CharacterData>(characterRef);
    auto* skin = LoadReferenced<SkinData>(skinRef);
    if (!odalie || !skin) return;
    odalie->SetCurrentSkinData(skin);
    Analytics::LogEvent("outfitSelected", {{"choiceItem", skin->friendlyId}});
    bigOdalie->SetSprite(PortraitOf(*skin));
}

/*
 * Runs the store as a loop of popups. Choosing a pack closes the shelves and opens the connecting
 * popup, which turns into the error popup after a delay, and from there the player comes back to
 * the store. Each step opens the next from its Close action. No coins are given and no payment is
 * made on this path.
 */
#include "flow/economy/StorePopup.h"

#include "engine/drawing/Sprite.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "flow/popups/PopupButton.h"
#include "flow/popups/PopupManager.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(StorePopup)
REGISTER_CLASS(FakeStorePopup)
REGISTER_CLASS(FakeStoreConnectingPopup)
REGISTER_CLASS(FakeStoreErrorPopup)

namespace {

constexpr int packCount = 6;

template <class T>
T* ChildPart(const Engine::SceneObject* object, std::string_view child) {
    Engine::SceneObject* found = object->Find(child);
    return found ? found->GetInChildren<T>(true) : nullptr;
}

// Close needs an action without parameters; a pointer to Show would still require onClose, as
// default arguments don't go along with it.
void ReopenStore() {
    StorePopup::Show();
}

}  // namespace

void StorePopup::Show(Engine::Action onClose) {
    auto* popup = PopupManager::Create<StorePopup>("Map/StorePopup");
    // When there is no popup to close, the caller is answered right away and can go on.
    if (!popup) return onClose();
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
}

void StorePopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "close") Close(onClose);
}

void FakeStorePopup::OnStart() {
    if (!packsParent || packsParent->ChildCount() == 0) return;
    Engine::SceneObject* source = packsParent->Child(0);
    // The first child becomes pack 0 itself and is then the source of packs 1 to 5. Copies
    // therefore start with the contents of pack 0, and InitPack has to replace them.
    InitPack(source, 0);
    for (int i = 1; i < packCount; i++) InitPack(Engine::Instantiate(source, packsParent), i);
}

void FakeStorePopup::InitPack(Engine::SceneObject* pack, int packIdx) const {
    const TweaksSystem* tweaks = TweaksSystem::Instance();
    auto* icon = ChildPart<Engine::Image>(pack, "icon");
    // A pack beyond the end of packImages keeps the picture it was copied with.
    if (icon && packIdx < int(packImages.size())) icon->SetSprite(packImages[packIdx]);
    if (auto* amount = ChildPart<Engine::Text>(pack, "amount")) {
        // Pack 2 reads "FakeStoreCoinsPack2" and shows "N/A" if the tweaks have no such value.
        amount->SetContent(tweaks->TryGetStringValue(Engine::Format("FakeStoreCoinsPack{0}", packIdx), "N/A"));
    }
    if (auto* price = ChildPart<Engine::Text>(pack, "buy")) {
        price->SetContent(tweaks->TryGetStringValue(Engine::Format("FakeStorePricePack{0}", packIdx), "Err"));
    }
    if (auto* button = pack->GetInChildren<PopupButton>()) {
        // Pack 3 gets "purchasePack_3". The click handler compares only the beginning, so the base
        // tag must stay in front.
        button->id = Engine::Format("{0}_{1}", PURCHASE_BUTTON_BASE_TAG, packIdx);
    }
}

void FakeStorePopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    // Other tags, such as "close", are left to the plain store.
    if (!buttonTag.starts_with(PURCHASE_BUTTON_BASE_TAG)) return StorePopup::OnPopupPanelButtonClick(buttonTag);
    Close([] { FakeStoreConnectingPopup::Show(); });
}

void FakeStoreConnectingPopup::Show() {
    if (Popup* popup = PopupManager::CreatePopupFromName("FakeStoreConnectingPopup")) {
        PopupManager::Instance()->Show(popup);
    }
}

void FakeStoreConnectingPopup::OnStart() {
    // A stray tap beside the popup shouldn't end the wait; the "close" button or the delay does.
    closeOnBackgroundClicked = false;
    // The popup's way out ends it.
    MonoBehaviorExtensions::DoAfterSeconds(this, connectionDelay, [this] { Close(FakeStoreErrorPopup::Show); });
}

void FakeStoreConnectingPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    if (buttonTag == "close") Close(ReopenStore);
}

void FakeStoreErrorPopup::Show() {
    if (Popup* popup = PopupManager::CreatePopupFromName("FakeStoreErrorPopup")) {
        PopupManager::Instance()->Show(popup);
    }
}

void FakeStoreErrorPopup::OnPopupPanelButtonClick(const std::string&) {
    // Whatever the button's tag, the way leads back to the store.
    Close(ReopenStore);
}

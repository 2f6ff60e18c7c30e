/*
 * Taps a control by sending it a press and a lift directly. The other overloads narrow an object,
 * a name or the front popup down to one control, and a null on the way gives false.
 */
#include "devtools/automation/BotHand.h"

#include "flow/popups/PopupManager.h"
#include "flow/uikit/buttons/ClickableControl.h"
#include "services/GameObjectExtensions2.h"

bool BotHand::Release(ClickableControl* button) {
    // True tells that the tap was sent, not that the button acted on it.
    if (!button || !button->Host()->ActiveInHierarchy()) return false;
    button->OnPointerDown({});  // a drag that began on it would make it deaf
    button->OnPointerUp({});
    return true;
}

bool BotHand::ReleaseIn(Engine::SceneObject* object) {
    return object && Release(object->GetInChildren<ClickableControl>());
}

bool BotHand::Release(Engine::SceneObject* root, std::string_view name) {
    return root && ReleaseIn(TransformExtensions::FindRecursively(root, name));
}

bool BotHand::ReleaseInFrontPopup(std::string_view name) {
    const Popup* front = PopupManager::Front();
    return front && Release(front->Host(), name);
}

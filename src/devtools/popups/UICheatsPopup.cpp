/*
 * Copies a template row for the cheats in the asset's list and later runs them with the values the
 * rows hold. Row and cheat are tied by the tag alone, which OnStart stores and ExecuteAll looks
 * up.
 */
#include "devtools/popups/UICheatsPopup.h"

#include <algorithm>

#include "devtools/popups/CheatItem.h"
#include "engine/objects/Scene.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/Text.h"
#include "flow/popups/PopupManager.h"
#include "services/MonoBehaviorExtensions.h"

REGISTER_CLASS(UICheatsPopup)
REGISTER_CLASS(UICheatsFixFonts)

void UICheatsPopup::Show(Engine::Action onClose) {
    auto* popup = PopupManager::Create<UICheatsPopup>("Map/UICheatsPopup");
    if (!popup) return;
    popup->onClose = std::move(onClose);
    PopupManager::Instance()->Show(popup);
}

void UICheatsPopup::OnStart() {
    // The map reads its place in the story when it is entered.
    const bool isOnMap = Engine::ActiveScene()->Name() == "Map";
    for (const ActionCheat& cheat : actionScriptableObj->actionCheat) {
        // A cheat skipped here has no row, so ExecuteAll leaves it out as well.
        if (isOnMap && cheat.tagAction == ActionCheat::NodeTag) continue;
        auto* row = Engine::Instantiate(cheatItem, grid->Host())->Get<CheatItem>();
        row->Host()->SetName(cheat.tagAction);
        row->itemName->SetContent(cheat.nameAction);
        row->cheatTag = cheat.tagAction;
        row->ActivateInput(cheat.cheatType);
        cheatActions.UpdateValue(cheat, {row->Host()});
        allCheatsItems.push_back(row);
    }
    // The template is switched off last, so that the rows are copied from it while it is active.
    cheatItem->SetActive(false);
}

void UICheatsPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    const bool executes = buttonTag == "CheatsExecute";
    if (executes) ExecuteAll();
    if (executes || buttonTag == "close") {
        MonoBehaviorExtensions::DoAfterSeconds(this, executes ? 0.3f : 0, [this] { Close(); });
    }
}

void UICheatsPopup::ExecuteAll() {
    const auto& cheats = actionScriptableObj->actionCheat;
    for (const CheatItem* row : allCheatsItems) {
        // The search relies on the tags having come from this same list. They have to be unique,
        // as the first match is taken.
        cheatActions.ExecuteAction(*std::ranges::find(cheats, row->cheatTag, &ActionCheat::tagAction), row->Value());
    }
}

/*
 * Turns button clicks into automation runs. It hears every UIButtonClick through a shared signal
 * and picks the action by the button's id. For a preset it opens a popup that makes one button per
 * preset and hands the chosen one back to Play, which starts the run.
 */
#include "devtools/automation/UIAutomationScene.h"

#include "devtools/automation/UIAutomationPlayNormal.h"
#include "devtools/automation/UIAutomationTakeScreenShots.h"
#include "devtools/popups/UICheatsPopup.h"
#include "engine/objects/Scene.h"
#include "engine/system/Device.h"
#include "engine/ui/Text.h"
#include "flow/popups/PopupButton.h"
#include "flow/popups/PopupManager.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "services/SceneLoader.h"

REGISTER_CLASS(UIAutomationScene)
REGISTER_CLASS(UIAutomationConfigsPopup)

void UIAutomationScene::OnCreate() {
    UIButtonClick::onAnyButtonClick.Add(this, &UIAutomationScene::OnButtonClick);
}

void UIAutomationScene::OnStart() {
    presets = Engine::Instantiate(uiAutomationPresetsPrefab);
}

void UIAutomationScene::OnDestroy() {
    // The signal is static and outlives this object, so the handler must not stay in it.
    UIButtonClick::onAnyButtonClick.Remove(this, &UIAutomationScene::OnButtonClick);
}

void UIAutomationScene::Play(UIAutomationConfig* preset) {
    // Set first, because StartTest reads the preset right away.
    automatorPlayNormal->customConfig = preset;
    automatorPlayNormal->StartTest();
}

void UIAutomationScene::OnButtonClick(const std::string& id, UIButtonClick*) {
    // Any click does this, whatever its id, so that the device doesn't fall asleep during a long
    // run.
    Engine::Device::Current().KeepAwake(true);
    if (id == "OpenCheats") UICheatsPopup::Show();
    if (id == "RunNormal") SceneLoader::LoadScene("Home", "LoadingMap");
    if (id == "AutomatorOnlyLevels") automatorTakeScreenShots->StartTest();
    if (id == "AutomatorPlayPresset") {
        UIAutomationConfigsPopup::Show(presets->configPresets, {this, &UIAutomationScene::Play});
    }
}

void UIAutomationConfigsPopup::Show(const UIAutomationPresets::Presets& configPresets,
                                    Engine::Callback<UIAutomationConfig*> onConfigSelected) {
    auto* popup = PopupManager::Create<UIAutomationConfigsPopup>("Automation/UIAutomatorConfigsPopup");
    if (!popup) return;
    // Filled in before the popup is shown, since OnStart makes the buttons from it.
    popup->configPresets = configPresets;
    popup->onConfigSelected = std::move(onConfigSelected);
    PopupManager::Instance()->Show(popup);
}

void UIAutomationConfigsPopup::OnStart() {
    for (const auto& [name, preset] : configPresets) {
        // Copies the template beside itself, under the same parent.
        Engine::SceneObject* button = Engine::Instantiate(goConfigPresset, goConfigPresset->Parent());
        button->SetName(name);
        button->GetInChildren<Engine::Text>()->SetContent(name);
        // The preset's name serves as the id, and OnPopupPanelButtonClick finds the preset again
        // by it.
        button->GetInChildren<PopupButton>()->id = name;
    }
    // Hidden only after the loop, so that the copies are made from an active template.
    goConfigPresset->SetActive(false);
}

void UIAutomationConfigsPopup::OnPopupPanelButtonClick(const std::string& buttonTag) {
    // Presets are looked up first, so one named "close" would be chosen rather than close the
    // popup.
    if (const auto* preset = configPresets.Find(buttonTag)) {
        // The callback and the preset are copied into the lambda, so it doesn't depend on the
        // popup's members when it runs.
        Close([chosen = onConfigSelected, preset = *preset] { chosen(preset); });
    } else if (buttonTag == "close") {
        Close();
    }
}

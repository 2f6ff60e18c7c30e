#pragma once

#include <string>

#include "devtools/automation/UIAutomationConfig.h"
#include "engine/objects/Callback.h"
#include "flow/popups/Popup.h"

class UIAutomationPlayNormal;
class UIAutomationTakeScreenShots;
class UIButtonClick;

// The screen from which a developer starts the bots. Only the command line of the debug program leads here.
class UIAutomationScene : public Engine::Component {
public:
    Engine::Ref<UIAutomationPresets> presets;  // from its first frame on

    void Play(UIAutomationConfig* preset);

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void OnButtonClick(const std::string& id, UIButtonClick*);

    Engine::Ref<UIAutomationPresets> uiAutomationPresetsPrefab;
    Engine::Ref<UIAutomationPlayNormal> automatorPlayNormal;
    Engine::Ref<UIAutomationTakeScreenShots> automatorTakeScreenShots;

    BOOST_DESCRIBE_CLASS(UIAutomationScene, (Engine::Component), (), (),
                         (uiAutomationPresetsPrefab, automatorPlayNormal, automatorTakeScreenShots))
};

// A button for each preset.
class UIAutomationConfigsPopup : public Popup {
public:
    static void Show(const UIAutomationPresets::Presets& configPresets,
                     Engine::Callback<UIAutomationConfig*> onConfigSelected);

    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    Engine::Ref<Engine::SceneObject> goConfigPresset;
    Engine::Callback<UIAutomationConfig*> onConfigSelected;
    UIAutomationPresets::Presets configPresets;

    BOOST_DESCRIBE_CLASS(UIAutomationConfigsPopup, (Popup), (), (), (goConfigPresset))
};

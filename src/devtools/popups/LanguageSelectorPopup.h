#pragma once

#include "devtools/popups/CheatActions.h"
#include "flow/popups/Popup.h"

namespace Engine {
class GridGroup;
class Image;
class Text;
}  // namespace Engine

// A flag with its language's name.
class LanguageButton : public Engine::Component {
public:
    Engine::Ref<Engine::Image> flag;
    Engine::Ref<Engine::Text> countryText;
    SystemLanguage language = SystemLanguage::English;

    BOOST_DESCRIBE_CLASS(LanguageButton, (Engine::Component), (flag, countryText, language), (), ())
};

// A button for each language that the cheats offer.
class LanguageSelectorPopup : public Popup {
public:
    // Calls back only when one was chosen.
    static void Show(Engine::Callback<SystemLanguage> onClose);

    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    void AddButtons();
    void CloseAfter(float seconds);

    Engine::Callback<SystemLanguage> onClose;
    Engine::Ref<LanguageButton> languageBtn;
    Engine::Ref<Engine::GridGroup> grid;
    Engine::Ref<ActionsScriptableObject> actionScriptableObj;

    BOOST_DESCRIBE_CLASS(LanguageSelectorPopup, (Popup), (), (), (languageBtn, grid, actionScriptableObj))
};

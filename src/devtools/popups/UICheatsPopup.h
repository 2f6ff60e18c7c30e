#pragma once

#include <vector>

#include "devtools/popups/CheatActions.h"
#include "flow/popups/Popup.h"

namespace Engine {
class Font;
class GridGroup;
}  // namespace Engine
class CheatItem;

// A row for each cheat, with its present value. Its button executes all of them, changed or not.
class UICheatsPopup : public Popup {
public:
    static void Show(Engine::Action onClose = {});

    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    void ExecuteAll();

    Engine::Action onClose;  // only kept
    Engine::Ref<Engine::SceneObject> cheatItem;
    Engine::Ref<Engine::GridGroup> grid;
    Engine::Ref<ActionsScriptableObject> actionScriptableObj;
    GeneralCheatsActions cheatActions;
    std::vector<Engine::Ref<CheatItem>> allCheatsItems;

    BOOST_DESCRIBE_CLASS(UICheatsPopup, (Popup), (), (), (cheatItem, grid, actionScriptableObj))
};

// Names the font of the cheats' templates, for those who author them.
class UICheatsFixFonts : public Engine::Component {
public:
    Engine::Ref<Engine::Font> fontToUse;

    BOOST_DESCRIBE_CLASS(UICheatsFixFonts, (Engine::Component), (fontToUse), (), ())
};

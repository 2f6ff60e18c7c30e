#pragma once

#include <string>
#include <vector>

#include "flow/popups/Popup.h"

namespace Engine {
class Text;
}

// Lists all tuning values, page by page.
class UICheatsTweaksPopup : public Popup {
public:
    // Nobody is told when it closes.
    static void Show(Engine::Action onClose = {});

    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    void TurnPage(int step);

    Engine::Ref<Engine::Text> titleField;
    Engine::Ref<Engine::Text> textField;
    int linesPerPage = 24;
    std::vector<std::string> lines;
    int page = 0;

    BOOST_DESCRIBE_CLASS(UICheatsTweaksPopup, (Popup), (), (), (titleField, textField, linesPerPage))
};

#pragma once

#include "flow/popups/Popup.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine

// The photograph with which a chapter ends.
class UIEndOfDayPopup : public Popup {
public:
    static void Show(Engine::Action onClose);

    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    Engine::Ref<Engine::Image> picture;
    Engine::Ref<Engine::Text> caption;  // may be left out
    Engine::Action onClose;

    BOOST_DESCRIBE_CLASS(UIEndOfDayPopup, (Popup), (), (), (picture, caption))
};

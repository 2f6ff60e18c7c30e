#pragma once

#include "flow/popups/Popup.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine

// The photograph with which a chapter ends.
class UIEndOfDayPopup : public Popup {
public:
    // Calls back when it has left the screen, so that nothing comes over it.
    static void Show(Engine::Action onClose);

    void AnimateOut(Engine::Action onDone) override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    Engine::Ref<Engine::Image> picture;
    Engine::Ref<Engine::Text> caption;  // may be left out
    Engine::Action onClose;

    BOOST_DESCRIBE_CLASS(UIEndOfDayPopup, (Popup), (), (), (picture, caption))
};

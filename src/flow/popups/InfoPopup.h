/*
 * Declares a popup whose contents are handed over by the static Show and kept until the button is
 * pressed.
 */
#pragma once

#include "flow/popups/PellwynPopup.h"

namespace Engine {
class Sprite;
class Text;
}  // namespace Engine

// Says something and waits for the one button.
class InfoPopup : public PellwynPopup {
public:
    // The picture may be none.
    static void Show(const std::string& title, const std::string& message, const std::string& btnText,
                     Engine::Sprite* imgInfo, Engine::Action onAction);

    void OnStart() override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    // Kept from Show until the button closes the popup.
    Engine::Action onAction;
    Engine::Ref<Engine::Text> titleText;
    Engine::Ref<Engine::Text> messageText;
    Engine::Ref<Engine::Text> btnText;
    // Holds the image; switched off when there is no picture.
    Engine::Ref<Engine::SceneObject> imgInfoPivot;
    // Comes from Show, not from the layout, so it isn't in the description below.
    Engine::Ref<Engine::Sprite> imgInfo;

    BOOST_DESCRIBE_CLASS(InfoPopup, (PellwynPopup), (), (), (titleText, messageText, btnText, imgInfoPivot))
};

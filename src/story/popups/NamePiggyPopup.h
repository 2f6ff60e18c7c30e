#pragma once

#include <optional>
#include <string>

#include "engine/tween/Tween.h"
#include "flow/popups/Popup.h"

namespace Engine {
class CanvasGroup;
class Rect;
class TextInput;
}  // namespace Engine

// Asks for the piglet's name, and can't be left without one. It moves out of the way of a keyboard on the screen.
class NamePiggyPopup : public Popup {
public:
    static constexpr const char* DefaultPiggyNameKey = "DEFAULT_PIGGY_NAME";

    // The name is plain text, and never empty.
    static void Show(Engine::Callback<const std::string&> onDone);

    Engine::Ref<Engine::TextInput> inputField;

    void OnCreate() override;
    void OnUpdate() override;
    void AnimateIn(Engine::Action onShown) override;
    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    void MoveContentTo(Engine::Rect* holder);

    Engine::Ref<Engine::Rect> topPivot;
    Engine::Ref<Engine::Rect> centerPivot;
    Engine::Ref<Engine::Rect> content;
    Engine::Ref<Engine::CanvasGroup> okButtonGroup;
    Engine::Tween transitionSeq;
    Engine::Callback<const std::string&> onDone;
    std::optional<bool> keyboardWasVisible;

    BOOST_DESCRIBE_CLASS(NamePiggyPopup, (Popup), (inputField), (), (topPivot, centerPivot, content, okButtonGroup))
};

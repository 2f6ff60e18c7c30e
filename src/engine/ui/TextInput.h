#pragma once

#include "engine/Event.h"
#include "engine/input/Pointer.h"

namespace Engine {

class Text;

// A line that the player can write in. A click on it begins, Enter or a click elsewhere ends.
class TextInput : public Component, public PointerClickHandler {
public:
    Event<const std::string&> OnChanged;
    Event<const std::string&> OnSubmitted;

    // "Text" in files.
    const std::string& Content() const { return content; }
    void SetContent(std::string value);
    int CharacterLimit() const { return characterLimit; }  // 0 means none
    void SetCharacterLimit(int value) { characterLimit = value; }

    void Activate();
    void Deactivate();
    bool IsActive() const;
    // Of the screen, on a phone.
    static bool KeyboardVisible();

    // What was typed while some line is active.
    static void Type(const std::string& letters);
    static void Erase();
    static void Submit();

    void OnPointerClick(const Pointer& pointer) override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void Show();

    std::string content;
    int characterLimit = 0;
    Ref<Engine::Text> text;         // shows what is written
    Ref<Engine::Text> placeholder;  // shown while nothing is

    BOOST_DESCRIBE_CLASS(TextInput, (Component),
                         (Content, SetContent, CharacterLimit, SetCharacterLimit, Activate, Deactivate), (),
                         (content, characterLimit, text, placeholder))
};

}  // namespace Engine

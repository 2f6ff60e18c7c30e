#pragma once

#include "engine/input/Pointer.h"
#include "engine/objects/Event.h"
#include "engine/register/Register.h"

namespace Engine {

class Text;

// A line that the player can write in. A click on it begins; Enter, or a press elsewhere, ends.
class TextInput : public Component, public PointerClickHandler {
public:
    Event<const std::string&> OnChanged;
    Event<const std::string&> OnSubmitted;  // by Enter

    // "text" in files.
    const std::string& Content() const { return text; }
    void SetContent(std::string value);
    int CharacterLimit() const { return characterLimit; }  // 0 means none
    void SetCharacterLimit(int value) { characterLimit = value; }
    Engine::Text* Placeholder() const;

    void Activate();
    void Deactivate();
    bool IsActive() const { return Active() == this; }
    // The one that is being written in, or none.
    static TextInput* Active();
    // That of a phone, which covers a part of the screen.
    static bool KeyboardVisible();

    // What the keyboard does to the active one.
    void Type(std::string_view letters);
    void Erase();
    void Submit();

    void OnPointerClick(const Pointer&) override { Activate(); }
    void OnStart() override { Show(); }
    void OnUpdate() override;
    void OnDisable() override { Deactivate(); }

private:
    void Show();

    std::string text;
    int characterLimit = 0;
    Ref<Engine::Text> label;        // shows what is written
    Ref<Engine::Text> placeholder;  // shown while nothing is

    BOOST_DESCRIBE_CLASS(TextInput, (Component), (Activate, Deactivate), (), (text, characterLimit, label, placeholder))
};

}  // namespace Engine

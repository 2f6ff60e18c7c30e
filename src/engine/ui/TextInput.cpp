/*
 * Edits one line of text and shows it through a label, with a placeholder while it is empty and
 * not in use. Type and Erase go through SetContent, which applies the limit, shows the text and
 * raises OnChanged. One input at a time is active, held in a variable that all of them share.
 */
#include "engine/ui/TextInput.h"

#include <SDL.h>

#include "engine/Time.h"
#include "engine/drawing/Window.h"
#include "engine/input/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/system/Utf8.h"
#include "engine/ui/Text.h"

namespace Engine {

REGISTER_CLASS(TextInput)

namespace {
Ref<TextInput> active;
}

TextInput* TextInput::Active() {
    return active;
}

bool TextInput::KeyboardVisible() {
    return active && Window::IsOpen() && SDL_HasScreenKeyboardSupport();
}

void TextInput::SetContent(std::string value) {
    // The limit counts code points and not bytes, so an "é" of two bytes can count as one, and the
    // cut never falls inside a character's bytes.
    std::u32string letters = FromUtf8(value);
    if (characterLimit > 0 && int(letters.size()) > characterLimit) {
        letters.resize(characterLimit);
        value = ToUtf8(letters);
    }
    if (text == value) return;
    text = std::move(value);
    Show();
    OnChanged.Raise(text);
}

Text* TextInput::Placeholder() const {
    return placeholder;
}

void TextInput::Activate() {
    if (IsActive() || !ActiveAndEnabled()) return;
    // The former one ends before this one begins; the other way round, its Deactivate would stop
    // the text input just started.
    if (active) active->Deactivate();
    active = this;
    if (Window::IsOpen()) SDL_StartTextInput();
    Show();
}

void TextInput::Deactivate() {
    if (!IsActive()) return;
    // Cleared before Show, which then leaves out the caret and may bring back the placeholder.
    active = nullptr;
    if (Window::IsOpen()) SDL_StopTextInput();
    Show();
}

void TextInput::Type(std::string_view letters) {
    SetContent(text + std::string(letters));
}

void TextInput::Erase() {
    std::u32string letters = FromUtf8(text);
    if (letters.empty()) return;
    letters.pop_back();
    SetContent(ToUtf8(letters));
}

void TextInput::Submit() {
    const Ref<TextInput> self = this;
    // Ends the writing before the event, so that a listener may activate another input and it
    // stays active.
    Deactivate();
    if (self) OnSubmitted.Raise(text);
}

void TextInput::OnUpdate() {
    if (!IsActive()) return;
    if (Input::PointerPressed()) {
        const SceneObject* target = EventSystem::TargetAt(Input::PointerPosition());
        if (!target || !target->IsBelow(Host())) {
            Deactivate();
            return;
        }
    }
    // Needed at each update, because the caret depends on the time.
    Show();
}

void TextInput::Show() {
    if (placeholder) placeholder->SetEnabled(text.empty() && !IsActive());
    if (!label) return;
    // The caret blinks; it keeps its place when it can't be seen, so that the text doesn't move.
    const bool isCaretSeen = IsActive() && std::fmod(Time::RealNow(), 1.0f) < 0.5f;
    // At 3.2 seconds the caret is seen, at 3.7 it is drawn clear. It goes into the label and never
    // into the text itself.
    label->SetContent(!IsActive() ? text : text + (isCaretSeen ? "|" : "<color=#00000000>|</color>"));
}

}  // namespace Engine

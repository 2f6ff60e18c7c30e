/*
 * Reads and writes the value of one cheat row through whichever of its fields is active. The cheat
 * type switches its own kind of field on and the others off, and the other methods find their
 * target by looking for the active one. A click flips a boolean at once, or opens a selector that
 * writes the value back when something is chosen.
 */
#include "devtools/popups/CheatItem.h"

#include <algorithm>

#include "devtools/popups/LanguageSelectorPopup.h"
#include "devtools/popups/NodeSelectorPopup.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextInput.h"

REGISTER_CLASS(CheatItem::CheatField, .As("CheatItem+CheatField"))
REGISTER_CLASS(CheatItem)

namespace {

template <class T>
T* PartOf(const Engine::SceneObject* field) {
    return field ? field->GetInChildren<T>() : nullptr;
}

}  // namespace

void CheatItem::ActivateInput(ActionCheat::CheatType cheatType) {
    for (const CheatField& field : fields) field.goField->SetActive(field.cheatType == cheatType);
}

const CheatItem::CheatField* CheatItem::ActiveField() const {
    const auto found = std::ranges::find_if(fields, [](const CheatField& one) { return one.goField->ActiveSelf(); });
    return found == fields.end() ? nullptr : &*found;
}

Engine::SceneObject* CheatItem::GetActiveField() const {
    const CheatField* field = ActiveField();
    return field ? field->goField : nullptr;
}

ActionCheat::CheatType CheatItem::GetCheatItemType() const {
    const CheatField* field = ActiveField();
    // With no active field the row counts as a text input, so SetValue ends in
    // ChangeInputFielText, which finds no input and does nothing.
    return field ? field->cheatType : ActionCheat::CheatType::cheatTypeTextInput;
}

Engine::Text* CheatItem::itemText() const {
    return PartOf<Engine::Text>(GetActiveField());
}

std::string CheatItem::Value() const {
    if (const auto* input = PartOf<Engine::TextInput>(GetActiveField())) return input->Content();
    return itemText() ? itemText()->Content() : "";
}

void CheatItem::SetValue(const std::string& value) {
    if (GetCheatItemType() == ActionCheat::CheatType::cheatTypeTextInput) return ChangeInputFielText(value);
    // Fields of the other two types must have a Text among their children.
    itemText()->SetContent(value);
}

void CheatItem::ChangeInputFielText(const std::string& newText) {
    if (auto* input = PartOf<Engine::TextInput>(GetActiveField())) input->SetContent(newText);
}

void CheatItem::ClickOnBooleanField() {
    // Anything but ON, an empty text included, becomes ON.
    SetValue(Value() == "ON" ? "OFF" : "ON");
}

void CheatItem::ClickShowSelector() {
    // Rows with any other tag have no selector, and the click does nothing.
    if (cheatTag == ActionCheat::LanguageTag) {
        LanguageSelectorPopup::Show({this, [this](SystemLanguage language) { SetValue(Engine::NameOf(language)); }});
    } else if (cheatTag == ActionCheat::NodeTag) {
        NodeSelectorPopup::Show(Value(), {this, &CheatItem::SetValue});
    }
}

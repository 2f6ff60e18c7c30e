#pragma once

#include <string>
#include <vector>

#include "devtools/popups/CheatActions.h"
#include "engine/objects/Component.h"

namespace Engine {
class Text;
}

// A row of the cheats popup: a label, and one of three fields for its value. It only holds the value.
class CheatItem : public Engine::Component {
public:
    struct CheatField {
        Engine::Ref<Engine::SceneObject> goField;
        ActionCheat::CheatType cheatType = ActionCheat::CheatType::cheatTypeTextInput;

        BOOST_DESCRIBE_CLASS(CheatField, (), (goField, cheatType), (), ())
    };

    Engine::Ref<Engine::Text> itemName;
    std::vector<CheatField> fields;
    std::string cheatTag;

    void ActivateInput(ActionCheat::CheatType cheatType);
    Engine::SceneObject* GetActiveField() const;
    ActionCheat::CheatType GetCheatItemType() const;

    // What shows the value. While somebody writes it has a caret too, so the value is asked for by Value.
    Engine::Text* itemText() const;
    std::string Value() const;
    void SetValue(const std::string& value);
    void ChangeInputFielText(const std::string& newText);

    void ClickOnBooleanField();
    void ClickShowSelector();

private:
    const CheatField* ActiveField() const;

    BOOST_DESCRIBE_CLASS(CheatItem, (Engine::Component),
                         (itemName, fields, cheatTag, ClickOnBooleanField, ClickShowSelector), (), ())
};

#pragma once

#include <string>
#include <vector>

#include "engine/content/Resources.h"
#include "engine/register/Register.h"
#include "services/state/LocalizationManager.h"

namespace Engine {
class Sprite;
}

// One row of the cheats popup, as it is authored.
struct ActionCheat {
    enum class CheatType { cheatTypeTextInput, cheatTypeBool, cheatTypeOpenView };
    BOOST_DESCRIBE_NESTED_ENUM(CheatType, cheatTypeTextInput, cheatTypeBool, cheatTypeOpenView)

    // The two whose value comes from a popup of its own.
    static constexpr const char* LanguageTag = "languageSelector";
    static constexpr const char* NodeTag = "chooseNode";

    std::string nameAction;  // its label
    std::string tagAction;   // which cheat it is
    CheatType cheatType = CheatType::cheatTypeTextInput;

    BOOST_DESCRIBE_CLASS(ActionCheat, (), (nameAction, tagAction, cheatType), (), ())
};

// One button of the language selector, as it is authored.
struct Languages {
    SystemLanguage language = SystemLanguage::English;
    Engine::Ref<Engine::Sprite> flag;

    BOOST_DESCRIBE_CLASS(Languages, (), (language, flag), (), ())
};

// What the cheats popup and its language selector offer, in their order.
class ActionsScriptableObject : public Engine::Asset {
public:
    std::vector<ActionCheat> actionCheat;
    std::vector<Languages> languages;

    BOOST_DESCRIBE_CLASS(ActionsScriptableObject, (Engine::Asset), (actionCheat, languages), (), ())
};

// What the rows of the cheats popup show and do.
class AbstractCheatActions {
public:
    virtual ~AbstractCheatActions() = default;

    virtual void ExecuteAction(const ActionCheat& _actionCheat, const std::string& _value) = 0;
    // Shows the present value in the row, which is the first of these objects.
    virtual void UpdateValue(const ActionCheat& actionCheat, const std::vector<Engine::SceneObject*>& component) = 0;
};

// The game's cheats, by their tags. They change what is in memory; the game's next save keeps it. A value that makes no
// sense for its cheat does nothing.
class GeneralCheatsActions : public AbstractCheatActions {
public:
    void ExecuteAction(const ActionCheat& _actionCheat, const std::string& _value) override;
    void UpdateValue(const ActionCheat& actionCheat, const std::vector<Engine::SceneObject*>& component) override;
};

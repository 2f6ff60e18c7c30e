#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/content/Resources.h"
#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// Tuning values that several presets share, by their names.
class UIAutomationTweaks : public Engine::Asset {
public:
    using Values = Engine::OrderedMap<std::string, std::string>;

    Values tweaks;

    BOOST_DESCRIBE_CLASS(UIAutomationTweaks, (Engine::Asset), (tweaks), (), ())
};

// A preset of the bots: what the player is given, how levels end, and what is chosen on the map.
class UIAutomationConfig : public Engine::Asset {
public:
    enum class EndGameFlow { Retry, SoftLose, Lose };
    BOOST_DESCRIBE_NESTED_ENUM(EndGameFlow, Retry, SoftLose, Lose)
    enum class CustomizableItemSelector { Random, OptionA, OptionB, OptionC };
    BOOST_DESCRIBE_NESTED_ENUM(CustomizableItemSelector, Random, OptionA, OptionB, OptionC)
    enum class DialogueOption { Random, OptionA, OptionB };
    BOOST_DESCRIBE_NESTED_ENUM(DialogueOption, Random, OptionA, OptionB)

    Engine::Ref<UIAutomationTweaks> defaultTweaks;
    UIAutomationTweaks::Values extraTweaks;

    bool disableTutorials = false;
    bool infiniteLives = false;
    int coins = -1;  // below 0 the player keeps their own, like the stars
    int stars = -1;

    bool gameCheats = false;               // the overlay is shown in levels
    int playTestTimeSeconds = 0;           // how long a board is played before it is ended
    int loseObjective = 15;                // moves left for the bonus of a won level
    std::vector<EndGameFlow> endGameFlow;  // how the tries at each level end before it is won

    bool skipTasks = false;
    CustomizableItemSelector customizableItemSelector = CustomizableItemSelector::Random;
    DialogueOption dialogueOption = DialogueOption::Random;

    // Both sets of tuning values as one, merged at the first call. Its own win.
    const UIAutomationTweaks::Values& configTweaks();

private:
    std::optional<UIAutomationTweaks::Values> _configTweaks;

    BOOST_DESCRIBE_CLASS(UIAutomationConfig, (Engine::Asset),
                         (defaultTweaks, extraTweaks, disableTutorials, infiniteLives, coins, stars, gameCheats,
                          playTestTimeSeconds, loseObjective, endGameFlow, skipTasks, customizableItemSelector,
                          dialogueOption),
                         (), ())
};

// All presets, by their names.
class UIAutomationPresets : public Engine::Component {
public:
    using Presets = Engine::OrderedMap<std::string, Engine::Ref<UIAutomationConfig>>;

    Presets configPresets;

    BOOST_DESCRIBE_CLASS(UIAutomationPresets, (Engine::Component), (configPresets), (), ())
};

/*
 * Merges the shared tuning values with the preset's own into one table, which is kept for later
 * calls.
 */
#include "devtools/automation/UIAutomationConfig.h"

#include "engine/system/Log.h"

REGISTER_ENUM(UIAutomationConfig::EndGameFlow, .As("UIAutomationConfig+EndGameFlow"))
REGISTER_ENUM(UIAutomationConfig::CustomizableItemSelector, .As("UIAutomationConfig+CustomizableItemSelector"))
REGISTER_ENUM(UIAutomationConfig::DialogueOption, .As("UIAutomationConfig+DialogueOption"))
REGISTER_CLASS(UIAutomationTweaks)
REGISTER_CLASS(UIAutomationConfig)
REGISTER_CLASS(UIAutomationPresets)

const UIAutomationTweaks::Values& UIAutomationConfig::configTweaks() {
    // Later changes to either source are not seen once the table exists.
    if (_configTweaks) return *_configTweaks;
    if (!defaultTweaks) Engine::Log::Warning("WARNING - Not default tweaks");
    auto& merged = _configTweaks.emplace(defaultTweaks ? defaultTweaks->tweaks : UIAutomationTweaks::Values());
    for (const auto& [key, value] : extraTweaks) {
        if (merged.Has(key)) Engine::Log::Warning("The preset " + Name() + " replaces the shared value of " + key);
        // Written after the shared values, so the preset wins: shared 1 and own 2 give 2, with a
        // warning.
        merged[key] = value;
    }
    return merged;
}

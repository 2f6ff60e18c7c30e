/*
 * Connects the tags of the cheat rows to functions that show a present value and functions that
 * apply a new one. Both public methods look the tag up in one table, and a tag that is not in it
 * does nothing. Applying turns the row's text into what the cheat needs, such as a number, a
 * language or a place in the story. Stars and level also refresh their display on the map, if
 * there is one.
 */
#include "devtools/popups/CheatActions.h"

#include <functional>
#include <map>

#include "board/grid/ConfigurationSets.h"
#include "core/UseFramework.h"
#include "devtools/popups/CheatItem.h"
#include "devtools/popups/NodeSelectorPopup.h"
#include "elements/powerups/AbstractPowerUp.h"
#include "engine/Time.h"
#include "engine/drawing/Sprite.h"
#include "engine/system/Format.h"
#include "flow/economy/LivesSystem.h"
#include "flow/popups/MainUIAnimations.h"
#include "flow/uikit/UIStars.h"
#include "services/state/PellwynBlackboard.h"
#include "story/hud/MapLevelButton.h"
#include "story/map/MapFSM.h"

REGISTER_ENUM(ActionCheat::CheatType, .As("ActionCheat+CheatType"))
REGISTER_CLASS(ActionCheat)
REGISTER_CLASS(Languages)
REGISTER_CLASS(ActionsScriptableObject)

namespace {

using Engine::ToText;
constexpr auto Normal = Savegame::GameContext::NormalProgression;
// What the story row shows until a place is chosen; JumpInStory takes it as no choice.
constexpr const char* NoJump = "-";

struct Cheat {
    std::function<std::string()> show;  // none: the row keeps its template's text
    std::function<void(const std::string&)> execute;
};

// Lets a cheat that needs a number accept text: "12" calls execute(12), while text that is no
// number is dropped.
auto WithNumber(void (*execute)(int)) {
    return [execute](const std::string& text) {
        if (const auto number = Engine::ParseInt(text)) execute(*number);
    };
}

AbstractPowerUp& Hammer() {
    return *PowerUpsSet::Instance()->GetPrefabByPowerUpType(PowerupType::Hammer);
}

// None away from the map.
template <class T>
T* OnMapDisplay() {
    const MapFSM* map = MapFSM::Instance();
    return map ? map->mainUIAnimations->GetInChildren<T>(true) : nullptr;
}

void SetStars(int stars) {
    // The savegame is written first, because the counter is refreshed from it.
    Savegame::Current().starsCount = stars;
    if (auto* counter = OnMapDisplay<UIStars>()) counter->UpdateStarsWithSaveGame();
}

void SetLevel(int level) {
    Savegame::Current().SetNextLevel(level, Normal);
    if (auto* button = OnMapDisplay<MapLevelButton>()) button->UpdateLevelButtonWithSaveGame();
}

void GiveInfiniteLives(int seconds) {
    // A row left alone holds ON or OFF, which is no number and so does not get this far. Zero and
    // negative numbers are dropped here.
    if (seconds > 0) LivesSystem::AddInfiniteLivesPeriod(seconds, true);
}

void SetLanguage(const std::string& name) {
    // Expects the enum's name, which is what the language selector writes into the row. An unknown
    // name leaves the language as it is.
    const auto language = Engine::ParseEnum<SystemLanguage>(name);
    if (language) LocalizationManager::Instance()->LoadLanguage(*language, true);
}

// Every row is executed, so one that was left alone must not send the player back to the first day.
void JumpInStory(const std::string& place) {
    if (place == NoJump) return;
    const std::vector<std::string> pieces = NodeSelectorPopup::Pieces(place);
    // A piece that is missing or not a number counts as 0: the pieces 3 and 2 alone end in
    // FakeChapterProgress(3, 2, "null").
    const auto number = [&](std::size_t i) { return i < pieces.size() ? Engine::ParseInt(pieces[i]).value_or(0) : 0; };
    // The map replays the days before the chosen one; what later days have left has to go.
    Savegame& savegame = Savegame::Current();
    savegame.ResetMapStatus();
    savegame.storyProgressMainCompanion = savegame.storyProgressSecondaryCompanion = {};
    // Only the custom name survives; the other fields go back to their defaults.
    for (auto& [id, character] : savegame.charactersInfo) character = {.customName = character.customName};
    PellwynBlackboard::Instance()->FakeChapterProgress(number(0), number(1), pieces.size() > 2 ? pieces[2] : "null");
}

const Cheat* FindCheat(const std::string& tag) {
    // Built on the first call and kept, so the returned pointers stay valid. The values are not
    // kept: show reads the present one whenever it is called.
    static const std::map<std::string, Cheat> cheats{
        {"timeScale",
         {[] { return ToText(Engine::Time::Scale()); }, WithNumber([](int n) { Engine::Time::SetScale(float(n)); })}},
        {"stars", {[] { return ToText(Savegame::Current().starsCount); }, WithNumber(SetStars)}},
        {"coins",
         {[] { return ToText(Savegame::Current().coins); }, WithNumber([](int n) { Savegame::Current().coins = n; })}},
        {"level", {[] { return ToText(Savegame::Current().GetNextLevel(Normal)); }, WithNumber(SetLevel)}},
        {"powerups", {[] { return ToText(Hammer().Amount()); }, WithNumber([](int n) { Hammer().SetAmount(n); })}},
        {"lives", {[] { return ToText(LivesSystem::Instance().Lives()); }, WithNumber([](int n) {
                       LivesSystem::Instance().SetLives(n);
                   })}},
        {"infiniteLivesTime",
         {[] { return LivesSystem::InfiniteLives() ? "ON" : "OFF"; }, WithNumber(GiveInfiniteLives)}},
        {"noTutorials",
         {{}, [](const std::string& text) { PellwynBlackboard::Instance()->SetDisableTutorials(text == "ON"); }}},
        {ActionCheat::LanguageTag, {[] { return LocalizationManager::Instance()->GetLanguageLoaded(); }, SetLanguage}},
        {ActionCheat::NodeTag, {[] { return NoJump; }, JumpInStory}}};
    const auto found = cheats.find(tag);
    return found == cheats.end() ? nullptr : &found->second;
}

}  // namespace

void GeneralCheatsActions::ExecuteAction(const ActionCheat& _actionCheat, const std::string& _value) {
    if (const Cheat* cheat = FindCheat(_actionCheat.tagAction)) cheat->execute(_value);
}

void GeneralCheatsActions::UpdateValue(const ActionCheat& actionCheat,
                                       const std::vector<Engine::SceneObject*>& component) {
    const Cheat* cheat = FindCheat(actionCheat.tagAction);
    // The list must not be empty, and its first object must carry a CheatItem.
    if (cheat && cheat->show) component.front()->Get<CheatItem>()->SetValue(cheat->show());
}

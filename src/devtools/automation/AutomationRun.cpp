/*
 * Brings the game through its launch scene to the automation scene, starts a preset there and
 * watches whether the bots get on. The constructor only picks the preset and loads the scene; the
 * rest happens in AfterFrame, which has to be called again and again. The outcome leaves Open
 * once, for Finished or Stuck, and is then kept. Without a preset AfterFrame does nothing and the
 * outcome stays Open.
 */
#include "devtools/automation/AutomationRun.h"

#include <array>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "devtools/automation/UIAutomationScene.h"
#include "engine/Time.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "engine/system/Format.h"
#include "flow/economy/LivesSystem.h"
#include "flow/popups/PopupManager.h"
#include "flow/scenes/Launch.h"
#include "services/SceneLoader.h"
#include "services/state/PellwynBlackboard.h"
#include "story/chapters/ChapterData.h"
#include "story/chapters/ChapterSequencePlayer.h"
#include "story/chapters/CurrentChapter.h"
#include "story/map/MapFSM.h"

namespace {

constexpr double Patience = 600;  // seconds in which neither the story nor the level number moves

int NextLevel() {
    return Savegame::Current().GetNextLevel(Savegame::GameContext::NormalProgression);
}

std::string Place() {
    // Level, chapter, part and open nodes in one text, so that a change in any of them shows as
    // progress in a single comparison.
    std::string place = Engine::Format("{0} {1} {2}", NextLevel(), Savegame::Current().currentChapter,
                                       Savegame::Current().currentChapterPart);
    if (const auto& nodes = Savegame::Current().OpenNodesIDs()) {
        for (const std::string& id : *nodes) place += " " + id;
    }
    return place;
}

// The map also rests without a day when the next one can't be loaded.
bool IsBehindLastChapter() {
    const ChaptersDB* chapters = ChaptersDB::Load();
    // With 5 chapters an index of 5 is behind the last one, while 4 is not. If the chapters can't
    // be loaded, the answer is no.
    return chapters && CurrentChapter::Index() >= chapters->ChaptersCount();
}

UIAutomationConfig* FindPreset(const std::string& name) {
    const auto& presets = Engine::Load<UIAutomationPresets>("Automation/UIAutomationPresets")->configPresets;
    if (const auto* preset = presets.Find(name)) return *preset;
    std::string known;
    for (const auto& [other, preset] : presets) known += (known.empty() ? "" : ", ") + other;
    throw std::invalid_argument("\"" + name + "\" is no preset; there are " + known);
}

}  // namespace

AutomationRun::AutomationRun(const std::string& presetName) {
    if (!presetName.empty()) preset = FindPreset(presetName);
    Launch::nextScene = "UIAutomationScene";
    Engine::LoadScene("Launch");
}

void AutomationRun::AfterFrame() {
    if (!preset || outcome != Result::Open) return;
    // Tried again in each frame until the automation scene is there.
    if (!hasStarted) StartPreset();
    const double now = Engine::Time::NowExact();
    if (now < nextLook) return;
    // One look in a second is enough: after a look at 12.3 the next comes at 13.3 or later.
    nextLook = now + 1;

    // The text is never empty, so the first look always differs and starts the clock.
    if (std::string current = Place(); current != place) {
        place = std::move(current);
        placeSince = now;
    }
    // Asked before the patience, so bots that have reached the end and rest there don't count as
    // stuck.
    if (IsFinished()) {
        outcome = Result::Finished;
        Engine::Log::Info("The bots leave this save game: " + Engine::WriteJson(Engine::ToJson(Savegame::Current())));
    } else if (now - placeSince >= Patience) {
        GiveUp();
    }
}

void AutomationRun::StartPreset() {
    auto* scene = Engine::FindFirst<UIAutomationScene>();
    if (!scene) return;
    hasStarted = true;
    scene->Play(preset);
}

bool AutomationRun::IsFinished() const {
    const MapFSM* map = MapFSM::Instance();
    // A map that is busy or about to be left may still bring something new, so only an idle one
    // can mean the end.
    if (!map || !map->IsIn(map->stateIdle) || SceneLoader::IsLoading()) return false;
    // When tasks are skipped the story can't tell the end, so the blackboard's mark for the levels
    // decides. Otherwise the map must have no more days and the chapters must be used up.
    return preset->skipTasks ? PellwynBlackboard::Instance()->EndOfNormalProgressionReached()
                             : map->stateIdle.NoMoreDays() && IsBehindLastChapter();
}

void AutomationRun::GiveUp() {
    outcome = Result::Stuck;
    std::string what = "The bots are stuck in the scene " + Engine::ActiveScene()->Name();
    if (const Popup* front = PopupManager::Front()) what += ", at " + front->Name();
    for (const SequencePlayer* player : Engine::FindAll<SequencePlayer>()) {
        // Players without a graph have no open nodes to tell of.
        if (player->CurrentGraph()) what += "\n  " + player->DescribeOpenNodes();
    }
    Engine::Log::Warning(what);
}

std::string AutomationRun::Report() const {
    static constexpr std::array results{"open", "finished", "stuck"};
    // The outcome serves as index, so the words must stand in the order of Result: Stuck is 2 and
    // gives "stuck".
    return Engine::WriteJson({{"result", results[std::size_t(outcome)]},
                              {"chapter", CurrentChapter::Index()},
                              {"part", CurrentChapter::Part()},
                              {"level", NextLevel()},
                              {"stars", Savegame::Current().starsCount},
                              {"lives", LivesSystem::Instance().Lives()},
                              {"coins", Savegame::Current().coins},
                              {"seconds", int(Engine::Time::NowExact())},
                              {"errors", log.Errors()}});
}

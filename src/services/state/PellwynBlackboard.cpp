/*
 * Makes the one blackboard from its template, loads the save game into it and then keeps trying to
 * write what is left over. Level questions are answered from the save game's progress in a
 * context. A faked place in the story is only noted at first; its nodes are looked up when the
 * save game is next asked for the open ones.
 */
#include "services/state/PellwynBlackboard.h"

#include "engine/Game.h"
#include "engine/Time.h"
#include "engine/content/Resources.h"
#include "engine/objects/Scene.h"
#include "engine/system/Clock.h"
#include "engine/system/Device.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "engine/system/Settings.h"
#include "services/bundles/AssetBundleManager.h"
#include "services/device/DeviceInfoUtilities.h"

REGISTER_CLASS(PellwynBlackboard)

namespace {

Engine::Ref<PellwynBlackboard> instance;

}  // namespace

std::function<std::vector<std::string>(int, int)> PellwynBlackboard::dayGraphNodes;

PellwynBlackboard* PellwynBlackboard::Instance() {
    // While the game is ending none is made any more, so callers can get null.
    if (instance || Engine::Game::IsEnding()) return instance;
    const auto* source = Engine::Load<PellwynBlackboard>("Blackboard");
    if (!source) {
        Engine::Log::Warning("Blackboard prefab not found. Please create a Blackboard and place it on Resource folder");
        return nullptr;
    }
    PellwynBlackboard* made = Engine::Instantiate(source);
    made->Host()->SetName("Blackboard");
    Engine::KeepAcrossScenes(made->Host());
    // Known before it is initialised, since loading the save game may come back here.
    instance = made;
    made->Initialize();
    return made;
}

bool PellwynBlackboard::IsInstantiated() {
    return bool(instance);
}

void PellwynBlackboard::SetInstance(PellwynBlackboard* value) {
    instance = value;
}

void PellwynBlackboard::OnDestroy() {
    // SetInstance() may have put another one in its place, which must stay known when this one
    // goes.
    if (instance == this) instance = nullptr;
}

void PellwynBlackboard::OnUpdate() {
    // nextAttempt starts at 0, so the first update tries at once.
    if (Engine::Time::Now() >= nextAttempt) SaveAgain();
}

void PellwynBlackboard::OnApplicationPause(bool paused) {
    if (paused) SaveAgain();
}

void PellwynBlackboard::SaveAgain() {
    constexpr float SecondsBetweenAttempts = 20;
    // Set before the attempt, so that a failing disk isn't tried in every frame: after a try at
    // second 100 the next is at 120. A pause doesn't wait for this time, but moves it on as well.
    nextAttempt = Engine::Time::Now() + SecondsBetweenAttempts;
    savegame.SaveAgain();
    Engine::Settings::FlushAgain();
}

void PellwynBlackboard::Initialize() {
    useFakeSavegame = false;
    savegame.Load();
    // Kept as a copy, because the save game's own answer changes as soon as the story moves on.
    isFirstSession = savegame.IsFirstSession();
}

std::string PellwynBlackboard::PathForNextLevel(std::optional<GameContext> context) {
    return Engine::Format("Levels/Level_{0}", NextLevelRealIndex(context));
}

int PellwynBlackboard::NextLevelRealIndex(std::optional<GameContext> context) {
    const GameContext wanted = context.value_or(savegame.CurrentGameContext());
    const int next = savegame.GetNextLevel(wanted);
    // Only a challenge may pass this line: its record is asked for by type below, and the cast
    // throws for the plain one.
    if (wanted == GameContext::NormalProgression) return next;
    // After a challenge's last level there is none.
    const auto& levels = savegame.GetProgressionInfo<Savegame::EndLevelContentProgressionInfo>(wanted).levelsIdxs;
    // nextLevel counts from 1 and the list from 0. With the levels 14, 7, 22 a nextLevel of 2
    // gives 7, and 4 gives 0.
    return next >= 1 && next <= int(levels.size()) ? levels[next - 1] : 0;
}

bool PellwynBlackboard::EndOfNormalProgressionReached() {
    // The context is given, so a challenge that is being played doesn't change the answer.
    return !Engine::Resources::Exists(PathForNextLevel(GameContext::NormalProgression));
}

std::int64_t PellwynBlackboard::NowLocal() {
    return Engine::Clock::Utc();
}

bool PellwynBlackboard::DeviceHasNotch() const {
    return DeviceInfoUtilities::IsNotchDisplay();
}

float PellwynBlackboard::DeviceGetSafeNotchDisplayMaxPercentage() const {
    return float(DeviceInfoUtilities::GetSafeNotchDisplayMaxPercentage());
}

int PellwynBlackboard::QualityDeviceSegment() const {
    return Engine::Settings::GetInt("Device_Segment", -1);
}

// The build is checked at every question, so a switch left on in the template does nothing in a
// release.
bool PellwynBlackboard::DisableTutorials() const {
    return Engine::IsDebugBuild() && disableTutorials;
}
bool PellwynBlackboard::EnablePlaygroundCheats() const {
    return Engine::IsDebugBuild() && enablePlaygroundCheats;
}
bool PellwynBlackboard::UsingFakeSaveGame() const {
    return Engine::IsDebugBuild() && useFakeSavegame;
}
bool PellwynBlackboard::SimulateMapProgress() const {
    return UsingFakeSaveGame() && simulateMapProgress;
}

void PellwynBlackboard::FakeChapterProgress(int chapter, int part, const std::string& nodes) {
    simulateMapProgress = true;
    useFakeSavegame = true;
    savegame.customizedItems.clear();
    savegame.currentChapter = chapter;
    savegame.currentChapterPart = part;
    // Lets InjectNodes() run once more, for the new nodes.
    openNodesInjected = false;
    openNodes = nodes;
}

void PellwynBlackboard::InjectNodes() {
    if (openNodesInjected) return;
    // Once only: OpenNodesIDs() calls this each time, and would otherwise undo every step the
    // story has made since.
    openNodesInjected = true;

    std::vector<std::string> indexes;
    for (std::size_t at = 0; at < openNodes.size();) {
        // The last piece has no comma and ends with the text. Empty pieces are dropped, so "3,,5"
        // gives 3 and 5.
        const std::size_t comma = std::min(openNodes.find(',', at), openNodes.size());
        if (comma > at) indexes.push_back(openNodes.substr(at, comma - at));
        at = comma + 1;
    }
    if (!indexes.empty() && indexes.front() == "null") {
        // No list at all, as before the story began. An empty text gives an empty list instead.
        savegame.SetOpenNodesIDs({});
        return;
    }

    std::vector<std::string> nodes;
    if (dayGraphNodes) nodes = dayGraphNodes(savegame.currentChapter, savegame.currentChapterPart);
    std::vector<std::string> open;
    for (const std::string& text : indexes) {
        const auto index = Engine::ParseInt(text);
        // With three nodes, "0,2,5" opens the first and the third and logs the 5. If the story has
        // set no function, there are no nodes and every index is logged.
        if (index && *index >= 0 && *index < int(nodes.size())) {
            open.push_back(nodes[*index]);
        } else {
            Engine::Log::Error("Node " + text + " not found in graph! (Please remove from openNodes in blackboard)");
        }
    }
    savegame.SetOpenNodesIDs(std::move(open));
}

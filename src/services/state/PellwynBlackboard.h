#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "services/state/Savegame.h"

namespace AssetBundleManagerPackage::Runtime {
class AssetBundleManager;
}

// What everybody asks for the game's global state. It is made from the template "Blackboard" on first use, which loads
// the player's save game, and stays for the run.
class PellwynBlackboard : public Engine::Component {
public:
    using GameContext = Savegame::GameContext;

    static PellwynBlackboard* Instance();
    static bool IsInstantiated();
    static void SetInstance(PellwynBlackboard* value);

    Savegame savegame;
    // Chosen for the next level, which applies and forgets them.
    std::vector<Savegame::PowerupType> boostersToExecuteInGame;
    Engine::Ref<AssetBundleManagerPackage::Runtime::AssetBundleManager> assetBundleManager;
    // The story's own components, which read its characters and chapters.
    Engine::Ref<Engine::Component> charactersDBController;
    Engine::Ref<Engine::Component> chaptersDBController;

    void Initialize();

    // "Levels/Level_12"; the context is the save game's current one unless another is given.
    std::string PathForNextLevel(std::optional<GameContext> context = {});
    // The level's number among the authored ones; 0 when a challenge has no more.
    int NextLevelRealIndex(std::optional<GameContext> context = {});
    bool EndOfNormalProgressionReached();

    // The current time in UTC, in the clock's ticks. All that the player waits for reads it here.
    static std::int64_t NowLocal();
    static std::optional<std::int64_t> NowRemote() { return NowLocal(); }

    // Whether this run began without stored story progress.
    bool IsFirstSession() const { return isFirstSession; }
    void DeactivateFirstSession() { isFirstSession = false; }

    bool DeviceHasNotch() const;
    float DeviceGetSafeNotchDisplayMaxPercentage() const;
    bool DeviceIsIphoneX() const { return false; }
    // 0 for the weakest devices to 3; -1 when it was never measured.
    int QualityDeviceSegment() const;

    // Switches of debug builds; always off in others.
    bool DisableTutorials() const;
    void SetDisableTutorials(bool value) { disableTutorials = value; }
    bool EnablePlaygroundCheats() const;
    bool UsingFakeSaveGame() const;
    // The map has to replay the story up to the current part.
    bool SimulateMapProgress() const;
    void SetSimulateMapProgress(bool value) { simulateMapProgress = value; }
    // Puts the player at another place of the story. The nodes are indexes of the day's graph ("3,5"), or "null".
    void FakeChapterProgress(int chapter, int part, const std::string& nodes);
    void InjectNodes();
    // Gives the ids of all nodes of a day's graph, in order; set by the story.
    static std::function<std::vector<std::string>(int chapter, int part)> dayGraphNodes;

    // What couldn't be written is tried again, now and then and before the player goes.
    void OnUpdate() override;
    void OnApplicationPause(bool paused) override;
    void OnDestroy() override;

private:
    void SaveAgain();

    float nextAttempt = 0;
    bool disableTutorials = false;
    bool useFakeSavegame = false;
    std::string openNodes;
    bool openNodesInjected = false;
    bool enablePlaygroundCheats = false;
    bool simulateMapProgress = false;
    bool isFirstSession = false;

    BOOST_DESCRIBE_CLASS(PellwynBlackboard, (Engine::Component),
                         (assetBundleManager, charactersDBController, chaptersDBController), (),
                         (disableTutorials, enablePlaygroundCheats))
};

#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/Enumerations.h"
#include "core/LockCounter.h"
#include "engine/register/Register.h"

// All that is kept of a player's game. Whoever changes something that must survive a restart calls Save().
class Savegame {
public:
    // The one that is being played. Asking for the first time loads it.
    static Savegame& Current();

    // The authored levels in order, or the challenge that replays earlier ones when those are done.
    enum class GameContext { NormalProgression, EndLevelContent };
    BOOST_DESCRIBE_NESTED_ENUM(GameContext, NormalProgression, EndLevelContent)

    // How far the player is in one context.
    struct GameProgressionInfo : Engine::Record {
        int nextLevel = 1;   // counted from 1
        bool isWon = false;  // that level, and the player still has to be paid for it

        BOOST_DESCRIBE_CLASS(GameProgressionInfo, (Engine::Record), (nextLevel, isWon), (), ())
    };

    struct EndLevelContentProgressionInfo : GameProgressionInfo {
        int lastAnimLevel = 1;        // the last step whose progress was shown
        std::vector<int> levelsIdxs;  // the real levels of this challenge, in the order of play
        std::int64_t endTime = 0;     // when the next challenge can begin, in the clock's ticks
        int generationsCount = 0;     // challenges drawn so far
        std::string missionId;

        BOOST_DESCRIBE_CLASS(EndLevelContentProgressionInfo, (GameProgressionInfo),
                             (lastAnimLevel, levelsIdxs, endTime, generationsCount, missionId), (), ())
    };

    // Which look an item of the hotel has, and which ones are bought.
    struct CustomizedItemInfo {
        int selectedSkinIdx = -1;  // -1: none chosen yet
        std::array<bool, 3> purchasedSkins{};

        BOOST_DESCRIBE_CLASS(CustomizedItemInfo, (), (selectedSkinIdx, purchasedSkins), (), ())
    };

    // A person as the player has named and dressed them.
    struct CharacterSaveInfo {
        std::string customName;  // given by the player; empty for the character's own
        std::string currentSkin;
        std::vector<std::string> unlockedSkins;

        BOOST_DESCRIBE_CLASS(CharacterSaveInfo, (), (customName, currentSkin, unlockedSkins), (), ())
    };

    // One of the two who keep the player company at this point of the story, and with which face.
    struct GameCompanion {
        std::optional<std::string> characterPersistentId;
        std::optional<std::string> expressionPersistentId;

        BOOST_DESCRIBE_CLASS(GameCompanion, (), (characterPersistentId, expressionPersistentId), (), ())
    };

    // The stock of one tool or booster.
    struct PowerUpInfo {
        int amount = 0;

        BOOST_DESCRIBE_CLASS(PowerUpInfo, (), (amount), (), ())
    };

    using PowerupType = Gemvale::Core::PowerUps::PowerupType;

    int starsCount = 0;
    int coins = 0;
    std::map<std::string, CustomizedItemInfo> customizedItems;  // by the item asset's name
    std::map<std::string, CharacterSaveInfo> charactersInfo;    // by the character's persistent id
    std::vector<std::string> unmaskedAreas;
    GameCompanion storyProgressMainCompanion;
    GameCompanion storyProgressSecondaryCompanion;
    std::map<PowerupType, PowerUpInfo> powerUps;
    int currentChapter = 0;
    int currentChapterPart = 0;  // a day; behind the last one it is the place of one that may still come

    // While somebody holds this, Save() writes nothing: what belongs together, like a cut-scene, is saved as a whole.
    Match3Engine::LockCounter saveLock;

    // The open nodes of the current day's story; none until the story has begun.
    const std::optional<std::vector<std::string>>& OpenNodesIDs();
    void SetOpenNodesIDs(std::optional<std::vector<std::string>> value) { openNodesIDs = std::move(value); }
    // Of the level that is being opened or played.
    GameContext CurrentGameContext() const { return currentGameContext; }
    void SetCurrentGameContext(GameContext value) { currentGameContext = value; }
    // No story progress was ever stored.
    bool IsFirstSession() const { return currentChapter == 0 && !openNodesIDs; }

    // The context is the current one unless another is given. T is the record that this context has.
    template <class T = GameProgressionInfo>
    T& GetProgressionInfo(std::optional<GameContext> context = {}) {
        return dynamic_cast<T&>(ProgressionInfo(context));
    }
    int GetNextLevel(std::optional<GameContext> context = {}) { return ProgressionInfo(context).nextLevel; }
    void SetNextLevel(int level, std::optional<GameContext> context = {}) {
        GameProgressionInfo& info = ProgressionInfo(context);
        info.nextLevel = level;
        info.isWon = false;
    }
    // However much there is already.
    void EarnCoins(int amount);
    CharacterSaveInfo& GetCharacterSavedInfo(const std::string& persistentId) { return charactersInfo[persistentId]; }
    void ResetMapStatus();

    // False when nothing was written: the save lock is held, or the file can't be written.
    bool Save();
    // Lives and the date of the next gift lie among the settings, in a file of their own. The save game takes them
    // along, so that one step stores a price and what it buys; the settings follow, if need be at the next start.
    void SaveIntoSettings(const Engine::Json& record, const std::string& key);
    bool HasFailedToSave() const { return bool(unsaved); }  // at the last attempt to write
    // Writes what is still missing, as it was then: the player may be in the middle of something by now.
    bool SaveAgain();
    // Called once. A file that can't be read is set aside, and the player starts anew.
    void Load();

    enum class Trouble { None, NotRead, NotWritten };
    // What the player has to hear of the file. Each is given once in a run.
    Trouble TakeTrouble();

private:
    GameProgressionInfo& ProgressionInfo(std::optional<GameContext> context);

    std::shared_ptr<const Engine::Json> unsaved;
    std::map<std::string, std::string> settings;  // what the save game takes along of them
    bool isFailureTold = false;
    bool wasUnreadable = false;
    GameContext currentGameContext = GameContext::NormalProgression;
    std::optional<std::vector<std::string>> openNodesIDs;
    std::map<GameContext, std::shared_ptr<GameProgressionInfo>> gameProgressionInfo;

    BOOST_DESCRIBE_CLASS(Savegame, (),
                         (starsCount, coins, customizedItems, charactersInfo, unmaskedAreas, storyProgressMainCompanion,
                          storyProgressSecondaryCompanion, powerUps, currentChapter, currentChapterPart),
                         (), (openNodesIDs, gameProgressionInfo, settings))
};

namespace Engine::Detail {
template <>
struct TypeMaker<std::array<bool, 3>> : CustomMaker<std::array<bool, 3>> {};
template <>
void ReadCustom<std::array<bool, 3>>(void* value, const Json& json);
template <>
void WriteCustom<std::array<bool, 3>>(const void* value, Json& json);
}  // namespace Engine::Detail

/*
 * Carries the player's progress to an encrypted file and back. Save() takes a snapshot, and
 * SaveAgain() writes it to a second file, renames that and then brings the settings up to date. If
 * writing fails, the snapshot stays and the blackboard tries again later. Load() comes first and
 * fills the record over its starting values; progress records are made when a context is first
 * asked for.
 */
#include "services/state/Savegame.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

#include "engine/register/JsonText.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"
#include "engine/system/Settings.h"
#include "services/state/DataStore.h"
#include "services/state/PellwynBlackboard.h"
#include "services/state/TweaksSystem.h"

REGISTER_ENUM(Savegame::GameContext, .As("Savegame+GameContext"))
REGISTER_CLASS(Savegame::GameProgressionInfo,
               .As("Savegame+GameProgressionInfo").Named("nextLevel", "nl").Named("isWon", "w"))
REGISTER_CLASS(Savegame::EndLevelContentProgressionInfo, .As("Savegame+EndLevelContentProgressionInfo")
                                                             .Named("lastAnimLevel", "a")
                                                             .Named("levelsIdxs", "l")
                                                             .Named("endTime", "e")
                                                             .Named("generationsCount", "c")
                                                             .Named("missionId", "id"))
REGISTER_CLASS(Savegame::CustomizedItemInfo,
               .As("Savegame+CustomizedItemInfo").Named("selectedSkinIdx", "ssi").Named("purchasedSkins", "ps"))
REGISTER_CLASS(
    Savegame::CharacterSaveInfo,
    .As("Savegame+CharacterSaveInfo").Named("customName", "n").Named("currentSkin", "cs").Named("unlockedSkins", "us"))
REGISTER_CLASS(Savegame::GameCompanion, .As("Savegame+GameCompanion"))
REGISTER_CLASS(Savegame::PowerUpInfo, .As("Savegame+PowerUpInfo").Named("amount", "a"))
REGISTER_CLASS(Savegame, .Named("starsCount", "s")
                             .Named("coins", "c")
                             .Named("customizedItems", "cit")
                             .Named("charactersInfo", "cin")
                             .Named("unmaskedAreas", "ua")
                             .Named("storyProgressMainCompanion", "sp_mc")
                             .Named("storyProgressSecondaryCompanion", "sp_sc")
                             .Named("powerUps", "pu")
                             .Named("openNodesIDs", "onis")
                             .Named("gameProgressionInfo", "gp"))

template <>
void Engine::Detail::ReadCustom<std::array<bool, 3>>(void* value, const Json& json) {
    // Checked before any access, since reading a constant JSON array past its end is undefined.
    if (!json.is_array() || json.size() != 3) throw ContentError("three switches were expected");
    for (std::size_t i = 0; i < 3; i++)
        ReadValue(&(*static_cast<std::array<bool, 3>*>(value))[i], TypeOf<bool>(), json[i]);
}
template <>
void Engine::Detail::WriteCustom<std::array<bool, 3>>(const void* value, Json& json) {
    json = *static_cast<const std::array<bool, 3>*>(value);
}

namespace {

std::string PathOf(const char* file) {
    return Engine::Files::Join(Engine::Files::PersistentFolder(), file);
}

void UpdateSettings(const std::map<std::string, std::string>& values) {
    const auto isThere = [](const auto& value) { return Engine::Settings::GetText(value.first) == value.second; };
    // Most saves change no setting, and this spares them the flush.
    if (std::ranges::all_of(values, isThere)) return;
    for (const auto& [key, text] : values) Engine::Settings::SetText(key, text);
    Engine::Settings::Flush();
}

}  // namespace

Savegame& Savegame::Current() {
    // Needs a blackboard: Instance() must not be null here, as it can be while the game is ending.
    return PellwynBlackboard::Instance()->savegame;
}

bool Savegame::Save() {
    // Nothing remembers a refused save, so Save() has to be called again once the lock is free.
    if (!saveLock.IsUnlocked()) {
        Engine::Log::Warning("SAVE LOCK ENABLED, NOT SAVING!!!!");
        return false;
    }
    Engine::Json json = Engine::ToJson(*this);
    if (settings.empty()) json.erase("settings");
    json["IsFirstSession"] = IsFirstSession();
    // Takes the place of a snapshot that still waits, so an older state is never written after a
    // newer one.
    unsaved = std::make_shared<const Engine::Json>(std::move(json));
    return SaveAgain();
}

bool Savegame::SaveAgain() {
    if (!unsaved) return true;
    // The whole new file takes the old one's place in one step, so there is a whole one at any instant.
    const std::string fresh = PathOf("savegameTmp.tsg");
    // The rename comes only after a complete write. On either failure the snapshot is kept, which
    // is what HasFailedToSave() reports.
    if (!DataStore::SaveIntoDisk(*unsaved, fresh) || !Engine::Files::Rename(fresh, PathOf("savegame.tsg")))
        return false;
    // The settings come from the snapshot, not from the member, so they match the file just
    // written. They follow the rename, since before it they could be ahead of a save game that
    // never got stored. A snapshot without settings gives an empty map, and nothing happens.
    UpdateSettings(std::exchange(unsaved, nullptr)->value("settings", decltype(settings)()));
    return true;
}

void Savegame::SaveIntoSettings(const Engine::Json& record, const std::string& key) {
    settings[key] = DataStore::Serialize(record);
    // Under the lock the text waits in the member and goes along with the next Save().
    if (saveLock.IsUnlocked()) Save();
}

void Savegame::Load() {
    const auto* tweaks = TweaksSystem::Instance();
    // Set before the file is read, which then overrides it. A new player, or one whose file can't
    // be read, keeps this amount.
    coins = tweaks ? tweaks->TryGetIntValue("InitialCoins", 1000) : 1000;
    const std::string file = PathOf("savegame.tsg");
    // Loading also fails when there is no file, which is no trouble for a new player. The question
    // has to come first, because a damaged file is moved away by the loading.
    wasUnreadable = Engine::Files::Exists(file) && !DataStore::LoadFromDisk(file, *this);
    // Catches up when the last run stopped between the rename and the settings.
    UpdateSettings(settings);
    // Called for its effect: a challenge stored without its type is replaced at once. Without an
    // entry none is made.
    if (gameProgressionInfo.contains(GameContext::EndLevelContent)) ProgressionInfo(GameContext::EndLevelContent);
    // The file itself is encrypted, and a report about progress needs what is in it.
    if (Engine::IsDebugBuild())
        Engine::Log::Info("This save game is loaded: " + Engine::WriteJson(Engine::ToJson(*this)));
}

Savegame::Trouble Savegame::TakeTrouble() {
    // An unread file is told first; a failed write then has to wait for the next call.
    if (std::exchange(wasUnreadable, false)) return Trouble::NotRead;
    return HasFailedToSave() && !std::exchange(isFailureTold, true) ? Trouble::NotWritten : Trouble::None;
}

const std::optional<std::vector<std::string>>& Savegame::OpenNodesIDs() {
    // Asks whether there is a blackboard first, so that this question never creates one.
    if (PellwynBlackboard::IsInstantiated() && PellwynBlackboard::Instance()->UsingFakeSaveGame()) {
        PellwynBlackboard::Instance()->InjectNodes();
    }
    return openNodesIDs;
}

Savegame::GameProgressionInfo& Savegame::ProgressionInfo(std::optional<GameContext> context) {
    const GameContext wanted = context.value_or(currentGameContext);
    // Adds an empty pointer for a new context, and both branches below fill it. The cast of an
    // empty pointer is null as well, so a missing challenge is made in the same way as a wrong one
    // is replaced.
    auto& info = gameProgressionInfo[wanted];
    if (wanted == GameContext::EndLevelContent) {
        // One that was stored without its type is no challenge's.
        if (!dynamic_cast<EndLevelContentProgressionInfo*>(info.get()))
            info = std::make_shared<EndLevelContentProgressionInfo>();
    } else if (!info) {
        info = std::make_shared<GameProgressionInfo>();
    }
    return *info;
}

void Savegame::EarnCoins(int amount) {
    constexpr std::int64_t Most = 999'999'999;
    // Added in 64 bits, so the sum can't overflow. 999,999,990 and 50 more stop at 999,999,999,
    // while a stock of 1,200,000,000 stays as it is instead of being cut down.
    coins = int(std::min(std::int64_t(coins) + amount, std::max<std::int64_t>(Most, coins)));
}

// Changes the memory only; the caller has to save. The day and the open nodes stay.
void Savegame::ResetMapStatus() {
    currentChapter = 0;
    customizedItems.clear();
    unmaskedAreas.clear();
}

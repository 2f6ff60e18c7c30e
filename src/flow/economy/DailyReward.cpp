#include "flow/economy/DailyReward.h"

#include <optional>

#include "engine/Game.h"
#include "engine/system/Clock.h"
#include "services/device/NotificationsScheduler.h"
#include "services/state/DataStore.h"
#include "services/state/PellwynBlackboard.h"
#include "services/state/TweaksSystem.h"

REGISTER_CLASS(DailyReward::DailyRewardData,
               .As("DailyReward+DailyRewardData").Named("NextSurfaceUTCTicks", "st").Named("SurfacesCount", "sc"))

namespace {

std::optional<DailyReward::DailyRewardData> storedRDData;
const Engine::Game::Reset forgetsDailyReward([] { storedRDData.reset(); });

int Tweak(const char* name, int byDefault) {
    const TweaksSystem* tweaks = TweaksSystem::Instance();
    return tweaks ? tweaks->TryGetIntValue(name, byDefault) : byDefault;
}

const Engine::Game::Startup connect([] {
    NotificationsScheduler::secondsUntilDailyReward = &DailyReward::GetTimeToNextSurface;
});

}  // namespace

bool DailyReward::FeatureEnabled() {
    Savegame& player = Savegame::Current();
    return player.currentChapter >= Tweak("DailyRewardMinChapter", 0) &&
           player.GetNextLevel(Savegame::GameContext::NormalProgression) >= Tweak("DailyRewardMinLevel", 12);
}

std::int64_t DailyReward::GetTimeToNextSurface() {
    if (!FeatureEnabled()) return -1;
    const std::int64_t left = StoredDailyRewardData().NextSurfaceUTCTicks - PellwynBlackboard::NowLocal();
    return left <= 0 ? 0 : left / Engine::Clock::TicksPerSecond;
}

DailyReward::DailyRewardData& DailyReward::StoredDailyRewardData() {
    if (!storedRDData) {
        storedRDData.emplace().NextSurfaceUTCTicks = PellwynBlackboard::NowLocal();
        DataStore::LoadFromPlayerPrefs(DailyRewardStoredDataKey, *storedRDData);
    }
    // It was collected while the clock was ahead.
    const std::int64_t latest = PellwynBlackboard::NowLocal() + Engine::Clock::TicksPerDay;
    if (storedRDData->NextSurfaceUTCTicks > latest) {
        storedRDData->NextSurfaceUTCTicks = latest;
        SaveCurrentData();
    }
    return *storedRDData;
}

void DailyReward::SaveCurrentData() {
    Savegame::Current().SaveIntoSettings(Engine::ToJson(StoredDailyRewardData()), DailyRewardStoredDataKey);
}

std::string DailyReward::NextRewardText() {
    const TweaksSystem* tweaks = TweaksSystem::Instance();
    if (!tweaks) return "900xCoins";
    const std::string next = "DailyReward_Reward_" + std::to_string(StoredDailyRewardData().SurfacesCount + 1);
    if (tweaks->stringValues.contains(next)) return tweaks->TryGetStringValue(next, "");
    StoredDailyRewardData().SurfacesCount = 0;
    return tweaks->TryGetStringValue("DailyReward_Reward_1", "900xCoins");
}

void DailyReward::OnCollected() {
    DailyRewardData& data = StoredDailyRewardData();
    data.NextSurfaceUTCTicks = PellwynBlackboard::NowLocal() + Engine::Clock::TicksPerDay;
    data.SurfacesCount++;
    SaveCurrentData();
}

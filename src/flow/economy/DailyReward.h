#pragma once

#include <cstdint>
#include <string>

#include "engine/register/Register.h"

// The gift that waits on the map once in 24 hours.
class DailyReward {
public:
    static constexpr const char* DailyRewardStoredDataKey = "DailyRewardData";

    // What is kept among the settings.
    struct DailyRewardData {
        std::int64_t NextSurfaceUTCTicks = 0;  // when the next one is due
        int SurfacesCount = 0;                 // collected since they began again

        BOOST_DESCRIBE_CLASS(DailyRewardData, (), (NextSurfaceUTCTicks, SurfacesCount), (), ())
    };

    // Whether the player has come far enough.
    static bool FeatureEnabled();
    // In seconds: 0 when it is due, -1 when there are no gifts yet.
    static std::int64_t GetTimeToNextSurface();
    static DailyRewardData& StoredDailyRewardData();
    static void SaveCurrentData();

    // What the next gift is, as a text for RewardPopup::ShowDaily; begins again after the last one.
    static std::string NextRewardText();
    // It was collected: the next one comes in 24 hours.
    static void OnCollected();
};

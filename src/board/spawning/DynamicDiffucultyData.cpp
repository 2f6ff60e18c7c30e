/*
 * Finds the retry and severity values for a level. GetConfig fills the lists on first use through
 * Initialize, then rejects blacklisted levels and returns a copy of the first range that contains
 * the level.
 */
#include "board/spawning/DynamicDiffucultyData.h"

#include <algorithm>
#include <limits>

#include "engine/register/Register.h"
#include "engine/system/Format.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(DynamicDiffucultyData::DDRange)
REGISTER_CLASS(DynamicDiffucultyData)

std::string DynamicDiffucultyData::DDRange::ToString() const {
    return Engine::Format(
        "[DDRange]\nFromLevel:{0}\nToLevel:{1}\nMinRetries:{2}\nMaxRetries:{3}\n"
        "MinSeverity:{4}\nMaxSeverity:{5}\nSwingSeverity:{6}",
        fromLevel, toLevel, minRetries, maxRetries, minSeverity, maxSeverity, swingSeverity);
}

void DynamicDiffucultyData::Initialize(bool forceInit, const std::string&) {
    // Without this test each lookup would throw away ranges and blacklist entries that were
    // changed after the first use.
    if (initialized && !forceInit) return;
    allRanges.clear();
    levelsBlackList.clear();
    InitDefaultValues();
    initialized = true;
}

void DynamicDiffucultyData::InitDefaultValues() {
    // The values are matched by position, so they must follow the field order of DDRange.
    allRanges.push_back({0, std::numeric_limits<int>::max(), defaultMinRetries, defaultMaxRetries, defaultMinSeverity,
                         defaultMaxSeverity, defaultSwingSeverity});
}

std::optional<DynamicDiffucultyData::DDRange> DynamicDiffucultyData::GetConfig(int level) {
    Initialize(false);
    if (std::find(levelsBlackList.begin(), levelsBlackList.end(), level) != levelsBlackList.end()) return {};
    // The first match wins: a range added behind the default one, which starts at 0 and has no
    // practical end, is never reached for levels from 0 up.
    for (const DDRange& range : allRanges) {
        if (range.fromLevel <= level && level <= range.toLevel) return range;
    }
    return {};
}

}  // namespace Gemvale::Core::Data

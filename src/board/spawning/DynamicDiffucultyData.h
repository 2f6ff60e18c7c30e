#pragma once

#include <optional>

#include "engine/content/Resources.h"

namespace Gemvale::Core::Data {

// How much a level is eased for a player who starts it again and again.
class DynamicDiffucultyData : public Engine::Asset {
public:
    static constexpr const char* DYNAMIC_DIFFICULTY_PREFIX = "DynamicDifficulty";

    // The values for some levels, both ends included.
    struct DDRange {
        int fromLevel = 0;
        int toLevel = 0;
        int minRetries = 0;
        int maxRetries = 0;
        float minSeverity = 0;
        float maxSeverity = 0;
        float swingSeverity = 0;

        std::string ToString() const;

        BOOST_DESCRIBE_CLASS(DDRange, (),
                             (fromLevel, toLevel, minRetries, maxRetries, minSeverity, maxSeverity, swingSeverity), (),
                             ())
    };

    bool DynamicDifficultyEnabled = false;
    int defaultMinRetries = 2;  // up to here nothing changes
    int defaultMaxRetries = 15;
    float defaultMinSeverity = 0;
    float defaultMaxSeverity = 0.5f;
    float defaultSwingSeverity = 0;  // chance takes so much off or adds it
    // Both begin anew with Initialize, at the first use: who wants others changes them after that.
    std::vector<DDRange> allRanges;
    std::vector<int> levelsBlackList;

    void Initialize(bool forceInit, const std::string& data = {});
    // None for a level that is never eased.
    std::optional<DDRange> GetConfig(int level);

    virtual void InitDefaultValues();
    virtual void DeserializeValues(const std::string& /*data*/) {}
    virtual void SerializaValues() {}

private:
    bool initialized = false;

    BOOST_DESCRIBE_CLASS(DynamicDiffucultyData, (Engine::Asset),
                         (DynamicDifficultyEnabled, defaultMinRetries, defaultMaxRetries, defaultMinSeverity,
                          defaultMaxSeverity, defaultSwingSeverity, allRanges, levelsBlackList),
                         (), ())
};

}  // namespace Gemvale::Core::Data

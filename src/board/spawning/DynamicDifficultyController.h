#pragma once

#include <map>
#include <optional>

#include "engine/content/Resources.h"
#include "matching/AbstractController.h"

namespace Gemvale::Core::Data {

// How much a level is eased for a player who starts it again and again.
class DynamicDiffucultyData : public Engine::Asset {
public:
    bool DynamicDifficultyEnabled = false;
    int defaultMinRetries = 2;  // up to here nothing changes
    int defaultMaxRetries = 15;
    float defaultMinSeverity = 0;
    float defaultMaxSeverity = 0.5f;
    float defaultSwingSeverity = 0;  // chance takes so much off or adds it

    // None while there are too few retries.
    std::optional<float> CalculateSeverity(int retries) const;

    BOOST_DESCRIBE_CLASS(DynamicDiffucultyData, (Engine::Asset),
                         (DynamicDifficultyEnabled, defaultMinRetries, defaultMaxRetries, defaultMinSeverity,
                          defaultMaxSeverity, defaultSwingSeverity),
                         (), ())
};

// Counts how often the current level has been started, and after some retries lets the colours of its goal come more
// often. The bonus phase of a won level has equal chances again.
class DynamicDifficultyController : public Controller::AbstractController {
public:
    static constexpr const char* RETRIES_LEVEL_INFO_KEY = "RetriesLevelInfo{0}";

    // Kept for the level that was started last in a chapter.
    struct RetriesLevelInfo {
        int currentLevel = 0;
        int nRetries = 0;

        BOOST_DESCRIBE_CLASS(RetriesLevelInfo, (), (currentLevel, nRetries), (), ())
    };

    Engine::Ref<DynamicDiffucultyData> data;

    void InitializeController() override;

    void AddLevelRetry(int levelIndex = -1);  // -1: the level that is being played
    std::optional<RetriesLevelInfo> GetLevelRetries(int levelIndex = -1) const;
    void SetDifficultyConfiguration();
    // Chances by the colours' positions in the catalogue; none when there is nothing to favour.
    std::map<int, float> CalculateBestColorCandidates(const std::vector<TileColorType>& relevantColors,
                                                      float interpolatedSeverity) const;

protected:
    void Match3BoardGameLogic_OnStartGame();
    void Match3BoardGameLogic_OnWinFinished(WinExtraAction* winExtraAction);

private:
    BOOST_DESCRIBE_CLASS(DynamicDifficultyController, (Controller::AbstractController), (data), (), ())
};

}  // namespace Gemvale::Core::Data

#pragma once

#include <map>
#include <optional>

#include "board/spawning/DynamicDifficultyConfiguration.h"
#include "board/spawning/DynamicDiffucultyData.h"
#include "matching/AbstractController.h"

namespace Gemvale::Core::Data {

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

    static inline float CurrentSeverity = -1;

    Engine::Ref<DynamicDiffucultyData> data;
    std::unique_ptr<DynamicDifficultyConfigurationAbstract> currentConfiguration;  // the last that was applied

    void OnDestroy() override;
    void InitializeController() override;
    void SusbcribeEvents();
    void UnsubscribeEvents();

    bool IsValid() const { return data && data->DynamicDifficultyEnabled && currentRange; }
    bool IsActive() const { return IsValid() && CurrentSeverity > 0; }
    void SetData(DynamicDiffucultyData* newData) { data = newData; }
    void ActiveDynamicDifficultyData() { relevantTileColors = GetRelevantTileColorsInBoard(); }

    static void AddLevelRetry(int levelIndex = -1);  // -1: the level that is being played
    static std::optional<RetriesLevelInfo> GetLevelRetries(int levelIndex = -1);

    TileList GetRelevantTileColorsInBoard() const;
    // None for a level that is never eased.
    std::unique_ptr<DynamicDifficultyConfigurationAbstract> GetLevelDifficultyConfiguration() const;
    void SetDifficultyConfiguration();
    // Weights by the colours' rows in the tile table; none when there is nothing to favour.
    std::map<int, float> CalculateBestColorCandidates(const TileList& relevantColorTileData,
                                                      float interpolatedSeverity) const;
    void ModifySpawnProbability(const std::map<int, float>& spawnProbabilities);

protected:
    void Match3BoardGameLogic_OnStartGame();
    void HandleOnChangeBoard(BoardData* previous, BoardData* current);
    void Match3BoardGameLogic_OnWinFinished(WinExtraAction* winExtraAction);

    std::optional<DynamicDiffucultyData::DDRange> currentRange;
    TileList relevantTileColors;

private:
    BOOST_DESCRIBE_CLASS(DynamicDifficultyController, (Controller::AbstractController), (data), (), ())
};

}  // namespace Gemvale::Core::Data

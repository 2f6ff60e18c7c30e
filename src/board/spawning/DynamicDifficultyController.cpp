#include "board/spawning/DynamicDifficultyController.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "board/conditions/AbstractWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/grid/VZ3Utils.h"
#include "board/level/LevelManager.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/level/WinExtraAction.h"
#include "board/spawning/BoardDataProvider.h"
#include "board/spawning/ProbabilisticBoardController.h"
#include "core/Debug.h"
#include "elements/DefaultTile.h"
#include "engine/register/JsonText.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "engine/system/Settings.h"
#include "services/state/PellwynBlackboard.h"

namespace Gemvale::Core::Data {

REGISTER_CLASS(DynamicDiffucultyData)
REGISTER_CLASS(DynamicDifficultyController::RetriesLevelInfo)
REGISTER_CLASS(DynamicDifficultyController)

namespace {

std::string Key() {
    return Engine::Format(DynamicDifficultyController::RETRIES_LEVEL_INFO_KEY,
                          LevelManager::Instance()->CurrentChapter());
}

int LevelOr(int levelIndex) {
    if (levelIndex != -1) return levelIndex;
    PellwynBlackboard* blackboard = PellwynBlackboard::Instance();
    return blackboard ? blackboard->NextLevelRealIndex() : 0;
}

bool Contains(const std::vector<TileColorType>& colors, TileColorType color) {
    return std::find(colors.begin(), colors.end(), color) != colors.end();
}

}  // namespace

std::optional<float> DynamicDiffucultyData::CalculateSeverity(int retries) const {
    if (retries <= defaultMinRetries) return {};
    const int span = defaultMaxRetries - defaultMinRetries;
    const float share = span == 0 ? 0 : std::clamp(float(retries - defaultMinRetries) / float(span), 0.0f, 1.0f);
    const float severity = defaultMinSeverity + (defaultMaxSeverity - defaultMinSeverity) * share;
    return std::min(severity + Engine::Random::Float(-defaultSwingSeverity, defaultSwingSeverity), defaultMaxSeverity);
}

void DynamicDifficultyController::InitializeController() {
    Match3BoardGameLogic::Instance()->OnStartGame.Add(this,
                                                      &DynamicDifficultyController::Match3BoardGameLogic_OnStartGame);
    WinExtraAction::OnStartWinExtraAction.Add(this, &DynamicDifficultyController::Match3BoardGameLogic_OnWinFinished);
}

void DynamicDifficultyController::Match3BoardGameLogic_OnStartGame() {
    AddLevelRetry();
    SetDifficultyConfiguration();
}

void DynamicDifficultyController::Match3BoardGameLogic_OnWinFinished(WinExtraAction*) {
    const BoardData* board = Match3BoardGameLogic::Instance()->CurrentBoardData();
    auto* chances = board ? board->ProbabilisticBoardController() : nullptr;
    if (chances) chances->DisableCustomColorProbability();
}

// The count of starts.

std::optional<DynamicDifficultyController::RetriesLevelInfo> DynamicDifficultyController::GetLevelRetries(
    int levelIndex) const {
    const std::string text = Engine::Settings::GetText(Key());
    if (text.empty()) return {};
    RetriesLevelInfo info;
    try {
        Engine::Populate(&info, Engine::ClassOf<RetriesLevelInfo>(), Engine::ParseJson(text));
    } catch (const Engine::ContentError& error) {
        Engine::Log::Warning("[DynamicDifficultyController] The count of retries is lost: " +
                             std::string(error.what()));
        return {};
    }
    if (info.currentLevel != LevelOr(levelIndex)) return {};
    return info;
}

void DynamicDifficultyController::AddLevelRetry(int levelIndex) {
    std::optional<RetriesLevelInfo> info = GetLevelRetries(levelIndex);
    if (info) {
        info->nRetries++;
    } else {
        info = RetriesLevelInfo{LevelOr(levelIndex), 0};
    }
    Engine::Settings::SetText(Key(), Engine::WriteJson(Engine::ToJson(&*info, Engine::ClassOf<RetriesLevelInfo>())));
}

// The chances.

void DynamicDifficultyController::SetDifficultyConfiguration() {
    auto* logic = Match3BoardGameLogic::Instance();
    const BoardData* board = logic->CurrentBoardData();
    auto* chances = board ? board->ProbabilisticBoardController() : nullptr;
    if (!data || !data->DynamicDifficultyEnabled || !chances) {
        Debug::Log("[Dynamic Difficulty] Configuration is disabled.");
        return;
    }
    const auto info = GetLevelRetries();
    const std::optional<float> severity = data->CalculateSeverity(info ? info->nRetries : 0);
    if (!severity) {
        Debug::Log("[Dynamic Difficulty] There is no configurations that reached the min threshold.");
        return;
    }
    AbstractWinCondition* goal = logic->CurrentWinCondition();
    const auto wanted = goal ? goal->GetWinConditionColors() : std::vector<TileColorType>();
    const std::map<int, float> weights = CalculateBestColorCandidates(wanted, *severity);
    if (!weights.empty()) chances->SetCustomColorProbability(weights);
}

std::map<int, float> DynamicDifficultyController::CalculateBestColorCandidates(
    const std::vector<TileColorType>& relevantColors, float interpolatedSeverity) const {
    const BoardData* board = Match3BoardGameLogic::Instance()->CurrentBoardData();
    const std::vector<TileColorType> colors = board->Provider()->GetAvailableColors(false);
    const int count = int(colors.size());
    std::vector<TileColorType> favoured;
    for (const TileColorType color : relevantColors) {
        if (Contains(colors, color) && !Contains(favoured, color)) favoured.push_back(color);
    }
    if (count <= 2 || int(favoured.size()) >= count) {
        Debug::Log("[Dynamic Difficulty] Can't apply dynamic difficulty algorithm.");
        return {};
    }
    while (favoured.size() < 2) {
        std::vector<TileColorType> candidates;
        for (int i = 0; i + 1 < count; i++) {
            if (!Contains(favoured, colors[i])) candidates.push_back(colors[i]);
        }
        favoured.push_back(VZ3Utils::GetRandomElement(candidates));
    }
    const float even = 1.0f / float(count);
    const float most = float(count - int(favoured.size())) / float(count);
    const float shift = std::clamp(interpolatedSeverity, 0.0f, most) / float(favoured.size());
    std::map<int, float> weights;
    for (int i = 0; i < count; i++) weights[i] = Contains(favoured, colors[i]) ? even + shift : even - shift;
    return weights;
}

}  // namespace Gemvale::Core::Data

/*
 * Eases a level by changing the spawn weights of the current board. When a game starts, the goal's
 * tiles are collected, the stored retry count is raised, and a severity is worked out from that
 * count and the range found in the data. The severity is then turned into weights per table row
 * and handed to the board's ProbabilisticBoardController. A change of board repeats this without
 * raising the count, and the win phase ends the custom weights. InitializeController has to run
 * first, as it picks the range and subscribes the handlers.
 */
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

REGISTER_CLASS(DynamicDifficultyController::RetriesLevelInfo)
REGISTER_CLASS(DynamicDifficultyController)

namespace {

// One record is kept per chapter, so chapter 3 uses "RetriesLevelInfo3". Starting another level of
// that chapter replaces the record and with it the count.
std::string Key() {
    return Engine::Format(DynamicDifficultyController::RETRIES_LEVEL_INFO_KEY,
                          LevelManager::Instance()->CurrentChapter());
}

// Resolves the default argument -1 to the blackboard's next level, or to 0 when there is no
// blackboard.
int LevelOr(int levelIndex) {
    if (levelIndex != -1) return levelIndex;
    PellwynBlackboard* blackboard = PellwynBlackboard::Instance();
    return blackboard ? blackboard->NextLevelRealIndex() : 0;
}

bool Contains(const std::vector<TileColorType>& colors, TileColorType color) {
    return std::find(colors.begin(), colors.end(), color) != colors.end();
}

// Null when there is no current board or the board has no such controller; callers have to test it
// before use.
ProbabilisticBoardController* Chances() {
    const BoardData* board = BoardData::Current();
    return board ? board->ProbabilisticBoardController() : nullptr;
}

// The colours that fall on a board, each with its first row in the tile table. A table also lists those that the level
// doesn't use, with a weight of 0.
std::vector<std::pair<TileColorType, int>> FallingColors(const BoardDataProvider& provider) {
    std::vector<std::pair<TileColorType, int>> colors;
    for (int row = 0; row < int(provider.tilesData.size()); row++) {
        const LevelTilesData& data = provider.tilesData[row];
        const TileColorType color = data.tile->TileColor();
        const bool isKnown = std::ranges::any_of(colors, [&](const auto& known) { return known.first == color; });
        // The row kept is the first one with a weight above 0. Later rows of the same colour are
        // skipped, so they get no weight of their own from the easing.
        if (data.probability > 0 && color != TileColorType::None && !isKnown) colors.emplace_back(color, row);
    }
    return colors;
}

}  // namespace

void DynamicDifficultyController::InitializeController() {
    // The range is looked up only here, so the controller must be initialized again before it can
    // serve a level with another range. Without data or a matching range, IsValid stays false and
    // no weights are changed.
    currentRange = data ? data->GetConfig(LevelOr(-1)) : std::nullopt;
    CurrentSeverity = DynamicDifficultyConfigurationAbstract::NotInRange;
    // Removing the handlers first keeps a second initialization from subscribing them twice, which
    // would count one start as two.
    UnsubscribeEvents();
    SusbcribeEvents();
}

void DynamicDifficultyController::OnDestroy() {
    UnsubscribeEvents();
    AbstractController::OnDestroy();
}

void DynamicDifficultyController::SusbcribeEvents() {
    auto* logic = Match3BoardGameLogic::Instance();
    logic->OnStartGame.Add(this, &DynamicDifficultyController::Match3BoardGameLogic_OnStartGame);
    logic->OnChangeBoard.Add(this, &DynamicDifficultyController::HandleOnChangeBoard);
    WinExtraAction::OnStartWinExtraAction.Add(this, &DynamicDifficultyController::Match3BoardGameLogic_OnWinFinished);
}

void DynamicDifficultyController::UnsubscribeEvents() {
    // The game logic may already be gone when this runs on destruction, hence the test. The win
    // event is static and needs none.
    if (auto* logic = Match3BoardGameLogic::Existing()) {
        logic->OnStartGame.Remove(this, &DynamicDifficultyController::Match3BoardGameLogic_OnStartGame);
        logic->OnChangeBoard.Remove(this, &DynamicDifficultyController::HandleOnChangeBoard);
    }
    WinExtraAction::OnStartWinExtraAction.Remove(this,
                                                 &DynamicDifficultyController::Match3BoardGameLogic_OnWinFinished);
}

void DynamicDifficultyController::Match3BoardGameLogic_OnStartGame() {
    // The order matters: SetDifficultyConfiguration uses the tiles collected here and reads back
    // the count that AddLevelRetry has just stored.
    ActiveDynamicDifficultyData();
    AddLevelRetry();
    SetDifficultyConfiguration();
}

// A later board belongs to the same attempt, but has chances and a goal of its own.
void DynamicDifficultyController::HandleOnChangeBoard(BoardData* previous, BoardData* current) {
    // A real change of board also draws the severity again, so with a swing above 0 two boards of
    // one attempt can differ.
    if (previous == current) return;
    ActiveDynamicDifficultyData();
    SetDifficultyConfiguration();
}

void DynamicDifficultyController::Match3BoardGameLogic_OnWinFinished(WinExtraAction*) {
    // As long as no configuration has been applied there are no custom weights to take back.
    if (!currentConfiguration || !Chances()) return;
    Debug::Log("[Dynamic Difficulty] Win game, spawn probability modified to default values.");
    Chances()->DisableCustomColorProbability();
}

// The count of starts.

std::optional<DynamicDifficultyController::RetriesLevelInfo> DynamicDifficultyController::GetLevelRetries(
    int levelIndex) {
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
        // The first start stores 0, so the number means restarts, not starts. With a minimum of 2
        // retries, the fourth start stores 3 and is the first to be eased.
        info = RetriesLevelInfo{LevelOr(levelIndex), 0};
    }
    Engine::Settings::SetText(Key(), Engine::WriteJson(Engine::ToJson(&*info, Engine::ClassOf<RetriesLevelInfo>())));
}

// The chances.

TileList DynamicDifficultyController::GetRelevantTileColorsInBoard() const {
    AbstractWinCondition* goal = Match3BoardGameLogic::Instance()->CurrentWinCondition();
    if (!goal) {
        Debug::Log("[DynamicDifficultyController] NULL WIN CONDITION");
        return {};
    }
    TileList tiles;
    for (Match3BoardElement* element : goal->GetConditionTiles()) {
        if (auto* tile = dynamic_cast<DefaultTile*>(element)) tiles.push_back(tile);
    }
    return tiles;
}

std::unique_ptr<DynamicDifficultyConfigurationAbstract> DynamicDifficultyController::GetLevelDifficultyConfiguration()
    const {
    if (!currentRange) return nullptr;
    return std::make_unique<DynamicDifficultyConfigurationByRetries>(
        currentRange->minRetries, currentRange->minSeverity, currentRange->maxRetries, currentRange->maxSeverity,
        currentRange->swingSeverity);
}

// Every early return leaves currentConfiguration as it was, so it can still hold the one from an
// earlier board or attempt. CurrentSeverity, in contrast, is updated as soon as the configuration
// is valid.
void DynamicDifficultyController::SetDifficultyConfiguration() {
    if (!IsValid()) {
        Debug::Log("[Dynamic Difficulty] Configuration is disabled.");
        return;
    }
    auto configuration = GetLevelDifficultyConfiguration();
    // IsValid has made sure of a range, so the configuration isn't null here. The count must go in
    // as an int, because the configuration's any_cast accepts no other type.
    configuration->CalculateSeverity(GetLevelRetries().value_or(RetriesLevelInfo()).nRetries);
    CurrentSeverity = configuration->CalculatedSeverity;
    if (CurrentSeverity == DynamicDifficultyConfigurationAbstract::NotInRange) {
        Debug::Log("[Dynamic Difficulty] There is no configurations that reached the min threshold.");
        return;
    }
    currentConfiguration = std::move(configuration);
    Debug::Log("[Dynamic Difficulty] Appying configuration: ", currentConfiguration->TypeName(), " with severity ",
               CurrentSeverity);
    const std::map<int, float> weights = CalculateBestColorCandidates(relevantTileColors, CurrentSeverity);
    if (!weights.empty()) ModifySpawnProbability(weights);
}

void DynamicDifficultyController::ModifySpawnProbability(const std::map<int, float>& spawnProbabilities) {
    if (!Chances()) return;
    Debug::Log("[Dynamic Difficulty] Spawn probability modified to:");
    // Chances() was not null, so there is a current board. The keys are rows of its provider's
    // table, which is where CalculateBestColorCandidates took them from.
    const auto& rows = BoardData::Current()->Provider()->tilesData;
    for (const auto& [row, weight] : spawnProbabilities) {
        Debug::Log("[Dynamic Difficulty] Index: ", row, " - Color: ", rows[row].tile->TileColor(), " = ", weight);
    }
    Chances()->SetCustomColorProbability(spawnProbabilities);
}

// Favours the goal's colours, or random ones if the goal has fewer than two, and gives each
// falling colour a weight under its first row. An empty map means that the weights should be left
// alone.
std::map<int, float> DynamicDifficultyController::CalculateBestColorCandidates(const TileList& relevantColorTileData,
                                                                               float interpolatedSeverity) const {
    const BoardData* board = BoardData::Current();
    if (!board || !board->Provider()) return {};
    const auto colors = FallingColors(*board->Provider());
    const int count = int(colors.size());
    std::vector<TileColorType> favoured = VZ3Utils::GetTilesColorsFromTiles(relevantColorTileData, false);
    // A goal colour that doesn't fall has no row to weigh. Left in, it would take up a favoured
    // place and make the shift of the others smaller.
    std::erase_if(favoured, [&](TileColorType color) {
        return std::ranges::none_of(colors, [color](const auto& falling) { return falling.first == color; });
    });
    // Favouring needs at least one colour that is not favoured. The minimum of three colours also
    // keeps the candidates below from running out: at least two are looked at, and at most one of
    // them is favoured already.
    if (count <= 2 || int(favoured.size()) >= count) {
        Debug::Log("[Dynamic Difficulty] Can't apply dynamic difficulty algorithm.");
        return {};
    }
    while (favoured.size() < 2) {
        std::vector<TileColorType> candidates;
        for (int i = 0; i + 1 < count; i++) {
            if (!Contains(favoured, colors[i].first)) candidates.push_back(colors[i].first);
        }
        favoured.push_back(VZ3Utils::GetRandomElement(candidates));
    }
    const float even = 1.0f / float(count);
    const float most = float(count - int(favoured.size())) / float(count);
    // The severity is shared out among the favoured colours. With 5 colours, 2 of them favoured,
    // and a severity of 0.2, the even weight is 0.2 and the shift 0.1: favoured colours get 0.3,
    // the others 0.1. The lower bound catches a severity that the swing has made negative.
    const float shift = std::clamp(interpolatedSeverity, 0.0f, most) / float(favoured.size());
    std::map<int, float> weights;
    for (const auto& [color, row] : colors) weights[row] = Contains(favoured, color) ? even + shift : even - shift;
    return weights;
}

}  // namespace Gemvale::Core::Data

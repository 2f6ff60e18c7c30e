#include "matching/SpawnTilesBoardController.h"

#include <algorithm>

#include "board/conditions/AbstractLoseCondition.h"
#include "board/conditions/AbstractWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/spawning/ProbabilisticBoardController.h"
#include "board/spawning/TileSpawnerBehaviour.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "elements/powerups/PowerUpsController.h"
#include "engine/register/Register.h"
#include "engine/system/Random.h"
#include "matching/ControllerManager.h"
#include "matching/SpawnTilesBoardControllerBehaviour.h"

namespace Gemvale::Core::Controller {

REGISTER_CLASS(TileSpawnConfiguration, .TakesAnyNumber("maxPerMove").TakesAnyNumber("maxInBoard"))
REGISTER_CLASS(SpawnTilesBoardController)
REGISTER_CLASS(SpawnTilesBoardControllerBehaviour)

DefaultTile* SpawnTilesBoardControllerBehaviour::GetSpawnTile() {
    if (!cachedTile) {
        const BoardData* board = BoardData::Current();
        if (board && board->Provider()) cachedTile = board->Provider()->GetTile(tileTypeToSpawn, tileColorToSpawn);
    }
    return cachedTile;
}

// One kind of tile.

void TileSpawnConfiguration::Init(BoardData* board) {
    const auto keepAside = [this](DefaultTile* sample) {
        sample->Host()->SetActive(false);
        sample->Host()->SetParent(spawnTilesBoardController->Host());
    };
    isLinked = true;
    cachedSourceTiles.clear();
    cachedTile = board->Provider()->GetTile(tileType, tileColor);
    if (!cachedTile) {
        Debug::LogError("[TileSpawnConfiguration] ERROR cachedTile NULL");
        return;
    }
    keepAside(cachedTile);
    configSpawnerBehaviour = cachedTile->Get<SpawnTilesBoardControllerBehaviour>();
    if (DefaultTile* spawned = GetSpawnTile()) {
        if (configSpawnerBehaviour) keepAside(spawned);
        board->ProbabilisticBoardController()->SetMaxInBoad(spawned->TileType(), spawned->TileColor(), maxInBoard);
    }
    board->ApplyActionToAll([this](Match3BoardPiece* piece) {
        DefaultTile* tile = piece ? piece->Tile() : nullptr;
        if (tile && tile->typeID == cachedTile->typeID) cachedSourceTiles.push_back(tile);
    });
}

DefaultTile* TileSpawnConfiguration::GetSpawnTile() const {
    return configSpawnerBehaviour ? configSpawnerBehaviour->GetSpawnTile() : static_cast<DefaultTile*>(cachedTile);
}

int TileSpawnConfiguration::GetMaxPossiblesTilesInBoard() const {
    if (!configSpawnerBehaviour) return maxInBoard;
    int sum = 0;
    for (const auto& tile : cachedSourceTiles) {
        auto* source = tile ? tile->Get<SpawnTilesBoardControllerBehaviour>() : nullptr;
        if (source) sum += source->GetMaxInBoardTiles();
    }
    return std::min(sum, maxInBoard);
}

int TileSpawnConfiguration::GetSourceTilesInBoard() const {
    BoardData* board = BoardData::Current();
    const TileList* tiles = board && cachedTile ? board->GetTilesByType(cachedTile) : nullptr;
    return tiles ? int(tiles->size()) : 0;
}

void TileSpawnConfiguration::HandleOnEndElementDestroy(Match3BoardElement* element) {
    if (isLinked) std::erase(cachedSourceTiles, element);
}

// The board's turn.

BoardData* SpawnTilesBoardController::Board() const {
    return GetInParents<BoardData>();
}

void SpawnTilesBoardController::InitializeController() {
    currentIndex = -1;
    if (initialized || !Match3BoardGameLogic::IsInstanceValid()) return;
    auto* logic = Match3BoardGameLogic::Instance();
    logic->OnStartGame.Add(this, &SpawnTilesBoardController::HandleOnStartGame);
    logic->OnStartBoard.Add(this, &SpawnTilesBoardController::HandleOnStartBoard);
}

void SpawnTilesBoardController::Clean() {
    TileSpawnerBehaviour::OnTryingSpawnTile.Remove(this, &SpawnTilesBoardController::HandleOnTryingSpawnTile);
    DefaultTile::OnAnyTileAttachedToBoard.Remove(this, &SpawnTilesBoardController::HandleOnAnyTileAttachedToBoard);
    Match3BoardElement::OnEndElementDestroy.Remove(this, &SpawnTilesBoardController::HandleOnEndElementDestroy);
    if (loseCondition) loseCondition->OnNewMove.Remove(this, &SpawnTilesBoardController::HandleOnNewMove);
    if (powerUpsController) {
        powerUpsController->OnPowerUpUsed.Remove(this, &SpawnTilesBoardController::HandleOnOnPowerUpUsed);
    }
    auto* logic = Match3BoardGameLogic::Existing();
    if (!logic) return;
    logic->OnStartGame.Remove(this, &SpawnTilesBoardController::HandleOnStartGame);
    logic->OnStartBoard.Remove(this, &SpawnTilesBoardController::HandleOnStartBoard);
}

// The game starts with the first board; the others start while it runs.
void SpawnTilesBoardController::HandleOnStartGame() {
    if (BoardData::Current() == Board()) Start();
}
void SpawnTilesBoardController::HandleOnStartBoard(BoardData* board) {
    if (Match3BoardGameLogic::Instance()->IsReady() && board == Board()) Start();
}

void SpawnTilesBoardController::Start() {
    BoardData* board = Board();
    if (!board || !board->Provider() || !board->ProbabilisticBoardController()) return;
    loseCondition = Match3BoardGameLogic::Instance()->CurrentLoseCondition();
    if (loseCondition) loseCondition->OnNewMove.Add(this, &SpawnTilesBoardController::HandleOnNewMove);
    powerUpsController = ControllerManager::Find<PowerUpsController>();
    if (powerUpsController) {
        powerUpsController->OnPowerUpUsed.Add(this, &SpawnTilesBoardController::HandleOnOnPowerUpUsed);
    }
    TileSpawnerBehaviour::OnTryingSpawnTile.Add(this, &SpawnTilesBoardController::HandleOnTryingSpawnTile);
    DefaultTile::OnAnyTileAttachedToBoard.Add(this, &SpawnTilesBoardController::HandleOnAnyTileAttachedToBoard);
    Match3BoardElement::OnEndElementDestroy.Add(this, &SpawnTilesBoardController::HandleOnEndElementDestroy);
    probabilisticBoardController = board->ProbabilisticBoardController();
    for (const auto& configuration : spawnConfiguration) {
        configuration->spawnTilesBoardController = this;
        configuration->Init(board);
    }
}

void SpawnTilesBoardController::HandleOnNewMove() {
    IncrementMove();
}
void SpawnTilesBoardController::HandleOnOnPowerUpUsed(const std::string& /*powerUpId*/) {
    IncrementMove();
}

void SpawnTilesBoardController::IncrementMove() {
    currentIndex = currentIndex + 1 < int(spawnConfiguration.size()) ? currentIndex + 1 : 0;
    currentSpawnQueue.clear();
}

void SpawnTilesBoardController::HandleOnAnyTileAttachedToBoard(DefaultTile* tile) {
    const auto queued = currentSpawnQueue.find(tile->TileType());
    if (queued != currentSpawnQueue.end()) queued->second--;
}

void SpawnTilesBoardController::HandleOnEndElementDestroy(Match3BoardElement* element) {
    for (const auto& configuration : spawnConfiguration) configuration->HandleOnEndElementDestroy(element);
}

void SpawnTilesBoardController::HandleOnTryingSpawnTile(TileSpawnerBehaviour* spawner) {
    if (currentIndex < 0 || !spawner->BoardPiece() || spawner->BoardPiece()->Board() != Board()) return;
    for (int i = currentIndex; i < int(spawnConfiguration.size()); i++) {
        if (!CanSpawn(*spawnConfiguration[i], spawner)) continue;
        const DefaultTile* tile = spawnConfiguration[i]->GetSpawnTile();
        RuleEntry entry(tile->TileType(), tile->TileColor());
        entry.randomColor = entry.randomType = false;
        entry.minDelayForceSpawnRules = 0;
        auto rule = std::make_shared<TileSpawnRule>();
        rule->ruleEntries = {entry};
        spawner->SetSpawnRule(rule);
        currentSpawnQueue[tile->TileType()]++;
        return;
    }
}

bool SpawnTilesBoardController::CanSpawn(const TileSpawnConfiguration& configuration,
                                         const TileSpawnerBehaviour* spawner) const {
    // The product of two draws: a probability of a half passes about 85 times in a hundred.
    if (Engine::Random::Float(0, 1) * Engine::Random::Float(0, 1) >= configuration.probability) return false;
    const DefaultTile* tile = configuration.GetSpawnTile();
    const auto& accepted = spawner->possibleSpecialTilesTypes;
    if (!tile || std::find(accepted.begin(), accepted.end(), tile->TileType()) == accepted.end()) return false;
    const auto found = currentSpawnQueue.find(tile->TileType());
    const int queued = found == currentSpawnQueue.end() ? 0 : found->second;
    return queued < configuration.maxPerMove &&
           probabilisticBoardController->NumTilesInBoardOfColor(tile) + queued <
               configuration.GetMaxPossiblesTilesInBoard() &&
           IsWanted(configuration);
}

// Not more than the goal still needs.
bool SpawnTilesBoardController::IsWanted(const TileSpawnConfiguration& configuration) const {
    AbstractWinCondition* goal = nullptr;
    if (AbstractWinCondition* current = Match3BoardGameLogic::Instance()->CurrentWinCondition()) {
        current->ContainsTileOf(configuration.tileType, configuration.tileColor, goal);
    }
    if (!goal) {
        Debug::LogError("[SpawnTilesBoardController] WIN CONDITION NULL");
        return true;
    }
    if (goal->isCompleted) return false;
    const DefaultTile* tile = configuration.GetSpawnTile();
    if (tile->TileType() != configuration.tileType) return configuration.GetMaxPossiblesTilesInBoard() > 0;
    return goal->GetObjectivesLeft() > probabilisticBoardController->NumTilesInBoardOfColor(tile);
}

}  // namespace Gemvale::Core::Controller

#pragma once

#include <map>

#include "engine/content/Resources.h"
#include "matching/AbstractBoardController.h"

namespace Gemvale::Core::Controller {

// A kind of tile that is slipped into the refill, with its limits.
class TileSpawnConfiguration : public Engine::Record {
public:
    Types::TileType tileType = Types::TileType::NORMAL;
    TileColorType tileColor = TileColorType::None;
    int maxPerMove = 0;
    int maxInBoard = 0;
    float probability = 1;

    Engine::Ref<DefaultTile> cachedTile;                                     // a sample of the configured tile
    TileList cachedSourceTiles;                                              // those of its kind that are on the board
    Engine::Ref<SpawnTilesBoardControllerBehaviour> configSpawnerBehaviour;  // when it releases others
    Engine::Ref<SpawnTilesBoardController> spawnTilesBoardController;

    void Init(BoardData* board);
    // What is spawned: the tile itself, or what it releases.
    DefaultTile* GetSpawnTile() const;
    int GetMaxPossiblesTilesInBoard() const;
    int GetSourceTilesInBoard() const;
    // From then on it no longer hears which of its tiles leave the board.
    void UnlinkEvents() { isLinked = false; }
    void OnDestroy() { UnlinkEvents(); }
    void HandleOnEndElementDestroy(Match3BoardElement* element);

private:
    bool isLinked = false;

    BOOST_DESCRIBE_CLASS(TileSpawnConfiguration, (Engine::Record),
                         (tileType, tileColor, maxPerMove, maxInBoard, probability), (), ())
};

// Slips chosen tiles into the refill of its board: specials, goals, or what other tiles release. One kind after the
// other has its turn, a move each.
class SpawnTilesBoardController : public AbstractBoardController {
public:
    std::vector<std::shared_ptr<TileSpawnConfiguration>> spawnConfiguration;

    void InitializeController() override;
    void Clean() override;
    virtual void HandleOnNewMove();
    virtual void HandleOnOnPowerUpUsed(const std::string& powerUpId);

protected:
    BoardData* Board() const;
    void HandleOnStartGame();
    void HandleOnStartBoard(BoardData* board);
    void HandleOnTryingSpawnTile(TileSpawnerBehaviour* spawner);
    void HandleOnAnyTileAttachedToBoard(DefaultTile* tile);
    void HandleOnEndElementDestroy(Match3BoardElement* element);
    void Start();
    void IncrementMove();
    bool CanSpawn(const TileSpawnConfiguration& configuration, const TileSpawnerBehaviour* spawner) const;
    bool IsWanted(const TileSpawnConfiguration& configuration) const;

    Engine::Ref<ProbabilisticBoardController> probabilisticBoardController;
    Engine::Ref<AbstractLoseCondition> loseCondition;
    Engine::Ref<PowerUpsController> powerUpsController;
    std::map<Types::TileType, int> currentSpawnQueue;  // spawned in this move, and not on the board yet
    int currentIndex = -1;                             // until the first move

private:
    BOOST_DESCRIBE_CLASS(SpawnTilesBoardController, (AbstractBoardController), (spawnConfiguration), (), ())
};

}  // namespace Gemvale::Core::Controller

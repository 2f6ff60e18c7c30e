#pragma once

#include "board/spawning/TileSpawnRule.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::Data {

// Refills its cell whenever that is empty: the new tile belongs to the cell at once and slides in from one cell
// upstream, behind a mask.
class TileSpawnerBehaviour : public Engine::Component {
public:
    static inline Engine::Event<DefaultTile*> OnSpawnTile;
    // At the start of every attempt; who listens may add a rule that then goes first.
    static inline Engine::Event<TileSpawnerBehaviour*> OnTryingSpawnTile;

    std::vector<Types::TileType> possibleSpecialTilesTypes;
    bool checkBoardProbability = true;
    bool scaleMask = false;
    std::string prefabTopSpawnMaskPath = "Gemvale/Prefabs/Spawners/SpawnMask";
    Engine::Vector3 maskOffset{0, 1, -1.5f};  // in cells
    TileSpawnRule::List tileSpawnRules;       // taken in turn
    int currentSpawnRuleIdx = 0;

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    Match3BoardPiece* BoardPiece() const;
    void InitComponent();
    virtual void ConfigureSpawner();
    void ConfigureMask();
    void EnlargeMask();

    bool CanSpawn() const;
    bool HasPendingTileToSpawn() const;
    void TryToSpawnNewTile(DefaultTile* newTile);
    // After it could not deliver, and something has changed.
    void TryAgain();
    // For the whole board: the next spawner that can, tries it.
    void SetSpawnRule(std::shared_ptr<TileSpawnRule> rule);
    void UpdateLastSpawnedTile(DefaultTile* tile);

protected:
    // A spawner that could not deliver rests until something has changed, and does not hold up the level's end.
    enum class State { Idle, Busy, Failed };

    void Fail();
    Engine::Routine TryAfterSwitch();

    bool SpawnImmediateRule(int ruleIndex);
    void SpawnTile();
    bool SpawnNewTileInQueue(std::shared_ptr<TileSpawnRule> spawnRule, bool isImmediate);
    void SpawnProcess(DefaultTile* nextTile);
    void LastSpawnedTileOnDestroyed();
    void OnBoardPieceTileChanged(Match3BoardPiece* sender, DefaultTile* newTile);
    void HandleOnBoardPieceUnlocked();
    void OnBoardShuffleFinishedHandler();

    State state = State::Idle;
    bool initialized = false;
    bool boardPieceWasLockedWhenSpawn = false;
    Engine::Vector3 spawnPoint{0, 0, 0};
    Engine::Ref<Engine::SceneObject> topSpawnMaskTransform;
    mutable Engine::Ref<Match3BoardPiece> boardPiece;
    Engine::Ref<DefaultTile> lastSpawnedTile;
    TileList spawnQueue;

private:
    void HandleOnStableBoard();
    void HandleOnCascadeBegun();

    int spawnedSinceRest = 0;  // or since the last move

    BOOST_DESCRIBE_CLASS(TileSpawnerBehaviour, (Engine::Component),
                         (possibleSpecialTilesTypes, checkBoardProbability, scaleMask, prefabTopSpawnMaskPath,
                          maskOffset, tileSpawnRules),
                         (), ())
};

}  // namespace Gemvale::Core::Data

#pragma once

#include "core/UseFramework.h"
#include "elements/effects/AbstractDestroyElementEffect.h"
#include "elements/effects/SpawnEffectForTile.h"
#include "engine/objects/Routine.h"

// The colour bomb: its rays reach every tile of one colour, which then burst one after the other.
class QP_DestroyByColorElementEffect : public AbstractDestroyElementEffect {
public:
    float delayTimeForTrail = 0.7f;
    float combineEffectDestroyTime = 2;
    Engine::Ref<Engine::SceneObject> combineEffect;  // a burst at the bomb when it begins
    Engine::Ref<Engine::SceneObject> trailEffect;    // the ray to each tile
    Engine::Ref<Engine::SceneObject> tileHit;        // a burst on each cell
    bool randomColor = true;
    TileColorType destroyColor = TileColorType::None;
    std::vector<Types::TileType> excludeTypes;
    Engine::Vector3 colorBombPosition{0, 0, 0};  // where it went off; the rays start there

    void GetAffectedElements() override;
    void Init(const TileList& tilesList) override;
    void Execute(Match3BoardElement* elementPosition, Finished onFinish) override;

    virtual Engine::Routine DoEffect(Engine::Action onFinish);
    // Changes what stands on a cell before it bursts; gives the new tile, if any.
    virtual DefaultTile* SpawnComboInPosition(Match3BoardElement* element);

    // A random one of those on the board, if so asked.
    void SetDestroyColor(TileColorType color, bool random) override;

protected:
    // Takes and holds all tiles of the colour, row by row.
    void ReachTiles();

private:
    void SendRay(DefaultTile* tile);
    void DestroyOn(Match3BoardPiece* cell);

    BOOST_DESCRIBE_CLASS(QP_DestroyByColorElementEffect, (AbstractDestroyElementEffect),
                         (delayTimeForTrail, combineEffectDestroyTime, combineEffect, trailEffect, tileHit, randomColor,
                          destroyColor, excludeTypes),
                         (), ())
};

// A colour bomb joined with another special tile: all tiles of the commonest colour become tiles like that one, and go
// off.
class QP_SpawnByColorElementEffect : public QP_DestroyByColorElementEffect {
public:
    std::vector<SpawnEffectForTile> effectsToSpawn;  // special tiles here, not effects

    void GetAffectedElements() override;
    void Init(const TileList& tilesList) override;
    DefaultTile* SpawnComboInPosition(Match3BoardElement* element) override;

protected:
    SpawnEffectForTile effectCandidate;

private:
    BOOST_DESCRIBE_CLASS(QP_SpawnByColorElementEffect, (QP_DestroyByColorElementEffect), (effectsToSpawn), (), ())
};

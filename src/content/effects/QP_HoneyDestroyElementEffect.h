#pragma once

#include <map>

#include "core/UseFramework.h"
#include "elements/effects/BaseDestroyElementEffect.h"

// Honey runs out of a broken pot: over its own cell first, then over those one step away, and so on.
class QP_HoneyDestroyElementEffect : public BaseDestroyElementEffect {
public:
    std::map<int, BoardPieceList> affectedElementsByLevel;

    void GetAffectedElements() override;
    void RetainAffectedElements() override {}
    void ReleaseAffectedElements() override {}
    Engine::Routine DestroyAffectedElementsDelayed() override;
    void DestroyAffectedElement(Match3BoardElement* element, bool forceDestroy, bool useEffect,
                                Engine::Action OnDestroyed) override;

private:
    BOOST_DESCRIBE_CLASS(QP_HoneyDestroyElementEffect, (BaseDestroyElementEffect), (), (), ())
};

// Leaves a special tile where a tile was.
class QP_SpawnerSpecialTileDestroyElementEffect : public BaseDestroyElementEffect {
public:
    TileType spawnType = TileType::NORMAL;
    float delayToSpawn = 0.3f;

    void GetAffectedElements() override;
    void DestroyAffectedElement(Match3BoardElement*, bool, bool, Engine::Action) override {}
    void NotifyAffectedElement(Match3BoardElement* element) override;

private:
    Engine::Routine SpawnTile(Engine::Ref<Match3BoardElement> element);

    BOOST_DESCRIBE_CLASS(QP_SpawnerSpecialTileDestroyElementEffect, (BaseDestroyElementEffect),
                         (spawnType, delayToSpawn), (), ())
};

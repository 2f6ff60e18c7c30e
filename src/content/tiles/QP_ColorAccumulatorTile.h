#pragma once

#include <memory>

#include "board/level/LevelEndHold.h"
#include "content/tiles/QP_DefaultTile.h"
#include "engine/objects/Routine.h"

class QP_ColorAccumulatorRenderer;

// A sack. It catches ordinary tiles of its colour wherever they are destroyed, and bursts when it is full.
class QP_ColorAccumulatorTile : public QP_DefaultTile {
public:
    static inline Engine::Event<QP_ColorAccumulatorTile*> OnInitColorAccumulator;
    static inline Engine::Event<QP_ColorAccumulatorTile*> OnDestroyColorAccumulator;  // full, about to burst

    TileColorType currentColor = TileColorType::None;  // None: any that the board has
    std::vector<Types::TileType> typesAllowed;
    int hits = 0;  // free places, also those that a tile is on its way to
    int maxElements = 0;
    Engine::Ref<QP_ColorAccumulatorRenderer> colorAccumRender;

    void InitComponent(bool forceInit) override;
    void InitPropertiesData(const Data::PropertiesData& propertiesData) override;
    // Once it has caught something, nothing but its own catches can hit it.
    bool CanBeDestroyed(Engine::Object* source) const override;
    bool ShouldUseDestructionEffect() override { return true; }
    void PlayDestructionEffect(AbstractDestroyElementEffect* destructionInstance, Engine::Action endCallback) override;

    bool AllowTile(const DefaultTile* tile) const;
    // From now on it collects.
    void Activate();
    void FillColorAccumulator(DefaultTile* normalTile);

private:
    void CatchTiles(DefaultTile* normalTile, Engine::Action onDone);
    Engine::Routine FlyIn(Engine::Ref<Engine::SceneObject> caught, Engine::Action onDone);
    Engine::Routine TakePlace(std::shared_ptr<LevelEndHold> endHold);

    BOOST_DESCRIBE_CLASS(QP_ColorAccumulatorTile, (QP_DefaultTile), (currentColor, typesAllowed, hits, maxElements), (),
                         ())
};

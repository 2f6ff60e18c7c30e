#pragma once

#include "content/views/QP_BlockerRenderers.h"

class SpawnSpecialBarrel;

// The picture on the barrel for one kind of special tile.
struct MaterialByTileType {
    TileType tileType = TileType::NORMAL;
    Engine::Ref<Engine::Sprite> sprite;

    BOOST_DESCRIBE_CLASS(MaterialByTileType, (), (tileType, sprite), (), ())
};

// A barrel that shows which special tile is in it. Each hit takes off a hoop.
class QP_SpawnerSpecialTileRenderer : public QP_LayeredBlockerRenderer {
public:
    std::vector<MaterialByTileType> specialsByType;
    Engine::Ref<Engine::SpriteRenderer> specialImg;
    std::vector<Engine::Ref<SpawnSpecialBarrel>> barrels;   // one for each number of hoops that it can begin with
    std::vector<Engine::Ref<Engine::Sprite>> metalVersion;  // of the hoops
    Engine::Ref<Engine::SceneObject> destructionEffect;

    void OnUpdate() override {}  // wood doesn't stretch
    void Hit(Engine::Object* source, EndCallback endCallback) override;
    void DestroyView(Engine::Object* source, bool useEffect, EndCallback endCallback) override;
    void SetInitialLayers(int layers) override;
    void PrepareForFlyToObjective() override;

    void SetSpecialToSpawnImage(TileType type);
    void ActivateMetalBarrel();

private:
    Engine::Ref<SpawnSpecialBarrel> currentBarrel;

    BOOST_DESCRIBE_CLASS(QP_SpawnerSpecialTileRenderer, (QP_LayeredBlockerRenderer),
                         (specialsByType, specialImg, barrels, metalVersion, destructionEffect), (), ())
};

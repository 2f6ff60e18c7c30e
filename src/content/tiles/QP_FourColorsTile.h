#pragma once

#include "core/UseFramework.h"
#include "elements/tiles/SizedTile.h"

// A large tile with a colour in each of its four cells. Matches beside it, colour bombs and other effects take them one
// by one; with the last one it goes.
class QP_FourColorsTile : public SizedTile {
public:
    static inline Engine::Event<QP_FourColorsTile*, TileColorType> OnColorDestroyedStatic;

    Engine::Event<TileColorType> OnColorDestroyed;
    std::vector<TileColorType> colors;  // that are left; at first one for each cell

    void OnDestroy() override;
    void InitComponent(bool forceInit) override;
    // Also decides which colour the hit would take.
    bool CanBeDestroyed(Engine::Object* source) const override;
    bool PreDestroy() override;
    // Not by more butterflies than it has colours.
    bool CanBeTargeted(Engine::Object* source) const override;
    SizedTileSlave* CreateSlave(Match3BoardPiece* piece, int index) override;

    bool ContainsColor(TileColorType color) const;
    void CheckDestroyColor();
    void DestroyTile(Engine::Object* destroyer);

private:
    void HandleOnNearMatchDestroyedAffected(DefaultTile* tile, DefaultTile* nearTile);
    void HandleOnNearTileDestroyedAffected(DefaultTile* tile, DefaultTile* nearTile);
    void HandleOnPreDestroyAffected(SizedTileSlave* slave);
    void HandleOnSlaveRetained(SizedTileSlave* slave);
    bool IsClaimed() const;

    mutable TileColorType matchColor = TileColorType::None;
    Engine::Ref<Engine::Object> lastDestroyer;
    int pendingTargets = 0;  // how often its cells were claimed, less the colours that were taken since

    BOOST_DESCRIBE_CLASS(QP_FourColorsTile, (SizedTile), (colors), (), ())
};

#pragma once

#include "core/UseFramework.h"
#include "elements/DefaultTile.h"

// An ordinary tile of the game, and the base of most that are not ordinary.
class QP_DefaultTile : public DefaultTile {
public:
    bool flyToObjective = true;  // without it a goal counts the tile at once, and no copy of it flies to the display

    // Is heard when the tile bursts, at the latest when it goes, and once.
    void SoundDestruction();
    void BoardElementDestroy(bool destroyGO) override;
    void OnDestroy() override;
    void Highlight(bool illuminate, bool temporal) override;
    void RaiseEventTileTap() override;
    bool FliesToObjective() const override { return flyToObjective; }

    // A tile that flies to the display of an open goal leaves nothing behind; all others burst.
    virtual bool ShouldUseDestructionEffect();
    bool IsTileOfCondition(const DestroyTileWinCondition* winCondition) const;

private:
    bool hasSounded = false;

    BOOST_DESCRIBE_CLASS(QP_DefaultTile, (DefaultTile), (flyToObjective), (), ())
};

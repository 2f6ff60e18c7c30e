#pragma once

#include "elements/tiles/ComboTileBase.h"

namespace Gemvale::Core::BoardElement {

// Clears the square around it.
class BombTile : public ComboTileBase {
public:
    int expansiveRadiusArea = 0;

    void PlayDestructionEffect(Effect::AbstractDestroyElementEffect* destructionInstance,
                               Engine::Action endCallback) override;

private:
    BOOST_DESCRIBE_CLASS(BombTile, (ComboTileBase), (expansiveRadiusArea), (), ())
};

// Clears its row or column, as its effect says.
class DestroyLineTile : public ComboTileBase {
    BOOST_DESCRIBE_CLASS(DestroyLineTile, (ComboTileBase), (), (), ())
};

// Sends something to destroy tiles elsewhere.
class DestroyTargetTile : public ComboTileBase {
    BOOST_DESCRIBE_CLASS(DestroyTargetTile, (ComboTileBase), (), (), ())
};

// Clears all tiles of one colour: that of the tile it is swapped with, else any.
class DestroyTilesByColor : public ComboTileBase {
public:
    TileColorType destroyColor = TileColorType::None;
    bool randomColor = true;

    void PlayDestructionEffect(Effect::AbstractDestroyElementEffect* destructionInstance,
                               Engine::Action endCallback) override;
    void RaiseEventSwitchSuccess(DefaultTile* neighborTile) override;

private:
    BOOST_DESCRIBE_CLASS(DestroyTilesByColor, (ComboTileBase), (destroyColor, randomColor), (), ())
};

// Goes off only by a swap, and hears of the colour it was swapped with.
class RainbowColorTile : public ComboTileBase {
public:
    void RaiseEventTileTap() override {}
    void RaiseEventSwitchSuccess(DefaultTile* neighborTile) override;

    virtual void DestroyAllAffectedTiles(TileColorType /*destroyColor*/) {}
    // An ordinary tile so many cells away, or none.
    DefaultTile* GetNeighborTile(int colInc, int rowInc) const;

private:
    BOOST_DESCRIBE_CLASS(RainbowColorTile, (ComboTileBase), (), (), ())
};

}  // namespace Gemvale::Core::BoardElement

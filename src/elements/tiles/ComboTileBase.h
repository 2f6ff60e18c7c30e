#pragma once

#include "elements/DefaultTile.h"

namespace Gemvale::Core::BoardElement {

// A special tile. It goes off when it is swapped or tapped twice, and joins with another special tile.
class ComboTileBase : public DefaultTile {
public:
    bool consumeMoveOnSelect = true;
    bool destroyOnTap = true;
    bool destroyOnSwitch = true;
    bool destroyOnlyBeingSourceOfInput = false;

    void PlayDestructionEffect(Effect::AbstractDestroyElementEffect* destructionInstance,
                               Engine::Action endCallback) override;
    bool CanMatchWith(DefaultTile* tile) const override;
    bool CanCombineWith(DefaultTile* otherTile) const override;
    void RaiseEventTileTap() override;
    void RaiseEventSwitchSuccess(DefaultTile* neighborTile) override;
    bool HasPossibleMovement() const override;

    virtual void CheckTapDestroy();
    virtual void DestroyOnTap();
    virtual bool CanBeMatchedWith(DefaultTile* /*tile*/) const { return true; }

private:
    BOOST_DESCRIBE_CLASS(ComboTileBase, (DefaultTile),
                         (consumeMoveOnSelect, destroyOnTap, destroyOnSwitch, destroyOnlyBeingSourceOfInput), (), ())
};

}  // namespace Gemvale::Core::BoardElement

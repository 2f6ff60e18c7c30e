#pragma once

#include <functional>

#include "elements/effects/BaseDestroyElementEffect.h"

namespace Gemvale::Core::BoardElement::Effect {

// Clears all tiles of one colour.
class DestroyByColorElementEffect : public BaseDestroyElementEffect {
public:
    bool randomColor = true;
    TileColorType destroyColor = TileColorType::None;

    void GetAffectedElements() override;

    void SetDestroyColor(TileColorType color, bool random) override;

protected:
    // Takes the ordinary tiles of the board for which this holds.
    void ReachTiles(const std::function<bool(const DefaultTile&)>& isReached);

private:
    BOOST_DESCRIBE_CLASS(DestroyByColorElementEffect, (BaseDestroyElementEffect), (randomColor, destroyColor), (), ())
};

}  // namespace Gemvale::Core::BoardElement::Effect

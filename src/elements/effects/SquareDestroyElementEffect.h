#pragma once

#include "elements/effects/BaseDestroyElementEffect.h"

namespace Gemvale::Core::BoardElement::Effect {

// Clears the square around where it began.
class SquareDestroyElementEffect : public BaseDestroyElementEffect {
public:
    void GetAffectedElements() override;
    void Init(const TileList& tilesList) override;

private:
    BOOST_DESCRIBE_CLASS(SquareDestroyElementEffect, (BaseDestroyElementEffect), (), (), ())
};

}  // namespace Gemvale::Core::BoardElement::Effect

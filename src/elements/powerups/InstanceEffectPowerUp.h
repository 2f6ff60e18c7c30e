#pragma once

#include "elements/powerups/AbstractTouchablePowerUp.h"

namespace Gemvale::Core::PowerUps {

// Drops a destroy effect, such as a cross, on the tapped cell.
class InstanceEffectPowerUp : public AbstractTouchablePowerUp {
public:
    std::string effect;  // project path of its template
    int affectedRatio = 1;
    Engine::Ref<AbstractDestroyElementEffect> effectInstance;  // the template

    void Use(Engine::Action finishCallback) override;
    void OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer& touchInfo) override;

    virtual void InstanceEffect(Engine::Action finishCallback);

protected:
    // On the chosen cell, ready to go off. Without one the power-up is put back unspent.
    AbstractDestroyElementEffect* PlaceEffect();
    void SetOff(AbstractDestroyElementEffect* newEffect, Engine::Action finishCallback);

private:
    BOOST_DESCRIBE_CLASS(InstanceEffectPowerUp, (AbstractTouchablePowerUp), (effect, affectedRatio), (), ())
};

// Clears the colour of the tapped tile.
class DestroyColorEffectPowerUp : public InstanceEffectPowerUp {
public:
    TileColorType color = TileColorType::None;

    void OnNewBoardPieceSelected(Match3BoardPiece* boardPiece, const Engine::Pointer& touchInfo) override;
    void InstanceEffect(Engine::Action finishCallback) override;

private:
    BOOST_DESCRIBE_CLASS(DestroyColorEffectPowerUp, (InstanceEffectPowerUp), (), (), ())
};

}  // namespace Gemvale::Core::PowerUps

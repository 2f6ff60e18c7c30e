/*
 * Declares a view that places itself on the power-up's selected cell and reports the end of its
 * animation through a callback.
 */
#pragma once

#include "elements/powerups/PowerUpView.h"
#include "engine/objects/Routine.h"

namespace Gemvale::Core::BoardComponent {

// A hammer that grows over the tapped cell.
class DestroyTilePowerUpView : public PowerUpView {
public:
    float animDuration = 1;
    // May be unset: the callback then comes without any animation.
    Engine::Ref<Engine::SceneObject> sprite;

    void OnCreate() override;
    void Use(Engine::Action endCallback) override;

    Engine::Routine UseAnimation(Engine::Action endCallback);

private:
    BOOST_DESCRIBE_CLASS(DestroyTilePowerUpView, (PowerUpView), (animDuration, sprite), (), ())
};

}  // namespace Gemvale::Core::BoardComponent

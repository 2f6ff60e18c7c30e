#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/register/Register.h"

// The moments of a hammer's blow, called by its animation in this order. All tools that strike listen.
class PowerUpHammerAnimationEvents : public Engine::Component {
public:
    static inline Engine::Event<> OnPowerUpHammerEventHit;
    static inline Engine::Event<> OnPowerUpHammerEventDestroyTile;
    static inline Engine::Event<> OnPowerUpHammerEventFinishHitAnimation;

    void EventHammerHitTarget() { OnPowerUpHammerEventHit(); }
    void EventHammerDestroyHittedTile() { OnPowerUpHammerEventDestroyTile(); }
    void EventHammerFinishHitAnimation() { OnPowerUpHammerEventFinishHitAnimation(); }

    BOOST_DESCRIBE_CLASS(PowerUpHammerAnimationEvents, (Engine::Component),
                         (EventHammerHitTarget, EventHammerDestroyHittedTile, EventHammerFinishHitAnimation), (), ())
};

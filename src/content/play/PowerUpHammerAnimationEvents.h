#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Register.h"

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

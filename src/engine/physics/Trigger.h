#pragma once

namespace Engine {

class Collider;

// For components that want to know when colliders meet and one of the two is a trigger. Both sides are told, in each
// fixed step, after OnFixedUpdate; the colliders may be switched off or destroyed inside.
class TriggerHandler {
public:
    virtual ~TriggerHandler() = default;
    virtual void OnTriggerEnter(Collider* /*other*/) {}
    virtual void OnTriggerStay(Collider* /*other*/) {}
    virtual void OnTriggerExit(Collider* /*other*/) {}  // none when the other is gone
};

namespace Triggers {
void Step();
}

}  // namespace Engine

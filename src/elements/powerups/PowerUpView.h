#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::BoardComponent {

// What is seen of a power-up while it is chosen and used.
class PowerUpView : public Engine::Component {
public:
    virtual void Init(AbstractPowerUp* powerUp);
    virtual void Select() {}
    virtual void Deselect() {}
    virtual void Use(Engine::Action endCallback);  // calls back when it has been seen
    virtual void Finish() {}

protected:
    Engine::Ref<AbstractPowerUp> owner;

private:
    BOOST_DESCRIBE_CLASS(PowerUpView, (Engine::Component), (), (), ())
};

}  // namespace Gemvale::Core::BoardComponent

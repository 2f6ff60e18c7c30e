#pragma once

#include "core/Framework.h"
#include "engine/objects/Component.h"

namespace Gemvale::Core::PowerUps {

// Makes power-ups by their ids where there is no controller.
class PowerUpsProvider : public Engine::Component {
public:
    std::vector<Engine::Ref<AbstractPowerUp>> PowerUpsAvailables;

    // A new copy; none for an unknown id.
    virtual AbstractPowerUp* GetPowerUp(const std::string& id) const;
    template <class T>
    T* GetPowerUp(const std::string& id) const {
        return dynamic_cast<T*>(GetPowerUp(id));
    }

private:
    BOOST_DESCRIBE_CLASS(PowerUpsProvider, (Engine::Component), (PowerUpsAvailables), (), ())
};

}  // namespace Gemvale::Core::PowerUps

#pragma once

#include "matching/AbstractController.h"

namespace Gemvale::Core::Controller {

// Knows which destroy effects are running. Without one in the scene no level ends.
class EffectsController : public AbstractController {
public:
    std::vector<Engine::Ref<AbstractDestroyElementEffect>> CurrentEffects;

    void Clean() override;

    void AddEffect(AbstractDestroyElementEffect* effect);
    void RemoveEffect(AbstractDestroyElementEffect* effect);
    bool IsRunningEffects() const;
    virtual TileColorType GetRandomColorForDestroyByColorEffect();
    virtual std::vector<TileColorType> GetCurrentUsedColors();

private:
    BOOST_DESCRIBE_CLASS(EffectsController, (AbstractController), (), (), ())
};

}  // namespace Gemvale::Core::Controller

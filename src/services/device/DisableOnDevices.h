#pragma once

#include <vector>

#include "engine/objects/Component.h"

// Takes away what a weak device can't afford, or what only a weak one needs.
class DisableOnDevices : public Engine::Component {
public:
    enum class Action { DeactivateGameObject, DestroyGameObject, DisableComponents, DestroyComponents };
    BOOST_DESCRIBE_NESTED_ENUM(Action, DeactivateGameObject, DestroyGameObject, DisableComponents, DestroyComponents)
    enum class Filter { LessEqual, Greater };
    BOOST_DESCRIBE_NESTED_ENUM(Filter, LessEqual, Greater)

    Action action = Action::DeactivateGameObject;
    std::vector<Engine::Ref<Engine::Component>> componentsToDestroyDisable;
    Filter filter = Filter::LessEqual;
    int qualityLevel = 1;  // 0 for the weakest devices to 3

    bool AccomplishCondition() const;

    void OnCreate() override;

    BOOST_DESCRIBE_CLASS(DisableOnDevices, (Engine::Component),
                         (action, componentsToDestroyDisable, filter, qualityLevel), (), ())
};

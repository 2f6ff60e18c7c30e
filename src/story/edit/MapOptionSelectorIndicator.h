#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"
#include "engine/register/Register.h"

class MapOptionSelector;
class UIButtonClick;

// Leads through the player's very first choice: points at the variants, and a while after one was tried, at the button
// that takes it.
class MapOptionSelectorIndicator : public Engine::Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    Engine::Routine PointAtOptions();
    Engine::Routine PointAtDone();
    void OnOptionChanged(MapOptionSelector* selector);
    void OnButton(const std::string& tag, UIButtonClick* button);
    void Stop();

    Engine::Ref<Engine::SceneObject> pivot;
    Engine::Ref<Engine::SceneObject> doneArrow;
    Engine::Ref<MapOptionSelector> optionSelector;
    Engine::RoutineHandle activateCoroutine;

    BOOST_DESCRIBE_CLASS(MapOptionSelectorIndicator, (Engine::Component), (), (), (pivot, doneArrow))
};

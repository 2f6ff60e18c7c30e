#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"
#include "engine/register/Register.h"

// Writes the next level's number on the play button, and makes it bounce when it has been left alone for a while.
class MapLevelButton : public Engine::Component {
public:
    void UpdateLevelButtonWithSaveGame();
    void StopBounce();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { StopBounce(); }

private:
    Engine::Routine Bounce();
    void SetBouncing(bool value);

    Engine::RoutineHandle bounceCoroutine;
    float bounceDelayDay0 = 15;  // seconds, in the first chapter
    float bounceDelay = 60;

    BOOST_DESCRIBE_CLASS(MapLevelButton, (Engine::Component), (), (), (bounceDelayDay0, bounceDelay))
};

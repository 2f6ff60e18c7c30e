#pragma once

#include "engine/objects/Component.h"

// Notes how far new players come in their first levels.
class GameFtueLogger : public Engine::Component {
public:
    void OnCreate() override;
    void OnStart() override;

private:
    void NextStep(const char* what);

    int currentLevel = -1;
    int step = 0;

    BOOST_DESCRIBE_CLASS(GameFtueLogger, (Engine::Component), (), (), ())
};

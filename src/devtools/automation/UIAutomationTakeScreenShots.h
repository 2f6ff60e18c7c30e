#pragma once

#include "engine/debug/DebugUI.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

// Opens every level in turn and keeps a picture of each in "LevelScreenShots", in the working folder. Stands alone on a
// root object, which ends with the test.
class UIAutomationTakeScreenShots : public Engine::Component, public Engine::DebugDrawer {
public:
    void StartTest();
    void StopTest();
    void SetLevelAndStartGame();

    void OnDebugDraw() override;

private:
    Engine::Routine TakePicture(int level);

    int _levelToStart = 1;
    float timeInGame = 1;  // from the level's start to its picture
    bool running = false;

    BOOST_DESCRIBE_CLASS(UIAutomationTakeScreenShots, (Engine::Component), (), (), (_levelToStart, timeInGame))
};

#pragma once

#include <string>

#include "engine/objects/Object.h"
#include "engine/system/Log.h"

class UIAutomationConfig;

// The bots, as the command line starts them: it leads from the game's first picture to the automation scene, starts a
// preset there, and tells how far that has come.
class AutomationRun {
public:
    enum class Result { Open, Finished, Stuck };

    // Instead of the game's first scene. Without a name the developer chooses; an unknown one throws a
    // std::invalid_argument.
    explicit AutomationRun(const std::string& presetName);

    void AfterFrame();

    Result Outcome() const { return outcome; }
    bool HasFailed() const { return outcome == Result::Stuck || log.Errors() > 0; }
    // One line of JSON.
    std::string Report() const;

private:
    void StartPreset();
    bool IsFinished() const;
    void GiveUp();

    Engine::Log::Capture log;
    Engine::Ref<UIAutomationConfig> preset;
    bool hasStarted = false;
    Result outcome = Result::Open;
    std::string place;  // in the story and among the levels
    double placeSince = 0;
    double nextLook = 0;
};

#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

class SceneTransition;

// Changes scenes behind a transition, such as "LoadingMap". The way leads through the scene "Empty", where the old
// scene is gone and the new one not begun.
class SceneLoader : public Engine::Component {
public:
    // Whether the scene's file is sound; the log says why not. A request for any other is ignored, so whoever can't
    // take its leaving back asks first.
    static bool CanLoad(const std::string& scene);
    static void LoadScene(const std::string& nextLevel, const std::string& transitionPath);
    static void LoadScene(const std::string& nextLevel, bool additive, const std::string& transitionPath);
    // Only additive requests are taken while a load is in progress; they join it.
    static void LoadScene(const std::vector<std::string>& nextLevels, bool additive, const std::string& transitionPath);
    static bool IsLoading();
    static void EndLoading();
    // The next scene brings its own input, so it is only ever switched off.
    static void EnableInput(bool enable);

    // Whether all who listened to the old scene's buttons have left; set by the buttons.
    static std::function<bool()> hasZeroButtonSubscribers;

    void StartLoading();

private:
    Engine::Routine Load();
    Engine::Routine LoadNextScenes();
    void OnTransitionLeft();

    BOOST_DESCRIBE_CLASS(SceneLoader, (Engine::Component), (), (), ())
};

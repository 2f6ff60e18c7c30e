#pragma once

#include <vector>

#include "engine/register/Types.h"
#include "services/SceneTransition.h"

namespace Engine {
class CanvasGroup;
}
class RequiredAssetBundlesChecker;

// The game's loading screen. It fades in and out, or plays its clips "LoadingShow" and "LoadingHide".
class PellwynTransition : public SceneTransition {
public:
    static constexpr const char* SHOW_ANIM_NAME = "LoadingShow";
    static constexpr const char* HIDE_ANIM_NAME = "LoadingHide";

    void OnCreate() override;
    void Enter(Engine::Action onDone) override;
    void Exit(Engine::Action onDone) override;
    // Fetches the content that the next scene needs.
    void DoCustomActions(Engine::Action onDone) override;

private:
    void Show(const char* analyticsEvent, const char* clip, float from, float to, Engine::Action onDone);

    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    Engine::Ref<RequiredAssetBundlesChecker> abChecker;

    BOOST_DESCRIBE_CLASS(PellwynTransition, (SceneTransition), (), (), (canvasGroup, abChecker))
};

// Chooses the tip that a loading screen shows: the one for the next level, or any.
class LoadingTipsBackground : public Engine::Component {
public:
    void OnCreate() override;
    void OnStart() override;

private:
    Engine::OrderedMap<int, Engine::Ref<Engine::SceneObject>> tutorialTips;  // by level
    std::vector<Engine::Ref<Engine::SceneObject>> tips;

    BOOST_DESCRIBE_CLASS(LoadingTipsBackground, (Engine::Component), (), (), (tutorialTips, tips))
};

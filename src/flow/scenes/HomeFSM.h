#pragma once

#include <string>

#include "flow/fsm/FSM.h"
#include "services/SceneSingleton.h"

class UIAnimations;
class UIButtonClick;
class VideoComponentListener;

// Its music begins.
class HomeFSMStateEnter : public FSM::State {
public:
    void Enter() override;

    BOOST_DESCRIBE_CLASS(HomeFSMStateEnter, (), (), (), ())
};

// Waits for the player. On the very first day a film comes before the map.
class HomeFSMStateIdle : public FSM::State {
public:
    Engine::Ref<Engine::SceneObject> cheatsUI;  // only in a debug build

    void Enter() override;
    void Execute() override;
    void Exit() override;
    void UIButtonClick_onAnyButtonClick(const std::string& tag, UIButtonClick* button);
    void PlayVideo();
    void ToExitState();

private:
    void Begin();
    void SubscribeToButtons(bool subscribe);
    void OnVideoFinished(VideoComponentListener* listener);
    void ShowVideo(bool listenAfterwards);

    Engine::Ref<UIButtonClick> videoButton;
    Engine::Ref<UIAnimations> uiAnimations;
    Engine::Ref<VideoComponentListener> videoListener;
    bool videoFinished = false;
    bool subscribeToButtons = false;
    Engine::Ref<Engine::SceneObject> videoUI;

    BOOST_DESCRIBE_CLASS(HomeFSMStateIdle, (), (cheatsUI), (), ())
};

// Leaves for the map.
class HomeFSMStateExit : public FSM::State {
public:
    void Enter() override;

    BOOST_DESCRIBE_CLASS(HomeFSMStateExit, (), (), (), ())
};

// The title screen.
class HomeFSM : public SceneSingleton<HomeFSM> {
public:
    Engine::Ref<FSM> fsm;
    HomeFSMStateEnter stateEnter;
    HomeFSMStateIdle stateIdle;
    HomeFSMStateExit stateExit;
    Engine::Ref<Engine::SceneObject> introPanel;

    void OnCreate() override;
    void OnStart() override;

private:
    BOOST_DESCRIBE_CLASS(HomeFSM, (SceneSingleton<HomeFSM>), (stateEnter, stateIdle, stateExit), (), ())
};

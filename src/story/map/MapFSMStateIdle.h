#pragma once

#include <string>

#include "engine/register/Register.h"
#include "flow/fsm/FSM.h"

class UIButtonClick;
class UILongPress;

// What a developer's tools put on the map, to be there only while the player is free.
class MapCheatsButton : public Engine::Component {
public:
    virtual void ShowCheats() = 0;
    virtual void HideCheats() = 0;

    BOOST_DESCRIBE_CLASS(MapCheatsButton, (Engine::Component), (), (), ())
};

// The player is free: the display is shown and its buttons work, people wander about, and items can be changed.
class MapFSMStateIdle : public FSM::State {
public:
    Engine::Event<> OnTaskButtonClicked;        // before the popup opens
    Engine::Ref<MapCheatsButton> cheatsButton;  // may be unset

    void Enter() override;
    void Execute() override;
    void Exit() override;

    bool NoMoreDays() const;
    void UIButtonClick_onAnyButtonClick(const std::string& tag, UIButtonClick* button);
    void CheckLivesAndShowNextLevel();
    void ShowTasksPopup();
    void ShowLivesPopup();
    void BackToHome();
    bool ShouldAutoshowTasks() const;
    // Opens the most pressing popup by itself, once in a visit at most.
    void CheckAutoshowPopups();
    void EnableFreeWill(bool enable);

private:
    void PressPlay();
    void PressTasks();
    void OnLongPress(UILongPress* press);
    bool IsStoryWaiting() const;

    bool enableFreeWillPending = true;

    BOOST_DESCRIBE_CLASS(MapFSMStateIdle, (), (cheatsButton), (), ())
};

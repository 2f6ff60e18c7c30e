#pragma once

#include "engine/objects/Component.h"
#include "services/outside/HelpShiftManager.h"

// The button that leads to the help desk, with the number of unread answers.
class UIHelpShiftButton : public Engine::Component {
public:
    // It is there from a certain chapter on.
    void ShowIfDue();

    void OnCreate() override;
    void OnStart() override;

private:
    void ShowUnread(int count);

    Engine::Ref<Engine::SceneObject> goAlert;

    BOOST_DESCRIBE_CLASS(UIHelpShiftButton, (Engine::Component), (), (), (goAlert))
};

// Tells the help desk how far the player has come and what they own.
class PellwynHelpShiftManager : public HelpShiftManager {
public:
    void UpdateMetaData() override;

    BOOST_DESCRIBE_CLASS(PellwynHelpShiftManager, (HelpShiftManager), (), (), ())
};

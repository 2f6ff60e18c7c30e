#pragma once

#include <functional>

#include "flow/popups/PellwynPopup.h"

// All levels are won; what remains is the challenge.
class NoMoreLevelsPopup : public PellwynPopup {
public:
    static void Show(Engine::Action onClose = {});

    // Set by the challenge.
    static std::function<void()> showChallenge;

    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    Engine::Action onClose;

    BOOST_DESCRIBE_CLASS(NoMoreLevelsPopup, (PellwynPopup), (), (), ())
};

// The story has been told up to here.
class NoMoreTasksPopup : public PellwynPopup {
public:
    static void Show(Engine::Action onClose = {});

    void OnPopupPanelButtonClick(const std::string& buttonTag) override;

private:
    Engine::Action onClose;

    BOOST_DESCRIBE_CLASS(NoMoreTasksPopup, (PellwynPopup), (), (), ())
};

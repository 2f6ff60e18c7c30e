#pragma once

#include <string>

#include "flow/popups/Popup.h"

class Task;
class UIAnimations;

// Shows what was just done and how far that brings the day. It asks nothing and leaves by itself; after the day's last
// task it makes way for the chest.
class UITaskCompletedPopup : public Popup {
public:
    // The item, if the task has changed one, is named by its unique id.
    static void Show(const Task* task, const std::string& customizableItemRef, Engine::Action onClose);

    void AnimateIn(Engine::Action onDone) override;
    void Exit() { Close(onClose); }

private:
    void ShowTask(const Task* task, const std::string& customizableItemRef);
    void FillBar();
    void Leave();

    Engine::Action onClose;
    Engine::Ref<UIAnimations> uiAnim;
    int completed = 0;
    int count = 0;

    BOOST_DESCRIBE_CLASS(UITaskCompletedPopup, (Popup), (), (), ())
};

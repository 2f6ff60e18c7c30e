#pragma once

#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"

namespace Engine {
class Clip;
class ClipPlayer;
}  // namespace Engine

// Base of everything that is shown over a scene and wants an answer. A popup is a template "Popups/Group/Name" with its
// class on the root; it is opened by a static Show of that class:
//
//     void AskPopup::Show(std::string question, Engine::Action onYes) {
//         AskPopup* popup = PopupManager::Create<AskPopup>("Common/AskPopup");
//         if (!popup) return;
//         popup->question = std::move(question);
//         popup->onYes = std::move(onYes);
//         PopupManager::Instance()->Show(popup);
//     }
//
// OnCreate runs inside Create, before there are arguments; OnStart runs when it is first seen, and reads them.
class Popup : public Engine::Component {
public:
    enum class State { Hidden, AnimatingIn, Idle, AnimatingOut };

    static constexpr const char* SHOW_ANIM_NAME = "Show";
    static constexpr const char* HIDE_ANIM_NAME = "Hide";

    State state = State::Hidden;
    bool destroyAfterAnim = false;  // it is being closed for good
    // A click beside it and the back key send "close".
    bool closeOnBackgroundClicked = true;
    // The popup below stays visible while this one is in front.
    bool showOverPrevious = false;

    void OnUpdate() override;

    // What a button, a click beside it or the back key wants: the button's id, or "close".
    virtual void OnPopupPanelButtonClick(const std::string& buttonTag);
    virtual void AnimateIn(Engine::Action onDone);
    virtual void AnimateOut(Engine::Action onDone);
    // How long AnimateOut will take.
    virtual float ExitTime();
    virtual void GetAnimationClips(std::vector<Engine::Clip*>& results);

    // Another one is in front of it.
    bool InBackground() const;
    bool EntryAnimOver() const;

protected:
    // Closes it for good. The callback runs at once, before the popup has left the screen, and may open the next one.
    void Close(Engine::Action onDone = {});
    // A part that a template may leave out.
    static void ShowPart(const Engine::Ref<Engine::SceneObject>& part, bool visible);

private:
    bool LeavesByHideClip() const;

    Engine::Ref<Engine::Clip> showAnimation;  // "PopupIn" without one
    Engine::Ref<Engine::Clip> hideAnimation;  // showAnimation backwards without one
    int frameCompleted = -1;                  // of showAnimation, from which the entry counts as over
    Engine::Ref<Engine::ClipPlayer> animation;

    BOOST_DESCRIBE_CLASS(Popup, (Engine::Component), (closeOnBackgroundClicked, showOverPrevious), (),
                         (showAnimation, hideAnimation, frameCompleted))
};

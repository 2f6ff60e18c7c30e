#pragma once

#include <optional>
#include <string>

#include "engine/input/Pointer.h"
#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"
#include "services/sound/SoundEvents.h"

class Popup;

// What the game's buttons have in common: a press that is released without a drag counts as a click, a moment later if
// the button wants to show its movement first. With a Button on the same object it gives way under the finger, and
// reacts only while that is interactable.
class ClickableControl : public Engine::Component,
                         public Engine::PointerDownHandler,
                         public Engine::PointerUpHandler,
                         public Engine::DragHandler {
public:
    std::string id;  // told with each click; the object's name when empty
    bool mute = false;
    std::string soundEventClick = SoundEvents::UI_BUTTON_CLICK;
    float feedbackDelay = 0;
    bool animated = true;

    const std::string& Id();

    void OnStart() override;
    void OnPointerDown(const Engine::Pointer& pointer) override;
    void OnPointerUp(const Engine::Pointer& pointer) override;
    void OnDrag(const Engine::Pointer& pointer) override;

protected:
    virtual bool AcceptsClick() const { return true; }
    // The release was accepted; Report follows after the delay.
    virtual void OnAccepted() {}
    virtual void Report() = 0;
    void PlayClickSound() const;

private:
    bool IsStillMeant(const Engine::Ref<Popup>& frontAtPress) const;

    bool ignoreClick = false;  // this press has become a drag
    std::optional<Engine::Ref<Popup>> frontAtPress;
    Engine::RoutineHandle waitingDelay;

    BOOST_DESCRIBE_CLASS(ClickableControl, (Engine::Component), (id, mute, soundEventClick, feedbackDelay, animated),
                         (), ())
};

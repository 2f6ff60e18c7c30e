#pragma once

#include "engine/objects/Event.h"
#include "flow/uikit/buttons/ClickableControl.h"

// A button that tells everybody who listens that it was clicked. Scenes hold no references to their buttons: while a
// state is active it listens here and compares the id.
class UIButtonClick : public ClickableControl {
public:
    static Engine::Event<const std::string&, UIButtonClick*> onAnyButtonClick;
    // After the class-wide one.
    Engine::Event<const std::string&, UIButtonClick*> onClick;

    // Whether everybody but the analytics has left onAnyButtonClick, as it must be when scenes change. Logs who hasn't.
    static bool HasZeroSubscribers();

protected:
    void OnAccepted() override { PlayClickSound(); }
    void Report() override;

    BOOST_DESCRIBE_CLASS(UIButtonClick, (ClickableControl), (), (), ())
};

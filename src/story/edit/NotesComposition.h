#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

namespace Engine {
class LayoutGroup;
}

// A note that may be missing: the layout around it keeps another margin at its top while it is.
class NotesComposition : public Engine::Component {
public:
    void OnEnable() override { SetTop(paddingTopEnabled); }
    void OnDisable() override { SetTop(paddingTopDisabled); }

private:
    void SetTop(int top);

    Engine::Ref<Engine::LayoutGroup> layoutGroup;
    int paddingTopEnabled = 0;
    int paddingTopDisabled = 10;

    BOOST_DESCRIBE_CLASS(NotesComposition, (Engine::Component), (), (),
                         (layoutGroup, paddingTopEnabled, paddingTopDisabled))
};

#pragma once

#include "engine/objects/Component.h"
#include "engine/register/Register.h"

// Scales an element of the interface until it just fits into its parent. What lies below it then grows and moves with
// the window as it would on a canvas whose reference size is the element's.
class ScaleToFit : public Engine::Component {
public:
    void OnEnable() override { Fit(); }
    void OnUpdate() override { Fit(); }

private:
    void Fit();

    bool covers = false;  // it grows on until nothing of the parent is left bare, as a backdrop must

    BOOST_DESCRIBE_CLASS(ScaleToFit, (Engine::Component), (), (), (covers))
};

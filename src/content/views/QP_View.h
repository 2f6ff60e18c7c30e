#pragma once

#include "core/UseFramework.h"
#include "elements/View.h"
#include "engine/drawing/Sprite.h"

// How the game's own tiles and cells look.
class QP_View : public View {
public:
    Engine::Ref<Engine::Sprite> thumbnail;  // stands for the element in the display of goals

    Engine::Sprite* Thumbnail() const override { return thumbnail; }

    // Ends the push of an explosion nearby where it is.
    virtual void KillShockwave();
    // Before a copy of the view flies to the display of goals.
    virtual void PrepareForFlyToObjective() {}

private:
    BOOST_DESCRIBE_CLASS(QP_View, (View), (thumbnail), (), ())
};

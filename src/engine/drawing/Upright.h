#pragma once

#include <boost/describe/class.hpp>

#include "engine/objects/Component.h"

namespace Engine {

class Camera;

// A paper figure: its object faces the camera however its parent is turned. It is drawn looking to the right, and
// mirrored while the parent heads left. While the parent heads away, each "Back" below it is shown in place of "Front".
class Upright : public Component {
public:
    bool IsMirrored() const { return mirrored; }
    bool ShowsBack() const { return showsBack; }
    // The camera that it faces; none while no camera shows its layer.
    const Camera* Viewer();

    void OnEnable() override;
    void OnLateUpdate() override;

private:
    Ref<Camera> camera;
    bool mirrored = false;
    bool showsBack = false;

    BOOST_DESCRIBE_CLASS(Upright, (Component), (), (), ())
};

}  // namespace Engine

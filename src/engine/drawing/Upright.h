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

    void OnEnable() override;
    void OnLateUpdate() override;

private:
    const Camera* Viewer();

    Ref<Camera> camera;
    bool mirrored = false;
    bool showsBack = false;

    BOOST_DESCRIBE_CLASS(Upright, (Component), (), (), ())
};

}  // namespace Engine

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
    void Face(bool atOnce);
    void Lead(bool left, bool back);

    float turnSeconds = 0;     // to change sides it grows narrow and wide again, like a card that is turned over
    Ref<SceneObject> leading;  // a part that looks the new way at once, such as the head
    Ref<Camera> camera;
    float width = 1;      // a share of its own
    bool isSeen = false;  // for a frame at least; until then it changes sides at once
    bool mirrored = false;
    bool showsBack = false;
    bool leadShowsBack = false;

    BOOST_DESCRIBE_CLASS(Upright, (Component), (), (), (turnSeconds, leading))
};

}  // namespace Engine

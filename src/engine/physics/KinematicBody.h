#pragma once

#include "engine/objects/Component.h"

namespace Engine {

// Something that the game itself moves in fixed steps, as a falling tile. Its object is at the new place at once; only
// the picture glides there, since frames and fixed steps don't fall together.
class KinematicBody : public Component {
public:
    void MoveTo(Vector3 position);

    // Where it is drawn in this frame, and what cameras and effects follow. Setting the object's position directly
    // moves the picture at once, too.
    Vector3 DrawnPosition() const;

    void OnEnable() override;
    void OnDisable() override;

    // Called in each fixed step, so that bodies know how long ago it was.
    static void BeginStep();

private:
    Vector3 from{0, 0, 0};
    Vector3 to{0, 0, 0};
    double movedAt = -1;

    BOOST_DESCRIBE_CLASS(KinematicBody, (Component), (), (), ())
};

// While it lives, all bodies stand where they are drawn, with everything that hangs on them. For the drawing step.
class DrawnBodies {
public:
    DrawnBodies();
    ~DrawnBodies();
    DrawnBodies(const DrawnBodies&) = delete;
    DrawnBodies& operator=(const DrawnBodies&) = delete;

private:
    std::vector<std::pair<SceneObject*, Vector3>> moved;  // and their true places
};

}  // namespace Engine

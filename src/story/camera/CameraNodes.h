/*
 * Two story nodes that act on the map's camera, one moving it and one shaking it. Both report
 * their time as the immediate duration, whatever wait says, and list their settings in a class
 * description.
 */
#pragma once

#include "engine/register/Register.h"
#include "engine/tween/Ease.h"
#include "sequences/SequenceBaseNode.h"

// Takes the map's camera somewhere.
class CameraMoveTo : public SequenceBaseNode {
public:
    float time = 1;
    Engine::Vector3 worldPos{0, 0, 0};  // of the camera, not of what it looks at
    bool wait = true;
    Engine::Ease easeType = Engine::Ease::InOutQuad;

    float ImmediateDuration() override { return time; }

protected:
    void PlayImp(Engine::Action onComplete) override;
    // Shares MoveCamera with the played form: zero seconds, and nobody to call back.
    void PlayInstantlyImp() override { MoveCamera(0, {}); }

private:
    void MoveCamera(float seconds, Engine::Action onComplete) const;

    // A field left out here is invisible to whatever reads the class through its description.
    BOOST_DESCRIBE_CLASS(CameraMoveTo, (SequenceBaseNode), (time, worldPos, wait, easeType), (), ())
};

// Makes the picture tremble.
class CameraShake : public SequenceBaseNode {
public:
    float time = 1;
    Engine::Vector3 strength{0.6f, 0.6f, 0.6f};
    bool wait = true;

    float ImmediateDuration() override { return time; }

protected:
    void PlayImp(Engine::Action onComplete) override;

    BOOST_DESCRIBE_CLASS(CameraShake, (SequenceBaseNode), (time, strength, wait), (), ())
};

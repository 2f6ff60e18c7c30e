#pragma once

#include "engine/objects/Component.h"

// Makes the picture of the board tremble when it appears: a blow that is felt.
class QP_CameraShake : public Engine::Component {
public:
    float strength = 0.08f;  // in cells
    float duration = 0.3f;

    void OnEnable() override;

    BOOST_DESCRIBE_CLASS(QP_CameraShake, (Engine::Component), (strength, duration), (), ())
};

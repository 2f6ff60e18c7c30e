/*
 * Maps an ease and a time from 0 to 1 to a progress, mostly by GLM's easing functions, and
 * registers the enums for eases, loops and paths. The macro must stand before the GLM header,
 * which refuses to compile without it.
 */
#define GLM_ENABLE_EXPERIMENTAL
#include "engine/tween/Ease.h"

#include <glm/gtx/easing.hpp>

#include "engine/register/Register.h"

namespace Engine {

REGISTER_ENUM(Ease)
REGISTER_ENUM(LoopKind)
REGISTER_ENUM(PathKind)

float EaseValue(Ease ease, float t) {
    // Times outside the range hold the end values, so every ease begins at exactly 0 and ends at
    // exactly 1, and GLM's functions get only what they accept.
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    // clang-format off
    switch (ease) {
        // Without a default case, the compiler can warn of an ease that has no line here. A value
        // outside the enum falls to the end and counts as linear.
        case Ease::Linear: return t;
        case Ease::InSine: return glm::sineEaseIn(t);
        case Ease::OutSine: return glm::sineEaseOut(t);
        case Ease::InOutSine: return glm::sineEaseInOut(t);
        case Ease::InQuad: return glm::quadraticEaseIn(t);
        case Ease::OutQuad: return glm::quadraticEaseOut(t);
        case Ease::InOutQuad: return glm::quadraticEaseInOut(t);
        case Ease::InCubic: return glm::cubicEaseIn(t);
        case Ease::OutCubic: return glm::cubicEaseOut(t);
        case Ease::InOutCubic: return glm::cubicEaseInOut(t);
        case Ease::InQuart: return glm::quarticEaseIn(t);
        case Ease::OutQuart: return glm::quarticEaseOut(t);
        case Ease::InOutQuart: return glm::quarticEaseInOut(t);
        case Ease::InQuint: return glm::quinticEaseIn(t);
        case Ease::OutQuint: return glm::quinticEaseOut(t);
        case Ease::InOutQuint: return glm::quinticEaseInOut(t);
        case Ease::InExpo: return glm::exponentialEaseIn(t);
        case Ease::OutExpo: return glm::exponentialEaseOut(t);
        case Ease::InOutExpo: return glm::exponentialEaseInOut(t);
        case Ease::InCirc: return glm::circularEaseIn(t);
        case Ease::OutCirc: return glm::circularEaseOut(t);
        case Ease::InOutCirc: return glm::circularEaseInOut(t);
        // Elastic and back eases leave the range from 0 to 1 on their way, so callers can't rely
        // on it as a bound.
        case Ease::InElastic: return glm::elasticEaseIn(t);
        case Ease::OutElastic: return glm::elasticEaseOut(t);
        case Ease::InOutElastic: return glm::elasticEaseInOut(t);
        case Ease::InBack: return glm::backEaseIn(t);
        case Ease::OutBack: return glm::backEaseOut(t);
        case Ease::InOutBack: return glm::backEaseInOut(t);
        case Ease::InBounce: return glm::bounceEaseIn(t);
        case Ease::OutBounce: return glm::bounceEaseOut(t);
        // GLM's own leaps in the middle.
        case Ease::InOutBounce:
            // Each half is a bounce at double speed and half height. Both meet at 0.5: the first
            // ends at 1 / 2, the second begins at 0 / 2 + 0.5.
            return t < 0.5f ? glm::bounceEaseIn(t * 2) / 2 : glm::bounceEaseOut(t * 2 - 1) / 2 + 0.5f;
    }
    // clang-format on
    return t;
}

}  // namespace Engine

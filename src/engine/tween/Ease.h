#pragma once

#include <boost/describe/enum.hpp>

namespace Engine {

// How a movement is spread over its time.
// clang-format off
enum class Ease {
    Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InQuint, OutQuint, InOutQuint,
    InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc,
    InElastic, OutElastic, InOutElastic,
    InBack, OutBack, InOutBack,
    InBounce, OutBounce, InOutBounce
};
// clang-format on
BOOST_DESCRIBE_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
                    InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc,
                    OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack, InBounce,
                    OutBounce, InOutBounce)

// What a repeated movement does after each pass.
BOOST_DEFINE_ENUM_CLASS(LoopKind, Restart, Yoyo, Incremental)

BOOST_DEFINE_ENUM_CLASS(PathKind, Linear, CatmullRom)

// From 0 to 1, exactly so at both ends; elastic and back eases swing beyond them in between.
float EaseValue(Ease ease, float fraction);

}  // namespace Engine

#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/tween/Curve.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine

// A bar that fills, with the percentage on it if it has a text.
class UIProgressBar : public Engine::Component {
public:
    // Animated, the text counts up over the last unit of progress.
    void SetProgress(bool animated, int current, int total, Engine::Action onComplete = {});
    float CachedRatio() const { return cachedRatio; }

private:
    void ShowRatio(float ratio);

    Engine::Ref<Engine::Image> progressBar;
    Engine::Ref<Engine::Text> progressText;
    float fillProgressAnimDuration = 1.2f;
    Engine::Curve fillProgressAnimCurve = Engine::Curve::Of(Engine::Ease::InOutSine);
    float cachedRatio = 0;

    BOOST_DESCRIBE_CLASS(UIProgressBar, (Engine::Component), (), (),
                         (progressBar, progressText, fillProgressAnimDuration, fillProgressAnimCurve))
};

#pragma once

#include "engine/tween/Curve.h"
#include "services/ProgressWidget.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine

// A bar that fills, with the percentage on it if it has a text.
class UIProgressBar : public ProgressWidget {
public:
    // Animated, the text counts up over the last unit of progress.
    void SetProgress(bool animated, int current, int total, Engine::Action onComplete = {}) override;
    float CachedRatio() const override { return cachedRatio; }

private:
    void ShowRatio(float ratio);

    Engine::Ref<Engine::Image> progressBar;
    Engine::Ref<Engine::Text> progressText;
    float fillProgressAnimDuration = 1.2f;
    Engine::Curve fillProgressAnimCurve = Engine::Curve::Of(Engine::Ease::InOutSine);
    float cachedRatio = 0;

    BOOST_DESCRIBE_CLASS(UIProgressBar, (ProgressWidget), (), (),
                         (progressBar, progressText, fillProgressAnimDuration, fillProgressAnimCurve))
};

#include "flow/uikit/UIProgressBar.h"

#include "engine/register/Register.h"
#include "engine/system/Format.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

REGISTER_CLASS(UIProgressBar)

void UIProgressBar::SetProgress(bool animated, int current, int total, Engine::Action onComplete) {
    const auto ratio = [total](float progress) { return total > 0 ? progress / float(total) : 0; };
    cachedRatio = ratio(float(current));
    if (!animated) {
        ShowRatio(cachedRatio);
        if (progressBar) progressBar->SetFillAmount(cachedRatio);
        return onComplete();
    }
    Engine::Fill(progressBar, cachedRatio, fillProgressAnimDuration)
        .SetEase(fillProgressAnimCurve)
        .OnUpdate({this, [this, ratio, current](float passed) { ShowRatio(ratio(float(current - 1) + passed)); }})
        .OnComplete([self = Engine::Ref(this), shown = cachedRatio, onComplete = std::move(onComplete)] {
            if (self) self->ShowRatio(shown);
            onComplete();
        });
}

void UIProgressBar::ShowRatio(float ratio) {
    if (progressText) progressText->SetContent(Engine::Format("{0:P0}", ratio));
}

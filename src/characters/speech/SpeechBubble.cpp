#include "characters/speech/SpeechBubble.h"

#include "characters/MapDrags.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "flow/uikit/PositionTransfer.h"
#include "flow/uikit/buttons/UIButtonClick.h"

// After it has been put in its place.
REGISTER_CLASS(SpeechBubble, .Order(101).Requires<Engine::Rect>())

namespace {

constexpr float ScaleSeconds = 0.15f;
constexpr Engine::Vector2 Slack{2, 0};  // or the longest line might be broken once more

// As narrow as it can be without another line, so that no word is left alone in the last.
Engine::Vector2 BalancedSize(const Engine::Text& text, float widest) {
    Engine::Vector2 size = text.PreferredSize(widest);
    while (size.x > Slack.x) {
        const Engine::Vector2 narrower = text.PreferredSize(size.x - Slack.x);
        if (narrower.y > size.y || narrower.x >= size.x) break;
        size = narrower;
    }
    return size;
}

}  // namespace

void SpeechBubble::OnCreate() {
    bubbleText = GetInChildren<Engine::Text>(true);
    bgPivot = Host()->Child(0);
    posTransfer = Get<PositionTransfer>();
    if (const auto* button = GetInChildren<UIButtonClick>(true)) PassDragsToMapCamera(*button->Host());
    ShutUp(false);
}

void SpeechBubble::Say(const std::string& text, float duration) {
    if (stopSayingWait) {
        ShutUp(true, [this, text, duration] { Open(text, duration); });
    } else {
        Open(text, duration);
    }
}

void SpeechBubble::Open(const std::string& text, float duration) {
    bubbleText->SetContent(text);
    Host()->SetActive(true);
    FitAroundText();
    scaling.Kill();
    scaling = Engine::ScaleTo(bgPivot, 1, ScaleSeconds).SetEase(Engine::Ease::OutBack);
    if (duration > 0) stopSayingWait = Engine::StartRoutine(this, CloseAfter(duration));
}

// The text is stretched over the bubble, so the margins between the two stay as they were authored.
void SpeechBubble::FitAroundText() {
    auto* frame = Get<Engine::Rect>();
    const Engine::Vector2 margins = frame->Size() - bubbleText->Get<Engine::Rect>()->Size();
    frame->SetSize(glm::ceil(BalancedSize(*bubbleText, widestText)) + margins + Slack);
}

Engine::Routine SpeechBubble::CloseAfter(float seconds) {
    co_await Engine::Seconds{seconds};
    stopSayingWait.reset();
    ShutUp(true);
}

void SpeechBubble::ShutUp(bool animated, Engine::Action onDone) {
    if (stopSayingWait) stopSayingWait->Stop();
    scaling.Kill();
    if (animated) {
        scaling = Engine::ScaleTo(bgPivot, 0, ScaleSeconds).OnComplete([this, onDone] { FinishClosing(onDone); });
    } else {
        bgPivot->SetLocalScale(0);
        FinishClosing(onDone);
    }
}

void SpeechBubble::FinishClosing(const Engine::Action& onDone) {
    Host()->SetActive(false);
    bubbleText->SetContent("");
    onDone();
}

void SpeechBubble::OnLateUpdate() {
    if (posTransfer && arrow) arrow->SetActive(!posTransfer->Clamped());
}

#include "flow/uikit/texts/UICountdownText.h"

#include "engine/register/Register.h"
#include "engine/system/Clock.h"
#include "engine/ui/Text.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(UICountdownText)

void UICountdownText::OnCreate() {
    if (auto* text = Get<Engine::Text>()) text->SetContent("");
}

void UICountdownText::Init(std::int64_t ticks) {
    timeSpan = ticks - PellwynBlackboard::NowLocal();
    StartTicking();
}

void UICountdownText::StartTicking() {
    if (timeSpan && ActiveAndEnabled() && !updateCoroutine.IsRunning()) {
        updateCoroutine = Engine::StartRoutine(this, Tick());
    }
}

Engine::Routine UICountdownText::Tick() {
    Show();
    while (true) {
        co_await Engine::Seconds(1);
        *timeSpan -= Engine::Clock::TicksPerSecond;
        Show();
    }
}

void UICountdownText::Show() {
    if (auto* text = Get<Engine::Text>()) text->SetContent(TimeSpanExtensions::ToString(*timeSpan, format));
}

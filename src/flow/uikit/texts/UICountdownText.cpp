/*
 * Writes the time left until endTime on each update; before Init there is no end, and the text
 * stays blank.
 */
#include "flow/uikit/texts/UICountdownText.h"

#include "engine/register/Register.h"
#include "engine/ui/Text.h"
#include "services/state/PellwynBlackboard.h"

REGISTER_CLASS(UICountdownText)

void UICountdownText::OnCreate() {
    if (auto* text = Get<Engine::Text>()) text->SetContent("");
}

void UICountdownText::Init(std::int64_t ticks) {
    endTime = ticks;
    // Shows the time at once, not an update later.
    OnUpdate();
}

void UICountdownText::OnUpdate() {
    auto* text = endTime ? Get<Engine::Text>() : nullptr;
    if (text) text->SetContent(TimeSpanExtensions::ToString(*endTime - PellwynBlackboard::NowLocal(), format));
}

#include "flow/uikit/UICurtain.h"

#include "engine/register/Register.h"
#include "engine/ui/Text.h"
#include "flow/uikit/UIAnimations.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/state/LocalizationManager.h"

REGISTER_CLASS(UICurtain, .Requires<UIAnimations>())

void UICurtain::Show(const std::string& textId, float duration, Engine::Action onFinish) {
    Host()->SetActive(true);
    if (auto* text = GetInChildren<Engine::Text>(true)) {
        text->SetContent(textId.empty() ? "" : LocalizationManager::Instance()->GetText(textId));
    }
    waiting.push_back(std::move(onFinish));
    holding.Stop();
    Get<UIAnimations>()->PlayShowAnimation({this, [this, duration] { Hold(duration); }});
}

void UICurtain::Hold(float duration) {
    const auto leave = [this] { Get<UIAnimations>()->PlayHideAnimation({this, &UICurtain::OnHidden}); };
    holding = MonoBehaviorExtensions::DoAfterSeconds(this, duration, {this, leave});
}

void UICurtain::OnHidden() {
    for (const Engine::Action& onFinish : std::exchange(waiting, {})) onFinish();
    if (waiting.empty()) Host()->SetActive(false);
}

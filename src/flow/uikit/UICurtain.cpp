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
    const auto leave = [this, onFinish = std::move(onFinish)] {
        Get<UIAnimations>()->PlayHideAnimation({this, [this, onFinish] {
                                                    onFinish();
                                                    Host()->SetActive(false);
                                                }});
    };
    Get<UIAnimations>()->PlayShowAnimation({this, [this, duration, leave] {
                                                MonoBehaviorExtensions::DoAfterSeconds(this, duration, {this, leave});
                                            }});
}

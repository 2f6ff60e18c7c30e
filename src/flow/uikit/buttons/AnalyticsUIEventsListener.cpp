#include "flow/uikit/buttons/AnalyticsUIEventsListener.h"

#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "flow/popups/Popup.h"
#include "flow/popups/PopupButton.h"
#include "flow/uikit/buttons/UIButtonClick.h"
#include "flow/uikit/buttons/UILongPress.h"
#include "services/outside/Analytics.h"

REGISTER_CLASS(AnalyticsUIEventsListener)

namespace {

void Note(const char* action, const std::string& name, const std::string& location) {
    if (auto* analytics = Analytics::Instance()) analytics->LogUIInteraction(action, name, location);
}

std::string SceneName() {
    const Engine::Scene* scene = Engine::ActiveScene();
    return scene ? scene->Name() : "";
}

}  // namespace

void AnalyticsUIEventsListener::OnCreate() {
    UIButtonClick::onAnyButtonClick.Add(this, &AnalyticsUIEventsListener::OnButtonClick);
    UILongPress::OnAnyLongPressFinished.Add(this, &AnalyticsUIEventsListener::OnLongPress);
    PopupButton::OnAnyPopupButtonClick.Add(this, &AnalyticsUIEventsListener::OnPopupButtonClick);
}

void AnalyticsUIEventsListener::OnButtonClick(const std::string& id, UIButtonClick*) {
    Note("click", id, SceneName());
}

void AnalyticsUIEventsListener::OnLongPress(UILongPress* press) {
    Note("longPress", press->Name(), SceneName());
}

void AnalyticsUIEventsListener::OnPopupButtonClick(PopupButton* button) {
    Note("click", button->Id(), button->Popup() ? button->Popup()->Name() : "");
}

#include "flow/uikit/buttons/UIButtonClick.h"

#include "engine/Game.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"
#include "flow/uikit/buttons/AnalyticsUIEventsListener.h"
#include "services/SceneLoader.h"

REGISTER_CLASS(UIButtonClick)

Engine::Event<const std::string&, UIButtonClick*> UIButtonClick::onAnyButtonClick;

static const Engine::Game::Startup checkAtSceneChanges([] {
    SceneLoader::hasZeroButtonSubscribers = &UIButtonClick::HasZeroSubscribers;
});

void UIButtonClick::Report() {
    onAnyButtonClick(Id(), this);
    onClick(Id(), this);
}

bool UIButtonClick::HasZeroSubscribers() {
    for (const auto& handler : onAnyButtonClick.Handlers()) {
        const Engine::Object* owner = handler.owner;
        if (!owner || dynamic_cast<const AnalyticsUIEventsListener*>(owner)) continue;
        Engine::Log::Error(owner->Class().name + " has static button subscriptions");
        return false;
    }
    return true;
}

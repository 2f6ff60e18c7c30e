#include "story/hud/MapLivesButton.h"

#include "engine/ui/Text.h"
#include "flow/economy/LivesSystem.h"

REGISTER_CLASS(MapLivesButton)

void MapLivesButton::OnUpdate() {
    const bool infinite = LivesSystem::InfiniteLives();
    livesPivot->SetActive(!infinite);
    infiniteLivesPivot->SetActive(infinite);
    if (!infinite) text->SetContent(std::to_string(LivesSystem::Instance().Lives()));
}

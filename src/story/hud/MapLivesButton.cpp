#include "story/hud/MapLivesButton.h"

#include "engine/ui/Text.h"
#include "flow/economy/LivesSystem.h"
#include "services/state/LocalizationManager.h"

REGISTER_CLASS(MapLivesButton)

namespace {

std::string TimeToShow() {
    if (LivesSystem::InfiniteLives()) return LivesSystem::GetTimerString(LivesSystem::GetInfiniteLivesPeriod());
    const LivesSystem& lives = LivesSystem::Instance();
    if (lives.Lives() >= lives.MaxLives()) return LocalizationManager::Instance()->GetText("LIVES_FULL");
    return LivesSystem::GetTimerString(lives.TimeUntilNextDelivery());
}

}  // namespace

void MapLivesButton::OnUpdate() {
    const bool infinite = LivesSystem::InfiniteLives();
    livesPivot->SetActive(!infinite);
    infiniteLivesPivot->SetActive(infinite);
    if (!infinite) text->SetContent(std::to_string(LivesSystem::Instance().Lives()));
    if (time) time->SetContent(TimeToShow());
}

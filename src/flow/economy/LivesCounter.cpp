#include "flow/economy/LivesCounter.h"

#include "engine/register/Register.h"
#include "engine/ui/Text.h"
#include "flow/economy/LivesSystem.h"
#include "services/state/LocalizationManager.h"

REGISTER_CLASS(LivesCounter)

void LivesCounter::Refresh() {
    const bool isInfinite = LivesSystem::InfiniteLives();
    if (infinite) infinite->SetActive(isInfinite);
    lives->Host()->SetActive(!isInfinite);
    if (isInfinite) {
        time->SetContent(LivesSystem::GetTimerString(LivesSystem::GetInfiniteLivesPeriod()));
        return;
    }
    const LivesSystem& system = LivesSystem::Instance();
    lives->SetContent(std::to_string(system.Lives()));
    time->SetContent(system.Lives() >= system.MaxLives() ? LocalizationManager::Instance()->GetText("LIVES_FULL")
                                                         : LivesSystem::GetTimerString(system.TimeUntilNextDelivery()));
}

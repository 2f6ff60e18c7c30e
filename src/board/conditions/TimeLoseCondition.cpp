/*
 * Runs a countdown in seconds that ends in a loss. The start and restart events of the game logic
 * lead to StartTimer, which switches the clock on with the full time. OnUpdate then takes off each
 * frame's time and, once per NotifyInterval, tells the listeners and looks whether the time is up.
 */
#include "board/conditions/TimeLoseCondition.h"

#include <algorithm>
#include <cmath>

#include "board/level/Match3BoardGameLogic.h"
#include "engine/Time.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"

namespace Gemvale::Core::Data::Condition {

REGISTER_CLASS(TimeLoseCondition)

void TimeLoseCondition::InitComponent() {
    TimeFromLastNotify = 0;
    timeLeft = MaxTime;
    // Also while its board is still hidden: a later board's time begins to run when the board is shown.
    auto* logic = Match3BoardGameLogic::Instance();
    for (auto* event : {&logic->OnRestartGame, &logic->OnStartGame}) {
        // Removed first, so that a repeated InitComponent doesn't leave the handler in twice.
        event->Remove(this, &TimeLoseCondition::HandleOnStartGame);
        event->Add(this, &TimeLoseCondition::HandleOnStartGame);
    }
}

void TimeLoseCondition::HandleOnStartGame() {
    StartTimer();
}

void TimeLoseCondition::StartTimer() {
    IsEnabled = true;
    TimeFromLastNotify = 0;
    timeLeft = MaxTime;
}

void TimeLoseCondition::OnUpdate() {
    if (!IsEnabled || paused) return;
    TimeFromLastNotify += Engine::Time::Delta();
    timeLeft = std::max(timeLeft - Engine::Time::Delta(), 0.0f);
    // The end is noticed only on a tick: with an interval of 1 and frames of 0.4 seconds, ticks
    // come at 1.2, 2.4 and so on.
    if (TimeFromLastNotify < NotifyInterval) return;
    NotifyUpdate();
    TimeFromLastNotify = 0;
    if (!Check()) return;
    // Switched off before the reports, so a listener that starts the timer again finds it still
    // running afterwards.
    IsEnabled = false;
    NotifyTimeOver();
    RaiseOnLoseChecked();
}

bool TimeLoseCondition::Check() {
    Debug::Log("[TimeLoseCondition] Check Condition: ", timeLeft <= 0);
    return timeLeft <= 0;
}
void TimeLoseCondition::NotifyUpdate() {
    OnTimeUpdated(this);
}
void TimeLoseCondition::NotifyTimeOver() {
    OnTimeOver(this);
}

void TimeLoseCondition::UpdateCondition(int condition) {
    AbstractLoseCondition::UpdateCondition(condition);
    if (condition > 0) MaxTime = timeLeft = float(condition);
}

std::string TimeLoseCondition::GetLoseCondTypeDescription() {
    return Engine::Format("Max Time {0}", MaxTime);
}
int TimeLoseCondition::GetLoseCondLeft() {
    // Rounded down, so this gives 0 while 0.9 seconds are left and Check() is still false.
    return int(std::floor(timeLeft));
}

void TimeLoseCondition::DoWin() {
    Debug::Log("[TimeLoseCondition] Win!!");
}

void TimeLoseCondition::InitWith(AbstractLoseCondition* other) {
    AbstractLoseCondition::InitWith(other);
    const auto* source = dynamic_cast<TimeLoseCondition*>(other);
    if (!source) return;
    // timeLeft isn't copied; InitComponent and StartTimer set it from MaxTime.
    MaxTime = source->MaxTime;
    NotifyInterval = source->NotifyInterval;
    IsEnabled = source->IsEnabled;
    TimeFromLastNotify = source->TimeFromLastNotify;
}

}  // namespace Gemvale::Core::Data::Condition

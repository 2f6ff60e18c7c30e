/*
 * Gives the limits of a level what they share: the link to their set, the taking over of a
 * template, and the news of a move or of a lost check. A flag lets OnLoseChecked through once,
 * until UpdateCondition lowers it again.
 */
#include "board/conditions/AbstractLoseCondition.h"

#include "board/grid/ConfigurationSets.h"
#include "board/grid/ReplaceChildren.h"
#include "engine/objects/Routine.h"
#include "engine/register/Register.h"

namespace Gemvale::Core::Data::Condition {

REGISTER_CLASS(AbstractLoseCondition)

Data::LoseConditionSet* AbstractLoseCondition::LoseConditionsSet() const {
    return loseConditionsSet;
}
void AbstractLoseCondition::SetLoseConditionsSet(Data::LoseConditionSet* value) {
    loseConditionsSet = value;
}

void AbstractLoseCondition::InitWith(AbstractLoseCondition* other) {
    if (!other) return;
    loseConditionsSet = other->loseConditionsSet;
    raisedLoseEvent = other->raisedLoseEvent;
    paused = other->paused;
    ReplaceChildren(Host(), other->Host());
}

void AbstractLoseCondition::NewMove() {
    OnNewMove();
    // Calling an empty std::function throws, so it is tested first.
    if (OnNewMoveCoroutine) Engine::StartRoutine(this, OnNewMoveCoroutine());
}

std::string AbstractLoseCondition::GetCurrentStatusString() {
    return GetLoseCondTypeDescription() + ": " + std::to_string(GetLoseCondLeft());
}
std::string AbstractLoseCondition::GetLoseCondTypeDescription() {
    return Name();
}

void AbstractLoseCondition::UpdateCondition(int) {
    raisedLoseEvent = false;
}

void AbstractLoseCondition::RaiseOnLoseChecked() {
    if (raisedLoseEvent) return;
    // Raised before the event, so a listener that comes back here doesn't set it off twice.
    raisedLoseEvent = true;
    OnLoseChecked();
}

}  // namespace Gemvale::Core::Data::Condition

/*
 * Adds up points from the static score event until the target is reached; the score rises while
 * the display counts the rest down.
 */
#include "board/conditions/ScoreWinCondition.h"

#include <algorithm>
#include <cmath>

#include "elements/Match3BoardElement.h"
#include "elements/Score.h"
#include "engine/drawing/Sprite.h"
#include "engine/register/Register.h"
#include "engine/system/Format.h"

namespace Gemvale::Core::Data::Condition {

REGISTER_CLASS(ScoreWinCondition)

void ScoreWinCondition::OnEnable() {
    AbstractWinCondition::OnEnable();
    Score::OnScoreAdded.Add(this, &ScoreWinCondition::HandleOnScoreAdded);
}

void ScoreWinCondition::OnDisable() {
    AbstractWinCondition::OnDisable();
    Score::OnScoreAdded.Remove(this, &ScoreWinCondition::HandleOnScoreAdded);
}

void ScoreWinCondition::HandleOnScoreAdded(BoardElementComponent* component, float score) {
    // The event names only a component, so the element above it tells whether the points were
    // scored on this board.
    if (paused || !IsOnOwnBoard(component->GetInParents<Match3BoardElement>())) return;
    const int before = GetObjectivesLeft();
    CurrentScore += score;
    // From 40 to 65.5 of 100 points the rest goes from 60 to 35, so the display moves by 25.
    CountDownDisplay(before - GetObjectivesLeft());
    CheckWin();
}

void ScoreWinCondition::InitWith(AbstractWinCondition* other) {
    AbstractWinCondition::InitWith(other);
    const auto* source = dynamic_cast<ScoreWinCondition*>(other);
    if (!source) return;
    MinScore = source->MinScore;
}

std::string ScoreWinCondition::GetWinCondTypeDescription() {
    return Engine::Format("Get {0} points", MinScore);
}
std::string ScoreWinCondition::GetLevelType(AbstractLoseCondition*) {
    return GetWinCondTypeDescription();
}
Engine::Sprite* ScoreWinCondition::GetDisplayerThumbnail() {
    return objectiveDisplayerThumbnail;
}
int ScoreWinCondition::GetObjectivesLeft() {
    // Rounded up, so 99.5 of 100 points still leaves 1, and 0 appears only when Check() holds.
    // Points beyond the target don't make it negative.
    return int(std::ceil(std::max(MinScore - CurrentScore, 0.0f)));
}

}  // namespace Gemvale::Core::Data::Condition

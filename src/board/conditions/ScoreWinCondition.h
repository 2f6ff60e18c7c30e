/*
 * Compares a running score with a target; HandleOnScoreAdded feeds the score while the condition
 * is enabled and not paused.
 */
#pragma once

#include "board/conditions/AbstractWinCondition.h"

namespace Gemvale::Core::Data::Condition {

// Reach a number of points.
class ScoreWinCondition : public AbstractWinCondition {
public:
    float MinScore = 100;
    float CurrentScore = 0;
    Engine::Ref<Engine::Sprite> objectiveDisplayerThumbnail;

    void OnEnable() override;
    void OnDisable() override;
    // Reaching the target exactly is enough: 100 of 100 wins.
    bool Check() override { return MinScore <= CurrentScore; }
    // Measured by what has been done, so it grows with the score, unlike goals that give the share
    // still to do.
    float CalculateObjectiveProgress() override { return Share(CurrentScore, MinScore); }
    void InitWith(AbstractWinCondition* other) override;
    std::string GetLevelType(AbstractLoseCondition* loseConditions) override;
    std::string GetWinCondTypeDescription() override;
    int GetObjectivesLeft() override;
    Engine::Sprite* GetDisplayerThumbnail() override;

protected:
    void HandleOnScoreAdded(BoardElementComponent* component, float score);

private:
    BOOST_DESCRIBE_CLASS(ScoreWinCondition, (AbstractWinCondition),
                         (MinScore, CurrentScore, objectiveDisplayerThumbnail), (), ())
};

}  // namespace Gemvale::Core::Data::Condition

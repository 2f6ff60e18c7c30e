/*
 * Describes a goal that is met by hits on honey cells. The progress and the number left are worked
 * out from the two counters, so a change to either shows up in both at the next call.
 */
#pragma once

#include "board/conditions/AbstractWinCondition.h"
#include "core/UseFramework.h"

// Remove so many layers of honey.
class QP_DestroyHoneyBoardPieceWinCondition : public AbstractWinCondition {
public:
    // A starting value: InitComponent, InitWith and SetObjective can each replace it.
    int minHoneyDestroyed = 10;
    // Goes up by one for each hit on the own board until the goal is met.
    int currentHoneyDestroyed = 0;

    void OnEnable() override;
    void OnDisable() override;
    void InitComponent() override;
    void InitWith(AbstractWinCondition* other) override;
    float CalculateObjectiveProgress() override { return Share(currentHoneyDestroyed, minHoneyDestroyed); }
    bool Check() override;
    std::string GetLevelType(AbstractLoseCondition* loseCondition) override;
    std::string GetWinCondTypeDescription() override;
    int GetObjectivesLeft() override { return minHoneyDestroyed - currentHoneyDestroyed; }
    Match3BoardElement* GetConditionTile() override;
    ElementList GetConditionTiles() override;
    void SetObjective(int objective) override;
    Engine::Sprite* GetDisplayerThumbnail() override;
    void ConfigureDestroyNumber() override;

    TileList GetAllHoneyTilesOnboard() const;

private:
    void HandleOnAnyHoneyHit(Match3BoardPiece* piece);

    Engine::Ref<Match3BoardPiece> cachedBoardPiece;  // a hidden cell that stands for the goal

    // The number wanted is described here, while the running count is not.
    BOOST_DESCRIBE_CLASS(QP_DestroyHoneyBoardPieceWinCondition, (AbstractWinCondition), (minHoneyDestroyed), (), ())
};

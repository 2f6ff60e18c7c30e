#pragma once

#include "board/level/WinExtraAction.h"
#include "engine/objects/Routine.h"

namespace Gemvale::Core::Data {

// Turns each move that the player has left, or each second, into a special tile, and then sets them all off.
class ExtraMovesWinExtraAction : public WinExtraAction {
public:
    bool ShowRemovedTileDestroyEffect = true;
    bool WaitForStableBoardToFinish = true;
    bool DestroyAllCombos = true;  // also those that were on the board before
    float AutoFinishTime = 2;      // for a board that doesn't come to rest
    std::shared_ptr<Data::TileSpawnRule> TileSpawnRule;
    float TimeBetweenSpawns = 0.5f;
    float TimeBetweenDestroys = 0.5f;

    void Init() override;
    void DoActions(Finished callback) override;
    virtual bool IsValid(AbstractLoseCondition* loseCondition);
    virtual int GetTilesToSpawnCount(AbstractLoseCondition* loseCondition);
    virtual void SubstractMove(AbstractLoseCondition* loseCondition);
    virtual Engine::Routine DoActionsCoroutine();

protected:
    void HandleOnStableBoard();
    void AutoFinish();  // once, whoever comes first

    TileList TilesToDestroy;
    bool ProcessFinished = false;

private:
    BOOST_DESCRIBE_CLASS(ExtraMovesWinExtraAction, (WinExtraAction),
                         (ShowRemovedTileDestroyEffect, WaitForStableBoardToFinish, DestroyAllCombos, AutoFinishTime,
                          TileSpawnRule, TimeBetweenSpawns, TimeBetweenDestroys),
                         (), ())
};

}  // namespace Gemvale::Core::Data

#pragma once

#include "core/Framework.h"
#include "engine/objects/Routine.h"
#include "services/Singleton.h"

namespace Gemvale::Core {

// Plays a level all by itself, for points and stars, in a scene without the game's screens around it.
class GameManager : public ::Singleton<GameManager> {
public:
    static constexpr float STARS_LEVEL_1 = 5000;
    static constexpr float STARS_LEVEL_2 = 10000;
    static constexpr float STARS_LEVEL_3 = 20000;

    Engine::Event<> OnGameOverWin;
    Engine::Event<> OnGameOverLose;
    Engine::Event<float> OnScoreUpdated;
    Engine::Event<int> OnRemainingMovesChanged;

    bool CombosEnabled = false;
    bool TestLevel = false;  // plays the level below
    int currentLevel = -1;
    int currentChapter = -1;

    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

    float CurrentScore() const { return currentScore; }
    int Stars() { return CalculateStars(currentScore); }

    virtual void HandleOnNewMove();
    virtual void HandleOnLoseFinished();
    virtual void HandleOnWinFinished();
    virtual void AddScore(float points);
    virtual void ResetScore() { currentScore = 0; }
    virtual int GetTotalDropTiles();  // -1 when the goal is another
    virtual int GetCurrentTotalRescuePet();
    virtual int GetRemainingMoves();  // -1 when moves don't count
    virtual int CalculateStars(float score);
    virtual void RetryLevel();
    virtual void RegisterSounds() {}

protected:
    Engine::Routine StartLevel();

    float currentScore = 0;

private:
    BOOST_DESCRIBE_CLASS(GameManager, (::Singleton<GameManager>),
                         (CombosEnabled, TestLevel, currentLevel, currentChapter), (), ())
};

}  // namespace Gemvale::Core

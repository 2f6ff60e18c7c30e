#include "../../bench/GoalPlayer.h"
#include "services/ServicesTest.h"

class LevelsTest : public ServicesTest {};

// Every level can be played to its end, and the first ones are won.
TEST_F(LevelsTest, AllCanBePlayed) {
    int level = 1;
    for (; Engine::Resources::Exists("Levels/Level_" + std::to_string(level)); level++) {
        PlayedGame game;
        game.Play(level, 7);
        EXPECT_NE(game.result, PlayedGame::Stuck) << "level " << level << "\n" << game.locks;
        if (level <= 5) EXPECT_EQ(game.result, PlayedGame::Won) << "level " << level;
        EXPECT_EQ(log.Errors(), 0) << "after level " << level;
    }
    EXPECT_GE(level, 30);
}

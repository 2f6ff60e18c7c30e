#include "devtools/players/GoalPlayer.h"
#include "services/ServicesTest.h"

class LevelsTest : public ServicesTest {};

// Every level can be played to its end, and the first ones are won.
TEST_F(LevelsTest, AllCanBePlayed) {
    int level = 1;
    for (; Engine::Resources::Exists("Levels/Level_" + std::to_string(level)); level++) {
        for (const int seed : {1, 2}) {
            PlayedGame game;
            game.Play(level, seed);
            const std::string name = "level " + std::to_string(level) + ", seed " + std::to_string(seed);
            EXPECT_NE(game.result, PlayedGame::Stuck) << name << "\n" << game.locks;
            if (level <= 5) EXPECT_EQ(game.result, PlayedGame::Won) << name;
            EXPECT_EQ(log.Errors(), 0) << "after " << name;
        }
    }
    EXPECT_GE(level, 30);
}

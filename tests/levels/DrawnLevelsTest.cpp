// What an author can draw with the shipped legend: how it plays, and what the tool doesn't let pass.
#include <nlohmann/json.hpp>

#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "core/UseFramework.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/register/JsonText.h"
#include "levels/LevelSource.h"
#include "players/PlayedGame.h"
#include "services/ServicesTest.h"

class DrawnLevelsTest : public ServicesTest {
protected:
    static std::string Compile(const std::string& source) {
        return CompileLevel("moves 30\n" + source,
                            Engine::ParseJson(Engine::Files::ReadText("assets/LevelSources/legend.json").value()));
    }
    void Draw(const std::string& source) { WriteContent("Levels/Level_99.json", Compile(source)); }

    // The level as it begins.
    static BoardData* Open(int seed) {
        PlayedGame game;
        game.between = [] { return !Match3BoardGameLogic::Instance()->IsReady(); };
        game.Play(99, seed);
        return BoardData::Current();
    }
    static std::map<std::string, int> Tiles(const BoardData* board) {
        std::map<std::string, int> counts;
        board->ApplyActionToAll([&](const Match3BoardPiece* cell) {
            const DefaultTile* tile = cell ? cell->Tile() : nullptr;
            if (!tile) return;
            const bool isOrdinary = tile->TileType() == TileType::NORMAL;
            counts[isOrdinary ? Engine::NameOf(tile->TileColor()) : Engine::NameOf(tile->TileType())]++;
        });
        return counts;
    }
};

TEST_F(DrawnLevelsTest, WhatIsListedComesAndNothingElse) {
    const std::string picture = "  . . . . . . .\n  . . . . . . .\n  . . . . . . .\n  . . . . . . .\n  . . . . . . .\n";
    Draw("tiles Pink White Blue Yellow\ngoal Pink 40\n" + picture);
    for (const int seed : {1, 2, 3}) EXPECT_EQ(Tiles(Open(seed)).size(), 4u) << seed;
    Draw("tiles Pink White Blue Red Bomb*0.5\ngoal Pink 40\n  p p x . . . .\n" + picture);
    const auto tiles = Tiles(Open(1));
    EXPECT_EQ(tiles.size(), 5u);
    EXPECT_GT(tiles.at("SPECIAL_BOMB"), 0);
}

TEST_F(DrawnLevelsTest, SacksLeaveTheTilesOfOtherBoardsAlone) {
    Draw(
        "tiles White Yellow Blue Red\ngoal Yellow 6\n"
        "  . . . . . .\n  . . . . . .\n  . . . . . .\n  . . . . . .\n  S6:1 . S6:2 . S6:3 .\n"
        "board\ngoal White 12\n"
        "  . . . . . .\n  . . . . . .\n  . . . . . .\n  . . . . . .\n  . . . . . .\n");
    for (const int seed : {1, 2, 3, 4}) {
        PlayedGame game;
        game.Play(99, seed);
        EXPECT_NE(game.result, PlayedGame::Stuck) << seed << "\n" << game.locks;
    }
}

TEST_F(DrawnLevelsTest, WhatCantBeWonIsRefused) {
    const std::string plain = "  . . . .\n  . . . .\n";
    const std::pair<std::string, const char*> cases[] = {
        {"goal Honey\n  . Q . .\n", "pots pour only onto honey cells"},
        {"goal Honey 9\n  H0 H0Q1 H0 .\n", "the goal Honey asks for 9, and there are 3"},
        {"goal Honey\n  H0 H0Q4 H0 .\n", "line 4: \"H0Q4\" asks for more than there is of Q"},
        {"goal Pink 0\n" + plain, "goal asks for 0"},
        {"goal Pink 5\nmoves 0\n" + plain, "moves asks for 0"},
        {"goal Green 5\n  . g g .\n", "the goal Green asks for 5, and there are 2"},
        {"tiles Pink*1:3:5 Blue\ngoal Pink 9\n" + plain, "the goal Pink asks for 9, and there are 5"},
        {"goal Chains 3\n  J1:1 J1:2 . .\n", "the goal Chains asks for 3, and there are 2"},
        {"goal Moss 5\n  M2 M2 . .\n", "the goal Moss asks for 5, and there are 4"},
        {"goal Keys 2\n  D . . .\n  ! . . .\n", "the goal Keys asks for 2, and there are 1"},
        {"goal Keys 1\n  D . . .\n", "the keys have no exit"},
        {"goal Keys 2\nkeys 1\n  . . . .\n  ! . . .\n", "no cell makes the new DROPPERs"},
        {"goal Bottles 2\nbottles 2\n  * . . .\n", "new bottles only come for a box"},
        {"goal Boxes 1\n  W . . .\n", "the goal Boxes has no bottles"},
        {"goal Boxes 1\n  Wf4 . . V\n", "its number 1 is 3 at most"},
        {"goal Sacks 1\n  S6:8 . . .\n", "row 1, column 1: the sack takes 6 of Green, and there are 0"},
        {"goal Pink 5\njson {\"wc\": {\"comb\": true}}\n" + plain, "never wins"},
        {"tiles Pink*0\ngoal Pink 5\n" + plain, "no tile comes by itself"},
        {"tiles Pink FourColors\ngoal Pink 5\n" + plain, "a FourColors can't come by itself"},
        {"goal Pink 5\n  Y4 . . .\n", "its number 1 is 3 at most"},
        {"goal Pink 5\n  J1:2:4 . . .\n", "its number 3 is 3 at most"},
    };
    for (const auto& [source, fault] : cases) {
        try {
            Compile("tiles Pink Blue Yellow Red\n" + source);
            ADD_FAILURE() << source;
        } catch (const Engine::ContentError& error) {
            EXPECT_TRUE(std::string(error.what()).find(fault) != std::string::npos) << error.what();
        }
    }
}

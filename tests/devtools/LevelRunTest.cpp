// Levels that are played from the command line.
#include "devtools/LevelRun.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "board/conditions/MoveLoseCondition.h"
#include "board/level/Match3BoardGameLogic.h"
#include "engine/Game.h"
#include "engine/TemporaryFolder.h"
#include "engine/Time.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Window.h"
#include "engine/register/JsonText.h"
#include "engine/system/Log.h"

namespace {

// Plays whole levels from an order and compares the reports they leave. A test may play several
// times, so Play itself starts from a clean state.
class LevelRunTest : public testing::Test {
protected:
    void SetUp() override { Engine::Screen::SetSize(180, 320); }
    void TearDown() override { Engine::Game::ResetAll(); }

    // Until there is a report of its end. Every so many frames a picture is taken, if any.
    std::string Play(LevelRun::Order order, int framesToPicture = 0) {
        // Drops what the previous run left behind, or a second report could differ for reasons
        // other than its order. The content folders are named again after that.
        Engine::Game::ResetAll();
        Engine::Resources::SetFolders(Engine::Resources::ShippedFolders());
        // The order is taken by value, so the caller's stays as it was and can be played again.
        order.endsWithLevel = true;
        LevelRun::Begin(order);
        // A level that never ends is given up after 1000 seconds of game time, and the report then
        // tells how it stands.
        for (int frame = 1; !Engine::Game::IsQuitting() && Engine::Time::NowExact() < 1000; frame++) {
            // With 23 the pictures come at frames 23, 46, 69 and so on, each over the last. Zero
            // is tested first, so there is no division by it.
            if (framesToPicture && frame % framesToPicture == 0) Engine::Window::Screenshot(picture);
            Engine::Game::Frames(1);
        }
        return LevelRun::Report();
    }

    // Declared before the picture, whose path is made from it: members are initialized in this
    // order.
    TemporaryFolder folder;
    const std::string picture = folder / "picture.png";
    Engine::Log::Capture log;
};

TEST_F(LevelRunTest, TheSameSeedGivesTheSameLevelWhateverThePlayerHasDone) {
    const std::string report = Play({.level = 1, .autoplay = true, .seed = 7});
    EXPECT_EQ(Play({.level = 1, .autoplay = true, .seed = 7}), report);
    EXPECT_NE(Play({.level = 1, .autoplay = true, .seed = 8}), report);
    EXPECT_FALSE(LevelRun::HasFailed());

    const Engine::Json json = Engine::ParseJson(report);
    EXPECT_EQ(json["seed"], 7);
    EXPECT_EQ(json["result"], "won");
    EXPECT_EQ(json["goals"][0]["left"], 0);
    EXPECT_GT(json["coins"], 0);
    // What the bonus took away was left all the same, and wasn't played.
    const auto* limit = Engine::As<MoveLoseCondition>(Match3BoardGameLogic::Instance()->CurrentLoseCondition());
    ASSERT_TRUE(limit);
    // With a limit of 20 and 12 moves made, 8 must be reported as left. The limit is read from the
    // last run, with seed 8, while the report is of seed 7; both are level 1, so it is the same.
    EXPECT_EQ(json["movesLeft"].get<int>() + json["moves"].get<int>(), int(limit->MaxMoves));
}

// To be drawn, tiles are put where they glide, and back again.
TEST_F(LevelRunTest, ALevelEndsTheSameWhetherItIsDrawnOrNot) {
    const LevelRun::Order order{.level = 14, .autoplay = true, .seed = 7};
    const std::string report = Play(order);
    // The second run saves pictures on its way and must still tell the same to the letter.
    EXPECT_EQ(Play(order, 23), report);
    EXPECT_TRUE(Engine::Files::Exists(picture));
    EXPECT_FALSE(LevelRun::HasFailed());
}

TEST_F(LevelRunTest, MakesTheGivenMovesAndTellsHowItStands) {
    // Blanks around the numbers and a closing semicolon are allowed, and the latter adds no fourth
    // move.
    const auto moves = LevelRun::ParseMoves("4,2 Right; 6,1 Top;3 , 3 Tap;");
    ASSERT_EQ(moves.size(), 3u);
    EXPECT_EQ(moves[0].cell, (BoardCoord{4, 2}));
    EXPECT_EQ(moves[0].direction, TileMoveDirection::Right);
    // A tap has no direction, which is told by Count. Written out as a word, Count is refused like
    // any unknown direction, and so is "right" with a small letter.
    EXPECT_EQ(moves[2].direction, TileMoveDirection::Count);
    for (const char* wrong : {"4,2", "4 Right", "4,2 Count", "4,2 right", "Tap"}) {
        EXPECT_THROW(LevelRun::ParseMoves(wrong), std::invalid_argument) << wrong;
    }

    const Engine::Json json =
        Engine::ParseJson(Play({.level = 1, .moves = LevelRun::ParseMoves("99,0 Top"), .seed = 7}));
    EXPECT_EQ(json["result"], "open");
    // A move at cell 99,0 is not counted and the level stays open.
    EXPECT_EQ(json["moves"], 0);
    // Each cell takes four characters in a row's text: 9 rows of 36 characters would mean 9 * (36
    // / 4) = 81 tiles.
    EXPECT_EQ(json["tiles"].size(), json["board"].size() * (json["board"][0].get<std::string>().size() / 4));
}

TEST_F(LevelRunTest, FailsWithoutALevel) {
    // Only what was ordered and an open result are told; there is no board to describe.
    EXPECT_EQ(Play({.level = 9999, .seed = 7}), R"({"level":9999,"seed":7,"result":"open"})");
    EXPECT_TRUE(LevelRun::HasFailed());
}

}  // namespace

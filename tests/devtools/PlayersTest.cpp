// The automatic players that play by an authored list or by chance.
#include "TestBoard.h"
#include "devtools/players/TestIAMovement.h"
#include "devtools/players/TileSwitchTest.h"
#include "engine/Time.h"
#include "engine/input/Input.h"

namespace Gemvale::Core {
namespace {

TEST_F(TestBoard, AuthoredMovesComeAfterTheirWaits) {
    Play(
        "R G B W\n"
        "G R Y B\n"
        "B W G Y");
    std::vector<float> moves;
    logic->OnUserStartedTilesSwitch.Add(logic,
                                        [&](DefaultTile*, DefaultTile*) { moves.push_back(Engine::Time::Now()); });
    auto* player = Engine::NewObject("Player")->AddComponent<TestIAMovement>();
    using Delay = TestIAMovement::DelayType;
    player->movementsToExecute = {{{0, 0}, TileMoveDirection::Right, Delay::TIME, 0.5f},
                                  {{2, 2}, TileMoveDirection::Right, Delay::NONE, 0},
                                  {{9, 9}, TileMoveDirection::Right, Delay::NONE, 0}};
    Engine::Game::Frame(0.01f);
    const float pressed = Engine::Time::Now();
    Engine::Input::SimulateKey(Engine::Key::Y);
    Engine::Game::Frames(90);
    ASSERT_EQ(moves.size(), 2u);
    EXPECT_NEAR(moves[0] - pressed, 0.5f, 0.05f);
    EXPECT_EQ(moves[0], moves[1]) << "without a wait the next one comes at once";
}

TEST_F(TestBoard, TheMoverPlaysItsListOnceAndAtRandomForEver) {
    Play(
        "R G B W\n"
        "W Y R G\n"
        "B K W Y");
    std::vector<BoardCoord> moved;
    logic->OnUserStartedTilesSwitch.Add(
        logic, [&](DefaultTile* tile, DefaultTile*) { moved.push_back(tile->BoardPiece()->BoardCoord()); });
    auto* mover = Engine::NewObject("Mover")->AddComponent<TileSwitchTest>();
    mover->testType = TileSwitchTest::TestType::CUSTOM;
    mover->switchPositions = {{{0, 2}, TileMoveDirection::Right}, {{9, 9}}, {{3, 0}, TileMoveDirection::Left}};
    mover->testIt = true;
    Engine::Game::RunFor(3);
    EXPECT_EQ(moved, (std::vector<BoardCoord>{{2, 0}, {0, 3}}));

    mover->testType = TileSwitchTest::TestType::DUMB;
    mover->testIt = true;
    Engine::Game::RunFor(10);
    EXPECT_GT(moved.size(), 6u);
}

}  // namespace
}  // namespace Gemvale::Core

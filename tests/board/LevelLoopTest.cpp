// A level as it is played: swaps, cascades, boards that follow each other, and how it ends.
#include "TestBoard.h"
#include "board/conditions/TimeLoseCondition.h"
#include "board/level/ExtraMovesWinExtraAction.h"
#include "board/level/FinalPartyWinExtraAction.h"
#include "board/level/GameManager.h"
#include "board/level/LevelEndHold.h"
#include "board/level/StabilityHold.h"
#include "elements/ElementHold.h"
#include "engine/drawing/Window.h"
#include "engine/register/Register.h"
#include "matching/MultiboardController.h"

namespace Gemvale::Core {
namespace {

using Direction = TileMoveDirection;

// Fixture that turns the events of a level into words in one list, so that a test can check which
// events came and in which order with a single comparison. A test starts a board, calls Listen(),
// acts, and then compares Said() with the words it expects; an event that should not have come
// shows up as an extra word.
class LevelLoop : public TestBoard {
protected:
    // No ready match; the first tile downwards makes one, the last one anywhere does not.
    static constexpr const char* Quiet =
        "R G B Y\n"
        "G R R B\n"
        "B Y G R";

    // Everything that the level tells, in order.
    void Listen() {
        // The lambda keeps only the pointer to the word, which is enough because string literals
        // live as long as the program.
        const auto tell = [this](Engine::Event<>& event, const char* word) {
            event.Add(logic, [this, word] { said.push_back(word); });
        };
        tell(logic->OnLosePending, "losing");
        tell(logic->OnWinPending, "winning");
        tell(logic->OnLoseFinished, "lost");
        tell(logic->OnWinFinished, "won");
        tell(logic->OnRestartGame, "goes on");
        logic->OnWinBoard.Add(logic, [this](BoardData*) { said.push_back("board won"); });
        logic->OnUserTilesSwitchBad.Add(logic, [this](DefaultTile*, DefaultTile*) { said.push_back("bad swap"); });
        // These two events belong to the class and not to an object, so they report any bonus
        // phase, even one that is created after Listen().
        WinExtraAction::OnStartWinExtraAction.Add(logic, [this](WinExtraAction*) { said.push_back("bonus"); });
        WinExtraAction::OnFinishWinExtraAction.Add(logic, [this](WinExtraAction*) { said.push_back("bonus over"); });
    }
    using Words = std::vector<std::string>;
    // Empties the list while returning it, so each call yields only what was said since the call
    // before. A test that takes .back() needs at least one word to be there.
    Words Said() { return std::exchange(said, {}); }

    // Gives the level a bonus phase whose spawn rule has SPECIAL_ROW as its only entry. It
    // replaces whatever phase was set before.
    void AddBonusPhase() {
        auto* phase = Engine::NewObject("Bonus")->AddComponent<ExtraMovesWinExtraAction>();
        phase->TileSpawnRule = std::make_shared<TileSpawnRule>();
        phase->TileSpawnRule->ruleEntries = {
            RuleEntry(Types::TileType::SPECIAL_ROW, TileColorType::None, ColorSelectionMethod{}, false)};
        phase->TileSpawnRule->ruleEntries[0].randomType = false;
        logic->WinExtraActionToDo = phase;
    }
    // The check for a board at rest: nobody holds a lock, no tile is still marked as moving by
    // input, switching or combining, and each tile lies where its cell lies. Cells without a tile
    // are passed over, since a board without spawners keeps gaps.
    void ExpectEverybodyFree() {
        EXPECT_EQ(logic->DumpLocks(), "");
        Board()->ApplyActionToAll([](Match3BoardPiece* cell) {
            const DefaultTile* tile = cell->Tile();
            if (!tile) return;
            EXPECT_FALSE(tile->movedByInput || tile->tileMovedByUser || tile->IsSwitching() || tile->IsTileCombining());
            EXPECT_EQ(tile->LocalPosition(), cell->LocalPosition()) << cell->Name();
        });
    }

    Words said;
};

TEST_F(LevelLoop, ASwapWithoutAMatchReturnsAndOneWithAMatchCostsAMove) {
    Play(Quiet);
    Listen();
    // R and G of the bottom row change places, giving B Y R G. No line of three arises, so the
    // tiles must come back and the move is not charged.
    EXPECT_TRUE(Swap({2, 3}, Direction::Left));
    EXPECT_FALSE(Swap({2, 2}, Direction::Left)) << "a tile that is being swapped";
    Rest();
    EXPECT_EQ(Picture(), Quiet);
    EXPECT_EQ(Said(), Words{"bad swap"});
    EXPECT_EQ(MovesLeft(), 20);
    ExpectEverybodyFree();

    EXPECT_FALSE(Swap({0, 0}, Direction::Top)) << "over the edge";
    // R goes down and G up, so the middle row becomes R R R B. Those three go, G G B drop into
    // their places, and three gaps stay at the top because nothing refills them.
    EXPECT_TRUE(Swap({0, 0}, Direction::Bottom));
    Rest();
    EXPECT_EQ(Picture(),
              "_ _ _ Y\n"
              "G G B B\n"
              "B Y G R");
    EXPECT_EQ(Said(), Words{});
    EXPECT_EQ(MovesLeft(), 19);
    ExpectEverybodyFree();

    // The same swap was accepted at the start of the test and the bottom row has not changed
    // since, so only the flag can be the reason for the refusal.
    logic->SetIsGameOver(true);
    EXPECT_FALSE(Swap({2, 3}, Direction::Left)) << "after the end";
}

TEST_F(LevelLoop, MatchesThatFallTogetherGoToo) {
    Play(
        "G Y G P\n"
        "P B B R\n"
        "B R R Y");
    // The bottom row becomes B R R R and the three R go. The columns above drop by one, which puts
    // B B next to the B on the left: a second match that nobody swapped for. Both together cost
    // one move.
    EXPECT_TRUE(Swap({1, 3}, Direction::Bottom));
    Rest();
    EXPECT_EQ(Picture(),
              "_ _ _ _\n"
              "G _ _ P\n"
              "P Y G Y");
    EXPECT_EQ(MovesLeft(), 19);
    ExpectEverybodyFree();
}

TEST_F(LevelLoop, WhoeverGoesDuringASwapDoesNotKeepTheBoardBusy) {
    // Which of the two goes, how, and when: on the way there, or on the way back. At the top a new tile comes at once.
    for (int way = 0; way < 16; way++) {
        // Each bit of the counter is one choice, so 16 rounds cover every combination. Round 5,
        // binary 0101, takes the source tile, destroys it the ordinary way, on a refilled board,
        // after 0.1.
        const bool source = way & 1, atOnce = way & 2, refilled = way & 4;
        const float when = way & 8 ? 0.45f : 0.1f;
        SCOPED_TRACE(testing::Message() << "source " << source << ", at once " << atOnce << ", refilled " << refilled
                                        << ", after " << when);
        // Each round gets a board of its own. The pairs stay balanced: the first TearDown here
        // ends the framework's SetUp, and the last SetUp here is ended by the framework's
        // TearDown. The template lists are emptied in between so that nothing carries over from
        // the round before.
        TearDown();
        tileTemplates.clear();
        cellTemplates.clear();
        SetUp();
        options.spawners = refilled;
        Play(Quiet);
        // Neither the swap in row 0 nor the one in row 2 makes a match, so the tiles travel both
        // ways and the later moment finds them on their return.
        const int row = refilled ? 0 : 2;
        ASSERT_TRUE(Swap({row, 3}, Direction::Left));
        const Engine::Ref<DefaultTile> victim = source ? Tile(row, 3) : Tile(row, 2);
        Engine::Game::RunFor(when);
        if (atOnce) {
            Engine::DestroyNow(victim->Host());
        } else {
            victim->Destroy(logic);
        }
        Rest();
        EXPECT_EQ(StabilityChecker::Instance()->UnStableLock(), 0);
        ExpectEverybodyFree();
    }
}

TEST_F(LevelLoop, LocksEndWithTheirOwners) {
    Play(Quiet);
    Engine::SceneObject* owner = Engine::NewObject("Careless");
    // One owner takes two stability locks, a cell lock and a hold on the level's end, and never
    // gives any of them back. Destroying it has to release them all, including the lock that was
    // taken twice.
    StabilityChecker::Instance()->IncreaseLock(owner);
    StabilityChecker::Instance()->IncreaseLock(owner);
    Cell(0, 0)->Lock(owner);
    logic->IncrementCanWinLoseGame(owner);
    const std::string dump = logic->DumpLocks();
    EXPECT_NE(dump.find("busy: Careless"), std::string::npos) << dump;
    EXPECT_NE(dump.find("[0,0] DefaultBoardPiece"), std::string::npos) << dump;
    EXPECT_FALSE(logic->CanFinishBoard());

    int stable = 0;
    // It is not enough that the locks vanish: whoever waits for a stable board must also be told,
    // or the game would go on waiting.
    StabilityChecker::Instance()->OnStableBoard.Add(logic, [&stable] { stable++; });
    Engine::Destroy(owner);
    Engine::Game::Frames(3);
    EXPECT_GT(stable, 0);
    EXPECT_TRUE(logic->CanFinishBoard());
    ExpectEverybodyFree();

    // The swaps of a level that is switched off in the middle.
    ASSERT_TRUE(Swap({2, 3}, Direction::Left));
    Engine::Game::Frames(3);
    // After three frames the swap is still under way. Switching off the object of the logic must
    // free the cells and the stability count by itself, as the swap is not played to its end
    // first.
    logic->Host()->SetActive(false);
    Engine::Game::Frames(4);
    EXPECT_FALSE(LockChecker::Instance()->IsLocked());
    EXPECT_TRUE(StabilityChecker::Instance()->IsStable());
}

TEST_F(LevelLoop, AHoldIsReleasedOnce) {
    Play(Quiet);
    StabilityChecker* checker = StabilityChecker::Instance();
    StabilityHold hold(logic);
    StabilityHold other(finder);
    // The assignment drops the finder's hold and takes over the logic's. The dropped one still
    // counts for now, hence 2. Release() gives up the logic's at once, leaving 1, and the second
    // call changes nothing. The finder's follows within the next frames.
    other = std::move(hold);
    EXPECT_EQ(checker->UnStableLock(), 2);
    other.Release();
    other.Release();
    EXPECT_EQ(checker->UnStableLock(), 1);
    { const StabilityHold forgotten = std::move(hold); }
    EXPECT_FALSE(checker->IsStable()) << "not inside a destructor";
    Engine::Game::Frames(3);
    EXPECT_TRUE(checker->IsStable());

    // The level's end is held up in the same way.
    LevelEndHold flight(logic);
    { const LevelEndHold lost(logic); }
    // The hold that went out of scope is still counted here and disappears some frames later,
    // while an explicit Release() takes effect immediately. Code that needs the end at once has to
    // call Release().
    EXPECT_EQ(logic->CanWinLoseChecked(), 2);
    Engine::Game::Frames(3);
    EXPECT_EQ(logic->CanWinLoseChecked(), 1);
    flight.Release();
    flight.Release();
    EXPECT_EQ(logic->CanWinLoseChecked(), 0);

    // Of two by one owner on one cell, the first counts.
    Match3BoardPiece* cell = Cell(0, 0);
    // This hold both locks the cell and retains it. The second hold by the same owner must not
    // take the lock away when it ends. Assigning an empty hold frees the cell on the spot, unlike
    // the delayed release of a StabilityHold.
    ElementHold building = ElementHold::Retaining(cell, logic);
    { const ElementHold again(cell, logic); }
    EXPECT_TRUE(cell->IsLockedBy(logic) && cell->IsRetained());
    building = {};
    EXPECT_FALSE(cell->IsLocked() || cell->IsRetained());
}

TEST_F(LevelLoop, LocksCanBeGivenUpAFrameLater) {
    Play(Quiet);
    auto* stability = StabilityChecker::Instance();
    // Two locks of the finder and one of the logic make 3. The two routines leave that number
    // alone for the first frame; in the second, one gives back the single lock and the other
    // clears both of the finder's.
    for (int i = 0; i < 2; i++) stability->IncreaseLock(finder);
    stability->IncreaseLock(logic);
    Cell(0, 0)->Lock(logic);
    Engine::StartRoutine(logic, stability->DelayedDecreaseLock(logic));
    Engine::StartRoutine(logic, stability->CleanLocksForObjectCoroutine(finder));
    // The argument is the locked cell, not the owner of the lock.
    LockChecker::Instance()->CleanLocksForObject(Cell(0, 0));
    Engine::Game::Frames(1);
    EXPECT_EQ(stability->UnStableLock(), 3);
    Engine::Game::Frames(1);
    EXPECT_TRUE(stability->IsStable());
    EXPECT_FALSE(LockChecker::Instance()->IsLocked());
}

TEST_F(LevelLoop, TheBoardIsStableWhenTheLastLockIsReleased) {
    Play(Quiet);
    StabilityChecker* checker = StabilityChecker::Instance();
    int stable = 0;
    // The listener itself takes a lock, releases it and asks for a check, all while the event is
    // being told. None of this may tell the event again, or the count would go past 1 and the
    // calls could nest without end.
    checker->OnStableBoard.Add(logic, [&] {
        stable++;
        checker->IncreaseLock(finder);
        checker->DecreaseLock(finder);
        checker->Check();
    });
    checker->IncreaseLock(logic);
    checker->IncreaseLock(logic);
    checker->DecreaseLock(finder);  // holds none
    // The release by an owner without locks must not eat into the two that the logic holds. One of
    // them is left after this line, so the check that follows stays silent.
    checker->DecreaseLock(logic);
    checker->Check();
    EXPECT_EQ(stable, 0);
    checker->DecreaseLock(logic);
    EXPECT_EQ(stable, 1);
    EXPECT_EQ(checker->UnStableLock(), 0);

    // Releasing the last hold on the level's end announces a stable board as well, since the end
    // may have been waiting for just that.
    logic->IncrementCanWinLoseGame(finder);
    logic->DecrementCanWinLoseGame(finder);
    EXPECT_EQ(stable, 2);
}

TEST_F(LevelLoop, AWinDuringTheLastMovesCascadeIsOneWin) {
    options.moves = 1;
    Play(Quiet);
    AddBonusPhase();
    Listen();
    // The goal is reached from inside the event of the pending loss, after the last move is spent
    // but before the loss is final. The win has to take over completely: "lost" must not appear,
    // and "won" must come once.
    logic->OnLosePending.Add(logic, [this] { Goal()->Reach(); });
    ASSERT_TRUE(Swap({0, 0}, Direction::Bottom));
    Rest();
    Engine::Game::RunFor(3);
    EXPECT_EQ(Said(), (Words{"losing", "board won", "winning", "bonus", "won", "bonus over"}));
    EXPECT_TRUE(logic->IsLevelWon() && logic->IsGameOver());
}

TEST_F(LevelLoop, ALevelEndsOnlyWhenEverythingIsAtRest) {
    Play(Quiet);
    Listen();
    Engine::SceneObject* flying = Engine::NewObject("Flying");
    // The level's end is held up as if something were still on its way. The win is already
    // pending, but "won" has to wait, for two seconds here, until the hold is gone.
    logic->IncrementCanWinLoseGame(flying);
    Goal()->Reach();
    Goal()->Reach();  // more than was asked for
    Engine::Game::RunFor(2);
    EXPECT_EQ(Said(), (Words{"board won", "winning"}));
    logic->DecrementCanWinLoseGame(flying);
    Engine::Game::RunFor(0.1f);
    EXPECT_EQ(Said(), Words{"won"});
}

TEST_F(LevelLoop, AfterALossThePlayerGetsExactlyWhatWasBought) {
    options.moves = 1;
    Play(
        "R G B Y R G\n"
        "G R R B G B\n"
        "B Y G R O P\n"
        "G P O Y P O\n"
        "P B G O B G");
    Listen();
    const auto play = [this] {
        // Any swap that matches; a search as a player's eye does it.
        for (int row = 0; row < Board()->NumRows(); row++) {
            for (int column = 0; column < Board()->NumColumns(); column++) {
                for (const Direction direction : {Direction::Right, Direction::Bottom}) {
                    // Swap() also accepts a swap that will be undone, so its result does not tell
                    // whether there was a match. Only a match costs a move, and the counter is
                    // therefore compared once the board is at rest.
                    const int before = MovesLeft();
                    if (!Tile(row, column) || !Swap({row, column}, direction)) continue;
                    Rest();
                    if (MovesLeft() < before) return true;
                }
            }
        }
        return false;
    };
    ASSERT_TRUE(play());
    Engine::Game::RunFor(2);
    EXPECT_EQ(Said().back(), "lost");
    // After the loss every swap is refused, so the search runs through the whole board and finds
    // nothing.
    EXPECT_FALSE(play());

    // As the game does when more moves were paid for.
    logic->SetIsGameOver(false);
    logic->Restart();
    logic->UpdateConditions(5, 0);
    // Asks for the board's state at once, when a remainder of the old loss would show: the level
    // must go on with all 5 moves and not lose again.
    StabilityChecker::Instance()->Check();
    EXPECT_EQ(MovesLeft(), 5);
    EXPECT_EQ(Said(), Words{"goes on"});
    for (int move = 0; move < 5; move++) {
        auto* limit = static_cast<MoveLoseCondition*>(Board()->LoseCondition());
        EXPECT_FALSE(logic->IsGameOver());
        // The moves are spent directly on the limit, so the test does not depend on which matches
        // the board still offers. The check above runs before each of the five: moves one to four
        // must not end the level, the fifth must.
        limit->NewMove();
        Engine::Game::RunFor(1);
    }
    EXPECT_EQ(Said(), (Words{"losing", "lost"}));
}

TEST_F(LevelLoop, ARescueLimitTakesTheMovesThatWereBought) {
    // Swaps the board's usual limit for another kind before play. The old one is destroyed at
    // once, so the board is not left with two limits.
    prepare = [](BoardData* board) {
        Engine::DestroyNow(board->LoseCondition()->Host());
        Engine::NewObject("Rescue", board->Host())->AddComponent<RescueLoseCondition>()->MaxMoves = 1;
    };
    Play(Quiet);
    Board()->LoseCondition()->NewMove();
    Engine::Game::RunFor(2);
    EXPECT_TRUE(logic->IsGameOver());
    logic->Restart();
    logic->UpdateConditions(5, 0);
    // The single move of the start was used up, and what is left afterwards is exactly the 5 that
    // were bought.
    EXPECT_EQ(Board()->LoseCondition()->GetLoseCondLeft(), 5);
}

TEST_F(LevelLoop, ATimeLimitThatWasBoughtOffLeavesTimeToPlay) {
    prepare = [](BoardData* board) {
        Engine::DestroyNow(board->LoseCondition()->Host());
        Engine::NewObject("Time", board->Host())->AddComponent<TimeLoseCondition>()->MaxTime = 3;
    };
    Play(Quiet);
    Listen();
    // Nobody swaps here; time alone uses up the limit of 3.
    Engine::Game::RunFor(5);
    EXPECT_EQ(Said(), (Words{"losing", "lost"}));
    logic->SetIsGameOver(false);
    logic->Restart();
    logic->UpdateConditions(5, 0);
    // Two seconds after the purchase the level must still run and accept a swap. Another three are
    // enough to lose it again, so the bought time is real but not endless.
    Engine::Game::RunFor(2);
    EXPECT_EQ(Said(), Words{"goes on"});
    EXPECT_TRUE(Swap({2, 3}, Direction::Left));
    Engine::Game::RunFor(3);
    EXPECT_EQ(Said(), (Words{"bad swap", "losing", "lost"}));
}

TEST_F(LevelLoop, TheBonusPhaseTurnsMovesIntoSpecialTilesThatGoOff) {
    options.moves = 3;
    // The bonus phase makes tiles of this type, and the board needs a template for them.
    AddTemplate<DefaultTile>('-', Types::TileType::SPECIAL_ROW);
    Play(Quiet);
    AddBonusPhase();
    Listen();
    int made = 0, destroyed = 0;
    // The event for destroyed elements reports all kinds of elements, so the cast may give null.
    // The boolean result is added to the counters as 0 or 1.
    const auto isBonus = [](Match3BoardElement* element) {
        auto* tile = Engine::As<DefaultTile>(element);
        return tile && tile->TileType() == Types::TileType::SPECIAL_ROW;
    };
    DefaultTile::OnAnyTileAttachedToBoard.Add(logic, [&](DefaultTile* tile) { made += isBonus(tile); });
    Match3BoardElement::OnStartElementDestroy.Add(logic, [&](Match3BoardElement* one) { destroyed += isBonus(one); });
    // The goal is reached with all 3 moves unspent. Each of them becomes one special tile, each of
    // those tiles is destroyed in turn, and no move remains.
    Goal()->Reach();
    Engine::Game::RunFor(12);
    EXPECT_EQ(Said(), (Words{"board won", "winning", "bonus", "won", "bonus over"}));
    EXPECT_EQ(made, 3);
    EXPECT_EQ(destroyed, 3);
    EXPECT_EQ(MovesLeft(), 0);
}

TEST_F(LevelLoop, ReadyMatchesAreBrokenWithAsFewNewTilesAsPossible) {
    options.undoMatches = true;
    const std::string drawn =
        "R R R G\n"
        "G B Y B\n"
        "Y G B G\n"
        "P P P P";
    prepare = [](BoardData* board) {  // a colour at its cap serves, too
        for (auto& row : board->Get<BoardDataProvider>()->tilesData) row.numMaxInBoard = 1;
    };
    Play(drawn);
    EXPECT_FALSE(finder->FindMatches()) << Picture();
    // Of three in a line the middle one, of four those in the middle.
    std::vector<BoardCoord> changed;
    const std::string now = Picture();
    for (std::size_t i = 0; i < drawn.size(); i++) {
        // Every row of the drawing takes 8 characters, four letters each followed by a space or a
        // line break. Position 26 is thus row 26 / 8 = 3 and column 26 % 8 / 2 = 1.
        if (now[i] != drawn[i]) changed.push_back({int(i) / 8, int(i) % 8 / 2});
    }
    EXPECT_EQ(changed, (std::vector<BoardCoord>{{0, 1}, {3, 1}, {3, 2}})) << now;
}

class SeveralBoards : public LevelLoop {
protected:
    // The extra controller is entered here, before a test makes its scene, so that it is part of
    // every scene in this group.
    void SetUp() override {
        LevelLoop::SetUp();
        extraControllers.push_back("MultiboardController");
    }
    // Two boards with one limit.
    MoveLoseCondition* PlayWithSharedMoves(int moves) {
        // Builds the scene by hand because the limit has to hang on the level object, above both
        // boards. It then stays the same object when the board changes, and tests may keep the
        // returned pointer.
        MakeScene();
        loader->build = [this, moves] {
            Engine::SceneObject* level = MakeLevel({Quiet, Quiet});
            Engine::NewObject("Limit", level)->AddComponent<MoveLoseCondition>()->MaxMoves = float(moves);
            return level;
        };
        logic->LoadLevel();
        logic->StartGame();
        Engine::Game::RunFor(1);
        return static_cast<MoveLoseCondition*>(logic->CurrentLoseCondition());
    }
};

TEST_F(SeveralBoards, AreAllPlayed) {
    Play(std::vector<std::string>{Quiet, "G G B\nB B Y"});
    Listen();
    Engine::Game::RunFor(1);
    BoardData* first = Board();
    EXPECT_TRUE(first->Host()->ActiveInHierarchy());
    EXPECT_FALSE(logic->LevelData->BoardDatas()[1]->Host()->ActiveInHierarchy());
    ASSERT_TRUE(Swap({0, 0}, Direction::Bottom));
    Rest();
    Goal()->Reach();
    Engine::Game::RunFor(8);
    // Only "board won" is said: the win of the level is left for the last board.
    EXPECT_EQ(Said(), Words{"board won"});
    ASSERT_NE(Board(), first);
    EXPECT_FALSE(first->Host()->ActiveInHierarchy());

    ASSERT_TRUE(Swap({0, 2}, Direction::Bottom));
    Rest();
    // B and Y change places and complete B B B. The count is 19 and not 18, as the move made on
    // the first board was charged to that board's own limit.
    EXPECT_EQ(MovesLeft(), 19);
    Goal()->Reach();
    Engine::Game::RunFor(2);
    EXPECT_EQ(Said(), (Words{"board won", "winning", "won"}));
}

TEST_F(SeveralBoards, TheNextOneComesIntoSightWithoutReadyMatches) {
    options.undoMatches = true;
    Play(std::vector<std::string>{Quiet, "R R R\nG B Y"});
    Engine::Game::RunFor(1);
    const BoardData* next = logic->LevelData->BoardDatas()[1];
    Goal()->Reach();
    // Stops at the first frame in which the next board can be seen. The bound of 600 frames ends
    // the wait if it never appears.
    for (int frame = 0; frame < 600 && !next->Host()->ActiveInHierarchy(); frame++) Engine::Game::Frames(1);
    const auto topRow = [&] {
        // Reads the next board directly, because Board() may still be the old one at this moment.
        // The row must already be without R R R, and must look the same four seconds later: the
        // match is neither shown nor played.
        return std::string{LetterOf(next->At(0, 0)), LetterOf(next->At(0, 1)), LetterOf(next->At(0, 2))};
    };
    const std::string seen = topRow();
    EXPECT_NE(seen, "RRR");
    Engine::Game::RunFor(4);
    EXPECT_EQ(Board(), next);
    EXPECT_EQ(topRow(), seen);
}

TEST_F(SeveralBoards, WhatStillFallsWhenItsBoardLeavesHoldsNothingUp) {
    std::string tall;
    // A single column of 20 tiles whose colours repeat as R G B Y, so no equal ones lie next to
    // each other and nothing matches by itself.
    for (int row = 0; row < 20; row++) tall += "RGBY"[row % 4] + std::string("\n");
    Play(std::vector<std::string>{tall, Quiet});
    Engine::Game::RunFor(1);
    int looks = 0;  // at the new board: it may have no possible move
    logic->OnChangeBoard.Add(logic, [&](BoardData*, BoardData*) {
        // Subscribed only at the change of boards, so that stable moments of the first board are
        // not counted.
        StabilityChecker::Instance()->OnStableBoard.Add(logic, [&looks] { looks++; });
    });
    const BoardData* first = Board();
    Goal()->Reach();
    while (Board() == first) {
        Engine::Game::Frames(1);
        const bool isLeaving = logic->LevelData->BoardDatas()[1]->Host()->ActiveInHierarchy();
        // As long as the old board is leaving and the next is already visible, the bottom tile is
        // removed whenever it has come to rest. The column above thus keeps falling right up to
        // the change, and its locks must not outlive it.
        DefaultTile* lowest = isLeaving && Board() == first ? Tile(19, 0) : nullptr;
        if (lowest && !lowest->IsMoving()) Engine::DestroyNow(lowest->Host());
    }
    EXPECT_EQ(logic->DumpLocks(), "");
    EXPECT_GT(looks, 0);
}

TEST_F(SeveralBoards, TheLastMoveOfTheFirstBoardMayReachItsGoal) {
    options.moves = 1;
    Play(std::vector<std::string>{Quiet, "G G B\nB B Y"});
    Engine::Game::RunFor(1);
    Listen();
    BoardData* first = Board();
    // The first board's only move is gone when its goal is reached. No "lost" may follow, and the
    // second board must be playable with a limit of its own.
    logic->OnLosePending.Add(logic, [this] { Goal()->Reach(); });
    ASSERT_TRUE(Swap({0, 0}, Direction::Bottom));
    Engine::Game::RunFor(10);
    EXPECT_EQ(Said(), (Words{"losing", "board won"}));
    EXPECT_NE(Board(), first);
    EXPECT_FALSE(logic->IsGameOver());
    EXPECT_TRUE(Swap({0, 2}, Direction::Bottom));
}

TEST_F(SeveralBoards, ALimitOfTheWholeLevelCanBeBoughtOffOnTheFirstBoard) {
    const MoveLoseCondition* limit = PlayWithSharedMoves(1);
    Listen();
    const BoardData* first = Board();
    ASSERT_TRUE(Swap({0, 0}, Direction::Bottom));
    Engine::Game::RunFor(4);
    EXPECT_EQ(Said(), (Words{"losing", "lost"}));

    logic->SetIsGameOver(false);
    logic->Restart();
    logic->UpdateConditions(5, 0);
    Goal()->Reach();
    Engine::Game::RunFor(8);
    ASSERT_NE(Board(), first);
    ASSERT_TRUE(Swap({0, 0}, Direction::Bottom));
    Rest();
    // The pointer from the first board still shows the current limit. Of the 5 moves bought there,
    // one was spent on the second board.
    EXPECT_EQ(limit->MovesLeft(), 4);
    EXPECT_EQ(Said(), (Words{"goes on", "board won"}));
}

// An earlier cascade reaches the first board's goal while the last move still swaps.
TEST_F(SeveralBoards, ALimitOfTheWholeLevelCanBeUsedUpOnTheWayToTheNextOne) {
    PlayWithSharedMoves(1);
    Listen();
    const BoardData* first = Board();
    ASSERT_TRUE(Swap({0, 0}, Direction::Bottom));
    // The swap has been accepted but not finished, so the only move is spent although the goal is
    // reached. The first board still counts as won; the shared limit then has nothing left, and
    // the level is lost on the second board.
    Goal()->Reach();
    Engine::Game::RunFor(10);
    EXPECT_NE(Board(), first);
    EXPECT_EQ(Said(), (Words{"board won", "losing", "lost"}));
}

TEST_F(SeveralBoards, ABonusBetweenThemLeavesTheMovesThatTheyShare) {
    AddTemplate<DefaultTile>('-', Types::TileType::SPECIAL_ROW);
    extraControllers.push_back("FinalPartyController");
    const MoveLoseCondition* limit = PlayWithSharedMoves(3);
    const BoardData* first = Board();
    // Lets the phase run between the boards too. It must leave the shared moves alone, as the
    // second board still needs them.
    logic->MultiboardController()->applyExtraActionWhenChangeBoard = true;
    logic->WinExtraActionToDo = Engine::NewObject("Party", templates)->AddComponent<FinalPartyWinExtraAction>();
    Listen();
    Goal()->Reach();
    Engine::Game::RunFor(20);
    EXPECT_EQ(Said(), (Words{"board won", "bonus", "bonus over"}));
    ASSERT_NE(Board(), first);
    EXPECT_EQ(limit->MovesLeft(), 3);

    // Replaces the party by the phase that uses up moves, so the 3 that were saved are now turned
    // into bonus tiles.
    AddBonusPhase();
    Goal()->Reach();
    Engine::Game::RunFor(12);
    EXPECT_EQ(limit->MovesLeft(), 0) << "after the last board they are paid out";
}

TEST_F(LevelLoop, ACascadeWithoutEndIsCutShortAndNamed) {
    options.spawners = true;
    Play("R R R");
    Rest(200);
    EXPECT_TRUE(log.Contains("matches never end"));
    // The endless cascade is reported once and not again with every further round. The level stays
    // usable afterwards and can still be won.
    EXPECT_EQ(log.Errors(), 1);
    Listen();
    Goal()->Reach();
    Engine::Game::RunFor(2);
    EXPECT_EQ(Said().back(), "won");
}

TEST_F(LevelLoop, AMissingLevelIsGivenUp) {
    MakeScene();
    // No level is provided in this test, so loading fails. Every later call has to cope with the
    // missing level, and the number of root objects must not change: a failed load leaves nothing
    // behind.
    const std::size_t roots = Engine::AllRoots().size();
    logic->LoadLevel();
    EXPECT_TRUE(log.Contains("Failed to load level"));
    EXPECT_EQ(logic->GetWinCondition(), nullptr);
    logic->StartGame();
    logic->FinishGame(true);
    logic->Restart();
    logic->UpdateConditions(5, 0);
    Engine::Game::RunFor(1);
    EXPECT_FALSE(logic->LevelData);
    EXPECT_FALSE(logic->IsReady());
    EXPECT_EQ(Engine::AllRoots().size(), roots);
}

TEST_F(LevelLoop, PlaysWithoutTheGameAroundIt) {
    MakeScene();
    loader->build = [this] { return MakeLevel({Quiet}); };
    // The test calls neither LoadLevel() nor StartGame(); with the manager in the scene, the level
    // has to load and start without them.
    auto* manager = Engine::NewObject("Manager")->AddComponent<GameManager>();
    std::vector<int> left;
    bool won = false;
    manager->OnRemainingMovesChanged.Add(manager, [&left](int moves) { left.push_back(moves); });
    manager->OnGameOverWin.Add(manager, [&won] { won = true; });
    Engine::Game::RunFor(1);
    ASSERT_TRUE(Swap({0, 0}, Direction::Bottom));
    Rest();
    // The single swap is reported once, with the moves that remain: 20 - 1 = 19.
    EXPECT_EQ(left, std::vector{19});
    Goal()->Reach();
    Engine::Game::RunFor(1);
    EXPECT_TRUE(won);
    EXPECT_EQ(Engine::Window::TargetFrameRate(), 300);

    // Values at the edges: a limit counts as reached when the score equals it, so 5000 gives the
    // first star and 4999.9 none, while 20000 gives the third and 19999 only two.
    for (const auto& [score, stars] : std::map<float, int>{{4999.9f, 0}, {5000, 1}, {19999, 2}, {20000, 3}}) {
        EXPECT_EQ(manager->CalculateStars(score), stars) << score;
    }
}

}  // namespace
}  // namespace Gemvale::Core

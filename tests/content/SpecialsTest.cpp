// What the game's special tiles do when they go off, as they are authored.
#include "TestBoard.h"
#include "board/grid/BoardData.h"
#include "content/effects/QP_BombDestoyEffect.h"
#include "content/effects/QP_DirectionalDestroyElementEffect.h"
#include "content/objectives/FourColorsWinCondition.h"
#include "content/objectives/QP_TileWinConditions.h"
#include "content/play/QP_BoardShuffleController.h"
#include "content/play/QP_HintsController.h"
#include "content/tiles/QP_FourColorsTile.h"
#include "content/tiles/QP_SpecialTiles.h"
#include "elements/View.h"
#include "elements/effects/ObjectiveDestroyerController.h"
#include "engine/content/Resources.h"

namespace Gemvale::Core {
namespace {

using Engine::Game::Frames;

// Each test draws a board in letters, sets something off, lets it settle and compares. SetUp
// installs two listeners that do the recording: one appends the letter of a destroyed tile to
// gone, the other sets won. Both collect for the whole test, so a test that plays several boards
// has to clear gone itself.
class Specials : public TestBoard {
protected:
    void SetUp() override {
        TestBoard::SetUp();
        tileTemplates.clear();
        AddShippedTiles({{'R', "TileRed"},
                         {'G', "TileGreen"},
                         {'B', "TileBlue"},
                         {'Y', "TileYellow"},
                         {'*', "SpecialBomb"},
                         {'-', "SpecialRow"},
                         {'|', "SpecialColumn"},
                         {'#', "SpecialColorBomb"},
                         {'%', "SpecialButterfly"},
                         {'Z', "FourColors"}});
        extraControllers = {"ObjectiveDestroyerController"};
        // The lambda reads wanted when it runs, not here, so a test can still choose its colour
        // after SetUp as long as it does so before Play. With None the board keeps its TestGoal.
        prepare = [this](BoardData* board) {
            if (wanted == TileColorType::None) return;
            auto* goal = ReplaceGoal<QP_DestroyTileWinCondition>(board);
            goal->TileColor = wanted;
            goal->CheckTileColor = true;
            goal->MinTiles = 1;
        };
        MakeScene();
        Engine::FindFirst<ObjectiveDestroyerController>()->ruleSet =
            Engine::Load<ObjectiveDestroyerRuleSet>("Gemvale/Configuration/Sets/QP_ObjectiveDestroyerRuleSet");
        auto* pairs = Engine::Load<MatchRuleBase>("Gemvale/Prefabs/MatchRules/CombinedSpecials");
        // The rule for pairs of specials goes in front of the rules the finder already has, since
        // their order in the list is kept.
        finder->rules.insert(finder->rules.begin(), Engine::Instantiate(pairs, finder->Host()));
        logic->OnWinFinished.Add(logic, [this] { won = true; });
        // Tiles taken by a match rule are left out, so gone shows what the specials did. A null
        // destroyer makes the cast null as well, and such a tile is counted. Elements that aren't
        // a DefaultTile are skipped.
        Match3BoardElement::OnStartElementDestroy.Add(logic, [this](Match3BoardElement* element) {
            const auto* tile = Engine::As<DefaultTile>(element);
            const bool isMatch =
                dynamic_cast<MatchRulePoints*>(element->destroyer.Readable()) != nullptr;  // by chance, afterwards
            if (tile && !isMatch) gone += LetterOf(tile);
        });
    }

    template <class T>
    static T* ReplaceGoal(BoardData* board) {
        // The host has to be fetched first, because the old goal is the way to it and is destroyed
        // on the next line. The board must still have its TestGoal, so this works once per board.
        Engine::SceneObject* place = board->GetInChildren<TestGoal>(true)->Host();
        Engine::DestroyNow(place->Get<TestGoal>());
        return place->AddComponent<T>();
    }
    // Starts an effect from a cell without any special tile having to go off. The ratio is set
    // before Init and Execute, so both already see it.
    static void Launch(const std::string& effectName, Match3BoardPiece* origin, int ratio) {
        auto* effect = Engine::Instantiate(Engine::LoadTemplate("Gemvale/Prefabs/Effects/" + effectName))
                           ->Get<AbstractDestroyElementEffect>();
        effect->affectedRatio = ratio;
        effect->Init({});
        effect->Execute(origin, {});
    }
    void GoOff(int row, int column) { Tile(row, column)->Destroy(logic); }
    long Gone(char letter) const { return std::count(gone.begin(), gone.end(), letter); }

    void ExpectNothingHeld() {
        Frames(200);  // the last sparks
        EXPECT_FALSE(logic->EffectsController()->IsRunningEffects());
        EXPECT_FALSE(LockChecker::Instance()->IsLocked());
        EXPECT_EQ(logic->CanWinLoseChecked(), 0);
        EXPECT_TRUE(Engine::FindAll<AbstractDestroyElementEffect>().empty());
        // An empty cell passes as long as it isn't locked; a cell with a tile must also have
        // nobody retaining that tile.
        Board()->ApplyActionToAll([](Match3BoardPiece* cell) {
            EXPECT_FALSE(cell->IsLocked() || (cell->Tile() && cell->Tile()->IsRetained())) << cell->Name();
        });
    }

    TileColorType wanted = TileColorType::None;  // the level's goal: one tile of this colour
    bool won = false;
    std::string gone;  // tiles in the order in which they went
};

TEST_F(Specials, BombsAreRoundAndStayOnTheBoard) {
    std::string picture;
    // Each row starts two colours further on: row 0 begins R G B Y, row 1 begins B Y R G.
    // Neighbours in rows and columns therefore differ, and no ready match can blur the count.
    for (int i = 0; i < 81; i++) picture += {"RGBY"[(i % 9 + i / 9 * 2) % 4], i % 9 == 8 ? '\n' : ' '};
    // The counts show the round shape: 21 is a 5 by 5 square less its 4 corners, 37 a 7 by 7
    // square less 3 cells at each corner. In the board's corner a radius of 1 keeps the origin and
    // two neighbours, and a radius of 99 is cut down to the 81 cells there are.
    const struct {
        int radius;
        BoardCoord place;
        std::size_t cells;
    } blasts[] = {{1, {4, 4}, 5}, {2, {4, 4}, 21}, {3, {4, 4}, 37}, {1, {0, 0}, 3}, {99, {8, 2}, 81}};
    for (const auto& blast : blasts) {
        SCOPED_TRACE(blast.radius);
        Play(picture);
        // Cleared after Play, so that the last blast and anything recorded while the new board was
        // laid out are both dropped.
        gone.clear();
        Launch("BombBlast", Cell(blast.place.row, blast.place.col), blast.radius);
        Rest();
        EXPECT_EQ(gone.size(), blast.cells);
        ExpectNothingHeld();
    }
}

TEST_F(Specials, RocketsSweepOutwardAndSetOffOthersAcrossTheirWay) {
    Play(
        "G B Y G Y B\n"
        "R | G - B Y\n"
        "B Y R G R G");
    // The expected string reads step by step: the rocket, then G and B beside it, then the other
    // rocket and Y, then R at the left end. The second rocket adds B and Y, the rest of its own
    // column.
    Tile(1, 3)->RaiseEventSwitchSuccess(Tile(1, 4));  // along the row
    Rest();
    EXPECT_EQ(gone, "-GB|YRBY") << "from the rocket to both ends, the other one's column in between";
    ExpectNothingHeld();
}

TEST_F(Specials, ACrossInACornerTakesTwoCellsAStepOnBothOpenArms) {
    Play(
        "G B Y R G\n"
        "R G B Y B\n"
        "Y R G B R");
    // The first step takes B and Y from the row together with both tiles of column 0, the second
    // takes R and G at the row's end. That makes 4 + 2 tiles; the one at the origin isn't among
    // them.
    Launch("RocketCross", Cell(0, 0), 1);
    Rest();
    EXPECT_EQ(gone, "BYYRRG");
    ExpectNothingHeld();
}

TEST_F(Specials, RocketsThatWaitOutliveTheirTile) {
    // The counts include the tile that starts the effect: G B Y for the row, and R below it as
    // well for the cross.
    for (const auto& [name, cells] : {std::pair("RocketRow", 3u), {"RocketCross", 4u}}) {
        Play(
            "G B Y\n"
            "R G B");
        auto* effect = Engine::Instantiate(Engine::LoadTemplate("Gemvale/Prefabs/Effects/" + std::string(name)))
                           ->Get<AbstractDestroyElementEffect>();
        // The two effects keep their wait in different members, so the casts pick whichever one
        // applies.
        if (auto* line = Engine::As<QP_DirectionalDestroyElementEffect>(effect)) line->executeDelay = 1;
        if (auto* cross = Engine::As<QP_CrossDestroyElementEffect>(effect)) cross->delay = 1;
        gone.clear();
        effect->Init({});
        effect->Execute(Tile(0, 0), {});
        // The tile that was handed to Execute goes while the effect is still waiting. The effect
        // must carry on from its place without it, and until then the board may not count as
        // finished.
        Tile(0, 0)->Destroy(logic, true, false);
        Frames(50);
        EXPECT_EQ(gone, "G") << name;
        EXPECT_FALSE(logic->CanFinishBoard()) << name;
        Rest();
        EXPECT_EQ(gone.size(), cells) << name;
        ExpectNothingHeld();
    }
}

// The top row's lines beside a blast of three would lie outside the board.
TEST_F(Specials, ThreeLinesAtTheEdgeAreTwo) {
    Play(
        "G B Y G\n"
        "R Y G B\n"
        "B G R Y");
    Launch("RocketRow", Cell(0, 1), 2);
    Rest();
    // Rows 0 and 1 with four tiles each.
    EXPECT_EQ(gone.size(), 8u);
    ExpectNothingHeld();
}

TEST_F(Specials, AButterflyFindsItsTargetAlsoWhenThatHasFallen) {
    wanted = TileColorType::Red;
    Play(
        "G G B Y\n"
        "R Y G B\n"
        "B G Y G\n"
        "% B G Y");
    // A Ref turns false once its tile is destroyed, which lets the test ask about the tile after
    // it has gone. A bare pointer would dangle by then.
    const Engine::Ref<DefaultTile> target = Tile(1, 0);
    GoOff(3, 0);
    Frames(45);
    ASSERT_TRUE(target);
    // This is the only red tile, so the butterfly has to aim at it. It stands in the butterfly's
    // own column and drops below row 1 when that tile goes, while the flight is still on.
    EXPECT_GT(target->BoardPiece()->BoardPosition().row, 1);
    Rest();
    EXPECT_FALSE(target);
    Frames(120);
    EXPECT_TRUE(won);
    ExpectNothingHeld();
}

TEST_F(Specials, AButterflyDropsItsBombAndTheLevelCanEnd) {
    wanted = TileColorType::Red;
    Play(
        "G Y B G Y\n"
        "Y B R B G\n"
        "G Y B Y B\n"
        "B G Y G Y\n"
        "G B G B G\n"
        "Y G Y % *");
    // The one red tile, at row 1, column 2, is far from the swap. Reaching the goal therefore
    // depends on the flight, and the count on the bomb going off there.
    EXPECT_TRUE(Swap({5, 3}, TileMoveDirection::Right));
    Rest();
    Frames(120);
    EXPECT_TRUE(won);
    EXPECT_GT(gone.size(), 12u) << "more than the butterfly's own cells";
    ExpectNothingHeld();
}

TEST_F(Specials, AButterflyDropsItsRocketTheWayOfTheSwipe) {
    wanted = TileColorType::Red;
    Play(
        "G Y B G Y\n"
        "* R G B G\n"
        "G Y B Y B\n"
        "B G Y G Y\n"
        "G B G B G\n"
        "Y G Y % |");
    // The partner is a column rocket, but the swipe runs sideways and decides the direction. The
    // bomb stands beside the red tile in row 1, where a sweep down column 1 would miss it.
    EXPECT_TRUE(Swap({5, 3}, TileMoveDirection::Right));
    Rest();
    ExpectNothingHeld();
    EXPECT_EQ(Gone('*'), 1) << "in the row of its target: " << gone;
}

TEST_F(Specials, AButterflyJoinedFromAboveDropsItsRocketThatWay) {
    wanted = TileColorType::Red;
    Play(
        "G * B G Y\n"
        "Y R G B G\n"
        "G Y B Y B\n"
        "B G Y G Y\n"
        "G B G % G\n"
        "Y G Y | B");
    // The same check turned round: the swipe runs downwards, and the bomb now stands above the red
    // tile in column 1.
    EXPECT_TRUE(Swap({4, 3}, TileMoveDirection::Bottom));
    Rest();
    EXPECT_EQ(Gone('*'), 1) << "in the column of its target: " << gone;
}

TEST_F(Specials, EachButterflyClearsMossOfItsOwn) {
    cellTemplates.push_back(Engine::LoadTemplate("Gemvale/Prefabs/BoardPieces/MossBoardPiece"));
    for (int column = 0; column < 5; column++) cells[{3, column}] = "MossBoardPiece";
    Engine::Ref<HitBoardPieceWinCondition> goal;
    // This replaces the fixture's prepare and captures the local goal by reference, so it may run
    // only while this test does. Each Play points goal at the new board's condition.
    prepare = [&](BoardData* board) {
        for (const int column : {0, 2, 4}) board->At(3, column)->SetHealth(2);  // the others are clean
        goal = ReplaceGoal<HitBoardPieceWinCondition>(board);
        // Four are asked for but three butterflies fly, so the level can't end during the round.
        // One objective is left if each butterfly clears a patch of its own.
        goal->boardPieceType = BoardPieceType::LAYER;
        goal->MinBoardPieceLayerToDestroy = 4;
    };
    for (int round = 0; round < 4; round++) {
        Play(
            "G Y B G .\n"
            "Y R G B .\n"
            "G Y B Y .\n"
            "B G Y G _");
        Launch("Butterfly", Cell(0, 2), 3);
        Rest();
        EXPECT_EQ(goal->GetObjectivesLeft(), 1);
        ExpectNothingHeld();
    }
}

TEST_F(Specials, EachButterflyTakesAColourOfTheWindow) {
    prepare = [](BoardData* board) { ReplaceGoal<FourColorsWinCondition>(board)->objectiveColors = 4; };
    for (int round = 0; round < 4; round++) {
        Play(
            "G Y B G Y\n"
            "Y R G B G\n"
            "G Y B Z B\n"
            "B G Y G Y");
        Launch("Butterfly", Cell(0, 0), 3);
        Rest();
        // Three butterflies leave one of the window's four colours; two of them choosing the same
        // colour would leave more.
        EXPECT_EQ(Board()->GetInChildren<QP_FourColorsTile>()->colors.size(), 1u);
        ExpectNothingHeld();
    }
}

TEST_F(Specials, ATapThatSetsNothingOffCostsNoMove) {
    Play("G * Y\nB Y G");
    const int moves = MovesLeft();
    // Nothing settles between the two taps, so the second comes while the first is still at work.
    // On a retained tile neither may cost a move, on a free one the pair may cost just one.
    const auto tapTwice = [this] {
        for (int tap = 0; tap < 2; tap++) Tile(0, 1)->RaiseEventTileTap();
    };
    Tile(0, 1)->Retain(logic, false);  // as by a butterfly that flies there
    tapTwice();
    EXPECT_EQ(MovesLeft(), moves);
    Tile(0, 1)->Release(logic);
    tapTwice();
    EXPECT_EQ(MovesLeft(), moves - 1);
}

TEST_F(Specials, AButterflyWithNowhereToGoEndsNormally) {
    // The board has nothing but the two specials, so the butterfly finds no target. Since wanted
    // is None the TestGoal stays, and the test reaches it by hand to see that the level can still
    // end.
    Play("% *");
    EXPECT_TRUE(Swap({0, 0}, TileMoveDirection::Right));
    Rest();
    EXPECT_EQ(Picture(), "_ _");
    Goal()->Reach();
    Frames(120);
    EXPECT_TRUE(won);
    ExpectNothingHeld();
}

TEST_F(Specials, AColourBombTakesTheColourItWasSwappedWith) {
    Play(
        "G B G Y\n"
        "R # B G\n"
        "B G Y B");
    EXPECT_TRUE(Swap({1, 1}, TileMoveDirection::Right));
    Rest();
    // The four blue tiles include the one swapped with the bomb; the colour bomb itself makes the
    // fifth in gone.
    EXPECT_EQ(Gone('B'), 4);
    EXPECT_EQ(gone.size(), 5u);
    ExpectNothingHeld();
}

TEST_F(Specials, AColourBombMakesSpecialTilesOfTheCommonestColour) {
    Play(
        "G Y B Y G\n"
        "Y B G R Y\n"
        "B # * B G\n"
        "Y G Y G Y");
    EXPECT_TRUE(Swap({2, 1}, TileMoveDirection::Right));
    Rest();
    // Yellow is the commonest colour with seven tiles against six green ones, so seven bombs have
    // to go off.
    EXPECT_EQ(Gone('*'), 7) << gone;
    ExpectNothingHeld();
}

// Adds the controllers that look after an idle board, shuffling and hints, to the scene of
// Specials. They are created by their registered names, each on an object of its own below the
// manager, and must be there before a test calls Play.
class Upkeep : public Specials {
protected:
    void SetUp() override {
        Specials::SetUp();
        auto* manager = ControllerManager::Instance();
        for (const char* name : {"QP_BoardShuffleController", "QP_HintsController"}) {
            manager->RegisterController(static_cast<AbstractController*>(
                Engine::NewObject(name, manager->Host())->AddComponent(*Engine::Register::Find(name))));
        }
        options.shuffle = true;
    }
};

TEST_F(Upkeep, ABoardWithoutMovesIsPlayableAfterwards) {
    Play(
        "R G B Y\n"
        "B Y R G\n"
        "R G B Y\n"
        "B Y R G");
    auto* moves = ControllerManager::Instance()->GetController<PossibleMatchesController>();
    EXPECT_FALSE(moves->HasPossibleMatches());
    // Nobody touches the board in this time, so the shuffle has to start by itself.
    Frames(5 * 60);
    Rest();
    EXPECT_TRUE(moves->HasPossibleMatches()) << Picture();
    EXPECT_FALSE(Engine::FindFirst<QP_BoardShuffleController>()->IsBoardReshuffling());
    // However the shuffle moved the tiles, each must end at full size and exactly on its cell. The
    // tile is used without a null check, so the board has to be full here.
    Board()->ApplyActionToAll([](Match3BoardPiece* cell) {
        EXPECT_EQ(cell->Tile()->view->Host()->LocalScale(), Engine::Vector3(1)) << cell->Name();
        EXPECT_EQ(cell->Tile()->LocalPosition(), cell->LocalPosition()) << cell->Name();
    });
}

TEST_F(Upkeep, HintsWaitWhileSomebodyHoldsThemBack) {
    auto* hints = Engine::FindFirst<QP_HintsController>();
    hints->hintEffectPrefab = Engine::NewObject("Glow", templates);
    hints->timeToShowHint = 1;
    // Locked before Play, so that no hint can slip out before the first check.
    hints->blockHintLock.Lock();
    // Swapping the G in the top row with the R below it lines up reds, so there is a move to hint
    // at.
    Play(
        "R G R R\n"
        "G R B Y\n"
        "B Y G B");
    const auto shown = [] {
        int count = 0;
        BoardData::Current()->ApplyActionToAll(
            [&](Match3BoardPiece* cell) { count += cell->Host()->Find("Glow") != nullptr; });
        return count;
    };
    Frames(90);
    EXPECT_EQ(shown(), 0);
    hints->blockHintLock.Unlock();
    Frames(45);
    // A match needs at least three tiles, so at least that many cells must glow.
    EXPECT_GE(shown(), 3);
    hints->StopHintLogic();
    Frames(2);
    EXPECT_EQ(shown(), 0);
}

}  // namespace
}  // namespace Gemvale::Core

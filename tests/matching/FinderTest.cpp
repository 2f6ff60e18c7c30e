// What matches, what a match makes, and which moves there are, by the game's own rules.
#include <gtest/gtest.h>

#include "TestBoard.h"
#include "elements/tiles/ComboTileBase.h"
#include "engine/content/Resources.h"
#include "matching/finder/ColorIslandMatchesFinder.h"
#include "matching/finder/Pool.h"
#include "matching/rules/ComboMatchRuleTilesCombined.h"
#include "matching/rules/MatchRuleByColor.h"
#include "matching/rules/MatchRuleIsland.h"
#include "matching/rules/MatchRuleLineCombo.h"
#include "matching/rules/MatchRuleSpecial.h"

namespace Gemvale::Core {
namespace {

class Matches : public TestBoard {
protected:
    void SetUp() override {
        TestBoard::SetUp();
        Engine::Resources::SetFolders(Engine::Resources::ShippedFolders());
        AddTemplate<ComboTileBase>('-', TileType::SPECIAL_ROW);
        AddTemplate<ComboTileBase>('|', TileType::SPECIAL_COLUMN);
        AddTemplate<ComboTileBase>('*', TileType::SPECIAL_BOMB);
        AddTemplate<ComboTileBase>('#', TileType::SPECIAL_BOMB_COLOR);
        AddTemplate<ComboTileBase>('^', TileType::SPECIAL_AIRPLANE);
        MakeScene();
        UseGameRules();
        MatchRuleBase::OnMatchRuleRaised.Add(
            finder, [this](MatchRuleBase*, const TileList& tiles) { matched.push_back(tiles); });
        MatchRuleComboBase::OnMatchComboAttached.Add(finder, [this](DefaultTile* tile) {
            specials.emplace_back(tile->BoardPiece()->BoardPosition(), LetterOf(tile->BoardPiece()));
        });
    }

    void UseGameRules() {
        Engine::SceneObject* made =
            Engine::Instantiate(Engine::LoadTemplate("Gemvale/Configuration/MatchesFinder"), templates);
        finder->rules = made->Get<MatchesFinderByTiles>()->rules;
        while (made->ChildCount() > 0) made->Child(0)->SetParent(finder->Host());
        Engine::DestroyNow(made);
    }
    template <class T>
    T* Rule() const {
        return finder->GetInChildren<T>();
    }

    // "Corner 5, Points 3": the matches on the board, by rule and number of tiles.
    std::string Found(AbstractMatchesFinder* finder) {
        std::string found;
        finder->FindMatches();
        for (const auto& match : finder->matchAdvancedData) {
            found += (found.empty() ? "" : ", ") + match->rule->Name() + " " + std::to_string(match->tiles.size());
        }
        return found;
    }

    void ExpectNothingHeld() {
        EXPECT_FALSE(LockChecker::Instance()->IsLocked());
        Board()->ApplyActionToAll(
            [](Match3BoardPiece* piece) { EXPECT_FALSE(piece->IsLocked() || piece->IsRetained()); });
    }

    std::vector<std::pair<BoardCoord, char>> specials;  // that were made, and where
    std::vector<TileList> matched;
};

TEST_F(Matches, ALineGoesAndTheCascadeRunsOut) {
    Play(
        "G Y B\n"
        "B R G\n"
        "G R B\n"
        "R Y Y");
    EXPECT_TRUE(Swap({3, 0}, TileMoveDirection::Right));
    EXPECT_TRUE(Rest());
    // The red ones, then the yellow ones that came together when the upper one fell.
    ASSERT_EQ(matched.size(), 2u);
    for (const TileList& tiles : matched) EXPECT_EQ(tiles.size(), 3u);
    EXPECT_EQ(matched[0][0]->TileColor(), TileColorType::Red);
    EXPECT_EQ(matched[1][0]->TileColor(), TileColorType::Yellow);
    const std::string left = Picture();
    EXPECT_EQ(std::count(left.begin(), left.end(), '_'), 6) << left;
    EXPECT_EQ(Found(finder), "");
    ExpectNothingHeld();
}

// A hundred moves on a board that refills itself, with special tiles going off among them.
TEST_F(Matches, ALongGameNeverGetsStuck) {
    options.spawners = true;
    options.moves = 1000;
    for (const auto& [letter, tile] : tileTemplates) {
        if (tile->TileType() == TileType::NORMAL) continue;
        tile->destroyEffectPrefab = Engine::LoadTemplate("Gemvale/Prefabs/Effects/RocketCross");
    }
    std::string picture;
    for (int i = 0; i < 72; i++) picture += {"RGBYP"[Engine::Random::Int(0, 5)], i % 8 == 7 ? '\n' : ' '};
    Play(picture);
    ASSERT_TRUE(Rest());
    auto* moves = Engine::FindFirst<PossibleMatchesController>();
    for (int move = 0; move < 100 && !HasFailure(); move++) {
        const std::string before = Picture();
        SCOPED_TRACE("Move " + std::to_string(move) + " on\n" + before);
        const std::size_t special = before.find_first_of("-|*#^") / 2;
        if (special < 72 && move % 3 == 0) {
            logic->TryToMoveTile(Tile(int(special) / 8, int(special) % 8),
                                 TileMoveDirection(Engine::Random::Int(0, 4)));
        } else {
            const auto next = moves->GetRandomPossibleMatch();
            ASSERT_TRUE(next);
            EXPECT_TRUE(logic->TryToMoveTile(next->tile, next->tileMovement));
        }
        Rest();
        EXPECT_EQ(Picture().find('_'), std::string::npos) << Picture();
        EXPECT_EQ(Found(finder), "");
        ExpectNothingHeld();
    }
    EXPECT_GT(specials.size(), 10u);
    EXPECT_EQ(log.Errors(), 0);
}

struct Shape {
    const char* picture;
    const char* matches;
};
class Shapes : public Matches, public testing::WithParamInterface<Shape> {};
TEST_P(Shapes, AreFoundOnceByTheFirstRuleThatFits) {
    Load(GetParam().picture);
    EXPECT_EQ(Found(finder), GetParam().matches);
}
INSTANTIATE_TEST_SUITE_P(All, Shapes,
                         testing::Values(Shape{"R R R G R", "Points 3"},                      //
                                         Shape{"R R R R G", "LineOfFour 4"},                  //
                                         Shape{"R R R R R", "LineOfFive 5"},                  //
                                         Shape{"R G B\nR B G\nR R R", "Corner 5"},            //
                                         Shape{"R R R\nG R B\nB R G", "Cross 5"},             //
                                         Shape{"G R B\nR R R\nB R G", "Cross 5"},             //
                                         Shape{"R R G\nR R B", "Square 4"},                   //
                                         Shape{"R R G\nR R R\nB G B", "Square 5"},            //
                                         Shape{"R R R\nG B G\nB B B", "Points 3, Points 3"},  //
                                         Shape{"R R G R R\nG B R G B", ""},                   //
                                         Shape{"R . R R\n. R R .", ""}));

struct Reward {
    const char* picture;
    BoardCoord from;
    TileMoveDirection way;
    char special;
};
class Rewards : public Matches, public testing::WithParamInterface<Reward> {};
TEST_P(Rewards, StandWhereThePlayerMoved) {
    const auto& [picture, from, way, special] = GetParam();
    Play(picture);
    EXPECT_TRUE(Swap(from, way));
    EXPECT_TRUE(Rest());
    ASSERT_EQ(specials.size(), 1u);
    EXPECT_EQ(specials[0].first, from + Match3BoardGameLogic::tilesMoveDirections[int(way)]);
    EXPECT_EQ(specials[0].second, special);
    ExpectNothingHeld();
}
INSTANTIATE_TEST_SUITE_P(All, Rewards,
                         testing::Values(Reward{"B G R B\nR R G R", {0, 2}, TileMoveDirection::Bottom, '-'},
                                         Reward{"B R\nG R\nR G\nB R", {2, 0}, TileMoveDirection::Right, '|'},
                                         Reward{"B G R B G\nR R G R R", {0, 2}, TileMoveDirection::Bottom, '#'},
                                         Reward{"B R B\nR G R\nG R G\nB R Y", {0, 1}, TileMoveDirection::Bottom, '*'},
                                         Reward{"R B Y\nG R R\nR G B\nR Y G", {0, 0}, TileMoveDirection::Bottom, '*'},
                                         Reward{"R R B\nR G Y\nB R G", {2, 1}, TileMoveDirection::Top, '^'}));

TEST_F(Matches, SpecialTilesThatAreSwappedGoOffTogetherAndLetGoOfTheirCells) {
    Play(
        "G B P W\n"
        "- | B W\n"
        "Y B O K");
    EXPECT_TRUE(Swap({1, 0}, TileMoveDirection::Right));
    EXPECT_TRUE(Rest());
    // A row and a column are gone.
    const std::string left = Picture();
    EXPECT_EQ(std::count(left.begin(), left.end(), '_'), 6) << left;
    ExpectNothingHeld();
}

TEST_F(Matches, SpecialTilesCanBecomeAnotherOne) {
    ComboTilesResult toBomb;
    toBomb.tilesTypeToCombine = {TileType::SPECIAL_COLUMN, TileType::SPECIAL_ROW};
    toBomb.tileTypeResult = TileType::SPECIAL_BOMB;
    Rule<ComboMatchRuleTilesCombined>()->listComboTilesCombination = {toBomb};
    Play("G - | G");
    EXPECT_TRUE(Swap({0, 1}, TileMoveDirection::Right));
    EXPECT_TRUE(Rest());
    EXPECT_EQ(Picture(), "G _ * G");
    ExpectNothingHeld();
}

TEST_F(Matches, SpecialTilesWithoutACombinationGoOffAlone) {
    Rule<ComboMatchRuleTilesCombined>()->listComboTilesCombination.clear();
    Play("G ^ # G");
    EXPECT_TRUE(Swap({0, 1}, TileMoveDirection::Right));
    EXPECT_TRUE(Rest());
    EXPECT_EQ(Picture(), "G _ _ G");
    ExpectNothingHeld();
}

// While its cells are held a line waits for the place of its special tile, but not for ever.
TEST_F(Matches, ALineWithoutRoomForItsSpecialTileGoesAllTheSame) {
    Load("R R R R");
    for (int column = 0; column < 4; column++) Cell(0, column)->Retain(logic, false);
    logic->StartGame();
    EXPECT_TRUE(Rest());
    EXPECT_EQ(Picture(), "_ _ _ _");
    EXPECT_TRUE(specials.empty());
    EXPECT_EQ(matched.size(), 1u) << "it counts once, however long it waited";
}

// Nothing could ever hit what lies below it.
TEST_F(Matches, ASpecialTileNeverStandsOnOneThatSurvives) {
    AddTemplate<DefaultTile>('r', TileType::NORMAL_TILE_BLOCKER, TileColorType::Red)->SetHealth(2);
    AddTemplate<DefaultTile>('b', TileType::NORMAL_TILE_BLOCKER, TileColorType::Blue)->SetHealth(2);
    Play(
        "R r r r Y\n"
        "b b b G W\n"
        "b G Y W G\n"
        "B Y G Y W");
    EXPECT_TRUE(Rest());
    const std::vector<std::pair<BoardCoord, char>> expected{{{0, 0}, '-'}, {{3, 0}, '*'}};
    std::ranges::sort(specials, {}, [](const auto& special) { return special.first.row; });
    EXPECT_EQ(specials, expected);
}

TEST_F(Matches, AFinderThatIsSwitchedOffLeavesNothingBusy) {
    Load("R R R R\nG B G B");
    finder->FindMatches();
    finder->DestroyAllMatches(true);
    EXPECT_FALSE(StabilityChecker::Instance()->IsStable());
    finder->Host()->SetActive(false);
    Engine::Game::Frames(4);
    EXPECT_TRUE(StabilityChecker::Instance()->IsStable()) << StabilityChecker::Instance()->DumpLocks();
}

TEST_F(Matches, MovesAreFoundWithoutAnybodyNoticing) {
    auto* moves = Engine::FindFirst<PossibleMatchesController>();
    Play(
        "G B G R Y\n"
        "B R R G R\n"
        "G B Y P B");
    const std::string before = Picture();
    int changes = 0;
    Board()->ApplyActionToAll([&](Match3BoardPiece* piece) {
        piece->OnTileChanged.Add(piece, [&](Match3BoardPiece*, DefaultTile*) { changes++; });
    });
    const PossibleMatchList found = moves->FindPossibleMatches();
    EXPECT_EQ(Picture(), before);
    EXPECT_EQ(changes, 0);
    Board()->ApplyActionToAll([](Match3BoardPiece* piece) { EXPECT_EQ(piece->Tile()->BoardPiece(), piece); });

    const struct {
        DefaultTile* tile;
        TileMoveDirection way;
        const char* rule;
    } expected[] = {{Tile(0, 3), TileMoveDirection::Bottom, "LineOfFour"},
                    {Tile(1, 0), TileMoveDirection::Right, "Points"},
                    {Tile(1, 4), TileMoveDirection::Left, "Points"}};
    ASSERT_EQ(found.size(), std::size(expected));
    for (std::size_t i = 0; i < found.size(); i++) {
        EXPECT_EQ(found[i]->tile, expected[i].tile);
        EXPECT_EQ(found[i]->tileMovement, expected[i].way);
        EXPECT_EQ(found[i]->GetBestMatch()->rule->Name(), expected[i].rule);
    }
    EXPECT_EQ(moves->GetFirstPossibleMatch()->tile, Tile(0, 3));
    EXPECT_EQ(moves->GetBestPossibleMatch()->tile, Tile(1, 0));
}

TEST_F(Matches, ABoardWithoutMovesHasNone) {
    auto* moves = Engine::FindFirst<PossibleMatchesController>();
    Play(
        "R G B\n"
        "Y P O\n"
        "B R G");
    EXPECT_FALSE(moves->HasPossibleMatches());
    EXPECT_FALSE(moves->GetFirstPossibleMatch() || moves->GetRandomPossibleMatch() || moves->GetBestPossibleMatch());
}

TEST_F(Matches, IslandsHangTogetherBySides) {
    Load(
        "R R G B\n"
        "G R B G\n"
        "G B R B\n"
        "G G R R");
    auto* islands = finder->Host()->AddComponent<ColorIslandMatchesFinder>();
    islands->SetBoard(Board());
    auto* rule = Engine::NewObject("Island", finder->Host())->AddComponent<MatchRuleBase>();
    islands->rules = {rule};
    EXPECT_EQ(Found(islands), "Island 3, Island 4, Island 3");
    EXPECT_FALSE(islands->FindSpecialMatches({Tile(0, 0), Tile(0, 1)}));
}

TEST_F(Matches, ASwapTakesItsIslandAsSoonAsTheBoardRests) {
    finder->SetEnabled(false);
    auto* islands = finder->Host()->AddComponent<ColorIslandMatchesFinder>();
    islands->rules = {Engine::NewObject("Island", finder->Host())->AddComponent<MatchRuleBase>()};
    logic->MatchesFinder = islands;
    Play(
        "R G R\n"
        "G R B");
    EXPECT_TRUE(Swap({0, 1}, TileMoveDirection::Bottom));
    EXPECT_TRUE(Rest());
    EXPECT_EQ(Picture(), "_ _ _\nG G B");
    EXPECT_EQ(MovesLeft(), 19);
}

TEST_F(Matches, EachShapeCanBeScannedForAlone) {
    Load(
        "R R R G\n"
        "B B Y G\n"
        "B B P G");
    for (const auto& [matches, size] :
         {std::pair(finder->ScanRows(), 3u), {finder->ScanColumns(), 3u}, {finder->ScanSquares(), 4u}}) {
        ASSERT_EQ(matches.size(), 1u);
        EXPECT_EQ(matches[0]->tiles.size(), size);
        EXPECT_EQ(finder->GetMatchesOfTile(matches, Tile(1, 0)).size(), size == 4 ? 1u : 0u) << "the blue ones";
    }
    // In the yellow tile's place a blue one would make a row.
    const BoardPieceList harmless{Cell(0, 3)};
    EXPECT_EQ(BoardShuffleController::GetBoardPiecesThatMoveInWithoutMatch(Tile(1, 2), {Cell(2, 0), Cell(0, 3)}),
              harmless);
}

// Rules and ways of making a special tile that the game's own finder doesn't use.
TEST_F(Matches, OtherRulesTakeTheirMatchesToo) {
    const auto island = Engine::NewObject("Island", finder->Host())->AddComponent<MatchRuleIsland>();
    island->specialTileTypeToSpawn = TileType::SPECIAL_BOMB;
    const auto line = Engine::NewObject("Line", finder->Host())->AddComponent<MatchRuleIslandLineCombo>();
    line->specialTileForRow = line->specialTileForColumn = TileType::SPECIAL_ROW;
    const auto green = Engine::NewObject("Green", finder->Host())->AddComponent<MatchRuleByColor>();
    green->tileColor = TileColorType::Green;
    const auto specialsInRow = Engine::NewObject("Specials", finder->Host())->AddComponent<SpecialTilesMatchRule>();
    auto* atOnce = Rule<MatchRuleLineCombo>();
    atOnce->MinTiles = 4;
    atOnce->SpawnSpecialInmediate = true;
    finder->rules.clear();
    Play("R R R R\nB B B B\nG G G G\nY Y Y Y");
    const auto row = [this](int r) { return TileList{Tile(r, 0), Tile(r, 1), Tile(r, 2), Tile(r, 3)}; };
    for (MatchRuleBase* rule : finder->GetAllInChildren<MatchRuleBase>()) {
        auto* copy = Engine::As<MatchRuleBase>(Engine::NewObject("Copy")->AddComponent(rule->Class()));
        copy->InitWith(rule);
        EXPECT_EQ(copy->MinTiles, rule->MinTiles) << rule->Name();
    }
    TileList reds = row(0);
    EXPECT_FALSE(green->RuleCompleted(reds));
    EXPECT_FALSE(specialsInRow->RuleCompleted(reds));
    island->RaiseMatchActions(row(0), false, true);
    line->RaiseMatchActions(row(1), false, true);
    green->RaiseMatchActions(row(2), false, true);
    Engine::StartRoutine(atOnce, atOnce->DestroyAndSpawnSpecial(row(3), Cell(3, 3)));
    EXPECT_TRUE(Rest());
    const std::string left = Picture();
    EXPECT_EQ(std::ranges::count(left, '_'), 13) << left;
    EXPECT_EQ(std::ranges::count(left, '*'), 1) << left;
    ExpectNothingHeld();
}

TEST_F(Matches, SpecialTilesInARowCanGoTogether) {
    Play("- | * G");
    auto* rule = Engine::NewObject("Specials", finder->Host())->AddComponent<SpecialTilesMatchRule>();
    rule->RaiseMatchActions({Tile(0, 0), Tile(0, 1), Tile(0, 2)}, false, true);
    EXPECT_TRUE(Rest());
    EXPECT_EQ(Picture(), "_ _ _ G");
}

TEST(MatchPool, GivesOutWhatItHas) {
    using Item = std::shared_ptr<int>;
    Pool<Item> pool([] { return std::make_shared<int>(1); }, [](const Item& item) { *item = 0; }, 1);
    const Item item = pool.Pop();
    EXPECT_FALSE(pool.Pop());
    pool.Push(item);
    pool.Push(item);
    EXPECT_EQ(pool.Count(), 1);
    EXPECT_EQ(*item, 0);
    EXPECT_THROW(pool.Push(nullptr), std::invalid_argument);
}

}  // namespace
}  // namespace Gemvale::Core

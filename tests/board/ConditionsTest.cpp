// What a level is won and lost by: goals that count elements, goals made of several, and limits.
#include <nlohmann/json.hpp>
#include "TestBoard.h"
#include "board/conditions/CombinedWinCondition.h"
#include "board/conditions/DropTileWinCondition.h"
#include "board/conditions/LayerWinConditions.h"
#include "board/conditions/ScoreWinCondition.h"
#include "board/conditions/TimeLoseCondition.h"
#include "board/level/ExtraMovesWinExtraAction.h"
#include "board/level/WinExtraAction.h"
#include "board/spawning/DynamicDifficultyController.h"
#include "elements/LayeredBoardPiece.h"
#include "elements/Score.h"
#include "elements/tiles/LayeredTile.h"
#include "elements/tiles/RescueTile.h"
#include "engine/register/JsonText.h"
#include "engine/system/Settings.h"

namespace Gemvale::Core {
namespace {

constexpr auto Normal = Types::TileType::NORMAL;

// A test puts its goal into make before it calls Play. While a level is built, prepare runs for
// each board, calls make and keeps the result in goal, so with several boards goal ends up as the
// last board's.
class ConditionsTest : public TestBoard {
protected:
    void SetUp() override {
        TestBoard::SetUp();
        // The tests' own goal makes way.
        prepare = [this](BoardData* board) {
            // Destroyed at once and before make runs, so that the board does not find two goals.
            Engine::DestroyNow(board->WinCondition()->Host());
            goal = make(board->Host());
        };
    }
    // The colour is red until a caller changes TileColor on the returned goal, which has to happen
    // before play begins.
    static DestroyTileWinCondition* MakeRedGoal(Engine::SceneObject* parent, int count) {
        auto* red = Engine::NewObject("Red", parent)->AddComponent<DestroyTileWinCondition>();
        red->TileColor = TileColorType::Red;
        red->CheckTileColor = true;
        red->MinTiles = count;
        return red;
    }
    // Counts what the goal tells.
    void Listen() {
        AbstractWinCondition* told = goal;
        told->OnWinChecked.Add(told, [this] { wins++; });
        told->OnConditionUpdated.Add(told, [this](AbstractWinCondition*, AbstractWinConditionUpdateInfo* info) {
            updates++;
            // The number is negative when objectives are ticked off, so three red tiles bring
            // display to -3. The cast is unchecked: a goal that is listened to here must send this
            // kind of info.
            display += static_cast<FlyToObjectiveWinConditionUpdateInfo*>(info)->objectivesUpdated;
        });
    }
    // At once, without waiting for matches or falls.
    void Remove(int row, int column) { Engine::DestroyNow(Tile(row, column)->Host()); }

    std::function<AbstractWinCondition*(Engine::SceneObject*)> make = [](Engine::SceneObject* board) {
        return MakeRedGoal(board, 3);
    };
    // A Ref turns false when its object is destroyed, so it doesn't dangle when a test tears down
    // the level.
    Engine::Ref<AbstractWinCondition> goal;
    int wins = 0, updates = 0, display = 0;
};

TEST_F(ConditionsTest, ThreeRedTilesGiveThreeUpdatesAndOneWin) {
    Play(
        "R G R G R\n"
        "G R G R G");
    Listen();
    goal->Pause(true);
    Remove(0, 0);
    goal->Pause(false);
    EXPECT_EQ(goal->GetObjectivesLeft(), 3);  // not while it is paused

    Remove(0, 1);  // green
    // Four red tiles are left and three are wanted. The fourth must bring neither another update
    // nor a second win.
    for (const BoardCoord place : {BoardCoord{0, 2}, {0, 4}, {1, 1}, {1, 3}}) Remove(place.row, place.col);
    EXPECT_EQ(updates, 3);
    EXPECT_EQ(display, -3);
    EXPECT_EQ(wins, 1);
    EXPECT_EQ(goal->GetObjectivesLeft(), 0);
}

TEST_F(ConditionsTest, ACombinedGoalNeedsItsRequiredPartsOnly) {
    Engine::Ref<DestroyTileWinCondition> green;
    make = [&](Engine::SceneObject* board) {
        auto* all = Engine::NewObject("All", board)->AddComponent<CombinedWinCondition>();
        MakeRedGoal(all->Host(), 2);
        green = MakeRedGoal(all->Host(), 1);
        green->TileColor = TileColorType::Green;
        // Nine blue tiles are wanted and the board has one, so the whole can be won only if the
        // optional part is left out.
        auto* blue = MakeRedGoal(all->Host(), 9);
        blue->TileColor = TileColorType::Blue;
        blue->isOptional = true;
        return all;
    };
    Play(
        "R G B\n"
        "G R G");
    Listen();
    // Counts the required parts, red and green, and not the three tiles that they want together.
    EXPECT_EQ(goal->GetObjectivesLeft(), 2);
    // The optional colour is named as well, and the order is that in which the parts were made.
    EXPECT_EQ(goal->GetWinConditionColors(),
              (std::vector{TileColorType::Red, TileColorType::Green, TileColorType::Blue}));
    // Receives the part that wants the tile.
    AbstractWinCondition* part = nullptr;
    EXPECT_TRUE(goal->ContainsTileOf(Normal, TileColorType::Green, part));
    EXPECT_EQ(part, green);
    // This completes green and leaves red with one to go; the red tile at 1,1 then completes the
    // whole.
    Remove(0, 0);
    Remove(0, 1);
    EXPECT_EQ(wins, 0);
    Remove(1, 1);
    EXPECT_EQ(wins, 1);
}

TEST_F(ConditionsTest, LeavingHalfWayRaisesNoProgress) {
    const std::string board =
        "R G R\n"
        "G R G";
    Play(std::vector{board, board});
    Listen();
    Remove(0, 0);
    EXPECT_EQ(updates, 0);  // the goal of the second board, which isn't played yet
    int elsewhere = 0;
    // Listen hears the second board's goal alone. The static event also covers the first board's,
    // which must keep quiet while its tiles are destroyed along with the level.
    AbstractWinCondition::OnConditionUpdatedStatic.Add(templates, [&](AbstractWinCondition*) { elsewhere++; });
    Engine::DestroyNow(logic->LevelData->Host());
    EXPECT_EQ(elsewhere, 0);
    EXPECT_EQ(wins, 0);
}

TEST_F(ConditionsTest, OnlyWhatLeavesByItselfIsDropped) {
    AddTemplate<RescueTile>('*', Types::TileType::DROPPER);
    make = [](Engine::SceneObject* board) {
        auto* drop = Engine::NewObject("Drop", board)->AddComponent<DropTileWinCondition>();
        drop->MinDrops = 1;
        return drop;
    };
    Play(
        "* G *\n"
        "G R G");
    Listen();
    // This tile is removed without IsSelfRemoved and doesn't count as a drop. The other one has
    // the flag set before it goes, and does.
    Remove(0, 0);
    EXPECT_EQ(wins, 0);
    static_cast<RescueTile*>(Tile(0, 2))->IsSelfRemoved = true;
    Remove(0, 2);
    EXPECT_EQ(display, -1);
    EXPECT_EQ(wins, 1);
}

TEST_F(ConditionsTest, LayersOfCellsCount) {
    AddCellTemplate<LayeredBoardPiece>("LayeredBoardPiece", BoardPieceType::LAYER)->SetHealth(3);
    cells[{0, 0}] = cells[{0, 1}] = "LayeredBoardPiece";
    make = [](Engine::SceneObject* board) {
        auto* layers = Engine::NewObject("Layers", board)->AddComponent<DestroyBoardPieceLayerWinCondition>();
        layers->boardPieceType = BoardPieceType::LAYER;
        layers->MinBoardPieceLayerToDestroy = 2;
        layers->layerNum = 1;  // only the last one
        return layers;
    };
    Play(
        "R G B\n"
        "G R G");
    Listen();
    // Each cell starts with health 3 and is hit twice, and only the second hit counts. The
    // objectives left read 2, 1 for the first column and 1, 0 for the second.
    for (int column = 0; column < 2; column++) {
        Cell(0, column)->Destroy(logic, false, false);
        EXPECT_EQ(goal->GetObjectivesLeft(), 2 - column);
        Cell(0, column)->Destroy(logic, false, false);
        EXPECT_EQ(goal->GetObjectivesLeft(), 1 - column);
    }
    EXPECT_EQ(wins, 1);
}

// Each goal is a copy of a template, wants two of something, and gets one, then the other.
struct GoalCase {
    // The class name as registered; Register::Find turns it into the type that is created.
    const char* goal;
    // JSON for the members of the template. The copy on the board isn't given it, so it depends on
    // InitWith to pass the values on.
    const char* settings;
    int display;  // by how much it is counted down

    // GoogleTest finds this by argument-dependent lookup. Without it a failing case would be shown
    // as the raw bytes of the struct.
    friend void PrintTo(const GoalCase& one, std::ostream* out) { *out << one.goal; }
};
class EveryGoal : public ConditionsTest, public testing::WithParamInterface<GoalCase> {};

TEST_P(EveryGoal, CountsToItsWin) {
    AddCellTemplate<LayeredBoardPiece>("LayeredBoardPiece", BoardPieceType::LAYER)->SetHealth(2);
    // The layered cells lie under the two rescue tiles, and each of those has a layered tile to
    // its right. One round of the loop below thus touches one of everything that a goal may count.
    cells[{0, 0}] = cells[{0, 3}] = "LayeredBoardPiece";
    auto* rescued = AddTemplate<RescueTile>('*', Types::TileType::DROPPER);
    // Two rescued tiles give the 100 points that the score goal wants, and one gives the half that
    // is checked after the first round.
    rescued->Host()->AddComponent<Score>()->score = 50;
    AddTemplate<LayeredTile>('#', Types::TileType::SPECIAL_BOX);
    make = [&](Engine::SceneObject* board) {
        const Engine::ClassInfo& type = *Engine::Register::Find(GetParam().goal);
        auto* original = static_cast<AbstractWinCondition*>(Engine::NewObject("Goal", templates)->AddComponent(type));
        Engine::Populate(Engine::SelfOf(original), type, Engine::ParseJson(GetParam().settings));
        // A template can't be named in the JSON settings, so goals that look for one get it here,
        // before InitWith copies the original.
        if (auto* like = dynamic_cast<DestroyTilePrefabWinCondition*>(original)) like->tilePrefab = rescued;
        auto* copy = static_cast<AbstractWinCondition*>(Engine::NewObject("Goal", board)->AddComponent(type));
        copy->InitWith(original);
        return copy;
    };
    Play("* # R * #");
    Listen();
    EXPECT_NE(goal->GetLevelType(Board()->LoseCondition()), "");
    EXPECT_NE(goal->GetWinCondTypeDescription() + goal->GetObjectiveString(), "");
    // A goal may have no target to point at, but one that it does name must stand on this board.
    if (const Match3BoardElement* target = goal->GetRandomElementTarget()) EXPECT_EQ(target->Board(), Board());
    for (const int column : {0, 3}) {
        // Checked at the start of both rounds: nothing may be won before play or after one of two.
        EXPECT_EQ(wins, 0);
        auto* tile = static_cast<RescueTile*>(Tile(0, column));
        ASSERT_TRUE(tile) << Picture();
        tile->IsSelfRemoved = true;
        // This goal is given a tile that has left the board before it is destroyed; for the others
        // it is destroyed where it stands.
        if (Engine::As<RemoveTilePrefabWinCondition>(goal)) tile->DetachFromBoard();
        tile->Destroy(nullptr);
        Tile(0, column + 1)->Destroy(nullptr);
        Engine::Game::Frames(1);
        // Half in each case: 1 of 2 tiles, 2 of 4 hits, or 50 of 100 points.
        if (column == 0) EXPECT_FLOAT_EQ(goal->CalculateObjectiveProgress(), 0.5f);
    }
    // At least one, because this test doesn't ask that a goal tells its win just once.
    EXPECT_GE(wins, 1);
    EXPECT_EQ(display, GetParam().display);
}

// The last number is minus the wanted amount for goals that report what they count. The two goals
// that look for a template win without reporting a number, hence 0.
INSTANTIATE_TEST_SUITE_P(
    ConditionsTest, EveryGoal,
    testing::Values(
        GoalCase{"RemoveTileWinCondition", R"({"TileType": "DROPPER", "MinTiles": 2})", -2},
        GoalCase{"HitWinCondition", R"({"TileType": "DROPPER", "MinTiles": 4})", -4},  // hit, then destroyed
        GoalCase{"DestroyTilePrefabWinCondition", R"({"MinTiles": 2})", 0},
        GoalCase{"RemoveTilePrefabWinCondition", R"({"MinTiles": 2})", 0},
        GoalCase{"DestroyTileLayerWinCondition", R"({"tileType": "SPECIAL_BOX", "MinTileLayersToDestroy": 2})", -2},
        GoalCase{"HitBoardPieceWinCondition", R"({"boardPieceType": "LAYER", "MinBoardPieceLayerToDestroy": 2})", -2},
        GoalCase{"ScoreWinCondition", R"({"MinScore": 100})", -100},
        GoalCase{"RescueWinCondition", R"({"MinRescues": 2})", -2}));

TEST_F(ConditionsTest, HitGoalsBeginWhereTheLevelSays) {
    Engine::Ref<HitBoardPieceWinCondition> layers;
    Engine::Ref<HitWinCondition> hits;
    options.undoMatches = true;
    make = [&](Engine::SceneObject* board) {
        auto* all = Engine::NewObject("All", board)->AddComponent<CombinedWinCondition>();
        hits = Engine::NewObject("Hits", all->Host())->AddComponent<HitWinCondition>();
        layers = Engine::NewObject("Layers", all->Host())->AddComponent<HitBoardPieceWinCondition>();
        // Set directly on the remaining count and not as a wanted number; the start of the level
        // must not overwrite it.
        layers->CurrentBoardPieceLayersLeft = 4;
        return all;
    };
    Play(
        "R R R\n"
        "G B Y");
    // MinTiles was left alone, so this is the goal's own starting value, untouched by the three
    // red tiles that undoMatches took apart.
    EXPECT_EQ(hits->GetObjectivesLeft(), 10) << "the match that was broken up before play";
    EXPECT_EQ(layers->GetObjectivesLeft(), 4);
}

TEST_F(ConditionsTest, ARescueLimitRunsOutButIsNoMoveLimit) {
    auto* limit = Engine::NewObject("Limit")->AddComponent<RescueLoseCondition>();
    int losses = 0;
    limit->OnLoseChecked.Add(limit, [&] { losses++; });
    limit->InitComponent();
    for (int move = 0; move < 4; move++) limit->NewMove();
    // The default limit is used up within these four moves, and moves beyond it must not tell the
    // loss again.
    EXPECT_EQ(losses, 1);
    // The bonus of extra moves refuses this limit, although it counts moves and can be set up from
    // a MoveLoseCondition, as the next test shows.
    EXPECT_FALSE(Engine::NewObject("Bonus")->AddComponent<ExtraMovesWinExtraAction>()->IsValid(limit));
    limit->DoWin();
    EXPECT_EQ(losses, 1);
}

TEST_F(ConditionsTest, LimitsAndCombinedGoalsTakeOverATemplate) {
    auto* moves = Engine::NewObject("Moves", templates)->AddComponent<MoveLoseCondition>();
    auto* rescue = Engine::NewObject("Rescue", templates)->AddComponent<RescueLoseCondition>();
    moves->MaxMoves = 7;
    // The two limits are of different classes; what they share is carried over.
    rescue->InitWith(moves);
    EXPECT_EQ(rescue->MaxMoves, 7);
    auto* time = Engine::NewObject("Time", templates)->AddComponent<TimeLoseCondition>();
    auto* clock = Engine::NewObject("Clock", templates)->AddComponent<TimeLoseCondition>();
    time->MaxTime = 45;
    clock->InitWith(time);
    EXPECT_EQ(clock->MaxTime, 45);

    auto* original = Engine::NewObject("Both", templates)->AddComponent<CombinedWinCondition>();
    auto* part = Engine::NewObject("Part", original->Host())->AddComponent<DestroyTileWinCondition>();
    part->MinTiles = 2;
    // The template never takes part in play, so its list is filled by hand. The combined goals
    // above have their parts as child objects only.
    original->Conditions().push_back(part);
    make = [&](Engine::SceneObject* board) {
        auto* copy = Engine::NewObject("Goal", board)->AddComponent<CombinedWinCondition>();
        copy->InitWith(original);
        return copy;
    };
    Play("R G B");
    Listen();
    Tile(0, 0)->Destroy(nullptr);
    Engine::Game::Frames(1);
    EXPECT_EQ(goal->CalculateObjectiveProgress(), 0) << "only whole parts count";
    Tile(0, 1)->Destroy(nullptr);
    Engine::Game::Frames(1);
    EXPECT_GE(wins, 1);
}

TEST_F(ConditionsTest, MovesRunOutOnceUntilMoreAreGranted) {
    Load(
        "R G\n"
        "G R");
    auto* moves = Board()->LoseCondition();
    std::string told;
    moves->OnNewMove.Add(moves, [&] { told += 'm'; });
    moves->OnLoseChecked.Add(moves, [&] { told += 'L'; });
    moves->UpdateCondition(2);
    // The second move uses up the limit and tells m, then L. The third still tells its m, but no
    // second L, and what is left stays at 0.
    for (int i = 0; i < 3; i++) moves->NewMove();
    EXPECT_EQ(told, "mmLm");
    EXPECT_EQ(moves->GetLoseCondLeft(), 0);
    // Sets both the maximum and what is left, and lets the loss be told once more: five further
    // moves add five m and an L.
    moves->UpdateCondition(5);
    EXPECT_EQ(moves->GetCurrentStatusString(), "Max Moves 5: 5");
    for (int i = 0; i < 5; i++) moves->NewMove();
    EXPECT_EQ(told, "mmLmmmmmmL");
}

TEST_F(ConditionsTest, TimeStandsStillInAPauseAndIsGivenAnew) {
    prepare = [](BoardData* board) {
        Engine::DestroyNow(board->LoseCondition()->Host());
        Engine::NewObject("Time", board->Host())->AddComponent<TimeLoseCondition>()->MaxTime = 3;
    };
    Play(
        "R G\n"
        "G R");
    auto* time = static_cast<TimeLoseCondition*>(Board()->LoseCondition());
    int losses = 0;
    time->OnLoseChecked.Add(time, [&] { losses++; });
    // Sixty frames are one second. The 600 paused frames must not count, so about 2 of the 3
    // seconds are left.
    Engine::Game::Frames(60);
    time->Pause(true);
    Engine::Game::Frames(600);
    time->Pause(false);
    EXPECT_NEAR(time->TimeLeft(), 2, 0.1f);
    Engine::Game::Frames(60 * 3 + 10);
    EXPECT_EQ(losses, 1);

    logic->OnRestartGame();
    time->Pause(false);
    time->UpdateCondition(0);  // what a bought continue grants
    // Granting 0 doesn't leave the clock at zero; it starts again from MaxTime.
    EXPECT_EQ(time->GetLoseCondLeft(), 3);
    // One second into the new time there is no second loss yet. It comes when the new three
    // seconds have run out.
    Engine::Game::Frames(60);
    EXPECT_EQ(losses, 1);
    Engine::Game::Frames(60 * 3 + 10);
    EXPECT_EQ(losses, 2);
}

TEST_F(ConditionsTest, ALevelThatIsStartedAgainAndAgainGetsEasier) {
    Load(std::vector<std::string>(2, "R G B Y\nG R Y B"));
    auto* easing = Engine::NewObject("Easing")->AddComponent<DynamicDifficultyController>();
    easing->SetData(Engine::CreateAsset<DynamicDiffucultyData>());
    easing->data->DynamicDifficultyEnabled = true;
    easing->data->defaultMaxSeverity = 0.3f;
    easing->Initialize(false);
    // The retries are kept in the settings under this key; a count from an earlier run would start
    // the easing too soon.
    Engine::Settings::Delete("RetriesLevelInfo0");
    // The share of red, the colour of the goal, among 2000 drawn tiles. Four colours make it 0.25,
    // with a standard deviation of about 0.01, so the tolerance of 0.04 leaves room for chance.
    const auto shareOfGoal = [&] {
        int wanted = 0;
        for (int draw = 0; draw < 2000; draw++) {
            const char letter = LetterOf(Board()->Provider()->GetRandomTilePrefab());
            EXPECT_TRUE(std::string_view("RGBY").find(letter) != std::string_view::npos) << "not of this level";
            wanted += letter == 'R';
        }
        return wanted / 2000.0;
    };

    for (int start = 0; start < 3; start++) logic->OnStartGame();
    EXPECT_FALSE(easing->IsActive());
    EXPECT_NEAR(shareOfGoal(), 0.25, 0.04);
    // Thirteen more starts make 16. The first one is no retry, which gives the 15 retries checked
    // below.
    for (int start = 3; start < 16; start++) logic->OnStartGame();
    // At 15 retries half of the largest severity applies: 0.25 + 0.15 = 0.40.
    EXPECT_NEAR(shareOfGoal(), 0.25 + 0.3 / 2, 0.04);

    WinExtraAction::OnStartWinExtraAction(nullptr);
    Remove(0, 1);
    EXPECT_NEAR(shareOfGoal(), 0.25, 0.04) << "the bonus phase is not eased";

    // Kept before the switch, because Board() gives the new board afterwards and OnChangeBoard
    // wants both.
    BoardData* first = Board();
    logic->SetCurrentBoardData(logic->LevelData->BoardDatas().back());
    logic->OnChangeBoard(first, Board());
    EXPECT_NEAR(shareOfGoal(), 0.25 + 0.3 / 2, 0.04) << "a later board is";
    EXPECT_EQ(easing->GetLevelRetries()->nRetries, 15) << "and is no new start";

    easing->AddLevelRetry(99);
    EXPECT_EQ(easing->GetLevelRetries(99)->nRetries, 0);  // another level begins anew
    // A listed level gets no configuration and so no easing.
    easing->data->levelsBlackList = {99};
    EXPECT_FALSE(easing->data->GetConfig(99));
}

}  // namespace
}  // namespace Gemvale::Core

#include "TestBoard.h"
#include "content/objectives/QP_DestroyHoneyBoardPieceWinCondition.h"
#include "content/tiles/LinkedBlockerTile.h"
#include "content/tiles/QP_HoneyTiles.h"
#include "content/views/LinkedBlockerRenderer.h"
#include "elements/effects/LineDestroyElementEffect.h"
#include "engine/content/Resources.h"

namespace Gemvale::Core {
namespace {

using Engine::Game::Frames;

// Boards with the game's own things in the way, as they are authored.
class BlockersTest : public TestBoard {
protected:
    void SetUp() override {
        TestBoard::SetUp();
        AddShippedTiles({{'#', "Crate"},
                         {'o', "LinkedBlocker"},
                         {'v', "GravityBlocker"},
                         {'H', "HoneyTile"},
                         {'r', "TileBlockerRed"},
                         {'?', "TileBlocker"}});
        auto* honey = Engine::Load<Match3BoardPiece>("Gemvale/Prefabs/BoardPieces/QP_HoneyBoardPiece");
        ASSERT_TRUE(honey);
        cellTemplates.push_back(honey->Host());
    }

    static RuleEntry& Entry(BoardData* board, BoardCoord place) {
        return board->At(place)->initialTileSpawnRule->ruleEntries.front();
    }

    // Links of chains, each as its chain, its place in it and whether it is locked.
    void Chain(std::map<BoardCoord, std::array<int, 3>> links) {
        prepare = [links = std::move(links)](BoardData* board) {
            Engine::Instantiate(Engine::Load<LinkedBlockerController>("Controllers/LinkedBlockerController"),
                                board->Host());
            for (const auto& [place, values] : links) {
                const char* names[] = {"group", "orderInGroup", "isBlocked"};
                for (int i = 0; i < 3; i++) {
                    Data::PropertyData property;
                    property.name = names[i];
                    property.context = Data::PropertyContext::AUTO_GENERADED;
                    i == 2 ? property.SetBoolValue(values[i] != 0) : property.SetIntValue(values[i]);
                    Entry(board, place).propertiesData.properties.push_back(property);
                }
            }
        };
    }
};

TEST_F(BlockersTest, AChainBreaksOutwardFromItsFirstBrokenLink) {
    Chain({{{0, 0}, {1, 1, 0}},
           {{0, 1}, {1, 2, 1}},
           {{0, 2}, {1, 3, 0}},
           {{0, 3}, {1, 4, 0}},
           {{0, 4}, {1, 5, 0}},
           {{1, 0}, {2, 1, 0}},
           {{1, 1}, {2, 2, 0}}});
    Play(
        "o o o o o\n"
        "o o R G B");
    std::vector<Engine::Ref<DefaultTile>> links;
    for (int column = 0; column < 5; column++) links.emplace_back(Tile(0, column));
    links[4]->SetHealth(3);
    EXPECT_FALSE(links[1]->Destroy(links[2])) << "locked";
    ASSERT_TRUE(links[2]->Destroy(Tile(1, 2)));

    std::vector<int> brokenAfter(5, -1);
    for (int frame = 0; frame < 30; frame++) {
        for (int i = 0; i < 5; i++) {
            if (brokenAfter[i] < 0 && (!links[i] || links[i]->IsDestroying())) brokenAfter[i] = frame;
        }
        Frames(1);
    }
    EXPECT_EQ(brokenAfter[2], 0);
    for (int distance : {1, 2}) {
        EXPECT_NEAR(brokenAfter[2 - distance], 6 * distance, 2);
        EXPECT_EQ(brokenAfter[2 + distance], brokenAfter[2 - distance]);
    }
    Rest();
    EXPECT_EQ(Picture(),
              "_ _ _ _ _\n"
              "o o R G B");
}

TEST_F(BlockersTest, LinksAreTurnedTowardsTheirNeighbours) {
    Chain({{{0, 0}, {1, 1, 0}}, {{1, 0}, {1, 2, 0}}, {{2, 0}, {1, 3, 0}}, {{2, 1}, {1, 4, 0}}});
    Play(
        "o R\n"
        "o G\n"
        "o o");
    const auto shown = [this](int row, int column) {
        const auto* view = Tile(row, column)->view->Host()->Child(0);
        for (const Engine::SceneObject* variant : view->Children()) {
            if (variant->ActiveSelf()) return variant;
        }
        return static_cast<const Engine::SceneObject*>(nullptr);
    };
    const auto angle = [&](int row, int column) { return std::round(shown(row, column)->Child(0)->LocalEuler().z); };
    EXPECT_EQ(shown(0, 0)->NameText(), "End");
    EXPECT_EQ(angle(0, 0), 0);
    EXPECT_EQ(shown(1, 0)->NameText().substr(0, 7), "Upright");
    EXPECT_EQ(shown(2, 0)->NameText(), "Corner");
    EXPECT_EQ(angle(2, 0), 0);
    EXPECT_EQ(std::fmod(angle(2, 1) + 360, 360), 270);
}

TEST_F(BlockersTest, MatchesBesideThemAndEffectsWearCratesAndSuitcases) {
    prepare = [](BoardData* board) {
        Entry(board, {0, 1}).health = 3;
        Entry(board, {0, 2}).health = 2;
    };
    Play(
        "G # v B\n"
        "R R B R\n"
        "B G R G");
    const Engine::Ref<DefaultTile> crate = Tile(0, 1), suitcase = Tile(0, 2);
    const auto* layers = crate->view->Host()->Child(0)->Child(0);
    const auto shown = [&] {
        return std::count_if(layers->Children().begin(), layers->Children().end(),
                             [](auto* one) { return one->ActiveSelf(); });
    };
    EXPECT_EQ(shown(), 3);
    ASSERT_TRUE(Swap({1, 2}, TileMoveDirection::Bottom));
    Rest();
    EXPECT_EQ(crate->Health(), 2);
    EXPECT_EQ(shown(), 2);
    EXPECT_EQ(suitcase->Health(), 1);
    EXPECT_EQ(Picture(),
              "_ # _ _\n"
              "G _ v B\n"
              "B G B G")
        << "only the suitcase falls";

    auto* effect = Engine::NewObject("Effect")->AddComponent<LineDestroyElementEffect>();
    for (int health : {1, 0}) {
        EXPECT_EQ(crate->Destroy(effect), health == 0);
        EXPECT_EQ(crate->Health(), health);
    }
    Rest();
    EXPECT_FALSE(crate);
}

TEST_F(BlockersTest, ACoveredTileIsMatchedFreeAndStays) {
    prepare = [](BoardData* board) { Entry(board, {1, 1}).health = 2; };
    Play(
        "G # B\n"
        "R r G\n"
        "B G R\n"
        "G B ?");
    const Engine::Ref<DefaultTile> covered = Tile(1, 1), crate = Tile(0, 1);
    EXPECT_TRUE(Tile(3, 2)->TileColor() != TileColorType::None);
    EXPECT_FALSE(Swap({1, 1}, TileMoveDirection::Bottom));
    EXPECT_FALSE(covered->CanBeCombined());

    ASSERT_TRUE(Swap({1, 2}, TileMoveDirection::Bottom));
    Frames(40);
    ASSERT_TRUE(covered);
    EXPECT_EQ(covered->Health(), 1);
    Rest();
    covered->Destroy(Tile(3, 0));
    EXPECT_GT(logic->CanWinLoseChecked(), 0);
    const DefaultTile* freed = Tile(1, 1);
    EXPECT_NE(freed, covered);
    EXPECT_EQ(LetterOf(freed), 'R');
    Rest();
    Frames(60);
    EXPECT_FALSE(covered);
    EXPECT_EQ(logic->CanWinLoseChecked(), 0);
    EXPECT_TRUE(crate) << "nothing has gone beside it";
}

TEST_F(BlockersTest, ABrokenPotPoursHoneyThatGoesWithTheTilesOnIt) {
    Engine::Ref<QP_DestroyHoneyBoardPieceWinCondition> goal;
    for (int row = 0; row < 5; row++) {
        for (int column = 0; column < 4; column++) cells[{row, column}] = "QP_HoneyBoardPiece";
    }
    prepare = [&](BoardData* board) {
        Entry(board, {2, 2}).health = 2;
        Engine::SceneObject* place = board->GetInChildren<TestGoal>(true)->Host();
        Engine::DestroyNow(place->Get<TestGoal>());
        goal = place->AddComponent<QP_DestroyHoneyBoardPieceWinCondition>();
        goal->minHoneyDestroyed = 3;
    };
    Play(
        "R G B R G\n"
        "G B R G B\n"
        "B R H B R\n"
        "R G B R G\n"
        "G B R G B");
    QP_HoneyBoardPieceObjectiveDestroyerRule rule;
    rule.boardPieceType = BoardPieceType::HONEY;
    EXPECT_FALSE(rule.IsValidBoardPiece(Cell(0, 0)));
    EXPECT_TRUE(rule.IsValidBoardPiece(Cell(2, 2)));
    EXPECT_EQ(goal->GetAllHoneyTilesOnboard(), TileList{Tile(2, 2)});

    auto* effect = Engine::NewObject("Effect")->AddComponent<LineDestroyElementEffect>();
    for (int hit = 0; hit < 2; hit++) Tile(2, 2)->Destroy(effect);
    Rest();
    Frames(120);
    for (int row = 0; row < 5; row++) {
        for (int column = 0; column < 4; column++) {
            const int distance = std::abs(row - 2) + std::abs(column - 2);
            EXPECT_EQ(Cell(row, column)->Health(), distance <= 2 ? 2 : 1) << row << "," << column;
        }
    }
    EXPECT_EQ(goal->GetObjectivesLeft(), 3);

    // What is destroyed on a clear cell takes nothing along; an effect reaches honey that no tile protects.
    for (const BoardCoord place : {BoardCoord{0, 0}, {4, 2}, {3, 2}}) Tile(place.row, place.col)->Destroy(effect);
    EXPECT_EQ(goal->GetObjectivesLeft(), 1);
    Rest();
    Match3BoardPiece* bare = Cell(0, 2);
    ASSERT_FALSE(bare->Tile());
    Cell(2, 1)->ElementAffectedBy(effect);
    EXPECT_FALSE(goal->isCompleted);
    bare->ElementAffectedBy(effect);
    EXPECT_TRUE(goal->isCompleted);
    EXPECT_EQ(bare->Health(), 1);
}

}  // namespace
}  // namespace Gemvale::Core

#include "TestBoard.h"
#include "content/objectives/FourColorsWinCondition.h"
#include "content/objectives/QP_DropTileWinCondition.h"
#include "content/tiles/QP_ColorAccumulatorController.h"
#include "content/tiles/QP_ColorAccumulatorTile.h"
#include "content/tiles/QP_DefaultBoardPiece.h"
#include "content/tiles/QP_FourColorsTile.h"
#include "content/tiles/QP_TileDrop.h"
#include "content/tiles/QP_TileWineBox.h"
#include "content/tiles/QP_TileWineBoxController.h"
#include "content/views/QP_ColorAccumulatorRenderer.h"
#include "elements/effects/LineDestroyElementEffect.h"
#include "elements/powerups/DestroyTilePowerUp.h"
#include "engine/content/Resources.h"
#include "engine/drawing/SpriteRenderer.h"

namespace Gemvale::Core {
namespace {

using Engine::Game::Frames;

// Boards with the game's own things to collect, as they are authored.
class CollectiblesTest : public TestBoard {
protected:
    void SetUp() override {
        TestBoard::SetUp();
        AddShippedTiles({{'S', "Sack"},
                         {'x', "WineBox"},
                         {'i', "WineBottle"},
                         {'d', "DropItem"},
                         {'Z', "FourColors"},
                         {'Q', "Barrel"}});
        // The plain tiles of the fixture are not the game's own, which sacks ask for.
        for (auto& [letter, tile] : tileTemplates) {
            if (tile->TileType() != Types::TileType::NORMAL) continue;
            tile = Engine::Load<DefaultTile>("Gemvale/Prefabs/Tiles/Tile" + Engine::NameOf(tile->TileColor()));
        }
    }

    template <class T>
    static T* AddController(BoardData* board, const char* name) {
        return Engine::Instantiate(Engine::Load<T>("Controllers/" + std::string(name)), board->Host());
    }

    template <class T>
    static T* ReplaceGoal(BoardData* board) {
        Engine::SceneObject* place = board->GetInChildren<TestGoal>(true)->Host();
        Engine::DestroyNow(place->Get<TestGoal>());
        return place->AddComponent<T>();
    }

    template <class T = DefaultTile>
    std::vector<Engine::Ref<T>> All(char letter) const {
        std::vector<Engine::Ref<T>> found;
        Board()->ApplyActionToAll([&](Match3BoardPiece* cell) {
            if (cell && LetterOf(cell) == letter) found.push_back(static_cast<T*>(cell->Tile()));
        });
        return found;
    }

    static void MakeSackRed(Match3BoardPiece* cell) {
        Data::PropertyData color;
        color.name = "currentColor";
        color.context = Data::PropertyContext::AUTO_GENERADED;
        color.SetIntValue(int(TileColorType::Red));
        cell->initialTileSpawnRule->ruleEntries.front().propertiesData.properties.push_back(color);
    }

    static void Break(DefaultTile* tile) { tile->Destroy(tile); }
};

TEST_F(CollectiblesTest, TheSecondSackOfAColourWaitsUntilTheFirstIsFull) {
    Engine::Ref<QP_ColorAccumulatorController> controller;
    prepare = [&](BoardData* board) {
        controller = AddController<QP_ColorAccumulatorController>(board, "QP_ColorAccumulatorController");
        for (const BoardCoord place : {BoardCoord{0, 0}, BoardCoord{2, 5}}) {
            Match3BoardPiece* cell = board->At(place);
            controller->boardPieces.push_back(cell);
            MakeSackRed(cell);
            cell->initialTileSpawnRule->ruleEntries.front().health = 3;
        }
    };
    Play(
        "S B R G R Y\n"
        "G Y G R B G\n"
        "B G R Y R S");
    const auto sacks = All<QP_ColorAccumulatorTile>('S');
    const auto reds = All('R');
    Frames(60);
    const auto isActive = [&](int sack) {
        const auto& active = controller->GetActiveAccumulators();
        return std::find(active.begin(), active.end(), sacks[sack]) != active.end();
    };

    for (int i = 0; i < 3; i++) Break(reds[i]);
    EXPECT_TRUE(isActive(0));
    EXPECT_FALSE(isActive(1));
    Break(reds[3]);  // the first is full, though nothing has reached it yet
    EXPECT_TRUE(isActive(1));
    EXPECT_EQ(sacks[0]->Health(), 3);
    EXPECT_EQ(logic->CanWinLoseChecked(), 4);

    Rest();
    Frames(120);
    Rest();
    EXPECT_FALSE(sacks[0]);
    ASSERT_TRUE(sacks[1]);
    EXPECT_EQ(sacks[1]->Health(), 2);
    EXPECT_EQ(logic->CanWinLoseChecked(), 0);
    EXPECT_FALSE(sacks[1]->Destroy(reds[4]));
    EXPECT_EQ(sacks[1]->Health(), 2);

    auto* view = Engine::As<QP_ColorAccumulatorRenderer>(sacks[1]->view);
    const auto shown = [view] { return view->GetAllInChildren<Engine::SpriteRenderer>().size(); };
    const std::size_t before = shown();
    view->SetupElements(3, 1);
    EXPECT_EQ(shown(), before + 2) << "a sack that starts part full shows it";
}

TEST_F(CollectiblesTest, ASackThatTakesACaptiveLeavesItsCageClosed) {
    cellTemplates.emplace_back(Engine::LoadTemplate("Gemvale/Prefabs/BoardPieces/JailBoardPiece"));
    cells[{1, 1}] = "JailBoardPiece";
    prepare = [](BoardData* board) {
        auto* sacks = AddController<QP_ColorAccumulatorController>(board, "QP_ColorAccumulatorController");
        sacks->boardPieces = {board->At(0, 0)};
        MakeSackRed(board->At(0, 0));
        board->At(1, 1)->SetHealth(3);
    };
    Play("S G B\nG R Y\nB Y G");
    Frames(60);
    Break(Tile(1, 1));
    Frames(60);
    Rest();
    EXPECT_EQ(Picture(), "S G B\nG _ Y\nB Y G");
    EXPECT_EQ(Cell(1, 1)->Health(), 2);
    EXPECT_FALSE(Cell(1, 1)->AllowTileFalling());
}

TEST_F(CollectiblesTest, ThreeBottlesBreakABoxAndTheNextOpens) {
    Engine::Ref<QP_TileWineBoxController> controller;
    prepare = [&](BoardData* board) {
        controller = AddController<QP_TileWineBoxController>(board, "QP_TileWineBoxController");
    };
    Play(
        "i G i B i R i\n"
        "B i G i R i G\n"
        "x R B G Y B x");
    const auto boxes = All<QP_TileWineBox>('x');
    const auto bottles = All('i');
    Frames(60);
    EXPECT_FALSE(controller->ActiveBox());  // until the first bottle, but not for ever
    Frames(90);
    EXPECT_EQ(controller->ActiveBox(), boxes[0]);

    for (int i = 0; i < 3; i++) Break(bottles[i]);
    EXPECT_EQ(boxes[0]->RemainingBottles(), 0);
    EXPECT_EQ(boxes[0]->Health(), 3);
    Break(bottles[3]);  // faster than they fly
    EXPECT_EQ(controller->ActiveBox(), boxes[1]);
    Frames(180);
    EXPECT_FALSE(boxes[0]);
    EXPECT_EQ(boxes[1]->Health(), 2);

    for (int i = 4; i < 7; i++) Break(bottles[i]);  // one more than there is room for
    EXPECT_EQ(boxes[1]->RemainingBottles(), 0);
    EXPECT_GT(logic->CanWinLoseChecked(), 0);
    Frames(180);
    EXPECT_FALSE(boxes[1]);
    EXPECT_EQ(logic->CanWinLoseChecked(), 0);
}

TEST_F(CollectiblesTest, OnlyAKeyThatLeavesThroughAnExitCounts) {
    cellTemplates.push_back(Engine::Load<Engine::SceneObject>("Gemvale/Prefabs/BoardPieces/QP_DefaultBoardPiece"));
    for (int column = 0; column < 3; column++) cells[{2, column}] = "QP_DefaultBoardPiece";
    Engine::Ref<QP_DropTileWinCondition> goal;
    prepare = [&](BoardData* board) {
        goal = ReplaceGoal<QP_DropTileWinCondition>(board);
        goal->MinDrops = 2;
        for (int column = 0; column < 3; column++)
            static_cast<QP_DefaultBoardPiece*>(board->At(2, column))->DropperActive = true;
    };
    Play(
        "B G d R\n"
        "d d G R\n"
        "G B R d");
    const auto keys = All<QP_TileDrop>('d');
    keys[1]->SetIsDestructible(true);
    Break(keys[1]);
    Rest();
    EXPECT_EQ(goal->GetObjectivesLeft(), 2);

    // An effect that holds it for a moment doesn't keep it on the board.
    Break(Tile(2, 1));
    Engine::SceneObject* holder = Engine::NewObject("Effect");
    keys[2]->Retain(holder, false);
    Frames(90);
    EXPECT_TRUE(keys[2]);
    keys[2]->Release(holder);
    Rest();
    EXPECT_FALSE(keys[2]);
    EXPECT_EQ(goal->GetObjectivesLeft(), 1);

    EXPECT_TRUE(Swap({2, 3}, TileMoveDirection::Left));
    Rest();
    EXPECT_FALSE(keys[3]) << "also one that the player puts there";
}

TEST_F(CollectiblesTest, AWindowLosesOneColourAtATimeAndGoesWithTheLast) {
    Engine::Ref<FourColorsWinCondition> goal;
    prepare = [&](BoardData* board) { goal = ReplaceGoal<FourColorsWinCondition>(board); };
    Play(
        "Z R G K\n"
        "B Y K G\n"
        "K K B R");
    Engine::Ref<QP_FourColorsTile> window = Board()->GetInChildren<QP_FourColorsTile>();
    ASSERT_TRUE(window);
    ASSERT_EQ(window->slaves.size(), 4u);
    EXPECT_EQ(Tile(1, 1), window->slaves[3]);

    ASSERT_TRUE(Swap({1, 2}, TileMoveDirection::Bottom));
    Rest();
    EXPECT_EQ(window->colors, (std::vector{TileColorType::Blue, TileColorType::Yellow, TileColorType::Red}));

    // A line that crosses two of its cells takes one colour; two blows of a hammer take two.
    auto* line = Engine::NewObject("Line")->AddComponent<LineDestroyElementEffect>();
    for (int cell : {2, 3}) {
        window->slaves[cell]->Retain(line, false);
        window->slaves[cell]->Destroy(line);
        window->slaves[cell]->Release(line);
    }
    EXPECT_EQ(window->colors.size(), 2u);
    auto* hammer = Engine::NewObject("Hammer")->AddComponent<DestroyTilePowerUp>();
    EXPECT_TRUE(window->CanBeTargeted(hammer));
    window->slaves[0]->Destroy(hammer);
    EXPECT_EQ(window->colors.size(), 1u);
    EXPECT_EQ(goal->GetObjectivesLeft(), 1);
    window->slaves[0]->Destroy(hammer);
    EXPECT_EQ(goal->GetObjectivesLeft(), 0);
    Frames(90);
    EXPECT_FALSE(window);
    EXPECT_FALSE(Tile(0, 0));
    EXPECT_FALSE(Tile(1, 1));
}

TEST_F(CollectiblesTest, ABarrelLeavesTheSpecialTileThatWasInIt) {
    tileTemplates.emplace_back('%', Engine::Load<DefaultTile>("Gemvale/Prefabs/Tiles/SpecialColorBomb"));
    prepare = [](BoardData* board) {
        RuleEntry& entry = board->At(1, 1)->initialTileSpawnRule->ruleEntries.front();
        Data::PropertyData special;
        special.name = "spawnType";
        special.context = Data::PropertyContext::AUTO_GENERADED;
        special.SetIntValue(int(TileType::SPECIAL_BOMB_COLOR));
        entry.propertiesData.properties.push_back(special);
        entry.health = 2;
    };
    Play(
        "R G B\n"
        "G Q Y\n"
        "B R G");
    Break(Tile(1, 1));
    Rest();
    EXPECT_EQ(LetterOf(Cell(1, 1)), 'Q');
    Break(Tile(1, 1));
    Rest();
    Frames(60);
    EXPECT_EQ(LetterOf(Cell(1, 1)), '%');
}

}  // namespace
}  // namespace Gemvale::Core

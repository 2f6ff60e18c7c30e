#include <nlohmann/json.hpp>
#include <set>

#include "board/conditions/CombinedWinCondition.h"
#include "board/grid/BoardData.h"
#include "board/level/Match3BoardGameLogic.h"
#include "board/level/StabilityChecker.h"
#include "content/objectives/QP_DropTileWinCondition.h"
#include "content/tiles/QP_TileWineBox.h"
#include "content/tiles/QP_TileWineBoxController.h"
#include "content/views/BoardDepthShade.h"
#include "content/views/QP_TileWineRenderers.h"
#include "elements/DefaultTile.h"
#include "elements/Match3BoardPiece.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "flow/scenes/level/GameFSM.h"
#include "flow/uikit/ObjectiveDisplayer.h"
#include "players/PlayedGame.h"
#include "services/ServicesTest.h"
#include "services/state/Savegame.h"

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

TEST_F(LevelsTest, TheBoardsOfALevelLieApart) {
    for (const std::string& path : Engine::Resources::List("Levels")) {
        if (!path.starts_with("Levels/Level_")) continue;
        const Engine::Json boards = Engine::ParseJson(Engine::Load<Engine::TextAsset>(path)->text)["bs"];
        for (std::size_t i = 1; i < boards.size(); i++) EXPECT_NE(boards[i]["p"], boards[i - 1]["p"]) << path;
    }
}

TEST_F(LevelsTest, ATableThatAllowsNoTileSaysSoOnceAndComesToRest) {
    Engine::Json level = Engine::ParseJson(Engine::Load<Engine::TextAsset>("Levels/Level_3")->text);
    for (Engine::Json& row : level["bs"][0]["td"]) row["mib"] = row["mit"] = 0;
    for (Engine::Json& cell : level["bs"][0]["bp"]) {
        cell.erase("isr");  // any tile, then
        if (cell.contains("tsr")) cell["tsr"]["sr"][0]["re"][0]["rt"] = true;
    }
    WriteContent("Levels/Level_99.json", level.dump());
    Savegame::Current().SetNextLevel(99);
    Engine::LoadScene("Game");
    Engine::Game::RunFor(20);
    EXPECT_TRUE(log.Contains("No tile of the board's table may be spawned"));
    EXPECT_EQ(log.Errors(), 1);
    EXPECT_TRUE(StabilityChecker::Instance()->IsStable());
}

TEST_F(LevelsTest, HitsOnCratesAndMossAreGoalsThatTheDisplayFollows) {
    for (const int level : {19, 29}) {
        PlayedGame game;
        game.limit = 99;
        game.between = [] {
            const auto* logic = Match3BoardGameLogic::Instance();
            if (!logic->IsReady() || logic->CanWinLoseChecked() > 0) return true;
            // The first goal of either is the one that counts hits.
            AbstractWinCondition* goal =
                Engine::As<CombinedWinCondition>(logic->CurrentWinCondition())->Conditions().front();
            const auto* shown = GameFSM::Instance()->gameUI->GetInChildren<ObjectiveDisplayerItem>();
            if (shown) EXPECT_EQ(shown->Count(), std::max(goal->GetObjectivesLeft(), 0));
            return !HasFailure();
        };
        game.Play(level, 1);
        EXPECT_EQ(game.result, PlayedGame::Won) << level;
        EXPECT_GT(game.moves, 0) << level;
    }
    EXPECT_EQ(log.Errors(), 0);
}

TEST_F(LevelsTest, WhatLiesBelowTheViewIsDarkAndOutOfReach) {
    std::set<int> bottomRows;
    bool wasDark = false, isDark = false;
    PlayedGame game;
    game.between = [&] {
        const auto* logic = Match3BoardGameLogic::Instance();
        if (!logic->IsReady() || logic->IsLevelWon() || !StabilityChecker::Instance()->IsStable()) return true;
        const BoardData* board = logic->CurrentBoardData();
        const int row = board->BottomRow();
        bottomRows.insert(row);
        isDark = board->GetController<BoardDepthShade>()->shade->Enabled();
        wasDark |= isDark;
        for (int column = 0; row + 1 < board->NumRows() && column < board->NumColumns(); column++) {
            const DefaultTile* tile = board->At(row, column)->Tile();
            EXPECT_FALSE(tile && tile->CanMoveAt(board->At(row + 1, column))) << row << ", " << column;
        }
        return !HasFailure();
    };
    game.Play(21, 1);
    EXPECT_EQ(game.result, PlayedGame::Won);
    EXPECT_GT(bottomRows.size(), 3u);
    EXPECT_TRUE(wasDark);
    EXPECT_FALSE(isDark);
}

// Not even for somebody who takes any match: nothing holds the view up, and the tiles last.
TEST_F(LevelsTest, TheCellarHasNoDeadEnd) {
    for (int seed = 1; seed <= 8; seed++) {
        PlayedGame game;
        game.limit = 99;
        game.isPlain = true;
        game.waitsForBonus = false;
        game.Play(21, seed);
        EXPECT_EQ(game.result, PlayedGame::Won) << "seed " << seed;
    }
}

TEST_F(LevelsTest, GoalsKnowTheirBoard) {
    const auto start = [](int level) {
        PlayedGame game;
        game.between = [] { return !Match3BoardGameLogic::Instance()->IsReady(); };
        game.Play(level, 1);
        return BoardData::Current();
    };
    auto* keys = start(8)->GetInChildren<QP_DropTileWinCondition>();
    EXPECT_TRUE(keys->GetSpawnersCoords().empty()) << "all its keys are there from the start";
    EXPECT_FALSE(keys->GetExistingTiles().empty());
    EXPECT_TRUE(Match3BoardGameLogic::Instance()->CurrentWinCondition()->GetRandomElementTarget());
    EXPECT_FALSE(start(22)->GetInChildren<QP_DropTileWinCondition>()->GetSpawnersCoords().empty());

    BoardData* cellar = start(14);
    EXPECT_TRUE(cellar->GetController<QP_TileWineBoxController>()->ShouldSpawnMoreNonWCTiles());
    auto* bottle = Engine::NewObject("Bottle")->AddComponent<QP_TileWineBottleRenderer>();
    bool hasArrived = false;
    bottle->FlyToBox({3, 4, 0}, [&] { hasArrived = true; });
    Engine::Game::RunFor(2);
    EXPECT_TRUE(hasArrived);
}

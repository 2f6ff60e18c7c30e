// What special tiles do when they go off.
#include <gtest/gtest.h>

#include <set>

#include <set>

#include "TestBoard.h"
#include "elements/Match3BoardPieceWall.h"
#include "elements/effects/CrossDestroyElementEffect.h"
#include "elements/effects/InstanceEffectsElementEffect.h"
#include "elements/effects/LineDestroyElementEffect.h"
#include "elements/effects/SpawnByColorElementEffect.h"
#include "elements/effects/SquareDestroyElementEffect.h"
#include "elements/effects/TargetDestroyElementEffect.h"
#include "elements/effects/TargetTravellerElementEffect.h"
#include "elements/tiles/BoxTile.h"
#include "elements/tiles/ComboTiles.h"
#include "elements/tiles/SizedTile.h"
#include "elements/views/EffectViews.h"
#include "engine/Time.h"
#include "matching/WallsController.h"

namespace Gemvale::Core {
namespace {

using Type = Types::TileType;

class Effects : public TestBoard {
protected:
    void SetUp() override {
        TestBoard::SetUp();
        row = AddEffect<LineDestroyElementEffect>();
        row->destroyRow = true;
        column = AddEffect<LineDestroyElementEffect>();
        cross = AddEffect<CrossDestroyElementEffect>();
        square = AddEffect<SquareDestroyElementEffect>();
        colour = AddEffect<DestroyByColorElementEffect>();
        target = AddEffect<TargetDestroyElementEffect>();
        target->targetTravellerPrefab =
            Engine::NewObject("Traveller", templates)->AddComponent<TargetTravellerElementEffect>()->Host();

        AddTemplate<DestroyLineTile>('-', Type::SPECIAL_ROW)->destroyEffectPrefab = row->Host();
        AddTemplate<DestroyLineTile>('|', Type::SPECIAL_COLUMN)->destroyEffectPrefab = column->Host();
        AddTemplate<DestroyLineTile>('+', Type::SPECIAL_2XROW_COL)->destroyEffectPrefab = cross->Host();
        AddTemplate<DestroyTilesByColor>('*', Type::SPECIAL_BOMB_COLOR)->destroyEffectPrefab = colour->Host();
        AddTemplate<DestroyTargetTile>('>', Type::SPECIAL_AIRPLANE)->destroyEffectPrefab = target->Host();
        auto* bomb = AddTemplate<BombTile>('o', Type::SPECIAL_BOMB);
        bomb->destroyEffectPrefab = square->Host();
        bomb->expansiveRadiusArea = 1;
    }

    template <class T>
    T* AddEffect() {
        auto* effect = Engine::NewObject(Engine::ClassOf<T>().shortName, templates)->template AddComponent<T>();
        effect->expansiveRatio = 1;
        return effect;
    }

    // What goes in each step, as "0.6 RG, 0.9 B", counted from the moment when the first one goes.
    void Watch() {
        Match3BoardElement::OnStartElementDestroy.Add(logic, [this](Match3BoardElement* element) {
            const auto* tile = Engine::As<DefaultTile>(element);
            if (!tile) return;
            if (steps.empty()) start = Engine::Time::Now();
            steps[int(std::lround((Engine::Time::Now() - start) * 10))] += LetterOf(tile);
        });
    }
    std::string Steps() const {
        std::string text;
        for (const auto& [time, gone] : steps) {
            if (!text.empty()) text += ", ";
            text += std::to_string(time / 10) + "." + std::to_string(time % 10) + " " + gone;
        }
        return text;
    }

    void ExpectNothingHeld() {
        EXPECT_FALSE(logic->EffectsController()->IsRunningEffects());
        EXPECT_FALSE(LockChecker::Instance()->IsLocked());
        EXPECT_EQ(logic->CanWinLoseChecked(), 0);
        EXPECT_TRUE(Engine::FindAll<AbstractDestroyElementEffect>().empty());
        EXPECT_TRUE(Engine::FindAll<TargetTravellerElementEffect>().empty());
        Board()->ApplyActionToAll([](Match3BoardPiece* cell) {
            EXPECT_FALSE(cell->IsLocked() || (cell->Tile() && cell->Tile()->IsRetained())) << cell->Name();
        });
    }

    LineDestroyElementEffect* row = nullptr;
    LineDestroyElementEffect* column = nullptr;
    CrossDestroyElementEffect* cross = nullptr;
    SquareDestroyElementEffect* square = nullptr;
    DestroyByColorElementEffect* colour = nullptr;
    TargetDestroyElementEffect* target = nullptr;
    std::map<int, std::string> steps;
    float start = 0;
};

TEST_F(Effects, ASwappedLineClearsItsRowOutwardAndHoldsUpTheEnd) {
    Play(
        "R G - B Y O P\n"
        "G R B Y O P R");
    Watch();
    float won = 0;
    logic->OnWinFinished.Add(logic, [&] { won = Engine::Time::Now() - start; });
    EXPECT_TRUE(Swap({0, 2}, TileMoveDirection::Right));
    Engine::Game::Frames(30);
    Goal()->Reach();
    Rest();
    EXPECT_EQ(Steps(), "0.0 -, 0.6 Y, 0.9 BO, 1.2 GP, 1.5 R");
    EXPECT_EQ(Picture(),
              "_ _ _ _ _ _ _\n"
              "G R B Y O P R");
    Engine::Game::Frames(60);
    EXPECT_GT(won, 1.8f);
    ExpectNothingHeld();
}

struct Blast {
    const char* what;
    std::string before;
    BoardCoord tapped;
    std::string steps;
    std::string after;

    friend void PrintTo(const Blast& blast, std::ostream* out) { *out << blast.what; }
};
class Blasts : public Effects, public testing::WithParamInterface<Blast> {};

TEST_P(Blasts, ReachTheirTiles) {
    Play(GetParam().before);
    Watch();
    DefaultTile* tile = Tile(GetParam().tapped.row, GetParam().tapped.col);
    tile->RaiseEventTileTap();
    EXPECT_FALSE(tile->IsDestroying()) << "the first tap only selects it";
    tile->RaiseEventTileTap();
    Rest();
    EXPECT_EQ(Steps(), GetParam().steps);
    EXPECT_EQ(Picture(), GetParam().after);
    EXPECT_EQ(MovesLeft(), options.moves - 1);
    ExpectNothingHeld();
}

INSTANTIATE_TEST_SUITE_P(
    Elements, Blasts,
    testing::Values(
        Blast{"a column, upward first", "R\nG\n|\nB", {2, 0}, "0.0 |, 0.6 G, 0.9 BR", "_\n_\n_\n_"},
        Blast{"all four arms of a cross", "R G B\nY + O\nP K W", {1, 1}, "0.0 +, 0.6 OYKG", "_ _ _\n_ _ B\nP R W"},
        Blast{"a bomb",
              "R G B\nY o O\nP K W\nG R G",
              {1, 1},
              "0.0 o, 0.6 R, 0.9 Y, 1.2 P, 1.5 G, 2.1 K, 2.4 B, 2.7 O, 3.0 W",
              "_ _ _\n_ _ _\n_ _ _\nG R G"},
        Blast{"a special tile in the blast", "- G |\nR B Y", {0, 0}, "0.0 -, 0.6 G, 0.9 |, 1.5 Y", "_ _ _\nR B _"}));

TEST_F(Effects, AColourBombTakesTheColourThatItWasSwappedWith) {
    Play(
        "* R G\n"
        ". . .\n"
        "R Y R");
    EXPECT_TRUE(Swap({0, 0}, TileMoveDirection::Right));
    Rest();
    EXPECT_EQ(Picture(),
              "_ _ G\n"
              ". . .\n"
              "_ Y _");
    ExpectNothingHeld();
}

TEST_F(Effects, ColourBombsThatGoOffTogetherTakeDifferentColours) {
    Play("R G B");
    std::set<TileColorType> taken;
    for (int color = 1; color <= int(TileColorType::Count); color++) {
        auto* effect = Engine::Instantiate(colour);
        effect->Init({});
        effect->SetDestroyColor(TileColorType::None, true);
        EXPECT_TRUE(taken.insert(effect->destroyColor).second);
        effect->Execute(Cell(0, 0), {});
    }
    EXPECT_TRUE(taken.contains(TileColorType::None)) << "the last one finds none left";
}

TEST_F(Effects, TravellersTakeDifferentTiles) {
    target->affectedRatio = 3;
    Play("> R G");
    Watch();
    Tile(0, 0)->Destroy(nullptr);
    Engine::Game::Frames(45);
    EXPECT_EQ(Engine::FindAll<TargetTravellerElementEffect>().size(), 2u) << "the third finds no tile";
    EXPECT_TRUE(Tile(0, 1)->IsRetained() && Tile(0, 2)->IsRetained());
    Rest();
    EXPECT_EQ(Steps(), "0.0 >, 2.2 RG");
    Engine::Game::Frames(30);
    ExpectNothingHeld();
}

// Whatever removes an effect or a traveller before its time, the level goes on.
TEST_F(Effects, AnInterruptedEffectGivesEverythingBack) {
    square->blockAffectedBoardPiecesUntilFinish = true;
    Play("o R G >");
    Tile(0, 0)->Destroy(nullptr);
    Engine::DestroyNow(Engine::FindFirst<SquareDestroyElementEffect>()->Host());
    ExpectNothingHeld();
    Tile(0, 3)->Destroy(nullptr);
    Engine::Game::Frames(60);
    Engine::DestroyNow(Engine::FindFirst<TargetTravellerElementEffect>()->Host());
    Rest();
    ExpectNothingHeld();
    EXPECT_EQ(Picture(), "_ R G _");
}

TEST_F(Effects, AStrongWallBreaksOnlyUnderAnEffect) {
    Engine::Resources::SetFolders(Engine::Resources::ShippedFolders());
    Controller::WallsController* walls = nullptr;
    prepare = [&](BoardData* board) {
        walls = Engine::Instantiate(Engine::Load<Controller::WallsController>("Controllers/WallsController"),
                                    board->Host());
        auto wall = std::make_shared<WallData>();
        wall->WallType = WallType::STRONG;
        wall->BoardPieceRef = {1, 2};
        wall->WallDirection = LinkType::Right;
        walls->WallsData.push_back(wall);
    };
    Play(
        "G B R O\n"
        "R R Y -");
    EXPECT_TRUE(Swap({0, 2}, TileMoveDirection::Bottom));
    Rest();
    EXPECT_EQ(Picture(),
              "_ _ _ O\n"
              "G B Y -");
    EXPECT_EQ(walls->WallsData.size(), 1u);
    Tile(1, 3)->Destroy(nullptr);
    Rest();
    EXPECT_TRUE(walls->WallsData.empty());
}

TEST_F(Effects, ALargeTileFillsItsCells) {
    auto* slave = AddTemplate<SizedTileSlave>('%', Type::NORMAL_TILE_BLOCKER);
    slave->SetCanBeMatched(false);
    auto* large = AddTemplate<SizedTile>('#', Type::FOUR_COLORS_TILE);
    large->size = {2, 1.5f};
    large->slavePrefab = slave->Host();
    for (DefaultTile* tile : {static_cast<DefaultTile*>(slave), static_cast<DefaultTile*>(large)})
        Engine::DestroyNow(tile->Get<Move>());  // it stays where it is
    Play(
        "R # G\n"
        "B Y O\n"
        "P K #");
    EXPECT_EQ(Picture(),
              "R % %\n"
              "B % %\n"
              "P K %");
    int index = 0;
    for (const BoardCoord place : {BoardCoord{0, 1}, {0, 2}, {1, 1}, {1, 2}}) {
        const auto* part = static_cast<SizedTileSlave*>(Tile(place.row, place.col));
        EXPECT_EQ(part->Index(), index++);
        EXPECT_EQ(part->Name(), "Slave_[" + std::to_string(place.row) + "," + std::to_string(place.col) + "]");
        EXPECT_EQ(part->WorldPosition(), Cell(place.row, place.col)->Host()->Position());
    }
    EXPECT_EQ(Engine::FindAll<DefaultTile>().size(), 11u) << "nothing is left below it";
}

TEST_F(Effects, ABoxLeavesATileBehind) {
    auto* box = AddTemplate<BoxTile>('B', Type::SPECIAL_BOX);
    box->spawnRule = std::make_shared<TileSpawnRule>();
    box->spawnRule->ruleEntries = {
        RuleEntry(Type::NORMAL, TileColorType::Green, ColorSelectionMethod::ColorBased, false)};
    options.spawners = true;  // which are faster
    Play("B R G");
    Tile(0, 0)->Destroy(nullptr);
    Rest();
    EXPECT_EQ(Picture(), "G R G");
    EXPECT_EQ(Engine::FindAll<DefaultTile>().size(), 3u);
}

TEST_F(Effects, OneEffectCanStartOthers) {
    auto* several = AddEffect<InstanceEffectsElementEffect>();
    several->effectsToDestroy = {row->Host(), templates, column->Host()};
    Play(
        "R G B\n"
        "Y O P\n"
        "K W R");
    auto* effect = Engine::Instantiate(several);
    effect->Init({});
    int ended = 0;
    effect->Execute(Cell(1, 1), [&](AbstractDestroyElementEffect*) { ended++; });
    EXPECT_EQ(logic->EffectsController()->CurrentEffects.size(), 3u) << "all in one frame";
    Rest();
    EXPECT_EQ(Picture(),
              "_ _ _\n"
              "_ _ B\n"
              "K R R");
    EXPECT_EQ(ended, 1);
    ExpectNothingHeld();
}

// Joined with a line, a traveller and a colour bomb bring further lines with them.
TEST_F(Effects, JoinedTilesDecideWhatFollows) {
    const std::vector<SpawnEffectForTile> follows = {{Type::SPECIAL_BOMB, {square->Host()}},
                                                     {Type::SPECIAL_ROW, {row->Host()}}};
    auto* drop = AddEffect<TargetDropElementEffect>();
    drop->targetTravellerPrefab = target->targetTravellerPrefab;
    drop->effectsToSpawn = follows;
    auto* spawn = AddEffect<SpawnByColorElementEffect>();
    spawn->effectsToSpawn = follows;
    for (const BaseDestroyElementEffect* source :
         {static_cast<BaseDestroyElementEffect*>(drop), static_cast<BaseDestroyElementEffect*>(spawn)}) {
        Play("R R G B Y O -");
        auto* effect = Engine::Instantiate(source);
        effect->Init({Tile(0, 0), Tile(0, 6)});
        effect->Execute(Cell(0, 3), {});
        Rest();
        EXPECT_EQ(Picture(), "_ _ _ _ _ _ _") << source->Name();
        ExpectNothingHeld();
    }
}

TEST_F(Effects, AFullBoardOfSpecialTilesComesToRest) {
    const std::string kinds = "-o>|+*";
    std::string picture;
    for (int i = 0; i < 64; i++)
        picture += std::string(1, kinds[(i * 5 + i / 8) % kinds.size()]) + (i % 8 == 7 ? '\n' : ' ');
    target->affectedRatio = 2;
    square->blockAffectedBoardPiecesUntilFinish = true;
    Play(picture);
    Tile(3, 4)->Destroy(nullptr);
    Rest(120);
    Engine::Game::Frames(60);
    ExpectNothingHeld();
    Goal()->Reach();
    Engine::Game::Frames(60);
    EXPECT_TRUE(logic->IsGameOver());
}

TEST_F(Effects, ABoxAtASpawnerIsAllThatIsDestroyed) {
    auto* box = AddTemplate<BoxTile>('#', Type::SPECIAL_BOX);
    box->spawnRule = std::make_shared<TileSpawnRule>();
    options.spawners = true;
    Play("# R G");
    int destroyed = 0;
    Match3BoardElement::OnAnyElementDestroyed.Add(logic, [&](Match3BoardElement*) { destroyed++; });
    Tile(0, 0)->Destroy(nullptr);
    Rest();
    EXPECT_EQ(destroyed, 1);
    Engine::DestroyNow(logic->Host()->Parent());
}

TEST_F(Effects, ATileCanRefuseAKindOfEffect) {
    square->originTileType = Type::SPECIAL_BOMB;
    Play("R o G");
    Tile(0, 0)->excludeEffectsFromType = {Type::SPECIAL_BOMB};
    Tile(0, 1)->Destroy(nullptr);
    Rest();
    EXPECT_EQ(Picture(), "R _ _");
}

TEST_F(Effects, TheFirstJoinedTileChoosesWhatFollows) {
    Play("- o");
    SpawnEffectForTile chosen;
    chosen.Choose({{Type::SPECIAL_BOMB, {}}, {Type::SPECIAL_ROW, {}}}, {Tile(0, 0), Tile(0, 1)});
    EXPECT_EQ(chosen.sourceTileType, Type::SPECIAL_ROW);
}

TEST_F(Effects, ATravellerMayTakeATileInMidSwap) {
    Play("R G");
    DefaultTile* tile = Tile(0, 0);
    tile->SetHealth(2);
    EXPECT_TRUE(Swap({0, 0}, TileMoveDirection::Right));
    Engine::Game::Frames(5);
    Engine::NewObject("Traveller")->AddComponent<TargetTravellerElementEffect>()->TravelToTarget(tile, {});
    Engine::Game::RunFor(4);
    ExpectNothingHeld();
}

TEST_F(Effects, TrailsFlyToWhatAnEffectReachesAndHoldNothingUp) {
    Engine::SceneObject* trail = target->targetTravellerPrefab.Readable();
    Engine::NewObject("View", row->Host())->AddComponent<ColorTrailEffectView>()->trailPrefab = trail;
    for (const float delay : {0.0f, 0.1f}) {
        row->delayBetweenDestroyAffectedElements = delay;
        Play("- R G");
        Tile(0, 0)->Destroy(nullptr);
        std::set<Engine::Ref<TargetTravellerElementEffect>> trails;
        for (int frame = 0; frame < 240; frame++) {
            Engine::Game::Frames(1);
            for (auto* one : Engine::FindAll<TargetTravellerElementEffect>()) trails.insert(one);
        }
        EXPECT_EQ(trails.size(), 3u) << delay;
        EXPECT_EQ(Picture(), "_ _ _");
        ExpectNothingHeld();
    }
}

}  // namespace
}  // namespace Gemvale::Core

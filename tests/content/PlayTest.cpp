// Tools during a level, boosters before it, the bonus after it.
#include "TestBoard.h"
#include "board/level/FinalPartyWinExtraAction.h"
#include "content/effects/QP_HoneyDestroyElementEffect.h"
#include "content/effects/QP_ObjectiveDestroyerElementEffect.h"
#include "content/play/Match3CoinsSystem.h"
#include "content/play/PowerUpsAndBoostersParticles.h"
#include "content/play/QP_BoostersController.h"
#include "content/play/QP_FinalPartyController.h"
#include "content/play/QP_HintsController.h"
#include "content/play/QP_PowerUpsController.h"
#include "content/play/QP_StrikingPowerUps.h"
#include "content/views/QP_TileView.h"
#include "elements/effects/TargetTravellerElementEffect.h"
#include "elements/powerups/InstanceEffectPowerUp.h"
#include "elements/tiles/ComboTileBase.h"
#include "engine/TemporaryFolder.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Camera.h"
#include "matching/TileSwitchInput.h"
#include "services/state/PellwynBlackboard.h"
#include "services/state/TweaksSystem.h"

namespace Gemvale::Core {
namespace {

using Engine::Game::Frames;
using Engine::Game::RunFor;

class PlayTest : public TestBoard {
protected:
    void SetUp() override {
        TestBoard::SetUp();
        AddShippedTiles({{'*', "SpecialBomb"},
                         {'-', "SpecialRow"},
                         {'|', "SpecialColumn"},
                         {'@', "SpecialColorBomb"},
                         {'S', "Sack"}});
        extraControllers = {"QP_PowerUpsController", "QP_BoostersController", "QP_HintsController",
                            "QP_FinalPartyController", "BoardCameraController"};
        MakeScene();
        tools = ControllerManager::Instance()->GetController<QP_PowerUpsController>();
        tools->PowerUpsSet = PowerUpsSet::Instance();
        tools->LoadPowerUps();
        hints = ControllerManager::Instance()->GetController<QP_HintsController>();
        camera = Engine::NewObject("Camera")->AddComponent<Engine::Camera>();
        camera->Host()->SetPosition({0, 0, -10});
        Engine::FindFirst<TileSwitchInput>()->cam = camera;
    }

    void Tap(int row, int column) {
        const Engine::Vector3 place = camera->WorldToScreen(Cell(row, column)->Host()->Position());
        auto pointer = std::make_shared<Engine::PointerData>();
        pointer->pressPosition = pointer->position = {place.x, place.y};
        AbstractTileInput::OnTapGestureRecognized(pointer);
    }
    int CountOf(std::string_view letters) const {
        const std::string picture = Picture();
        return int(std::ranges::count_if(picture, [&](char c) { return letters.find(c) != std::string::npos; }));
    }
    static int& Stock(PowerupType type) { return Savegame::Current().powerUps[type].amount; }

    TemporaryFolder data;
    int gone = 0;
    Engine::Ref<QP_PowerUpsController> tools;
    Engine::Ref<QP_HintsController> hints;
    Engine::Ref<Engine::Camera> camera;
};

TEST_F(PlayTest, TheHammerFallsOnTheTileThatATutorialWants) {
    Play("R G B\nG R Y\nB Y G");
    auto* hammer = static_cast<QP_PowerUp_Hammer*>(tools->SelectPowerUp("Hammer", true));
    EXPECT_FALSE(tools->SelectPowerUp("Hammer", false)) << "it is in the hand already";
    EXPECT_FALSE(hints->blockHintLock.IsUnlocked());
    hammer->forcedTarget = Cell(1, 1);
    Tap(0, 0);
    EXPECT_FALSE(hammer->IsRunning);
    Tap(1, 1);
    EXPECT_TRUE(hammer->IsRunning) << "the wrong tap before doesn't count";
    Tap(1, 1);
    RunFor(0.3f);
    EXPECT_FALSE(Tile(1, 1)->Destroy(logic)) << "the hammer was paid for this tile";
    EXPECT_EQ(Picture(), "R G B\nG R Y\nB Y G") << "it is still in the air";
    RunFor(0.3f);
    EXPECT_TRUE(hammer->IsRunning);
    RunFor(0.5f);
    EXPECT_EQ(Picture(), "R _ B\nG G Y\nB Y G");
    EXPECT_FALSE(tools->IsAnyPowerUpRunning());
    EXPECT_TRUE(hints->blockHintLock.IsUnlocked());
}

TEST_F(PlayTest, AToolSpreadsFromItsTileAndTheBoardFillsUp) {
    options.spawners = true;
    Play("R G B Y\nG R Y B\nB Y G R\nY B R G");
    Match3BoardElement::OnAnyElementDestroyed.Add(logic, [&](Match3BoardElement*) { gone++; });
    tools->SelectPowerUp("Cross", true);
    Tap(1, 1);
    RunFor(0.5f);
    EXPECT_FALSE(Cell(1, 1)->AllowTileFalling());
    RunFor(4);
    Rest();
    EXPECT_GE(gone, 7);
    EXPECT_EQ(CountOf("_"), 0);
    EXPECT_TRUE(Cell(1, 1)->AllowTileFalling());
    EXPECT_FALSE(tools->IsAnyPowerUpRunning());
}

TEST_F(PlayTest, AToolLeavesACageClosed) {
    cellTemplates.emplace_back(Engine::LoadTemplate("Gemvale/Prefabs/BoardPieces/JailBoardPiece"));
    cells[{2, 1}] = "JailBoardPiece";
    prepare = [](BoardData* board) { board->At(2, 1)->SetHealth(4); };
    options.spawners = true;
    for (const char* tool : {"Cross", "Area"}) {
        SCOPED_TRACE(tool);
        Play("R G B Y\nG R Y B\nB Y G R\nY B R G");
        tools->SelectPowerUp(tool, true);
        Tap(2, 1);
        RunFor(5);
        Rest();
        EXPECT_GT(Cell(2, 1)->Health(), 1);
        EXPECT_FALSE(Cell(2, 1)->AllowTileFalling());
    }
}

TEST_F(PlayTest, AToolIsNotSpentWhereItFindsNothing) {
    Play("S S S R");
    const AbstractPowerUp* bucket = tools->SelectPowerUp("Area", true);
    Tap(0, 0);
    EXPECT_FALSE(bucket->IsRunning);
    Tap(0, 1);
    EXPECT_TRUE(bucket->IsRunning) << "it reaches the apple";
}

TEST_F(PlayTest, AToolClearsTheColourOfItsTile) {
    auto* tool = Engine::NewObject("Paint", templates)->AddComponent<PowerUps::DestroyColorEffectPowerUp>();
    tool->id = "ExtraColorBombs";
    tool->effect = "Assets/Resources/Gemvale/Prefabs/Effects/ColorBomb.prefab";
    auto* set = Engine::CreateAsset<PowerUpsSet>();
    set->prefabs = {tool->Host()};
    tools->PowerUpsSet = set;
    tools->LoadPowerUps();
    Play("R G B\nG R Y\nB Y G");
    tools->SelectPowerUp(tool->id, true);
    Tap(1, 2);
    RunFor(5);
    EXPECT_EQ(Picture(), "R _ _\nG G B\nB R G") << "the yellow ones";
}

// What no shipped template uses yet.
TEST_F(PlayTest, SpareEffectsDoTheirWork) {
    Play("R G B\nG R Y");
    auto* barrel = Engine::NewObject("Effect")->AddComponent<QP_SpawnerSpecialTileDestroyElementEffect>();
    barrel->spawnType = TileType::SPECIAL_BOMB;
    barrel->Init({});
    barrel->Execute(Cell(1, 1), {});

    Engine::SceneObject* late = Engine::NewObject("Late");
    const Engine::Ref<Engine::SceneObject> sparks = Engine::NewObject("Sparks", late);
    auto* view = late->AddComponent<QP_View_PlayEffectDelayed>();
    view->timeToDelay = 0.5f;
    view->DestroyView(nullptr, true, {});
    EXPECT_FALSE(sparks->ActiveSelf());
    RunFor(1);
    EXPECT_TRUE(sparks && sparks->ActiveSelf());
    EXPECT_EQ(CountOf("*"), 1) << Picture();

    PowerUpsAndBoostersParticles particles;
    particles.pubParticles = {{PowerupType::Cross, sparks}};
    particles.PlayParticles(PowerupType::Hammer, late);
    particles.PlayParticles(PowerupType::Cross, late);
    EXPECT_EQ(late->ChildCount(), 2);

    auto* second = Engine::NewObject("Second")->AddComponent<DestroySecondEffectObjectiveDestroyer>();
    second->targetTravellerPrefab =
        Engine::NewObject("Traveller", templates)->AddComponent<TargetTravellerElementEffect>()->Host();
    second->affectedRatio = 1;
    second->Init({});
    second->Execute(Cell(0, 0), {});
    RunFor(5);
    EXPECT_GT(CountOf("_"), 0) << Picture();
}

TEST_F(PlayTest, BoostersComeInTurnAndGiveTheBoardBack) {
    Stock(PowerupType::ExtraBombs) = Stock(PowerupType::ExtraRockets) = Stock(PowerupType::Hammer) = 3;
    auto* boosters = ControllerManager::Instance()->GetController<QP_BoostersController>();
    boosters->delayBetweenBoosters = 0.5f;
    boosters->throwLock.Lock();
    tools->PowerUpsAvailables.erase(tools->PowerUpsAvailables.begin());  // the hammer is unknown to this level
    PellwynBlackboard::Instance()->boostersToExecuteInGame = {PowerupType::ExtraBombs, PowerupType::Hammer,
                                                              PowerupType::ExtraRockets};
    Play("R G B Y\nG R Y B");
    RunFor(3);
    EXPECT_EQ(CountOf("*-|"), 0) << "a tutorial holds them back";
    boosters->throwLock.Unlock();
    RunFor(0.4f);
    EXPECT_FALSE(AbstractTileInput::Instance()->IsEnabled());
    EXPECT_EQ(CountOf("*"), 2);
    EXPECT_EQ(CountOf("-|"), 0);
    RunFor(3);
    EXPECT_EQ(CountOf("-|"), 2);
    EXPECT_TRUE(AbstractTileInput::Instance()->IsEnabled());
    EXPECT_TRUE(hints->blockHintLock.IsUnlocked());
    EXPECT_EQ(Stock(PowerupType::ExtraBombs), 2);
    EXPECT_EQ(Stock(PowerupType::ExtraRockets), 2);
    EXPECT_EQ(Stock(PowerupType::Hammer), 3);
    EXPECT_TRUE(PellwynBlackboard::Instance()->boostersToExecuteInGame.empty());
}

TEST_F(PlayTest, BoostersStayInView) {
    options.visibleRows = 2;
    Stock(PowerupType::ExtraBombs) = 1;
    PellwynBlackboard::Instance()->boostersToExecuteInGame = {PowerupType::ExtraBombs};
    Play("R G\nG R\nB Y\nY B\nR G\nG R\nB Y\nY B\nR G\nG R\nB Y\nY B");
    RunFor(4);
    EXPECT_EQ(CountOf("*"), 2);
    EXPECT_LT(Picture().find_last_of('*') / 4, 2u) << Picture();
}

TEST_F(PlayTest, ABoosterWithoutRoomEndsTooAndIsKept) {
    Stock(PowerupType::ExtraColorBombs) = 1;
    PellwynBlackboard::Instance()->boostersToExecuteInGame = {PowerupType::ExtraColorBombs};
    Play("* -");
    RunFor(4);
    EXPECT_EQ(Stock(PowerupType::ExtraColorBombs), 1);
    EXPECT_TRUE(AbstractTileInput::Instance()->IsEnabled());
    EXPECT_FALSE(tools->IsAnyPowerUpRunning());
}

// The bonus.

class BonusTest : public PlayTest {
protected:
    void Win(const std::string& picture, int moves) {
        options.moves = moves;
        bonus = ControllerManager::Instance()->GetController<QP_FinalPartyController>();
        bonus->traveller = Engine::Load<Engine::SceneObject>("Game/BonusTraveller");
        bonus->allowedTileTypesToSpawn = {TileType::SPECIAL_BOMB};
        logic->WinExtraActionToDo = Engine::NewObject("Bonus", templates)->AddComponent<FinalPartyWinExtraAction>();
        coins = Engine::NewObject("Coins")->AddComponent<Match3CoinsSystem>();
        bonus->OnFinalPartyFinished.Add(logic, [this] { isOver = true; });
        Play(picture);
        TweaksSystem::Instance()->intValues["CoinsPerBomb"] = 10;
        Goal()->Reach();
    }
    bool WaitForEnd(int seconds) {
        for (int i = 0; i < seconds * 60 && !isOver; i++) Frames(1);
        return isOver;
    }

    Engine::Ref<QP_FinalPartyController> bonus;
    Engine::Ref<Match3CoinsSystem> coins;
    bool isOver = false;
};

TEST_F(BonusTest, MovesThatAreLeftPay) {
    Win("R . G . B\n. . . . .\n. . . . .\nB . Y . R", 3);
    EXPECT_TRUE(WaitForEnd(60));
    EXPECT_EQ(MovesLeft(), 0);
    EXPECT_EQ(CountOf("*"), 0);
    EXPECT_EQ(coins->freeFallCoins, 30);
}

// Whenever that is: before, while a move turns into a bomb, while that goes off, and twice at once.
TEST_F(BonusTest, SkippingPaysForWhatWasLeft) {
    for (int frames = 0; frames < 700; frames += 7) {
        SCOPED_TRACE(frames);
        if (frames > 0) {
            TearDown();
            tileTemplates.clear();
            cellTemplates.clear();
            SetUp();
            isOver = false;
        }
        Win("R . . G . . *\n. . . . . . .\n. . . . . . .\n* . . Y . . R", 4);
        while (!bonus->isRunning) Frames(1);
        Frames(frames);
        bonus->Skip();
        bonus->Skip();
        EXPECT_TRUE(WaitForEnd(1));
        RunFor(1);
        EXPECT_EQ(MovesLeft(), 0);
        EXPECT_EQ(coins->freeFallCoins, 60);
    }
}

}  // namespace
}  // namespace Gemvale::Core

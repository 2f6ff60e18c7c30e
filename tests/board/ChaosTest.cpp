// Levels in which everything happens at once: moves in every frame, and tiles that go at the worst moment.
#include "TestBoard.h"
#include "board/level/ExtraMovesWinExtraAction.h"
#include "board/level/FinalPartyWinExtraAction.h"
#include "elements/effects/DestroyByColorElementEffect.h"
#include "elements/effects/LineDestroyElementEffect.h"
#include "elements/effects/SquareDestroyElementEffect.h"
#include "elements/effects/TargetDestroyElementEffect.h"
#include "elements/effects/TargetTravellerElementEffect.h"
#include "elements/tiles/ComboTiles.h"
#include "engine/content/Resources.h"
#include "engine/register/Register.h"

namespace Gemvale::Core {
namespace {

using Type = Types::TileType;

// The parameter runs from 1 to 6 and is both the random seed and a switch. Odd values let bombs
// block their cells until they finish and give extra moves as the bonus; even values give the
// final party.
class Chaos : public TestBoard, public testing::WithParamInterface<int> {
protected:
    void SetUp() override {
        TestBoard::SetUp();
        Engine::Resources::SetFolders(Engine::Resources::ShippedFolders());
        // Seeded before the scene is built, so that a failing parameter can be run again with the
        // same draws.
        Engine::Random::Seed(GetParam());
        AddSpecial<DestroyLineTile, LineDestroyElementEffect>('-', Type::SPECIAL_ROW)->destroyRow = true;
        AddSpecial<DestroyLineTile, LineDestroyElementEffect>('|', Type::SPECIAL_COLUMN);
        AddSpecial<DestroyTilesByColor, DestroyByColorElementEffect>('#', Type::SPECIAL_BOMB_COLOR);
        AddSpecial<BombTile, SquareDestroyElementEffect>('*', Type::SPECIAL_BOMB)->blockAffectedBoardPiecesUntilFinish =
            GetParam() % 2;
        AddSpecial<DestroyTargetTile, TargetDestroyElementEffect>('^', Type::SPECIAL_AIRPLANE)->targetTravellerPrefab =
            Engine::NewObject("Traveller", templates)->AddComponent<TargetTravellerElementEffect>()->Host();

        options.spawners = options.shuffle = options.undoMatches = true;
        options.moves = 15;
        extraControllers = {"MultiboardController", "FinalPartyController"};
        MakeScene();
        Engine::SceneObject* rules =
            Engine::Instantiate(Engine::LoadTemplate("Gemvale/Configuration/MatchesFinder"), templates);
        // The finder gets the list of rules, and the rule objects then move under the finder. They
        // must leave their old parent before it is destroyed, or they would go with it. Child(0)
        // is taken again and again because each move shortens the list of children.
        finder->rules = rules->Get<MatchesFinderByTiles>()->rules;
        while (rules->ChildCount() > 0) rules->Child(0)->SetParent(finder->Host());
        Engine::DestroyNow(rules);
        AddBonusPhase();

        // These are counters and not flags, because WaitFor wants exactly 1: an end that is
        // announced twice fails too.
        logic->OnLoseFinished.Add(logic, [this] { lost++; });
        logic->OnWinFinished.Add(logic, [this] { won++; });
    }

    // Returns the effect and not the tile, so that SetUp can still set the effect's members before
    // the scene is made.
    template <class T, class E>
    E* AddSpecial(char letter, Type type) {
        E* effect = Engine::NewObject("Effect", templates)->template AddComponent<E>();
        AddTemplate<T>(letter, type)->destroyEffectPrefab = effect->Host();
        return effect;
    }
    void AddBonusPhase() {
        Engine::SceneObject* bonus = Engine::NewObject("Bonus");
        if (GetParam() % 2 == 0) {
            logic->WinExtraActionToDo = bonus->AddComponent<FinalPartyWinExtraAction>();
            return;
        }
        auto* phase = bonus->AddComponent<ExtraMovesWinExtraAction>();
        phase->TileSpawnRule = std::make_shared<TileSpawnRule>();
        // Relies on a new rule already holding one entry; front() of an empty list would be
        // undefined.
        RuleEntry& entry = phase->TileSpawnRule->ruleEntries.front();
        entry.spawnType = Type::SPECIAL_BOMB;
        entry.randomType = entry.randomColor = false;
        logic->WinExtraActionToDo = phase;
    }

    // Moves at random in every third frame, and now and then a tile is hit or simply gone.
    void PlayWildly(float seconds) {
        for (int frame = 0; frame < seconds * 60 && !logic->IsGameOver(); frame++) {
            Engine::Game::Frames(1);
            // The upper bounds are exclusive, so this draws rows 0 to 8 and columns 0 to 7, the 72
            // cells of the picture.
            DefaultTile* tile = Tile(Engine::Random::Int(0, 9), Engine::Random::Int(0, 8));
            if (!tile) continue;
            // One tile may suffer twice in a frame: at frame 120 it is moved and hit, at frame 60
            // moved and removed. A hit and a removal never share a frame, and the removal stays
            // last because the pointer is dead after it.
            if (frame % 3 == 0) logic->TryToMoveTile(tile, TileMoveDirection(Engine::Random::Int(0, 4)));
            if (frame % 40 == 0) tile->Destroy(nullptr);
            if (frame % 40 == 20) Engine::DestroyNow(tile->Host());
        }
    }
    // Takes the counter by reference, so that the loop sees it change while the game runs. It
    // gives up after 200 game seconds and then prints the board and its locks.
    void WaitFor(const int& event) {
        for (int second = 0; second < 200 && event == 0; second++) Engine::Game::RunFor(1);
        EXPECT_EQ(event, 1) << Picture() << "\n" << logic->DumpLocks();
    }

    int lost = 0;
    int won = 0;
};

TEST_P(Chaos, TheLevelStillEnds) {
    std::string picture;
    for (int i = 0; i < 72; i++) picture += {"RGBYP"[Engine::Random::Int(0, 5)], i % 8 == 7 ? '\n' : ' '};
    Play(picture);
    PlayWildly(200);
    WaitFor(lost);

    // Must be cleared before playing on, since PlayWildly stops at once while the game counts as
    // over.
    logic->SetIsGameOver(false);
    logic->Restart();
    logic->UpdateConditions(100, 0);
    StabilityChecker::Instance()->Check();
    PlayWildly(3);
    logic->UpdateConditions(5, 0);
    Goal()->Reach();
    WaitFor(won);
    // Leaves time for effects that are still running after the win; a lock that is listed after
    // that would never have been released.
    Engine::Game::RunFor(30);
    EXPECT_EQ(logic->DumpLocks(), "");
}
INSTANTIATE_TEST_SUITE_P(All, Chaos, testing::Range(1, 7));

}  // namespace
}  // namespace Gemvale::Core

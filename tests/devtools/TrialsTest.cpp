// The components with which one mechanism is tried by hand.
#include <nlohmann/json.hpp>

#include "board/conditions/DestroyTileWinCondition.h"
#include "devtools/options/BlackboardDateCheater.h"
#include "devtools/trials/SerializationFixtures.h"
#include "devtools/trials/TestComponents.h"
#include "effects/EffectLeaves.h"
#include "effects/EffectsManager.h"
#include "elements/DefaultTile.h"
#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "engine/system/Clock.h"
#include "matching/TestBoardController.h"
#include "services/ServicesTest.h"

namespace {

using namespace Gemvale::Serialization;
using Trials = ServicesTest;

TEST_F(Trials, ValuesComeBackFromJsonAndTheMergersMapIsLogged) {
    Engine::SceneObject* object = Engine::NewObject("Trials");
    auto* roundTrip = object->AddComponent<TestComponent4>();
    roundTrip->moveDirection = TileMoveDirection::Bottom;
    object->AddComponent<TestGameObjectMerger>()->monoEnum = object->AddComponent<TestComponent3>();
    Engine::Game::Frames(1);

    EXPECT_EQ(roundTrip->moveDirectionDest, TileMoveDirection::Bottom);
    EXPECT_EQ(roundTrip->b, 1);
    std::string said;
    for (const auto& line : log.Lines()) said += line.text + "\n";
    EXPECT_TRUE(log.Contains("\"bottom\"")) << said;
    EXPECT_NE(said.find("testClass2=\ntestInt=25. type = number\n"), std::string::npos) << said;
}

TEST_F(Trials, EachFixtureIsMadeByItsNameAndCopiedWithItsValues) {
    const std::pair<std::string, const char*> fixtures[]{{"TestComponent1", R"({"testString": "otra"})"},
                                                         {"TestCompponent2", R"({"testInt": 1})"},
                                                         {"TestComponentToCompareChild", R"({"testIntInChild": 2})"},
                                                         {"TestGameObjectMerger", R"({"testEnum": 1})"}};
    for (const auto& [name, values] : fixtures) {
        WriteContent("Fixture.json", R"({"components": {")" + name + "\": " + values + "}}");
        auto* copy = Engine::Instantiate(Engine::LoadTemplate("Fixture"))->Get<Engine::Component>();
        const Engine::Json held = Engine::ToJson(Engine::SelfOf(copy), copy->Class());
        Engine::Json wanted = held;
        wanted.update(Engine::ParseJson(values));
        EXPECT_EQ(held, wanted) << name;
    }
    WriteContent("Fixture.json", R"({"class": "TestScriptableObject"})");
    EXPECT_EQ(Engine::Load<TestScriptableObject>("Fixture")->testInt, 21);
}

TEST_F(Trials, RecordsAreFoundForAGoalAndKeepAControllersPlaces) {
    Engine::SceneObject* object = Engine::NewObject("Trials");
    object->AddComponent<TestFindCustomSerializer>()->winCondition = object->AddComponent<DestroyTileWinCondition>();
    Engine::Game::Frames(1);
    EXPECT_TRUE(log.Contains("WinConditionSO"));

    object->SetActive(false);
    auto* written = object->AddComponent<Gemvale::Core::TestBoardController>();
    auto* read = object->AddComponent<Gemvale::Core::TestBoardController>();
    written->coords = {{1, 2}, {3, 4}};
    TestBoardControllerSO record;
    record.Serialize(written);
    record.Deserialize(read);
    EXPECT_EQ(read->coords, written->coords);
}

TEST_F(Trials, AKeyFliesTheTileToThePivot) {
    Engine::SceneObject* pivot = Engine::NewObject("Pivot");
    pivot->SetPosition({3, 2, 0});
    auto* flight = Engine::NewObject("Flight", pivot)->AddComponent<testanim>();
    flight->moveTile = Engine::Instantiate(Engine::Load<DefaultTile>("Gemvale/Prefabs/Tiles/TileRed"));
    flight->timeTravel = 0.5f;
    Engine::Input::SimulateKey(Engine::Key::N);
    Engine::Game::RunFor(0.6f);
    EXPECT_LT(glm::distance(flight->moveTile->Host()->Position(), pivot->Position()), 0.01f);
    EXPECT_TRUE(log.Contains("moved"));
}

TEST_F(Trials, AStepLeavesTheObjectAndAWholeEffectUsesItUp) {
    auto* trial = Engine::NewObject("Trial")->AddComponent<TestEffectsManager>();
    auto* step = Engine::NewObject("Step")->AddComponent<MovePosition_EffectNode>();
    step->config.duration = 0.2f;
    trial->testTransform = Engine::NewObject("Item");
    trial->testEffectNode = step;
    trial->testAnimationEffect = step->Host()->AddComponent<AnimationEffect>();
    trial->testAnimationEffect->mainEffectNode = step;

    TestEffectsManager::TestEffectNode();
    Engine::Game::RunFor(0.1f);
    EXPECT_FALSE(trial->testTransform->ActiveSelf());
    Engine::Game::RunFor(0.3f);
    EXPECT_TRUE(trial->testTransform->ActiveSelf());
    for (int run = 0; run < 2; run++) {
        TestEffectsManager::TestAnimationEffect();
        Engine::Game::RunFor(0.4f);
        EXPECT_FALSE(trial->testTransform || trial->testAnimationEffect);
    }
    EXPECT_EQ(log.Errors(), 0);
}

TEST_F(Trials, TheDateCheaterNeverTakesEffect) {
    auto* cheater = Engine::NewObject("Date")->AddComponent<BlackboardDateCheater>();
    cheater->mode = BlackboardDateCheater::Mode::Custom;
    cheater->overridenDate = Engine::Clock::UnixEpoch;
    Engine::Game::Frames(1);
    EXPECT_FALSE(BlackboardDateCheater::OverridenDate());
}

}  // namespace

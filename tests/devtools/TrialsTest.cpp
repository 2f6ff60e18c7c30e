// The components with which one mechanism is tried by hand.
#include <nlohmann/json.hpp>

#include "devtools/trials/SerializationFixtures.h"
#include "devtools/trials/TestComponents.h"
#include "engine/objects/Scene.h"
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

}  // namespace

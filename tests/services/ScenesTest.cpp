/*
 * Plays scenes through the engine to check what outlives a change of scene, what ends with it and
 * how the change itself runs. The small classes below are registered so that the JSON written in
 * SetUp can name them as components, and Load opens such a scene and lets it settle. Time passes
 * only through the Game calls, so the number of frames between two checks decides what may have
 * happened by then. The log is part of the results: some tests look for a message or count the
 * errors.
 */
#include <algorithm>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/input/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "engine/physics/Collider.h"
#include "services/CorvidGestureRecognizer.h"
#include "services/GameObjectExtensions2.h"
#include "services/MonoBehaviorExtensions.h"
#include "services/PoolManager.h"
#include "services/SceneLoader.h"
#include "services/SceneSingleton.h"
#include "services/SceneTransition.h"
#include "services/ServicesTest.h"
#include "services/UniqueId.h"

namespace {

// Stands in both One and Two, so that loading the second scene brings a double of the manager kept
// from the first.
class Manager : public ::Singleton<Manager> {
    BOOST_DESCRIBE_CLASS(Manager, (::Singleton<Manager>), (), (), ())
};
REGISTER_CLASS(Manager)

class AbstractManager : public ::Singleton<AbstractManager> {
public:
    // Keeps the class abstract, so Instance() has nothing it could create and must answer with
    // null.
    virtual void Do() = 0;
    BOOST_DESCRIBE_CLASS(AbstractManager, (::Singleton<AbstractManager>), (), (), ())
};
REGISTER_CLASS(AbstractManager)

class Director : public SceneSingleton<Director> {
public:
    // A scene singleton has to be known already while its own OnCreate runs, since other code
    // called from there may ask for it. The result is kept for the test to look at.
    void OnCreate() override { knewItself = Instance() == this; }
    bool knewItself = false;
    BOOST_DESCRIBE_CLASS(Director, (SceneSingleton<Director>), (), (), ())
};
REGISTER_CLASS(Director)

// Takes a quarter of a second to cover the screen and as long to uncover it.
class Curtain : public SceneTransition {
public:
    // The loader waits for onDone before it goes on, so a transition that doesn't call it would
    // hold up the change of scene.
    void Enter(Engine::Action onDone) override { MonoBehaviorExtensions::DoAfterSeconds(this, 0.25f, onDone); }
    void Exit(Engine::Action onDone) override { MonoBehaviorExtensions::DoAfterSeconds(this, 0.25f, onDone); }
    BOOST_DESCRIBE_CLASS(Curtain, (SceneTransition), (), (), ())
};
REGISTER_CLASS(Curtain)

class ScenesTest : public ServicesTest {
protected:
    void SetUp() override {
        WriteContent("Curtain.json", R"({"components": {"Curtain": {}}})");
        WriteContent("Scenes/One.json", R"({"objects": [
            {"name": "Manager", "components": {"Manager": {}}},
            {"name": "Director", "components": {"Director": {}, "SceneSingletonManager": {}}}]})");
        WriteContent("Scenes/Two.json", R"({"objects": [{"name": "Another", "components": {"Manager": {}}}]})");
        // The board's recognizer lies below another object and ends with its level.
        WriteContent("Scenes/Level.json", R"({"objects": [
            {"name": "Camera", "position": [0, 0, -10], "components": {"Camera": {"orthographicSize": 5}}},
            {"name": "Events", "components": {"EventSystem": {}}},
            {"name": "Board", "children": [{"name": "Touch", "components": {
                "BoxCollider": {"size": [20, 20, 1]}, "CorvidGestureRecognizer": {}}}]}]})");
    }
    // The two frames give the new scene's objects time to be made, and those of the old one time
    // to go, before a test looks at them.
    void Load(const std::string& scene) {
        Engine::LoadScene(scene);
        Engine::Game::Frames(2);
    }
};

TEST_F(ScenesTest, AManagerStaysAndItsDoublesEndThemselves) {
    Load("One");
    Manager* first = Manager::Instance();
    // An ASSERT, because the pointer is used in the next line.
    ASSERT_TRUE(first);
    EXPECT_EQ(first->Name(), "Manager");
    ASSERT_TRUE(Director::Instance());
    EXPECT_TRUE(Director::Instance()->knewItself);

    Load("Two");
    // The manager from One is still the one in charge, and the double that came with Two has ended
    // itself. The director, bound to its scene, is gone.
    EXPECT_EQ(Manager::Instance(), first);
    EXPECT_EQ(Engine::FindAll<Manager>(true).size(), 1u);
    EXPECT_FALSE(Director::Instance());

    Engine::DestroyNow(first->Host());
    EXPECT_FALSE(Manager::Instance()) << "the game is ending: nothing is made any more";
    EXPECT_FALSE(AbstractManager::Instance());
}

TEST_F(ScenesTest, EachLevelHearsTapsAndSwipes) {
    // The second round loads the same scene again: the recognizer of the first level ended with
    // it, and Instance() has to find the new one.
    for (int level = 0; level < 2; level++) {
        Load("Level");
        auto* recognizer = CorvidGestureRecognizer::Instance();
        ASSERT_TRUE(recognizer);
        int taps = 0, drags = 0;
        Engine::Vector2 way{0, 0};
        recognizer->onTap.Add(recognizer, [&](const Engine::Pointer&) { taps++; });
        recognizer->onDrag.Add(recognizer, [&](const Engine::Pointer& pointer) {
            drags++;
            way = pointer->delta;
        });
        // The board's collider is 20 units wide and the camera sees 10 units of height, so the
        // middle of the screen hits it.
        const Engine::Vector2 middle = Engine::Screen::Size() * 0.5f;
        const auto touch = [&](float distance) {
            Engine::Input::SimulatePress(middle);
            Engine::Game::Frame(0.02f);
            // Moves in four equal steps with a frame for each, so 100 pixels become 25, 50, 75 and
            // 100.
            for (int step = 1; step <= 4; step++) {
                Engine::Input::SimulateMove(middle + Engine::Vector2(distance * step / 4, 0));
                Engine::Game::Frame(0.02f);
            }
            Engine::Input::SimulateRelease(middle + Engine::Vector2(distance, 0));
            Engine::Game::Frame(0.02f);
        };
        // Four pixels in all are still a tap, as a finger is never quite still.
        touch(4);
        EXPECT_EQ(std::pair(taps, drags), std::pair(1, 0));
        touch(100);
        // The long way counts as one drag although it took four moves, and its release isn't
        // counted as a tap.
        EXPECT_EQ(std::pair(taps, drags), std::pair(1, 1));
        EXPECT_GT(way.x, 0);
    }
}

TEST_F(ScenesTest, DeferredCallsComeLaterAndEndWithTheirObject) {
    auto* component = Engine::NewObject("Caller")->AddComponent<Autodestroy>();
    // Long enough that the component doesn't end itself during the test.
    component->lifeTime = 100;
    std::string told;
    // Makes an action that adds its letter to told, so the text shows which calls came and in what
    // order.
    const auto tell = [&told](char what) { return [&told, what] { told += what; }; };
    MonoBehaviorExtensions::DoAfterSeconds(component, 0, tell('s'));
    MonoBehaviorExtensions::DoOnNextFixedUpdate(component, tell('f'));
    // Even a delay of 0 seconds doesn't call at once.
    EXPECT_EQ(told, "");
    Engine::Game::Frame(0.021f);
    // The fixed update comes earlier within the frame, so f precedes s although it was asked for
    // later.
    EXPECT_EQ(told, "fs");

    MonoBehaviorExtensions::DoOnNextFrame(component, tell('x'));
    // Switching the object off drops its waiting calls, and switching it on again doesn't bring
    // them back, so x is missing.
    component->Host()->SetActive(false);
    component->Host()->SetActive(true);
    Engine::Game::Frames(3);
    EXPECT_EQ(told, "fs");

    // There is no such animation to wait for, so the action is called immediately; otherwise
    // whoever relies on it would wait forever.
    MonoBehaviorExtensions::DoAfterAnimation(component, "Missing", 1, tell('a'));
    EXPECT_EQ(told, "fsa");
}

TEST_F(ScenesTest, PoolsGiveTheSameObjectsAgain) {
    WriteContent("Coin.json", "{}");
    WriteContent("Lamp.json", R"({"components": {"Poolable": {"poolSize": 2, "actionWhenEmpty": "RETURN_OLDEST"}}})");
    Load("Two");
    auto* coin = Engine::LoadTemplate("Coin");
    std::vector<Engine::SceneObject*> first, second;
    for (int i = 0; i < 10; i++) first.push_back(PoolManager::Get(coin, {i, 0, 0}));
    // Switching an object off is what returns it to its pool.
    for (auto* one : first) one->SetActive(false);
    for (int i = 0; i < 10; i++) second.push_back(PoolManager::Get(coin, {0, i, 0}));
    // The same ten objects in the same order, now at the places of the second request.
    EXPECT_EQ(first, second);
    EXPECT_EQ(second[3]->Position(), Engine::Vector3(0, 3, 0));

    auto* lamp = Engine::LoadTemplate("Lamp");
    auto* oldest = PoolManager::Get(lamp, {});
    PoolManager::Get(lamp, {});
    // Both lamps of the pool of two are in use, so the third request takes back the one given out
    // first.
    EXPECT_EQ(PoolManager::Get(lamp, {5, 0, 0}), oldest);

    first[0]->SetActive(false);
    // Destroyed while it lies in the pool, which is left with an empty entry. The next request
    // must get past it and still return a coin.
    Engine::DestroyNow(first[0]);
    EXPECT_TRUE(PoolManager::Get(coin, {}));
    EXPECT_TRUE(log.Contains("Null element on pool"));

    Load("One");
    // The change of scene took the pooled coins with it, and a request must still work without
    // leaving a second PoolManager behind.
    EXPECT_TRUE(PoolManager::Get(coin, {}));
    EXPECT_EQ(Engine::FindAll<PoolManager>().size(), 1u);
}

TEST_F(ScenesTest, ObjectsAreFoundByTheirIdsEvenWhenSwitchedOff) {
    WriteContent("Scenes/Map.json", R"({"objects": [
        {"name": "Bench", "components": {"UniqueId": {"uniqueId": "bench"}}},
        {"name": "Hidden", "active": false, "components": {"UniqueId": {"uniqueId": "hidden"}}}]})");
    Load("Map");
    auto& ids = *UniqueIdManager::Instance();
    ASSERT_TRUE(ids["bench"]);
    // This object is switched off from the start, so its id must become known without the object
    // ever having been active.
    ASSERT_TRUE(ids["hidden"]);
    EXPECT_EQ(ids["hidden"]->NameText(), "Hidden");
    Engine::DestroyNow(ids["bench"]);
    EXPECT_FALSE(ids["bench"]);
    Load("Two");
    // Instance() is asked again instead of using ids, which might not outlast the change of scene.
    EXPECT_FALSE((*UniqueIdManager::Instance())["hidden"]);
}

TEST_F(ScenesTest, ScenesChangeBehindTheirTransition) {
    Load("One");
    SceneLoader::LoadScene("Two", "Curtain");
    EXPECT_TRUE(SceneLoader::IsLoading());
    // Refused, because the scene on its way would be replaced. That Two is the one to arrive below
    // shows that this request isn't kept for later either.
    SceneLoader::LoadScene("Level", "Curtain");
    EXPECT_TRUE(log.Contains("Trying to load scene non additively while a current loading is still in progress"));
    Engine::Game::Frames(10);
    EXPECT_EQ(Engine::ActiveScene()->Name(), "One") << "not before the screen is covered";
    Engine::Game::Frames(10);
    EXPECT_EQ(Engine::ActiveScene()->Name(), "Two");
    // Loading counts as finished once the scene is there, while the curtain is still opening.
    EXPECT_FALSE(SceneLoader::IsLoading());

    // While the first curtain still opens, the next one takes its place.
    SceneLoader::LoadScene("Level", "Curtain");
    Engine::Game::Frames(1);
    EXPECT_EQ(Engine::FindAll<Curtain>().size(), 1u);
    Engine::Game::Frames(60);
    EXPECT_EQ(Engine::ActiveScene()->Name(), "Level");
    // The loader removes itself after the last transition has ended.
    EXPECT_TRUE(Engine::FindAll<SceneLoader>().empty());

    // Additive requests join each other, and the scene that stands.
    SceneLoader::LoadScene("One", true, "Curtain");
    // Unlike the request for Level during the first load, an additive one is accepted while
    // another is under way. Level, One and Two make the three scenes.
    SceneLoader::LoadScene("Two", true, "Curtain");
    Engine::Game::Frames(60);
    EXPECT_EQ(Engine::Scenes().size(), 3u);
}

TEST_F(ScenesTest, ASceneThatCantBeReadIsNotEvenSetOutFor) {
    WriteContent("Scenes/Torn.json", R"({"objects": [{"na)");
    // Readable JSON, but without the list of objects that makes a scene.
    WriteContent("Scenes/Shapeless.json", "{}");
    Load("Level");
    // A reference rather than a pointer, so that it turns empty if the old scene is taken down
    // after all.
    const Engine::Ref events = Engine::FindFirst<Engine::EventSystem>();
    int errors = 0;
    for (const char* scene : {"Missing", "Torn", "Shapeless"}) {
        SceneLoader::LoadScene(scene, "Curtain");
        // Asked without a frame in between: the scene has to be checked before any curtain is
        // made.
        EXPECT_FALSE(SceneLoader::IsLoading() || Engine::FindFirst<Curtain>()) << scene;
        Engine::Game::Frames(60);
        EXPECT_TRUE(events && events->Enabled()) << scene;
        // Exactly one error for each scene, so the total goes 1, 2, 3 and a failed load isn't
        // tried again in the 60 frames.
        EXPECT_EQ(log.Errors(), ++errors) << scene;
    }
}

}  // namespace

#pragma once

#include "flow/dialogs/DialogManager.h"
#include "minigames/MiniGameActivity.h"
#include "minigames/MiniGamesUI.h"
#include "services/GameObjectExtensions2.h"
#include "services/bundles/BundleAssets.h"
#include "story/SmallHotelTest.h"

// A day whose only cut-scene is one of the story's mini-games, with all that is said in it. The task "Sign" follows.
class MiniGameTest : public SmallHotelTest {
public:
    using MapTest::PlaceOf;
    using MapTest::Settle;
    using MapTest::Tap;
    using MapTest::Wait;

    static MiniGamesUI& Panel() { return *Map().minigamesUI->Get<MiniGamesUI>(); }
    static MiniGameActivity& Game() { return *Panel().minigame; }
    // Of the game, at any depth; the name can be a path.
    static Engine::SceneObject* Part(const std::string& name) {
        return TransformExtensions::FindRecursively(Game().Host(), name);
    }
    // On the screen, of a point of the game's picture.
    static Engine::Vector2 At(float x, float y) {
        return Engine::Vector2(Map().uiCamera->WorldToScreen(Game().Host()->PointToWorld({x, y, 0})));
    }
    static bool IsShown() { return MapFSM::Instance() && Map().minigamesUI->ActiveSelf(); }
    static bool IsTalking() { return DialogManager::Instance()->Host()->ActiveSelf(); }
    static bool IsPlayersTurn() { return IsShown() && Map().minigamesUI->Find("Turn")->ActiveSelf(); }

    // Of a finger that is down.
    static void Slide(Engine::Vector2 from, Engine::Vector2 to, int frames = 20) {
        for (int frame = 1; frame <= frames; frame++) {
            Engine::Input::SimulateMove(glm::mix(from, to, float(frame) / float(frames)));
            Engine::Game::Frames(1);
        }
    }
    static void Press(Engine::Vector2 place, int finger = 0) {
        Engine::Input::SimulatePress(place, finger);
        Engine::Game::Frames(2);
    }
    static void Release(Engine::Vector2 place, int finger = 0) {
        Engine::Input::SimulateRelease(place, finger);
        Engine::Game::Frames(2);
    }
    static void Drag(Engine::Vector2 from, Engine::Vector2 to, float secondsHeld = 0) {
        Press(from);
        Slide(from, to);
        Settle(secondsHeld);
        Release(to);
    }
    // Reads all that is said, until it is the player's turn or the panel has gone.
    static void HearOut() {
        for (int i = 0; i < 200 && IsShown() && !IsPlayersTurn(); i++) {
            Settle(0.3f);
            if (IsTalking() && DialogManager::Instance()->DoneWriting()) Tap(Engine::Vector2(20, 20));
        }
    }

protected:
    // Of a game like "Monday/Fountain".
    static Json Play(const std::string& game) {
        const std::string path = "Story/" + game;
        return Node("MiniGameNode", {{"prefabReference", Reference(path)},
                                     {"minigameIntro", path + "_Intro"},
                                     {"minigameOutro", path + "_Outro"}});
    }
    // Returns when the player can begin with the first.
    void Begin(const Steps& games) {
        OpenDay(games);
        AwaitTurn();
    }
    void OpenDay(const Steps& games) {
        WriteStory({{{CutScene("Games", games), TaskStep("Sign")}}});
        // The test's day doesn't lie in the games' bundles, as theirs do.
        OpenBundles();
        for (const Json& game : games) {
            AssetBundleAssetReference reference;
            reference.assetGUID = game["prefabReference"]["assetGUID"];
            LoadReferenced<Engine::SceneObject>(reference);
        }
        OpenMap();
    }
    void Begin(const std::string& game) { Begin(Steps{Play(game)}); }
    static void AwaitTurn() {
        ASSERT_TRUE(Wait(10, IsShown));
        HearOut();
        ASSERT_TRUE(IsPlayersTurn());
    }
    // What the analytics were told of each game, when the cut-scene is over: "Skip" or "No Skip".
    std::vector<std::string> Endings() {
        EXPECT_TRUE(Wait(10, [] { return OpenSteps() == "Sign"; }));
        std::vector<std::string> endings;
        for (const Json& event : Told("minigameCompleted")) endings.push_back(event["sceneSkip"]);
        return endings;
    }
};

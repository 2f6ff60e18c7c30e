/*
 * Checks how singletons are found, made, refused and ended, how counted locks signal and are held,
 * and when debug output reaches the log. Two empty singleton classes serve as subjects, one of
 * them persistent. Their instances live in the engine's shared state, so the fixture resets the
 * game before each of its tests. The lock and log tests do without that reset.
 */
#include <gtest/gtest.h>

#include "core/Debug.h"
#include "core/Enumerations.h"
#include "core/LockCounter.h"
#include "core/Persistent.h"
#include "core/Singleton.h"
#include "engine/Game.h"
#include "engine/objects/Scene.h"
#include "engine/system/Log.h"

using Gemvale::Core::Utils::PersistentSingleton;
using Gemvale::Core::Utils::Singleton;

namespace {

class Keeper : public Singleton<Keeper> {
    BOOST_DESCRIBE_CLASS(Keeper, (Singleton<Keeper>), (), (), ())
};
REGISTER_CLASS(Keeper)

class Traveller : public PersistentSingleton<Traveller> {
    BOOST_DESCRIBE_CLASS(Traveller, (PersistentSingleton<Traveller>), (), (), ())
};
REGISTER_CLASS(Traveller)

class SingletonTest : public testing::Test {
protected:
    void SetUp() override { Engine::Game::ResetAll(); }
};

TEST_F(SingletonTest, IsFoundInTheSceneEvenWhenSwitchedOffAndElseMadeOnce) {
    EXPECT_FALSE(Keeper::IsInstanceValid());
    Keeper* made = Keeper::Instance();
    ASSERT_TRUE(made);
    EXPECT_EQ(made->Name(), "Keeper");
    EXPECT_EQ(Keeper::Instance(), made);

    // The made one has to go first, or the authored one would be a second and Instance() would
    // throw.
    Engine::DestroyNow(made->Host());
    auto* object = Engine::NewObject("Authored");
    object->SetActive(false);
    auto* authored = object->AddComponent<Keeper>();
    EXPECT_EQ(Keeper::Instance(), authored);
    EXPECT_TRUE(Keeper::IsInstanceValid());
}

TEST_F(SingletonTest, TwoAreRefusedAndTheSurvivorIsFound) {
    auto* first = Engine::NewObject("First")->AddComponent<Keeper>();
    auto* second = Engine::NewObject("Second")->AddComponent<Keeper>();
    // The refusal isn't remembered: once one of the two is destroyed, the same call succeeds.
    EXPECT_THROW(Keeper::Instance(), std::logic_error);
    Engine::DestroyNow(second->Host());
    EXPECT_EQ(Keeper::Instance(), first);
}

TEST_F(SingletonTest, NothingComesBackAfterQuitting) {
    Keeper* keeper = Keeper::Instance();
    bool told = false;
    // The callback must still find the instance valid, which ends only by the time
    // OnApplicationQuit returns.
    keeper->OnBeforeApplicationQuit = [&told] { told = Keeper::IsInstanceValid(); };
    keeper->OnApplicationQuit();
    EXPECT_TRUE(told);
    EXPECT_FALSE(Keeper::IsInstanceValid());
    // Code that runs during shutdown must expect null here, as no new instance is made.
    EXPECT_EQ(Keeper::Instance(), nullptr);
}

TEST_F(SingletonTest, APersistentOneBelongsToNoScene) {
    EXPECT_EQ(Traveller::Instance()->Host()->Scene(), nullptr);
}

TEST(LockCounterTest, SignalsOnlyTheFirstLockAndTheLastUnlock) {
    Match3Engine::LockCounter counter;
    Engine::Object listener;
    int locked = 0;
    int unlocked = 0;
    counter.OnLocked.Add(&listener, [&](Match3Engine::LockCounter*) { locked++; });
    counter.OnUnlocked.Add(&listener, [&](Match3Engine::LockCounter*) { unlocked++; });

    // An unlock at zero is ignored. Were it counted as -1, the next three calls would end at 0 and
    // not at 1.
    counter.Unlock();
    counter.Lock();
    counter.Lock();
    counter.Unlock();
    EXPECT_EQ(counter.LockCount(), 1);
    EXPECT_EQ(locked, 1);
    EXPECT_EQ(unlocked, 0);
    counter.Lock();
    // With true, both locks go at once: 2 becomes 0, with a single signal.
    counter.Unlock(true);
    EXPECT_TRUE(counter.IsUnlocked());
    EXPECT_EQ(unlocked, 1);
}

TEST(LockCounterTest, AHoldIsOneLockWhereverItMoves) {
    // Declared outside the block so that it outlives the counter.
    Match3Engine::LockHold hold;
    {
        Match3Engine::LockCounter counter;
        hold = Match3Engine::LockHold(counter);
        // The new hold locks before the old one lets go, so the count runs 1, 2, 1.
        hold = Match3Engine::LockHold(counter);
        Match3Engine::LockHold moved = std::move(hold);
        EXPECT_EQ(counter.LockCount(), 1);
        { const Match3Engine::LockHold copy = moved; }
        EXPECT_EQ(counter.LockCount(), 1);
        moved = {};
        EXPECT_TRUE(counter.IsUnlocked());
        hold = Match3Engine::LockHold(counter);
    }
    hold = {};  // the counter went first
}

TEST(DebugTest, SpeaksOnlyWhenSwitchedOn) {
    using Gemvale::Core::Debug;
    Engine::Log::Capture log;
    Debug::LogError("silent");
    Debug::Enabled = true;
    Debug::LogError("Locks = ", 3, ", share = ", 0.5f, ", kind = ", Gemvale::Core::Types::TileType::SPECIAL_BOMB);
    // The switch is static and would stay on for later tests.
    Debug::Enabled = false;
    ASSERT_EQ(log.Lines().size(), 1u);
    EXPECT_TRUE(log.Contains("Locks = 3, share = 0.5, kind = SPECIAL_BOMB"));
}

}  // namespace

// The promises that all game code leans on: lives of objects, events, routines, copies, scenes.
#include <gtest/gtest.h>

#include "engine/Game.h"
#include "engine/Time.h"
#include "engine/content/Resources.h"
#include "engine/objects/Callback.h"
#include "engine/objects/Routine.h"
#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "engine/system/Log.h"

namespace Engine {
namespace {

// One list for all diarists, so the order of hooks across objects can be checked.
std::vector<std::string> diary;

// Reading empties the diary, so each check sees what came since the last one; some tests call it
// just to drop what their setup wrote.
std::string Diary() {
    std::string all;
    for (const std::string& line : diary) all += (all.empty() ? "" : " ") + line;
    diary.clear();
    return all;
}

// Holds more of its own kind, so copying it has to go down through nested records.
struct Pocket {
    int coins = 0;
    std::vector<Pocket> inner;

    BOOST_DESCRIBE_STRUCT(Pocket, (), (coins, inner))
};

// Writes down what happens to it.
class Diarist : public Component {
public:
    Event<int> OnSaid;
    Ref<Diarist> friendly;
    std::vector<Ref<SceneObject>> places;
    Pocket pocket;
    bool sleepsAtOnce = false;

    void OnCreate() override {
        Write("create");
        // Switches the object off in the middle of its own activation.
        if (sleepsAtOnce) Host()->SetActive(false);
    }
    void OnEnable() override { Write("enable"); }
    void OnStart() override { Write("start"); }
    // Counted rather than written, or every frame would fill the diary.
    void OnUpdate() override { updates++; }
    void OnDisable() override { Write("disable"); }
    // The number of children tells whether they are still attached when the hook runs.
    void OnDestroy() override { Write("destroy:" + std::to_string(Host()->ChildCount())); }
    void Write(const std::string& what) { diary.push_back(Name() + "." + what); }
    void Hear(int value) { Write("hear" + std::to_string(value)); }

    int Age() const { return age; }
    // Doubles on purpose: a copy made through the setter would differ from its source.
    void SetAge(int value) { age = value * 2; }

    int updates = 0;

private:
    int age = 1;

    BOOST_DESCRIBE_CLASS(Diarist, (Component), (Age, SetAge, friendly, places, pocket, sleepsAtOnce), (), (age))
};

// The same hooks under a type of its own, registered with order -5 so that it comes before a plain
// Diarist.
class EarlyDiarist : public Diarist {
    BOOST_DESCRIBE_CLASS(EarlyDiarist, (Diarist), (), (), ())
};

// Leaves a copy of itself behind.
class Heirloom : public Component {
public:
    static inline Ref<SceneObject> copy;

    void OnDestroy() override {
        // The copy carries an Heirloom too, and without this check its own end would produce a
        // further copy.
        if (!copy.WasSet()) copy = Instantiate(Host());
    }

    BOOST_DESCRIBE_CLASS(Heirloom, (Component), (), (), ())
};

// Puts something new below itself while it goes.
class LateGift : public Component {
public:
    void OnDestroy() override { NewObject("Gift", Host())->AddComponent<Diarist>(); }

    BOOST_DESCRIBE_CLASS(LateGift, (Component), (), (), ())
};

class Core : public testing::Test {
protected:
    void SetUp() override {
        Game::ResetAll();
        diary.clear();
    }
    void TearDown() override { Game::ResetAll(); }
    Log::Capture log;
};

// The parent is inactive while the components are added, so no hook runs until it is switched on.
TEST_F(Core, HooksComeInTheirOrder) {
    SceneObject* parent = NewObject("Parent");
    parent->SetActive(false);
    parent->AddComponent<Diarist>();
    SceneObject* child = NewObject("Child", parent);
    child->AddComponent<EarlyDiarist>();
    EXPECT_EQ(Diary(), "");
    parent->SetActive(true);
    EXPECT_EQ(Diary(), "Child.create Parent.create Child.enable Parent.enable") << "an order number sorts every pass";
    Game::Frame(0.01f);
    EXPECT_EQ(Diary(), "Child.start Parent.start");
    child->SetActive(false);
    child->SetActive(false);
    child->SetActive(true);
    EXPECT_EQ(Diary(), "Child.disable Child.enable") << "the same value again does nothing, and creation comes once";
    Destroy(parent);
    Destroy(parent);
    const Ref<SceneObject> ref = parent;
    EXPECT_TRUE(ref && parent->IsDoomed());
    Game::Frame(0.01f);
    // Here the tree decides, not the order number: the parent goes first. All are disabled before
    // any is destroyed, and the child still hangs on its parent when that one's hook runs.
    EXPECT_EQ(Diary(), "Parent.disable Child.disable Parent.destroy:1 Child.destroy:0");
    EXPECT_FALSE(ref);
    EXPECT_EQ(ref->NameText(), "Parent") << "fields stay readable until the scene changes";
}

TEST_F(Core, AnObjectMaySwitchItselfOffAtItsCreation) {
    SceneObject* object = NewObject("One");
    object->SetActive(false);
    object->AddComponent<Diarist>()->sleepsAtOnce = true;
    // Creation switches the object off again, so neither enable nor disable is heard.
    object->SetActive(true);
    EXPECT_EQ(Diary(), "One.create");
    // What is doomed before its start is never started.
    SceneObject* late = NewObject("Two");
    late->AddComponent<Diarist>();
    Destroy(late);
    Game::Frame(0.01f);
    EXPECT_EQ(Diary(), "Two.create Two.enable Two.disable Two.destroy:0");
}

TEST_F(Core, CopiesTakeMembersAndPointIntoThemselves) {
    SceneObject* source = NewObject("Source");
    SceneObject* outside = NewObject("Outside");
    auto* first = source->AddComponent<Diarist>();
    SceneObject* inner = NewObject("Inner", source);
    first->friendly = inner->AddComponent<Diarist>();
    first->places = {inner, outside};
    // Stores 8. If copying went through SetAge, the copy would have 16.
    first->SetAge(4);
    first->pocket.inner.push_back({3, {}});
    Diary();

    Diarist* copy = Instantiate(first);
    EXPECT_EQ(copy->Name(), "Source");
    EXPECT_EQ(copy->Age(), 8) << "plain members are copied, no setter is called";
    // References into the copied tree are turned to the matching object of the copy; the one to
    // Outside stays as it is.
    EXPECT_EQ(copy->friendly, copy->Host()->Child(0)->Get<Diarist>());
    EXPECT_EQ(copy->places[0], copy->Host()->Child(0));
    EXPECT_EQ(copy->places[1], outside);
    EXPECT_EQ(copy->pocket.inner[0].coins, 3);
    // All creations come before the first enable, so an object can rely on the others of its tree
    // being created.
    EXPECT_EQ(Diary(), "Source.create Inner.create Source.enable Inner.enable");
}

TEST_F(Core, WhatComesWhileItsParentGoesSaysGoodbyeToo) {
    // The giver is no Diarist, so the diary holds the gift alone: it gets its full life although
    // its parent is already going.
    DestroyNow(NewObject("Giver")->AddComponent<LateGift>()->Host());
    EXPECT_EQ(Diary(), "Gift.create Gift.enable Gift.disable Gift.destroy:0");
}

TEST_F(Core, AnObjectCanBeCopiedWhileItGoes) {
    SceneObject* object = NewObject("Flower");
    NewObject("Petal", object)->AddComponent<Diarist>()->pocket.coins = 3;
    object->AddComponent<Heirloom>();
    // The copy is taken in the parent's hook, at which time the petal below it is still whole.
    DestroyNow(object);
    ASSERT_TRUE(Heirloom::copy);
    ASSERT_EQ(Heirloom::copy->ChildCount(), 1);
    EXPECT_EQ(Heirloom::copy->Child(0)->Get<Diarist>()->pocket.coins, 3);
}

// Does to others what is asked for, while it goes itself.
class Mourner : public Component {
public:
    std::function<void()> act;
    void OnDestroy() override {
        if (act) act();
    }
    BOOST_DESCRIBE_CLASS(Mourner, (Component), (), (), ())
};

// Room is being destroyed when its hook moves Guest into House and destroys House, which is Room's
// own parent.
TEST_F(Core, WhatHooksDoToATreeThatGoes) {
    SceneObject* house = NewObject("House");
    SceneObject* room = NewObject("Room", house);
    SceneObject* guest = NewObject("Guest");
    house->AddComponent<Diarist>();
    room->AddComponent<Diarist>();
    guest->AddComponent<Diarist>();
    Game::Frame(0.01f);
    Diary();
    room->AddComponent<Mourner>()->act = [=] {
        guest->SetParent(house);  // goes along, hooks and all
        DestroyNow(house);
        // Room is already going, so this call must not run its hooks a second time.
        DestroyNow(room);
    };
    DestroyNow(room);
    // House still counts two children, Room and the new Guest, and Room's own lines appear once.
    EXPECT_EQ(Diary(), "Room.disable Room.destroy:0 House.disable Guest.disable House.destroy:2 Guest.destroy:0");
    EXPECT_FALSE(guest->IsAlive());
    const int seen = guest->Get<Diarist>()->updates;
    Game::Frames(2);
    // What is gone gets no more updates, yet its fields can still be read here.
    EXPECT_EQ(guest->Get<Diarist>()->updates, seen);

    SceneObject* late = NewObject("Late");
    late->SetParent(house);
    EXPECT_EQ(late->Parent(), nullptr) << "nothing can be put into what is gone";
    Destroy(late, 5);
    // This one is due in the next frame, long before the first call's 5 seconds, and wins.
    Destroy(late);
    Game::Frame(0.01f);
    EXPECT_FALSE(late->IsAlive()) << "the earliest call counts";
}

// No scene change happens here, so memory has to be given back while the scene goes on. Every
// second turn destroys the component before its object, to cover both ways of going.
TEST_F(Core, ALongSceneForgetsWhatWentLongAgo) {
    const Ref<SceneObject> first = NewObject("First");
    DestroyNow(first);
    Ref<SceneObject> last;
    for (int i = 0; i < 12000; i++) {
        last = NewObject("Leaf");
        last->AddComponent<Diarist>();
        if (i % 2) DestroyNow(last->Get<Diarist>());
        DestroyNow(last);
        if (i % 40 == 0) Game::Frame(0.001f);
    }
    diary.clear();
    // The oldest object is given up entirely, while the one destroyed last stays readable.
    EXPECT_EQ(first.Readable(), nullptr);
    EXPECT_EQ(last->NameText(), "Leaf");
}

TEST_F(Core, ReferencesAreSortedByAge) {
    std::vector<Ref<SceneObject>> inOrder;
    for (int round = 0; round < 3; round++) {
        for (int i = 0; i < 5; i++) inOrder.push_back(NewObject("Stone"));
        // Destroys the first stone of each round, so later rounds may get its place back; the
        // order must still follow age, not place.
        DestroyNow(inOrder[std::size_t(round) * 5]);
        delete CreateAsset<TextAsset>();  // frees places in an order of its own
    }
    EXPECT_TRUE(std::is_sorted(inOrder.begin(), inOrder.end()));
}

TEST_F(Core, EventsGoOverASnapshotAndEndWithTheirOwner) {
    auto* speaker = NewObject("Speaker")->AddComponent<Diarist>();
    auto* a = NewObject("A")->AddComponent<Diarist>();
    auto* b = NewObject("B")->AddComponent<Diarist>();
    Diary();
    // Added twice on purpose: equal handlers are kept apart, and each one is called.
    speaker->OnSaid.Add(a, &Diarist::Hear);
    speaker->OnSaid.Add(a, &Diarist::Hear);
    // Adds B anew on each raise, but the snapshot keeps B from hearing the raise during which it
    // was added.
    speaker->OnSaid.Add(a, [&](int) { speaker->OnSaid.Add(b, &Diarist::Hear); });
    speaker->OnSaid.Raise(1);
    EXPECT_EQ(Diary(), "A.hear1 A.hear1");
    // Takes away one of the two equal handlers. The next line matches none and does nothing.
    speaker->OnSaid.Remove(a, &Diarist::Hear);
    speaker->OnSaid.Remove(speaker, &Diarist::Hear);
    speaker->OnSaid.Raise(2);
    EXPECT_EQ(Diary(), "A.hear2 B.hear2");
    DestroyNow(a->Host());
    Diary();
    speaker->OnSaid.Raise(3);
    // The lambda has added B twice by now, on the first and the second raise. It belonged to A and
    // went with it, so no third is added.
    EXPECT_EQ(Diary(), "B.hear3 B.hear3");
    DestroyNow(b->Host());
    EXPECT_TRUE(speaker->OnSaid.Empty());
}

// The reference is taken by value, since a coroutine keeps its parameters across waits and would
// be left with a dangling one otherwise.
Routine Count(Ref<Diarist> who, int steps) {
    for (int i = 0; i < steps; i++) {
        who->Write(std::to_string(i));
        co_await NextFrame{};
    }
}

Routine Nested(Ref<Diarist> who) {
    co_await Count(who, 2);
    who->Write("after");
    co_await Seconds{0.1f};
    who->Write("waited");
    // A fault must end this routine and reach the log without breaking the frame.
    throw std::runtime_error("a fault in game code");
}

TEST_F(Core, RoutinesResumeTheirCallerAndEndWithTheirObject) {
    auto* one = NewObject("R")->AddComponent<Diarist>();
    Diary();
    const RoutineHandle handle = StartRoutine(one, Nested(one));
    EXPECT_EQ(Diary(), "R.0") << "the first stretch runs inside the call";
    Game::Frame(0.01f);
    // The start hook comes before waiting routines are resumed.
    EXPECT_EQ(Diary(), "R.start R.1");
    Game::Frame(0.01f);
    // The inner routine finishes in this frame and its caller goes on within the same one.
    EXPECT_EQ(Diary(), "R.after");
    Game::Frame(0.05f);
    EXPECT_EQ(Diary(), "");
    // 0.05 + 0.06 passes the 0.1 seconds waited for.
    Game::Frame(0.06f);
    EXPECT_EQ(Diary(), "R.waited");
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_TRUE(log.Contains("a fault in game code"));

    // A hundred steps, so that it cannot have ended by itself when it is checked.
    const RoutineHandle second = StartRoutine(one, Count(one, 100));
    one->SetEnabled(false);
    Game::Frame(0.01f);
    EXPECT_TRUE(second.IsRunning()) << "a disabled component's routines go on";
    one->Host()->SetActive(false);
    one->Host()->SetActive(true);
    EXPECT_FALSE(second.IsRunning()) << "deactivation ends them";
    Diary();
    Game::Frame(0.01f);
    EXPECT_EQ(Diary(), "");
}

// Stops the very routine that is running. It goes on to its next wait, so "still" is written, and
// it is not resumed from there.
Routine EndItself(Ref<Diarist> who, bool wholeObject) {
    if (wholeObject) {
        DestroyNow(who->Host());
    } else {
        StopAllRoutines(who);
    }
    // After DestroyNow this writes through a destroyed component, which works because its fields
    // stay readable for a while.
    who->Write("still");
    co_await NextFrame{};
    who->Write("never");
}

TEST_F(Core, ARoutineMayStopItselfAndDestroyItsObject) {
    for (const bool wholeObject : {false, true}) {
        auto* one = NewObject("S")->AddComponent<Diarist>();
        Diary();
        StartRoutine(one, EndItself(one, wholeObject));
        Game::Frames(2);
        EXPECT_EQ(Diary().find("never"), std::string::npos);
    }
}

Routine WaitForAnother(Ref<Diarist> who, RoutineHandle other) {
    co_await other;
    who->Write("heard");
}

TEST_F(Core, WhoWaitsForAStoppedRoutineIsNotResumed) {
    auto* one = NewObject("W")->AddComponent<Diarist>();
    // Both write their first line inside this call; the Diary call further down drops those lines.
    const RoutineHandle ends = StartRoutine(one, Count(one, 2)), stopped = StartRoutine(one, Count(one, 2));
    const RoutineHandle waiter = StartRoutine(one, WaitForAnother(one, ends));
    StartRoutine(one, WaitForAnother(one, stopped));
    stopped.Stop();
    Diary();
    Game::Frames(4);
    // One "heard" is from the waiter whose routine ran to its end; the other waiter stays silent
    // and logs no error.
    EXPECT_EQ(Diary(), "W.start W.1 W.heard");
    EXPECT_FALSE(waiter.IsRunning());
    DestroyNow(one->Host());
    // On a destroyed owner the routine does not even begin, so no "W.0" shows up in the last
    // check.
    EXPECT_FALSE(StartRoutine(one, Count(one, 2)).IsRunning());
    EXPECT_EQ(log.Errors(), 0);
    EXPECT_EQ(Diary(), "W.disable W.destroy:0");
}

class FixedDiarist : public Component {
public:
    void OnFixedUpdate() override { times.push_back(Time::Now()); }
    std::vector<float> times;
    BOOST_DESCRIBE_CLASS(FixedDiarist, (Component), (), (), ())
};

TEST_F(Core, TimeRunsInFixedStepsInsideFrames) {
    auto* one = NewObject("F")->AddComponent<FixedDiarist>();
    // Steps are 0.02 long, so two fit, at 0.02 and 0.04. Inside a step the time is that of the
    // step; after the frame it is 0.05.
    Game::Frame(0.05f);
    ASSERT_EQ(one->times.size(), 2u);
    EXPECT_FLOAT_EQ(one->times[1], 0.04f);
    EXPECT_FLOAT_EQ(Time::Now(), 0.05f);
    int rang = 0;
    After(one, 0.1f, [&] { rang++; });
    one->Host()->SetActive(false);
    // Three frames make 0.12, past the 0.1 of the timer, which rings once.
    Game::Frames(3, 0.04f);
    EXPECT_EQ(rang, 1) << "a timer also runs while its owner is inactive";
    // With the time standing still no fixed step comes due, however many frames pass.
    Time::SetScale(0);
    const std::size_t before = one->times.size();
    one->Host()->SetActive(true);
    Game::Frames(3, 0.04f);
    EXPECT_EQ(one->times.size(), before);
    Time::SetScale(100'000);
    // 0.02 at this scale is 2000 seconds, or 100,000 steps; the frame stops after 100 of them.
    Game::Frame(0.02f);
    EXPECT_EQ(one->times.size(), before + 100) << "a frame ends, however fast the time goes";
}

TEST_F(Core, CallbacksOutliveOrFollowTheirOwner) {
    auto* owner = NewObject("O")->AddComponent<Diarist>();
    int calls = 0;
    const Action held(owner, [&] { calls++; });
    const Action free([&] { calls += 10; });
    Action replaced;
    replaced = [&] {
        // The callback drops itself while it runs, and what it has captured must last until its
        // end. The second call then meets an empty callback and does nothing.
        replaced = nullptr;
        calls += 100;
    };
    replaced();
    replaced();
    DestroyNow(owner->Host());
    held();
    free();
    // 100 from the replaced one and 10 from the free one; the held one went silent with its owner.
    EXPECT_EQ(calls, 110);
}

TEST_F(Core, LookUpsJudgeActivityBelowTheSearchedObject) {
    SceneObject* root = NewObject("Root");
    SceneObject* on = NewObject("On", root);
    SceneObject* off = NewObject("Off", root);
    auto* inOn = on->AddComponent<Diarist>();
    auto* inOff = off->AddComponent<EarlyDiarist>();
    off->SetActive(false);
    root->SetActive(false);
    // Root is off itself, but that does not count in a search that begins at Root; Off is left out
    // because it is switched off below it.
    EXPECT_EQ(root->GetAllInChildren<Diarist>(), std::vector<Diarist*>{inOn});
    EXPECT_EQ(root->GetAllInChildren<Diarist>(true).size(), 2u);
    // The searched object's own switch is ignored, so Off finds its own component.
    EXPECT_EQ(off->GetInChildren<Diarist>(), inOff);
    EXPECT_EQ(inOff->GetInParents<EarlyDiarist>(), inOff);
    // A search through the scene does heed that Root is inactive, while a search from an object,
    // as in the last check, also finds inactive children.
    EXPECT_EQ(Find("Root/On"), nullptr);
    root->SetActive(true);
    EXPECT_EQ(Find("Root/On"), on);
    EXPECT_EQ(root->Find("Off"), off);
}

TEST_F(Core, PosesFollowParents) {
    SceneObject* parent = NewObject("P");
    SceneObject* child = NewObject("C", parent);
    child->SetLocalPosition({1, 0, 0});
    parent->SetPosition({0, 2, 0});
    parent->SetEuler({0, 0, 90});
    parent->SetLocalScale(2);
    // The child's (1, 0, 0) becomes (2, 0, 0) by the scale, (0, 2, 0) by the turn about z, and (0,
    // 4, 0) once the parent's place is added.
    EXPECT_NEAR(Distance(child->Position(), {0, 4, 0}), 0, 1e-5f);
    // Leaving the parent keeps place and rotation in the world, so the local values have to
    // change.
    child->SetParent(nullptr);
    EXPECT_NEAR(Distance(child->Position(), {0, 4, 0}), 0, 1e-5f);
    EXPECT_NEAR(child->Euler().z, 90, 1e-3f);
    EXPECT_EQ(ToEuler(LookRotation({1, 0, 0})).y, 90);
}

}  // namespace
}  // namespace Engine

REGISTER_CLASS(Engine::Pocket)
REGISTER_CLASS(Engine::Diarist)
REGISTER_CLASS(Engine::Heirloom)
REGISTER_CLASS(Engine::LateGift)
REGISTER_CLASS(Engine::Mourner)
REGISTER_CLASS(Engine::EarlyDiarist, .Order(-5))
REGISTER_CLASS(Engine::FixedDiarist)

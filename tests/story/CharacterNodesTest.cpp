#include "characters/nodes/CharacterNodes.h"

#include "characters/MeshWalker.h"
#include "characters/skins/SkinData.h"
#include "engine/Time.h"
#include "engine/system/Random.h"
#include "sequences/SequencePlayer.h"
#include "story/CastTest.h"

namespace {

using Engine::Vector3;

class CharacterNodesTest : public CastTest {
protected:
    void NewGraph() {
        graph = Engine::CreateAsset<SequenceGraph>();
        player = Engine::NewObject("Player")->AddComponent<SequencePlayer>();
        last = nullptr;
    }
    // Behind the node that was added last.
    template <class T>
    T& Then(const std::string& who) {
        T* node = graph->AddNode<T>(std::to_string(graph->Nodes().size()));
        node->characterRef = DataOf(who);
        if (last) last->Connect("output", node);
        last = node;
        return *node;
    }
    template <class T>
    T& Go(const std::string& who, Vector3 position, float facing = 0) {
        T& node = Then<T>(who);
        node.worldPos = position;
        node.worldRot = Facing(facing);
        return node;
    }
    CharacterAnimateNode& Do(const std::string& who, const std::string& gesture) {
        auto& node = Then<CharacterAnimateNode>(who);
        node.animIdentifierRef = {"Cast/Gestures/" + gesture};
        node.waitUntilFinish = true;
        return node;
    }
    // How long it takes.
    float Play() {
        const float start = Engine::Time::Now();
        player->Run(graph);
        EXPECT_TRUE(Wait(60, [this] { return !player->CurrentGraph(); })) << player->DescribeOpenNodes();
        return Engine::Time::Now() - start;
    }

    void WriteScene() {
        NewGraph();
        Go<CharacterSetPosition>("Odalie", {-5, 0, 0});
        Go<CharacterSetPosition>("Marlo", {-5, 0, 5});
        Do("Marlo", "Wave");
        Go<CharacterMoveTo>("Marlo", {-9, 0, 9}).unload = true;
        Go<CharacterMoveTo>("Odalie", {5, 0, 0}, 270);
        Then<CharacterChangeIdleNode>("Odalie").idleIdRef = {"Cast/Idles/Sitting"};
        Then<CharacterSetSkinNode>("Odalie").skinRef = {"Cast/Odalie/Skins/Work"};
    }

    void AddAnyNode(Engine::RandomStream& chance);

    SequenceGraph* graph = nullptr;
    SequencePlayer* player = nullptr;
    SequenceBaseNode* last = nullptr;
};

TEST_F(CharacterNodesTest, AReplayLeavesEverybodyWhereThePlayDidAndKeepsThePlayersOutfit) {
    const auto expectEndOfScene = [](const std::string& outfit) {
        Engine::Game::Frames(2);
        const Character& odalie = *OnMap("Odalie");
        EXPECT_LT(Engine::Distance(odalie.Host()->Position(), {5, 0, 0}), 0.25f);
        EXPECT_NEAR(odalie.Host()->Euler().y, 270, 0.5f);
        EXPECT_EQ(ClipOf(odalie), "Sitting");
        EXPECT_EQ(odalie.Data()->GetCurrentSkinData()->friendlyId, outfit);
        EXPECT_EQ(Engine::FindAll<Character>().size(), 1u);
    };
    WriteScene();
    EXPECT_GT(Play(), 6);
    expectEndOfScene("Work");
    OnMap("Odalie")->Data()->SetCurrentSkinData(OnMap("Odalie")->Data()->GetDefaultSkinData());

    Restart();
    EnterStage();
    WriteScene();
    player->RunInstanlyUpTo(graph, std::vector<int>());
    expectEndOfScene("Railway");
    EXPECT_EQ(log.Errors() + log.Warnings(), 0);
}

TEST_F(CharacterNodesTest, WhoIsCalledBackWhileLeavingStays) {
    NewGraph();
    Go<CharacterSetPosition>("Marlo", {-5, 0, 5});
    auto& leave = Go<CharacterMoveTo>("Marlo", {9, 0, 9});
    leave.unload = true;
    leave.wait = false;
    Then<CharacterSayNode>("Marlo").wait = true;
    Go<CharacterSetPosition>("Marlo", {-5, 0, 0});
    Play();
    Engine::Game::Frames(3);
    ASSERT_TRUE(OnMap("Marlo"));

    Engine::DestroyNow(OnMap("Marlo")->Get<MeshWalker>());
    NewGraph();
    Go<CharacterMoveTo>("Marlo", {9, 0, 9});
    EXPECT_LT(Play(), 0.1f) << "who can't walk keeps nobody waiting";
}

TEST_F(CharacterNodesTest, NodesWaitAsLongAsTheyAreAskedTo) {
    NewGraph();
    auto& claps = Do("Marlo", "Clap");
    claps.settings.loops = 2;
    const float length = LoadReferenced<Engine::Clip>({"Cast/Animations/Clap"})->Length();
    EXPECT_FLOAT_EQ(claps.ImmediateDuration(), 2 * length);
    EXPECT_FALSE(OnMap("Marlo"));
    EXPECT_NEAR(Play(), 2 * length, 0.1f);

    NewGraph();
    Then<CharacterSayNode>("Nobody").wait = true;
    EXPECT_NEAR(Play(), 3, 0.05f);

    NewGraph();
    Then<CharacterBackToIdle>("Berthe");
    Then<CharacterChangeIdleNode>("Marlo");
    Then<CharacterChangeIdleNode>("Piggy").idleIdRef = {"Cast/Idles/Sitting"};
    Do("Piggy", "Clap");
    Do("Marlo", "Work").settings.loops = -1;
    Do("Nobody", "Clap");
    Go<CharacterMoveTo>("Nobody", {5, 0, 5});
    Go<CharacterMoveTo>("Piggy", {5, 0, 5}).wait = false;
    Then<CharacterSayNode>("Marlo").textId = "Berthe_name";
    EXPECT_EQ(Play(), 0);
    Engine::Game::Frames(5);
    EXPECT_EQ(ClipOf(*OnMap("Marlo")) + " " + SaidBy(*OnMap("Marlo")), "Work Berthe");
    EXPECT_TRUE(OnMap("Piggy")->IsWalking());
    EXPECT_FALSE(OnMap("Berthe"));
    EXPECT_TRUE(log.Contains("has no animation") && log.Contains("has no idle") && log.Contains("can't be brought"));
}

void CharacterNodesTest::AddAnyNode(Engine::RandomStream& chance) {
    const auto anyOf = [&]<class T>(std::initializer_list<T> all) {
        return all.begin()[chance.Int(0, int(all.size()))];
    };
    const auto maybe = [&] { return chance.Int(0, 4) == 0; };
    const std::string who = anyOf({"Odalie", "Odalie", "Odalie", "Odalie", "Piggy", "Nobody"});
    const Vector3 place{anyOf({-6.0f, -3.0f, 0.0f, 3.0f, 3.1f, 20.0f, 90.0f}), 0, anyOf({0.0f, 3.0f})};
    switch (chance.Int(0, 12)) {
        case 0:
        case 1:
        case 2: {
            auto& settings = Do(who, anyOf({"Clap", "Work", "Walk", "Juggle"})).settings;
            settings.loops = anyOf({-1, 0, 1, 2});
            settings.speed = anyOf({0.0f, 1.0f, 2.0f, 3.0f});
            settings.interruptMode = AnimationPlayer::PlayRequest::InterruptMode(chance.Int(0, 4));
            break;
        }
        case 3:
        case 4:
        case 5: {
            auto& walk = Go<CharacterMoveTo>(who, place, chance.Float(0, 360));
            walk.wait = !maybe();
            walk.unload = maybe();
            walk.speed = anyOf({0.0f, -1.0f, 9.0f});
            break;
        }
        case 6:
        case 7:
            Then<CharacterChangeIdleNode>(who).idleIdRef = {maybe() ? "" : "Cast/Idles/Sitting"};
            break;
        case 8:
            Go<CharacterSetPosition>(who, place);
            break;
        case 9:
            Then<CharacterBackToIdle>(who);
            break;
        case 10:
            Then<CharacterSetSkinNode>(who).skinRef = {anyOf({"Cast/Odalie/Skins/Work", "Cast/Odalie/Skins/Evening"})};
            break;
        default:
            Then<CharacterUnloadNode>(who);
    }
    last->skip = chance.Int(0, 10) == 0;
}

// Three strands command the same people side by side, while conversations come and go.
TEST_F(CharacterNodesTest, NoCutSceneWaitsForEverWhateverIsAskedOfWhom) {
    Engine::RandomStream chance(1);
    for (int scene = 0; scene < 150; scene++) {
        NewGraph();
        for (int strand = 0; strand < 3; strand++) {
            last = nullptr;
            for (int step = 0; step < 5; step++) AddAnyNode(chance);
        }
        player->Run(graph);
        for (int interruptions = chance.Int(0, 4); interruptions > 0; interruptions--) {
            Engine::Game::Frames(chance.Int(0, 20), 0.05f);
            Character* odalie = OnMap("Odalie");
            if (odalie) chance.Int(0, 3) == 0 ? odalie->ShutUp(true) : odalie->Talk();
        }
        for (int frame = 0; frame < 3000 && player->CurrentGraph(); frame++) Engine::Game::Frame(0.05f);
        ASSERT_FALSE(player->CurrentGraph()) << "scene " << scene << ": " << player->DescribeOpenNodes();
    }
    Engine::Game::Frames(2);
    EXPECT_LE(Engine::FindAll<Character>().size(), 2u);
    EXPECT_EQ(Engine::FindAll<SpeechBubble>(true).size(), Engine::FindAll<Character>().size());
}

}  // namespace

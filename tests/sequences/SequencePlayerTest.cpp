#include <sstream>

#include "engine/objects/Scene.h"
#include "engine/register/Register.h"
#include "sequences/SequencePlayer.h"
#include "services/ServicesTest.h"

// Waits until the test lets it end, and writes down what happens to it.
class TestStep : public SequenceBaseNode {
public:
    static inline std::string diary;
    float seconds = 0;
    bool isQuick = false;
    std::string chosenPort;
    Engine::Action finish;

    float ImmediateDuration() override { return seconds; }
    std::span<const std::string_view> OutputPorts() const override {
        static constexpr std::string_view ports[] = {"output", "output2"};
        return ports;
    }

private:
    void PlayImp(Engine::Action onComplete) override {
        diary += Name() + " ";
        finish = onComplete;
        if (isQuick) finish();
    }
    void PlayInstantlyImp() override { diary += "(" + Name() + ") "; }
    void IteratePorts(bool inputs, const Condition& visit) override {
        if (inputs || chosenPort.empty()) return SequenceBaseNode::IteratePorts(inputs, visit);
        visit(FirstOutput(chosenPort));
    }

    BOOST_DESCRIBE_CLASS(TestStep, (SequenceBaseNode), (seconds), (), ())
};
REGISTER_CLASS(TestStep)

namespace {

class SequencePlayerTest : public ServicesTest {
protected:
    // "A>B A|C": B follows A, and so does C, on A's second port.
    void Make(const std::string& connections) {
        graph = Engine::CreateAsset<SequenceGraph>();
        std::istringstream words(connections);
        for (std::string word; words >> word;) {
            TestStep& from = Step(word[0]);
            from.Connect(word[1] == '>' ? "output" : "output2", &Step(word[2]));
        }
        player = Engine::NewObject("Player")->AddComponent<SequencePlayer>();
        player->OnSequenceGraphCompleted.Add(player, [](auto...) { TestStep::diary += "end "; });
        Diary();
    }
    TestStep& Step(char letter) {
        const std::string name(1, letter);
        return graph->Find(name) ? static_cast<TestStep&>(*graph->Find(name)) : *graph->AddNode<TestStep>(name);
    }
    static std::string Diary() { return std::exchange(TestStep::diary, {}); }
    std::string Finish(char letter) {
        Step(letter).finish();
        return Diary();
    }

    SequenceGraph* graph = nullptr;
    SequencePlayer* player = nullptr;
};

TEST_F(SequencePlayerTest, AJoinWaitsForWhatIsOpenAndNotForBranchesThatWereNotTaken) {
    Make("A>B A>Q B>J Q>C Q|D C>J D>J");
    player->Run(graph);
    player->EnqueueAction([] { TestStep::diary += "queued "; });
    EXPECT_EQ(Finish('A'), "A B Q ");
    EXPECT_EQ(Finish('B'), "");
    Step('Q').chosenPort = "output2";
    EXPECT_EQ(Finish('Q'), "D ");
    EXPECT_EQ(Finish('Q'), "") << "a second completion counts for nothing";
    EXPECT_EQ(Finish('D'), "J ");
    EXPECT_EQ(Finish('J'), "queued end ");
    EXPECT_FALSE(player->CurrentGraph() || graph->Player());
}

TEST_F(SequencePlayerTest, QuickNodesEndTheGraphOnceAndAStoppedOneIsNotHeard) {
    Make("A>B A>C");
    for (const char letter : {'A', 'B', 'C'}) Step(letter).isQuick = true;
    player->Run(graph);
    EXPECT_EQ(Diary(), "A B C end ");

    Step('A').isQuick = false;
    player->Run(graph);
    player->Stop();
    EXPECT_EQ(Finish('A'), "A ");
}

TEST_F(SequencePlayerTest, AResumedGraphIsReplayedInTheOrderOfFinishingUpToItsOpenNodes) {
    Make("A>B A>C C>D D>E B>J E>J");
    Step('B').seconds = 5;
    player->Run(graph, std::vector{4, 99, -1});
    EXPECT_EQ(Diary(), "(A) (C) (D) (B) E ");
    EXPECT_EQ(Finish('E'), "J ");
    EXPECT_EQ(Finish('J'), "end ");

    player->Run(graph, std::vector<int>());
    EXPECT_EQ(Diary(), "(A) (C) (D) (E) (B) (J) end ");
}

TEST_F(SequencePlayerTest, ASkipInABranchPassesTheJoinBehindIt) {
    Make("Q>A Q|B A>C B>J C>J J>K K>Z");
    player->Run(graph);
    Step('Q').chosenPort = "output";
    Finish('Q');
    player->RunInstanlyUpTo(graph, SequencePlayer::Nodes{&Step('C')}, {&Step('Z')});
    EXPECT_EQ(Diary(), "");
    EXPECT_EQ(Finish('A'), "(C) (J) (K) Z ");
}

TEST_F(SequencePlayerTest, GraphsAreReadWithTheirReferencesAndAreFreshInEachScene) {
    WriteContent("Scenes/Bare.json", R"({"objects": []})");
    WriteContent("Day.json", R"({"class": "DayGraph", "nodes": [
        {"class": "TestStep", "name": "A", "nodeGuid": "a", "connections": {"output2": ["@B"]}},
        {"class": "TestStep", "name": "B", "nodeGuid": "b", "seconds": 2}]})");
    WriteContent("Scene.json", R"({"class": "SequenceGraph", "source": "Day@B", "nodes": []})");
    const Engine::Ref<SequenceGraph> scene = Engine::Load<SequenceGraph>("Scene");
    const auto* day = Engine::Load<DayGraph>("Day");
    ASSERT_EQ(scene->source, day->NodeAt(1));
    EXPECT_EQ(scene->source->Inputs().front(), day->Find("A"));
    EXPECT_EQ(scene->source->ImmediateDuration(), 2);
    EXPECT_TRUE(scene->Validate());
    scene->source->skip = true;

    Engine::ActiveScene();
    Engine::LoadScene("Bare");
    Engine::Game::Frames(1);
    EXPECT_FALSE(scene);
    EXPECT_FALSE(Engine::Load<SequenceGraph>("Scene")->source->skip);
    EXPECT_EQ(log.Errors(), 0);
}

TEST_F(SequencePlayerTest, EachFaultOfAGraphIsOneLine) {
    for (const std::string node :
         {R"(7)", R"({"class": "Nothing", "name": "B"})", R"({"class": "Sprite", "name": "B"})",
          R"({"class": "TestStep"})", R"({"class": "TestStep", "name": "A"})",
          R"({"class": "TestStep", "name": "B", "connections": {"output": ["@Z"]}})",
          R"({"class": "TestStep", "name": "B", "connections": {"side": ["@A"]}})"}) {
        WriteContent("Day.json",
                     R"({"class": "DayGraph", "nodes": [{"class": "TestStep", "name": "A"}, )" + node + "]}");
        const Engine::Log::Capture said;
        EXPECT_TRUE(Engine::Load<DayGraph>("Day")->Find("A"));
        EXPECT_EQ(said.Errors(), 1) << node;
        EXPECT_TRUE(said.Contains("Day.json")) << node;
    }
}

}  // namespace

/*
 * Checks the compiler that turns a day's script into graphs and texts, and how its output plays. A
 * test hands script lines to Compile, which writes them as the one day and returns the compiled
 * files in memory. Some tests read the nodes and texts directly, one writes them into the bundles
 * and plays them on the map, and one looks at the faults thrown. The last test validates the
 * game's own days instead.
 */
#include "engine/drawing/Screen.h"
#include "sequences/SequenceBaseGraph.h"
#include "story/MapTest.h"
#include "story/StoryCompiler.h"
#include "story/chapters/ChapterData.h"
#include "story/chapters/SequenceLoaderNode.h"
#include "story/tasks/TaskNode.h"
#include "story/tasks/UpdateTaskStatusNode.h"

namespace {

// The story's tool, with a day of the test's own against the game's map and cast.
class ScriptsTest : public MapTest {
protected:
    void SetUp() override {
        // A list with a single chapter and day makes the compiler read just the script that a test
        // supplies.
        Engine::Files::Write(folder / "content/Story/Chapters.txt", "chapter: One\n    day Day\n");
        WriteContent("Story/Day.txt", "");
        OpenBundles();
        // Every bundle is opened by something that lies in it.
        for (int chapter = 0; DayGraph::Load(chapter, 0); chapter++) {
        }
    }
    // Each call overwrites the script of the call before. A mistake in the script comes out as a
    // thrown Story::Fault.
    Story::Output Compile(const std::string& script) {
        Engine::Files::Write(folder / "content/Story/Day.txt", script);
        return Story::Compile();
    }
    // The classes of a graph's nodes, in order.
    static std::string Classes(const Story::Output& output, const std::string& path) {
        // A blank follows each name, the last one too, so the expected strings end in a blank.
        std::string classes;
        for (const Json& node : output.files.at(path).content["nodes"])
            classes += node["class"].get<std::string>() + " ";
        return classes;
    }

    static constexpr const char* opening = "scene Intro\n place Odalie Yard/GateRight\n place Marlo Yard/GateLeft\n";
};

TEST_F(ScriptsTest, WhatLastsEndsAConversationSoThatNoSkipPassesOverIt) {
    const Story::Output output =
        Compile(std::string(opening) +
                " Odalie happy: One.\n do Marlo Clap & look Yard/Gate\n Marlo, Odalie sad: Two.\n"
                " choose Yard_Sign\n Marlo: Three.\n");
    // The gesture and the camera move leave the conversation open, so the second line needs no new
    // DialogSetup. The choice ends it, and the third line gets one.
    EXPECT_EQ(Classes(output, "Story/Day/Intro"),
              "CharacterSetPosition CharacterSetPosition DialogSetup DialogSayLine CharacterAnimateNode CameraMoveTo "
              "DialogSayLine CustomizeItemNode DialogSetup DialogSayLine ");
    const Json& nodes = output.files.at("Story/Day/Intro").content["nodes"];
    EXPECT_EQ(nodes[2]["speaker0Ref"], Reference("Cast/Marlo/Data")) << "he stands on the left";
    // Node 3 is the first line. The two steps joined by "&" both start from it, hence two
    // connections.
    EXPECT_EQ(nodes[3]["connections"]["output"].size(), 2u);
    // Node 6 is the second line, spoken by Marlo, who is speaker 0. The mood written behind Odalie
    // is hers, although she only listens.
    EXPECT_EQ(nodes[6]["speakerIdx"], 0);
    EXPECT_EQ(nodes[6]["expressionsIdsRefs"][3], Reference("Cast/Expressions/sad"));
    // Conversations are counted from 1 and lines from 0, so line_1 is the second line of the first
    // conversation.
    EXPECT_EQ(output.texts.at("Day_Intro_Talk1_line_1").english, "Two.");
}

TEST_F(ScriptsTest, AQuestionBeginsAConversationOfWhichItsRepliesAreAPart) {
    const Story::Output output = Compile(
        std::string(opening) +
        " Marlo: Good morning.\n ask Marlo Odalie: Well?\n  sad: No.\n   Marlo: Oh.\n  happy: Yes.\n   Marlo: Ah.\n"
        " Odalie: Two jobs, then.\n");
    // The second DialogSetup belongs to the question. Each reply's branch begins with a wait, and
    // the line after the branches needs no third setup.
    EXPECT_EQ(Classes(output, "Story/Day/Intro"),
              "CharacterSetPosition CharacterSetPosition DialogSetup DialogSayLine DialogSetup DialogMultiOption "
              "NodeWaitForSeconds DialogSayLine NodeWaitForSeconds DialogSayLine DialogSayLine ");
    // The lines inside the replies are counted too: "Oh." is 0 and "Ah." is 1, which makes this
    // one 2.
    EXPECT_EQ(output.texts.at("Day_Intro_Talk2_line_2").english, "Two jobs, then.");
}

TEST_F(ScriptsTest, AMoodShowsInHowPeopleTalkUnlessTheySitOrGesture) {
    const Story::Output output =
        Compile(std::string(opening) +
                " sit Odalie\n Odalie sad: One.\n walk Odalie Yard/Gate\n Odalie sad: Two.\n Odalie sad Shrug: Three.\n"
                " Odalie, Marlo sad: Four.\n");
    std::string ways;
    for (const Json& node : output.files.at("Story/Day/Intro").content["nodes"]) {
        // A line without an animation has no such entry and is noted as "-".
        if (node["class"] == "DialogSayLine")
            ways += node.value("/animIdentifierRef/assetGUID"_json_pointer, "-") + " ";
    }
    // She sits for the first line, so no gesture is set. Walking ends the sitting, and the second
    // line takes the mood's gesture. The third names its own, which wins. In the fourth the mood
    // is Marlo's, and Odalie speaks without one.
    EXPECT_EQ(ways, "- Cast/Gestures/TalkSad Cast/Gestures/Shrug - ");
}

TEST_F(ScriptsTest, ASaveFromBeforeAnEditResumesAtTheSameTask) {
    const std::string sign = "task Yard_Sign costs 1: Sign\n", flowers = "task Yard_Flowers costs 1: Flowers\n";
    // The edit drops the first line, puts new steps behind the sign's task and adds a task at the
    // end. Positions in the day therefore shift, and a save has to find its place by the task.
    const Story::Output before =
        Compile(opening + (" Marlo: One.\n Odalie: Two.\n" + sign) + " done\n" + flowers + " Marlo: Three.\n done\n");
    const Story::Output after =
        Compile(opening + (" Odalie: Two.\n" + sign) + " Marlo: New.\n walk Marlo Yard/Gate\n done\n" + flowers +
                " done\ntask Yard_Benches costs 1: Benches\n done\n");
    // The files and their list must be in place before the map is opened, since the map plays from
    // them.
    const auto ship = [&](const Story::Output& output) {
        for (const auto& [path, file] : output.files) WriteBundled(path, file.content);
        ListBundled();
        OpenMap();
    };
    // Taps through all that is said and shown, and gives the task that waits then.
    const auto nextTask = [] {
        const auto tasks = [] { return Map().chapterSequencePlayer->GetOpenTasks(); };
        // The limit of 100 taps turns a story that hangs into a failed comparison, with the open
        // steps as its text.
        for (int taps = 0; taps < 100 && (tasks().empty() || !IsIdle()); taps++) {
            const Engine::SceneObject* close = ButtonNamed("close");
            Tap(close ? PlaceOf(close) : Engine::Screen::Size() * Engine::Vector2(0.5f, 0.15f));
            Settle(0.5f);
        }
        // Two tasks open at once count as stuck too, as the scripts here offer one at a time.
        return tasks().size() == 1 ? tasks()[0]->task.id : "stuck at " + OpenSteps();
    };

    ship(before);
    Savegame::Current().starsCount = 3;
    ASSERT_EQ(nextTask(), "Yard_Sign");
    PayFor("Yard_Sign");
    ASSERT_EQ(nextTask(), "Yard_Flowers");

    ship(after);
    EXPECT_TRUE(IsIdle()) << "nothing is played again";
    ASSERT_EQ(nextTask(), "Yard_Flowers");
    // Three stars less one for the sign. Fewer would mean that the sign was charged again after
    // the edit.
    EXPECT_EQ(Savegame::Current().starsCount, 2);
    PayFor("Yard_Flowers");
    EXPECT_EQ(nextTask(), "Yard_Benches");
}

TEST_F(ScriptsTest, AFaultNamesItsFileAndLine) {
    const struct {
        const char* lines;  // behind the opening's three
        const char* fault;
    } cases[] = {
        {" Nobody: Hello.", "4: there is no character \"Nobody\""},
        {" name Marlo", "4: the player is shown the piglet"},
        {"level 99", "4: there is no level"},
        {" Berthe: Hello.", "4: Berthe must be placed"},
        {" Marlo smug: Hello.", "4: there is no expression \"smug\""},
        {" do Marlo Fly", "4: Marlo has no animation \"Fly\""},
        {" walk Marlo Yard/Moon", "4: there is no place"},
        {" walk Marlo Yard/Gate twice", "4: \"twice\" means nothing"},
        {" choose Yard_Pool", "4: nothing on the map has the id"},
        {" dance", "4: \"dance\" is no step"},
        {"   wait 1\n  wait 1", "5: this indent"},
        {" unlock Yard_Sign\n Marlo: Look.", "4: Yard_Sign is no task that follows"},
        {" unlock Yard_Sign\ntask Yard_Sign costs 1: Sign\n done", "4: somebody must speak"},
        {"task Yard_Sign costs 1 after Later: Sign\n done", "4: it can't be reached"},
        {"task Yard_Sign costs 1: Sign\n wait 1", "5: the task Yard_Sign is never"},
        {"scene A\n wait 1\nscene B after Intro\n wait 1", "4: only tasks stand side by side"},
        {" ask Marlo Odalie: Well?\n  sad: No.\n   wear Odalie Work\n  happy: Yes.", "6: \"wear\" lasts"},
        {" play Fountain\n  outro\n   ask Marlo Odalie: Well?\n    sad: No.\n    happy: Yes.",
         "6: nothing can be asked"},
        {" ask Marlo Odalie: Well?\n  sad: No.\n   do Marlo Clap\n  happy: Yes.", "5: somebody must speak"},
        {" taste Yard_Benches\n  country\n   hide Yard_Sign\n  grand\n  sleeper", "6: \"hide\" lasts"},
    };
    for (const auto& [lines, fault] : cases) {
        try {
            Compile(std::string(opening) + lines);
            // A script that compiles is noted as a failure, and the remaining cases still run.
            ADD_FAILURE() << lines << " was taken";
        } catch (const Story::Fault& error) {
            // Only the start of each message is given, and the path before the file name is left
            // open.
            EXPECT_NE(std::string(error.what()).find(std::string("Day.txt:") + fault), std::string::npos)
                << error.what();
        }
    }
}

TEST_F(ScriptsTest, TheDaysAreValidUntilASceneNamesATaskThatIsNotBesideIt) {
    std::vector<DayGraph*> days;
    for (int index = 0; const ChapterData* chapter = ChapterData::Load(index); index++) {
        std::ranges::copy(chapter->GetAllPartsGraphs(), back_inserter(days));
    }
    ASSERT_EQ(days.size(), 6u);
    for (DayGraph* day : days) EXPECT_TRUE(day->Validate()) << day->Name();

    // The sign's scene ticks off the sign and unlocks the benches.
    DayGraph& monday = *days.front();
    // The cast is unchecked, so this id must name a SequenceLoaderNode in the first day.
    const auto* scene = static_cast<SequenceLoaderNode*>(monday.Find("Yard_Sign_Scene"));
    const auto tellOfTasks = scene->sequenceGraph->NodesOf<UpdateTaskStatusNode>();
    ASSERT_EQ(tellOfTasks.size(), 2u);
    // Both nodes still point at tasks that exist, but each at the wrong one. The swap changes the
    // loaded graph itself, so it has to follow the check that the days are valid.
    std::swap(tellOfTasks[0]->taskNode, tellOfTasks[1]->taskNode);
    EXPECT_FALSE(monday.Validate());
    EXPECT_EQ(log.Errors(), 3) << "both nodes, and the one that plays them";
}

}  // namespace

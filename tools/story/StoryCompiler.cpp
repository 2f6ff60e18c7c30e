/*
 * Turns the chapter script into output files: each line of it becomes a chapter, and each day
 * named there is read from a script of its own and becomes a graph. A day takes two passes,
 * because a scene has to know which tasks come after it and those stand further down. The first
 * pass adds nodes and edges block by block, the second checks the order of the blocks and writes
 * their scenes. Blocks refer to each other by index in one growing list, and all results gather in
 * one Output. Validate is a separate step that loads those results back through the engine.
 */
#include "story/StoryCompiler.h"

#include "engine/content/Resources.h"
#include "engine/system/Files.h"
#include "engine/system/Format.h"
#include "engine/system/Log.h"
#include "sequences/SequenceBaseGraph.h"
#include "story/CutScene.h"

namespace Story {

namespace {

// Titles and the number of days are known before a chapter's own bundle has come.
constexpr const char* SharedBundle = "shared";

// An absent resource gives nullopt, while a file that can't be read goes to ReadScript as empty
// text. For a day, WriteChapter refuses both a missing and an empty script.
std::optional<std::vector<Line>> LoadScript(const std::string& name) {
    const std::string file = Engine::Resources::FileOf("Story/" + name + ".txt");
    if (file.empty()) return std::nullopt;
    return ReadScript(file, Engine::Files::ReadText(file).value_or(""));
}

// One of the things that a day is made of: a scene, a task with its scene, a lesson, or a level.
struct Block {
    // Points into the script handed to Write, which must outlive the blocks: WriteScene still
    // reads the lines below it.
    const Line* line;
    std::string name;
    std::vector<int> after;  // earlier blocks
    // What a block waits for leads into first, and what follows it starts from last. The two
    // differ only for a task, which has a second node for its scene.
    int first;               // its nodes in the day's graph
    int last;

    bool Is(std::string_view kind) const { return line->words.front() == kind; }
};

// The names of a day's nodes stand in save games, so they come from the names of its blocks alone.
class DayWriter {
public:
    // The graph asks day for its path, so day must stay declared above graph: members are built in
    // the order of their declaration.
    DayWriter(Output& output, const std::string& name, int chapter)
        : day{output, name, "chapter" + std::to_string(chapter)},
          chapter(chapter),
          graph(day.Path(), {{"class", "DayGraph"}}) {}

    std::string Write(const std::vector<Line>& script) {
        // A block joins the list only after AddBlock returns. Until then blocks.back() is the
        // block above, and references into the list stay valid.
        for (const Line& line : script) blocks.push_back(AddBlock(line));
        for (int index = 0; index < std::ssize(blocks); index++) {
            CheckFollowed(index);
            if (!blocks[index].Is("level")) WriteScene(index);
        }
        // Has to come after the loop, since WriteScene still puts the scenes into the graph's
        // nodes.
        graph.WriteTo(day.output, day.bundle);
        return day.Path();
    }

private:
    Block AddBlock(const Line& line) {
        Words words(line);
        const std::string kind = words.Next("a word");
        Block block{&line, words.Next("a name")};
        if (kind == "task") {
            AddTask(words, block);
        } else if (kind == "level") {
            const std::optional<int> level = Engine::ParseInt(block.name);
            if (!level) line.Fail("the level's number is missing");
            if (Engine::Resources::FileOf(Engine::Format("LevelSources/Level_{0}.txt", *level)).empty()) {
                line.Fail("there is no level " + block.name);
            }
            // Later blocks find the level under this name too: what "level 12" adds is reached
            // with "after Level12".
            block.name = "Level" + block.name;
            block.after = ReadAfter(words);
            block.first = block.last =
                graph.Add(line, "LoadLevelNode", {{"requiredLevel", *level}}, EndsOf(block.after), block.name);
        } else if (kind == "scene") {
            block.after = ReadAfter(words);
            block.first = block.last = graph.Add(line, "SequenceLoaderNode", {}, EndsOf(block.after), block.name);
        } else if (kind == "lesson") {
            AddLesson(words, block);
        } else {
            line.Fail("a day is made of scene, task, lesson and level, not of \"" + kind + "\"");
        }
        if (kind != "level" && words.Below().empty()) line.Fail("nothing happens in " + block.name);
        words.End();
        return block;
    }

    void AddTask(Words& words, Block& block) {
        const Line& line = words.line;
        if (!words.Take("costs")) line.Fail("what the task costs is missing");
        const int cost = int(words.Number("the number of stars"));
        // Without "in", the area is the name up to its first underscore: Harbor_Crane lies in
        // Harbor. A name without an underscore is taken whole, as substr then gets npos.
        const std::string area = words.Take("in") ? words.Next("an area") : block.name.substr(0, block.name.find('_'));
        if (!Stage::FindThing(line, area).Find("PointsOfInterest")) line.Fail(area + " is no area");
        block.after = ReadAfter(words);
        day.AddText(line, "Task_" + block.name + "_text", words.Text("what the task is"));
        const std::string pictures = "Art/Thumbs" + std::to_string(chapter) + "/" + block.name;
        const Json task{{"id", block.name},
                        {"cost", cost},
                        {"areaRef", area},
                        {"todoSpriteRef", Reference(Stage::Picture(line, pictures + "_Ruin"))},
                        {"doneSpriteRef", Reference(Stage::Picture(line, pictures + "_0"))}};
        // The task's own node waits for the earlier blocks, and the scene's node waits for the
        // task. As last is the scene, whatever follows the task starts after its scene and not
        // when the task is done.
        block.first = graph.Add(line, "TaskNode", {{"task", task}}, EndsOf(block.after), block.name);
        block.last = graph.Add(line, "SequenceLoaderNode", {}, {{block.first}}, block.name + "_Scene");
    }

    // It opens with the task above it, whose scene waits for it: two scenes never play at once.
    void AddLesson(Words& words, Block& block) {
        if (blocks.empty() || !blocks.back().Is("task")) {
            words.line.Fail("a lesson stands below the task that it teaches");
        }
        const Block& task = blocks.back();
        // The lesson gets the same predecessors as the task, so both open together. Its own after
        // stays empty, which keeps it out of Followers and so out of the check for blocks side by
        // side.
        block.first = block.last =
            graph.Add(words.line, "SequenceLoaderNode", {{"showsMapMainUI", true}}, EndsOf(task.after), block.name);
        // Gives the task's scene a second thing to wait for besides the task's node.
        graph.Connect({{block.last}}, task.last);
    }

    // Without "after" a block follows the one above it. Only what stands above can be named, so all can be reached.
    std::vector<int> ReadAfter(Words& words) const {
        std::vector<int> after;
        if (!words.Take("after")) {
            // A lesson is skipped in favour of its task: with a scene at 0, a task at 1 and a
            // lesson at 2, the next block gets 3 - 2 = 1. Two steps are enough, because a lesson
            // can't stand below another lesson. The first block of a day gets -1 and so waits for
            // nothing.
            const int above = int(blocks.size()) - (!blocks.empty() && blocks.back().Is("lesson") ? 2 : 1);
            if (above >= 0) after.push_back(above);
            return after;
        }
        // Takes names until no words are left, so "after" must be the last of a line's options,
        // behind the cost and the area.
        do {
            const std::string name = words.Next("what it comes after");
            const auto found = std::ranges::find(blocks, name, &Block::name);
            if (found == blocks.end() || found->Is("lesson")) {
                words.line.Fail("it can't be reached: no scene or task " + name + " stands above it");
            }
            after.push_back(int(found - blocks.begin()));
        } while (words.AreLeft());
        return after;
    }

    // Uses last, so that a block waits for the whole of each earlier one, a task's scene included.
    Graph::Ends EndsOf(const std::vector<int>& indices) const {
        Graph::Ends ends;
        for (const int index : indices) ends.push_back({blocks[index].last});
        return ends;
    }

    std::vector<const Block*> Followers(int index) const {
        std::vector<const Block*> followers;
        for (const Block& block : blocks) {
            // Counting instead of comparing lists a follower once, even if its line names the same
            // block twice.
            if (std::ranges::count(block.after, index) > 0) followers.push_back(&block);
        }
        return followers;
    }

    // A scene starts by itself, and the map has one player for them: only tasks can be open side by side.
    void CheckFollowed(int index) const {
        const std::vector<const Block*> followers = Followers(index);
        for (const Block* follower : followers) {
            if (followers.size() > 1 && !follower->Is("task")) follower->line->Fail("only tasks stand side by side");
        }
        // Lessons at the end don't count, so a final task with a lesson below it is still the last
        // block. For the very last block the range is empty, which all_of takes as true.
        const bool isLast = std::ranges::all_of(blocks.begin() + index + 1, blocks.end(),
                                                [](const Block& block) { return block.Is("lesson"); });
        // Leaves a day with a single end. If tasks A and B both come after S and the next block
        // names only B, A is refused; "after A B" joins them again.
        if (followers.empty() && !isLast && !blocks[index].Is("lesson")) {
            blocks[index].line->Fail("nothing follows " + blocks[index].name + ", though the day goes on");
        }
    }

    void WriteScene(int index) {
        const Block& block = blocks[index];
        CutScene::Setting setting{block.name, graph.Outside(block.last), block.Is("task") ? block.name : ""};
        for (const Block* follower : Followers(index)) {
            // Only tasks are listed as unlocked; a scene or level that follows is reached through
            // the graph's edges alone.
            if (follower->Is("task")) setting.unlocks.push_back(follower->name);
        }
        // For a task, last is the node whose name ends in _Scene, so the task's own node stays
        // without a sequence.
        graph[block.last]["sequenceGraph"] = CutScene::Write(day, setting, block.line->below);
    }

    Day day;
    int chapter;
    Graph graph;
    std::vector<Block> blocks;
};

Json WriteChapter(Output& output, const Line& line, int index) {
    const std::string number = std::to_string(index);
    Words words(line);
    if (!words.Take("chapter")) line.Fail("only chapters stand here");
    output.AddText(line, SharedBundle, "CHAPTER_" + number + "_NAME", words.Text("the chapter's name"));
    Json chapter{{"class", "ChapterData"}};
    for (const Line& part : words.Below()) {
        Words about(part);
        if (about.Take("day")) {
            const std::string name = about.Next("the day's name");
            const auto script = LoadScript(name);
            if (!script || script->empty()) part.Fail("there is no script " + name + ".txt");
            chapter["partsGraphs"].push_back(Reference(DayWriter(output, name, index).Write(*script)));
        } else if (const bool isStart = about.Take("start"); isStart || about.Take("photo")) {
            // The one flag picks both the key and the field, so they must change together: "start"
            // fills startImage with _START, "photo" fills endImage with _PHOTO.
            const std::string key = "CHAPTER_" + number + (isStart ? "_START" : "_PHOTO");
            chapter[isStart ? "startImage" : "endImage"] = {
                {"picture", Reference(Stage::Picture(part, about.Next("a picture")))},
                {"textKey", output.AddText(part, SharedBundle, key, about.Text("its caption"))}};
        }
        about.End();
    }
    words.End();
    // The field appears with the first day that is added, so its absence means that there was
    // none.
    if (!chapter.contains("partsGraphs")) line.Fail("a chapter has a day at least");
    return chapter;
}

}  // namespace

Output Compile() {
    Output output;
    // An explicit array, so that a missing or empty chapter script still writes an empty list and
    // not null.
    Json chapters = Json::array();
    for (const Line& line : LoadScript("Chapters").value_or(std::vector<Line>())) {
        // Chapters count from 0 in the order of their lines. The number goes into paths, text keys
        // and bundle names, so moving a line renames all of these.
        const int index = int(chapters.size());
        const std::string path = "Story/Chapter" + std::to_string(index);
        output.files[path] = {SharedBundle, WriteChapter(output, line, index)};
        chapters.push_back(Reference(path));
    }
    output.files["Story/ChaptersDB"] = {SharedBundle, {{"class", "ChaptersDB"}, {"chaptersData", chapters}}};
    return output;
}

void Validate(const Output& output) {
    for (const auto& [path, file] : output.files) {
        // A fresh capture for each file, so that errors are counted against the file being loaded.
        // An object that loads but logs errors is refused as well.
        const Engine::Log::Capture log;
        const Engine::Object* content = Engine::Load<Engine::Object>(path);
        if (!content || log.Errors() > 0) throw Fault(path, "the game can't read what the story tool has written");
        const auto* graph = dynamic_cast<const SequenceBaseGraph*>(content);
        // Chapters and other content that is no graph only have to load; for them the cast gives
        // null and the loop has nothing to visit.
        for (SequenceBaseNode* node : graph ? graph->NodesOf() : std::vector<SequenceBaseNode*>()) {
            if (!node->Validate()) throw Fault(file.places.at(node->Name()), "the game refuses this " + node->ToText());
        }
    }
}

}  // namespace Story

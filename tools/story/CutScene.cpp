// How steps follow each other, and how lines become conversations. What each step does stands in Steps.cpp.
#include "story/CutScene.h"

namespace Story {

namespace {

constexpr std::size_t MostSpeakers = 4;
constexpr std::size_t LongestLine = 95;  // letters that fit into the balloon

// The dialog screen's places, for so many speakers from left to right. 0 and 3 are in front.
const std::vector<int> SlotsFor[] = {{}, {0}, {0, 3}, {0, 2, 3}, {0, 1, 2, 3}};

bool IsSpeech(const Line& line) {
    return line.text && std::isupper(static_cast<unsigned char>(line.words.front().front()));
}

std::size_t CountLetters(const std::string& text) {
    return std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; });
}

}  // namespace

CutScene::CutScene(Day& day, const Setting& setting)
    : day(day),
      setting(setting),
      graph(day.Path() + "/" + setting.name, {{"class", "SequenceGraph"}, {"source", setting.source}}) {}

std::string CutScene::Write(Day& day, const Setting& setting, const std::vector<Line>& steps) {
    CutScene scene(day, setting);
    scene.Steps(steps, {});
    scene.EndConversation();
    if (!setting.task.empty() && !scene.isDone) steps.back().Fail("the task " + setting.task + " is never \"done\"");
    scene.graph.WriteTo(day.output, day.bundle);
    return day.Path() + "/" + setting.name;
}

CutScene::Ends CutScene::Steps(const std::vector<Line>& steps, Ends ends) {
    for (auto step = steps.begin(); step != steps.end(); ++step) {
        // A task's card leaves with the end of a line.
        if (step->words.front() == "unlock" && (step + 1 == steps.end() || !IsSpeech(step[1]))) {
            step->Fail("somebody must speak right after \"unlock\"");
        }
        const std::vector<Line> together = step->Together();
        Ends next;
        for (const Line& one : together) std::ranges::copy(Step(one, ends, together.size() == 1), back_inserter(next));
        ends = std::move(next);
    }
    return ends;
}

CutScene::Ends CutScene::Step(const Line& line, const Ends& after, bool isAlone) {
    Words words(line);
    Ends ends;
    if (IsSpeech(line) || line.words.front() == "tip") {
        if (!isAlone || isAside) line.Fail("a spoken line stands alone; \"meanwhile\" lets a step go on beside it");
        ends = words.Take("tip") ? Tip(words, after) : Speak(words, after);
    } else {
        const std::string word = words.Next("a step");
        const Verb* verb = FindVerb(word);
        if (!verb) line.Fail("\"" + word + "\" is no step");
        Admit(line, verb->effect, isAlone);
        ends = (this->*verb->write)(words, after);
    }
    words.End();
    return ends;
}

// Fails where a step of this effect can't stand, and ends the conversation for one that needs the screen.
void CutScene::Admit(const Line& line, Effect effect, bool isAlone) {
    const auto refuse = [&](const char* why) { line.Fail("\"" + line.words.front() + "\" " + why); };
    if (effect == Effect::Replayed || effect == Effect::Lasting) {
        if (isInBranch) refuse("lasts, so it can't stand in a branch");
        if (setting.isInMiniGame) refuse("lasts, and a mini-game can be skipped");
    }
    if (effect == Effect::Asking || effect == Effect::Lasting) {
        if (isInBranch) refuse("ends the conversation, so it can't stand in a branch");
        if (!isAlone || (isAside && conversation)) refuse("stands alone");
        EndConversation();
    }
}

// Steps that go on beside something else.
CutScene::Ends CutScene::Aside(const std::vector<Line>& steps, const Ends& after) {
    const bool wasAside = std::exchange(isAside, true);
    const Ends ends = Steps(steps, after);
    isAside = wasAside;
    return ends;
}

// A port of a node that branches follows only one connection, so each branch begins with a node that does nothing. All
// branches and what follows them are one conversation, and only its last line takes the screen away.
CutScene::Ends CutScene::Branch(Words& words, Graph::End port) {
    const std::size_t linesBefore = conversation->lines.size();
    isInBranch = true;
    const Ends ends = Steps(words.Below(), Add(words, "NodeWaitForSeconds", {{"seconds", 0}}, {port}));
    isInBranch = false;
    if (conversation->lines.size() == linesBefore) words.line.Fail("somebody must speak below it");
    words.End();
    return ends;
}

CutScene::Ends CutScene::Add(const Words& words, const std::string& nodeClass, Json members, const Ends& after) {
    return {{graph.Add(words.line, nodeClass, std::move(members), after)}};
}

std::string CutScene::NewKey(const std::string& kind) {
    return day.name + "_" + setting.name + "_" + kind + std::to_string(++keys[kind]);
}

// "Odalie happy Point, Marlo sad: ..." is the speaker with a face and a gesture, then the faces of those who listen.
CutScene::Ends CutScene::Speak(Words& words, const Ends& after) {
    Speech speech;
    Json members;
    std::string who, mood = "default";
    while (words.AreLeft()) {
        std::string word = words.Next("a word");
        const bool isLast = word.ends_with(',');
        if (isLast) word.pop_back();
        if (who.empty()) {
            who = word;
            ExpectOnStage(words.line, who);
            if (speech.speaker.empty()) speech.speaker = who;
            speech.faces[who] = Stage::Expression(words.line, "default");
        } else if (std::isupper(static_cast<unsigned char>(word.front())) && who == speech.speaker) {
            members["animIdentifierRef"] = Reference(Stage::Gesture(words.line, who, word));
        } else {
            speech.faces[who] = Stage::Expression(words.line, word);
            if (who == speech.speaker) mood = word;
        }
        if (isLast) who.clear();
    }
    // Who sits would stand up for it.
    const std::string talk = day.seated.contains(speech.speaker) ? "" : Stage::TalkInMood(speech.speaker, mood);
    if (members.is_null() && !talk.empty()) members["animIdentifierRef"] = Reference(talk);
    return AddLine(words, "DialogSayLine", std::move(members), std::move(speech), after);
}

// "tip BtnTasks at 0 -300: ..." outlines what has that id, and only a tap on it goes on.
CutScene::Ends CutScene::Tip(Words& words, const Ends& after) {
    if (isInBranch) words.line.Fail("a tip can't stand in a branch");
    Json members{{"skippable", false}, {"target", words.TakeName().value_or("")}};
    if (words.Take("at")) members["tutorialBalloonPos"] = Json::array({words.Number("x"), words.Number("y")});
    return AddLine(words, "DialogSayLineTutorial", std::move(members), {}, after);
}

CutScene::Ends CutScene::AddLine(Words& words, const std::string& nodeClass, Json members, Speech speech, Ends after) {
    const std::string text = words.Text("what is said");
    if (CountLetters(text) > LongestLine) {
        words.line.Fail("more than " + std::to_string(LongestLine) + " letters don't fit into the balloon");
    }
    const bool isTip = speech.speaker.empty();
    if (conversation && !conversation->lines.empty() && conversation->speakers.empty() != isTip) EndConversation();
    if (!conversation) after = BeginConversation(words.line, after);
    for (const auto& [who, face] : speech.faces) {
        if (conversation->standing.emplace(who, day.onStage[who]).second) conversation->speakers.push_back(who);
    }
    if (conversation->speakers.size() > MostSpeakers) words.line.Fail("a fifth speaker needs a \"hush\" first");

    const std::size_t index = conversation->lines.size();
    day.AddText(words.line, conversation->id + "_line_" + std::to_string(index), text);
    members["dialogSetup"] = graph.Inside(conversation->setup);
    members["lineIdx"] = index;
    speech.node = graph.Add(words.line, nodeClass, std::move(members), after);
    conversation->lines.push_back(std::move(speech));
    return {{conversation->lines.back().node}};
}

CutScene::Ends CutScene::BeginConversation(const Line& line, const Ends& after) {
    const std::string id = NewKey("Talk");
    conversation = {graph.Add(line, "DialogSetup", {{"dialogId", id}}, after), id};
    return {{conversation->setup}};
}

// Only now it is known who takes part. Their portraits stand in the order in which they stand on the map.
void CutScene::EndConversation() {
    if (!conversation) return;
    Conversation ended = *std::exchange(conversation, std::nullopt);
    std::ranges::stable_sort(ended.speakers, {}, [&](const std::string& who) { return ended.standing[who].x; });
    std::map<std::string, int> slots;
    for (std::size_t i = 0; i < ended.speakers.size(); i++) {
        const int slot = slots[ended.speakers[i]] = SlotsFor[ended.speakers.size()][i];
        graph[ended.setup]["speaker" + std::to_string(slot) + "Ref"] = Reference(Stage::DataOf(ended.speakers[i]));
    }
    for (const Speech& speech : ended.lines) {
        Json faces(MostSpeakers, Reference(""));
        for (const auto& [who, face] : speech.faces) faces[slots[who]] = Reference(face);
        graph[speech.node]["expressionsIdsRefs"] = std::move(faces);
        if (!speech.speaker.empty()) graph[speech.node]["speakerIdx"] = slots[speech.speaker];
    }
}

}  // namespace Story

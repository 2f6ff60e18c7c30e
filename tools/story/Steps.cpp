// The steps of a cut-scene, and the nodes that each becomes. assets/Story/README.md tells them to the writers.
#include "engine/content/Resources.h"
#include "engine/register/Register.h"
#include "story/CutScene.h"

namespace Story {

namespace {

constexpr float UsualDistance = 45;
constexpr float SlowSpeed = 1.6f, QuickSpeed = 4.6f;
constexpr float CurtainClosesAfter = 0.8f;

// Fails with the list of the words that would have done.
template <class T>
T OneOf(Words& words, std::initializer_list<std::pair<const char*, T>> choices) {
    std::string all;
    for (const auto& [word, value] : choices) {
        if (words.Take(word)) return value;
        all += std::string(all.empty() ? "" : ", ") + word;
    }
    // Fail doesn't return, so no value is needed here. For the directions in Destination the
    // message ends in "left, right, front, away".
    words.line.Fail("one of these is missing: " + all);
}

Json Person(const Words& words, const std::string& who) {
    return Reference(Stage::Character(words.line, who));
}

Json Joined(Json first, const Json& second) {
    first.update(second);
    return first;
}

// The class on a mini-game's root that has this list of scenes.
std::string ClassWith(const Line& line, const std::string& game, const std::string& member) {
    // The first component whose class has the member decides, and its class name becomes the key
    // that Play writes under "components". The game must have passed Stage::Template before, as
    // its template is used right away.
    for (const Engine::Component* component : Engine::LoadTemplate(game)->Components()) {
        if (component->Class().FindMember(member)) return component->Class().name;
    }
    line.Fail(game + " has no scenes of this kind");
}

}  // namespace

const CutScene::Verb* CutScene::FindVerb(std::string_view word) {
    // Ties the first word of a step to its effect and method. static keeps the table alive after
    // the call, since the caller gets a pointer into it. show and hide share Switch, mask and
    // unmask share Mask; those methods read words[0] again to tell them apart. A word should stand
    // here once, as find stops at the first.
    static constexpr Verb Verbs[] = {
        {"place", Effect::Replayed, &CutScene::Place},
        {"walk", Effect::Replayed, &CutScene::Walk},
        {"leave", Effect::Replayed, &CutScene::Leave},
        {"do", Effect::Passing, &CutScene::Do},
        {"rest", Effect::Passing, &CutScene::Rest},
        {"sit", Effect::Replayed, &CutScene::Sit},
        {"stand", Effect::Replayed, &CutScene::Stand},
        {"say", Effect::Passing, &CutScene::Say},
        {"wear", Effect::Lasting, &CutScene::Wear},
        {"look", Effect::Passing, &CutScene::Look},
        {"shake", Effect::Passing, &CutScene::Shake},
        {"wait", Effect::Passing, &CutScene::Wait},
        {"sound", Effect::Passing, &CutScene::Sound},
        {"show", Effect::Replayed, &CutScene::Switch},
        {"hide", Effect::Replayed, &CutScene::Switch},
        {"remove", Effect::Replayed, &CutScene::Remove},
        {"swap", Effect::Replayed, &CutScene::Swap},
        {"make", Effect::Replayed, &CutScene::Make},
        {"animate", Effect::Replayed, &CutScene::Animate},
        {"time", Effect::Replayed, &CutScene::Time},
        {"curtain", Effect::Asking, &CutScene::Curtain},
        {"mask", Effect::Lasting, &CutScene::Mask},
        {"unmask", Effect::Lasting, &CutScene::Mask},
        {"choose", Effect::Lasting, &CutScene::Choose},
        {"done", Effect::Lasting, &CutScene::Done},
        {"unlock", Effect::Replayed, &CutScene::Unlock},
        {"ask", Effect::Asking, &CutScene::Ask},
        {"taste", Effect::Asking, &CutScene::Taste},
        {"play", Effect::Lasting, &CutScene::Play},
        {"photo", Effect::Lasting, &CutScene::Photo},
        {"name", Effect::Lasting, &CutScene::Name},
        {"companions", Effect::Lasting, &CutScene::Companions},
        {"postcard", Effect::Replayed, &CutScene::Postcard},
        {"milestone", Effect::Lasting, &CutScene::Milestone},
        {"hush", Effect::Asking, &CutScene::Hush},
    };
    const Verb* found = std::ranges::find(Verbs, word, &Verb::word);
    return found == std::end(Verbs) ? nullptr : found;
}

// --- People ----------------------------------------------------------------------------------------------------------

// Whoever a node names is made if they aren't there, in the middle of the map.
void CutScene::ExpectOnStage(const Line& line, const std::string& who) const {
    // Runs first so that a misspelled name is reported as an unknown character and not as one who
    // is merely not placed.
    Stage::Character(line, who);
    if (!day.onStage.contains(who)) line.Fail(who + " must be placed on the map first");
}

std::string CutScene::Somebody(Words& words) const {
    const std::string who = words.Next("a character");
    ExpectOnStage(words.line, who);
    return who;
}

// Of a person or a place.
Engine::Vector3 CutScene::Whereabouts(const Line& line, const std::string& name) const {
    const auto somebody = day.onStage.find(name);
    // Someone on the map wins over a place of the same name.
    return somebody != day.onStage.end() ? somebody->second : Stage::FindPlace(line, name).position;
}

Json CutScene::Destination(Words& words, const std::string& who) {
    Stage::Place place = Stage::FindPlace(words.line, words.Next("a place"));
    if (words.Take("facing")) {
        if (const auto name = words.TakeName()) {
            // The heading points from the place to the target: 3 further in x and 3 further in z
            // gives atan2(3, 3), so 45 degrees. The person's own entry in onStage is still the old
            // one here, as it changes further down.
            const Engine::Vector3 way = Whereabouts(words.line, *name) - place.position;
            place.heading = glm::degrees(std::atan2(way.x, way.z));
        } else {
            place.heading = OneOf<float>(words, {{"left", 235}, {"right", 125}, {"front", 180}, {"away", 20}});
        }
    }
    // Later steps reckon with this position. Whoever gets a new destination no longer counts as
    // seated.
    day.onStage[who] = place.position;
    day.seated.erase(who);
    return {{"characterRef", Person(words, who)},
            {"worldPos", ToJson(place.position)},
            {"worldRot", ToJson({0, place.heading, 0})}};
}

Json CutScene::Request(Words& words) const {
    // "forever" gives -1 and no number gives 1; a fraction is cut off, so 2.7 gives 2. "3
    // meanwhile" becomes loops 3 and waitUntilFinish false, and "meanwhile" must stand behind the
    // count.
    const int loops = words.Take("forever") ? -1 : int(words.TakeNumber().value_or(1));
    return {{"settings", {{"loops", loops}, {"interruptMode", "Immediate"}, {"crossFadeLength", 0.2}}},
            {"waitUntilFinish", !words.Take("meanwhile")}};
}

CutScene::Ends CutScene::Place(Words& words, const Ends& after) {
    const std::string who = words.Next("a character");
    // Must run before Destination, which puts the person on the map and would make this test
    // false.
    if (!day.onStage.contains(who)) EndConversation();  // or their portrait would be there before they are
    return Add(words, "CharacterSetPosition", Destination(words, who), after);
}

CutScene::Ends CutScene::Walk(Words& words, const Ends& after) {
    const std::string who = Somebody(words);
    Json members = Destination(words, who);
    // The words are tried in this order, so "slowly meanwhile" is understood, while "meanwhile
    // slowly" leaves "slowly" over. Without a word for the speed the member is 0.
    members["speed"] = words.Take("slowly") ? SlowSpeed : words.Take("quickly") ? QuickSpeed : 0;
    members["wait"] = !words.Take("meanwhile");
    return Add(words, "CharacterMoveTo", std::move(members), after);
}

CutScene::Ends CutScene::Leave(Words& words, const Ends& after) {
    // The verb counts too: "leave" and a name are two words, so a third means a place to walk to.
    const bool namesAPlace = words.line.words.size() > 2;
    Ends ends;
    if (namesAPlace) {
        ends = Walk(words, after);
        graph[ends.front().node]["unload"] = true;
    } else {
        ends = Add(words, "CharacterUnloadNode", {{"characterRef", Person(words, Somebody(words))}}, after);
    }
    // Comes last because Walk stores the person in onStage again through Destination. words[1] is
    // there, since Somebody has read it in both branches.
    day.onStage.erase(words.line.words[1]);
    return ends;
}

CutScene::Ends CutScene::Do(Words& words, const Ends& after) {
    const std::string who = Somebody(words);
    // Built in a statement of its own so that the animation is read before Request looks for a
    // count: the arguments of one call may be evaluated in any order, but a braced list goes from
    // left to right.
    const Json members{{"characterRef", Person(words, who)},
                       {"animIdentifierRef", Reference(Stage::Gesture(words.line, who, words.Next("an animation")))}};
    return Add(words, "CharacterAnimateNode", Joined(members, Request(words)), after);
}

CutScene::Ends CutScene::Rest(Words& words, const Ends& after) {
    const std::string who = Somebody(words);
    return Add(words, "CharacterBackToIdle", {{"characterRef", Person(words, who)}}, after);
}

CutScene::Ends CutScene::Sit(Words& words, const Ends& after) {
    const std::string who = Somebody(words);
    day.seated.insert(who);
    return Add(
        words, "CharacterChangeIdleNode",
        {{"characterRef", Person(words, who)}, {"idleIdRef", Reference(Stage::IdleSet(words.line, who, "Sitting"))}},
        after);
}

CutScene::Ends CutScene::Stand(Words& words, const Ends& after) {
    const std::string who = Somebody(words);
    day.seated.erase(who);
    return Add(words, "CharacterChangeIdleNode", {{"characterRef", Person(words, who)}}, after);
}

CutScene::Ends CutScene::Say(Words& words, const Ends& after) {
    // The braced list is evaluated from left to right, so the order of the members is the order of
    // the words: person, seconds, "meanwhile". Moving a member would change how the line has to be
    // written. Without a number the bubble gets 2.5 seconds.
    return Add(words, "CharacterSayNode",
               {{"characterRef", Person(words, Somebody(words))},
                {"duration", words.TakeNumber().value_or(2.5f)},
                {"wait", !words.Take("meanwhile")},
                {"textId", day.AddText(words.line, NewKey("Bubble"), words.Text("what is said"))}},
               after);
}

CutScene::Ends CutScene::Wear(Words& words, const Ends& after) {
    // Next and not Somebody, so an outfit can be changed while the person isn't on the map.
    const std::string who = words.Next("a character");
    return Add(words, "CharacterSetSkinNode",
               {{"characterRef", Person(words, who)},
                {"skinRef", Reference(Stage::Outfit(words.line, who, words.Next("an outfit")))}},
               after);
}

CutScene::Ends CutScene::Photo(Words& words, const Ends& after) {
    const std::string who = Somebody(words);
    // Called for its check alone: the character needs the animation SelfieIn, though the node
    // doesn't name it.
    Stage::Gesture(words.line, who, "SelfieIn");
    return Add(words, "DayPhotoNode", {{"characterRef", Person(words, who)}}, after);
}

CutScene::Ends CutScene::Name(Words& words, const Ends& after) {
    const std::string who = words.Next("a character");
    const Json person = Person(words, who);
    if (who != "Piggy") words.line.Fail("the player is shown the piglet, and names nobody else");
    return Add(words, "NamePiggyNode", {{"characterRef", person}}, after);
}

Json CutScene::Companion(Words& words, const std::string& role) const {
    // The role is the stem of both keys: "mainCompanion" gives mainCompanion and
    // mainCompanionExpression.
    return {{role, Person(words, words.Next("a character"))},
            {role + "Expression", Reference(Stage::Expression(words.line, words.Next("an expression")))}};
}

CutScene::Ends CutScene::Companions(Words& words, const Ends& after) {
    Json members = Companion(words, "mainCompanion");
    // A second companion needs both words; a character alone fails with "an expression is
    // missing".
    if (words.AreLeft()) members.update(Companion(words, "secondaryCompanion"));
    return Add(words, "GameSetCompanionNode", std::move(members), after);
}

// --- Camera, time and sound ------------------------------------------------------------------------------------------

CutScene::Ends CutScene::Look(Words& words, const Ends& after) {
    Engine::Vector3 sum(0);
    float count = 0;
    // Sums positions until a word doesn't begin with a capital; sum / count below is then their
    // middle. Two names at x 2 and x 6 aim the camera at x 4.
    for (; const auto name = words.TakeName(); count++) sum += Whereabouts(words.line, *name);
    // Also keeps the division below from meeting a count of zero.
    if (count == 0) words.line.Fail("a place is missing");
    // The options are tried in the order up, from, in, meanwhile, and must be written that way.
    const float height = words.Take("up") ? words.Number("a height") : 0;
    const float distance = words.Take("from") ? words.Number("a distance") : UsualDistance;
    return Add(words, "CameraMoveTo",
               {{"worldPos", ToJson(Stage::CameraPosition(sum / count + Engine::Vector3(0, height, 0), distance))},
                {"time", words.Take("in") ? words.Number("seconds") : 1.2f},
                {"wait", !words.Take("meanwhile")}},
               after);
}

CutScene::Ends CutScene::Shake(Words& words, const Ends& after) {
    return Add(words, "CameraShake",
               {{"time", words.TakeNumber().value_or(0.5f)}, {"strength", 0.25}, {"wait", !words.Take("meanwhile")}},
               after);
}

CutScene::Ends CutScene::Wait(Words& words, const Ends& after) {
    return Aside(words.Below(), Add(words, "NodeWaitForSeconds", {{"seconds", words.Number("seconds")}}, after));
}

CutScene::Ends CutScene::Sound(Words& words, const Ends& after) {
    return Add(words, "NodePlaySound", {{"eventSound", Stage::SoundEvent(words.line, words.Next("an event"))}}, after);
}

CutScene::Ends CutScene::Time(Words& words, const Ends& after) {
    const char* time = OneOf<const char*>(
        words, {{"day", "Day"}, {"afternoon", "Afternooon"}, {"night", "Night"}, {"sunrise", "Sunrise"}});
    return Add(words, "EnvironmentNode",
               {{"environmentConfig", {{"environment", time}, {"lights", words.Take("lights")}}}}, after);
}

// What stands below it happens while it is closed.
CutScene::Ends CutScene::Curtain(Words& words, const Ends& after) {
    if (words.Take("out")) return Add(words, "CurtainOutNode", {}, after);
    // The number picks the node: with one it is a CurtainNode with a duration, without it a
    // CurtainInNode.
    const std::optional<float> seconds = words.TakeNumber();
    Json members = Json::object();
    if (seconds) members["duration"] = *seconds;
    const std::optional<std::string> text = words.TakeText();
    if (text) members["textId"] = day.AddText(words.line, NewKey("Curtain"), *text);
    Ends ends = Add(words, seconds ? "CurtainNode" : "CurtainInNode", std::move(members), after);
    if (words.Below().empty()) return ends;

    // Hangs on the same ends as the curtain's node, so both start together, and the steps below
    // come after a wait of 0.8 seconds beside the curtain. The ends of both paths go back, so that
    // what comes next is connected to the curtain as well as to the steps.
    const Ends closed = Add(words, "NodeWaitForSeconds", {{"seconds", CurtainClosesAfter}}, after);
    std::ranges::copy(Aside(words.Below(), closed), back_inserter(ends));
    return ends;
}

// --- Things ----------------------------------------------------------------------------------------------------------

CutScene::Ends CutScene::Switch(Words& words, const Ends& after) {
    const std::string id = words.Next("an id");
    // The object itself isn't needed; the call makes an unknown id fail at this line.
    Stage::FindThing(words.line, id);
    return Add(words, "SetObjectStatusNode", {{"objectRefId", id}, {"enabled", words.line.words[0] == "show"}}, after);
}

CutScene::Ends CutScene::Remove(Words& words, const Ends& after) {
    const std::string id = words.Next("an id");
    Stage::FindThing(words.line, id);
    return Add(words, "DestroyObjectNode", {{"objectRefId", id}}, after);
}

CutScene::Ends CutScene::Swap(Words& words, const Ends& after) {
    const std::string id = words.Next("an id");
    // The node refers to the component by the object's id, so an object without a MaterialSwapper
    // must fail here.
    Stage::FindThing(words.line, id, "MaterialSwapper");
    return Add(words, "SwapMaterialsNode", {{"componentRef", id}}, after);
}

CutScene::Ends CutScene::Make(Words& words, const Ends& after) {
    const std::string path = Stage::Template(words.line, words.Next("a template"));
    Json members{{"prefabRef", Reference(path)}};
    if (words.Take("at")) {
        // These three are written only with "at". The place gives just the position; the rotation
        // is the template's own, and the heading of the place is dropped.
        members["overridePos"] = true;
        members["worldPos"] = ToJson(Stage::FindPlace(words.line, words.Next("a place")).position);
        members["worldRot"] = ToJson(Engine::LoadTemplate(path)->LocalEuler());
    }
    return Add(words, "InstantiatePrefabNode", std::move(members), after);
}

CutScene::Ends CutScene::Animate(Words& words, const Ends& after) {
    const std::string id = words.Next("an id");
    Stage::FindThing(words.line, id, "AnimationPlayer");
    const Json members{{"componentRef", id}, {"clipRef", Reference(Stage::Clip(words.line, words.Next("a clip")))}};
    return Add(words, "ObjectAnimateNode", Joined(members, Request(words)), after);
}

CutScene::Ends CutScene::Mask(Words& words, const Ends& after) {
    const std::string id = words.Next("a mask");
    Stage::FindThing(words.line, id, "AreaMask");
    return Add(words, "UnmaskArea", {{"areaMask", id}, {"show", words.line.words[0] == "mask"}}, after);
}

CutScene::Ends CutScene::Choose(Words& words, const Ends& after) {
    const std::string item = words.Next("an item");
    Stage::CountVariants(words.line, item);
    return Add(words, "CustomizeItemNode", {{"customizableItemRef", item}}, after);
}

// --- Tasks, branches and the rest ------------------------------------------------------------------------------------

CutScene::Ends CutScene::Done(Words& words, const Ends& after) {
    // exchange gives the old value and sets isDone in one go, so a second "done" fails. It isn't
    // reached when the scene belongs to no task.
    if (setting.task.empty() || std::exchange(isDone, true)) words.line.Fail("only a task is done, and only once");
    return Add(words, "CompleteTaskNode", {{"taskNode", day.Path() + "@" + setting.task}}, after);
}

CutScene::Ends CutScene::Unlock(Words& words, const Ends& after) {
    Ends ends = after;
    // Builds a chain: with two tasks the first node follows what came before, and the second
    // follows the first. The loop tests at its end so that a line without a task fails in Next.
    do {
        const std::string task = words.Next("a task");
        if (std::ranges::count(setting.unlocks, task) == 0) {
            words.line.Fail(task + " is no task that follows this scene");
        }
        ends = Add(words, "DialogUnlockTask", {{"taskNode", day.Path() + "@" + task}}, ends);
    } while (words.AreLeft());
    return ends;
}

CutScene::Ends CutScene::Ask(Words& words, const Ends& after) {
    // Skipping a game takes a conversation along, but would leave a question standing.
    if (setting.isInMiniGame) words.line.Fail("nothing can be asked in a mini-game");
    // The answers extend this key by A and B, so the three texts belong together.
    const std::string key = NewKey("Question");
    const Json members{{"speaker0Ref", Person(words, Somebody(words))},
                       {"speaker1Ref", Person(words, Somebody(words))},
                       {"question", day.AddText(words.line, key, words.Text("the question"))}};
    const int node = graph.Add(words.line, "DialogMultiOption", members, BeginConversation(words.line, after));
    // Exactly two, because an answer takes one port each: "output" for the first, "output2" for
    // the second.
    if (words.Below().size() != 2) words.line.Fail("two answers stand below a question");
    Ends ends = Answer(words.Below()[0], {node, "output"}, "A", key);
    std::ranges::copy(Answer(words.Below()[1], {node, "output2"}, "B", key), back_inserter(ends));
    return ends;
}

CutScene::Ends CutScene::Answer(const Line& line, Graph::End port, const std::string& letter,
                                const std::string& questionKey) {
    Words words(line);
    // Graph keeps its nodes in a deque, so this reference holds even when nodes are added behind
    // it.
    Json& question = graph[port.node];
    question["expresionAsnwerOption" + letter + "Ref"] =
        Reference(Stage::Expression(line, words.Next("an expression")));
    question["answerOption" + letter] = day.AddText(line, questionKey + letter, words.Text("the answer"));
    return Branch(words, std::move(port));
}

CutScene::Ends CutScene::Taste(Words& words, const Ends& after) {
    // The order counts twice: the lines below must stand in it, and it ties them to the ports of
    // the node. sleeper, the third, leaves by "output3".
    constexpr const char* Tastes[][2] = {{"country", "output"}, {"grand", "output2"}, {"sleeper", "output3"}};
    const std::string item = words.Next("an item");
    if (Stage::CountVariants(words.line, item) != 3) words.line.Fail(item + " leaves no choice");
    const int node = graph.Add(words.line, "CustomizableItemBranches", {{"customizableItemRef", item}},
                               BeginConversation(words.line, after));
    Ends ends;
    for (std::size_t i = 0; i < std::size(Tastes); i++) {
        // The size is tested first, so [i] never reaches past the end. A line that ReadScript made
        // has at least one word, so front is there.
        if (words.Below().size() != std::size(Tastes) || words.Below()[i].words.front() != Tastes[i][0]) {
            words.line.Fail("country, grand and sleeper stand below it, in this order");
        }
        Words taste(words.Below()[i]);
        taste.Take(Tastes[i][0]);
        std::ranges::copy(Branch(taste, {node, Tastes[i][1]}), back_inserter(ends));
    }
    return ends;
}

// The game's template knows nothing of the day: the day gets one that extends it by its own scenes.
CutScene::Ends CutScene::Play(Words& words, const Ends& after) {
    const std::string name = words.Next("a mini-game");
    const std::string game = Stage::Template(words.line, "MiniGames/" + name);
    const std::string path = day.Path() + "/" + name;
    // Refers to the path that is filled at the end of this method. The node is added now because
    // the scenes need it as their source.
    const int node = graph.Add(words.line, "MiniGameNode", {{"prefabReference", Reference(path)}}, after);
    const auto write = [&](const std::string& scene, const std::vector<Line>& steps) {
        return Write(day, {.name = name + "_" + scene, .source = graph.Outside(node), .isInMiniGame = true}, steps);
    };

    Json extended{{"extends", game}};
    // Both are there from the start, so a game without an intro or outro below it still gets that
    // scene, with no steps.
    std::map<std::string, std::vector<Line>> frame{{"intro", {}}, {"outro", {}}};
    int count = 0;
    for (const Line& line : words.Below()) {
        Words scene(line);
        // Null marks intro and outro, which go into frame; the other three name the list of the
        // game's component that gets the scene.
        const char* list = OneOf<const char*>(scene, {{"intro", nullptr},
                                                      {"outro", nullptr},
                                                      {"step", "inGameSequences"},
                                                      {"chase", "followPigInGameSequences"},
                                                      {"change", "transitionSequences"}});
        if (list) {
            // The number runs on over the three kinds: step, chase, step gives Step1, Step2 and
            // Step3, with Step1 and Step3 in one list and Step2 in another.
            const std::string written = write("Step" + std::to_string(++count), scene.Below());
            extended["components"][ClassWith(line, game, list)][list].push_back(written);
        } else {
            frame[line.words.front()] = scene.Below();
        }
        scene.End();
    }
    graph[node]["minigameIntro"] = write("Intro", frame["intro"]);
    graph[node]["minigameOutro"] = write("Outro", frame["outro"]);
    // Holds just the additions, while "extends" points at the game's template. No places are
    // given, as this isn't a graph.
    day.output.files[path] = {day.bundle, std::move(extended)};
    return {{node}};
}

CutScene::Ends CutScene::Postcard(Words& words, const Ends& after) {
    const Json image{{"picture", Reference(Stage::Picture(words.line, words.Next("a picture")))},
                     {"textKey", day.AddText(words.line, NewKey("Postcard"), words.Text("its caption"))}};
    return Add(words, "NodeUnlockImage", {{"loadingImage", image}}, after);
}

CutScene::Ends CutScene::Milestone(Words& words, const Ends& after) {
    return Add(words, "FTUENode", {{"ftueAnalyticsID", words.Next("a name")}}, after);
}

CutScene::Ends CutScene::Hush(Words&, const Ends& after) {
    // Makes no node and takes no word, so the next step follows what came before. The verb has its
    // Effect in the table and nothing more.
    return after;
}

}  // namespace Story

// Templates, scenes and assets as authors write them, and what happens when they are written badly.
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/TemporaryFolder.h"
#include "engine/content/MadeAssets.h"
#include "engine/content/Resources.h"
#include "engine/objects/Routine.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "engine/register/Register.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"

namespace Engine {
namespace {

// The gap between the values tells names, numbers and positions apart: Pear is 4, not 1.
enum class Fruit { Apple, Pear = 4 };
BOOST_DESCRIBE_ENUM(Fruit, Apple, Pear)

struct Slice : Record {
    int weight = 1;
    BOOST_DESCRIBE_CLASS(Slice, (Record), (weight), (), ())
};
// Held through pointers to Slice, so content has to name this type for its sugar to be read.
struct SweetSlice : Slice {
    float sugar = 0;
    BOOST_DESCRIBE_CLASS(SweetSlice, (Slice), (sugar), (), ())
};

// Can refer to its own kind, which lets the tests build circles of assets.
class Basket : public Asset {
public:
    Ref<Basket> other;
    int size = 1;
    std::vector<std::shared_ptr<Slice>> slices;
    BOOST_DESCRIBE_CLASS(Basket, (Asset), (other, size, slices), (), ())
};

// Has one member for each sort of value the tests read: an enum, numbers, a colour, references to
// a component, an asset and a template, records behind pointers, a map with enum keys and an
// optional text.
class Plate : public Component {
public:
    Fruit fruit = Fruit::Apple;
    float size = 1;
    Colour colour;
    Ref<Plate> next;
    Ref<Basket> basket;
    Ref<SceneObject> madeFrom;
    std::vector<std::shared_ptr<Slice>> slices;
    OrderedMap<Fruit, int> counts;
    std::optional<std::string> note;
    BOOST_DESCRIBE_CLASS(Plate, (Component), (fruit, size, colour, next, basket, madeFrom, slices, counts, note), (),
                         ())
};

class SceneWatcher : public Component {
public:
    // Shared by all watchers, so the order between several objects shows; tests clear it before
    // they begin to listen.
    static inline std::string seen;
    void OnCreate() override { seen += "create "; }
    void OnStart() override { seen += "start "; }
    void OnDestroy() override {
        // Notes the newest scene in the list and whether it is loaded yet, which shows how far a
        // scene change has come when the old objects go.
        seen += "destroy(" + Scenes().back()->Name() + (Scenes().back()->IsLoaded() ? "+" : "-") + ") ";
    }
    // Must run on an object that is kept across scenes, since a routine ends with its object and
    // this one goes on after the change.
    Routine Change() {
        // An unknown name gives false and the routine goes on; nothing is unloaded for it.
        const bool known = co_await LoadScene("Nowhere");
        seen += known ? "known " : "unknown ";
        co_await LoadScene("Second");
        seen += "changed ";
    }
    BOOST_DESCRIBE_CLASS(SceneWatcher, (Component), (), (), ())
};

class Content : public testing::Test {
protected:
    void SetUp() override { Game::ResetAll(); }
    void TearDown() override { Game::ResetAll(); }
    void Write(const std::string& name, const std::string& text) { Files::Write(folder / ("content/" + name), text); }
    void Ready() { Resources::SetFolders({folder / "content"}); }

    TemporaryFolder folder;
    // Listens during the whole test, so its error count adds up over all steps of that test.
    Log::Capture log;
};

TEST_F(Content, TemplatesInheritAndReferToEachOther) {
    // "@Inner" points to an object within the same template, the counts take a name or a number as
    // key ("0" is Apple), and madeFrom names a template that itself extends this one.
    Write("A/Plate.json",
          R"({"components": {"Plate": {"fruit": "Pear", "colour": "#FF0000", "next": "@Inner", "basket": "A/Full",
        "slices": [{"weight": 2}, {"$type": "Engine.SweetSlice, Vardenne", "weight": 3, "sugar": 0.5}],
        "counts": {"Pear": 2, "0": 5}, "note": "", "madeFrom": "A/Big"}},
        "children": [{"name": "Inner", "position": [0, 1, 0], "components": {"Plate": {"size": 2}}}]})");
    // A child whose name is inherited alters that child, while a new name adds one; so Inner is
    // switched off, Second is added, and the count is 2.
    Write("A/Big.json", R"({"extends": "A/Plate", "name": "BigPlate", "components": {"Plate": {"size": 9}},
        "children": [{"name": "Inner", "active": false}, {"extends": "A/Plate", "name": "Second"}]})");
    // The two assets refer to each other, so each must be known before the other is fully read.
    Write("A/Full.json", R"({"class": "Basket", "size": 7, "other": "A/Half"})");
    Write("A/Half.json", R"({"class": "Basket", "size": 3, "other": "A/Full"})");
    Ready();

    Plate* plate = Load<Plate>("A/Plate");
    ASSERT_TRUE(plate);
    EXPECT_EQ(plate->Name(), "Plate");
    EXPECT_EQ(plate->fruit, Fruit::Pear);
    EXPECT_EQ(plate->next->size, 2);
    EXPECT_EQ(plate->basket->other->other, plate->basket);
    // The cast holds because "$type" made the second slice a SweetSlice.
    EXPECT_EQ(static_cast<SweetSlice*>(plate->slices[1].get())->sugar, 0.5f);
    EXPECT_EQ(plate->counts[Fruit::Apple], 5);
    EXPECT_EQ(plate->note, "");
    EXPECT_EQ(plate->madeFrom->NameText(), "BigPlate");

    SceneObject* big = Instantiate(LoadTemplate("A/Big"));
    EXPECT_EQ(big->Get<Plate>()->size, 9);
    EXPECT_EQ(big->Get<Plate>()->fruit, Fruit::Pear);
    EXPECT_EQ(big->ChildCount(), 2);
    EXPECT_FALSE(big->Find("Inner")->ActiveSelf());
    // Second extends the same template, and its "@Inner" means the Inner below Second, not the one
    // beside it.
    EXPECT_EQ(big->Find("Second")->Get<Plate>()->next, big->Find("Second/Inner")->Get<Plate>());
    EXPECT_NE(big->Get<Plate>()->slices[1], plate->slices[1]) << "records behind pointers are copied too";
    EXPECT_EQ(log.Errors(), 0);
}

TEST_F(Content, ATemplateSleepsWhateverItSwitchesOn) {
    Write("Off.json", R"({"active": false, "components": {"SceneWatcher": {}}})");
    // The template ends up active although its base is not; still no hook may run until a copy is
    // made.
    Write("On.json", R"({"extends": "Off", "active": true})");
    Ready();
    SceneWatcher::seen.clear();
    SceneObject* on = LoadTemplate("On");
    EXPECT_TRUE(on->ActiveSelf());
    EXPECT_EQ(SceneWatcher::seen, "");
    Instantiate(on);
    // The copy is created at once, but its start would need a frame.
    EXPECT_EQ(SceneWatcher::seen, "create ");
}

TEST_F(Content, ACopiedAssetSharesNoRecords) {
    Basket* basket = CreateAsset<Basket>();
    basket->slices.push_back(std::make_shared<Slice>());
    basket->other = basket;
    Basket* copy = Copy(basket);
    copy->slices[0]->weight = 5;
    EXPECT_EQ(basket->slices[0]->weight, 1);
    // A reference to the asset itself is turned towards the copy.
    EXPECT_EQ(copy->other, copy);
    delete copy;
}

TEST_F(Content, BadContentIsNamedWithFileAndLine) {
    const struct {
        const char* text;
        const char* message;
    } cases[] = {
        {"{\"children\": [", "Bad.json:1: "},
        {"{\n\"extends\": \"Bad\"}", "circle: Bad > Bad"},
        {"{\n\"components\": {\n\"Nonsense\": {}}}", "Bad.json:2: there is no component class \"Nonsense\""},
        {"{\"components\":\n {\"Plate\":\n {\"basket\": \"../../etc/passwd\"}}}", "no path inside the content"},
        {"{\"components\": {\"Plate\":\n {\"basket\": \"A/Missing\"}}}",
         "Bad.json:2: Plate.basket: there is no Basket"},
        {"{\"components\": {\"Plate\":\n\n {\"fruit\": \"Plum\"}}}", "Bad.json:3: Plate.fruit: \"Plum\" is no Fruit"},
        {"{\"components\": {\"Plate\": {\"siz\": 3}}}", "has no member \"siz\""},
        {"{\"components\": {\"Plate\": {\"slices\": [{\"$type\": \"Engine.Basket\"}]}}}", "is no kind of Slice"},
        {"{\"components\": {\"Plate\": 5}}", "Bad.json:1: Plate: members are written as"},
        {"{\"nam\": \"x\"}", "\"nam\" means nothing here"},
        {R"({"class": "Basket", "other": "@x"})", "Bad.json:1: Basket.other: there is no object \"@x\""},
        {"[1]", "Bad.json:1: an object was expected"},
    };
    // Each text is loaded both as a template and as a Basket, and the two loads together must give
    // exactly one message.
    for (const auto& one : cases) {
        Game::ResetAll();
        Write("Bad.json", one.text);
        Ready();
        const Log::Capture heard;
        LoadTemplate("Bad");
        Load<Basket>("Bad");
        EXPECT_EQ(heard.Lines().size(), 1u) << one.text;
        EXPECT_TRUE(heard.Contains(one.message))
            << one.text << "\nsaid: " << (heard.Lines().empty() ? "nothing" : heard.Lines()[0].text);
    }
    Game::ResetAll();
    // A hundred thousand open brackets: the reader must stop at a depth limit and say so instead
    // of running out of stack.
    Write("Bad.json", std::string(100000, '['));
    const Log::Capture heard;
    EXPECT_EQ(LoadTemplate("Bad"), nullptr);
    EXPECT_TRUE(heard.Contains("nested too deeply"));
    EXPECT_EQ(LoadTemplate("Missing"), nullptr);
    EXPECT_EQ(heard.Errors(), 1) << "what is missing is no message";
}

TEST_F(Content, ScenesChangeBetweenFrames) {
    Write("Scenes/First.json", R"({"objects": [{"name": "One", "components": {"SceneWatcher": {}}}]})");
    Write("Scenes/Second.json",
          R"({"objects": [{"name": "Two", "components": {"SceneWatcher": {}}}, {"name": "Two"}]})");
    Ready();
    SceneWatcher::seen.clear();
    // Creation is heard right here; that of One follows with the scene change, and both start
    // within the frame.
    auto* kept = NewObject("Kept")->AddComponent<SceneWatcher>();
    KeepAcrossScenes(kept->Host());
    LoadScene("First");
    Game::Frame(0.01f);
    EXPECT_EQ(SceneWatcher::seen, "create create start start ");
    SceneWatcher::seen.clear();
    const Ref<SceneObject> one = Find("One");
    // The first stretch runs inside this call; the change itself needs the frames that follow.
    StartRoutine(kept, kept->Change());
    Game::Frames(3, 0.01f);
    // One is destroyed when Second is already listed but not loaded. The waiting routine resumes
    // after the new objects are created and before they start.
    EXPECT_EQ(SceneWatcher::seen, "unknown destroy(Second-) create changed start ");
    // Once its scene is gone, a destroyed object cannot even be read any more.
    EXPECT_EQ(one.Readable(), nullptr);
    EXPECT_EQ(ActiveScene()->Name(), "Second");
    // Both objects named Two are there, and the kept one is not counted among them.
    EXPECT_EQ(ActiveScene()->Roots().size(), 2u);
    EXPECT_TRUE(kept->IsAlive());
    EXPECT_TRUE(log.Contains("no scene \"Nowhere\""));
}

TEST_F(Content, ASceneThatCannotBeReadLeavesTheOldOneStanding) {
    Write("Scenes/Good.json", R"({"objects": [{"name": "One"}]})");
    Write("Scenes/Torn.json", R"({"objects": [)");
    Write("Scenes/Odd.json", R"({"objects": 5})");
    Ready();
    LoadScene("Good");
    // Torn is no complete JSON, Odd is valid but has the wrong kind of value. Both must fail
    // before anything of the old scene is taken down.
    for (const std::string name : {"Torn", "Odd"}) {
        const Log::Capture heard;
        const SceneLoad load = LoadScene(name);
        Game::Frames(1);
        EXPECT_FALSE(load.Result());
        EXPECT_TRUE(Find("One"));
        EXPECT_EQ(heard.Errors(), 1);
        EXPECT_TRUE(heard.Contains(name + ".json:1: "));
    }
}

// Plain refers to Gilded, which extends Fine, which extends Plain. A mere reference may close such
// a circle, because it needs the other template to exist but not to be finished.
TEST_F(Content, ATemplateMayReferToOneThatExtendsIt) {
    Write("Plain.json", R"({"components": {"Plate": {"madeFrom": "Gilded", "size": 3, "next": "@Inner"}},
        "children": [{"name": "Inner", "components": {"Plate": {"size": 4}}}]})");
    Write("Fine.json", R"({"extends": "Plain", "components": {"Plate": {"fruit": "Pear"}}})");
    Write("Gilded.json",
          R"({"extends": "Fine", "children": [{"name": "Inner", "components": {"Plate": {"size": 5}}}]})");
    Ready();
    // Whichever template is asked for first, the result has to be the same.
    for (const char* first : {"Plain", "Fine", "Gilded"}) {
        SCOPED_TRACE(first);
        Game::ResetAll();
        LoadTemplate(first);
        const Plate* gilded = Load<Plate>("Gilded");
        EXPECT_EQ(Load<Plate>("Plain")->madeFrom, gilded->Host());
        EXPECT_EQ(gilded->madeFrom, gilded->Host());
        // Gilded gets its size from Plain and its fruit from Fine; the 5 below is its own change
        // to the inherited Inner.
        EXPECT_EQ(gilded->size, 3);
        EXPECT_EQ(gilded->fruit, Fruit::Pear);
        EXPECT_EQ(gilded->next->size, 5);
    }
    EXPECT_EQ(log.Errors(), 0);

    // Here the circle runs through what is built: Hen is made from Egg, whose child is made from
    // Hen, and that would have no end.
    Write("Hen.json", R"({"extends": "Egg"})");
    Write("Egg.json", R"({"children": [{"extends": "Hen"}]})");
    Ready();
    LoadTemplate("Hen");
    EXPECT_EQ(log.Errors(), 1);
    EXPECT_TRUE(log.Contains("in a circle"));
}

TEST_F(Content, AssetsThatCodeHasMadeEndWithTheirScene) {
    Write("Scenes/Room.json", R"({"objects": []})");
    Ready();
    // Made before any scene was loaded, so later scene changes leave it alone and it lasts until
    // the reset.
    const Ref<Basket> early = CreateAsset<Basket>();
    LoadScene("Room");
    Game::Frames(1);
    // A copy belongs to the scene in which it is made, not to that of its source.
    const Ref<Basket> copy = Copy<Basket>(early), destroyed = CreateAsset<Basket>();
    // Whoever takes an asset over holds it from then on, and neither scene change nor reset ends
    // it.
    const auto kept = MadeAssets::TakeOver(CreateAsset<Basket>());
    // Takes effect in the next frame, like the destruction of objects.
    Destroy(destroyed);
    Game::Frames(1);
    EXPECT_FALSE(destroyed);
    EXPECT_TRUE(copy);
    LoadScene("Room");
    Game::Frames(1);
    EXPECT_FALSE(copy.Readable() || destroyed.Readable());
    EXPECT_TRUE(early);
    Game::ResetAll();
    EXPECT_FALSE(early.Readable());
    EXPECT_TRUE(kept->IsAlive());
}

TEST_F(Content, NumbersKeepTheirKind) {
    const Json json = ParseJson(R"({"size": 3, "fruit": 4, "unknown": 1, "note": null})");
    Plate* plate = NewObject("P")->AddComponent<Plate>();
    // A whole number fits a float, and 4 is taken as Pear by its value. The unknown member is
    // passed over here, while a template with one is reported.
    Populate(*plate, json);
    EXPECT_EQ(plate->size, 3);
    EXPECT_EQ(plate->fruit, Fruit::Pear);
    Basket* basket = CreateAsset<Basket>();
    // A number with a fraction part is refused for an int, even if the fraction is zero; the size
    // is still 1 afterwards.
    EXPECT_THROW(Populate(*basket, ParseJson(R"({"size": 2.0})")), ContentError);
    EXPECT_EQ(WriteJson(ToJson(*basket)), R"({"other":null,"size":1,"slices":[]})");
    plate->size = 0.1f;
    // Floats are written with as few digits as they need: 0.1, not the longer double value of
    // 0.1f.
    EXPECT_NE(WriteJson(ToJson(*plate)).find("\"size\":0.1,"), std::string::npos);
    delete basket;
}

}  // namespace
}  // namespace Engine

// Registration makes the types known by name, which content files rely on when they write "Plate"
// or "Basket".
REGISTER_ENUM(Engine::Fruit)
REGISTER_CLASS(Engine::Slice)
REGISTER_CLASS(Engine::SweetSlice)
REGISTER_CLASS(Engine::Basket)
REGISTER_CLASS(Engine::Plate)
REGISTER_CLASS(Engine::SceneWatcher)

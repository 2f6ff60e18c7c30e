#include "engine/drawing/Screen.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "flow/FlowTest.h"
#include "flow/dialogs/DialogManager.h"
#include "services/GameObjectExtensions2.h"

// Its portrait is an empty picture that is named like its object.
class Extra : public Engine::Component, public DialogSpeaker {
public:
    std::string SpeakerId() const override { return Name(); }
    std::string SpeakerName() const override { return Name(); }
    Engine::Colour SpeakerColour() const override { return {1, 0, 0, 1}; }
    Engine::SceneObject* InstantiateExpression(const ExpressionIdentifier*) const override {
        Engine::SceneObject* face = Engine::NewObject(Name());
        face->AddComponent<Engine::Rect>();
        face->AddComponent<Engine::Image>()->SetCatchesPointer(false);
        return face;
    }

    BOOST_DESCRIBE_CLASS(Extra, (Engine::Component), (), (), ())
};
REGISTER_CLASS(Extra)

class DialogScreenTest : public FlowTest {
protected:
    void SetUp() override {
        LoadScene();
        Engine::Instantiate(Engine::LoadTemplate("UI/DialogScreen"));
        screen = DialogManager::Instance();
        for (int slot = 0; slot < DialogManager::Slots; slot++) {
            cast[slot] = Engine::NewObject("Extra" + std::to_string(slot))->AddComponent<Extra>();
        }
    }
    void Open() {
        bool isReady = false;
        screen->Setup(cast, {}, cast[0], [&isReady] { isReady = true; });
        Engine::Game::Frames(60);
        ASSERT_TRUE(isReady);
    }
    void Say(int slot, const std::string& phrase, bool skippable = false) {
        screen->ShowPhrase(phrase, nullptr, cast[slot], skippable, [this](bool skipped) { ends.push_back(skipped); });
    }
    static void TapAnywhere() {
        Engine::Input::SimulateTap(Engine::Screen::Size() / 2.0f);
        Engine::Game::Frames(2);
    }
    Engine::SceneObject* Part(const char* path) const { return screen->Host()->Find(path); }
    Engine::Text* Words() const { return Part("Talk/Balloon/Words")->Get<Engine::Text>(); }
    Engine::SceneObject* Face(int slot) const {
        return TransformExtensions::FindRecursively(screen->Host(), cast[slot]->SpeakerName());
    }

    DialogManager* screen = nullptr;
    DialogManager::Speakers cast{};
    std::vector<bool> ends;
};

TEST_F(DialogScreenTest, WhoSpeaksStandsInFrontAndInTheLight) {
    Open();
    const Engine::Vector3 bar = Part("Bottom/Bar")->Position();
    for (const auto& [slot, place] : {std::pair{0, "Left/Front"},
                                      {1, "Left/Front"},
                                      {2, "Right/Mirror/Front"},
                                      {0, "Left/Front"},
                                      {3, "Right/Mirror/Front"}}) {
        Say(slot, "Good morning.");
        Engine::Game::Frames(5);
        EXPECT_EQ(Part("Bottom/Bar")->Position(), bar) << "the bars come in once";
        Engine::Game::Frames(65);
        EXPECT_LT(Engine::Distance(Face(slot)->Parent()->Position(), Part(place)->Position()), 0.001f) << slot;
        for (int other = 0; other < DialogManager::Slots; other++) {
            EXPECT_EQ(Face(other)->Get<Engine::Image>()->Colour() == Engine::Colour{}, other == slot);
            EXPECT_EQ(Face(other)->Parent()->LocalScale().x == 1, other == slot);
        }
        const auto texts = Part("Talk/Balloon")->GetAllInChildren<Engine::Text>();
        ASSERT_EQ(texts.size(), 2u) << "the words and one name";
        EXPECT_EQ(texts[1]->Content(), cast[slot]->SpeakerName());
    }

    screen->Hide({});
    Engine::Game::Frames(60);
    EXPECT_FALSE(screen->Host()->ActiveSelf());
    for (int slot = 0; slot < DialogManager::Slots; slot++) EXPECT_FALSE(Face(slot));
    Open();
    EXPECT_TRUE(Face(3)->IsBelow(Part("Right/Mirror/Front"))) << "whoever swapped places before";
}

TEST_F(DialogScreenTest, TheFirstTapCompletesAPhraseAndTheSecondEndsIt) {
    Open();
    int completed = 0;
    screen->OnPhraseTextEnded.Add(screen, [&completed] { completed++; });
    Say(0,
        "Whoever signs the last line of the guest book has the keys, the roof, and the whole of its ivy – all of it, "
        "nearly fine.");
    const int lines = Words()->LineCount();
    EXPECT_GE(Words()->FittedFontSize(), 44) << "the longest phrase is still easy to read";
    Engine::Game::Frames(60);
    EXPECT_GT(Words()->VisibleCharacters(), 20);
    EXPECT_FALSE(screen->DoneWriting());
    EXPECT_EQ(Words()->LineCount(), lines);

    TapAnywhere();
    EXPECT_TRUE(screen->DoneWriting());
    EXPECT_EQ(completed, 1);
    EXPECT_TRUE(ends.empty());
    TapAnywhere();
    TapAnywhere();
    EXPECT_EQ(ends, std::vector{false});

    Say(0, "And one more thing, which takes a while to say.");
    Engine::Game::Frames(45);
    EXPECT_FALSE(Part("Continue")->ActiveSelf()) << "the hint that was due for the phrase before";
    Engine::Game::Frames(90);
    EXPECT_TRUE(Part("Continue")->ActiveSelf());

    Say(0, "Yes.", true);
    Engine::Game::Frames(90);
    EXPECT_FALSE(Part("Continue")->ActiveSelf());
    Tap(Part("Skip/Button"));
    EXPECT_EQ(ends, (std::vector{false, true}));
}

TEST_F(DialogScreenTest, AnOldFaceFadesOverTheNewOne) {
    Open();
    const ExpressionIdentifier happy, sad;
    const Engine::Ref<Engine::SceneObject> first = Face(1);
    screen->ChangeExpression(cast[1], &happy);
    Engine::Game::Frames(5);
    screen->ChangeExpression(cast[1], &sad);
    const Engine::SceneObject* last = Face(1);
    screen->ChangeExpression(cast[1], &sad);
    EXPECT_EQ(Face(1), last);
    EXPECT_TRUE(first->IsBelow(last));
    EXPECT_EQ(first->Position(), last->Position());
    Engine::Game::Frames(25);
    EXPECT_EQ(last->Parent()->GetAllInChildren<Engine::Image>().size(), 1u);
    EXPECT_EQ(last->Get<Engine::Image>()->Alpha(), 1);
}

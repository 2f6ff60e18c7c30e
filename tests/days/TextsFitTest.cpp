/*
 * Measures the story's texts in the boxes that show them and fails where letters get too small or
 * a speech bubble gets too tall. The keys come from the text table by pattern, so a new text is
 * covered as soon as its key fits one. Each language is loaded before its texts are fetched, and
 * brings its own limits. Boxes of fixed size are judged by letter size, bubbles by their room and
 * rows.
 */
#include <regex>
#include <sstream>

#include "characters/speech/SpeechBubble.h"
#include "engine/ui/Rect.h"
#include "engine/ui/Text.h"
#include "flow/uikit/texts/TextStyle.h"
#include "services/state/LocalizationManager.h"
#include "story/MapTest.h"

namespace {

// Every text of the story, laid out in each box that shows it, in English and in the longer words of the test language.
class TextsFitTest : public MapTest {
protected:
    // The test language has longer words, so it may shrink to smaller letters and take one row
    // more.
    struct Language {
        SystemLanguage id;
        float smallestLetters;  // in pixels of the reference screen
        int mostRowsInBubble;
    };
    static constexpr Language languages[] = {{SystemLanguage::English, 35, 3}, {SystemLanguage::Test, 27, 4}};

    void SetUp() override {
        MapTest::SetUp();
        Texts().AddReplacementVar("PIGGY", "Wwwwwwwwwwww");  // as wide as a name gets
    }
    static LocalizationManager& Texts() { return *LocalizationManager::Instance(); }

    static std::vector<std::string> KeysLike(const std::string& pattern) {
        // If the table can't be read, value() throws and the test ends there.
        std::istringstream table(Engine::Files::ReadText(Engine::Resources::FileOf("texts.csv")).value());
        const std::regex wanted(pattern);
        std::vector<std::string> keys;
        for (std::string row; std::getline(table, row);) {
            // The key is what stands before the first comma. A row without one would make resize
            // throw, so the table may hold no blank lines.
            row.resize(row.find(','));
            // The whole key has to match, so a pattern ending in "Question\\d+" doesn't take the
            // answers, whose keys go on with A or B.
            if (std::regex_match(row, wanted)) keys.push_back(row);
        }
        // A pattern that finds nothing fails, or renamed keys would leave their box unchecked.
        EXPECT_FALSE(keys.empty()) << pattern;
        return keys;
    }
    static Engine::SceneObject* Make(const std::string& path, Engine::SceneObject* parent = nullptr) {
        return Engine::Instantiate(Engine::Load<Engine::Template>(path), parent);
    }
};

TEST_F(TextsFitTest, NoneIsCutOrSetTooSmallToRead) {
    constexpr const char* task = "Task_.*_text";
    // A text shown in several places has a row for each box, as the tasks have three. The
    // lookahead keeps the telephone's texts out of the common panel, since they have a bubble of
    // their own.
    const struct {
        const char* keys;
        const char* shownBy;
        const char* box;
    } cases[] = {
        {".*_line_\\d+", "UI/DialogScreen", "Talk/Balloon/Words"},
        {"Monday_TaskList_.*", "Game/Tutorials/Speaker", "Balloon/Words"},
        {".*_Question\\d+", "Map/Question", "Panel/Question/Words"},
        {".*_Question\\d+[AB]", "Map/Question", "Panel/Left/Answer/Balloon/Words"},
        {".*_name", "UI/Dialog/NameBox", "Name"},
        {".*_Curtain\\d+", "Map/Curtain", "Curtain/Middle/Words"},
        {task, "Map/Tasks/TaskCard", "Label/Words"},
        {task, "Popups/Map/Parts/TaskRow", "Description"},
        {task, "Popups/Map/TaskCompletedUIPopup", "Body/Card/Description"},
        {"(YARD|HOUSE|HALL|ORCHARD|TERRACE)_.*_\\d", "Map/Edit/EditUI", "Slide/Tray/Title"},
        {".*_LONG_DESCRIPTION", "Map/Edit/EditUI", "Slide/Tray/Description"},
        {"CHAPTER_\\d_NAME", "Popups/Map/NewDayPopup", "Card/Ribbon/Title"},
        {"CHAPTER_\\d_NAME", "Popups/Map/TasksPopup", "Head/Panel/Header/Title"},
        {"CHAPTER_\\d_PHOTO", "Popups/Map/EndOfDayUIPopup", "Print/Caption"},
        {"CHAPTER_\\d_(START|PHOTO)|.*_Postcard\\d+", "Loading/StoryPicture", "Caption"},
        {"MINIGAME_(?!TELEPHONE_).*", "Map/MiniGames/Panel", "Turn/Instruction/Balloon/Words"},
        {"MINIGAME_TELEPHONE_.*", "MiniGames/Telephone", "Bubble/Words"},
    };
    OpenBundles();
    ASSERT_TRUE(DayGraph::Load(1, 0));                          // and with it the telephone's bundle
    Engine::SceneObject* asleep = Engine::NewObject("Asleep");  // awake, the popups would need a map
    asleep->SetActive(false);
    for (const auto& [keys, shownBy, box] : cases) {
        SCOPED_TRACE(std::string(shownBy) + " " + box);
        const Engine::SceneObject* words = Make(shownBy, asleep)->Find(box);
        // A box that was moved or renamed inside its template stops the test here.
        ASSERT_TRUE(words);
        // The style is applied by hand, as the object sleeps, and before measuring, because it can
        // change how the text is set.
        if (auto* style = words->Get<TextStyle>()) style->ApplyStyle();
        auto* text = words->Get<Engine::Text>();
        EXPECT_TRUE(text->BestFit()) << "what is too long would run over the edge";
        for (const Language& language : languages) {
            Texts().LoadLanguage(language.id);
            for (const std::string& key : KeysLike(keys)) {
                text->SetContent(Texts().GetText(key));
                // The fitted size is what remains after shrinking the text into its box. In
                // English 34 would fail, in the test language 27 still passes.
                EXPECT_GE(text->FittedFontSize(), language.smallestLetters) << text->Content();
            }
        }
    }
}

TEST_F(TextsFitTest, ABubbleGrowsAroundItsWordsAndStaysSmall) {
    auto* bubble = Make("SpeechBubble")->Get<SpeechBubble>();
    const auto* text = bubble->GetInChildren<Engine::Text>(true);
    for (const Language& language : languages) {
        Texts().LoadLanguage(language.id);
        for (const std::string& key : KeysLike(".*_Bubble\\d+|.*_IDLE_COMMENT_.*")) {
            bubble->Say(Texts().GetText(key), 0);
            // Read after Say, which fits the bubble to its words, and therefore anew for each
            // text.
            const Engine::Vector2 room = text->Get<Engine::Rect>()->Size();
            // The height that the words need at the bubble's present width must not exceed the
            // height it has.
            EXPECT_LE(text->PreferredSize(room.x).y, room.y) << text->Content();
            // A bubble that merely kept growing would pass the check above, so the rows are
            // limited as well.
            EXPECT_LE(text->LineCount(), language.mostRowsInBubble) << text->Content();
        }
    }
}

}  // namespace

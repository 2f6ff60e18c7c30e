// The popups of the map: paying for tasks, the day's chest, the story's pictures, and the challenge.
#include "bundles/ContentBuild.h"
#include "engine/WebServer.h"
#include "engine/drawing/Sprite.h"
#include "engine/system/Clock.h"
#include "engine/system/Random.h"
#include "engine/system/Web.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "flow/economy/LivesSystem.h"
#include "flow/economy/RewardsConfig.h"
#include "flow/economy/StorePopup.h"
#include "flow/uikit/UIStars.h"
#include "services/state/TweaksSystem.h"
#include "story/LevelOnTheWay.h"
#include "story/SmallHotelTest.h"
#include "story/hud/UITaskButtonHelper.h"
#include "story/hud/UITasksBadge.h"
#include "story/popups/AlbumPopup.h"
#include "story/popups/DayEndPopup.h"
#include "story/popups/NewDayPopup.h"

namespace {

// Gives the tests JSON nodes to build stories from and a way into the popup in front. Part and
// Words look a path up in whichever popup is in front at that moment and check neither the popup
// nor the path, so a test has to bring up its popup first.
class StoryPopupsTest : public SmallHotelTest {
protected:
    // The day is written as "<chapter>_<part>": Done("0_0", "Sign") refers to "Test/Day0_0@Sign",
    // the task Sign in the first part of chapter 0.
    static Json Done(const std::string& day, const std::string& task) {
        return Node("CompleteTaskNode", {{"taskNode", "Test/Day" + day + "@" + task}});
    }
    static Json Picture(const std::string& caption) {
        return {{"picture", Reference("Art/Postcards/Lake")}, {"textKey", caption}};
    }
    static Json Unlock(const std::string& caption) {
        return CutScene(caption, {Node("NodeUnlockImage", {{"loadingImage", Picture(caption)}})});
    }
    // Their captions are "Start<chapter>" and "End<chapter>".
    void GivePicturesTo(int chapterIdx) {
        const std::string number = std::to_string(chapterIdx), path = "Test/Chapter" + number;
        // Changes the chapter that WriteStory has put on disk, so it has to run after WriteStory
        // and before the bundles are opened.
        Json chapter = Json::parse(Engine::Files::ReadText(folder / ("content/" + path + ".json")).value());
        chapter["startImage"] = Picture("Start" + number);
        chapter["endImage"] = Picture("End" + number);
        WriteBundled(path, chapter);
    }

    static Engine::SceneObject* Part(const std::string& path) {
        return PopupManager::Instance()->FrontPopup()->Host()->Find(path);
    }
    static std::string Words(const std::string& path) { return Part(path)->Get<Engine::Text>()->Content(); }
    // An empty name waits until no popup is in front.
    static bool WaitFor(const std::string& popup) {
        return Wait(10, [&] { return Front() == popup; });
    }
    // The parameters with which the analytics were last told of it.
    Json Last(const std::string& event) { return Told(event).empty() ? Json() : Told(event).back(); }
};

// Payment is seen before it is booked: the counters on screen run first, and the savegame follows
// when the popups are gone. Sign is paid with a flight of stars, Bell costs nothing, and Roof
// costs more than is left.
TEST_F(StoryPopupsTest, StarsFlyToTheTaskAndAreTakenOnce) {
    WriteStory({{{TaskStep("Sign", 3), TaskStep("Bell", 0), TaskStep("Roof", 2)}}});
    OpenMap();
    Savegame::Current().starsCount = 4;
    TapOn("BtnTasks");
    EXPECT_FALSE(Part("Head/Panel/Chapter")->ActiveSelf()) << "the prologue has no number";
    Engine::SceneObject* button = ButtonNamed("BtnTaskSign");
    Tap(button);
    Tap(button);
    PressBack();
    // Neither a second tap nor the back key nor another popup gets in the way.
    StorePopup::Show();
    Settle(4);
    // The screen is ahead of the savegame here. The button has counted its cost from 3 down to 0
    // and the star counter shows 4 - 3 = 1, but the savegame still has all 4 and drops to 1 once
    // no popup is in front.
    EXPECT_EQ(Savegame::Current().starsCount, 4);
    EXPECT_EQ(button->Find("WithCost/Cost")->Get<Engine::Text>()->Content(), "0");
    EXPECT_EQ(Engine::FindFirst<UIStars>(true)->GetInChildren<Engine::Text>()->Content(), "1");
    PressBack();
    ASSERT_TRUE(WaitFor(""));
    EXPECT_EQ(Savegame::Current().starsCount, 1);
    EXPECT_EQ(OpenSteps(), "Bell");

    TapOn("BtnTasks");
    TapOn("BtnTaskBell");
    EXPECT_EQ(OpenSteps(), "Roof") << "what costs nothing needs no flight";

    // The tasks may or may not still be showing after the free task, so they are opened only if
    // nothing is in front.
    if (Front().empty()) TapOn("BtnTasks");
    // One star is left and Roof costs two, so the tap leads to GameLoopPopup instead of a payment.
    // From there the back key returns to the tasks, while playLevel goes on to the level.
    TapOn("BtnTaskRoof");
    EXPECT_EQ(Front(), "GameLoopPopup");
    PressBack();
    EXPECT_EQ(Front(), "TasksPopup");
    TapOn("BtnTaskRoof");
    TapOn("playLevel");
    EXPECT_EQ(Front(), "LevelInfoPopup");
    PressBack();
    EXPECT_EQ(Front(), "");
    EXPECT_EQ(log.Errors(), 0);
}

// The last task of the last chapter in the build can be paid only when the remaining bundle has
// been downloaded. The download is first cancelled, then fails, then succeeds, and the star must
// stay with the player until the end.
TEST_F(StoryPopupsTest, TheLastTaskThatShipsIsPaidWhenTheRestHasCome) {
    namespace Files = Engine::Files;
    constexpr int LastChapter = AssetBundleDownloader::LastPackedInBuildChapter;
    const std::string day = std::to_string(LastChapter) + "_0";
    // The long wait keeps Repair open after it has completed the task, so the test can still find
    // it as the open step.
    const Json repair = CutScene("Repair", {Done(day, "Last"), Node("NodeWaitForSeconds", {{"seconds", 60}})});
    // These chapters have the numbers 0 to LastChapter - 1, so the one pushed after them gets the
    // number LastChapter, which is also the one in day.
    std::vector<Chapter> chapters(LastChapter, {{TaskStep("Sign")}});
    chapters.push_back({{TaskStep("First"), CutScene("Tick", {Done(day, "First")}), TaskStep("Last"), repair}});
    WriteStory(chapters);
    // One more bundle, which only a server has.
    WebServer server;
    // Keeps a proxy from the environment from getting between the game and the server on this
    // machine.
    setenv("no_proxy", "127.0.0.1", 1);
    Engine::Web::SetReachability(Engine::Web::Reach::Carrier);
    Files::Write(folder / "sources/Server.json", "{}");
    Files::Write(folder / "sources/remote/chapter2/Later.txt", "And then");
    BuildBundles({folder / "sources"}, folder / "built", folder / "server");
    // The path is the suffix "bundles" from the database below, followed by the name of the
    // bundle, "remote/chapter2".
    const std::string page = "/bundles/remote/chapter2", name = "AssetBundlesDatabase.json";
    server.pages[page] = Files::ReadBytes(folder / "server/remote/chapter2").value();
    // A slow page goes out bit by bit as the test calls Drip, so the download can be stopped half
    // way.
    server.slow.insert(page);
    Json list = Json::parse(Files::ReadText(folder / ("content/" + name)).value());
    // The entry comes from the separate build above. With it the game's own list names a bundle
    // that the game doesn't have yet.
    list["assetBundleDatas"].push_back(
        Json::parse(Files::ReadText(folder / ("built/" + name)).value())["assetBundleDatas"][0]);
    list.update({{"assetBundlesRemoteBaseURI", server.base}, {"assetBundlesRemoteURISuffix", "bundles"}});
    WriteContent(name, list.dump());

    Savegame::Current().currentChapter = LastChapter;
    Savegame::Current().SetOpenNodesIDs(std::vector<std::string>{"First"});
    // Enough for both tasks at one star each: 1 is left after First and 0 after Last.
    Savegame::Current().starsCount = 2;
    OpenMap();
    PayFor("First");
    ASSERT_TRUE(WaitFor("UITaskCompletedPopup"));
    // Closes whatever follows the finished task. The button may be missing for a moment, so each
    // round looks for it again, and the limit of 40 ends the loop if a popup stays.
    for (int taps = 0; taps < 40 && !Front().empty(); taps++) {
        if (const auto* close = ButtonNamed("close")) Tap(close);
        Settle(0.5f);
    }
    TapOn("BtnTasks");
    TapOn("BtnTaskLast");
    ASSERT_EQ(Front(), "IngameDownloadPopup");
    // Once a first bit has gone out the download is under way, so closing the popup cancels a
    // running transfer and not one that has yet to start.
    ASSERT_TRUE(Await([&] { return server.Drip(1) == 1; }));
    TapOn("close");
    Settle(3);
    EXPECT_EQ(std::tuple(Front(), OpenSteps(), Savegame::Current().starsCount), std::tuple("TasksPopup", "Last", 1))
        << "cancelled";

    // With these failures the attempt ends in an InfoPopup. Its Action tries again, and closing
    // after that has to lead back to the tasks.
    server.failures[page] = 4;
    TapOn("BtnTaskLast");
    ASSERT_TRUE(Await([] { return Front() == "InfoPopup"; }));
    TapOn("Action");
    TapOn("close");
    Settle(3);
    EXPECT_EQ(Front(), "TasksPopup") << "nobody has to go on trying";
    TapOn("BtnTaskLast");
    // Each round lets out a little more of the bundle until the task is paid, which shows in
    // Repair being the open step.
    ASSERT_TRUE(Await([&] {
        server.Drip(20);
        return OpenSteps() == "Repair";
    }));
    EXPECT_EQ(Savegame::Current().starsCount, 0);
    EXPECT_TRUE(AssetBundleDownloader::Instance().AreBundlesDownloaded());
    Engine::Web::SetReachability({});
}

// The game is started three times: before the tasks, after the chest was closed but with the step
// Last still running, and during Night. The chest comes back after the second start, yet its
// reward and its chapterEnd event must count once.
TEST_F(StoryPopupsTest, TheDaysChestIsKeptOnceWheneverTheGameIsKilled) {
    // Holds a step open long enough for the next launch to fall in the middle of it.
    const Json pause = Node("NodeWaitForSeconds", {{"seconds", 5}});
    WriteStory({{{TaskStep("Sign", 0), CutScene("First", {Done("0_0", "Sign")}), TaskStep("Roof", 0),
                  CutScene("Last", {Done("0_0", "Roof"), pause}), CutScene("Night", {pause})},
                 {TaskStep("Bell")}}});
    const auto launch = [&] {
        Relaunch();
        // Set again after each Relaunch, for the run that has just begun. The text holds two
        // rewards parted by "|", which gives the two children of Body/Rewards and later 70 coins
        // and 2 lives.
        TweaksSystem::Instance()->stringValues["Chapter0Part0Reward"] = "70xCoins|2xLives";
    };
    launch();
    const int coins = Savegame::Current().coins, lives = LivesSystem::Instance().Lives();
    PayFor("Sign");
    ASSERT_TRUE(WaitFor("UITaskCompletedPopup"));
    ASSERT_TRUE(Wait(5, IsIdle)) << "it leaves by itself";

    PayFor("Roof");
    ASSERT_TRUE(WaitFor("AllTasksCompletedPopup"));
    // Pressed as soon as the popup is there, the back key does nothing. After the Settle(3) of the
    // next run the same key closes it.
    PressBack();
    ASSERT_EQ(Front(), "AllTasksCompletedPopup") << "the back key comes too early";
    EXPECT_EQ(Part("Body/Rewards")->ChildCount(), 2);
    EXPECT_TRUE(Part("Body/Title/Part")->ActiveSelf()) << "the chapter has another day";
    TapOn("close");
    ASSERT_TRUE(WaitFor(""));

    launch();
    ASSERT_TRUE(WaitFor("AllTasksCompletedPopup"));
    Settle(3);
    PressBack();
    ASSERT_TRUE(Wait(10, [] { return OpenSteps() == "Night"; }));
    // Last gives an empty Json if the event was never told, so a missing event fails the
    // comparison.
    EXPECT_EQ(Last("chapterEnd")["chapterID"], "Chapter_0000");
    EXPECT_EQ(Last("chapterEnd")["reward"]["rewardName"], "chapterCompleteReward");

    launch();
    EXPECT_EQ(Told("chapterEnd").size(), 1u);
    EXPECT_EQ(Savegame::Current().coins, coins + 70);
    EXPECT_EQ(LivesSystem::Instance().Lives(), lives + 2);
    EXPECT_EQ(log.Errors(), 0);
}

// Follows chapter 1 from the card at its start to the photograph at its end. Chapter 0 is left
// empty and serves only to give the next one the number 1.
TEST_F(StoryPopupsTest, AChapterBeginsWithItsCardAndEndsWithItsPhotograph) {
    const Json odalie = Reference("Cast/Odalie/Data");
    const Json company = Node("GameSetCompanionNode", {{"mainCompanion", odalie},
                                                       {"mainCompanionExpression", Reference("Cast/Expressions/sad")}});
    const Json photo = Node("DayPhotoNode", {{"characterRef", odalie}});
    WriteStory({{}, {{CutScene("Morning", {company}), TaskStep("Sign", 0), CutScene("Photo", {photo})}}});
    GivePicturesTo(1);
    Savegame::Current().currentChapter = 1;
    OpenMap();
    PressBack();
    ASSERT_EQ(Front(), "NewDayPopup");
    EXPECT_EQ(Words("Card/Chapter/Number"), "CHAPTER 1");
    EXPECT_TRUE(NewDayPopup::CurrentChapterPicture());
    EXPECT_FALSE(Part("Card/Part")->ActiveSelf()) << "it has only one";
    // Morning has to run while the card is still up, so that the companion is in place when the
    // card leaves. Sign being open shows that Morning is over.
    ASSERT_TRUE(Wait(3, [] { return OpenSteps() == "Sign"; }));
    EXPECT_EQ(Front(), "NewDayPopup") << "the day is set up behind it";
    ASSERT_TRUE(WaitFor(""));

    TapOn("BtnTasks");
    // The sprite comes from the expression that Morning has set. The node names no second
    // companion, so the image for one is switched off.
    EXPECT_EQ(Part("Head/Panel/Main")->Get<Engine::Image>()->Sprite()->Name(), "sad");
    EXPECT_FALSE(Part("Head/Panel/Secondary")->Get<Engine::Image>()->Enabled());
    PayFor("Sign");
    ASSERT_TRUE(WaitFor("UIEndOfDayPopup"));
    EXPECT_EQ(Words("Print/Caption"), "End1");
    Settle();
    TapOn("close");
    // Photo is the last step of the part, so closing the photograph leaves the map with a finished
    // part.
    EXPECT_TRUE(Wait(5, [] { return Map().IsIn(Map().statePartFinished); }));
    EXPECT_EQ(log.Errors(), 0);
}

// Draws the picture of the loading screen many times for several points of the story and compares
// the captions that turn up with those the player may know by then.
TEST_F(StoryPopupsTest, TheLoadingScreenShowsOnlyWhatThePlayerHasSeen) {
    // This unlocked image has a caption but no picture, and none of the cases expects to see it.
    const Json missing = CutScene("Missing", {Node("NodeUnlockImage", {{"loadingImage", {{"textKey", "Missing"}}}})});
    WriteStory(
        {{{Unlock("A"), missing}}, {{Unlock("B")}, {TaskStep("Sign"), Unlock("C"), TaskStep("Roof"), Unlock("D")}}});
    GivePicturesTo(0);
    GivePicturesTo(1);
    OpenBundles();
    using Ids = std::vector<std::string>;
    const struct {
        int chapter, part;
        // No value and an empty list are different things. Without a value the part counts as not
        // begun, so chapter 0 shows Start0 and stock; with an empty list it is finished and shows
        // End0 alone. A step that is still open hasn't shown its picture: with C open C is
        // missing, with Roof open C is there and D isn't.
        std::optional<Ids> open;
        // The captions in the order of a std::set, parted by spaces. Capitals sort before small
        // letters, so stock comes last.
        std::string seen;
    } cases[] = {{0, 0, {}, "Start0 stock"},
                 {0, 0, Ids{}, "End0"},
                 {1, 1, {}, "A B End0 Start0 Start1 stock"},
                 {1, 1, Ids{"C"}, "A B End0 Start0 Start1 stock"},
                 {1, 1, Ids{"Roof"}, "A B C End0 Start0 Start1 stock"},
                 {2, 0, {}, "A B C D End0 End1 Start0 Start1 stock"},
                 {-3, -1, Ids{"Gone"}, "stock"}};
    // A fixed seed makes the draws the same in each run, and 300 of them per case give every
    // candidate its turn.
    Engine::Random::Seed(1);
    for (const auto& [chapter, part, open, seen] : cases) {
        Savegame::Current().currentChapter = chapter;
        Savegame::Current().currentChapterPart = part;
        Savegame::Current().SetOpenNodesIDs(open);
        std::set<std::string> captions;
        for (int i = 0; i < 300; i++) {
            Engine::SceneObject* card = Engine::Instantiate(Engine::LoadTemplate("Loading/StoryPicture"));
            Engine::Game::Frames(1);
            const std::string caption = card->Find("Caption")->Get<Engine::Text>()->Content();
            // The captions made here have at most seven characters, so a longer one belongs to the
            // pictures that the template brings along.
            captions.insert(caption.size() > 10 ? "stock" : caption);
            // End pictures appear as a photo and the others as a postcard, never both at once.
            ASSERT_EQ(card->Find("Photo")->ActiveSelf(), caption.starts_with("End"));
            ASSERT_NE(card->Find("Photo")->ActiveSelf(), card->Find("Postcard")->ActiveSelf());
            Engine::DestroyNow(card);
        }
        std::string all;
        for (const std::string& caption : captions) all += (all.empty() ? "" : " ") + caption;
        EXPECT_EQ(all, seen);
    }
    EXPECT_EQ(log.Errors(), 0);
}

// The picture of a card can also be a template with children of its own. It is then put into the
// card under its name, Moving, and both the postcard and the photo are hidden.
TEST_F(StoryPopupsTest, APictureThatIsATemplateLiesInThePlaceOfThePostcard) {
    WriteBundled("Test/Moving", Json::parse(R"({"children": [{"name": "Swallows"}]})"));
    // Replaces the default images of the real card with a single one, so there is no chance in
    // which picture is drawn.
    WriteBundled("Test/Card", Json::parse(R"({"extends": "Loading/StoryPicture", "components": {"LoadingStoryPicture": {
        "defaultImages": [{"picture": {"assetGUID": "Test/Moving"}, "textKey": "Spring"}]}}})"));
    WriteStory({{{TaskStep("Sign")}}});
    OpenBundles();
    const Engine::SceneObject* card = Engine::Instantiate(Engine::LoadTemplate("Test/Card"));
    Engine::Game::Frames(3);
    ASSERT_TRUE(card->Find("Moving/Swallows"));
    EXPECT_TRUE(card->Find("Moving/Swallows")->ActiveInHierarchy());
    EXPECT_FALSE(card->Find("Postcard")->ActiveSelf() || card->Find("Photo")->ActiveSelf());
    EXPECT_EQ(card->Find("Caption")->Get<Engine::Text>()->Content(), "Spring");
}

// The number 0 is the prologue, so the second chapter has the number 2. With 1 the popup still
// opens, but shows NotYet.
TEST_F(StoryPopupsTest, TheAlbumOpensWithTheSecondChapter) {
    WriteStory({{{TaskStep("Sign")}}});
    OpenMap();
    for (const int chapter : {1, 2}) {
        Savegame::Current().currentChapter = chapter;
        bool isClosed = false;
        AlbumPopup::Show([&] { isClosed = true; });
        Settle();
        EXPECT_EQ(Part("Panel/NotYet")->ActiveSelf(), chapter == 1);
        EXPECT_EQ(Part("Panel/Active")->ActiveSelf(), chapter == 2);
        TapOn("close");
        EXPECT_TRUE(isClosed);
    }
}

// The template starts with child 0 on and child 1 off. Yard_Benches has skin 1 selected, so the
// two change places, while Sign has no choice in the savegame and its layer shows nothing, not
// even child 0.
TEST_F(StoryPopupsTest, ALayeredPhotoShowsWhatThePlayerChose) {
    WriteBundled("Test/Photo", Json::parse(R"({
        "components": {"UIChapterLayeredPhoto": {"layers": [
            {"layerPivot": "@Chosen", "customizableItemData": {"assetGUID": "Test/Yard_Benches"}},
            {"layerPivot": "@Ruin", "customizableItemData": {"assetGUID": "Test/Sign"}}]}},
        "children": [{"name": "Chosen", "children": [{"name": "0"}, {"name": "1", "active": false}]},
                     {"name": "Ruin", "children": [{"name": "0"}]}]})"));
    ListBundled();
    OpenBundles();
    Savegame::Current().customizedItems["Yard_Benches"].selectedSkinIdx = 1;
    const Engine::SceneObject* photo = Engine::Instantiate(Engine::LoadTemplate("Test/Photo"));
    Engine::Game::Frames(1);
    EXPECT_TRUE(photo->Find("Chosen/1")->ActiveSelf());
    EXPECT_FALSE(photo->Find("Chosen/0")->ActiveSelf() || photo->Find("Ruin/0")->ActiveSelf());
}

// The hint comes after some 30 seconds without a popup and needs an open task, while the badge
// also needs a star to pay with.
TEST_F(StoryPopupsTest, BadgeAndHintDrawThePlayerToTheTasks) {
    WriteStory({{{TaskStep("Bell", 0), TaskStep("Sign"), TaskStep("Roof")}}});
    OpenMap();
    Savegame::Current().starsCount = 1;
    const auto badgeSize = [] { return Engine::FindFirst<UITasksBadge>()->Host()->Find("Mark")->LocalScale().x; };
    const auto showsHint = [] { return Engine::FindFirst<UITaskButtonHelper>()->Host()->Find("Pivot")->ActiveSelf(); };
    Settle(31);
    EXPECT_FALSE(showsHint()) << "the first task has its lesson";
    PayFor("Bell");

    Relaunch();
    Settle(10);
    TapOn("close");
    // With the 10 before the popup was closed this makes 37, yet no hint may show. The 4 that
    // follow bring the time without a popup to 31.
    Settle(27);
    EXPECT_FALSE(showsHint()) << "the time with a popup doesn't count";
    Settle(4);
    EXPECT_TRUE(showsHint());
    EXPECT_GE(badgeSize(), 1);
    PayFor("Sign");
    Settle(2);
    EXPECT_FALSE(showsHint());
    EXPECT_EQ(badgeSize(), 0) << "no star is left";
    Relaunch();
    Settle(10);
    TapOn("close");
    Settle(31);
    EXPECT_TRUE(showsHint()) << "a task is open all the same";
}

TEST_F(StoryPopupsTest, TheFeedbackAddressMustBeAWebPage) {
    WriteStory({{{TaskStep("Sign")}}});
    OpenMap();
    // This is a well-formed address but not one of the web, so the tap must log one error and
    // leave the popup where it is.
    TweaksSystem::Instance()->stringValues["FeedbackFormURL"] = "file:///etc/passwd";
    DayEndPopup::Show();
    TapOn("link");
    EXPECT_EQ(log.Errors(), 1);
    EXPECT_EQ(Front(), "DayEndPopup");
}

// Wins the four levels of a challenge with its three chests, then lets time pass until a new
// challenge is drawn from as many levels as there are.
TEST_F(StoryPopupsTest, TheChallengeIsPlayedToItsChestsAndDrawnAgain) {
    WriteStory({{{TaskStep("Sign")}}});
    Engine::Clock::Set(Engine::Clock::ToTicks({.year = 2030}));
    TweaksSystem* tweaks = TweaksSystem::Instance();
    Settle();  // until it has read all its tables
    auto& numbers = tweaks->intValues;
    // Puts the daily reward out of reach, so it can't come between the popups that are expected
    // here.
    numbers["DailyRewardMinLevel"] = 1000;
    numbers["EndContentChallenge_Chest1NumLevels"] = 1;
    numbers["EndContentChallenge_Chest2NumLevels"] = 3;
    numbers["EndContentChallenge_Chest3NumLevels"] = 4;
    int last = 0;
    // Each round counts last up by one and makes the level after it the next, until the normal
    // levels are used up. The check of the drawn levels at the end needs last as the highest
    // level.
    while (!PellwynBlackboard::Instance()->EndOfNormalProgressionReached())
        Savegame::Current().SetNextLevel(++last + 1);
    OpenMap();
    TapOn("BtnPlay");
    TapOn("play");
    ASSERT_EQ(Front(), "EndContentChallengePopup");
    // A reference and not a copy, because the checks below read the progress as the game changes
    // it.
    const auto& challenge = Savegame::Current().GetProgressionInfo<Savegame::EndLevelContentProgressionInfo>();
    ASSERT_EQ(challenge.levelsIdxs.size(), 4u);
    TapOn("reward_selected_3");
    EXPECT_EQ(Part("Panel/Active/Rewards")->GetAllInChildren<RewardItem>().size(), 3u);

    // One prize for each level won. The chests stand at 1, 3 and 4 levels, so the second win
    // brings nothing.
    for (const int prize : {100, 0, 500, 1000}) {
        EXPECT_EQ(Words("Panel/Active/Keys/Progress"), std::to_string(challenge.nextLevel - 1) + "/4");
        TapOn("play");
        TapOn("play");
        ASSERT_TRUE(WaitForScene("Game"));
        ASSERT_TRUE(LevelOnTheWay::Win());
        ASSERT_TRUE(WaitFor("EndContentChallengePopup"));
        // Read after the level is won, so that coins from the level itself aren't taken for the
        // prize.
        const int coins = Savegame::Current().coins;
        Settle(0.5f);
        PressBack();  // not heard while the key comes in
        if (prize > 0) {
            ASSERT_TRUE(WaitFor("RewardPopup"));
            // The chest must not count as shown before it is collected, or a save made at this
            // moment would lose it.
            EXPECT_LT(challenge.lastAnimLevel, challenge.nextLevel) << "somebody may save before the chest is had";
            TapOn("collect");
        }
        Settle();
        EXPECT_EQ(Savegame::Current().coins, coins + prize);
        ASSERT_EQ(Front(), "EndContentChallengePopup");
    }
    EXPECT_EQ(Last("challengeRewarded")["reward"]["rewardName"], "Chest_3");
    EXPECT_EQ(Last("challengeCompleted")["missionID"], Last("challengeStarted")["missionID"]);
    EXPECT_FALSE(ButtonNamed("play"));

    numbers["EndContentChallenge_Chest3NumLevels"] = 1000;  // more than there are
    // After 13 hours there is no new challenge yet, after 26 there is.
    for (const bool isDue : {false, true}) {
        TapOn("close");
        Engine::Clock::Advance(13 * 3600);
        TapOn("BtnPlay");
        TapOn("close");
        EXPECT_EQ(Part("Panel/Active")->ActiveSelf(), isDue);
    }
    EXPECT_EQ(Last("challengeStarted")["missionName"], "EndLevelContent_0002");
    const std::set drawn(challenge.levelsIdxs.begin(), challenge.levelsIdxs.end());
    // The chest asks for 1000 levels, more than exist, so the challenge takes each one from 15 to
    // last. These are last - 14 numbers: if last were 100, there would be 86.
    EXPECT_EQ(std::tuple(*drawn.begin(), *drawn.rbegin(), drawn.size()), std::tuple(15, last, last - 14u));
    EXPECT_EQ(log.Errors(), 0);
}

}  // namespace

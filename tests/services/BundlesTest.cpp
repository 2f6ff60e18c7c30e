// Content bundles, from the folder in which they are written to what the game loads of them, with a content server that
// fails in every way.
#include <limits>
#include <nlohmann/json.hpp>

#include "bundles/ContentBuild.h"
#include "engine/WebServer.h"
#include "engine/content/Bundle.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "engine/system/Clock.h"
#include "engine/system/Format.h"
#include "engine/system/Web.h"
#include "services/ProgressWidget.h"
#include "services/ServicesTest.h"
#include "services/bundles/AssetBundleManager.h"
#include "services/bundles/AssetBundleManagerUtils.h"
#include "services/bundles/RequiredAssetBundlesChecker.h"
#include "services/state/LocalizationManager.h"
#include "services/state/PellwynBlackboard.h"

using namespace AssetBundleManagerPackage::Runtime;
using Engine::Json;
namespace Files = Engine::Files;

namespace {

class BundlesTest : public ServicesTest {
protected:
    void SetUp() override {
        ServicesTest::SetUp();
        setenv("no_proxy", "127.0.0.1", 1);
        shippedBefore = Files::ShippedFolder();
        Files::SetShippedFolder(folder / "content");
        Engine::Web::SetReachability(Engine::Web::Reach::LocalNetwork);
        Write("Server.json",
              R"({"assetBundlesRemoteBaseURI": ")" + server.base + R"(", "assetBundlesRemoteURISuffix": "bundles"})");
        Write("packedinbuild/first/Story/First.txt", "Once upon a time");
        Write("remote/second/Story/Second.txt", "And then");
        Write("remote/second/Story/Cast.json", R"({"class": "ServiceKeys", "keys": {"Friend": "Story/First"}})");
        Build();
        Restart();
    }
    void TearDown() override {
        ServicesTest::TearDown();
        Engine::Web::SetReachability({});
        Files::SetShippedFolder(shippedBefore);
    }

    void Write(const std::string& name, const std::string& text) { Files::Write(folder / ("sources/" + name), text); }
    // Packs the bundles; the server has them too, under the address "/bundles".
    void Build() {
        BuildBundles({folder / "sources"}, folder / "content", folder / "server");
        for (const char* name :
             {"Version", "AssetBundleManagerDatabase.json", "packedinbuild/first", "remote/second"}) {
            Serve(name, Files::ReadBytes(folder / ("server/" + std::string(name))).value());
        }
    }
    void Serve(const std::string& name, const std::string& content) { server.pages["/bundles/" + name] = content; }

    // Each bundle's entry in the list that ships with the game.
    void ChangeList(const std::function<void(Json& bundle)>& change) {
        Json list = Engine::ParseJson(Files::ReadText(folder / "content/AssetBundlesDatabase.json").value());
        for (Json& bundle : list["assetBundleDatas"]) change(bundle);
        WriteContent("AssetBundlesDatabase.json", Engine::WriteJson(list));
    }

    static AssetBundleManager& Manager() { return *PellwynBlackboard::Instance()->assetBundleManager; }
    // Gives what the initialisation said in the end, and how much was copied.
    std::pair<std::string, int> Start() {
        std::string said;
        int copied = 0;
        Manager().Init([&](bool answered) { said += answered ? "answered" : "alone"; },
                       [&](std::int64_t) { said += "full"; },
                       [&](const BundleDownloadProgressData& progress) { copied = progress.currentDownload; });
        Await([&] { return !said.empty(); });
        Engine::Game::Frames(3);
        return {said, copied};
    }
    // Gives how the download ended.
    std::string Fetch(const std::vector<std::string>& names, const std::function<void()>& meanwhile = {}) {
        static const char* const errors[] = {"?", "network", "already", "aborted", "size"};
        std::string said;
        Manager().DownloadAssetBundlesToCache(
            names, [&] { said += "complete"; },
            [&](const BundleDownloadProgressData&, const std::vector<BundleDownloadErrorData>& failed,
                DownloadErrorContext context) { said += errors[int(context)] + std::to_string(failed.size()); },
            [&](std::int64_t missing) { said += missing > 0 ? "full" : "?"; }, {});
        if (meanwhile) meanwhile();
        Await([&] { return !said.empty(); });
        Engine::Game::Frames(3);
        return said;
    }
    // What ships lies in the cache, without a copy of it.
    bool IsLinked() const {
        const std::string name = "packedinbuild/first";
        const auto cached = Manager().Cache().Find(name, Manager().AssetBundlesDatabase().FindBundle(name)->Hash());
        return cached && Files::IsSame(*cached, folder / ("content/Bundles/" + name));
    }
    static std::string TextOf(const std::string& asset, std::int64_t part = 0) {
        const auto* text = Manager().LoadAssetBundleAsset<Engine::TextAsset>({asset, part});
        return text ? text->text : "-";
    }

    WebServer server;
    std::string shippedBefore;
};

using Outcome = std::pair<std::string, int>;

TEST_F(BundlesTest, WhatShipsIsTakenOverWithoutACopy) {
    EXPECT_EQ(TextOf("Story/First"), "-") << "not before the start";
    EXPECT_EQ(Start(), Outcome("answered", 0));
    EXPECT_TRUE(IsLinked());
    EXPECT_EQ(TextOf("Story/First"), "Once upon a time");
    EXPECT_EQ(TextOf("Story/Second"), "-");
    EXPECT_EQ(TextOf("Story/Nobody"), "-");
    EXPECT_TRUE(Engine::Resources::Exists("Story/First"));

    Restart();
    EXPECT_FALSE(Engine::Resources::Exists("Story/First"));
    EXPECT_EQ(Start(), Outcome("answered", 0));
    EXPECT_EQ(TextOf("Story/First"), "Once upon a time");

    // The device has cleared its caches, or the first start was cut short.
    Files::Delete(Files::CacheFolder());
    Restart();
    Start();
    EXPECT_TRUE(IsLinked());

    Write("packedinbuild/first/Story/First.txt", "Twice upon a time");
    Build();
    Restart();
    Start();
    EXPECT_TRUE(IsLinked()) << "a new build of the game";
    EXPECT_EQ(Files::List(Manager().CachePath() + "/packedinbuild/first").size(), 1u);
    EXPECT_EQ(TextOf("Story/First"), "Twice upon a time");
    EXPECT_EQ(log.Errors(), 0);

    Files::Write(Manager().DatabaseLocalPath(), "{\"version\": 9");
    Restart();
    EXPECT_EQ(Start(), Outcome("answered", 0)) << "an unreadable list counts as missing";
    EXPECT_EQ(TextOf("Story/First"), "Twice upon a time");
}

TEST_F(BundlesTest, WhatABundleNeedsIsFetchedAndOpenedWithIt) {
    Start();
    Files::Delete(Manager().CachePath());
    EXPECT_EQ(Fetch({"remote/second"}), "complete");
    EXPECT_TRUE(Manager().LoadAssetBundle("remote/second"));
    EXPECT_TRUE(Manager().IsAssetBundleLoaded("packedinbuild/first"));
    EXPECT_EQ(Engine::Load<Engine::TextAsset>("Story/First")->text, "Once upon a time");

    Manager().UnloadAssetBundle("packedinbuild/first", true);
    EXPECT_FALSE(Engine::Load<Engine::TextAsset>("Story/First"));
    EXPECT_EQ(TextOf("Story/First"), "Once upon a time");
}

TEST_F(BundlesTest, AServerThatAnswersNonsenseChangesNothing) {
    Start();
    const std::string good = Files::ReadText(Manager().DatabaseLocalPath()).value();
    const std::string next = std::to_string(Manager().AssetBundlesDatabase().Version() + 1);
    const auto changed = [&](const std::function<void(Json&)>& change) {
        Json json = Engine::ParseJson(good);
        json["version"] = Manager().AssetBundlesDatabase().Version() + 1;
        change(json["assetBundleDatas"]);
        return Engine::WriteJson(json);
    };
    const std::string evil = "../../../evil";
    const struct {
        std::string what, version, list;
    } cases[] = {
        {"no version", "<html>Log in</html>", good},
        {"an empty version", "", good},
        {"a page", next, "<html>Log in</html>"},
        {"an error as JSON", next, R"({"error": "not found"})"},
        {"an older list", next, good},
        {"half a list", next, changed([](Json&) {}).substr(0, 500)},
        {"a name that leaves the cache", next, changed([&](Json& list) { list[0]["assetBundleName"] = evil; })},
        {"a hash that leaves the cache", next, changed([&](Json& list) { list[0]["hash"] = evil; })},
        {"only a version", next, R"({"version": )" + next + "}"},
        {"no bundles", next, changed([](Json& list) { list.clear(); })},
        {"an empty packed bundle", next, changed([](Json& list) { list[0]["assets"].clear(); })},
        {"a bundle twice", next, changed([](Json& list) { list.push_back(Json(list[0])); })},
    };
    for (const auto& one : cases) {
        Serve("Version", one.version);
        Serve("AssetBundleManagerDatabase.json", one.list);
        Restart();
        EXPECT_EQ(Start(), Outcome("alone", 0)) << one.what;
        EXPECT_EQ(Files::ReadText(Manager().DatabaseLocalPath()), good) << one.what;
        EXPECT_EQ(TextOf("Story/First"), "Once upon a time") << one.what;
    }

    Serve("AssetBundleManagerDatabase.json", changed([](Json&) {}));
    server.cut.insert("/bundles/AssetBundleManagerDatabase.json");
    Restart();
    EXPECT_EQ(Start(), Outcome("alone", 0)) << "cut off";
    server.cut.clear();
    Restart();
    EXPECT_EQ(Start(), Outcome("answered", 0));
    EXPECT_EQ(std::to_string(Manager().AssetBundlesDatabase().Version()), next);
}

TEST_F(BundlesTest, WhatShipsOutlivesAnyDamageToTheCache) {
    Start();
    const std::string hash = Manager().AssetBundlesDatabase().FindBundle("packedinbuild/first")->Hash();
    const std::string version = Manager().CachePath() + "/packedinbuild/first/" + hash;
    Files::Write(version + "/__data", "damaged");
    Files::Write(version + "/content/Story/First.txt", "An earlier version of the game has unpacked this");
    Restart();
    Start();
    EXPECT_EQ(TextOf("Story/First"), "Once upon a time");
    EXPECT_EQ(Files::List(version), std::vector<std::string>{"__data"});
}

TEST_F(BundlesTest, WhatShipsIsCopiedToAnotherDiskOrElseReadWhereItLies) {
    const std::string disk = "/dev/shm", other = disk + "/engine-test-" + std::to_string(getpid());
    if (!Files::FolderExists(disk)) GTEST_SKIP() << "there is no other disk";
    const auto restart = [&] {
        Files::SetDataFolder(other);
        Restart();
    };
    restart();
    EXPECT_EQ(Start(), Outcome("answered", 1));
    EXPECT_EQ(TextOf("Story/First"), "Once upon a time");
    EXPECT_EQ(log.Errors(), 0);

    const std::string hash = Manager().AssetBundlesDatabase().FindBundle("packedinbuild/first")->Hash();
    const std::string copy = Manager().Cache().Find("packedinbuild/first", hash).value();
    std::string damaged = Files::ReadBytes(copy).value();
    damaged[damaged.find("First.txt") + 12] ^= 0x55;
    Files::Write(copy, damaged);
    restart();
    EXPECT_EQ(Start(), Outcome("answered", 0));
    EXPECT_EQ(TextOf("Story/First"), "Once upon a time");
    EXPECT_FALSE(Files::Exists(copy)) << "the next start copies it again";

    restart();
    Manager().freeSpaceMarginBytes = std::int64_t(1) << 60;
    EXPECT_EQ(Start(), Outcome("answered", 0)) << "there is no room";
    EXPECT_EQ(TextOf("Story/First"), "Once upon a time");

    Files::Delete(other);
    Files::Write(other, "no folder, and there can be none");
    restart();
    EXPECT_EQ(Start(), Outcome("answered", 0));
    EXPECT_EQ(TextOf("Story/First"), "Once upon a time");
    Files::Delete(other);
}

TEST_F(BundlesTest, WithoutAServerTheListOfAnotherBuildDoesntCount) {
    Write("Server.json", "{}");
    Build();
    Restart();
    EXPECT_EQ(Start(), Outcome("alone", 0));
    const std::int64_t version = Manager().AssetBundlesDatabase().Version();
    Json other = Engine::ParseJson(Files::ReadText(Manager().DatabaseLocalPath()).value());
    other["version"] = version + 1;
    other["assetBundleDatas"][0]["hash"] = std::string(32, '0');
    Files::Write(Manager().DatabaseLocalPath(), Engine::WriteJson(other));
    Restart();
    EXPECT_EQ(Start(), Outcome("alone", 0));
    EXPECT_EQ(Manager().AssetBundlesDatabase().Version(), version);
    EXPECT_EQ(TextOf("Story/First"), "Once upon a time");
}

TEST_F(BundlesTest, WhatShipsStandsInUntilItsRenewalHasCome) {
    Write("packedinbuild/first/Story/First.txt", "Long ago");
    Build();
    const std::string oldest = Files::ReadBytes(folder / "server/packedinbuild/first").value();
    Write("packedinbuild/first/Story/First.txt", "Once upon a time");
    Build();
    const std::string shippedList = Files::ReadText(folder / "content/AssetBundlesDatabase.json").value();
    const std::string shippedBundle = Files::ReadBytes(folder / "content/Bundles/packedinbuild/first").value();
    Write("packedinbuild/first/Story/First.txt", "Twice upon a time");
    Write("packedinbuild/first/Texts/First.csv", "KEY,ENGLISH\nFIRST_LINE,\"Again?\"\n");
    Build();
    Files::Write(folder / "content/Bundles/packedinbuild/first", shippedBundle);
    WriteContent("AssetBundlesDatabase.json", shippedList);

    server.failures["/bundles/packedinbuild/first"] = 4;
    for (const bool isCacheCleared : {false, true}) {
        if (isCacheCleared) Files::Delete(Files::CacheFolder());
        Files::Write(Manager().CachePath() + "/packedinbuild/first/" + std::string(32, '0') + "/__data", oldest);
        Restart();
        EXPECT_EQ(Start().first, "answered");
        EXPECT_TRUE(Manager().AreBundlesAtHand({"packedinbuild/first"}));
        EXPECT_EQ(TextOf("Story/First"), "Once upon a time");
    }
    EXPECT_EQ(Fetch({"packedinbuild/first"}), "network1");
    EXPECT_EQ(Fetch({"packedinbuild/first"}), "complete");
    Restart();
    Start();
    EXPECT_EQ(TextOf("Story/First"), "Twice upon a time");
    EXPECT_EQ(LocalizationManager::Instance()->GetText("FIRST_LINE"), "Again?") << "it brings its own texts";
}

TEST_F(BundlesTest, ASceneComesInABundleThatExpiresWhenNobodyOpensIt) {
    Write("remote/second/Scenes/Attic.json", R"({"objects": []})");
    Build();
    Restart();
    Start();
    EXPECT_EQ(Fetch({"remote/second"}), "complete");
    EXPECT_EQ(Manager().LoadAssetBundleScene({"Scenes/Attic", 0}), "Attic");
    EXPECT_EQ(Manager().LoadAssetBundleScene({"Story/Second", 0}), "");

    Restart();
    Engine::Clock::Set(Engine::Clock::Utc() + 31 * 24 * 3600 * Engine::Clock::TicksPerSecond);
    Start();
    EXPECT_FALSE(Manager().IsBundleInCache("remote/second"));
    EXPECT_EQ(TextOf("Story/First"), "Once upon a time");
    Engine::Clock::Set(Engine::Clock::Utc() - 31 * 24 * 3600 * Engine::Clock::TicksPerSecond);
}

TEST_F(BundlesTest, AReferenceCanNameAPartOfAnAsset) {
    Write("packedinbuild/first/Story/First/Moral.txt", "Be kind");
    Build();
    ChangeList([](Json& bundle) {
        for (Json& asset : bundle["assets"]) asset["subAssetDatas"] = {{{"assetFileId", 7}, {"subAssetName", "Moral"}}};
    });
    Start();
    EXPECT_EQ(TextOf("Story/First", 7), "Be kind");
    EXPECT_EQ(TextOf("Story/First", 8), "Once upon a time");
}

TEST_F(BundlesTest, BundlesAreAlsoNamedByWhatIsInThem) {
    Start();
    const std::vector<AssetBundleAssetReference> wanted{{"Story/Second", 0}, {"Story/Cast", 0}};
    EXPECT_FALSE(Manager().AreBundlesDonwloaded(wanted));
    std::string progress;
    Manager().DownloadAssetBundlesToCache(wanted, {}, {}, {},
                                          [&](const BundleDownloadProgressData& now) { progress = now.ToString(); });
    ASSERT_TRUE(Await([&] { return Manager().AreBundlesDonwloaded(wanted); }));
    EXPECT_TRUE(progress.starts_with("1/1 100")) << progress;

    EXPECT_FALSE(AssetBundleManagerUtils::GetAssetBundleManifest(Manager().LoadAssetBundle("remote/second")));
    const auto main =
        Engine::Bundle::Open(folder / ("server/" + Manager().AssetBundlesDatabase().MainBundleName()), false);
    const auto manifest = AssetBundleManagerUtils::GetAssetBundleManifest(main.get());
    ASSERT_TRUE(manifest && AssetBundleManagerUtils::BundleInManifest(*manifest, "remote/second"));
    EXPECT_EQ(Files::List(Manager().CachePath() + "/remote/second"),
              std::vector{AssetBundleManagerUtils::GetAllBundlesNamesAndHashes(*manifest).at("remote/second")});
    Manager().UnloadAssetBundle(wanted[0], true);
    EXPECT_FALSE(Manager().IsAssetBundleLoaded("remote/second"));
}

TEST_F(BundlesTest, OnlyAFileThatCameWholeReplacesALocalOne) {
    Files::Write(folder / "note", "old");
    Serve("note", "a new one");
    for (const bool isCut : {true, false}) {
        server.cut = {isCut ? "/bundles/note" : ""};
        std::optional<bool> written;
        AssetBundleManagerUtils::DownloadFile(server.base + "/bundles/note", "", folder / "note", 0,
                                              [&](bool result) { written = result; });
        ASSERT_TRUE(Await([&] { return written.has_value(); }));
        EXPECT_EQ(written, !isCut);
        EXPECT_EQ(Files::ReadText(folder / "note"), isCut ? "old" : "a new one");
    }
}

TEST_F(BundlesTest, NamesAreEscapedOnlyForTheWeb) {
    EXPECT_EQ(AssetBundleManagerUtils::GetBundleURI("https://a/b", "remote/day 2?"), "https://a/b/remote/day%202%3f");
    EXPECT_EQ(AssetBundleManagerUtils::GetBundleURI("/a/b", "remote/day 2"), "/a/b/remote/day 2");
}

TEST_F(BundlesTest, EveryDownloadEndsOnce) {
    Start();
    const std::string page = "/bundles/remote/second", good = server.pages[page];
    Manager().freeSpaceMarginBytes = std::int64_t(1) << 60;
    EXPECT_EQ(Fetch({"remote/second"}), "full");
    Manager().freeSpaceMarginBytes = 0;
    EXPECT_EQ(Fetch({"remote/second"}, [&] { EXPECT_EQ(Fetch({"remote/second"}), "already0"); }), "complete");

    const auto forget = [] { Files::Delete(Files::Join(Manager().CachePath(), "remote")); };
    forget();
    server.failures[page] = 4;
    EXPECT_EQ(Fetch({"remote/second"}), "network1");
    server.failures[page] = 3;
    EXPECT_EQ(Fetch({"remote/second"}), "complete");
    EXPECT_EQ(Fetch({"remote/second"}), "complete") << "all is there";

    forget();
    server.cut.insert(page);
    EXPECT_EQ(Fetch({"remote/second"}), "network1");
    server.cut.clear();
    server.pages[page] = "<html>Log in</html>";
    EXPECT_EQ(Fetch({"remote/second"}), "network1");
    EXPECT_EQ(TextOf("Story/Second"), "-");
    EXPECT_EQ(TextOf("Story/First"), "Once upon a time");
    server.pages[page] = good + std::string(1'000'000, 'x');
    EXPECT_EQ(Fetch({"remote/second"}), "network1") << "more than was announced";
    server.pages[page] = good;
    Files::Write(Files::Join(Manager().CachePath(), "remote"), "no folder");
    EXPECT_EQ(Fetch({"remote/second"}), "full") << "it can't be written";
    forget();
    EXPECT_EQ(Fetch({"remote/second"}, [] { Manager().AbortAssetBundleDownload(); }), "aborted1");
    EXPECT_EQ(Fetch({"remote/second"}), "complete");
    EXPECT_EQ(TextOf("Story/Second"), "And then");
}

TEST_F(BundlesTest, UnknownSizesAreAskedFor) {
    Write("remote/never/Story/Lost.txt", "The server never answers when it is asked for this");
    Build();
    ChangeList([](Json& bundle) { bundle["size"] = 0; });
    EXPECT_EQ(Start(), Outcome("answered", 0));
    EXPECT_EQ(Fetch({"remote/second"}, [] { Manager().AbortAssetBundleDownload(); }), "aborted0");
    server.failures["/bundles/remote/second"] = 1;
    EXPECT_EQ(Fetch({"remote/second"}), "size0");
    EXPECT_EQ(Fetch({"remote/second"}), "complete");
    Manager().allDownloadStalledTimeout = 1;
    EXPECT_EQ(Fetch({"remote/never"}), "size0");
}

TEST_F(BundlesTest, NoDeviceHasRoomForTheLargestSizes) {
    Write("remote/third/Story/Third.txt", "At last");
    Build();
    ChangeList([](Json& bundle) {
        if (bundle["packedInBuild"] == false) bundle["size"] = std::numeric_limits<std::int64_t>::max();
    });
    Start();
    EXPECT_EQ(Fetch({"remote/second", "remote/third"}), "full");
}

TEST_F(BundlesTest, DownloadsMultiplyWhileTheyMoveAndEndWhenAllStand) {
    std::vector<std::string> names;
    for (const std::string letter : {"a", "b", "c", "d", "e", "f"}) {
        names.push_back("remote/" + letter);
        Write(names.back() + "/" + letter + ".txt", letter);
    }
    Build();
    for (const std::string& name : names) {
        Serve(name, std::string(100'000, 'x'));
        server.slow.insert("/bundles/" + name);
    }
    Restart();
    Start();
    Manager().maxConcurrentDownloads = 3;
    Manager().abortDownloadsAfterAllDownloadStalled = true;
    // The most that run at once within so many seconds.
    const auto drip = [this](float seconds) {
        int running = 0;
        for (int step = 0; step < seconds * 10; step++) {
            running = std::max(running, server.Drip(1));
            Engine::Game::RunFor(0.1f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return running;
    };
    const auto meanwhile = [&] {
        EXPECT_LE(drip(2.5f), 1);
        EXPECT_TRUE(Await([&] { return server.Drip(1) == 2; }));
        EXPECT_EQ(drip(1.5f), 2);
        EXPECT_TRUE(Await([&] { return server.Drip(1) == 3; }));
        EXPECT_EQ(drip(5), 3);
        Engine::Game::RunFor(14);
        EXPECT_TRUE(Manager().DownloadingBundles());
    };
    EXPECT_EQ(Fetch(names, meanwhile), "aborted6");
}

TEST_F(BundlesTest, OnlyTheServerWithThePinnedKeyIsHeard) {
    WebServer safe(true);
    safe.pages = server.pages;
    for (const std::string& key : {std::string(32, '0'), safe.publicKey}) {
        Write("Server.json", Engine::WriteJson({{"assetBundlesRemoteBaseURI", safe.base},
                                                {"assetBundlesRemoteURISuffix", "bundles"},
                                                {"httpsCertPublicKey", Engine::ToUpper(key)}}));
        Build();
        Restart();
        EXPECT_EQ(Start().first, key == safe.publicKey ? "answered" : "alone");
        EXPECT_EQ(TextOf("Story/First"), "Once upon a time");
    }
    Write("Server.json", Engine::WriteJson({{"assetBundlesRemoteBaseURI", server.base},
                                            {"assetBundlesRemoteURISuffix", "bundles"},
                                            {"httpsCertPublicKey", safe.publicKey}}));
    Build();
    Restart();
    EXPECT_EQ(Start().first, "alone") << "without https no key can be checked";
}

class Bar : public ProgressWidget {
public:
    void SetProgress(bool, int current, int total, Engine::Action) override { ratio = float(current) / float(total); }
    float CachedRatio() const override { return ratio; }
    float ratio = 0;
    BOOST_DESCRIBE_CLASS(Bar, (ProgressWidget), (), (), ())
};
REGISTER_CLASS(Bar)

// The player's way through a loading screen.
class CheckerTest : public BundlesTest {
protected:
    void SetUp() override {
        BundlesTest::SetUp();
        WriteContent("Errors.json", R"({"class": "RequiredAssetBundlesCheckerInfoErrorSO",
            "errorsInfo": [{"eType": "Download", "title": "LOADING", "message": "", "buttonText": ""}]})");
        WriteContent("Screen.json", R"({"children": [{"name": "Bar", "components": {"Bar": {}}}],
            "components": {"RequiredAssetBundlesChecker": {"infoErrors": "Errors", "progressBar": "@Bar"}}})");
        RequiredAssetBundlesCheckerInfoErrorSO::showPopup = [this](auto&&, auto&&, auto&&, auto&&,
                                                                   Engine::Action onDone) {
            popups++;
            retry = std::move(onDone);
        };
        checker = Engine::Instantiate(Engine::Load<RequiredAssetBundlesChecker>("Screen"));
    }
    void TearDown() override {
        RequiredAssetBundlesCheckerInfoErrorSO::showPopup = {};
        BundlesTest::TearDown();
    }
    // Counted from the last chapter that ships with the game.
    static void Enter(int chapter) {
        Savegame::Current().currentChapter = AssetBundleDownloader::LastPackedInBuildChapter + chapter;
    }
    void Check() {
        checker->Check([this] { said += "done "; });
    }

    Engine::Ref<RequiredAssetBundlesChecker> checker;
    std::string said;
    int popups = 0;
    Engine::Action retry;
};

TEST_F(CheckerTest, TheStoryWaitsOnlyForWhatItNeedsNow) {
    Engine::Web::SetReachability(Engine::Web::Reach::Carrier);
    Check();
    Check();
    EXPECT_TRUE(log.Contains("There is already a download in progress"));
    ASSERT_TRUE(Await([&] { return !said.empty(); }));
    Enter(0);
    Check();
    ASSERT_TRUE(Await([&] { return said == "done done "; }));
    EXPECT_FALSE(Manager().IsBundleInCache("remote/second"));

    // The next chapter needs more, and the server is broken at first.
    Enter(1);
    server.failures["/bundles/remote/second"] = 4;
    Check();
    ASSERT_TRUE(Await([&] { return popups == 1; }));
    EXPECT_EQ(said, "done done ");
    retry();
    ASSERT_TRUE(Await([&] { return said == "done done done "; }));
    EXPECT_TRUE(Manager().IsBundleInCache("remote/second"));
}

TEST_F(CheckerTest, TheBarIsSharedByCopyingFetchingAndFetchingAgain) {
    using enum AssetBundleDownloader::Phase;
    AssetBundleDownloader& downloader = AssetBundleDownloader::Instance();
    const auto filledAt = [&](AssetBundleDownloader::Phase phase, float progress) {
        downloader.OnProgress(phase, progress);
        return checker->GetInChildren<Bar>(true)->ratio;
    };
    Check();
    EXPECT_FLOAT_EQ(filledAt(ProcessingLocalBundles, 0.5f), 0.25f);
    EXPECT_FLOAT_EQ(filledAt(ProcessingRemoteBundles, 0.2f), 0.6f);
    ASSERT_TRUE(Await([&] { return !said.empty(); }));

    // One that begins with the download has the whole bar, and after a failure what is left of it.
    Engine::DestroyNow(checker->Host());
    checker = Engine::Instantiate(Engine::Load<RequiredAssetBundlesChecker>("Screen"));
    Enter(1);
    ASSERT_TRUE(Await([] { return !Manager().DownloadingBundles(); }));
    Files::Delete(Files::Join(Manager().CachePath(), "remote"));
    Check();
    EXPECT_FLOAT_EQ(filledAt(ProcessingRemoteBundles, 0.4f), 0.4f);
    downloader.OnError(ProcessingRemoteBundles, AssetBundleDownloader::ConnectionError, 0.4f, false);
    EXPECT_FLOAT_EQ(filledAt(ProcessingRemoteBundles, 0), 0.4f);
    EXPECT_FLOAT_EQ(filledAt(ProcessingRemoteBundles, 0.5f), 0.7f);
}

TEST_F(CheckerTest, ACheckThatIsCancelledEndsOnlyThere) {
    Enter(1);
    AssetBundleDownloader::Instance().Init();
    ASSERT_TRUE(Await([] { return AssetBundleDownloader::Instance().IsAssetBundleManagerInitialized(); }));
    Check();
    checker->Cancel([this] { said += "cancelled "; });
    Await([&] { return !said.empty(); });
    Engine::Game::Frames(5);
    EXPECT_EQ(said, "cancelled ");
    EXPECT_EQ(popups, 0);
    Check();
    EXPECT_TRUE(Await([&] { return said == "cancelled done "; }));
}

TEST_F(CheckerTest, AFullDeviceIsTriedAgainAndAgainWithoutHanging) {
    Enter(1);
    Manager().freeSpaceMarginBytes = std::int64_t(1) << 60;
    Check();
    EXPECT_TRUE(Await([this] { return log.Contains("ErrorInfo not found Generic"); }));
    EXPECT_EQ(said, "");
    Manager().freeSpaceMarginBytes = 0;
    EXPECT_TRUE(Await([&] { return said == "done "; }));
}

}  // namespace

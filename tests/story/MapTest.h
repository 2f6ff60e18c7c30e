#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "engine/register/JsonText.h"
#include "engine/ui/Canvas.h"
#include "flow/popups/PopupManager.h"
#include "flow/uikit/buttons/ClickableControl.h"
#include "services/SceneLoader.h"
#include "services/ServicesTest.h"
#include "services/bundles/AssetBundleDownloader.h"
#include "services/outside/Analytics.h"
#include "services/outside/AnalyticsClient.h"
#include "services/state/PellwynBlackboard.h"
#include "story/chapters/ChapterSequencePlayer.h"
#include "story/map/MapFSM.h"

// The game's own map with its bundles, played with a pointer. It tells the game's story, unless a test writes one:
//
//   WriteStory({{{CutScene("Intro", {Node("CurtainNode", {{"duration", 1}})}), TaskStep("Sign")}}});
//   OpenMap();
//   PayFor("Sign");
class MapTest : public ServicesTest {
protected:
    using Json = Engine::Json;
    using Steps = std::vector<Json>;  // nodes; each leads to the next, unless it has "connections" of its own
    using Chapter = std::vector<Steps>;

    static Json Reference(const std::string& path) { return {{"assetGUID", path}}; }
    // A node without a "name" among its members goes by its place in the list.
    static Json Node(const std::string& type, Json members = Json::object()) {
        members["class"] = type;
        return members;
    }
    static Json CutScene(const std::string& name, const Steps& steps, bool showsMapMainUI = false) {
        return Node("SequenceLoaderNode", {{"name", name}, {"steps", steps}, {"showsMapMainUI", showsMapMainUI}});
    }
    static Json TaskStep(const std::string& id, int cost = 1) {
        const Json task{{"id", id}, {"cost", cost}, {"areaRef", "Yard"}};
        return Node("TaskNode", {{"name", id}, {"task", task}});
    }

    // Content that is found as if it came in the shared bundle, also in the place of the game's own.
    void WriteBundled(const std::string& path, const Json& content) {
        Engine::Files::Write(folder / ("content/" + path + ".json"), content.dump(1));
        bundled.push_back(path);
    }
    // The days are called "Test/Day<chapter>_<part>": a node of one is named like "Test/Day0_0@Sign". Ends the program.
    void WriteStory(const std::vector<Chapter>& chapters) {
        Json all{{"class", "ChaptersDB"}};
        for (std::size_t c = 0; c < chapters.size(); c++) {
            Json chapter{{"class", "ChapterData"}};
            for (std::size_t part = 0; part < chapters[c].size(); part++) {
                const std::string day = "Test/Day" + std::to_string(c) + "_" + std::to_string(part);
                WriteGraph(day, {{"class", "DayGraph"}}, chapters[c][part]);
                chapter["partsGraphs"].push_back(Reference(day));
            }
            WriteBundled("Test/Chapter" + std::to_string(c), chapter);
            all["chaptersData"].push_back(Reference(bundled.back()));
        }
        WriteBundled("Story/ChaptersDB", all);
        ListBundled();
    }
    // Makes known what was written with WriteBundled, as WriteStory does too. Ends the program.
    void ListBundled() {
        const std::string name = "AssetBundlesDatabase.json";
        Json database = Engine::ParseJson(Engine::Files::ReadText(Engine::Resources::FileOf(name)).value());
        for (Json& bundle : database["assetBundleDatas"]) {
            auto& assets = bundle["assets"].get_ref<Json::array_t&>();
            std::erase_if(assets, [&](const Json& asset) {
                return std::ranges::count(bundled, asset["assetGUID"].get<std::string>()) > 0;
            });
            if (bundle["assetBundleName"] != "packedinbuild/shared") continue;
            for (const std::string& path : std::set(bundled.begin(), bundled.end())) {
                assets.push_back(
                    {{"assetBundleName", bundle["assetBundleName"]}, {"assetGUID", path}, {"assetName", path}});
            }
        }
        database["version"] = database["version"].get<std::int64_t>() + 1;
        WriteContent(name, database.dump());
    }

    static void OpenBundles() {
        AssetBundleDownloader& bundles = AssetBundleDownloader::Instance();
        bundles.Init();
        // They are copied in real time.
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (!bundles.IsAssetBundleManagerInitialized() && std::chrono::steady_clock::now() < end) {
            Engine::Game::Frames(1);
        }
    }
    // Returns after the map's first frames, without a loading screen.
    void OpenMap() {
        OpenBundles();
        Listen();
        Engine::LoadScene("Map");
        Engine::Game::Frames(3);
    }
    // The program is killed and started again.
    void Relaunch() {
        Restart();
        OpenMap();
    }

    static MapFSM& Map() { return *MapFSM::Instance(); }
    static std::string Scene() { return Engine::ActiveScene()->Name(); }
    static bool IsIdle() { return MapFSM::Instance() && Map().IsIn(Map().stateIdle); }
    static bool IsEditing() { return MapFSM::Instance() && Map().IsIn(Map().stateEdit); }
    // The names of the day's open nodes, with blanks between them.
    static std::string OpenSteps() {
        if (!MapFSM::Instance()) return "";
        std::string names;
        for (const auto* node : Map().chapterSequencePlayer->OpenNodes())
            names += (names.empty() ? "" : " ") + node->Name();
        return names;
    }
    // The class of the popup in front, or nothing.
    static std::string Front() {
        const auto* popups = Engine::FindFirst<PopupManager>();
        return popups && popups->FrontPopup() ? popups->FrontPopup()->Class().shortName : "";
    }

    // The parameters of all that the analytics were told under this name, in all runs of the program.
    const std::vector<Json>& Told(const std::string& event) { return told[event]; }

    static void Settle(float seconds = 0.8f) { Engine::Game::RunFor(seconds); }
    // Whether it came true within so much game time.
    static bool Wait(float seconds, const std::function<bool()>& condition) {
        for (int frame = 0; frame < seconds * 60 && !condition(); frame++) Engine::Game::Frames(1);
        return condition();
    }
    // Until it is there and nothing covers it any more.
    static bool WaitForScene(const std::string& name) {
        return Wait(20, [&] { return Scene() == name && !Engine::FindFirst<SceneLoader>(); });
    }

    // On the screen, of an element of the interface or of a thing on the map.
    static Engine::Vector2 PlaceOf(const Engine::SceneObject* object) {
        const auto* canvas = object->GetInParents<Engine::Canvas>();
        return Engine::Vector2((canvas ? canvas->Camera() : Engine::MainCamera())->WorldToScreen(object->Position()));
    }
    static void Tap(Engine::Vector2 place) {
        Engine::Input::SimulateTap(place);
        Engine::Game::Frames(3);
    }
    static void Tap(const Engine::SceneObject* object) { Tap(PlaceOf(object)); }
    // The button of this name or id: of the popup in front, if there is one. None when it is not shown.
    static Engine::SceneObject* ButtonNamed(const std::string& name) {
        const auto* popups = Engine::FindFirst<PopupManager>();
        const Popup* front = popups ? popups->FrontPopup() : nullptr;
        for (auto* button : front ? front->GetAllInChildren<ClickableControl>() : Engine::FindAll<ClickableControl>()) {
            if (button->Name() == name || button->id == name) return button->Host();
        }
        return nullptr;
    }
    // Waits until everything has come to rest, before and after.
    static void TapOn(const std::string& name) {
        Settle();
        ASSERT_TRUE(ButtonNamed(name)) << name << " is not shown; in front: " << Front();
        Tap(ButtonNamed(name));
        Settle();
    }
    static void LongPress(const Engine::SceneObject* object) {
        const Engine::Vector2 place = PlaceOf(object);
        Engine::Input::SimulatePress(place);
        Settle(1);
        Engine::Input::SimulateRelease(place);
        Settle();
    }
    static void PressBack() {
        Engine::Input::SimulateKey(Engine::Key::Escape);
        Settle();
    }
    // In the list of tasks; returns when the story goes on.
    static void PayFor(const std::string& task) {
        if (Front() != "TasksPopup") TapOn("BtnTasks");
        TapOn("BtnTask" + task);
        ASSERT_TRUE(Wait(6, [&] { return !Map().chapterSequencePlayer->GetOpenTaskWithId(task); })) << task;
    }

private:
    using Events = std::map<std::string, std::vector<Json>>;
    struct ListeningClient : AnalyticsClient {
        explicit ListeningClient(Events& events) : events(events) {}
        void RecordEvent(const std::string& name, const Json& parameters) override {
            events[name].push_back(parameters);
        }
        Events& events;
    };

    void Listen() {
        if (Analytics::Instance()) return;
        AnalyticsClient::Use(std::make_unique<ListeningClient>(told));
        Engine::SceneObject* object = Engine::NewObject("Analytics");
        Engine::KeepAcrossScenes(object);
        DeltaDNAAnalytics::Load(object, true);
    }
    void WriteGraph(const std::string& path, Json graph, Steps steps) {
        for (std::size_t i = 0; i < steps.size(); i++) {
            if (!steps[i].contains("name")) steps[i]["name"] = std::to_string(i);
        }
        for (std::size_t i = 0; i < steps.size(); i++) {
            Json& step = steps[i];
            const std::string name = step["name"];
            step["nodeGuid"] = name;
            if (i + 1 < steps.size() && !step.contains("connections")) {
                step["connections"]["output"].push_back("@" + steps[i + 1]["name"].get<std::string>());
            }
            if (!step.contains("steps")) continue;
            step["sequenceGraph"] = path + "_" + name;
            WriteGraph(path + "_" + name, {{"class", "SequenceGraph"}, {"source", path + "@" + name}},
                       step["steps"].get<Steps>());
            step.erase("steps");
        }
        graph["nodes"] = steps;
        WriteBundled(path, graph);
    }

    std::vector<std::string> bundled;
    Events told;
};

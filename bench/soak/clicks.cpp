// The bots play the story, and every now and then somebody clicks on whatever there is, one frame after the other:
// bench_clicks [STORIES]. It ends with 1 when that led to where nobody finds a way on, or something was logged as an
// error.
#include <cstdio>
#include <optional>

#include "../Processes.h"
#include "devtools/automation/AutomationRun.h"
#include "devtools/automation/UIAutomationGamePlayer.h"
#include "devtools/automation/UIAutomationMapPlayer.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/objects/Scene.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "engine/ui/Canvas.h"
#include "flow/popups/PopupManager.h"
#include "flow/uikit/buttons/ClickableControl.h"
#include "services/SceneLoader.h"
#include "services/SystemInitializer.h"
#include "services/state/Savegame.h"

namespace {

// Turns between short spells of taps and calm ones in which the bots play on. BeforeFrame picks
// the side by comparing the engine's clock with calmFrom, which HelpOn moves ahead to begin a
// spell; as that is 0 at first, it starts calm.
class Impatient {
public:
    explicit Impatient(std::uint64_t seed) : chance(seed) {}

    void BeforeFrame() {
        const double now = Engine::Time::NowExact();
        if (HasComeOn()) lastProgress = now;
        if (now < calmFrom) {
            Click();
        } else if (now >= nextLook) {
            nextLook = now + 3;
            HelpOn(now);
        }
    }
    const std::string& LastClicks() const { return last; }
    int Clicks() const { return clicks; }

private:
    // Whether the story did, or the levels.
    bool HasComeOn() {
        Savegame& player = Savegame::Current();
        const int next = player.GetNextLevel(Savegame::GameContext::NormalProgression);
        // nodes holds no value at first, so the first call counts as progress and sets
        // lastProgress.
        if (next == level && player.OpenNodesIDs() == nodes) return false;
        level = next;
        nodes = player.OpenNodesIDs();
        return true;
    }

    // Closes what can be closed, and lets the bots look at it all once more. Who gets nowhere is left in peace.
    void HelpOn(double now) {
        if (PopupManager::Front()) Engine::Input::SimulateKey(Engine::Key::Escape);
        if (now >= nextKick) {
            nextKick = now + 60;
            LookAnew<UIAutomationMapPlayer>();
            LookAnew<UIAutomationGamePlayer>();
        }
        // The title screen's popup would end the program.
        const std::string scene = Engine::ActiveScene()->Name();
        // Int leaves out its upper end, so one look in four begins a spell. After 150 seconds
        // without progress none does, but the Escape and the kick above go on, and last keeps the
        // names from the final spell for the report.
        if ((scene != "Map" && scene != "Game") || now - lastProgress > 150 || chance.Int(0, 4) > 0) return;
        calmFrom = now + chance.Float(0.1f, 6);
        // The bots get six calm seconds before the next kick: a spell of 4 seconds begun at 100
        // ends at 104, and the kick waits for the first look from 110 on.
        nextKick = calmFrom + 6;
        last.clear();
    }
    template <class Player>
    static void LookAnew() {
        auto* player = Engine::FindFirst<Player>();
        // A player that is already off stays off.
        if (!player || !player->Enabled()) return;
        player->SetEnabled(false);
        player->SetEnabled(true);
    }

    void Click() {
        if (SceneLoader::IsLoading() || Engine::ActiveScene()->Name() == "Home") return;
        if (chance.Int(0, 40) == 0) Engine::Input::SimulateKey(Engine::Key::Escape);
        // The flag flips on each call, so one goes on to a tap and the next returns here. The
        // Escape above is drawn before this and can fall on either frame.
        if (clicksNow = !clicksNow; !clicksNow) return;  // a tap takes two frames
        // With a popup in front, three draws in four take only its own buttons; the fourth takes
        // any control in the scene.
        const Popup* front = PopupManager::Front();
        auto buttons = front && chance.Int(0, 4) > 0 ? front->GetAllInChildren<ClickableControl>()
                                                     : Engine::FindAll<ClickableControl>();
        // Catches the empty list before an index into it is drawn. These blind taps are neither
        // counted nor named.
        if (buttons.empty() || chance.Int(0, 10) == 0) {
            const auto width = float(Engine::Screen::Width()), height = float(Engine::Screen::Height());
            Engine::Input::SimulateTap({chance.Float(0, width), chance.Float(0, height)});
            return;
        }
        const ClickableControl* button = buttons[chance.Int(0, int(buttons.size()))];
        const auto* canvas = button->GetInParents<Engine::Canvas>();
        const Engine::Camera* camera = canvas ? canvas->RootCanvas().Camera() : nullptr;
        if (!camera) return;
        last += button->Name() + " ";
        clicks++;
        Engine::Input::SimulateTap(Engine::Vector2(camera->WorldToScreen(button->Host()->Position())));
    }

    Engine::RandomStream chance;
    double calmFrom = 0, nextLook = 0, nextKick = 0, lastProgress = 0;
    bool clicksNow = false;
    int level = 0, clicks = 0;
    std::optional<std::vector<std::string>> nodes;
    std::string last;
};

bool PlayStories(int number, int stories) {
    bool areSound = true;
    // Each process steps by Processes from its own number: with 4 processes and 8 stories, number
    // 1 plays 1 and 5.
    for (int story = number; story < stories; story += Processes) {
        // mkdtemp writes the name into this array, so each story needs a fresh one.
        char folder[] = "/tmp/bench-XXXXXX";
        if (!mkdtemp(folder)) return false;
        Engine::Game::ResetAll();
        Engine::Game::Start({.seed = std::uint64_t(story), .dataFolder = folder});
        const Engine::Log::Capture log;
        AutomationRun bots("Story");
        Impatient player(std::uint64_t(story) + 1);
        // Input is simulated first, the frame takes it in, and then the bots look at the result,
        // which may end the loop.
        while (bots.Outcome() == AutomationRun::Result::Open) {
            player.BeforeFrame();
            Engine::Game::Frame(1.0f / 60);
            bots.AfterFrame();
        }
        std::printf("Story %d, %d clicks: %s\n", story, player.Clicks(), bots.Report().c_str());
        if (bots.HasFailed()) {
            areSound = false;
            std::printf("    the last clicks were on %s\n", player.LastClicks().c_str());
            for (const Engine::Log::Line& line : log.Lines()) {
                if (line.level != Engine::Log::Level::Info) std::printf("    %s\n", line.text.c_str());
            }
        }
        std::fflush(stdout);
        // The game has to end first, as it runs on the folder deleted next.
        Engine::Game::End();
        Engine::Files::Delete(folder);
    }
    return areSound;
}

}  // namespace

int main(int count, char** words) {
    const int stories = count > 1 ? std::atoi(words[1]) : 8;
    // Both have to be registered before PlayStories calls Start.
    Engine::Game::AddStartup(SystemInitializer::OnRuntimeMethodLoad);
    Engine::Game::AddStartup(TemplateInitializer::OnRuntimeLoad);
    return InProcesses([=](int number) { return PlayStories(number, stories); }) ? 0 : 1;
}

/*
 * Starts the game from the command line, runs its frames until something ends it, and turns the
 * outcome into an exit code. main parses the words, picks and locks the data folder, prepares the
 * engine, and hands over to Play, which holds the frame loop. A run without a window takes frames
 * of a fixed length, one on screen takes the time that really passed. Signals only set a flag that
 * the loop looks at, so the shutdown steps after it still run.
 */
#include <signal.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <iostream>
#include <memory>
#include <random>

#include "app/CommandLine.h"
#include "devtools/LevelRun.h"
#include "devtools/automation/AutomationRun.h"
#include "devtools/automation/PictureSeries.h"
#include "engine/Game.h"
#include "engine/Time.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Window.h"
#include "engine/objects/Scene.h"
#include "engine/system/Audio.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/system/FolderLock.h"
#include "engine/system/Log.h"
#include "engine/system/Random.h"
#include "engine/system/Settings.h"
#include "engine/system/Web.h"
#include "services/SystemInitializer.h"
#include "services/state/PellwynBlackboard.h"

namespace {

using namespace Engine;

// Of a run that starts in a level or with the bots: the player's own progress is left alone, and doesn't change the
// run.
class TestPlayer {
public:
    // Has to exist before main asks Files for the persistent folder.
    TestPlayer() : folder((std::filesystem::temp_directory_path() / ("vardenne-" + Random::Guid())).string()) {
        Files::SetDataFolder(folder);
    }
    ~TestPlayer() { Files::Delete(folder); }

private:
    std::string folder;
};

// The signal by which the system, a terminal that closes or Ctrl+C asks the program to end. It then ends in good order;
// the same signal again ends it at once.
volatile sig_atomic_t endSignal = 0;

void HeedSignals() {
    for (const int signal : {SIGHUP, SIGINT, SIGTERM}) {
        struct sigaction action {};
        if (sigaction(signal, nullptr, &action) != 0 || action.sa_handler == SIG_IGN) continue;  // nohup wants that
        // The handler does no more than store the number, since little else is allowed inside one.
        // Play sees it before its next frame.
        action.sa_handler = [](int received) { endSignal = received; };
        // Puts the default action back after the first signal, which is why a second one ends the
        // program at once.
        action.sa_flags = int(SA_RESETHAND);
        sigaction(signal, &action, nullptr);
    }
}

bool HasContent() {
    const std::vector<std::string> folders = Resources::ShippedFolders();
    // std::ranges::all_of is true for an empty list, so that case is asked for separately.
    return !folders.empty() &&
           std::ranges::all_of(folders, [](const std::string& folder) { return std::filesystem::exists(folder); });
}

void Prepare(const CommandLine& line) {
    Device::Current().application.packageId = "com.vardenne.hotel";
    Device::Current().application.isDebugBuild = VARDENNE_DEBUG_BUILD;
    Game::AddStartup(SystemInitializer::OnRuntimeMethodLoad);
    Game::AddStartup(TemplateInitializer::OnRuntimeLoad);
    Game::Start({.headless = line.headless,
                 .width = line.width,
                 .height = line.height,
                 .title = "Vardenne",
                 .seed = line.seed ? *line.seed : std::random_device()(),
                 .dataFolder = line.data,
                 .ownContent = line.content});
}

// How long the last frame took on screen.
float Measured() {
    using Steady = std::chrono::steady_clock;
    // Set by the first call, which therefore gives about 0. Each later call gives the time since
    // the one before.
    static Steady::time_point last = Steady::now();
    const Steady::time_point now = Steady::now();
    const float seconds = std::chrono::duration<float>(now - last).count();
    last = now;
    return seconds;
}

void Begin(const CommandLine& line) {
    if (!line.level) {
        LoadScene("Launch");
        return;
    }
    LevelRun::Order order;
    order.level = *line.level;
    order.autoplay = line.autoplay;
    order.moves = LevelRun::ParseMoves(line.moves);
    // With --seconds, a picture may be of what follows.
    order.endsWithLevel = line.headless && (line.screenshot.empty() || !line.seconds);
    // With --seed the level gets the same number as Game::Start in Prepare; without it, each draws
    // its own.
    order.seed = line.seed ? *line.seed : std::random_device()();
    LevelRun::Begin(order);
}

void Play(const CommandLine& line, AutomationRun* bots) {
    const double frame = 1.0 / line.frameRate;
    const auto step = [&] { Game::Frame(line.headless ? float(frame) : Measured()); };
    const auto isOver = [&] {
        // Only a run without a window ends when the bots are done; on screen the game goes on.
        if (line.headless && bots && bots->Outcome() != AutomationRun::Result::Open) return true;
        // Stops when the next frame would reach the limit. With --fps 10 and --seconds 1 that is
        // at 0.9, since 0.9 + 0.1 reaches 0.999999. The small margin absorbs the rounding of added
        // frame times.
        return endSignal || Game::IsQuitting() || (line.seconds && Time::NowExact() + frame >= *line.seconds - 1e-6);
    };
    std::optional<PictureSeries> pictures;
    if (!line.screenshots.empty()) pictures.emplace(line.screenshots, line.every, line.matching);
    // Drops the time that loading took, or the first frame would be as long as that.
    Measured();
    while (!isOver()) {
        if (!Window::PumpEvents()) {
            // Nobody sees or hears the game: its time stands still, and only downloads go on.
            Web::Pump();
            // Throws the hidden time away, so the first frame after it doesn't leap ahead.
            Measured();
            continue;
        }
        if (pictures) pictures->BeforeFrame();
        step();
        if (bots) bots->AfterFrame();
    }
    if (!line.screenshot.empty()) {
        // The picture is asked for first, and one more frame is run after that.
        Window::Screenshot(line.screenshot);
        step();
    }
    if (line.headless && line.level) std::cout << LevelRun::Report() << std::endl;
    if (line.headless && bots) std::cout << bots->Report() << std::endl;
}

bool IsProgressLost() {
    // Asks whether the blackboard exists before the savegame is touched, as a run may end before
    // there is one.
    return PellwynBlackboard::IsInstantiated() && Savegame::Current().HasFailedToSave();
}

}  // namespace

int main(int count, char** words) {
    try {
        const CommandLine line = CommandLine::Parse({words + 1, words + count}, VARDENNE_DEBUG_BUILD);
        if (line.help) {
            std::cout << CommandLine::Help(VARDENNE_DEBUG_BUILD);
            return 0;
        }
        if (!HasContent()) {
            std::cerr << "The game needs its folders \"assets\" and \"generated\" beside the program\n";
            return 1;
        }
        // Comes before the test player is made: a signal with its default action would end the
        // program without destructors, and the temporary folder would stay.
        HeedSignals();
        const bool isTestRun = line.level || line.automation;
        const auto testPlayer = isTestRun && line.data.empty() ? std::make_unique<TestPlayer>() : nullptr;
        const std::string dataFolder = line.data.empty() ? Files::PersistentFolder() : line.data;
        // Held until the end of the run. It is declared after testPlayer, so it is released before
        // that folder is deleted.
        const FolderLock lock(dataFolder);
        if (lock.IsRefused()) {
            std::cerr << "The game is already running with the data folder \"" << dataFolder << "\"\n";
            return 1;
        }
        Prepare(line);
        const auto bots = line.automation ? std::make_unique<AutomationRun>(*line.automation) : nullptr;
        if (!bots) Begin(line);
        Play(line, bots.get());
        Game::Pause(true);
        // Asked before Game::End, while the game's state can still be looked at.
        const bool isUnsaved = line.headless && IsProgressLost();
        Game::End();
        Settings::Flush();
        Audio::End();
        Window::Close();
        // The shell's custom for a program ended by a signal: Ctrl+C is SIGINT, 2, and gives 130.
        // With a window the signal is an ordinary way to end, and the next line decides.
        if (endSignal && line.headless) return 128 + endSignal;  // what it was to find out isn't known
        return isUnsaved || LevelRun::HasFailed() || (bots && bots->HasFailed()) ? 1 : 0;
    } catch (const std::invalid_argument& fault) {
        // This handler stands before the one for std::exception, which would otherwise catch these
        // too and give 1 instead of 2.
        std::cerr << fault.what() << "\n";
        return 2;
    } catch (const std::exception& fault) {
        Log::Exception(fault);
        return 1;
    }
}

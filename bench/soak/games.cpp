// Plays every level over and over: bench_games [FIRST] [LAST] [SEEDS]. Some games are paused, some are left in the middle.
// It ends with 1 when a level got stuck, something was logged as an error, or memory kept growing.
#include <malloc.h>

#include <cstdio>

#include "../GoalPlayer.h"
#include "../Processes.h"
#include "engine/Log.h"
#include "flow/popups/PopupManager.h"
#include "flow/scenes/GameFSM.h"

namespace {

constexpr double LargestGrowth = 8;  // MB, from the third round to the last one

double Memory() {
    const auto info = mallinfo2();
    return double(info.uordblks + info.hblkhd) / (1 << 20);
}

// What players do besides playing.
class Restless {
public:
    explicit Restless(std::uint64_t seed) : chance(seed) {
        const int kind = chance.Int(0, 10);
        if (kind < 3) pauseAt = chance.Int(200, 1500);
        leaves = kind == 0;
        if (kind == 3) breaksOffAt = chance.Int(3, 2500);
    }

    // Every frame. False when the level has been left.
    bool operator()() {
        frame++;
        if (frame == breaksOffAt) return false;
        if (frame < pauseAt || pauseAt == 0 || (frame - pauseAt) % 40) return true;
        if (leaves && Engine::ActiveScene()->Name() != "Game") return false;
        const auto* popups = Engine::FindFirst<PopupManager>();
        Popup* front = popups ? popups->FrontPopup() : nullptr;
        if (frame == pauseAt) {
            GameFSM::Instance()->stateRunning.UIButtonClick_onAnyButtonClick("BtnPause", nullptr);
        } else if (front && !leaves) {
            front->OnPopupPanelButtonClick("close");
            pauseAt = 0;
        } else if (front) {
            // Yes, really; and no, not once more.
            front->OnPopupPanelButtonClick(presses++ < 2 ? "exit" : "close");
        } else if (frame > pauseAt + 1200) {
            pauseAt = 0;  // the level can't be left now
        }
        return true;
    }

private:
    Engine::RandomStream chance;
    int frame = 0, pauseAt = 0, breaksOffAt = 0, presses = 0;
    bool leaves = false;
};

bool PlayAll(int number, int first, int last, int seeds) {
    bool isSound = true;
    double before = 0;
    for (int seed = 1; seed <= seeds; seed++) {
        for (int level = first + number; level <= last; level += Processes) {
            Engine::Log::Capture log;
            PlayedGame game;
            bool hasLeft = false;
            game.between = [&, restless = Restless(std::uint64_t(seed * 100 + level))]() mutable {
                return !(hasLeft = !restless());
            };
            game.Play(level, std::uint64_t(seed));
            const bool isStuck = game.result == PlayedGame::Stuck && !hasLeft;
            if (!isStuck && !log.Errors()) continue;
            isSound = false;
            std::printf("Level %d, seed %d: %s%d errors\n%s", level, seed, isStuck ? "stuck, " : "", log.Errors(), game.locks.c_str());
            for (const Engine::Log::Line& line : log.Lines()) {
                if (line.level == Engine::Log::Level::Error) std::printf("    %s\n", line.text.c_str());
            }
        }
        // At first content is loaded, and stays.
        if (seed == 3) before = Memory();
    }
    const double growth = before ? Memory() - before : 0;
    std::printf("%d: %.1f MB, %.1f more than after three rounds\n", number, Memory(), growth);
    return isSound && growth < LargestGrowth;
}

}  // namespace

int main(int count, char** words) {
    const int first = count > 1 ? std::atoi(words[1]) : 1;
    const int last = count > 2 ? std::atoi(words[2]) : 30;
    const int seeds = count > 3 ? std::atoi(words[3]) : 100;
    return InProcesses([=](int number) { return PlayAll(number, first, last, seeds); }) ? 0 : 1;
}

// How hard the levels are: bench_levels [--casual | --plain] [FIRST] [LAST] [SEEDS] [LIMIT] [RETRIES] plays each with
// so many seeds, on four processors, and prints a table. bench/levels.md keeps it. In place of somebody who sees every
// move and what it does for the goals, --casual takes one who overlooks most of them, and --plain the player of
// --autoplay. With a generous LIMIT in place of the levels' own, the last column tells how many moves would do for so
// many of a hundred games. With RETRIES each game is played as after so many failed tries, which eases it.
#include <fcntl.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <string_view>
#include <vector>

#include "Processes.h"
#include "engine/system/Log.h"
#include "players/PlayedGame.h"

namespace {

constexpr int Shares[] = {10, 33, 50, 67, 80, 90, 97};  // of a hundred games
constexpr int Never = 999;

struct Order {
    bool isCasual = false, isPlain = false;
    int first = 1, last = 30, seeds = 20, limit = 0, retries = 0;
};

// What a process tells of one game.
struct Outcome {
    int level = 0, left = 0, moves = 0, errors = 0;
    bool isLostNarrowly = false, wasMixed = false;
    PlayedGame::Result result = PlayedGame::Stuck;
    double played = 0, computed = 0;  // seconds
};

Order Read(int count, char** words) {
    Order order;
    const std::string_view player = count > 1 ? words[1] : "";
    order.isCasual = player == "--casual";
    order.isPlain = player == "--plain";
    int at = order.isCasual || order.isPlain ? 2 : 1;
    for (int* number : {&order.first, &order.last, &order.seeds, &order.limit, &order.retries}) {
        if (at < count) *number = std::atoi(words[at++]);
    }
    return order;
}

Outcome Play(const Order& order, int level, int seed) {
    const std::clock_t begin = std::clock();
    Engine::Log::Capture log;
    PlayedGame game;
    game.limit = order.limit;
    game.retries = order.retries;
    game.isCasual = order.isCasual;
    game.isPlain = order.isPlain;
    game.waitsForBonus = false;
    game.Play(level, std::uint64_t(seed));
    if (game.result == PlayedGame::Stuck)
        std::fprintf(stderr, "Level %d, seed %d is stuck\n%s\n", level, seed, game.locks.c_str());
    return {level,        game.left,           game.moves,
            log.Errors(), game.isLostNarrowly, game.mixes > 0,
            game.result,  game.seconds,        double(std::clock() - begin) / CLOCKS_PER_SEC};
}

// Gives whether all its games were sound.
bool PrintRow(const Order& order, int level, const std::vector<Outcome>& outcomes) {
    std::vector<int> needed;
    int won = 0, left = 0, lost = 0, narrow = 0, mixed = 0, stuck = 0, errors = 0;
    for (const Outcome& game : outcomes) {
        if (game.level != level) continue;
        const bool isWon = game.result == PlayedGame::Won;
        if (isWon) won++, left += game.left;
        lost += game.result == PlayedGame::Lost;
        narrow += game.isLostNarrowly;
        mixed += game.wasMixed;
        stuck += game.result == PlayedGame::Stuck;
        errors += game.errors;
        // The plain player doesn't count its moves.
        needed.push_back(!isWon ? Never : order.isPlain ? order.limit - game.left : game.moves);
    }
    if (needed.empty()) return false;
    std::ranges::sort(needed);
    const auto share = [&](int games) { return 100.0 * games / double(needed.size()); };
    std::printf("| %d | %.0f %% | %.1f | %d of %d | %.0f %% |", level, share(won), won ? double(left) / won : 0, narrow,
                lost, share(mixed));
    if (order.limit) {
        for (const int share : Shares) std::printf(" %d %%: %d,", share, needed[share * (needed.size() - 1) / 100]);
    }
    if (stuck || errors) std::printf(" %d stuck, %d errors", stuck, errors);
    std::puts("");
    return !stuck && !errors;
}

}  // namespace

int main(int count, char** words) {
    const Order order = Read(count, words);
    std::FILE* told = std::tmpfile();
    if (!told || fcntl(fileno(told), F_SETFL, O_APPEND) != 0) return 1;
    // Every fourth seed is one process's.
    bool isSound = InProcesses([&](int number) {
        for (int level = order.first; level <= order.last; level++) {
            for (int seed = 1 + number; seed <= order.seeds; seed += Processes) {
                const Outcome outcome = Play(order, level, seed);
                if (write(fileno(told), &outcome, sizeof outcome) != sizeof outcome) return false;
            }
        }
        return true;
    });
    std::rewind(told);
    std::vector<Outcome> outcomes;
    for (Outcome outcome; std::fread(&outcome, sizeof outcome, 1, told) == 1;) outcomes.push_back(outcome);
    std::puts("| level | won | left when won | lost narrowly | mixed anew |\n|---|---|---|---|---|");
    for (int level = order.first; level <= order.last; level++) isSound &= PrintRow(order, level, outcomes);
    double played = 0, computed = 0;
    for (const Outcome& game : outcomes) played += game.played, computed += game.computed;
    if (computed > 0) std::printf("\n%.0f times faster than on screen\n", played / computed);
    return isSound ? 0 : 1;
}

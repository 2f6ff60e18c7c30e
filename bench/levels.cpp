// How hard the levels are: bench_levels [FIRST] [LAST] [SEEDS] [LIMIT] [RETRIES] plays each with so many seeds, on four
// processors, and prints a table. bench/levels.md keeps it. With a generous LIMIT in place of the levels' own, the last
// column tells how many moves would do for every tenth, fifth, third, second game, two of three and nine of ten.
// With RETRIES each game is played as after so many failed tries, which eases it.
#include <chrono>
#include <cstdio>
#include <cstdlib>

#include "Processes.h"
#include "devtools/players/GoalPlayer.h"
#include "engine/system/Log.h"

namespace {

constexpr double Shares[] = {0.1, 0.2, 0.33, 0.5, 0.67, 0.9};

struct Line {
    int needed[std::size(Shares)] = {};
    int level = 0, games = 0, won = 0, stuck = 0, errors = 0;
    double left = 0, moves = 0, seconds = 0, party = 0, real = 0;  // sums
};

Line PlayAll(int level, int seeds, int limit, int retries) {
    std::vector<int> needed;
    Line line;
    line.level = level;
    for (int seed = 1; seed <= seeds; seed++) {
        const auto begin = std::chrono::steady_clock::now();
        Engine::Log::Capture log;
        PlayedGame game;
        game.limit = limit;
        game.retries = retries;
        game.Play(level, std::uint64_t(seed));
        line.games++;
        line.won += game.result == PlayedGame::Won;
        line.stuck += game.result == PlayedGame::Stuck;
        line.errors += log.Errors();
        if (game.result == PlayedGame::Won) line.left += game.left, line.party += game.seconds - game.lastMove;
        if (game.result == PlayedGame::Stuck)
            std::fprintf(stderr, "Level %d, seed %d is stuck\n%s\n", level, seed, game.locks.c_str());
        needed.push_back(game.result == PlayedGame::Won ? game.moves : 999);
        line.moves += game.moves;
        line.seconds += game.seconds;
        line.real += std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
    }
    std::sort(needed.begin(), needed.end());
    for (std::size_t i = 0; i < std::size(Shares); i++) line.needed[i] = needed[std::size_t(Shares[i] * (seeds - 1))];
    return line;
}

}  // namespace

int main(int count, char** words) {
    const int first = count > 1 ? std::atoi(words[1]) : 1;
    const int last = count > 2 ? std::atoi(words[2]) : std::max(first, 30);
    const int seeds = count > 3 ? std::atoi(words[3]) : 20;
    const int limit = count > 4 ? std::atoi(words[4]) : 0;
    const int retries = count > 5 ? std::atoi(words[5]) : 0;
    int ends[2];
    if (pipe(ends)) return 1;
    // Every fourth level is one process's; a pipe holds all that they have to tell.
    bool isSound = InProcesses([&](int number) {
        for (int level = first + number; level <= last; level += Processes) {
            const Line line = PlayAll(level, seeds, limit, retries);
            if (write(ends[1], &line, sizeof line) != sizeof line) return false;
        }
        return true;
    });
    close(ends[1]);
    std::vector<Line> lines;
    for (Line line; read(ends[0], &line, sizeof line) == sizeof line;) lines.push_back(line);
    std::sort(lines.begin(), lines.end(), [](const Line& a, const Line& b) { return a.level < b.level; });
    std::puts("| level | won | left when won | moves made | seconds of play | after the last move | ms to compute |");
    std::puts("|---|---|---|---|---|---|---|");
    for (const Line& line : lines) {
        std::printf("| %d | %.0f %% | %.1f | %.1f | %.0f | %.0f | %.0f |", line.level, 100.0 * line.won / line.games,
                    line.won ? line.left / line.won : 0, line.moves / line.games, line.seconds / line.games,
                    line.won ? line.party / line.won : 0, 1000 * line.real / line.games);
        if (line.stuck || line.errors) std::printf(" %d stuck, %d errors", line.stuck, line.errors);
        for (const int needed : line.needed) {
            if (limit) std::printf(" %d", needed);
        }
        std::puts("");
        isSound &= !line.stuck && !line.errors;
    }
    return isSound ? 0 : 1;
}

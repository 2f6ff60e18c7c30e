#pragma once

#include <cstdint>
#include <functional>
#include <string>

// A level in the game's own scene, opened and played to its end without a window.
class PlayedGame {
public:
    enum Result { Won, Lost, Stuck };

    Result result = Stuck;
    int left = 0;  // moves or seconds
    int moves = 0;
    int mixes = 0;                // how often the board was mixed anew, since it had no move left
    bool isLostNarrowly = false;  // with one thing or a tenth of its goals open
    float seconds = 0;            // of game time
    int limit = 0;                // in place of the level's own, if any
    int retries = 0;              // how often the level has been tried before
    bool isCasual = false;        // played by somebody who sees three moves of ten and takes time over them
    bool isPlain = false;         // played as by --autoplay, without an eye for the goals
    bool waitsForBonus = true;    // which takes as long as the game, and changes nothing about its result
    std::string locks;            // who held up a level that got stuck

    // What happens between two frames of play, for tests that disturb it. False leaves the level.
    std::function<bool()> between;

    void Play(int level, std::uint64_t seed);
};

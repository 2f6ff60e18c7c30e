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
    float seconds = 0;          // of game time
    int limit = 0;              // in place of the level's own, if any
    int retries = 0;            // how often the level has been tried before
    bool isPlain = false;       // played as by --autoplay, without an eye for the goals
    bool waitsForBonus = true;  // which takes as long as the game, and changes nothing about its result
    std::string locks;          // who held up a level that got stuck

    // What happens between two frames of play, for tests that disturb it. False leaves the level.
    std::function<bool()> between;

    void Play(int level, std::uint64_t seed);
};

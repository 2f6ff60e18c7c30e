#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What the program was asked to do when it was started.
struct CommandLine {
    bool help = false;
    bool headless = false;
    int width = 720;
    int height = 1280;
    float frameRate = 60;
    std::optional<std::uint64_t> seed;
    std::optional<float> seconds;
    std::string screenshot;
    std::string content;
    std::string data;
    std::optional<int> level;  // starts directly in that level
    bool autoplay = false;
    std::string moves;
    std::optional<std::string> automation;  // the preset that the bots play; empty for their scene
    std::string screenshots;                // a folder
    float every = 2;
    std::string matching;

    // Throws a std::invalid_argument that says in one line what can't be understood.
    static CommandLine Parse(const std::vector<std::string>& words, bool isDebugBuild = false);
    static std::string Help(bool isDebugBuild = false);
};

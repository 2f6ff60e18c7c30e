/*
 * Feeds option texts to CommandLine::Parse and checks either the fields that come back or the
 * message of the std::invalid_argument that is thrown. A small helper splits the text at white
 * space and passes on whether the program counts as a debug build, which decides if the automation
 * options are known.
 */
#include "app/CommandLine.h"

#include <gtest/gtest.h>

#include <sstream>
#include <stdexcept>

namespace {

CommandLine Parse(const std::string& text, bool isDebugBuild = false) {
    std::istringstream stream(text);
    std::vector<std::string> words;
    for (std::string word; stream >> word;) words.push_back(word);
    return CommandLine::Parse(words, isDebugBuild);
}

TEST(CommandLineTest, EveryOptionIsHeard) {
    const CommandLine line = Parse(
        "--headless --fps 30 --seed 18446744073709551615 --size 1080x2400 --seconds 2.5 --screenshot a.png "
        "--content assets --data there --level 4 --autoplay");
    EXPECT_TRUE(line.headless && line.autoplay);
    EXPECT_EQ(line.frameRate, 30);
    // The number in the text is 2^64 - 1, so a seed read as signed or through a double would not
    // come out with all bits set.
    EXPECT_EQ(line.seed, ~std::uint64_t(0));
    EXPECT_EQ(line.width, 1080);
    EXPECT_EQ(line.height, 2400);
    EXPECT_EQ(line.seconds, 2.5f);
    EXPECT_EQ(line.screenshot + line.content + line.data, "a.pngassetsthere");
    EXPECT_EQ(line.level, 4);
    EXPECT_TRUE(Parse("--help").help);
}

TEST(CommandLineTest, OnlyTheDebugProgramKnowsTheBots) {
    EXPECT_EQ(Parse("--automation Story --headless", true).automation, "Story");
    // The name may be left out: the option that follows is not swallowed as the name.
    EXPECT_EQ(Parse("--automation --headless", true).automation, "");
    EXPECT_EQ(Parse("--screenshots here --every 0.5", true).every, 0.5f);
    EXPECT_THROW(Parse("--every 0", true), std::invalid_argument);
    // Parse defaults to a normal build here, so options that were accepted above now throw.
    for (const char* words : {"--automation", "--screenshots here", "--every 2", "--matching Story"}) {
        EXPECT_THROW(Parse(words), std::invalid_argument) << words;
    }
    EXPECT_EQ(CommandLine::Help().find("--automation"), std::string::npos);
}

TEST(CommandLineTest, WhatItCannotUnderstandIsRefusedByName) {
    // The second text must occur in the message. It is the option itself, the word that could not
    // be read, as in 1x, or an example of the right form, as in 720x1280.
    const std::pair<const char*, const char*> cases[] = {{"--fullscreen", "--fullscreen"},
                                                         {"level", "\"level\""},
                                                         {"--seed", "--seed"},
                                                         {"--seed -1", "--seed"},
                                                         {"--seed 1x", "1x"},
                                                         {"--size 720", "720x1280"},
                                                         {"--size 0x0", "--size"},
                                                         {"--fps 0", "--fps"},
                                                         {"--fps inf", "--fps"},
                                                         {"--seconds nan", "--seconds"},
                                                         {"--content nowhere", "\"nowhere\""},
                                                         {"--autoplay", "need a --level"}};
    for (const auto& [text, named] : cases) {
        try {
            Parse(text);
            // Reached when nothing was thrown. It records a failure without leaving the loop, so
            // the remaining cases still run.
            ADD_FAILURE() << text;
        } catch (const std::invalid_argument& fault) {
            EXPECT_NE(std::string(fault.what()).find(named), std::string::npos) << fault.what();
        }
    }
}

}  // namespace

#pragma once

#include <chrono>
#include <functional>
#include <thread>

#include <gtest/gtest.h>

#include "engine/Game.h"
#include "engine/TemporaryFolder.h"
#include "engine/content/Resources.h"
#include "engine/system/Log.h"
#include "engine/system/Web.h"

// A player's first start: the game's own content and an empty folder for the player's files. A test can put content of
// its own before the game's.
class ServicesTest : public testing::Test {
protected:
    void SetUp() override { Restart(); }
    void TearDown() override { Engine::Game::ResetAll(); }

    void WriteContent(const std::string& name, const std::string& text) {
        Engine::Files::Write(folder / ("content/" + name), text);
        Restart();
    }
    // The program ends and is started again; the player's files stay.
    void Restart() {
        Engine::Game::ResetAll();
        Engine::Settings::Flush();
        Engine::Settings::Reload();
        Engine::Game::Start({.ownContent = folder / "content"});
    }

    // Lets frames pass until something has happened that takes real time.
    static bool Await(const std::function<bool()>& condition) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!condition() && std::chrono::steady_clock::now() < end) {
            Engine::Game::Frame(0.01f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return condition();
    }

    TemporaryFolder folder;
    Engine::Log::Capture log;
};

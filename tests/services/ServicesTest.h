#pragma once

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

    TemporaryFolder folder;
    Engine::Log::Capture log;
};

#pragma once

#include <gtest/gtest.h>

#include "engine/Game.h"
#include "engine/Resources.h"
#include "engine/TemporaryFolder.h"
#include "engine/system/Log.h"
#include "engine/system/Web.h"

// A player's first start: the game's own content and an empty folder for the player's files. A test can put content of
// its own before the game's.
class ServicesTest : public testing::Test {
protected:
    void SetUp() override {
        Engine::Game::EngineSteps().services = &Engine::Web::Pump;
        Restart();
    }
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
        std::vector<std::string> folders = Engine::Resources::ShippedFolders();
        folders.insert(folders.begin(), folder / "content");
        Engine::Resources::SetFolders(folders);
    }

    TemporaryFolder folder;
    Engine::Log::Capture log;
};

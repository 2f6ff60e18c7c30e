/*
 * Gives a test an empty directory of its own as the engine's data folder, and deletes it on
 * destruction.
 */
#pragma once

#include <cstdlib>
#include <string>

#include "engine/system/Files.h"
#include "engine/system/Settings.h"

// A fresh folder for the player's files, gone with the test.
class TemporaryFolder {
public:
    TemporaryFolder() {
        // mkdtemp writes the unique name over the X's, so this must be a writable array.
        char name[] = "/tmp/engine-test-XXXXXX";
        path = mkdtemp(name);
        Engine::Files::SetDataFolder(path);
        Engine::Settings::Reload();
    }
    ~TemporaryFolder() { Engine::Files::Delete(path); }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    std::string operator/(std::string_view name) const { return Engine::Files::Join(path, name); }

private:
    std::string path;
};

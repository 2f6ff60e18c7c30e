#pragma once

#include <malloc.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <functional>

#include "engine/Game.h"
#include "engine/system/Files.h"
#include "services/sound/SoundManager.h"

// That this process has in use, in MB.
inline double Memory() {
    const auto info = mallinfo2();
    return double(info.uordblks + info.hblkhd) / (1 << 20);
}

// Does the work in four processes at once: each is told its number, and has a fresh folder for the player's files.
// Gives whether all of them ended well.
constexpr int Processes = 4;

inline bool InProcesses(const std::function<bool(int number)>& work) {
    for (int number = 0; number < Processes; number++) {
        if (fork() != 0) continue;
        char folder[] = "/tmp/bench-XXXXXX";
        if (!mkdtemp(folder)) _exit(1);
        Engine::Game::ResetAll();
        Engine::Game::Start({.dataFolder = folder});
        SoundManager::Instance()->Init();  // or it would keep all sounds for later
        const bool isSound = work(number);
        Engine::Files::Delete(folder);
        std::fflush(nullptr);
        _exit(isSound ? 0 : 1);
    }
    bool areSound = true;
    for (int status = 0; wait(&status) > 0;) areSound &= status == 0;
    return areSound;
}

// Loaded before the game by kills.sh: the game ends right behind its KILLAFTER-th write of what the player owns.
#define _GNU_SOURCE
#include <dlfcn.h>
#include <signal.h>
#include <stdlib.h>
#include <string.h>

int rename(const char* from, const char* to) {
    static int writes = 0;
    int (*original)(const char*, const char*) = dlsym(RTLD_NEXT, "rename");
    const int result = original(from, to);
    const int isOwned = strstr(to, "/savegame.tsg") || strstr(to, "/settings.json");
    if (isOwned && ++writes == atoi(getenv("KILLAFTER"))) raise(SIGKILL);
    return result;
}

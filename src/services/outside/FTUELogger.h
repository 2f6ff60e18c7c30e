#pragma once

#include <string>

// Tells the analytics how far new players come; each step once for an installation.
class FTUELogger {
public:
    static void LogFTUEAnalytic(const std::string& id);
};

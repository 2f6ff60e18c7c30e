#pragma once

#include <string_view>

// Adds a line to a log in the player's folder. A full one is begun anew, and only the one before it is kept.
void AppendToLocalLog(std::string_view name, std::string_view line);

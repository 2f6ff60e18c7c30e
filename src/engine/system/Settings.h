#pragma once

#include <string>
#include <string_view>

// Small values that outlive the program, by name: the player's switches, the measured speed of the device. They are
// kept as readable JSON in the persistent folder. A value of another kind than asked for counts as missing.
namespace Engine::Settings {

int GetInt(std::string_view key, int byDefault = 0);
float GetFloat(std::string_view key, float byDefault = 0);
std::string GetText(std::string_view key, std::string_view byDefault = {});

void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);

bool Has(std::string_view key);
void Delete(std::string_view key);

void Flush();       // writes what has changed
void FlushAgain();  // the same, if the last time failed
void Reload();      // forgets what was not flushed and reads the file anew: after the folder has changed, and in tests

}  // namespace Engine::Settings

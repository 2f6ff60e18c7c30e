/*
 * Appends lines to a log file and moves the file aside once it has reached 1 MiB.
 */
#include "services/outside/LocalLog.h"

#include <filesystem>

#include "engine/system/Files.h"

void AppendToLocalLog(std::string_view name, std::string_view line) {
    constexpr std::uintmax_t fullSize = 1 << 20;
    const std::string path = Engine::Files::Join(Engine::Files::PersistentFolder(), name);
    std::error_code error;
    // For a missing file the size comes back as the largest value, so without the check of error
    // it would be renamed.
    if (std::filesystem::file_size(path, error) >= fullSize && !error) Engine::Files::Rename(path, path + ".old");
    Engine::Files::Append(path, std::string(line) + "\n");
}

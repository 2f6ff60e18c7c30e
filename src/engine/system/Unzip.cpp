/*
 * Unpacks an archive into a folder, making a folder for a name that ends in a slash and writing
 * the others as files; the first failure stops it, and what was written stays.
 */
#include <algorithm>

#include "engine/system/Archive.h"
#include "engine/system/Files.h"

namespace Engine::Files {

bool Unzip(const std::string& path, const std::string& folder) {
    const auto archive = Archive::Open(path);
    return archive && std::ranges::all_of(archive->Files(), [&](const auto& file) {
               const std::string& name = file.first;
               if (name.ends_with('/')) return MakeFolder(Join(folder, name));
               const auto content = archive->Read(name);
               return content && Write(Join(folder, name), *content);
           });
}

}  // namespace Engine::Files

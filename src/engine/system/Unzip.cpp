#include <memory>

#include <minizip/unzip.h>

#include "engine/system/Files.h"
#include "engine/system/Log.h"

namespace Engine::Files {
namespace {

using Archive = std::unique_ptr<void, decltype(&unzClose)>;

bool EntryName(unzFile archive, std::string& name) {
    unz_file_info64 info;
    if (unzGetCurrentFileInfo64(archive, &info, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK) return false;
    name.resize(info.size_filename);
    return unzGetCurrentFileInfo64(archive, nullptr, name.data(), name.size(), nullptr, 0, nullptr, 0) == UNZ_OK;
}

bool ReadEntry(unzFile archive, std::string& content) {
    if (unzOpenCurrentFile(archive) != UNZ_OK) return false;
    content.clear();
    char block[65536];
    int size;
    while ((size = unzReadCurrentFile(archive, block, sizeof block)) > 0) content.append(block, size);
    const bool checksumFits = unzCloseCurrentFile(archive) == UNZ_OK;
    return size == 0 && checksumFits;
}

bool IsFolder(const std::string& name) {
    return name.ends_with('/');
}

// Calls the function with every entry's name, with the archive standing at that entry, until one says false.
template <class Function>
bool ForEachEntry(unzFile archive, Function function) {
    int state = unzGoToFirstFile(archive);
    for (std::string name; state == UNZ_OK; state = unzGoToNextFile(archive)) {
        if (!EntryName(archive, name) || !function(name)) return false;
    }
    return state == UNZ_END_OF_LIST_OF_FILE;
}

}  // namespace

bool Unzip(const std::string& path, const std::string& folder) {
    const Archive archive(unzOpen64(path.c_str()), &unzClose);
    const auto refuse = [&](const std::string& why) {
        Log::Error("Can't unpack \"" + path + "\": " + why);
        return false;
    };
    if (!archive) return refuse("it is missing or no zip archive");

    std::string bad;
    const bool sound = ForEachEntry(archive.get(), [&](const std::string& name) {
        if (StaysInside(IsFolder(name) ? std::string_view(name).substr(0, name.size() - 1) : name)) return true;
        bad = name;
        return false;
    });
    if (!bad.empty()) return refuse("the entry \"" + bad + "\" leaves the folder");
    if (!sound) return refuse("its list of entries is damaged");

    std::string content;
    return ForEachEntry(archive.get(), [&](const std::string& name) {
        if (IsFolder(name)) return MakeFolder(Join(folder, name));
        if (!ReadEntry(archive.get(), content)) return refuse("the entry \"" + name + "\" is damaged");
        // What an earlier unpacking has left whole stays as it is.
        const std::string file = Join(folder, name);
        return ReadBytes(file) == content || Write(file, content);
    });
}

}  // namespace Engine::Files

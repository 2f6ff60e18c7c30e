/*
 * Reads single files out of a zip archive without unpacking the rest. Open walks the archive's
 * list once, notes where each name stands, and gives the archive out only if that walk reached the
 * end. From then on the index stays unchanged, and Read and IsWhole jump straight to a noted place
 * through ReadAt, which locks the one handle they share.
 */
#include "engine/system/Archive.h"

#include <algorithm>

#include <minizip/unzip.h>

#include "engine/system/Files.h"
#include "engine/system/Log.h"

namespace Engine {

Archive::Archive(const std::string& path) : path(path), handle(unzOpen64(path.c_str()), &unzClose) {}

std::shared_ptr<const Archive> Archive::Open(const std::string& path) {
    const std::shared_ptr<Archive> archive(new Archive(path));
    std::string problem;
    if (archive->List(problem)) return archive;
    Log::Error("Can't open \"" + path + "\": " + problem);
    return nullptr;
}

// The problem is set before the step that may fail, so each early return leaves the fitting reason
// behind. After success its text means nothing.
bool Archive::List(std::string& problem) {
    unzFile file = handle.get();
    problem = "it is missing or no zip archive";
    if (!file) return false;
    problem = "its list of files is damaged";
    int state = unzGoToFirstFile(file);
    for (; state == UNZ_OK; state = unzGoToNextFile(file)) {
        unz_file_info64 info;
        unz64_file_pos position;
        // The first call tells the length of the name, the second fetches the name into a string
        // of just that size.
        if (unzGetCurrentFileInfo64(file, &info, nullptr, 0, nullptr, 0, nullptr, 0) != UNZ_OK) return false;
        std::string name(info.size_filename, '\0');
        if (unzGetCurrentFileInfo64(file, nullptr, name.data(), name.size(), nullptr, 0, nullptr, 0) != UNZ_OK ||
            unzGetFilePos64(file, &position) != UNZ_OK) {
            return false;
        }
        // The slash that marks a folder is cut off for the test: "Maps/" is tested as "Maps" but
        // stored with its slash.
        if (!Files::StaysInside(std::string_view(name).substr(0, name.size() - name.ends_with('/')))) {
            problem = "the file \"" + name + "\" leaves its folder";
            return false;
        }
        files[name] = {position.pos_in_zip_directory, position.num_of_file};
    }
    // The loop also stops at an error; only the proper end of the list counts as success.
    return state == UNZ_END_OF_LIST_OF_FILE;
}

std::optional<std::string> Archive::Read(const std::string& name) const {
    const auto found = files.find(name);
    std::string content;
    if (found != files.end() && ReadAt(found->second, content)) return content;
    Log::Error("\"" + name + "\" in \"" + path + "\" is " + (found == files.end() ? "missing" : "damaged"));
    return std::nullopt;
}

// The lock is taken anew for each file, so other readers get their turn in between. It stops at
// the first damaged file.
bool Archive::IsWhole() const {
    std::string content;
    return std::ranges::all_of(files, [&](const auto& file) { return ReadAt(file.second, content); });
}

bool Archive::ReadAt(const Place& place, std::string& content) const {
    // Held from the jump to the close, because another thread's jump in between would change the
    // file being read.
    const std::lock_guard lock(guard);
    content.clear();
    unz64_file_pos position{place.inList, place.number};
    if (unzGoToFilePos64(handle.get(), &position) != UNZ_OK || unzOpenCurrentFile(handle.get()) != UNZ_OK) return false;
    char block[65536];
    int size;
    while ((size = unzReadCurrentFile(handle.get(), block, sizeof block)) > 0) content.append(block, size);
    // Closing is what compares the checksum, once the whole file has been read. It is also done
    // after a failed read, which shows as a negative size.
    const bool checksumFits = unzCloseCurrentFile(handle.get()) == UNZ_OK;
    return size == 0 && checksumFits;
}

}  // namespace Engine

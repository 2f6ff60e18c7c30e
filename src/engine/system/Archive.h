#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

namespace Engine {

// A zip archive whose files are read where they are, by any thread. It stays readable while it is open, even when
// another one has taken its place on the disk.
class Archive {
public:
    // None, and a logged error, when it is missing or no archive, or when one of its files would leave its folder.
    static std::shared_ptr<const Archive> Open(const std::string& path);

    struct Place {
        std::uint64_t inList = 0;
        std::uint64_t number = 0;
    };
    const std::string& Path() const { return path; }
    const std::map<std::string, Place>& Files() const { return files; }  // by name; that of a folder ends with "/"

    // Nothing, and a logged error, when the file is missing or damaged.
    std::optional<std::string> Read(const std::string& name) const;
    bool IsWhole() const;  // reads every file

private:
    explicit Archive(const std::string& path);
    bool List(std::string& problem);
    bool ReadAt(const Place& place, std::string& content) const;

    std::string path;
    std::unique_ptr<void, int (*)(void*)> handle;
    mutable std::mutex guard;  // the handle stands at one file at a time
    std::map<std::string, Place> files;
};

}  // namespace Engine

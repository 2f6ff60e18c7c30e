#pragma once

#include <memory>
#include <optional>
#include <string>

namespace Engine {

class Archive;

// An open content bundle. As long as it is open, the content in it is loaded by its paths like all other content.
class Bundle {
public:
    // None, and a logged error, when the file is no bundle. One that may have been damaged on the device is read
    // through first; otherwise damage shows when a file in it is read.
    static std::unique_ptr<Bundle> Open(const std::string& file, bool mayBeDamaged);
    ~Bundle();
    Bundle(const Bundle&) = delete;
    Bundle& operator=(const Bundle&) = delete;

    std::optional<std::string> Read(const std::string& file) const;  // nothing when it has no such file

    // Frees what was loaded from it too, when it is closed.
    void FreeLoaded() { freesLoaded = true; }

private:
    explicit Bundle(std::shared_ptr<const Archive> archive);

    std::shared_ptr<const Archive> archive;
    bool freesLoaded = false;
};

}  // namespace Engine

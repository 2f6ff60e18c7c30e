#pragma once

#include <memory>
#include <string>

namespace Engine {

// An open content bundle. As long as it is open, the content in it is loaded by its paths like all other content.
class Bundle {
public:
    // None, and a logged error, when the file is no bundle.
    static std::unique_ptr<Bundle> Open(const std::string& file);
    ~Bundle();
    Bundle(const Bundle&) = delete;
    Bundle& operator=(const Bundle&) = delete;

    // Frees what was loaded from it too, when it is closed.
    void FreeLoaded() { freesLoaded = true; }

private:
    explicit Bundle(std::string folder);

    std::string folder;
    bool freesLoaded = false;
};

}  // namespace Engine

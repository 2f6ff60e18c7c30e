#pragma once

#include <string>

namespace Engine {

// Claims a folder for one running program. It writes nothing, and the system lifts it however the program ends.
class FolderLock {
public:
    explicit FolderLock(const std::string& folder);  // which is made if it is missing
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    // Somebody else was there first. A folder that can't be locked at all is nobody's.
    bool IsRefused() const { return isRefused; }

private:
    int handle = -1;
    bool isRefused = false;
};

}  // namespace Engine

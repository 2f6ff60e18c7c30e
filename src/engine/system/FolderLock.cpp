/*
 * Holds an exclusive flock on the open folder as long as the object lives; closing the handle
 * releases it.
 */
#include "engine/system/FolderLock.h"

#include <cerrno>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/system/Files.h"

namespace Engine {

FolderLock::FolderLock(const std::string& folder) {
    if (!Files::MakeFolder(folder)) return;
    handle = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // LOCK_NB answers at once instead of waiting. Only EWOULDBLOCK means another holder.
    isRefused = handle >= 0 && flock(handle, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

FolderLock::~FolderLock() {
    if (handle >= 0) close(handle);
}

}  // namespace Engine

#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

class Archive;

// Where a file of the content lies: on the disk by itself, or in an open bundle. It can be read as long as somebody
// knows it, by any thread.
struct ContentFile {
    std::string path;                        // for one in a bundle as if the bundle were a folder
    std::shared_ptr<const Archive> archive;  // the bundle

    // By its path below the content's folders, with its ending; none when it is missing. Resources::FileOf finds only
    // what a library can open by itself.
    static ContentFile Find(std::string_view path);

    explicit operator bool() const { return !path.empty(); }
    std::optional<std::string> Read() const;
};

namespace Resources {
// As AddFolder; RemoveFolder takes it away again.
void AddArchive(const std::shared_ptr<const Archive>& archive);
}  // namespace Resources

}  // namespace Engine

#include "engine/content/Bundle.h"

#include "engine/content/Resources.h"
#include "engine/system/Files.h"

namespace Engine {

std::unique_ptr<Bundle> Bundle::Open(const std::string& file) {
    // A bundle is a zip archive, unpacked beside itself. Every time, which mends what has been lost or damaged there.
    const std::string folder = Files::Join(Files::FolderOf(file), "content");
    if (!Files::Unzip(file, folder)) return nullptr;
    return std::unique_ptr<Bundle>(new Bundle(folder));
}

Bundle::Bundle(std::string folder) : folder(std::move(folder)) {
    Resources::AddFolder(this->folder);
}

Bundle::~Bundle() {
    Resources::RemoveFolder(folder, freesLoaded);
}

}  // namespace Engine

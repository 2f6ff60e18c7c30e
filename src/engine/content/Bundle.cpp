#include "engine/content/Bundle.h"

#include "engine/content/Resources.h"
#include "engine/system/Files.h"

namespace Engine {

std::unique_ptr<Bundle> Bundle::Open(const std::string& file) {
    // A bundle is a zip archive, unpacked beside itself when it is first opened. The folder gets its name last, so that
    // it is whole.
    const std::string folder = Files::Join(Files::FolderOf(file), "content");
    if (!Files::FolderExists(folder)) {
        const std::string unfinished = folder + ".part";
        Files::Delete(unfinished);
        if (!Files::Unzip(file, unfinished) || !Files::Rename(unfinished, folder)) {
            Files::Delete(unfinished);
            return nullptr;
        }
    }
    return std::unique_ptr<Bundle>(new Bundle(folder));
}

Bundle::Bundle(std::string folder) : folder(std::move(folder)) {
    Resources::AddFolder(this->folder);
}

Bundle::~Bundle() {
    Resources::RemoveFolder(folder, freesLoaded);
}

}  // namespace Engine

/*
 * Ties an archive to the content system for as long as the bundle lives: opening adds it to the
 * places where content is looked for, and closing takes it away.
 */
#include "engine/content/Bundle.h"

#include "engine/content/ContentFile.h"
#include "engine/content/Resources.h"
#include "engine/system/Archive.h"
#include "engine/system/Log.h"

namespace Engine {

std::unique_ptr<Bundle> Bundle::Open(const std::string& file, bool mayBeDamaged) {
    auto archive = Archive::Open(file);
    if (!archive) return nullptr;
    if (mayBeDamaged && !archive->IsWhole()) {
        Log::Error("The bundle \"" + file + "\" is damaged");
        return nullptr;
    }
    return std::unique_ptr<Bundle>(new Bundle(std::move(archive)));
}

Bundle::Bundle(std::shared_ptr<const Archive> archive) : archive(std::move(archive)) {
    Resources::AddArchive(this->archive);
}

std::optional<std::string> Bundle::Read(const std::string& file) const {
    // Asks the archive's list first, so a missing file gives nothing without an attempt to read
    // it.
    return archive->Files().contains(file) ? archive->Read(file) : std::nullopt;
}

Bundle::~Bundle() {
    Resources::RemoveFolder(archive->Path(), freesLoaded);
}

}  // namespace Engine

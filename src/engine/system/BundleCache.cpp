#include "engine/system/BundleCache.h"

#include <algorithm>
#include <filesystem>
#include <vector>

#include <unistd.h>

#include "engine/system/Clock.h"
#include "engine/system/Crypto.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"

namespace Engine {
namespace {

constexpr const char* DataName = "__data";

bool IsHash(const std::string& text) {
    return text.size() == 32 && text.find_first_not_of("0123456789abcdefABCDEF") == std::string::npos;
}

}  // namespace

BundleCache::BundleCache(std::string folder) : folder(std::move(folder)) {
    Files::MakeFolder(this->folder);
}

bool BundleCache::IsValid() const {
    return Files::FolderExists(folder) && access(folder.c_str(), W_OK) == 0;
}

std::optional<std::string> BundleCache::PathBelow(const std::string& name, const std::string& hash) {
    if (!Files::StaysInside(name) || !IsHash(hash)) return std::nullopt;
    return name + "/" + hash + "/" + DataName;
}

std::optional<std::string> BundleCache::Find(const std::string& name, const std::string& hash) const {
    const std::optional<std::string> below = PathBelow(name, hash);
    if (!below) return std::nullopt;
    std::string path = Files::Join(folder, *below);
    if (!Files::Exists(path)) return std::nullopt;
    return path;
}

BundleCache::Outcome BundleCache::Store(const std::string& name, const std::string& hash, const std::string& content,
                                        std::uint32_t checksum) {
    const std::optional<std::string> below = PathBelow(name, hash);
    if (!below) {
        Log::Error("The bundle \"" + name + "\" is refused: its name or its hash \"" + hash + "\" is unfit as a path");
        return Outcome::Refused;
    }
    if (Crypto::Crc32(content) != checksum) {
        Log::Error("The bundle \"" + name + "\" is refused: its checksum doesn't fit");
        return Outcome::Refused;
    }
    if (expiration > 0) DeleteUnused(expiration);
    if (!Files::Write(Files::Join(folder, *below), content)) return Outcome::NotWritten;
    MarkUsed(name, hash);
    return Outcome::Stored;
}

bool BundleCache::StoreLink(const std::string& name, const std::string& hash, const std::string& file) {
    const std::optional<std::string> below = PathBelow(name, hash);
    if (!below) return false;
    const std::string path = Files::Join(folder, *below);
    if (!Files::MakeFolder(Files::FolderOf(path)) || !Files::Link(file, path)) return false;
    MarkUsed(name, hash);
    return true;
}

void BundleCache::MarkUsed(const std::string& name, const std::string& hash) {
    if (const auto file = Find(name, hash)) Files::Touch(Files::FolderOf(*file));
}

void BundleCache::Delete(const std::string& name, const std::string& hash) {
    if (const auto below = PathBelow(name, hash)) Files::Delete(Files::FolderOf(Files::Join(folder, *below)));
}

void BundleCache::DeleteUnused(std::int64_t seconds) {
    const std::int64_t oldest = Clock::Utc() - seconds * Clock::TicksPerSecond;
    for (const std::string& version : ListVersions()) {
        if (Files::LastWriteTime(version).value_or(oldest) < oldest) Files::Delete(version);
    }
}

void BundleCache::DeleteOtherVersions(const std::string& name, const std::string& hash) {
    const std::optional<std::string> kept = PathBelow(name, hash);
    if (!kept) return;
    const std::string bundle = Files::Join(folder, name), current = Files::FolderOf(Files::Join(folder, *kept));
    for (const std::string& version : ListVersions()) {
        if (Files::FolderOf(version) == bundle && version != current) Files::Delete(version);
    }
}

void BundleCache::DeleteUnpacked() {
    for (const std::string& version : ListVersions()) {
        const std::string unpacked = Files::Join(version, "content");
        if (Files::Exists(unpacked)) Files::Delete(unpacked);
    }
}

// A bundle may lie in a folder that is named like another bundle, so versions are known by the file in them.
std::vector<std::string> BundleCache::ListVersions() const {
    namespace fs = std::filesystem;
    std::vector<std::string> versions;
    std::error_code error;
    for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        if (entry->path().filename() == DataName) versions.push_back(entry->path().parent_path().string());
    }
    return versions;
}

}  // namespace Engine

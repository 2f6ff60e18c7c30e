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

std::vector<std::string> BundleCache::Versions(const std::string& name) const {
    std::vector<std::string> hashes = Files::List(Files::Join(folder, name));
    std::erase_if(hashes, [&](const std::string& hash) { return !Contains(name, hash); });
    return hashes;
}

bool BundleCache::Store(const std::string& name, const std::string& hash, const std::string& content,
                        std::uint32_t checksum) {
    const std::optional<std::string> below = PathBelow(name, hash);
    if (!below) {
        Log::Error("The bundle \"" + name + "\" is refused: its name or its hash \"" + hash + "\" is unfit as a path");
        return false;
    }
    if (Crypto::Crc32(content) != checksum) {
        Log::Error("The bundle \"" + name + "\" is refused: its checksum doesn't fit");
        return false;
    }
    if (expiration > 0) DeleteUnused(expiration);
    return Files::Write(Files::Join(folder, *below), content);
}

void BundleCache::MarkUsed(const std::string& name, const std::string& hash) {
    if (const auto file = Find(name, hash)) Files::Touch(*file);
}

void BundleCache::Delete(const std::string& name, const std::string& hash) {
    if (const auto below = PathBelow(name, hash)) Files::Delete(Files::FolderOf(Files::Join(folder, *below)));
}

void BundleCache::DeleteUnused(std::int64_t seconds) {
    const std::int64_t oldest = Clock::Utc() - seconds * Clock::TicksPerSecond;
    DeleteVersions([&](const std::string& file) { return Files::LastWriteTime(file).value_or(oldest) < oldest; });
}

void BundleCache::DeleteOtherVersions(const std::string& name, const std::string& hash) {
    const std::optional<std::string> kept = PathBelow(name, hash);
    if (!kept) return;
    const std::string bundle = Files::Join(folder, name);
    DeleteVersions([&](const std::string& file) {
        return Files::FolderOf(Files::FolderOf(file)) == bundle && file != Files::Join(folder, *kept);
    });
}

// A bundle may lie in a folder that is named like another bundle, so only the versions themselves are deleted.
void BundleCache::DeleteVersions(const std::function<bool(const std::string& file)>& isOld) const {
    namespace fs = std::filesystem;
    std::vector<std::string> old;
    std::error_code error;
    for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        const std::string file = entry->path().string();
        if (Files::NameOf(file) == DataName && isOld(file)) old.push_back(Files::FolderOf(file));
    }
    for (const std::string& version : old) Files::Delete(version);
}

}  // namespace Engine

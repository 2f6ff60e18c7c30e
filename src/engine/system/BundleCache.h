#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Engine {

// Downloaded content bundles on the device, each version of one in a file of its own: "{folder}/{name}/{hash}/__data".
// Names and hashes come from a downloaded list: one that is unfit as a path is never in the cache and never written.
class BundleCache {
public:
    explicit BundleCache(std::string folder);

    const std::string& Folder() const { return folder; }
    bool IsValid() const;  // the folder is there and can be written to

    // Where a version lies or would lie; nothing for an unfit name or hash. A hash is 32 hexadecimal digits.
    static std::optional<std::string> PathBelow(const std::string& name, const std::string& hash);

    std::optional<std::string> Find(const std::string& name, const std::string& hash) const;
    bool Contains(const std::string& name, const std::string& hash) const { return Find(name, hash).has_value(); }

    enum class Outcome { Stored, Refused, NotWritten };
    // Keeps what was downloaded, if its CRC-32 fits.
    Outcome Store(const std::string& name, const std::string& hash, const std::string& content, std::uint32_t checksum);
    // Keeps a file without a copy of it, as a second name. False where the disk can't do that.
    bool StoreLink(const std::string& name, const std::string& hash, const std::string& file);

    void MarkUsed(const std::string& name, const std::string& hash);
    void Delete(const std::string& name, const std::string& hash);
    void DeleteUnused(std::int64_t seconds);  // versions that have neither been stored nor marked for so long
    void DeleteOtherVersions(const std::string& name, const std::string& hash);
    void DeleteUnpacked();  // what earlier versions of the game have unpacked beside the bundles

    // Versions that are not used for so long are deleted whenever a new one is stored; 0 keeps all.
    void SetExpiration(std::int64_t seconds) { expiration = seconds; }

private:
    std::vector<std::string> ListVersions() const;  // their folders, which are dated by their last use

    std::string folder;
    std::int64_t expiration = 0;
};

}  // namespace Engine

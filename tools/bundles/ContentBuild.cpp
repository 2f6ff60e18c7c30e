/*
 * Packs folders of content into one zip per bundle and writes the database that describes them.
 * BuildBundles reads the sources, lists the assets of every bundle and only then their needs,
 * since a need is found by matching JSON text against the assets of all bundles. The bundles are
 * packed side by side, and their hashes, sizes and needs go into the database. Its version changes
 * only if the rest of it does. The server folder gets everything, the content folder the database
 * and the bundles that ship.
 */
#include "bundles/ContentBuild.h"

#include <algorithm>
#include <filesystem>
#include <future>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <stdexcept>

#include <minizip/zip.h>
#include <openssl/evp.h>

#include "engine/register/JsonText.h"
#include "engine/system/Clock.h"
#include "engine/system/Crypto.h"
#include "engine/system/Files.h"
#include "services/bundles/AssetBundleManager.h"
#include "services/bundles/AssetBundleManagerUtils.h"

using namespace AssetBundleManagerPackage::Runtime;
namespace Files = Engine::Files;

namespace {

constexpr const char* ShippedGroup = "packedinbuild";
constexpr const char* MainBundle = "main";

using Content = std::map<std::string, std::string>;  // by path in the bundle

// ReadSources fills the files, ListAssets the assets, and ListNeeds the needs, which are direct
// ones only; AllNeeds follows them further.
struct Source {
    Content files;
    std::set<std::string> assets;
    std::set<std::string> needs;  // other bundles
};

bool Ships(const std::string& bundle) {
    // The slash keeps out a group whose name merely begins the same way.
    return bundle.starts_with(std::string(ShippedGroup) + "/");
}

Content ReadFolder(const std::string& folder) {
    Content files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        // Of pictures only what was rendered of them goes into a bundle.
        if (!entry.is_regular_file() || entry.path().extension() == ".svg") continue;
        const std::string path = entry.path().string();
        // The key is the path below the folder, without the separator, so the folder must come
        // without a slash at its end.
        files[path.substr(folder.size() + 1)] = Files::ReadBytes(path).value();
    }
    return files;
}

std::map<std::string, Source> ReadSources(const std::vector<std::string>& folders) {
    std::map<std::string, Source> bundles;
    for (const std::string& folder : folders) {
        for (const std::string& group : Files::List(folder)) {
            const std::string path = Files::Join(folder, group);
            // Files beside the groups, such as Server.json, belong to no bundle.
            if (!Files::FolderExists(path)) continue;
            for (const std::string& name : Files::List(path)) {
                // A bundle may be spread over several folders. merge keeps what is already there,
                // so for the same path the earlier folder wins.
                bundles[group + "/" + name].files.merge(ReadFolder(Files::Join(path, name)));
            }
        }
    }
    // A bundle that has moved leaves empty folders behind in the build.
    std::erase_if(bundles, [](const auto& bundle) { return bundle.second.files.empty(); });
    return bundles;
}

// A file is an asset; of an atlas every picture is one.
void ListAssets(Source& bundle) {
    for (const auto& [path, content] : bundle.files) {
        const std::string name = path.substr(0, path.rfind('.'));
        const std::size_t size = name.find('@');
        if (size == std::string::npos) {
            // Files that differ only in their extension, such as Title.json and Title.png, are one
            // asset in the same bundle.
            bundle.assets.insert(name);
        } else if (path.ends_with("@1.json")) {
            const Engine::Json atlas = Engine::ParseJson(content);
            for (const auto& sprite : atlas.at("sprites").items()) {
                bundle.assets.insert(name.substr(0, size) + "/" + sprite.key());
            }
        }
    }
}

// Whatever text is the path of something in another bundle needs that bundle. What a reference names is found without.
void ListNeeds(const Engine::Json& json, const std::map<std::string, std::string>& owners,
               std::set<std::string>& needs) {
    if (json.is_string()) {
        // The whole text has to match: "Icons/Sword" counts, a sentence that contains it doesn't.
        const auto owner = owners.find(json.get<std::string>());
        if (owner != owners.end()) needs.insert(owner->second);
        return;
    }
    if (!json.is_structured()) return;
    for (const auto& [key, value] : json.items()) {
        // Skips whatever lies under an assetGUID, at any depth. In arrays the keys are indices, so
        // every element is visited.
        if (key != "assetGUID") ListNeeds(value, owners, needs);
    }
}

void ListNeeds(std::map<std::string, Source>& bundles) {
    std::map<std::string, std::string> owners;
    for (const auto& [name, bundle] : bundles) {
        for (const std::string& asset : bundle.assets) {
            // An asset has one owner among all bundles, or a path in a text couldn't tell which
            // bundle it needs.
            if (!owners.emplace(asset, name).second) {
                throw std::runtime_error("\"" + asset + "\" is in \"" + name + "\" and in \"" + owners[asset] + "\"");
            }
        }
    }
    for (auto& [name, bundle] : bundles) {
        for (const auto& [path, content] : bundle.files) {
            // An atlas is made of names and numbers for its own pictures, so it isn't searched for
            // needs.
            if (!path.ends_with(".json") || path.find('@') != std::string::npos) continue;
            try {
                ListNeeds(Engine::ParseJson(content), owners, bundle.needs);
            } catch (const std::exception& error) {
                throw std::runtime_error(name + "/" + path + ": " + error.what());
            }
        }
        // Texts may name assets of their own bundle, which is no need.
        bundle.needs.erase(name);
        for (const std::string& needed : bundle.needs) {
            // Checking direct needs is enough: each needed bundle that ships is checked in its own
            // turn.
            if (Ships(name) && !Ships(needed)) {
                throw std::runtime_error("\"" + name + "\" ships with the game, but needs \"" + needed + "\"");
            }
        }
    }
}

std::vector<std::string> AllNeeds(const std::map<std::string, Source>& bundles, const std::string& name) {
    std::vector<std::string> all{name};
    // The list grows while it is walked. Looking for each name first keeps out doubles and ends
    // circles: if a needs b, and b needs c and a, the list becomes a, b, c, and b and c are
    // returned.
    for (std::size_t i = 0; i < all.size(); i++) {
        for (const std::string& needed : bundles.at(all[i]).needs) {
            if (std::ranges::find(all, needed) == all.end()) all.push_back(needed);
        }
    }
    all.erase(all.begin());
    return all;
}

// The same files always give the same bytes.
std::string Zip(const Content& files, const std::string& unfinished) {
    Files::MakeFolder(Files::FolderOf(unfinished));
    const zipFile zip = zipOpen64(unfinished.c_str(), APPEND_STATUS_CREATE);
    bool whole = zip != nullptr;
    // A fixed date, together with the sorted order of the map, keeps the bytes the same. Real
    // dates would change the hash, and with it the version, without any change of content.
    const zip_fileinfo noDate{};
    for (const auto& [path, content] : files) {
        // PNG is compressed already, so deflating it again would cost time for next to nothing.
        const int compression = path.ends_with(".png") ? Z_NO_COMPRESSION : Z_DEFAULT_COMPRESSION;
        // After the first failure the remaining calls are skipped, and the failure is kept until
        // the end.
        whole = whole &&
                zipOpenNewFileInZip(zip, path.c_str(), &noDate, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED,
                                    compression) == ZIP_OK &&
                zipWriteInFileInZip(zip, content.data(), unsigned(content.size())) == ZIP_OK &&
                zipCloseFileInZip(zip) == ZIP_OK;
    }
    // zipClose stands first, so that the file is closed even when an entry has failed.
    if (zip) whole = zipClose(zip, nullptr) == ZIP_OK && whole;
    if (!whole) throw std::runtime_error("can't write \"" + unfinished + "\"");
    const std::string bytes = Files::ReadBytes(unfinished).value();
    Files::Delete(unfinished);
    return bytes;
}

std::string HashOf(const std::string& bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    EVP_Digest(bytes.data(), bytes.size(), digest, nullptr, EVP_sha256(), nullptr);
    // The first 16 of the 32 bytes of the SHA-256 digest.
    return Engine::Crypto::ToHex({reinterpret_cast<const char*>(digest), 16});
}

// A file that already holds the content isn't written, so its time on the disk stays as it was.
void WriteIfChanged(const std::string& path, const std::string& content) {
    if (Files::ReadBytes(path) != content && !Files::Write(path, content)) {
        throw std::runtime_error("can't write \"" + path + "\"");
    }
}

// The same file under a second name, where the disk can do that.
void WriteShipped(const std::string& file, const std::string& shipped, const std::string& content) {
    Files::MakeFolder(Files::FolderOf(shipped));
    if (!Files::Link(file, shipped)) WriteIfChanged(shipped, content);
}

// Those that an earlier build has packed, and that have been removed or moved since.
void DeleteOthers(const std::map<std::string, Source>& bundles, const std::string& folder) {
    // Looks only inside the groups, so the database and the main bundle beside them stay. An
    // ".unfinished" file that a broken build left in a group goes too, as no bundle has that name.
    for (const std::string& group : Files::List(folder)) {
        if (!Files::FolderExists(Files::Join(folder, group))) continue;
        for (const std::string& name : Files::List(Files::Join(folder, group))) {
            if (!bundles.contains(group + "/" + name)) Files::Delete(Files::Join(folder, group + "/" + name));
        }
    }
}

Engine::Json ServerSettings(const std::vector<std::string>& folders) {
    for (const std::string& folder : folders) {
        // The first folder that has the file decides alone; settings of several folders aren't
        // mixed.
        if (const auto text = Files::ReadText(Files::Join(folder, "Server.json"))) return Engine::ParseJson(*text);
    }
    return Engine::Json::object();
}

// A number that grows with every change of the content, whoever builds it.
std::int64_t VersionOf(const Engine::Json& database, const std::string& oldText) {
    std::int64_t old = 0;
    if (!oldText.empty()) {
        Engine::Json before = Engine::ParseJson(oldText);
        old = before["version"].get<std::int64_t>();
        // The new database still has version 0 here, so the old one gets the same before they are
        // compared. The version must not be set before this call.
        before["version"] = 0;
        if (before == database) return old;
    }
    // Usually the time in seconds, but at least one more than before: with old 100, a clock at 90
    // gives 101 and one at 200 gives 200.
    return std::max(old + 1, (Engine::Clock::Utc() - Engine::Clock::UnixEpoch) / Engine::Clock::TicksPerSecond);
}

}  // namespace

void BuildBundles(const std::vector<std::string>& folders, const std::string& content, const std::string& server) {
    std::map<std::string, Source> bundles = ReadSources(folders);
    for (auto& [name, bundle] : bundles) ListAssets(bundle);
    ListNeeds(bundles);
    DeleteOthers(bundles, server);
    DeleteOthers(bundles, Files::Join(content, "Bundles"));

    // Runs on several threads at once. It only reads the bundles, and its unfinished file carries
    // the name of the bundle, so no two calls write the same one.
    const auto pack = [&](const std::string& name, const Source& bundle) {
        const std::string bytes = Zip(bundle.files, Files::Join(server, name + ".unfinished"));
        WriteIfChanged(Files::Join(server, name), bytes);
        // Comes after the server's file is written, because that is the file to be linked.
        if (Ships(name)) WriteShipped(Files::Join(server, name), Files::Join(content, "Bundles/" + name), bytes);
        AssetBundleData data(name, Ships(name), Ships(name));
        for (const std::string& asset : bundle.assets) data.AddAssetToBundle({asset, asset});
        data.SetAllDependencies(AllNeeds(bundles, name));
        data.SetDirectDependencies({bundle.needs.begin(), bundle.needs.end()});
        data.SetHash(HashOf(bytes));
        data.SetCRC(Engine::Crypto::Crc32(bytes));
        data.SetSize(std::int64_t(bytes.size()));
        return data;
    };
    std::vector<std::future<AssetBundleData>> packed;
    for (const auto& [name, bundle] : bundles) {
        packed.push_back(std::async(std::launch::async, pack, std::cref(name), std::cref(bundle)));
    }
    Engine::Json list = Engine::Json::array();
    // Taken in the order of the names, not in the order of finishing, or the database would differ
    // from build to build. get also passes on what pack has thrown.
    for (auto& data : packed) list.push_back(Engine::ToJson(data.get()));

    Engine::Json database{{"class", "AssetBundlesDatabase"},
                          {"version", 0},
                          {"mainBundleName", MainBundle},
                          {"assetBundlesLocalURISuffix", "Bundles"}};
    // The settings may replace the defaults above, but not the list of bundles or the version,
    // which are set afterwards.
    database.update(ServerSettings(folders));
    database["assetBundleDatas"] = std::move(list);
    const std::string shipped = Files::Join(content, "AssetBundlesDatabase.json");
    // The old version is read from the content folder, before the new text replaces it there.
    const std::int64_t version = VersionOf(database, Files::ReadText(shipped).value_or(""));
    database["version"] = version;
    const std::string text = Engine::WriteJson(database, 4);
    WriteIfChanged(shipped, text);
    WriteIfChanged(Files::Join(server, AssetBundleManager::ASSETBUNDLEDATABASE_JSON_FILENAME), text);
    WriteIfChanged(Files::Join(server, MainBundle),
                   Zip({{AssetBundleManagerUtils::ManifestName, text}}, Files::Join(server, "main.unfinished")));
    // Written last: when the new number appears, the bundles and the database it stands for are in
    // place.
    WriteIfChanged(Files::Join(server, AssetBundleManager::ASSETBUNDLEDATABASE_VERSION_JSON_FILENAME),
                   std::to_string(version));
}

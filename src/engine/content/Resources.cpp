/*
 * Indexes content files by path without ending and turns a path and a wanted class into a
 * template, a component on its root or an asset. A load looks into the cache first, then opens the
 * JSON or calls a registered loader. What comes from JSON is entered in the cache before its
 * members are read, so pieces can refer to each other in circles. Templates grow in stages: bases,
 * tree, members; one whose base is still unread waits in a list until that base is done. All of
 * this shares one store without a lock, so loads must not run at the same time.
 */
#include "engine/content/Resources.h"

#include <algorithm>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/content/ContentFile.h"
#include "engine/content/MadeAssets.h"
#include "engine/content/NodeGraph.h"
#include "engine/content/SceneFile.h"
#include "engine/content/TemplateReader.h"
#include "engine/objects/Copier.h"
#include "engine/objects/Life.h"
#include "engine/register/Register.h"
#include "engine/system/Archive.h"
#include "engine/system/Files.h"
#include "engine/system/Log.h"

REGISTER_CLASS(Engine::Object)
REGISTER_CLASS(Engine::SceneObject)
REGISTER_CLASS(Engine::Component)
REGISTER_CLASS(Engine::Asset)
REGISTER_CLASS(Engine::TextAsset)

namespace Engine {

// What was loaded and where it came from.
class ResourceStore {
public:
    // An entry comes into being as soon as some code indexes the map with its path, so its
    // existence alone doesn't mean that anything was loaded.
    struct Loaded {
        SceneObject* tree = nullptr;
        // The key is empty for an asset made from JSON, whatever class was asked for. A null value
        // records that a loader found nothing, and that loader isn't called again for the path
        // while the entry stands.
        std::map<std::string, Asset*> assets;  // by the name of the kind asked for
        bool missing = false;                  // no template of this name
        bool growing = false;                  // being put together right now
        bool unread = false;                   // it stands, but not all of its members are set
        bool broken = false;                   // no JSON at all; has been said
        bool endsWithScene = false;            // a graph, or what refers to one
    };

    std::vector<std::string> folders;
    // The files of all folders by their path without ending, then by ending.
    std::map<std::string, std::map<std::string, ContentFile>, std::less<>> files;
    // Nested loads add entries while outer ones hold references into this map. A std::map keeps
    // those references valid; a container that moves its elements would not.
    std::map<std::string, Loaded, std::less<>> loaded;
    std::vector<std::pair<const ClassInfo*, Resources::Loader>> loaders;
    std::vector<std::string> extending;  // templates that wait for those they extend
    // Templates that were made from others which were still unread.
    std::vector<std::pair<std::string, std::unique_ptr<TemplateReader>>> heirs;
    std::vector<std::function<void()>> releasers;
    int sceneBoundLoads = 0;  // how often something that ends with the scene was handed out

    // Asset lets this class alone write its path and name, so the functions below go through here.
    // A name that the loader has already set is kept.
    static void NameAsset(Asset* asset, const std::string& path) {
        asset->path = path;
        if (asset->name.empty()) asset->name = Files::NameOf(path);
    }
};

namespace {

ResourceStore& Store() {
    // Made at first use and never deleted, so static objects elsewhere can use it whatever the
    // order in which they are constructed and destroyed.
    static auto* store = new ResourceStore();
    return *store;
}

// The ending includes its dot, as AddFile stores it. Looking up with find leaves no empty entry
// behind, which Exists would count as content.
ContentFile FileWith(std::string_view path, std::string_view ending) {
    const auto found = Store().files.find(path);
    if (found == Store().files.end()) return {};
    const auto file = found->second.find(std::string(ending));
    return file == found->second.end() ? ContentFile() : file->second;
}

// The one that comes first wins.
void AddFile(std::string_view name, ContentFile file) {
    // "Fonts/Quicksand-Bold.ttf" is split into "Fonts/Quicksand-Bold" and ".ttf". A name without a
    // dot, or whose last dot belongs to a folder as in "v1.2/notes", is left out.
    const std::size_t dot = name.find_last_of('.');
    if (dot == std::string::npos || name.find('/', dot) != std::string::npos) return;
    // emplace keeps what is there, and it does so per ending: a later folder can't replace
    // "A.json" but can still add "A.png" beside it.
    Store().files[std::string(name.substr(0, dot))].emplace(name.substr(dot), std::move(file));
}

// What goes into bundles is found only when its bundle is open.
void AddFiles(const std::string& folder) {
    namespace fs = std::filesystem;
    const fs::path root(folder);
    std::error_code error;
    // With the error code, a folder that is missing or unreadable ends the walk instead of
    // throwing, and adds nothing.
    for (fs::recursive_directory_iterator file(root, error), end; !error && file != end; file.increment(error)) {
        // This holds for a folder directly below the root; one of the same name further down is
        // walked like any other.
        if (file.depth() == 0 && file->path().filename() == "Bundles") file.disable_recursion_pending();
        if (!file->is_regular_file(error)) continue;
        AddFile(file->path().lexically_relative(root).generic_string(), {file->path().string(), nullptr});
    }
}

// What was asked for before it came isn't missing any more.
void ForgetMissing() {
    // Entries that are marked broken go too, so their JSON is parsed again at the next request. A
    // growing one must stay, because LoadTemplate holds a reference to it.
    std::erase_if(Store().loaded, [](const auto& entry) {
        const ResourceStore::Loaded& one = entry.second;
        return !one.tree && !one.growing &&
               std::ranges::none_of(one.assets, [](const auto& asset) { return asset.second != nullptr; });
    });
}

// The pointers stay in the entry afterwards, so the caller has to erase it at once.
void Free(ResourceStore::Loaded& loaded) {
    if (loaded.tree) Life::FreeTemplate(loaded.tree);
    for (auto& [kind, asset] : loaded.assets) delete asset;
}

std::unique_ptr<TemplateReader> Open(std::string_view path) {
    const ContentFile file = FileWith(path, ".json");
    if (!file) return nullptr;
    // Broken JSON is parsed and reported once; later requests end here until the entry is erased.
    const auto known = Store().loaded.find(path);
    if (known != Store().loaded.end() && known->second.broken) return nullptr;
    const std::string name = std::string(path) + ".json";
    try {
        return std::make_unique<TemplateReader>(name, file.Read().value_or(""));
    } catch (const ContentError& error) {
        std::string what = error.what();  // "line 12: ..."
        if (what.rfind("line ", 0) == 0) what = what.substr(5);
        Log::Error(name + ":" + what);
        Store().loaded[std::string(path)].broken = true;
        return nullptr;
    }
}

// Watches one load: what is handed something that ends with the scene while it is read ends with the scene too.
class SceneBoundLoad {
public:
    explicit SceneBoundLoad(std::string_view path) : path(path) {}
    // If the counter moved since the start, something nested ends with the scene, and so does
    // this. It then counts itself for the load around it: a template starts at 4, a graph it
    // refers to raises the counter to 5, the template sees 5 instead of 4, is marked and raises it
    // to 6.
    ~SceneBoundLoad() {
        const auto loaded = Store().loaded.find(path);
        if (loaded == Store().loaded.end()) return;
        loaded->second.endsWithScene |= Store().sceneBoundLoads != before;
        Store().sceneBoundLoads += loaded->second.endsWithScene;
    }

private:
    // A view, so the caller's path has to outlive the watch.
    std::string_view path;
    int before = Store().sceneBoundLoads;
};

// Before a template grows, so that those it extends may refer to it. A true circle shows when it grows.
void LoadBases(const std::string& path, const TemplateReader& reader) {
    // The list works as a stack of the templates whose bases are being loaded. A path already on
    // it is passed over, which ends the recursion when templates extend each other.
    std::vector<std::string>& extending = Store().extending;
    if (std::ranges::count(extending, path)) return;
    extending.push_back(path);
    for (const std::string& base : reader.Bases()) {
        if (!std::ranges::count(extending, base)) LoadTemplate(base);
    }
    extending.pop_back();
}

bool HasUnreadBase(const TemplateReader& reader) {
    // A base that couldn't be loaded has no unread mark and so holds nobody up.
    return std::ranges::any_of(reader.Bases(), [](const std::string& base) { return Store().loaded[base].unread; });
}

// Then those that have waited for it take over its members, and read their own.
void ReadTemplateMembers(const std::string& path, TemplateReader& reader) {
    ResourceStore& store = Store();
    {
        // The block ends the watch before the heirs are served, since its destructor sets the mark
        // that they take over below.
        const SceneBoundLoad watch(path);
        auto extending = std::exchange(store.extending, {});  // what it refers to, it doesn't extend
        reader.ReadMembers();
        store.extending = std::move(extending);
    }
    store.loaded[path].unread = false;
    const auto canGoOn = [](const auto& heir) { return !HasUnreadBase(*heir.second); };
    // The search starts anew each time and the heir leaves the list before it is read, because the
    // recursion takes other heirs from the same list.
    for (auto heir = std::ranges::find_if(store.heirs, canGoOn); heir != store.heirs.end();
         heir = std::ranges::find_if(store.heirs, canGoOn)) {
        const auto [heirPath, heirReader] = std::move(*heir);
        store.heirs.erase(heir);
        store.loaded[heirPath].endsWithScene |= store.loaded[path].endsWithScene;
        // The heir's copy was made when the base had no members yet. If the base sets a size of 3,
        // this brings the 3 over; the heir's own JSON is read after it and can still change it.
        heirReader->InheritAgain();
        ReadTemplateMembers(heirPath, *heirReader);
    }
}

Object* ReadText(const std::string& path) {
    const auto found = Store().files.find(path);
    if (found == Store().files.end()) return nullptr;
    auto* asset = static_cast<TextAsset*>(ClassOf<TextAsset>().CreateObject());
    // With several endings the first in sort order is read, ".csv" before ".txt". A file that
    // can't be read gives an asset with empty text, not null.
    asset->text = found->second.begin()->second.Read().value_or("");
    return asset;
}

Resources::Loader LoaderOf(const ClassInfo& type) {
    // The first loader added for the type or one of its bases wins, so the order of AddLoader
    // calls matters. Null means that the asset is written as JSON; a class derived from TextAsset
    // ends there too, unless a loader takes it.
    for (const auto& [loaded, loader] : Store().loaders) {
        if (type.IsA(*loaded)) return loader;
    }
    return &type == ClassSlot<TextAsset>::info ? &ReadText : nullptr;
}

}  // namespace

bool Resources::IsSafePath(std::string_view path) {
    return Files::StaysInside(path);
}

void Resources::SetFolders(const std::vector<std::string>& folders) {
    // The index starts anew, including files of archives, while loaded content stays in the cache.
    Store().files.clear();
    for (const std::string& folder : folders) AddFiles(folder);
    Store().folders = folders;
}

void Resources::AddFolder(const std::string& folder) {
    // Its files come after those already indexed. Folders() doesn't name it, as that gives back
    // what SetFolders was handed.
    AddFiles(folder);
    ForgetMissing();
}

void Resources::AddArchive(const std::shared_ptr<const Archive>& archive) {
    // The archive's own path goes in front of the name; ContentFile::Read cuts it off again and
    // RemoveFolder can match it. The shared pointer keeps the archive alive as long as one of its
    // files is indexed.
    for (const auto& [name, place] : archive->Files()) AddFile(name, {Files::Join(archive->Path(), name), archive});
    ForgetMissing();
}

void Resources::RemoveFolder(const std::string& folder, bool freeLoaded) {
    // The slash keeps "mods/a" from matching "mods/ab/x.json".
    const std::string inside = folder + "/";
    for (auto file = Store().files.begin(); file != Store().files.end();) {
        const std::size_t count =
            std::erase_if(file->second, [&](const auto& one) { return one.second.path.starts_with(inside); });
        // One removed file is enough to free what was loaded from its path, even when files with
        // other endings remain. Pointers to it that were handed out are invalid from then on.
        if (const auto found = Store().loaded.find(file->first); freeLoaded && count && found != Store().loaded.end()) {
            Free(found->second);
            Store().loaded.erase(found);
        }
        file = file->second.empty() ? Store().files.erase(file) : std::next(file);
    }
}

std::vector<std::string> Resources::ShippedFolders() {
    // Beside the program; tests stand one folder deeper.
    namespace fs = std::filesystem;
    std::error_code error;
    const fs::path program = fs::read_symlink("/proc/self/exe", error).parent_path();
    // For /opt/game/bin/run, /opt/game/bin is tried before /opt/game. The presence of "assets"
    // decides; "generated" is listed even if it doesn't exist, which AddFiles tolerates.
    for (const fs::path& folder : {program, program.parent_path()}) {
        if (fs::exists(folder / "assets", error))
            return {(folder / "generated").string(), (folder / "assets").string()};
    }
    return {};
}

const std::vector<std::string>& Resources::Folders() {
    return Store().folders;
}

ContentFile ContentFile::Find(std::string_view path) {
    const std::size_t dot = path.find_last_of('.');
    if (dot == std::string_view::npos || !Resources::IsSafePath(path)) return {};
    return FileWith(path.substr(0, dot), path.substr(dot));
}

std::optional<std::string> ContentFile::Read() const {
    // For an archive "dlc.pak" the path "dlc.pak/Fonts/A.ttf" is cut after 7 + 1 characters, which
    // leaves "Fonts/A.ttf".
    return archive ? archive->Read(path.substr(archive->Path().size() + 1)) : Files::ReadText(path);
}

std::string Resources::FileOf(std::string_view path) {
    const ContentFile file = ContentFile::Find(path);
    // A file inside an archive has no place of its own on the disk, so it counts as none here;
    // ContentFile::Read can still get it.
    return file.archive ? std::string() : file.path;
}

bool Resources::Exists(std::string_view path) {
    return Store().files.count(std::string(path)) > 0;
}

std::vector<std::string> Resources::List(std::string_view folder) {
    std::string prefix(folder);
    // "Popups" becomes "Popups/", so that "PopupsOld/A" isn't listed. As the map is sorted, all
    // matches stand together from lower_bound on and the first other path ends the loop. An empty
    // folder lists everything.
    if (!prefix.empty() && prefix.back() != '/') prefix += '/';
    std::vector<std::string> paths;
    for (auto file = Store().files.lower_bound(prefix); file != Store().files.end(); ++file) {
        if (file->first.compare(0, prefix.size(), prefix) != 0) break;
        paths.push_back(file->first);
    }
    return paths;
}

void Resources::AddLoader(const ClassInfo& type, Loader loader) {
    Store().loaders.emplace_back(&type, loader);
}

SceneObject* LoadTemplate(std::string_view path) {
    // Stands before the look into the cache, so that a template which is already there also marks
    // whoever is handed it.
    const SceneBoundLoad watch(path);
    ResourceStore& store = Store();
    auto found = store.loaded.find(path);
    if (found != store.loaded.end() && (found->second.tree || found->second.missing)) return found->second.tree;
    // A template that extends itself gives "A > A". It is thrown rather than returned as null so
    // that Build can log it with the line of the object that extends.
    if (found != store.loaded.end() && found->second.growing) {
        std::string circle;
        for (const std::string& one : store.extending) {
            if (store.loaded[one].growing && !circle.ends_with(one + " > ")) circle += one + " > ";
        }
        throw ContentError("templates extend each other in a circle: " + circle + std::string(path));
    }
    if (!Resources::IsSafePath(path)) {
        Log::Error("\"" + std::string(path) + "\" is no path inside the content");
        return nullptr;
    }
    auto reader = Open(path);
    if (reader) LoadBases(std::string(path), *reader);
    ResourceStore::Loaded& loaded = store.loaded[std::string(path)];
    if (loaded.tree) return loaded.tree;  // one of its bases has referred to it
    // JSON that describes an asset is no template either; LoadObject then tries it as an asset if
    // any Object will do.
    if (!reader || reader->IsAsset()) {
        loaded.missing = true;
        return nullptr;
    }
    loaded.growing = true;
    store.extending.emplace_back(path);
    SceneObject* tree = reader->MakeTree();
    store.extending.pop_back();
    loaded.growing = false;
    Life::MakeTemplate(tree);
    // Entered before the members are read, so that they can refer back to this tree.
    loaded.tree = tree;
    loaded.unread = true;
    // Happens when the members of a base refer to a template that extends it. The tree is handed
    // out at once, and ReadTemplateMembers sets its members when the base is done.
    if (HasUnreadBase(*reader)) {
        store.heirs.emplace_back(path, std::move(reader));
    } else {
        ReadTemplateMembers(std::string(path), *reader);
    }
    return tree;
}

Object* LoadObject(std::string_view path, const ClassInfo& type) {
    if (path.empty()) return nullptr;
    if (!Resources::IsSafePath(path)) {
        Log::Error("\"" + std::string(path) + "\" is no path inside the content");
        return nullptr;
    }
    if (&type == ClassSlot<SceneObject>::info || &type == ClassSlot<Object>::info) {
        SceneObject* tree = LoadTemplate(path);
        return tree || &type == ClassSlot<SceneObject>::info ? tree : LoadObject(path, ClassOf<Asset>());
    }
    if (type.IsA(ClassOf<Component>())) {
        const SceneObject* tree = LoadTemplate(path);
        if (!tree) return nullptr;
        for (Component* component : tree->Components()) {
            if (component->Class().IsA(type)) return component;
        }
        return nullptr;
    }

    // Any asset may also be of a kind that has files of its own.
    if (&type == ClassSlot<Asset>::info && !FileWith(path, ".json")) {
        for (const auto& [kind, loader] : Store().loaders) {
            if (Object* found = LoadObject(path, *kind)) return found;
        }
    }

    const SceneBoundLoad watch(path);
    const Resources::Loader loader = LoaderOf(type);
    // JSON assets share the empty key, so asking by a base class and by the exact class gives the
    // same object.
    const std::string kind = loader ? type.name : "";
    {
        auto& assets = Store().loaded[std::string(path)].assets;
        if (const auto known = assets.find(kind); known != assets.end()) {
            // If the known asset is of another class, the answer is null, not a second object from
            // the same file.
            return known->second && known->second->Class().IsA(type) ? known->second : nullptr;
        }
    }
    if (loader) {
        auto* asset = static_cast<Asset*>(loader(std::string(path)));
        if (asset) {
            ResourceStore::NameAsset(asset, std::string(path));
            Guarded(asset, [&] { asset->OnEnable(); });
        }
        Store().loaded[std::string(path)].assets[kind] = asset;
        return asset;
    }
    const auto reader = Open(path);
    if (!reader || !reader->IsAsset()) return nullptr;
    auto* asset = static_cast<Asset*>(reader->MakeAsset(type));
    // Nothing is entered when the class isn't the wanted one, so a later request for the right
    // class still succeeds.
    if (!asset) return nullptr;
    ResourceStore::NameAsset(asset, std::string(path));
    // Known before its members are read: assets may refer to each other in circles.
    ResourceStore::Loaded& loaded = Store().loaded[std::string(path)];
    loaded.assets[kind] = asset;
    loaded.endsWithScene = dynamic_cast<NodeGraph*>(asset) != nullptr;
    reader->ReadMembers();
    // In a circle of A and B, B is handed A while A is still being read, and B's OnEnable runs
    // before A's.
    Guarded(asset, [&] { asset->OnEnable(); });
    return asset;
}

Object* CreateAssetObject(const ClassInfo& type) {
    auto* asset = static_cast<Asset*>(type.CreateObject());
    if (!asset) return nullptr;
    MadeAssets::Add(asset);
    Guarded(asset, [&] { asset->OnEnable(); });
    return asset;
}

Object* CopyAsset(const Asset* source) {
    if (!source) return nullptr;
    const ClassInfo& type = source->Class();
    auto* copy = static_cast<Asset*>(type.CreateObject());
    if (!copy) return nullptr;
    MadeAssets::Add(copy);
    copy->SetName(source->Name());
    // Comes before OnEnable, which expects the members to be set.
    Copier::CopyAlone(source, copy, type);
    Guarded(copy, [&] { copy->OnEnable(); });
    return copy;
}

bool CanReadScene(const std::string& name) {
    if (!Resources::IsSafePath(name) || !FileWith("Scenes/" + name, ".json")) {
        Log::Error("There is no scene \"" + name + "\"");
        return false;
    }
    // Parses the file without making objects, so a caller can find out whether a scene is usable
    // before giving up the present one.
    const auto reader = Open("Scenes/" + name);
    return reader && reader->CheckIsScene();
}

bool ReadScene(const std::string& name, std::vector<SceneObject*>& roots) {
    const auto reader = Open("Scenes/" + name);
    if (!reader || !reader->CheckIsScene()) return false;
    // A scene isn't entered in the cache, so each call makes new objects. The list is filled
    // before the members are read.
    roots = reader->MakeScene();
    reader->ReadMembers();
    return true;
}

void FreeContentOfScene() {
    MadeAssets::FreeThoseOfScene();
    for (auto one = Store().loaded.begin(); one != Store().loaded.end();) {
        // Graphs and whatever refers to them go together, or a template that stays would point to
        // a freed graph. Free leaves the mark as it is, so the next line can still ask for it.
        if (one->second.endsWithScene) Free(one->second);
        one = one->second.endsWithScene ? Store().loaded.erase(one) : std::next(one);
    }
}

void Resources::ReleaseUnused() {
    for (const auto& releaser : Store().releasers) releaser();
}
void Resources::AddReleaser(std::function<void()> releaser) {
    Store().releasers.push_back(std::move(releaser));
}

namespace {
// Tests begin with content as it was authored.
const Game::Reset forgetsContent([] {
    for (auto& [path, one] : Store().loaded) Free(one);
    Store().loaded.clear();
    // Waiting readers point into the trees just freed, so they must go as well. The indexed files,
    // folders and loaders stay.
    Store().heirs.clear();
});
}  // namespace

}  // namespace Engine

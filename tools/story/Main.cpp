// story ASSETS GENERATED DRAWN OUTPUT: turns the scripts of ASSETS/Story into OUTPUT/texts.csv and into files below
// OUTPUT/Bundles, which is laid out like ASSETS/Bundles. GENERATED and DRAWN hold the atlases of both.
#include <algorithm>
#include <filesystem>
#include <iostream>
#include <set>

#include "engine/content/Resources.h"
#include "engine/register/JsonText.h"
#include "engine/system/Files.h"
#include "story/StoryCompiler.h"

namespace Files = Engine::Files;

namespace {

// "packedinbuild/chapter1", by the bundle's own name.
std::map<std::string, std::string> ListBundles(const std::string& folder) {
    std::map<std::string, std::string> bundles;
    for (const std::string& group : Files::List(folder)) {
        if (!Files::FolderExists(Files::Join(folder, group))) continue;
        for (const std::string& name : Files::List(Files::Join(folder, group))) bundles[name] = group + "/" + name;
    }
    return bundles;
}

void Write(const std::string& file, const std::string& text) {
    if (!Files::Write(file, text)) throw std::runtime_error(file + " can't be written");
}

// Whether a folder holds these files, by their paths, and no others.
bool Holds(const std::string& folder, const std::map<std::string, std::string>& files) {
    std::size_t count = 0;
    if (!Files::FolderExists(folder)) return false;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) count += entry.is_regular_file();
    return count == files.size() &&
           std::ranges::all_of(files, [](const auto& file) { return Files::ReadBytes(file.first) == file.second; });
}

}  // namespace

int main(int count, char** arguments) try {
    if (count != 5) {
        std::cerr << "usage: story ASSETS GENERATED DRAWN OUTPUT\n";
        return 2;
    }
    const std::string assets = arguments[1], drawn = arguments[3], folder = arguments[4];
    Files::SetDataFolder(folder + "/Player");  // validating reads the tuning, which keeps files of its own
    const auto bundles = ListBundles(assets + "/Bundles");
    std::vector<std::string> content{arguments[2], assets};
    for (const auto& [name, bundle] : bundles) {
        content.push_back(assets + "/Bundles/" + bundle);
        content.push_back(drawn + "/" + bundle);
    }
    Engine::Resources::SetFolders(content);
    const Story::Output output = Story::Compile();

    const auto folderOf = [&](const std::string& name) {
        return folder + "/Bundles/" + (bundles.contains(name) ? bundles.at(name) : "packedinbuild/" + name);
    };
    std::map<std::string, std::string> files;
    std::set<std::string> written;
    for (const auto& [path, file] : output.files) {
        files[folderOf(file.bundle) + "/" + path + ".json"] = Engine::WriteJson(file.content, 1);
        written.insert(folderOf(file.bundle));
    }
    // The game's own table has them all. Each bundle has its own too, for players whose game is older than the bundle.
    const std::string header = "KEY,ENGLISH\n";
    std::string table = header;
    std::map<std::string, std::string> tables;
    for (const auto& [key, text] : output.texts) {
        const std::string row = key + ",\"" + text.english + "\"\n";
        table += row;
        tables.try_emplace(text.bundle, header).first->second += row;
    }
    for (const auto& [bundle, own] : tables) files[folderOf(bundle) + "/Texts/" + bundle + ".csv"] = own;

    // The table is written last and only when something is new: by its date the build tells whether to pack all anew.
    const std::string tableFile = folder + "/texts.csv";
    const bool isSame = Files::ReadText(tableFile) == table && Holds(folder + "/Bundles", files);
    if (!isSame) {
        Files::Delete(folder);
        for (const auto& [file, content] : files) Write(file, content);
    }
    for (const std::string& bundle : written) Engine::Resources::AddFolder(bundle);
    Story::Validate(output);
    if (!isSame) Write(tableFile, table);
    return 0;
} catch (const std::exception& fault) {
    std::cerr << fault.what() << "\n";
    return 1;
}

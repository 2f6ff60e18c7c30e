/*
 * Answers questions about layer names and their indices from Layers.json. The file is read on the
 * first question and kept in one shared record until the game's reset empties it; the next
 * question then reads it anew. Both lists have at least one entry after reading, even if the file
 * is missing or broken.
 */
#include "engine/drawing/Layers.h"

#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>

#include "engine/Game.h"
#include "engine/content/Resources.h"
#include "engine/register/JsonText.h"
#include "engine/system/Log.h"

namespace Engine {
namespace {

struct Names {
    bool read = false;
    std::vector<std::vector<std::string>> layers;  // each with all names that it goes by
    std::vector<std::string> sortingLayers;
};
Names names;
const Game::Reset forgetsLayers([] { names = {}; });

const Names& Read() {
    if (names.read) return names;
    // Set before parsing, so that a broken file is reported once and not at every question.
    names.read = true;
    if (const std::string file = Resources::FileOf("Layers.json"); !file.empty()) {
        try {
            std::stringstream text;
            text << std::ifstream(file).rdbuf();
            const Json json = ParseJson(text.str());
            for (const Json& layer : json.value("layers", Json::array())) {
                // A single name becomes a list of one, so lookups need not tell the two forms
                // apart.
                names.layers.push_back(layer.is_array() ? layer.get<std::vector<std::string>>()
                                                        : std::vector{layer.get<std::string>()});
            }
            names.sortingLayers = json.value("sortingLayers", std::vector<std::string>());
        } catch (const std::exception& error) {
            Log::Error(file + ": " + error.what());
        }
    }
    // After an error halfway, the layers read until then remain; the default fills only a list
    // that is empty.
    if (names.layers.empty()) names.layers = {{"Default"}};
    if (names.sortingLayers.empty()) names.sortingLayers = {"Default"};
    if (names.layers.size() > 31) {
        Log::Error("Layers.json: more than 31 layers");
        names.layers.resize(31);
    }
    return names;
}

int IndexIn(const std::vector<std::string>& list, std::string_view name) {
    const auto found = std::find(list.begin(), list.end(), name);
    return found == list.end() ? -1 : int(found - list.begin());
}

}  // namespace

int LayerIndex(std::string_view name) {
    const auto& layers = Read().layers;
    // The first layer with the name wins if several have it. Of ["Default", ["BoardTile",
    // "Tile"]], "Tile" gives 1, and LayerName(1) gives back "BoardTile".
    for (std::size_t i = 0; i < layers.size(); i++) {
        if (IndexIn(layers[i], name) >= 0) return int(i);
    }
    return -1;
}

std::string LayerName(int index) {
    const auto& layers = Read().layers;
    return index >= 0 && index < int(layers.size()) && !layers[index].empty() ? layers[index].front() : std::string();
}

int SortingLayerIndex(std::string_view name) {
    return IndexIn(Read().sortingLayers, name);
}
const std::vector<std::string>& SortingLayers() {
    return Read().sortingLayers;
}

}  // namespace Engine

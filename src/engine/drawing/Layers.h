#pragma once

#include <string>
#include <string_view>
#include <vector>

// The names of layers, from assets/Layers.json. A layer that goes by several names is a list of them:
// {"layers": ["Default", ["BoardTile", "Tile"], "UI"], "sortingLayers": ["Background", "Default"]}
namespace Engine {

// A scene object's layer decides which cameras see it and which input reaches it. -1 when unknown.
int LayerIndex(std::string_view name);
std::string LayerName(int index);

// A picture's sorting layer decides what it is drawn over: later ones are in front. -1 when unknown.
int SortingLayerIndex(std::string_view name);
const std::vector<std::string>& SortingLayers();

}  // namespace Engine

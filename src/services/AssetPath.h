#pragma once

#include <string>
#include <string_view>

#include "engine/content/Resources.h"

// Board data names its views and effects by the path of the file in the authoring project, which has a folder
// "Resources" somewhere in it: "Assets/Art/Resources/Views/Tile.json" is the content "Views/Tile".
class AssetPath {
public:
    static constexpr std::string_view RESOURCES_FOLDER_NAME = "/Resources/";
    static constexpr std::string_view ASSETS_FOLDER_NAME = "Assets/";

    // Empty when the path leads to no resource.
    static std::string ConvertToResourcesPath(std::string_view projectPath);

    // T is a template (SceneObject), a component on a template's root, or an asset. An empty path gives none, without a
    // message.
    template <class T>
    static T* Load(std::string_view projectPath) {
        const std::string path = PathToLoad(projectPath);
        return path.empty() ? nullptr : Engine::Load<T>(path);
    }

private:
    static std::string PathToLoad(std::string_view projectPath);
};

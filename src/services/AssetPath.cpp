/*
 * Turns project paths into resource paths by cutting away everything through the first
 * "/Resources/" and the extension, and logs a path that is not empty but gives no result.
 */
#include "services/AssetPath.h"

#include "engine/system/Log.h"

std::string AssetPath::ConvertToResourcesPath(std::string_view projectPath) {
    const std::size_t folder = projectPath.find(RESOURCES_FOLDER_NAME);
    if (folder == std::string_view::npos) return {};
    const std::string_view resource = projectPath.substr(folder + RESOURCES_FOLDER_NAME.size());
    // Without a dot, rfind gives npos and the whole rest is kept.
    return std::string(resource.substr(0, resource.rfind('.')));
}

std::string AssetPath::PathToLoad(std::string_view projectPath) {
    if (projectPath.empty()) return {};
    std::string path = ConvertToResourcesPath(projectPath);
    if (path.empty()) {
        Engine::Log::Error("[AssetPathConvert] Asset loading failed. Not found " + std::string(projectPath));
    }
    return path;
}

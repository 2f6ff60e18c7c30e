/*
 * Builds paths with std::filesystem and passes the results through SanitizePath, so that
 * separators come out as "/" on any platform.
 */
#include "core/PathUtils.h"

#include <algorithm>
#include <filesystem>

namespace Gemvale::Core::Utils::PathUtils {

std::string Combine(std::string_view path1, std::string_view path2) {
    return SanitizePath((std::filesystem::path(path1) / path2).string());
}

std::string Combine(const std::vector<std::string>& paths) {
    std::string joined;
    // Joining onto the empty start yields the first path itself, with no separator in front.
    for (const std::string& path : paths) joined = Combine(joined, path);
    return joined;
}

std::string SanitizePath(std::string_view path, bool removeLastSeparator, bool removeFirstSeparator) {
    std::string clean(path);
    // Runs before the trimming, so that a "\" at either end is trimmed too. At most one separator
    // goes per end: "a//" becomes "a/".
    std::replace(clean.begin(), clean.end(), '\\', '/');
    if (removeLastSeparator && clean.ends_with('/')) clean.pop_back();
    if (removeFirstSeparator && clean.starts_with('/')) clean.erase(0, 1);
    return clean;
}

std::string GetFullDirectoryName(std::string_view path) {
    return SanitizePath(std::filesystem::absolute(std::filesystem::path(path).parent_path()).string());
}

}  // namespace Gemvale::Core::Utils::PathUtils

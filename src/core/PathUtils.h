#pragma once

#include <string>
#include <string_view>
#include <vector>

// Joins and tidies the paths of content and files, which are written with "/" everywhere.
namespace Gemvale::Core::Utils::PathUtils {

// An absolute second part stands alone; the content store then refuses it.
std::string Combine(std::string_view path1, std::string_view path2);
std::string Combine(const std::vector<std::string>& paths);
std::string SanitizePath(std::string_view path, bool removeLastSeparator = false, bool removeFirstSeparator = false);
// The absolute form of the folder part.
std::string GetFullDirectoryName(std::string_view path);

}  // namespace Gemvale::Core::Utils::PathUtils

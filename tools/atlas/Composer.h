#pragma once

#include <filesystem>
#include <set>
#include <string>

namespace Atlas {

// A picture with everything in it that it borrows from others by <use href="Folder/Other.svg#Part">. Borrowed as
// "Folder/Other.svg?Eyes=EyesShut#Part", the part has its eyes shut.
struct Composed {
    std::string svg;
    std::set<std::filesystem::path> borrowed;  // the other files, also those that they borrow from
};

// Other files are named by their path in the assets or in any bundle. Throws a std::runtime_error when one is missing.
Composed Compose(const std::filesystem::path& file, const std::filesystem::path& assets);

}  // namespace Atlas

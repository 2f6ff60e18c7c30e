#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The player's files and the ones that come with the game. Paths are written with "/"; the bytes of a file are kept in
// a std::string. What fails is logged with the path and answered with false or nothing; nothing here throws.
namespace Engine::Files {

// Where the player's progress lives, and what may be thrown away. At first these are the folders that the desktop
// keeps for such files, under the program's name.
const std::string& PersistentFolder();
const std::string& CacheFolder();
void SetDataFolder(std::string folder);  // the cache then lies inside it

// The files that come with the game and are never written to.
const std::string& ShippedFolder();
void SetShippedFolder(std::string folder);
bool IsShipped(const std::string& path);

// A name from outside that can be joined to a folder without leaving it: no absolute name, no empty, "." or ".."
// segment.
bool StaysInside(std::string_view name);

std::string Join(std::string_view folder, std::string_view name);
std::string FolderOf(std::string_view path);
std::string NameOf(std::string_view path);

bool Exists(const std::string& path);
bool FolderExists(const std::string& path);
std::vector<std::string> List(const std::string& folder);            // names of files and folders, sorted
std::optional<std::int64_t> LastWriteTime(const std::string& path);  // UTC, in the clock's ticks
std::int64_t FreeSpace(const std::string& folder);

// A text is UTF-8; a mark at its start is skipped. A missing file gives nothing, without a message.
std::optional<std::string> ReadText(const std::string& path);
std::optional<std::string> ReadBytes(const std::string& path);

// Makes missing folders. The file is replaced as a whole: after a crash it holds the old content or the new one.
bool Write(const std::string& path, std::string_view content);
bool Append(const std::string& path, std::string_view content);

bool MakeFolder(const std::string& folder);
bool Delete(const std::string& path);  // a folder with all that is in it; true when nothing is left there
bool Rename(const std::string& from, const std::string& to);  // replaces what is there
bool Touch(const std::string& path);                          // a file or a folder is written "now", as the clock says

// Gives a file a second name, without a copy, in the place of what is there. False, without a message, where the disk
// can't do that.
bool Link(const std::string& file, const std::string& name);
bool IsSame(const std::string& one, const std::string& other);  // two names of one file

// Keeps a file that can't be read under a free name beside the old one, which it gives, so that a new one can be begun.
std::optional<std::string> SetAside(const std::string& path);

// Unpacks a zip archive. One with an entry that would leave the folder is refused as a whole.
bool Unzip(const std::string& archive, const std::string& folder);

}  // namespace Engine::Files

/*
 * Reads, writes and arranges files through POSIX calls where flushing, dates or hard links matter,
 * and through std::filesystem with error codes elsewhere. The folder getters and setters share one
 * record, worked out at first use from the environment and the program's own path. Whole-file
 * writes and links first go to a ".new" name beside the target, and Rename then puts that in place
 * and flushes the folder. Written files are dated by the game's clock instead of the system's.
 */
#include "engine/system/Files.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>

#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/system/Clock.h"
#include "engine/system/Log.h"

namespace Engine::Files {
namespace {

namespace fs = std::filesystem;

struct Folders {
    std::string persistent;
    std::string cache;
    std::string shipped;
};

std::string HomeFolder() {
    // An empty HOME counts as unset. The user database comes next, and it may know no such user or
    // no folder for him, which leaves "/tmp".
    if (const char* home = std::getenv("HOME"); home && *home) return home;
    const passwd* user = getpwuid(getuid());
    return user && *user->pw_dir ? user->pw_dir : "/tmp";
}

// With the usual part ".cache", the program "game" and HOME=/home/me this gives
// /home/me/.cache/game, unless the variable holds an absolute path, which then replaces
// /home/me/.cache.
std::string DesktopFolder(const char* variable, const char* usual, const std::string& program) {
    const char* folder = std::getenv(variable);
    if (folder && *folder == '/') return Join(folder, program);  // a relative one is to be ignored
    return Join(Join(HomeFolder(), usual), program);
}

Folders& Current() {
    // Built once and never freed, so the references handed out stay valid even while static
    // objects are being destroyed.
    static auto* const folders = [] {
        std::error_code error;
        const std::string program = fs::read_symlink("/proc/self/exe", error).string();
        const std::string name = error ? "game" : NameOf(program);
        const std::string beside = Join(FolderOf(program), "generated");
        // For /opt/game/tests/run the first choice is /opt/game/tests/generated and this one is
        // /opt/game/generated. It is also what remains when neither exists.
        const std::string above =
            Join(FolderOf(FolderOf(program)), "generated");  // for tests, which stand one folder deeper
        return new Folders{DesktopFolder("XDG_DATA_HOME", ".local/share", name),
                           DesktopFolder("XDG_CACHE_HOME", ".cache", name), FolderExists(beside) ? beside : above};
    }();
    return *folders;
}

// The answer is false in each case, so that a caller can log and return in one statement.
bool Failed(const char* what, const std::string& path, const std::string& why) {
    Log::Error(std::string("Can't ") + what + " \"" + path + "\": " + why);
    return false;
}

// Takes the reason from errno, so it must come before any other call that could change errno.
bool Failed(const char* what, const std::string& path) {
    return Failed(what, path, std::strerror(errno));
}

// The game's clock can be set, and the age of a file is compared with it.
bool Stamp(int file) {
    const std::int64_t unixTicks = Clock::Utc() - Clock::UnixEpoch;
    // A tick is 100 nanoseconds: a remainder of 2,500,000 ticks becomes 250,000,000 ns.
    const timespec now{static_cast<time_t>(unixTicks / Clock::TicksPerSecond),
                       static_cast<long>(unixTicks % Clock::TicksPerSecond * 100)};
    const timespec times[] = {now, now};
    return futimens(file, times) == 0;
}

// Flushing a folder makes the new name of a file in it last.
void FlushFolder(const std::string& folder) {
    // A folder can be opened only for reading, which is enough for fsync. Failure is ignored here,
    // as the rename has already happened.
    const int handle = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0) return;
    fsync(handle);
    close(handle);
}

// One write may take only a part of the content, so the loop goes on with the rest; a call broken
// off by a signal is repeated. On false, errno still holds the reason.
bool WriteAll(int file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) return false;
        content.remove_prefix(static_cast<std::size_t>(written));
    }
    return true;
}

bool WriteWith(const std::string& path, std::string_view content, int flags, bool flush) {
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | flags, 0644);
    if (file < 0) return Failed("write", path);
    // The order matters: writing sets the file's date by the system clock, so the stamp must
    // follow it, and the flush comes last to take in both.
    const bool written = WriteAll(file, content) && Stamp(file) && (!flush || fsync(file) == 0);
    // Kept because close may overwrite errno. Close runs whether or not the writing succeeded, and
    // its own failure also counts, since some errors are reported only then.
    const int error = errno;
    if (close(file) == 0 && written) return true;
    return Failed("write", path, std::strerror(written ? errno : error));
}

}  // namespace

const std::string& PersistentFolder() {
    return Current().persistent;
}
const std::string& CacheFolder() {
    return Current().cache;
}

void SetDataFolder(std::string folder) {
    // Must come first, as the next line moves the string away.
    Current().cache = Join(folder, "cache");
    Current().persistent = std::move(folder);
}

const std::string& ShippedFolder() {
    return Current().shipped;
}
void SetShippedFolder(std::string folder) {
    Current().shipped = std::move(folder);
}

// Both paths are resolved through links before they are compared. The shipped folder has to exist,
// or the answer is false; the path itself need not. The comparison goes segment by segment, so
// /opt/generated2 isn't inside /opt/generated, while the folder itself counts as shipped.
bool IsShipped(const std::string& path) {
    std::error_code error;
    const fs::path folder = fs::canonical(ShippedFolder(), error);
    if (error) return false;
    const fs::path real = fs::weakly_canonical(path, error);
    return !error && std::ranges::mismatch(folder, real).in1 == folder.end();
}

bool StaysInside(std::string_view name) {
    // The length is given because the set contains a zero byte, at which a plain literal would
    // end.
    if (name.find_first_of(std::string_view("\\:\0", 3)) != std::string_view::npos) return false;
    while (true) {
        const std::size_t slash = name.find('/');
        const std::string_view segment = name.substr(0, slash);
        // The empty segment covers several cases: an empty name, "/a", "a//b" and "a/".
        if (segment.empty() || segment == "." || segment == "..") return false;
        if (slash == std::string_view::npos) return true;
        name.remove_prefix(slash + 1);
    }
}

// Adds a slash only between two parts that need one: "a" and "b" give "a/b", "a/" and "b" the
// same, and an empty folder or name leaves the other part as it is.
std::string Join(std::string_view folder, std::string_view name) {
    std::string path(folder);
    if (!path.empty() && path.back() != '/' && !name.empty()) path += '/';
    return path.append(name);
}

std::string FolderOf(std::string_view path) {
    const std::size_t slash = path.rfind('/');
    if (slash == std::string_view::npos) return {};
    // Keeps at least one character, so that the folder of "/a" is "/" and not the empty text,
    // which stands for a path without a folder.
    return std::string(path.substr(0, std::max<std::size_t>(slash, 1)));
}

std::string NameOf(std::string_view path) {
    // Without a slash, rfind gives npos, and adding 1 wraps it to 0: the whole path is the name.
    return std::string(path.substr(path.rfind('/') + 1));
}

bool Exists(const std::string& path) {
    std::error_code error;
    return fs::exists(path, error);
}

bool FolderExists(const std::string& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}

std::vector<std::string> List(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code error;
    // A folder that is missing or can't be read gives an empty list; an error on the way ends it
    // early, without a message.
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        names.push_back(entry->path().filename().string());
    }
    std::ranges::sort(names);
    return names;
}

std::optional<std::int64_t> LastWriteTime(const std::string& path) {
    struct stat status;
    if (stat(path.c_str(), &status) != 0) return std::nullopt;
    return Clock::UnixEpoch + status.st_mtim.tv_sec * Clock::TicksPerSecond + status.st_mtim.tv_nsec / 100;
}

std::int64_t FreeSpace(const std::string& folder) {
    // The folder itself may not have been made yet.
    for (fs::path path = fs::path(folder).lexically_normal();; path = path.parent_path()) {
        std::error_code error;
        const fs::space_info space = fs::space(path.empty() ? "." : path, error);
        if (!error) return static_cast<std::int64_t>(space.available);
        if (path.empty() || path == path.parent_path()) return 0;
    }
}

std::optional<std::string> ReadBytes(const std::string& path) {
    // A folder can be opened like a file on Linux and fails only when read, which would be logged
    // as an error.
    if (FolderExists(path)) return std::nullopt;
    std::ifstream file(path, std::ios::binary);
    if (!file) return std::nullopt;
    std::ostringstream content;
    // Inserting an empty buffer sets the fail bit of the target, so an empty file would look like
    // a failed read without this check.
    if (file.peek() != std::ifstream::traits_type::eof()) content << file.rdbuf();
    if (file.bad() || !content) {
        Failed("read", path);
        return std::nullopt;
    }
    return std::move(content).str();
}

std::optional<std::string> ReadText(const std::string& path) {
    std::optional<std::string> text = ReadBytes(path);
    if (text && text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
    return text;
}

bool Write(const std::string& path, std::string_view content) {
    const std::string folder = FolderOf(path);
    if (!folder.empty() && !MakeFolder(folder)) return false;
    // It lies in the same folder, and so on the same file system, as a rename needs to swap the
    // files in one step. The content is flushed before that, so the new name can't outlive a crash
    // without its content.
    const std::string fresh = path + ".new";
    if (!WriteWith(fresh, content, O_TRUNC, true) || !Rename(fresh, path)) {
        unlink(fresh.c_str());
        return false;
    }
    return true;
}

// Adds to the file in place and without a flush, so unlike Write it may lose its last part in a
// crash.
bool Append(const std::string& path, std::string_view content) {
    const std::string folder = FolderOf(path);
    return (folder.empty() || MakeFolder(folder)) && WriteWith(path, content, O_APPEND, false);
}

bool MakeFolder(const std::string& folder) {
    std::error_code error;
    fs::create_directories(folder, error);
    return !error || Failed("make the folder", folder, error.message());
}

bool Delete(const std::string& path) {
    std::error_code error;
    fs::remove_all(path, error);
    return !error || Failed("delete", path, error.message());
}

bool Rename(const std::string& from, const std::string& to) {
    // Failed puts quotes around the whole path, so this piece makes the message read: Can't rename
    // "a" to "b".
    if (rename(from.c_str(), to.c_str()) != 0) return Failed("rename", from + "\" to \"" + to);
    const std::string folder = FolderOf(to);
    FlushFolder(folder.empty() ? "." : folder);
    return true;
}

bool Touch(const std::string& path) {
    // Reading is enough to set the dates of one's own file, and a folder can't be opened in any
    // other way.
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return Failed("open", path);
    const bool stamped = Stamp(file);
    close(file);
    return stamped || Failed("date", path);
}

bool Link(const std::string& file, const std::string& name) {
    // Not just a shortcut: rename does nothing when both names already belong to one file, and the
    // ".new" name would be left behind.
    if (IsSame(file, name)) return true;
    const std::string fresh = name + ".new";
    // link refuses a name that exists, so one left from an earlier attempt has to go first.
    unlink(fresh.c_str());
    return link(file.c_str(), fresh.c_str()) == 0 && Rename(fresh, name);
}

bool IsSame(const std::string& one, const std::string& other) {
    std::error_code error;
    return fs::equivalent(one, other, error);
}

std::optional<std::string> SetAside(const std::string& path) {
    for (int number = 1;; ++number) {
        // Counts up to the first free number, so earlier files are kept: with ".damaged-1" taken,
        // the next is ".damaged-2".
        std::string aside = path + ".damaged-" + std::to_string(number);
        if (Exists(aside)) continue;
        if (!Rename(path, aside)) return std::nullopt;
        return aside;
    }
}

}  // namespace Engine::Files

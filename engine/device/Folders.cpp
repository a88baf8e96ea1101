#include "engine/device/Folders.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <optional>
#include <pwd.h>
#include <unistd.h>
#include <utility>

namespace Folders {
namespace {

// Deleted at the end of the program, so that a test or a tool leaves nothing behind, and doesn't touch a player's files.
struct TemporaryFolder {
    std::string Path = (std::filesystem::temp_directory_path() / "omni-XXXXXX").string();
    pid_t Maker = ::getpid();  // a child that was forked leaves it alone

    TemporaryFolder() {
        if (!::mkdtemp(Path.data()))
            throw FileError("Cannot make a temporary folder", Path);
    }
    ~TemporaryFolder() {
        if (Maker != ::getpid())
            return;
        std::error_code ignored;
        std::filesystem::remove_all(Path, ignored);
    }
};

std::string Absolute(const std::string& folder) {
    std::string path = std::filesystem::absolute(folder).lexically_normal().string();
    if (path.size() > 1 && path.ends_with('/'))
        path.pop_back();
    return path;
}

std::string s_Persistent;
std::string s_Packaged;
std::string s_Data;
std::string s_WorkingDirectory;
std::optional<std::vector<std::string>> s_Arguments;

// The part of a path below this folder; empty for a path that lies elsewhere.
std::string_view NameIn(const std::string& folder, std::string_view path) {
    return path.starts_with(folder + "/") ? path.substr(folder.size() + 1) : std::string_view();
}

std::string& DownloadsName() {
    static std::string name = "downloads";
    return name;
}

}  // namespace

const std::string& Persistent() {
    if (!s_Persistent.empty())
        return s_Persistent;
    static const TemporaryFolder folder;
    return folder.Path;
}

void SetPersistent(const std::string& folder) {
    Files::MakeFolder(folder);
    s_Persistent = Absolute(folder);
}

std::string Downloads() { return Persistent() + "/" + DownloadsName(); }

void SetDownloadsName(const std::string& name) { DownloadsName() = name; }

std::string Programs() { return Persistent() + "/programs"; }

bool IsOfProgram(const std::string& path) {
    const std::string place = std::filesystem::path(path + "/").lexically_normal().string();
    const std::string first = place.substr(0, place.find('/', Persistent().size() + 1));
    const std::string small = ToLower(first);  // storage of phones may take "Downloads" for "downloads"
    // Names of the program's own files, also of those that it will write, and of their temporary ones. A folder that a
    // script made under such a name could keep the program from ever writing the file.
    constexpr std::string_view endings[] = {"/credentials", ".new", ".damaged", ".json", ".key", ".txt", ".tmp", ".png"};
    return small == ToLower(Downloads()) || small == ToLower(Programs()) || Files::Exists(first) ||
           std::ranges::any_of(endings, [&](std::string_view ending) { return small.ends_with(ending); });
}

const std::string& Packaged() { return s_Packaged.empty() ? Data() : s_Packaged; }

void SetPackaged(const std::string& folder) { s_Packaged = Absolute(folder); }

std::string Downloaded(const std::string& path) {
    if (path == Downloads() || path == Downloads() + "/")
        return path;
    if (const std::string_view name = NameIn(Downloads(), path); !name.empty())
        return Files::Below(Downloads(), name);
    throw FileAccessDenied("\"" + path + "\" is no file of the game", path);
}

std::string Readable(const std::string& path) {
    const std::string_view shipped = NameIn(Packaged(), path);
    return shipped.empty() ? Downloaded(path) : Files::Below(Packaged(), shipped);
}

const std::string& Data() {
    static const std::string own = std::filesystem::read_symlink("/proc/self/exe").parent_path().string();
    return s_Data.empty() ? own : s_Data;
}

void SetData(const std::string& folder) { s_Data = Absolute(folder); }

const std::string& WorkingDirectory() {
    static const std::string own = std::filesystem::current_path().string();
    return s_WorkingDirectory.empty() ? own : s_WorkingDirectory;
}

void SetWorkingDirectory(const std::string& folder) { s_WorkingDirectory = Absolute(folder); }

std::string OfUser() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/')
        return std::string(data) + "/omni";
    std::string home;
    if (const char* const given = std::getenv("HOME"); given && *given)
        home = given;
    else if (const passwd* const user = ::getpwuid(::getuid()))
        home = user->pw_dir;
    return (home.empty() ? "/tmp" : home) + "/.local/share/omni";
}

const std::vector<std::string>& Arguments() {
    if (s_Arguments)
        return *s_Arguments;
    s_Arguments.emplace();
    std::ifstream file("/proc/self/cmdline");
    for (std::string argument; std::getline(file, argument, '\0');)
        s_Arguments->push_back(argument);
    return *s_Arguments;
}

void SetArguments(std::vector<std::string> arguments) { s_Arguments = std::move(arguments); }

}  // namespace Folders

#include "engine/base/Files.h"

#include "engine/base/Text.h"
#include "engine/base/Utf16.h"

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <limits>
#include <mutex>
#include <optional>
#include <system_error>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

[[noreturn]] void Fail(std::string_view what, const std::string& path, int error) {
    const std::string text = "Can't " + std::string(what) + " \"" + path + "\": " + std::generic_category().message(error);
    if (error == ENOENT || error == ENOTDIR)
        throw FileNotFound(text, path);
    if (error == EACCES || error == EPERM || error == EROFS)
        throw FileAccessDenied(text, path);
    throw FileError(text, path);
}

void Check(std::string_view what, const std::string& path, const std::error_code& error) {
    if (error)
        Fail(what, path, error.value());
}

bool IsBelow(const fs::path& root, const fs::path& path) {
    const auto [left, ignored] = std::mismatch(root.begin(), root.end(), path.begin(), path.end());
    return left == root.end();
}

std::mutex s_Lock;
std::vector<fs::path> s_Places;  // where changes are allowed; empty: everywhere

// C paths end at a zero byte, so a path that holds one would name another file.
void CheckPath(std::string_view what, const std::string& path) {
    if (path.find('\0') != path.npos)
        Fail(what, path, EINVAL);
}

void CheckChange(std::string_view what, const std::string& path) {
    CheckPath(what, path);
    const fs::path place = fs::path(path).lexically_normal();
    const std::lock_guard lock(s_Lock);
    if (!s_Places.empty() && std::ranges::none_of(s_Places, [&](const fs::path& allowed) { return IsBelow(allowed, place); }))
        Fail(what, path, EACCES);
}

// An open file that closes itself.
class OpenFile {
public:
    // Opens the file or folder `opened`. Errors name `path`: the same one, or the file whose new version or folder `opened` is.
    OpenFile(std::string_view what, const std::string& path, const std::string& opened, int flags, mode_t mode = 0)
        : m_What(what), m_Path(path) {
        CheckPath(what, path);
        m_File = open(opened.c_str(), flags | O_CLOEXEC, mode);
        if (m_File < 0)
            Fail(what, path, errno);
    }
    ~OpenFile() {
        if (m_File >= 0)
            close(m_File);
    }
    OpenFile(const OpenFile&) = delete;

    std::string ReadAll() {
        struct stat info;
        if (fstat(m_File, &info) != 0)
            Fail(m_What, m_Path, errno);
        if (S_ISDIR(info.st_mode))
            Fail(m_What, m_Path, EISDIR);
        // One byte more than the file has, so that the read that finds its end needs no larger buffer. Some special files, such as those
        // in /proc, report the size 0.
        std::string bytes(static_cast<std::size_t>(info.st_size) + 1, '\0');
        std::size_t length = 0;
        while (const std::size_t count = ReadSome(bytes.data() + length, bytes.size() - length)) {
            length += count;
            if (length == bytes.size())
                bytes.resize(length * 2);
        }
        bytes.resize(length);
        return bytes;
    }

    // Returns 0 at the end of the file.
    std::size_t ReadSome(char* buffer, std::size_t size) {
        for (;;) {
            const ssize_t count = read(m_File, buffer, size);
            if (count >= 0)
                return static_cast<std::size_t>(count);
            if (errno != EINTR)
                Fail(m_What, m_Path, errno);
        }
    }

    // Waits until nobody else has the file locked, and locks it. False if it was renamed or deleted meanwhile, so that `name` is
    // another file or none.
    bool Lock(const std::string& name) const {
        while (flock(m_File, LOCK_EX) != 0 && errno == EINTR) {
        }
        struct stat own, named;
        return fstat(m_File, &own) == 0 && stat(name.c_str(), &named) == 0 && own.st_ino == named.st_ino && own.st_dev == named.st_dev;
    }

    bool Holds(std::string_view bytes) {
        struct stat info;
        return fstat(m_File, &info) == 0 && info.st_size == std::ssize(bytes) && ReadAll() == bytes;
    }

    // Leaves an empty file alone: after a truncation, the system writes new content to the disk at once, which is slow.
    void Clear() const {
        struct stat info;
        if (fstat(m_File, &info) != 0 || info.st_size > 0)
            Check(ftruncate(m_File, 0));
    }
    void Sync() const { Check(fsync(m_File)); }
    void SyncDisk() const { Check(syncfs(m_File)); }

    void WriteAll(std::string_view bytes) {
        while (!bytes.empty()) {
            const ssize_t count = write(m_File, bytes.data(), bytes.size());
            if (count < 0 && errno != EINTR)
                Fail(m_What, m_Path, errno);
            if (count > 0)
                bytes.remove_prefix(static_cast<std::size_t>(count));
        }
    }

private:
    void Check(int result) const {
        if (result != 0)
            Fail(m_What, m_Path, errno);
    }

    std::string_view m_What;
    const std::string& m_Path;
    int m_File;
};

// The new version of a file, written beside it and renamed to replace it when complete. Its name is always the same, so
// that the next writer overwrites what a killed process has left. Writers of one file wait for each other.
class FileBeside {
public:
    FileBeside(const std::string& path, mode_t mode) : m_Path(path), m_Beside(path + ".new") {
        CheckChange("write", path);
        do
            m_File.emplace("write", m_Path, m_Beside, O_WRONLY | O_CREAT, mode);
        while (!m_File->Lock(m_Beside));
        m_File->Clear();
    }
    ~FileBeside() {
        if (!m_IsInPlace)
            unlink(m_Beside.c_str());
    }
    FileBeside(const FileBeside&) = delete;

    OpenFile& File() { return *m_File; }

    void TakePlace() {
        if (rename(m_Beside.c_str(), m_Path.c_str()) != 0)
            Fail("write", m_Path, errno);
        m_IsInPlace = true;
    }

private:
    const std::string& m_Path;
    const std::string m_Beside;
    std::optional<OpenFile> m_File;
    bool m_IsInPlace = false;
};

// Syncs the content before the rename: else, after a power loss, the disk could have the new name with no content.
void ReplaceSynced(const std::string& path, std::string_view bytes, mode_t mode) {
    FileBeside file(path, mode);
    file.File().WriteAll(bytes);
    file.File().Sync();
    file.TakePlace();
    const std::string folder = Files::FolderOf(path);
    OpenFile("write", path, folder.empty() ? "." : folder, O_RDONLY | O_DIRECTORY).Sync();
}

std::vector<std::string> ListEntries(const std::string& folder, bool wantFolders) {
    CheckPath("list", folder);
    std::vector<std::string> paths;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        std::error_code ignored;  // a link that leads nowhere is a file
        if (entry->is_directory(ignored) == wantFolders)
            paths.push_back(Files::Join(folder, entry->path().filename().native()));
    }
    Check("list", folder, error);
    return paths;
}

}  // namespace

bool Files::Exists(const std::string& path) {
    std::error_code ignored;
    const fs::file_status status = fs::status(path, ignored);
    return fs::exists(status) && !fs::is_directory(status) && path.find('\0') == path.npos;
}

bool Files::FolderExists(const std::string& path) {
    std::error_code ignored;
    return fs::is_directory(path, ignored) && path.find('\0') == path.npos;
}

std::int64_t Files::Size(const std::string& path) {
    CheckPath("read", path);
    std::error_code error;
    const std::uintmax_t size = fs::file_size(path, error);
    Check("read", path, error);
    return static_cast<std::int64_t>(size);
}

bool Files::Holds(const std::string& path, std::string_view bytes) {
    return Exists(path) && Size(path) == std::ssize(bytes) && ReadBytes(path) == bytes;
}

std::int64_t Files::FreeSpace(const std::string& folder) {
    std::error_code error;
    fs::path there = fs::absolute(folder, error);
    while (!fs::exists(there, error) && there.has_relative_path())
        there = there.parent_path();
    const std::uintmax_t free = fs::space(there, error).available;
    return static_cast<std::int64_t>(std::min<std::uintmax_t>(free, std::numeric_limits<std::int64_t>::max()));
}

std::string Files::ReadBytes(const std::string& path) { return OpenFile("read", path, path, O_RDONLY).ReadAll(); }
std::string Files::ReadText(const std::string& path) { return Utf16::Decode(ReadBytes(path)); }

void Files::Write(const std::string& path, std::string_view bytes) {
    FileBeside file(path, 0666);
    file.File().WriteAll(bytes);
    file.TakePlace();
}

void Files::Sync(const std::string& folder) { OpenFile("sync", folder, folder, O_RDONLY | O_DIRECTORY).SyncDisk(); }
void Files::WriteSynced(const std::string& path, std::string_view bytes) { ReplaceSynced(path, bytes, 0666); }
void Files::WritePrivate(const std::string& path, std::string_view bytes) { ReplaceSynced(path, bytes, 0600); }

void Files::WriteInPlace(const std::string& path, std::string_view bytes) {
    CheckChange("write", path);
    const auto open = [&] { return OpenFile("write", path, path, O_RDWR | O_CREAT | O_APPEND, 0666); };
    // Nearly always the file's folder exists, and checking that first would take as long as writing.
    const auto openAnyhow = [&] {
        try {
            return open();
        } catch (const FileError&) {
            MakePlace(path);
            return open();
        }
    };
    OpenFile file = openAnyhow();
    if (file.Holds(bytes))
        return;
    try {
        file.Clear();
        file.WriteAll(bytes);
    } catch (const FileError&) {
        unlink(path.c_str());  // a part would only fill the disk
        throw;
    }
}

void Files::Append(const std::string& path, std::string_view bytes) {
    CheckChange("write", path);
    OpenFile("write", path, path, O_WRONLY | O_CREAT | O_APPEND, 0666).WriteAll(bytes);
}

void Files::Copy(const std::string& from, const std::string& to) {
    OpenFile source("copy", from, from, O_RDONLY);
    FileBeside copy(to, 0666);
    std::string part(256 << 10, '\0');
    while (const std::size_t count = source.ReadSome(part.data(), part.size()))
        copy.File().WriteAll({part.data(), count});
    copy.TakePlace();
}

void Files::Move(const std::string& from, const std::string& to) {
    CheckChange("move", from);
    CheckChange("write", to);
    std::error_code error;
    fs::rename(from, to, error);
    if (error == std::errc::cross_device_link) {
        Copy(from, to);
        Delete(from);
        return;
    }
    Check("move", from, error);
}

void Files::Delete(const std::string& path) {
    CheckChange("delete", path);
    if (FolderExists(path))
        Fail("delete", path, EISDIR);
    std::error_code error;
    fs::remove(path, error);
    if (error != std::errc::not_a_directory)  // a folder in the path is a file: so there is nothing to delete
        Check("delete", path, error);
}

void Files::MakeFolder(const std::string& path) {
    CheckChange("make folder", path);
    std::error_code error;
    fs::create_directories(path, error);
    Check("make folder", path, error);
}

void Files::DeleteFolder(const std::string& path) {
    CheckChange("delete folder", path);
    std::error_code error;
    fs::remove_all(path, error);
    Check("delete folder", path, error);
}

std::vector<std::string> Files::List(const std::string& folder) { return ListEntries(folder, false); }
std::vector<std::string> Files::ListFolders(const std::string& folder) { return ListEntries(folder, true); }

void Files::MakePlace(const std::string& path) {
    if (FolderExists(path))
        return Move(path, path + ".damaged");
    const std::string folder = FolderOf(path);
    // A file that has the name of a folder above is in the way, too.
    for (std::string above = folder; !above.empty() && !FolderExists(above); above = FolderOf(above))
        if (Exists(above))
            Move(above, above + ".damaged");
    if (!folder.empty())
        MakeFolder(folder);
}

std::string Files::Join(std::string_view folder, std::string_view name) {
    std::string path(folder);
    if (!path.empty() && path.back() != '/')
        path += '/';
    return path.append(name);
}

std::string Files::FolderOf(std::string_view path) {
    const std::size_t end = path.rfind('/');
    return end == path.npos ? std::string() : std::string(path.substr(0, end == 0 ? 1 : end));
}

bool Files::LeadsOut(std::string_view name) {
    if (name.starts_with('/') || name.starts_with('\\'))
        return true;
    // File lists may come from systems that separate folders by a backslash.
    for (std::string_view rest = name; !rest.empty();) {
        const std::size_t end = std::min(rest.find_first_of("/\\"), rest.size());
        if (rest.substr(0, end) == "..")
            return true;
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    return false;
}

std::string Files::Below(const std::string& root, std::string_view name) {
    const auto refuse = [&](std::string_view why) {
        throw FileAccessDenied("The name \"" + std::string(name) + "\" " + std::string(why) + ".", std::string(name));
    };
    if (Trim(name).empty() || name.find('\0') != name.npos)
        refuse("is no file name");
    if (LeadsOut(name))
        refuse("leads out of its folder");

    // By its name alone, the path is below the root now. A link in it is allowed if its target is below the root, too.
    const std::string path = Join(root, name);
    for (std::size_t end = path.size() - name.size(); end != path.npos;) {
        end = path.find('/', end + 1);
        const fs::path part = path.substr(0, end);
        std::error_code error;
        if (!fs::is_symlink(fs::symlink_status(part, error)))
            continue;
        const fs::path target = fs::canonical(part, error);
        if (error || !IsBelow(fs::canonical(root.empty() ? "." : root, error), target) || error)
            refuse("leads out of its folder");
    }
    return path;
}

void Files::AllowChanges(const std::string& place) {
    const std::lock_guard lock(s_Lock);
    s_Places.push_back(fs::path(place).lexically_normal());
}

Files::FolderLock::FolderLock(const std::string& folder) : m_Folder(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    while (m_Folder >= 0 && flock(m_Folder, LOCK_EX) != 0 && errno == EINTR) {
    }
}

Files::FolderLock::~FolderLock() {
    if (m_Folder >= 0)
        close(m_Folder);
}

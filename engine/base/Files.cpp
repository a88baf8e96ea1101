#include "engine/base/Files.h"

#include "engine/base/Text.h"
#include "engine/base/Utf16.h"

#include <atomic>
#include <cerrno>
#include <filesystem>
#include <system_error>

#include <fcntl.h>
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

// C paths end at a zero byte, so a path that holds one would name another file.
void CheckPath(std::string_view what, const std::string& path) {
    if (path.find('\0') != path.npos)
        Fail(what, path, EINVAL);
}

// An open file that closes itself.
class OpenFile {
public:
    // Errors name the path; opened is another file while that one is written anew.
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
        // One byte more than there should be, so that the end is seen without growing. Some special files have no size.
        std::string bytes(static_cast<std::size_t>(info.st_size) + 1, '\0');
        std::size_t length = 0;
        for (;;) {
            const ssize_t count = read(m_File, bytes.data() + length, bytes.size() - length);
            if (count < 0 && errno == EINTR)
                continue;
            if (count < 0)
                Fail(m_What, m_Path, errno);
            if (count == 0)
                break;
            length += static_cast<std::size_t>(count);
            if (length == bytes.size())
                bytes.resize(length * 2);
        }
        bytes.resize(length);
        return bytes;
    }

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
    std::string_view m_What;
    const std::string& m_Path;
    int m_File;
};

std::string NameBeside(const std::string& path) {
    static std::atomic<unsigned> s_Count = 0;
    return path + "." + ToText(int(getpid())) + "-" + ToText(++s_Count) + ".new";
}

void TakePlace(const std::string& beside, const std::string& path) {
    if (rename(beside.c_str(), path.c_str()) == 0)
        return;
    const int error = errno;
    unlink(beside.c_str());
    Fail("write", path, error);
}

void Replace(const std::string& path, std::string_view bytes, mode_t mode) {
    const std::string beside = NameBeside(path);
    try {
        OpenFile("write", path, beside, O_WRONLY | O_CREAT | O_EXCL, mode).WriteAll(bytes);
    } catch (const FileError&) {
        unlink(beside.c_str());
        throw;
    }
    TakePlace(beside, path);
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

bool IsBelow(const fs::path& root, const fs::path& path) {
    const auto [left, ignored] = std::mismatch(root.begin(), root.end(), path.begin(), path.end());
    return left == root.end();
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

std::string Files::ReadBytes(const std::string& path) { return OpenFile("read", path, path, O_RDONLY).ReadAll(); }
std::string Files::ReadText(const std::string& path) { return Utf16::Decode(ReadBytes(path)); }

void Files::Write(const std::string& path, std::string_view bytes) { Replace(path, bytes, 0666); }
void Files::WritePrivate(const std::string& path, std::string_view bytes) { Replace(path, bytes, 0600); }
void Files::Append(const std::string& path, std::string_view bytes) {
    OpenFile("write", path, path, O_WRONLY | O_CREAT | O_APPEND, 0666).WriteAll(bytes);
}

void Files::Copy(const std::string& from, const std::string& to) {
    CheckPath("copy", from);
    CheckPath("write", to);
    const std::string beside = NameBeside(to);
    std::error_code error;
    if (!fs::copy_file(from, beside, error)) {
        unlink(beside.c_str());
        Check("copy", from, error);
    }
    TakePlace(beside, to);
}

void Files::Move(const std::string& from, const std::string& to) {
    CheckPath("move", from);
    CheckPath("write", to);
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
    CheckPath("delete", path);
    if (FolderExists(path))
        Fail("delete", path, EISDIR);
    std::error_code error;
    fs::remove(path, error);
    Check("delete", path, error);
}

void Files::MakeFolder(const std::string& path) {
    CheckPath("make folder", path);
    std::error_code error;
    fs::create_directories(path, error);
    Check("make folder", path, error);
}

void Files::DeleteFolder(const std::string& path) {
    CheckPath("delete folder", path);
    std::error_code error;
    fs::remove_all(path, error);
    Check("delete folder", path, error);
}

std::vector<std::string> Files::List(const std::string& folder) { return ListEntries(folder, false); }
std::vector<std::string> Files::ListFolders(const std::string& folder) { return ListEntries(folder, true); }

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

std::string Files::Below(const std::string& root, std::string_view name) {
    const auto refuse = [&](std::string_view why) {
        throw FileAccessDenied("The name \"" + std::string(name) + "\" " + std::string(why) + ".", std::string(name));
    };
    if (Trim(name).empty() || name.find('\0') != name.npos)
        refuse("is no file name");
    if (name.front() == '/' || name.front() == '\\')
        refuse("leads out of its folder");
    // Lists may come from systems that separate folders the other way.
    for (std::string_view rest = name; !rest.empty();) {
        const std::size_t end = std::min(rest.find_first_of("/\\"), rest.size());
        if (rest.substr(0, end) == "..")
            refuse("leads out of its folder");
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }

    // Without links the path is below its root by its name alone. A link is fine as long as it leads there too.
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

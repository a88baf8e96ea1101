/*
 * Keeps small texts for scripts in folders of the persistent storage. Some methods take a folder
 * and a name without ".txt"; reading and writing take a full path, as GetFilePath returns it. Both
 * ways pass through PathOfFolder, which refuses forbidden folders before a file is touched. The
 * objects hold no data of their own: the state is on the disk.
 */
#include "client/scripting/FileCacheManager.h"

#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/object/Class.h"

#include <algorithm>

namespace {

std::string PathOfFolder(std::string_view folder) {
    // This is true for an empty text and for one of only dots and slashes, such as "." or "./",
    // because no other character is found.
    const bool isStorage = folder.find_first_not_of("./") == folder.npos;  // the storage's own folder
    if (isStorage || Folders::IsOfProgram(Files::Below(Folders::Persistent(), folder)))
        throw FileAccessDenied("\"" + std::string(folder) + "\" is no folder for texts.", std::string(folder));
    return Files::Below(Folders::Persistent(), folder);
}

std::string PathOfFile(std::string_view folder, std::string_view name) {
    // Called only for its check, which throws for a forbidden folder; the returned path isn't
    // needed.
    PathOfFolder(folder);
    return Files::Below(Folders::Persistent(), Files::Join(folder, name));
}

std::string PathOfText(const std::string& folder, const std::string& name) { return PathOfFile(folder, name + ".txt"); }

// Returns the path if scripts may use it: that of a file in a folder of the storage. Else throws FileAccessDenied.
std::string Checked(const std::string& path) {
    // The slash at the end matters: without it, a neighbour such as "/data2" would pass as being
    // inside "/data".
    const std::string root = Folders::Persistent() + "/";
    const std::string inside = path.starts_with(root) ? path.substr(root.size()) : "";
    const std::string folder = Files::FolderOf(inside);
    // For "chat/friends.txt" inside the storage, the folder is "chat" and the name begins after
    // the slash, at 5. A path outside the storage leaves an empty text, where substr(1) would
    // throw std::out_of_range. The minimum prevents that, so that PathOfFolder can throw
    // FileAccessDenied.
    return PathOfFile(folder, inside.substr(std::min(folder.size() + 1, inside.size())));
}

}  // namespace

std::shared_ptr<FileCacheManager> FileCacheManager::Instance() {
    static const auto instance = std::make_shared<FileCacheManager>();
    return instance;
}

std::string FileCacheManager::GetFilePath(const std::string& folder, const std::string& name) const {
    std::string path = PathOfText(folder, name);
    // The folder is taken from the finished path and not from the argument, because the name may
    // contain "/" and so need a deeper folder. A file that exists keeps its text.
    Files::MakeFolder(Files::FolderOf(path));
    if (!Files::Exists(path))
        Files::Write(path, "");
    return path;
}

std::string FileCacheManager::GetContent(const std::string& path) const {
    std::string text = Files::ReadText(Checked(path));
    // Lines are joined with nothing between them: "a", a line break and "b" become "ab".
    std::erase_if(text, [](char letter) { return letter == '\r' || letter == '\n'; });
    return text;
}

void FileCacheManager::WriteContent(const std::string& path, std::string_view text) const { Files::Write(Checked(path), text); }

void FileCacheManager::DeleteFile(const std::string& folder, const std::string& name) const { Files::Delete(PathOfText(folder, name)); }

void FileCacheManager::DeleteFolder(const std::string& folder) const { Files::DeleteFolder(PathOfFolder(folder)); }

// An empty list means that the folder exists but has no folders in it, which differs from no
// result.
std::optional<std::vector<std::string>> FileCacheManager::GetChildFolders(const std::string& folder) const {
    const std::string path = PathOfFolder(folder);
    if (!Files::FolderExists(path))
        return std::nullopt;
    std::vector<std::string> names = Files::ListFolders(path);
    // Keeps what follows the last slash. Without a slash, rfind gives npos, and npos + 1 wraps to
    // 0, so the name stays whole.
    for (std::string& name : names)
        name.erase(0, name.rfind('/') + 1);
    std::ranges::sort(names);
    return names;
}

const Class<FileCacheManager> FileCacheManager::s_Class("FileCacheManager", [](Builder<FileCacheManager>& c) {
    c.New<>();
    c.Property("Instance", &FileCacheManager::Instance);
    c.Function("GetFilePath", &FileCacheManager::GetFilePath);
    c.Function("GetContent", &FileCacheManager::GetContent);
    c.Function("WriteContent", &FileCacheManager::WriteContent);
    c.Function("DeleteFile", &FileCacheManager::DeleteFile);
    c.Function("DeleteFolder", &FileCacheManager::DeleteFolder);
    c.Function("GetChildFolders", &FileCacheManager::GetChildFolders);
});

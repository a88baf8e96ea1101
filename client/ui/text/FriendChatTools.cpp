/*
 * Gives scripts the paths of chat and GM files and reads, writes and deletes what is there. The
 * path functions check each name, then create the folder and an empty file. Reading and writing
 * take such a path back and choose by IsInProject: GM files on a developer's desktop are accessed
 * directly, all others through FileCacheManager.
 */
#include "client/ui/text/FriendChatTools.h"

#include "client/scripting/FileCacheManager.h"
#include "client/scripting/Util.h"
#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/device/Folders.h"
#include "engine/object/Class.h"

#include <algorithm>

namespace {

using namespace std::string_view_literals;

std::string CacheRoot() { return Folders::Persistent() + "/chatcache"; }

// IsInProject compares paths with this text letter by letter, so both slashes before "client"
// count: a path spelt with one isn't recognised.
std::string GmFolder() {
    return FriendChatTools::IsEditor() ? Folders::Data() + "/VantorFramework/Config/" + "/client/" : Folders::Persistent() + "/gm/Config/";
}

// Throws if a name from a script is anything but a single file or folder: it could lead out of the cache.
const std::string& Checked(const std::string& name) {
    // The sv suffix keeps the zero character in the set; a plain literal would end before it.
    if (name.empty() || name == "." || name == ".." || name.find_first_of("/\\\0"sv) != name.npos)
        throw FileAccessDenied("This is no name of a file or folder: \"" + name + "\"", name);
    return name;
}

// The folder must end in a slash, since the name is simply appended. A file that exists keeps its
// text.
std::string EnsureFileExists(const std::string& folder, const std::string& name) {
    std::string path = folder + name;
    Files::MakeFolder(folder);
    if (!Files::Exists(path))
        Files::Write(path, "");
    return path;
}

// Whether this is the path of a GM file on a developer's desktop. These are in the project's folder, which FileCacheManager refuses.
bool IsInProject(const std::string& path) {
    const std::string folder = GmFolder();
    if (!FriendChatTools::IsEditor() || !path.starts_with(folder))
        return false;
    // Throws for a path that goes on below or out of the folder, such as "../a.txt" behind it,
    // instead of returning false.
    Checked(path.substr(folder.size()));
    return true;
}

}  // namespace

// The names are checked before the call, so a bad one creates nothing. The header's example ends
// in /chatcache/player7/Ada/1.txt.
std::string FriendChatTools::GetChatFileName(const std::string& file, const std::string& chatFolder, const std::string& cacheFolder) {
    return EnsureFileExists(CacheRoot() + "/" + Checked(cacheFolder) + "/" + Checked(chatFolder) + "/", Checked(file));
}

std::string FriendChatTools::GetListFileName(const std::string& cacheFolder) {
    return EnsureFileExists(CacheRoot() + "/" + Checked(cacheFolder) + "/", "listcache.txt");
}

std::string FriendChatTools::GetGmFilePath(const std::string& file) { return EnsureFileExists(GmFolder(), Checked(file)); }

std::optional<std::vector<std::string>> FriendChatTools::GetAllChatFolder() {
    // The same folder name is in CacheRoot; change both together.
    return FileCacheManager::Instance()->GetChildFolders("chatcache");
}

void FriendChatTools::DeleteFolderByName(const std::string& cacheFolder) {
    // "all" is taken before any check, so a cache folder of that name can't be deleted alone. A
    // missing folder is skipped.
    const std::string folder = cacheFolder == "all" ? CacheRoot() : CacheRoot() + "/" + Checked(cacheFolder);
    if (Files::FolderExists(folder))
        Files::DeleteFolder(folder);
}

std::string FriendChatTools::ReadChatHistory(const std::string& path) {
    if (!IsInProject(path))
        return FileCacheManager::Instance()->GetContent(path);
    std::string text = Files::ReadText(path);
    // Joins lines without a blank: "a\r\nb" becomes "ab".
    std::erase_if(text, [](char letter) { return letter == '\r' || letter == '\n'; });
    return text;
}

void FriendChatTools::WriteChatHistory(const std::string& path, std::string_view text) {
    if (IsInProject(path))
        Files::Write(path, text);
    else
        FileCacheManager::Instance()->WriteContent(path, text);
}

void FriendChatTools::DeleteAllChilds(SceneObject& object) { Util::ClearChild(&object.GetTransform()); }

// Needs both the flag and a desktop platform. An editor whose profile has another kind uses the
// persistent folder for GM files, like a phone.
bool FriendChatTools::IsEditor() {
    const DeviceProfile& device = Device::Profile();
    return device.IsEditor && (device.Kind == Platform::Windows || device.Kind == Platform::MacOs);
}

const Class<FriendChatTools> FriendChatTools::s_Class("FriendChatTools", [](Builder<FriendChatTools>& c) {
    c.Function("GetChatFileName", &FriendChatTools::GetChatFileName);
    c.Function("GetListFileName", &FriendChatTools::GetListFileName);
    c.Function("GetGmFilePath", &FriendChatTools::GetGmFilePath);
    c.Function("GetAllChatFolder", &FriendChatTools::GetAllChatFolder);
    c.Function("DeleteFolderByName", &FriendChatTools::DeleteFolderByName);
    c.Function("ReadChatHistory", &FriendChatTools::ReadChatHistory);
    c.Function("WriteChatHistory", &FriendChatTools::WriteChatHistory);
    c.Function("DeleteAllChilds", &FriendChatTools::DeleteAllChilds);
    c.Property("IsEditor", &FriendChatTools::IsEditor);
});

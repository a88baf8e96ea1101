#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class SceneObject;
template <class T> class Class;

// Keeps chats between players for the next run. Each chat is a file in a folder of its own; those folders, and a list of them, are in a
// cache folder, such as one for each player of this phone. The functions that return the path of a file also create it, empty, if it
// doesn't exist:
//
//     local path = FriendChatTools.GetChatFileName('1.txt', 'Ada', 'player7')
//     FriendChatTools.WriteChatHistory(path, cjson.encode(lines))       -- ReadChatHistory leaves out line breaks
//
// Each name is that of a single file or folder, never a path. A file that can't be read or written is an error.
class FriendChatTools {
public:
    // Returns the path of a chat's file.
    static std::string GetChatFileName(const std::string& file, const std::string& chatFolder, const std::string& cacheFolder);
    static std::string GetListFileName(const std::string& cacheFolder);  // returns the path of the list of a cache folder's chats
    static std::string GetGmFilePath(const std::string& file);           // path of a file with settings for the game's staff

    // The names of all cache folders; nothing before there was one.
    static std::optional<std::vector<std::string>> GetAllChatFolder();
    static void DeleteFolderByName(const std::string& cacheFolder);  // "all" deletes all cache folders

    static std::string ReadChatHistory(const std::string& path);                   // returns the file's text without its line breaks
    static void WriteChatHistory(const std::string& path, std::string_view text);  // replaces what was there

    static void DeleteAllChilds(SceneObject& object);
    static bool IsEditor();  // on a developer's desktop

private:
    static const Class<FriendChatTools> s_Class;
};

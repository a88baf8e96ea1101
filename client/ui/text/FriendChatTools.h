#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class SceneObject;
template <class T> class Class;

// What players have said to each other, kept for the next run. Each chat is a file in a folder of its own; those folders, and a
// list of them, stand in a cache folder, such as one for each player of this phone. Who asks for a path finds a file there, empty
// at first:
//
//     local path = FriendChatTools.GetChatFileName('1.txt', 'Ada', 'player7')
//     FriendChatTools.WriteChatHistory(path, cjson.encode(lines))       -- read back without line breaks, so in one line
//
// All names are those of one file or folder. Whatever can't be done is an error.
class FriendChatTools {
public:
    static std::string GetChatFileName(const std::string& file, const std::string& chatFolder, const std::string& cacheFolder);
    static std::string GetListFileName(const std::string& cacheFolder);
    static std::string GetGmFilePath(const std::string& file);  // of the settings for the game's own people

    // The names of all cache folders; nothing before there was one.
    static std::optional<std::vector<std::string>> GetAllChatFolder();
    static void DeleteFolderByName(const std::string& cacheFolder);  // "all" stands for all of them

    static std::string ReadChatHistory(const std::string& path);
    static void WriteChatHistory(const std::string& path, std::string_view text);  // in place of what was there

    static void DeleteAllChilds(SceneObject& object);
    static bool IsEditor();  // on a developer's desktop

private:
    static const Class<FriendChatTools> s_Class;
};

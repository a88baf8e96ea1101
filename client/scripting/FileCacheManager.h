#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

template <class T> class Class;

// Texts that scripts keep for the next run: files "NAME.txt" in folders of the writable storage.
//
//     local path = FileCacheManager.Instance:GetFilePath('chat', 'friends')
//     FileCacheManager.Instance:WriteContent(path, 'Hello')
//
// Folders and names may contain "/". A FileAccessDenied is thrown when they lead out of the storage, or to what belongs to the program:
// files directly in the storage, folders there with names such as "chat.json", and the folders for downloads and shaders. All other
// failures are a FileError.
class FileCacheManager {
public:
    static std::shared_ptr<FileCacheManager> Instance();

    // Returns the path of the file with this name, and makes an empty file if there is none.
    std::string GetFilePath(const std::string& folder, const std::string& name) const;
    std::string GetContent(const std::string& path) const;                    // without its line breaks
    void WriteContent(const std::string& path, std::string_view text) const;  // replaces the file's text
    void DeleteFile(const std::string& folder, const std::string& name) const;
    void DeleteFolder(const std::string& folder) const;  // with everything in it
    // Returns the names of the folders in this folder, sorted, or nothing when there is no such folder.
    std::optional<std::vector<std::string>> GetChildFolders(const std::string& folder) const;

private:
    static const Class<FileCacheManager> s_Class;
};

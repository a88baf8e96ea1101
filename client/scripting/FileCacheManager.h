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
// Folders and names may lead further down, but not out. Nor do they reach what lies beside the folders, or in those for downloads
// and shaders: that is the program's own. Both is a FileAccessDenied, as everything that can't be done to a file is a FileError.
class FileCacheManager {
public:
    static std::shared_ptr<FileCacheManager> Instance();

    // Of the file with this name, which is made when there is none.
    std::string GetFilePath(const std::string& folder, const std::string& name) const;
    std::string GetContent(const std::string& path) const;  // without its line breaks
    void WriteContent(const std::string& path, std::string_view text) const;
    void DeleteFile(const std::string& folder, const std::string& name) const;
    void DeleteFolder(const std::string& folder) const;  // with everything in it
    // Their names, in order; nothing when there is no such folder.
    std::optional<std::vector<std::string>> GetChildFolders(const std::string& folder) const;

private:
    static const Class<FileCacheManager> s_Class;
};

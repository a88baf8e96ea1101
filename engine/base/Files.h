#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A file or folder could not be used. The text says which and why.
class FileError : public std::runtime_error {
public:
    FileError(const std::string& text, std::string path) : std::runtime_error(text), Path(std::move(path)) {}
    std::string Path;
};
class FileNotFound : public FileError {
    using FileError::FileError;
};
class FileAccessDenied : public FileError {
    using FileError::FileError;
};

// Files and folders, synchronously. Usable from any thread. Functions that fail throw a FileError, except for FreeSpace, and for
// Exists and FolderExists, which return false then.
namespace Files {

bool Exists(const std::string& path);        // a file
bool FolderExists(const std::string& path);
std::int64_t Size(const std::string& path);
bool Holds(const std::string& path, std::string_view bytes);  // whether the file has exactly this content
// Returns how many bytes are left on the disk of a folder, which may be missing; the largest number when the system doesn't say.
std::int64_t FreeSpace(const std::string& folder);

std::string ReadBytes(const std::string& path);
std::string ReadText(const std::string& path);  // decodes it by its byte-order mark, else as UTF-8

// Writes a new file beside the old one, and renames it: if the program is killed, the old content or the new one is there, never a part.
// The folder must exist. Only after a loss of power can the file be empty: Sync prevents that.
void Write(const std::string& path, std::string_view bytes);
// Waits until all files on the disk of this folder are safe from a loss of power. This is slow, so call it once for many files.
void Sync(const std::string& folder);
// Write and Sync in one, for a file that can't be downloaded again. With WritePrivate, only its owner may read it.
void WriteSynced(const std::string& path, std::string_view bytes);
void WritePrivate(const std::string& path, std::string_view bytes);
// Half the work of Write, but if the program is killed, a part of the file can be left: for many files that are checked against a list
// later. Makes missing folders. Doesn't write when the file already has this content, as the disk may be full.
void WriteInPlace(const std::string& path, std::string_view bytes);
void Append(const std::string& path, std::string_view bytes);

void Copy(const std::string& from, const std::string& to);    // replaces an existing file
void Move(const std::string& from, const std::string& to);    // replaces an existing file
void Delete(const std::string& path);                         // a missing file is fine
void MakeFolder(const std::string& path);                     // with those above it; an existing one is fine
void DeleteFolder(const std::string& path);                   // with everything in it; a missing one is fine
// For a file that the program itself stores: makes the folders above it. A folder that has the file's name, or a file
// that has a folder's, would be in the way for ever, so ".damaged" is added to its name.
void MakePlace(const std::string& path);

// Return the paths of the files, or of the folders, directly in a folder: each as Join(folder, name), in no particular order.
std::vector<std::string> List(const std::string& folder);
std::vector<std::string> ListFolders(const std::string& folder);

// Join puts a "/" between both where the folder needs one. FolderOf returns what stands before the last "/": "" when there is none,
// and "/" for a path directly in the root folder.
std::string Join(std::string_view folder, std::string_view name);
std::string FolderOf(std::string_view path);

// Whether a name could lead out of the folder that it is meant for: true for an absolute path, and for each name with a part "..".
bool LeadsOut(std::string_view name);
// For every name that comes from outside: a list, a reply, a script. Returns its path below the root. The name may contain folders.
// Throws FileAccessDenied when the name is blank or has a zero byte, when LeadsOut is true for it, or when a link in it leads out of
// the root or nowhere.
std::string Below(const std::string& root, std::string_view name);

// From the first call on, the functions above only make, change and delete files and folders in the places that were
// allowed, whatever path a script has given. A place is a folder or a file.
void AllowChanges(const std::string& place);

// Locks a folder for as long as this object exists: meanwhile, other threads and processes that lock the same folder wait. Use it for a
// change that depends on what was read before. A folder that doesn't exist isn't locked.
class FolderLock {
public:
    explicit FolderLock(const std::string& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

private:
    int m_Folder;
};

}  // namespace Files

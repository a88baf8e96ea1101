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

// Files and folders, synchronously. Everything throws a FileError when it can't do its work. Usable from any thread.
namespace Files {

bool Exists(const std::string& path);        // a file
bool FolderExists(const std::string& path);
std::int64_t Size(const std::string& path);
bool Holds(const std::string& path, std::string_view bytes);  // whether this is its whole content, so that it needn't be written
std::int64_t FreeSpace(const std::string& folder);            // on its disk, as far as the system says; the folder may be missing

std::string ReadBytes(const std::string& path);
std::string ReadText(const std::string& path);  // by its byte-order mark, else as UTF-8

// Writes beside the file and renames, so that a kill leaves the old file or the new one, never a part. The folder must
// exist. Only after a loss of power the file can be empty, until it is synced.
void Write(const std::string& path, std::string_view bytes);
// Returns once all that was written is on the disk of that folder. Takes milliseconds, so one call for many files.
void Sync(const std::string& folder);
// Write and Sync in one, for a file that can't be downloaded again. With WritePrivate, only its owner may read it.
void WriteSynced(const std::string& path, std::string_view bytes);
void WritePrivate(const std::string& path, std::string_view bytes);
// Half the work of Write, but a kill can leave a part of the file: for many files that are checked against a list
// later. Makes missing folders. Doesn't write when the file already has this content, as the disk may be full.
void WriteInPlace(const std::string& path, std::string_view bytes);
void Append(const std::string& path, std::string_view bytes);

void Copy(const std::string& from, const std::string& to);    // replaces
void Move(const std::string& from, const std::string& to);    // replaces
void Delete(const std::string& path);                         // a missing file is fine
void MakeFolder(const std::string& path);                     // with those above it; an existing one is fine
void DeleteFolder(const std::string& path);                   // with everything in it; a missing one is fine
// For a file that the program itself stores: makes the folders above it. A folder that has the file's name, or a file
// that has a folder's, would be in the way for ever, so ".damaged" is added to its name.
void MakePlace(const std::string& path);

// The files, or the folders, directly in a folder: each as the given path, "/" and the name. In no order.
std::vector<std::string> List(const std::string& folder);
std::vector<std::string> ListFolders(const std::string& folder);

// Join puts a "/" between both where the folder needs one. FolderOf returns what stands before the last "/".
std::string Join(std::string_view folder, std::string_view name);
std::string FolderOf(std::string_view path);

// Whether a name would lead out of any folder, by ".." or as an absolute path.
bool LeadsOut(std::string_view name);
// For every name that comes from outside: a list, a reply, a script. The path of that name below the root, which may
// have folders in it. Throws FileAccessDenied when it would lead out, by "..", as an absolute path or through a link.
std::string Below(const std::string& root, std::string_view name);

// From the first call on, the functions above only make, change and delete files and folders in the places that were
// allowed, whatever path a script has given. A place is a folder or a file.
void AllowChanges(const std::string& place);

// Locks a folder for as long as this exists, against others who lock it, too (processes and threads): for changes that
// begin with reading.
class FolderLock {
public:
    explicit FolderLock(const std::string& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

private:
    int m_Folder;
};

}  // namespace Files

/*
 * Packs files into zip archives and extracts them again, on top of ZipWriter and ZipReader.
 * Packing goes through SetLevel, Begin and Write for an entry and one End for the archive;
 * extracting goes through Next, then Open and Read until 0. Creating a ZipWriter empties its file,
 * so checks and reads that need the old contents have to come before it. Calls share no state
 * apart from the files on disk.
 */
#include "client/tools/ZipHelper.h"

#include "client/tools/ZipReader.h"
#include "client/tools/ZipWriter.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/codec/Mask.h"
#include "engine/device/Folders.h"

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <system_error>

namespace fs = std::filesystem;

namespace {

constexpr std::size_t CopiedAtOnce = 2048;
constexpr int LevelOfWholeFiles = 5;

[[noreturn]] void Fail(const std::string& what, const std::string& path) {
    // The reason comes from errno, so this has to be called before anything else can change errno.
    throw FileError("Can't " + what + " \"" + path + "\": " + std::generic_category().message(errno), path);
}

std::unique_ptr<std::istream> OpenToRead(const std::string& path) {
    auto file = std::make_unique<std::ifstream>(path, std::ios::binary);
    if (!*file)
        Fail("read", path);
    return file;
}

void Extract(ZipReader& archive, const std::string& path) {
    archive.Open();
    std::ofstream file(path, std::ios::binary);
    char buffer[CopiedAtOnce];
    // If the file couldn't be opened or a write failed, count becomes 0 and the loop ends; the
    // flush below then reports it. Otherwise reading has to go on until Read returns 0, since only
    // that last call verifies the checksum.
    while (const std::size_t count = file ? archive.Read(buffer) : 0)
        file.write(buffer, static_cast<std::streamsize>(count));
    if (!file.flush())
        Fail("write", path);
}

bool IsSame(const std::string& a, const std::string& b) {
    std::error_code ignored;  // one of the files doesn't exist
    // Compares the files themselves, not the spelling of the paths, so links and relative paths
    // are recognized too.
    return fs::equivalent(a, b, ignored);
}

// Throws if the archive is the file itself: creating the archive would empty the file before it is read.
void RequireOther(const std::string& file, const std::string& archive) {
    if (IsSame(file, archive))
        throw FileError("\"" + file + "\" can't be packed into itself.", file);
}

void RequireFile(const std::string& file) {
    if (!Files::Exists(file))
        throw FileNotFound("指定要压缩的文件: " + file + " 不存在!", file);
}

// Cuts off the folders of a path with backslashes. Other paths are kept whole.
std::string_view EntryNameOf(std::string_view file) { return file.substr(file.rfind('\\') + 1); }

// Whether a folder is a symbolic link to one that contains it: following such a link would never end.
bool LeadsBack(const fs::path& folder) {
    fs::path above;
    // `above` grows by one name per step: for "/a/b/c" it is "/", then "/a", then "/a/b", and each
    // is compared with the folder.
    return std::ranges::any_of(folder.parent_path(), [&](const fs::path& name) { return IsSame(above /= name, folder); });
}

}  // namespace

void ZipHelper::UnZip(const std::string& archive, std::string folder, bool overwrites) {
    UnZip(OpenToRead(archive), std::move(folder), overwrites);
}

void ZipHelper::UnZip(std::unique_ptr<std::istream> archive, std::string folder, bool overwrites) {
    // The list of entries is at the end of an archive. So a stream that can't seek is read as a whole first.
    if (archive->tellg() < 0) {
        archive->clear();
        auto whole = std::make_unique<std::stringstream>();
        *whole << archive->rdbuf();
        // The old stream is destroyed here; its bytes are already in the copy.
        archive = std::move(whole);
    }
    if (folder.empty())
        folder = Folders::WorkingDirectory();
    // The reader only refers to the stream, which `archive` owns until the function ends.
    for (ZipReader entries(*archive); entries.Next();) {
        const std::string& name = entries.Name();
        if (Files::LeadsOut(name))
            continue;
        // An archive doesn't have to list its folders, so the folder is made before each file. For
        // an entry that is itself a folder, nothing else is left to do.
        const std::string place = Files::FolderOf(name);
        Files::MakeFolder(place.empty() ? folder : Files::Below(folder, place));
        if (name.empty() || name.ends_with('/'))
            continue;
        // A skipped entry is never opened; Next simply goes on to the one after it.
        if (const std::string path = Files::Below(folder, name); overwrites || !Files::Exists(path))
            Extract(entries, path);
    }
}

void ZipHelper::ZipFile(const std::string& file, const std::string& archive, int level, int blockSize) {
    RequireFile(file);
    RequireOther(file, archive);
    // 0 is let through: the loop below then ends at once, and the entry stays empty.
    if (blockSize < 0)
        throw RangeError("A block can't have less than 0 bytes.");
    ZipWriter zip(archive);
    const std::unique_ptr<std::istream> source = OpenToRead(file);
    const auto block = std::make_unique_for_overwrite<char[]>(blockSize);
    zip.SetLevel(level);
    zip.Begin(EntryNameOf(file), Files::Size(file));
    // A file of 5000 bytes in blocks of 2048 gives 2048, 2048 and 904 bytes, then 0. An error also
    // gives 0 in the end, which is why bad() is checked after the loop.
    while (const std::streamsize count = source->read(block.get(), blockSize).gcount())
        zip.Write({block.get(), static_cast<std::size_t>(count)});
    if (source->bad())
        Fail("read", file);
    zip.End();
}

void ZipHelper::ZipFile(const std::string& file, const std::string& archive) {
    RequireFile(file);
    // The whole file has to be in memory before the writer is created. So this function can do
    // without RequireOther: even if both paths name one file, its bytes are read before it is
    // emptied.
    const std::string bytes = Files::ReadBytes(file);
    ZipWriter zip(archive);
    zip.SetLevel(LevelOfWholeFiles);
    zip.Begin(EntryNameOf(file), std::ssize(bytes));
    zip.Write(bytes);
    zip.End();
}

void ZipHelper::ZipFileDirectory(const std::string& folder, const std::string& archive, int level) {
    ZipWriter zip(archive);
    AddDirectoryEntries(folder, zip, "", level);
    zip.End();
}

// The prefix carries the path inside the archive: a file "b.png" in the subfolder "a" is reached
// with the prefix "a/" and becomes "a/b.png". Folders get no entries of their own, so empty ones
// leave no trace.
void ZipHelper::AddDirectoryEntries(const std::string& folder, ZipWriter& archive, const std::string& prefix, int level) {
    for (const fs::directory_entry& child : fs::directory_iterator(folder)) {
        const std::string path = child.path().native(), name = prefix + child.path().filename().native();
        if (child.is_directory()) {
            // is_directory follows symbolic links, so a link to a folder gets here as well.
            if (!LeadsBack(path))
                AddDirectoryEntries(path, archive, name + "/", level);
        } else if (!child.is_other() && !IsSame(path, archive.Path())) {
            // The archive may lie in the folder that is packed. The condition above leaves it out,
            // as it is still being written.
            const std::string bytes = Files::ReadBytes(path);
            archive.SetLevel(level);
            archive.Begin(name, std::ssize(bytes));
            archive.Write(bytes);
        }
    }
}

void ZipHelper::ZipFiles(const std::vector<std::string>& files, const std::string& archive, const std::function<void(int)>& progress,
                         int key, int level) {
    // All files are checked before the writer exists, so a refused list leaves the old archive
    // untouched.
    for (const std::string& file : files)
        RequireOther(file, archive);
    ZipWriter zip(archive);
    zip.SetLevel(level);
    int count = 0;
    for (const std::string& file : files) {
        std::string bytes = Files::ReadBytes(file);
        // Masking changes only the copy in memory, not the file.
        if (key != 0)
            Mask(bytes.data(), bytes.size(), key);
        // "a/b/c.txt" becomes "c.txt". Without a slash rfind returns npos, and npos + 1 is 0,
        // which keeps the whole name. Files of the same name from different folders get entries of
        // the same name.
        zip.Begin(file.substr(file.rfind('/') + 1), std::ssize(bytes));
        zip.Write(bytes);
        if (progress)
            progress(++count);
    }
    zip.End();
}

#pragma once

#include <functional>
#include <iosfwd>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class ZipWriter;

// Packs, hides and compares data.
class ZipHelper {
public:
    // --- Zip archives. These run to their end, or throw what went wrong; a bad archive is a FormatError. What was extracted or
    // packed until then stays. ---

    // Extracts everything into a folder; the working directory, if it has no name. Files that are there already stay unless they
    // are to be overwritten. What would land outside the folder is left out.
    static void UnZip(const std::string& archive, std::string folder, bool overwrites);
    static void UnZip(std::unique_ptr<std::istream> archive, std::string folder, bool overwrites);

    // One file, under its whole path. In blocks of so many bytes, or read at once and packed at level 5.
    static void ZipFile(const std::string& file, const std::string& archive, int level, int blockSize);
    static void ZipFile(const std::string& file, const std::string& archive);
    // All files of a folder and of those in it.
    static void ZipFileDirectory(const std::string& folder, const std::string& archive, int level);
    // By their names alone. The progress is the number of files so far. With a key other than 0 they are masked (Util.EncryptBuff).
    static void ZipFiles(const std::vector<std::string>& files, const std::string& archive, const std::function<void(int)>& progress,
                         int key, int level);

    // --- Data ---

    // MD5 of data, for example of what was read from a file, as 32 lower-case hexadecimal digits.
    static std::string GetMD5HashFromFile(std::string_view bytes);

    // Texts enciphered with DES, as Base64. Key and start value stand in the build's settings (ClientConfig). FormatError when
    // they are missing or wrong, and for a text that doesn't come from them. Any thread, once the game has begun.
    static std::string EncryptString(std::string_view text);
    static std::string DecryptString(std::string_view text);

private:
    static void AddDirectoryEntries(const std::string& folder, ZipWriter& archive, const std::string& prefix, int level);
};

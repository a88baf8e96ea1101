#pragma once

#include <functional>
#include <iosfwd>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class ZipWriter;

// Zip archives, digests and encrypted texts.
class ZipHelper {
public:
    // --- Zip archives. These functions return when all is done, and throw when something goes wrong: FormatError for a bad archive.
    // What was extracted or packed until then stays. ---

    // Extracts all entries into a folder; an empty name means the working directory. Existing files are only replaced if `overwrites`
    // is set. Entries whose path leads out of the folder are left out.
    static void UnZip(const std::string& archive, std::string folder, bool overwrites);
    static void UnZip(std::unique_ptr<std::istream> archive, std::string folder, bool overwrites);

    // Packs one file, under its whole path. The first function reads it in blocks of blockSize bytes, the second one reads it at once
    // and packs it at level 5.
    static void ZipFile(const std::string& file, const std::string& archive, int level, int blockSize);
    static void ZipFile(const std::string& file, const std::string& archive);
    // Packs all files of a folder and its subfolders.
    static void ZipFileDirectory(const std::string& folder, const std::string& archive, int level);
    // Packs files under their names alone. `progress` gets the number of files so far. With a key other than 0, the bytes are masked as
    // by Util.EncryptBuff.
    static void ZipFiles(const std::vector<std::string>& files, const std::string& archive, const std::function<void(int)>& progress,
                         int key, int level);

    // --- Data ---

    // MD5 of data, for example of what was read from a file, as 32 lower-case hexadecimal digits.
    static std::string GetMD5HashFromFile(std::string_view bytes);

    // Encrypt a text with DES, into Base64, and decrypt it. The key and initialization vector are in the build's settings (ClientConfig).
    // Throw FormatError when these are missing or wrong, and almost always for a text that wasn't encrypted with them. Any thread, once
    // the game has begun.
    static std::string EncryptString(std::string_view text);
    static std::string DecryptString(std::string_view text);

private:
    static void AddDirectoryEntries(const std::string& folder, ZipWriter& archive, const std::string& prefix, int level);
};

#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// MD5 digests as file lists have them: 32 lower-case hexadecimal digits. For a file that isn't there, an empty text.
class MD5Job {
public:
    static std::string Md5Sum(std::string_view bytes);

    // Both functions return a file's digest, and throw a FileError when it can't be read. GenerateFileMD5Cached reads
    // into the buffer of CacheStream, which saves allocations for many files in turn. It is only for the main thread.
    static std::string GenerateFileMD5(const std::string& path);
    static std::string GenerateFileMD5Cached(const std::string& path);

    // Returns the digests of many files, in the order of the paths, and uses several threads. Nothing for a file that can't be read.
    static std::vector<std::optional<std::string>> RunMD5Job(const std::vector<std::string>& paths);
};

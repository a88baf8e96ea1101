#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// MD5 digests as file lists have them: 32 lower-case hexadecimal digits. A file that isn't there has the empty one.
class MD5Job {
public:
    static std::string Md5Sum(std::string_view bytes);

    // Both throw a FileError for a file that can't be read. The second one reads into the memory that CacheStream keeps: for
    // many files in turn, on the main thread.
    static std::string GenerateFileMD5(const std::string& path);
    static std::string GenerateFileMD5Cached(const std::string& path);

    // Of many files at once, on several threads, in their order. Nothing for one that can't be read.
    static std::vector<std::optional<std::string>> RunMD5Job(const std::vector<std::string>& paths);
};

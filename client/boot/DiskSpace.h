#pragma once

#include <cstdint>
#include <optional>
#include <string>

class HttpDownloader;

// Whether the device has room for what the client downloads.
class DiskSpace {
public:
    // What to tell the player when so many more bytes don't fit. A little has to stay free for lists and settings.
    static std::optional<std::string> TextIfShort(std::int64_t bytes = 0);
    // Returns the text of TextIfShort if the download has arrived but the disk is full, else `message`.
    static std::string WhyFailed(const HttpDownloader& download, std::string message);
};

#pragma once

#include <cstdint>
#include <optional>
#include <string>

class HttpDownloader;

// Whether the device has room for what the client downloads.
class DiskSpace {
public:
    // Returns what to tell the player if the disk has no room for this many more bytes, else null. 2 MiB have to stay free for lists
    // and settings.
    static std::optional<std::string> TextIfShort(std::int64_t bytes = 0);
    // Returns the text of TextIfShort if the download has arrived but the disk is full, else `message`.
    static std::string WhyFailed(const HttpDownloader& download, std::string message);
};

/*
 * Compares the free space at Util::DataPath() with the bytes needed plus a reserve, and tells the
 * player the shortage in whole MiB.
 */
#include "client/boot/DiskSpace.h"

#include "client/config/StringConst.h"
#include "client/net/HttpDownloader.h"
#include "client/scripting/Util.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"

std::optional<std::string> DiskSpace::TextIfShort(std::int64_t bytes) {
    constexpr std::int64_t MiB = 1024 * 1024, Reserve = 2 * MiB;
    const std::int64_t missing = bytes + Reserve - Files::FreeSpace(Util::DataPath());
    if (missing <= 0)
        return {};
    // Rounded up: if half a MiB is missing, the text says 1, not 0.
    return Format(StringConst::GetText(BootTextId::DiskFull).value_or(""), (missing + MiB - 1) / MiB);
}

std::string DiskSpace::WhyFailed(const HttpDownloader& download, std::string message) {
    // Called without a size, TextIfShort checks for the reserve alone.
    const std::optional<std::string> text = download.error().empty() ? TextIfShort() : std::nullopt;
    return text.value_or(std::move(message));
}

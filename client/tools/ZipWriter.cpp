/*
 * Writes a zip archive through minizip, which stays open from the constructor until End or the
 * destructor. Begin starts an entry with the current local time and the level set last, and each
 * Write appends to that entry. Errors of minizip become FileError in Check.
 */
#include "client/tools/ZipWriter.h"

#include "client/tools/ZipReader.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/frame/WallClock.h"

#include <algorithm>
#include <minizip/zip.h>
#include <zlib.h>

namespace {

constexpr std::size_t LongestName = 0xFFFF;
constexpr std::size_t LargestPiece = 1 << 30;
// Larger entries need 64-bit sizes. This is a bit less than 4 GB, since data that can't be compressed gets longer.
constexpr std::int64_t LargestSmallEntry = 0xFF000000;
// Bit 11 of an entry's flags says that its name is UTF-8.
constexpr uLong NameIsUtf8 = 1 << 11;
// "Made by Unix, version 2.0". In archives of other systems, some programs take names for an old character set.
constexpr uLong MadeHere = 3 << 8 | 20;
// The upper 16 bits hold the Unix file mode: a regular file that all may read and its owner may
// write.
constexpr uLong OrdinaryFile = 0100644u << 16;

int Close(void* zip) { return zipClose(zip, nullptr); }

tm_zip Now() {
    const DateTime now = WallClock::Local();
    // The type of the fields depends on minizip's version.
    const auto part = [](int value) { return static_cast<decltype(tm_zip::tm_sec)>(value); };
    // tm_zip counts months from 0, so January is 0.
    return {part(now.Second()), part(now.Minute()), part(now.Hour()), part(now.Day()), part(now.Month() - 1), part(now.Year())};
}

}  // namespace

ZipWriter::ZipWriter(const std::string& path) : m_Path(path), m_Zip(nullptr, &Close) {
    Files::Write(path, "");
    m_Zip.reset(zipOpen64(path.c_str(), APPEND_STATUS_CREATE));
    Check(m_Zip ? ZIP_OK : ZIP_ERRNO);
}

void ZipWriter::Check(int result) const {
    if (result != ZIP_OK)
        throw FileError("Can't write the archive \"" + m_Path + "\".", m_Path);
}

// The handle is released before closing, so the destructor can't close it a second time, even if
// Check throws. Afterwards it is null, and no entry can follow.
void ZipWriter::End() { Check(Close(m_Zip.release())); }

void ZipWriter::SetLevel(int level) {
    if (level < UsualLevel || level > Z_BEST_COMPRESSION)
        throw RangeError("The level of compression is -1, or 0 to 9.");
    m_Level = level;
}

void ZipWriter::Begin(std::string_view name, std::int64_t size) {
    const std::string clean = ZipReader::CleanName(name);
    if (clean.size() > LongestName)
        throw FormatError("This name is too long for an archive.");
    // ASCII names read the same in the usual character sets, so only other names need the UTF-8
    // flag.
    const bool isPlain = std::all_of(clean.begin(), clean.end(), [](unsigned char c) { return c < 128; });
    zip_fileinfo info{};
    info.tmz_date = Now();
    info.external_fa = OrdinaryFile;
    // The negative window size makes zlib write raw deflate data without its own header, as zip
    // entries need it.
    Check(zipOpenNewFileInZip4_64(
        m_Zip.get(), clean.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, m_Level, 0, -MAX_WBITS, DEF_MEM_LEVEL,
        Z_DEFAULT_STRATEGY, nullptr, 0, MadeHere, isPlain ? 0 : NameIsUtf8, size > LargestSmallEntry));
}

void ZipWriter::Write(std::string_view bytes) {
    // minizip takes the length as an unsigned int, so larger data goes in pieces: 2.5 GiB are
    // written as 1, 1 and 0.5 GiB.
    for (; !bytes.empty(); bytes.remove_prefix(std::min(bytes.size(), LargestPiece)))
        Check(zipWriteInFileInZip(m_Zip.get(), bytes.data(), static_cast<unsigned>(std::min(bytes.size(), LargestPiece))));
}

/*
 * Walks through a zip archive with minizip, which reads from a C++ stream through a table of
 * callbacks. The constructor finds the number of entries, Next moves to an entry and notes its
 * name, size and encryption flag, and Open and Read then deliver its bytes. Results of minizip go
 * through Check, which turns errors into FormatError.
 */
#include "client/tools/ZipReader.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <cctype>
#include <istream>
#include <minizip/unzip.h>

namespace {

std::istream& Self(void* stream) { return *static_cast<std::istream*>(stream); }

// The functions through which the zip library reads the stream.
zlib_filefunc64_def FunctionsOf(std::istream& stream) {
    // In the order of minizip's origins: 0 is the start, 1 the current position, 2 the end.
    static constexpr std::ios::seekdir Origins[] = {std::ios::beg, std::ios::cur, std::ios::end};
    zlib_filefunc64_def functions{};
    functions.opaque = &stream;
    // The stream itself serves as the opened "file" and is handed to the other callbacks. The name
    // is ignored, so the constructor can pass an empty one.
    functions.zopen64_file = [](void* stream, const void*, int) { return stream; };
    functions.zread_file = [](void*, void* stream, void* buffer, uLong size) -> uLong {
        return static_cast<uLong>(Self(stream).read(static_cast<char*>(buffer), static_cast<std::streamsize>(size)).gcount());
    };
    functions.ztell64_file = [](void*, void* stream) { return static_cast<ZPOS64_T>(Self(stream).tellg()); };
    functions.zseek64_file = [](void*, void* stream, ZPOS64_T offset, int origin) -> long {
        // A read that hit the end leaves the fail bit set, and seekg would then refuse to move.
        Self(stream).clear();
        return Self(stream).seekg(static_cast<std::streamoff>(offset), Origins[origin]) ? 0 : -1;
    };
    // Nothing is closed, because the stream belongs to the caller.
    functions.zclose_file = [](void*, void*) { return 0; };
    functions.zerror_file = [](void*, void* stream) { return Self(stream).bad() ? -1 : 0; };
    return functions;
}

// An archive without entries has only the record that ends an archive. The zip library doesn't find it there.
bool IsEmptyArchive(std::istream& stream) {
    char start[4] = {};
    stream.clear();
    stream.seekg(0);
    // A stream of less than 4 bytes leaves zeros in the array, which don't match.
    stream.read(start, sizeof start);
    return std::string_view(start, sizeof start) == "PK\5\6";
}

}  // namespace

ZipReader::ZipReader(std::istream& archive) : m_Zip(nullptr, &unzClose) {
    zlib_filefunc64_def functions = FunctionsOf(archive);
    m_Zip.reset(unzOpen2_64("", &functions));
    // m_Left is still 0 here, so Next returns false at once and never touches the null handle.
    if (!m_Zip && IsEmptyArchive(archive))
        return;
    unz_global_info64 info{};
    Check(m_Zip ? unzGetGlobalInfo64(m_Zip.get(), &info) : UNZ_BADZIPFILE);
    m_Left = info.number_entry;
}

void ZipReader::Check(int result) const {
    if (result == UNZ_OK)
        return;
    throw FormatError(m_HasBegun ? "\"" + m_Name + "\" is damaged in its archive." : "This is no zip archive, or a damaged one.");
}

bool ZipReader::Next() {
    if (m_Left == 0)
        return false;
    --m_Left;
    Check(m_HasBegun ? unzGoToNextFile(m_Zip.get()) : unzGoToFirstFile(m_Zip.get()));
    unz_file_info64 info{};
    // The first call only asks for the length of the name, the second one fills a string of that
    // length.
    Check(unzGetCurrentFileInfo64(m_Zip.get(), &info, nullptr, 0, nullptr, 0, nullptr, 0));
    std::string name(info.size_filename, '\0');
    Check(unzGetCurrentFileInfo64(m_Zip.get(), &info, name.data(), name.size(), nullptr, 0, nullptr, 0));
    m_Name = CleanName(name);
    m_HasBegun = true;
    // Bit 0 of the flags marks an encrypted entry.
    m_IsSecret = info.flag & 1;
    m_Rest = info.uncompressed_size;
    return true;
}

void ZipReader::Open() {
    if (m_IsSecret)
        throw FormatError("\"" + m_Name + "\" needs a password, and there is none.");
    Check(unzOpenCurrentFile(m_Zip.get()));
}

std::size_t ZipReader::Read(std::span<char> buffer) {
    const int count = unzReadCurrentFile(m_Zip.get(), buffer.data(), static_cast<unsigned>(buffer.size()));
    // Errors are negative and UNZ_OK is 0, so a count of 2048 becomes 0 and passes, while -3 stays
    // -3 and throws. This has to come before the subtraction, where a negative count would be cast
    // to a huge number.
    Check(std::min(count, UNZ_OK));
    m_Rest -= static_cast<std::uint64_t>(count);
    if (count == 0) {
        // The zip library only verifies the checksum of an entry that was read to its end.
        Check(m_Rest == 0 ? UNZ_OK : UNZ_BADZIPFILE);
        Check(unzCloseCurrentFile(m_Zip.get()));
    }
    return static_cast<std::size_t>(count);
}

std::string ZipReader::CleanName(std::string_view name) {
    // "C:\a" loses its drive, but "C:a" is kept as it is, since a slash has to follow the colon.
    const bool hasDrive =
        name.size() > 2 && std::isalpha(static_cast<unsigned char>(name[0])) && name[1] == ':' && (name[2] == '\\' || name[2] == '/');
    if (hasDrive)
        name.remove_prefix(2);
    // Each round cuts one part: "\\server\share\file" becomes "\share\file", then "\file". If no
    // backslash follows, min cuts the whole rest.
    if (name.starts_with("\\\\"))  // "\\server\share\file"
        for (int part = 0; part < 2; ++part)
            name.remove_prefix(std::min(name.find('\\', name.find_first_not_of('\\')), name.size()));
    // Removes all leading slashes of both kinds; a name made only of them becomes empty.
    std::string clean(name.substr(std::min(name.find_first_not_of("/\\"), name.size())));
    std::replace(clean.begin(), clean.end(), '\\', '/');
    return clean;
}

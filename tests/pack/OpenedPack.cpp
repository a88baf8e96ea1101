/*
 * Takes the bytes of a pack file apart into its uncompressed contents and blocks, and builds a
 * file from them again after they were changed. The constructor reads past the names and shapes to
 * the table of blocks and rewrites the stored sizes there for blocks kept without compression.
 * Close stores the blocks in just that way, so the table still fits as long as a block keeps its
 * length. Damage makes such changes in place, with the caller's random generator.
 */
#include "tests/pack/OpenedPack.h"

#include "engine/pack/Format.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <limits>

#include <zlib.h>

namespace {

std::string Unpacked(std::string_view stored, std::size_t size) {
    std::string bytes(size, '\0');
    uLongf length = size;
    uncompress(reinterpret_cast<Bytef*>(bytes.data()), &length, reinterpret_cast<const Bytef*>(stored.data()), stored.size());
    return bytes;
}

// Returns zlib data without compression. Its size only depends on the number of bytes, so damage to them leaves the sizes in Contents
// right.
std::string Stored(const std::string& bytes) {
    // compress2 takes size as the room there is and leaves the length it used in it, hence the
    // resize.
    uLongf size = compressBound(bytes.size());
    std::string stored(size, '\0');
    compress2(reinterpret_cast<Bytef*>(stored.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size(), 0);
    stored.resize(size);
    return stored;
}

}  // namespace

OpenedPack::OpenedPack(const std::string& file) {
    PackFormat::Header header;
    std::memcpy(&header, file.data(), sizeof header);
    const std::string contents = Unpacked(std::string_view(file).substr(sizeof header, header.ContentsStored), header.ContentsSize);
    PackReader in(contents);
    in.Text();
    for (std::uint32_t names = in.Count(); names; --names)
        in.Text();
    for (std::uint32_t shapes = in.Count(); shapes; --shapes) {
        in.Count();
        for (std::uint32_t fields = in.Count(); fields; --fields) {
            in.Count();
            in.Text();
        }
    }
    PackWriter out;
    // Left counts the bytes not read yet, so this copies unchanged all that the loops above only
    // stepped over.
    out.Data = contents.substr(0, contents.size() - in.Left());
    const std::uint32_t blocks = in.Count();
    out.Count(blocks);
    std::size_t at = sizeof header + header.ContentsStored;
    for (std::uint32_t i = 0; i < blocks; ++i) {
        // The two reads happen from left to right, as the table holds the stored size first.
        const std::uint32_t stored = in.Count(), size = in.Count();
        Blocks.push_back(Unpacked(std::string_view(file).substr(at, stored), size));
        out.Count(Stored(Blocks.back()).size());
        out.Count(size);
        at += stored;
    }
    Contents = out.Data + contents.substr(contents.size() - in.Left());
}

std::string OpenedPack::Close() const {
    const std::string contents = Stored(Contents);
    PackFormat::Header header{};
    std::memcpy(header.Mark, PackFormat::Mark, sizeof header.Mark);
    header.Version = PackFormat::Version;
    header.ContentsStored = static_cast<std::uint32_t>(contents.size());
    header.ContentsSize = static_cast<std::uint32_t>(Contents.size());
    std::string file(reinterpret_cast<const char*>(&header), sizeof header);
    file += contents;
    for (const std::string& block : Blocks)
        file += Stored(block);
    // The header goes in twice: first so that the checksum can run over the file, then with Check
    // filled in.
    header.Check = static_cast<std::uint32_t>(crc32(0, reinterpret_cast<const Bytef*>(file.data()) + PackFormat::CheckedFrom,
                                                    static_cast<uInt>(file.size() - PackFormat::CheckedFrom)));
    std::memcpy(file.data(), &header, sizeof header);
    return file;
}

void Damage(std::string& bytes, std::mt19937& random) {
    const auto below = [&](std::size_t end) { return std::uniform_int_distribution<std::size_t>(0, end - 1)(random); };
    // Makes one to four changes, none of which alters the length.
    for (std::size_t times = 1 + below(4); times && !bytes.empty(); --times) {
        char& byte = bytes[below(bytes.size())];
        // 5 and 6 both reach default, so odd floats come twice as often as any other kind.
        switch (below(7)) {
        case 0: byte = static_cast<char>(below(256)); break;
        case 1: byte = static_cast<char>(byte + (below(2) ? 1 : -1)); break;
        case 2: byte = static_cast<char>(byte ^ (1 << below(8))); break;
        case 3: byte = static_cast<char>(below(2) ? 0 : 255); break;
        case 4: {
            // Cut off at the end: with 10 bytes and byte at index 7, length is at most 3.
            const std::size_t length = std::min(1 + below(16), bytes.size() - static_cast<std::size_t>(&byte - bytes.data()));
            const std::size_t from = below(bytes.size() - length + 1);
            bytes.replace(static_cast<std::size_t>(&byte - bytes.data()), length, bytes.substr(from, length));
            break;
        }
        default: {  // an unusual float
            constexpr float infinity = std::numeric_limits<float>::infinity();
            const float odd = std::array{infinity, -infinity, std::nanf(""), 3e38f, -1e30f, 1e-40f, 1e9f, -1.0f}[below(8)];
            if (bytes.data() + bytes.size() - &byte >= 4)
                std::memcpy(&byte, &odd, 4);
        }
        }
    }
}

#pragma once

#include "engine/object/FieldType.h"

#include <cstdint>
#include <cstring>
#include <stdexcept>
#include <string>
#include <string_view>

// The project's own pack format, as omni-pack writes it and the engine reads it.
//
//     Header     24 bytes, see below
//     contents   zlib: name and tables of the pack
//     blocks     zlib each, one behind the other: the data of assets and scenes
//
// Numbers of fixed width are little-endian. A "count" is a varint: a number in groups of seven bits, low ones first,
// and the top bit of a byte says that another one follows. A text is a count of bytes and the bytes.
//
// Contents:
//     text       the pack's name
//     names      count, texts: names of classes and fields, to which the other tables refer by index
//     shapes     count, each: class name, count of fields, each: field name, text of its type. There is one for each
//                class and set of fields that is written. Fields that content doesn't set aren't written
//     blocks     count, each: stored size, unpacked size
//     assets     count, each: class name, own name (text), path (text), place
//     scenes     count, each: name (text), place
//     links      count, each: name of another pack, or nothing for built-in resources (text), path of an asset in it
//                (text), class name
// A place is three counts: the block's index, where in the unpacked block the data begins, and how long it is.
//
// Data of an asset that is no template:
//     shape      and the values of its fields
//
// Data of a scene or a template, all parents before their children, siblings in order:
//     objects    count, each: name (text), flags (byte, see ObjectFlags), parent (its place among the objects + 1, 0 at
//                the top), layer (byte) and tag (text) if flagged, count of components, each: its shape
//     values     those of every component, in the same order
//
// Values by the letter of their type:
//     b i l f d e 2 3 4 q c r    as they stand in memory: bool, 32 and 64 bit integer, float, double, enumeration,
//                                vectors, rotation, colour, rectangle
//     t          text
//     k          curve: two bytes for what it does before and after its keys, count, four floats a key
//     @          reference, a count: 0 null, 2n + 1 the n-th thing of the same scene or template, where each object is
//                followed by its components; 2n + 2 the n-th asset, where the pack's own are followed by its links. For
//                the first thing and the first asset, n is 0
//     [          list, followed by the letter of its elements: count, values
//     {          record: shape, values
namespace PackFormat {

struct Header {
    char Mark[8];                     // "omnipack"
    std::uint32_t Version;
    std::uint32_t Check;              // CRC-32 of everything behind this number
    std::uint32_t ContentsStored;
    std::uint32_t ContentsSize;
};
inline constexpr char Mark[] = {'o', 'm', 'n', 'i', 'p', 'a', 'c', 'k'};
inline constexpr std::uint32_t Version = 1;
inline constexpr std::size_t CheckedFrom = 16;

// Returns the name of a pack without its variant. A pack is called NAME.ENDING or, if there are several variants to
// choose from, NAME.ENDING.VARIANT; packs that refer to it accept any variant. No part of the name has a dot in it.
constexpr std::string_view WithoutVariant(std::string_view pack) {
    const std::size_t ending = pack.find('.');
    return pack.substr(0, ending == pack.npos ? ending : pack.find('.', ending + 1));
}

// The file name of the pack with the built-in resources. It is beside the folder that contains all other packs.
inline constexpr std::string_view ResourcesFile = "resources.pack";

// Small assets share a block, so that they compress well and one can still be read without all others.
inline constexpr std::uint32_t BlockSize = 64 << 10;
// Limits that no valid pack comes near: a damaged or hostile pack may claim any size.
inline constexpr std::uint32_t MaxContentsSize = 16 << 20;
inline constexpr std::uint32_t MaxBlockSize = 256 << 20;
inline constexpr std::uint32_t MaxObjects = 1 << 20;
inline constexpr std::uint32_t MaxListBytes = 64 << 20;
inline constexpr std::uint32_t MaxTypeLetters = 64;  // "[[i" is a list of lists of integers

enum ObjectFlags : std::uint8_t { SwitchedOff = 1, HasLayer = 2, HasTag = 4 };

constexpr char LetterOf(FieldKind kind) {
    switch (kind) {
    case FieldKind::Bool: return 'b';
    case FieldKind::Int: return 'i';
    case FieldKind::Int64: return 'l';
    case FieldKind::Float: return 'f';
    case FieldKind::Double: return 'd';
    case FieldKind::Text: return 't';
    case FieldKind::Enum: return 'e';
    case FieldKind::Vector2: return '2';
    case FieldKind::Vector3: return '3';
    case FieldKind::Vector4: return '4';
    case FieldKind::Quaternion: return 'q';
    case FieldKind::Color: return 'c';
    case FieldKind::Rect: return 'r';
    case FieldKind::Curve: return 'k';
    case FieldKind::Reference: return '@';
    case FieldKind::List: return '[';
    case FieldKind::Record: return '{';
    }
    return '?';
}

// Bytes of a value that is written as it stands in memory; 0 for all others.
constexpr std::size_t PlainSize(char letter) {
    switch (letter) {
    case 'b': return 1;
    case 'i':
    case 'f':
    case 'e': return 4;
    case 'l':
    case 'd':
    case '2': return 8;
    case '3': return 12;
    case '4':
    case 'q':
    case 'c':
    case 'r': return 16;
    default: return 0;
    }
}

}  // namespace PackFormat

// A pack, or a part of one, can't be read.
class PackError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// Takes pack data apart. Throws PackError instead of reading past its end.
class PackReader {
public:
    explicit PackReader(std::string_view data) : m_At(data.data()), m_End(data.data() + data.size()) {}

    std::size_t Left() const { return static_cast<std::size_t>(m_End - m_At); }

    const char* Bytes(std::size_t count) {
        if (count > Left())
            Damaged();
        const char* bytes = m_At;
        m_At += count;
        return bytes;
    }
    std::uint8_t Byte() { return static_cast<std::uint8_t>(*Bytes(1)); }
    std::uint32_t Count() {
        std::uint32_t value = 0;
        for (int shift = 0; shift < 35; shift += 7) {
            const std::uint8_t byte = Byte();
            if (shift == 28 && byte > 15)
                break;
            value |= static_cast<std::uint32_t>(byte & 127) << shift;
            if (byte < 128)
                return value;
        }
        Damaged();
    }
    // Reads how many elements follow, which take at least so many bytes each. Throws when the rest of the data is too
    // short for them, so that damaged data can't make the caller allocate too much memory.
    std::uint32_t CountOf(std::size_t leastBytesEach) {
        const std::uint32_t count = Count();
        if (count > Left() / leastBytesEach)
            Damaged();
        return count;
    }
    // Reads an index into a table of this length. Throws when it is beyond the end.
    std::uint32_t Index(std::size_t length) {
        const std::uint32_t index = Count();
        if (index >= length)
            Damaged();
        return index;
    }
    std::string_view Text() {
        const std::uint32_t length = Count();
        return {Bytes(length), length};
    }
    template <class T> T Plain() {
        T value;
        std::memcpy(&value, Bytes(sizeof value), sizeof value);
        return value;
    }

    [[noreturn]] static void Damaged() { throw PackError("the data is damaged"); }

private:
    const char* m_At;
    const char* m_End;
};

// Puts pack data together.
class PackWriter {
public:
    std::string Data;

    void Byte(std::uint8_t value) { Data.push_back(static_cast<char>(value)); }
    void Count(std::size_t value) {  // must fit into 32 bits
        for (; value >= 128; value >>= 7)
            Byte(static_cast<std::uint8_t>(value | 128));
        Byte(static_cast<std::uint8_t>(value));
    }
    void Text(std::string_view text) {
        Count(text.size());
        Data += text;
    }
    template <class T> void Plain(const T& value) { Data.append(reinterpret_cast<const char*>(&value), sizeof value); }
};

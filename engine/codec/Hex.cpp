#include "engine/codec/Hex.h"

#include "engine/base/Errors.h"

#include <charconv>

std::string Hex::Encode(std::string_view bytes) {
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const unsigned char byte : bytes)
        for (const int digit : {byte >> 4, byte & 15})
            text += "0123456789abcdef"[digit];
    return text;
}

std::string Hex::Decode(std::string_view text) {
    std::string bytes;
    bytes.reserve(text.size() / 2);
    for (std::size_t at = 0; at < text.size(); at += 2) {
        unsigned char byte = 0;
        const std::string_view digits = text.substr(at, 2);
        if (std::from_chars(digits.begin(), digits.end(), byte, 16).ptr != digits.begin() + 2)
            throw FormatError("This text is not hexadecimal.");
        bytes += static_cast<char>(byte);
    }
    return bytes;
}

#include "engine/codec/Base64.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <openssl/evp.h>

namespace {

// The library counts in int: texts go through it in pieces of this many letters, that is of three quarters as many bytes.
constexpr std::size_t PieceLetters = 1 << 20, PieceBytes = PieceLetters / 4 * 3;

unsigned char* In(std::string& text, std::size_t place) { return reinterpret_cast<unsigned char*>(text.data()) + place; }
const unsigned char* In(std::string_view text, std::size_t place) { return reinterpret_cast<const unsigned char*>(text.data()) + place; }

}  // namespace

std::string Base64::Encode(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4, '\0');
    for (std::size_t from = 0, to = 0; from < bytes.size(); from += PieceBytes, to += PieceLetters)
        EVP_EncodeBlock(In(text, to), In(bytes, from), static_cast<int>(std::min(PieceBytes, bytes.size() - from)));
    return text;
}

std::string Base64::Decode(std::string_view text) {
    // EVP_DecodeBlock would accept "=" anywhere.
    const std::size_t letters = text.find_last_not_of('=') + 1, filling = text.size() - letters;
    const bool isGood = text.size() % 4 == 0 && filling <= 2 && std::ranges::all_of(text.substr(0, letters), [](char c) {
                            return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '+' || c == '/';
                        });
    if (!isGood)
        throw FormatError("This text is not Base64.");
    std::string bytes(text.size() / 4 * 3, '\0');
    for (std::size_t from = 0, to = 0; from < text.size(); from += PieceLetters, to += PieceBytes)
        EVP_DecodeBlock(In(bytes, to), In(text, from), static_cast<int>(std::min(PieceLetters, text.size() - from)));
    bytes.resize(bytes.size() - filling);
    return bytes;
}

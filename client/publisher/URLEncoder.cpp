#include "client/publisher/URLEncoder.h"

#include "engine/base/Text.h"
#include "engine/base/Utf16.h"
#include "engine/codec/Hex.h"

#include <cctype>

std::string URLEncoder::Encode(std::string_view text) {
    std::string encoded;
    for (std::size_t byte = 0; byte < text.size();) {
        const char32_t character = Utf16::NextCharacter(text, byte);
        if (character < 128 && std::isalnum(static_cast<int>(character))) {
            encoded += static_cast<char>(character);
            continue;
        }
        std::string bytes;
        Utf16::AppendCharacter(bytes, character);
        for (const char part : bytes)
            encoded += "%" + ToUpper(Hex::Encode({&part, 1}));
    }
    return encoded;
}

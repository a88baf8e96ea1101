#include "client/assets/AssetbundleDES.h"

#include "engine/base/Utf16.h"
#include "engine/codec/Base64.h"
#include "engine/codec/Des.h"
#include "engine/codec/Hex.h"

namespace {

std::string KeyOf(std::string_view text) {
    std::string key;
    for (std::size_t byte = 0; byte < text.size();) {
        const char32_t character = Utf16::NextCharacter(text, byte);
        key += character < 0x80 ? static_cast<char>(character) : '?';
    }
    return key;
}

}  // namespace

std::string AssetbundleDES::EncryptDES(std::string_view text, std::string_view keyText) {
    const std::string key = KeyOf(keyText);
    return Hex::Encode(Base64::Encode(Des::Encrypt(text, key, key)));
}

std::string AssetbundleDES::DecryptDES(std::string_view cipherText, std::string_view keyText) {
    const std::string key = KeyOf(keyText);
    const std::string_view pairs = cipherText.substr(0, cipherText.size() / 2 * 2);
    return Utf16::ToUtf8(Utf16::FromUtf8(Des::Decrypt(Base64::Decode(Hex::Decode(pairs)), key, key)));
}

#include "engine/codec/RC4.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <openssl/rc4.h>

struct RC4::KEY : RC4_KEY {};

RC4::RC4() : _key(std::make_unique<KEY>()) {}
RC4::~RC4() = default;

void RC4::SetKey(std::string_view key) {
    if (key.empty())
        throw RangeError("An RC4 key has at least one byte.");
    RC4_set_key(_key.get(), static_cast<int>(std::min<std::size_t>(key.size(), 256)), reinterpret_cast<const unsigned char*>(key.data()));
}

void RC4::Crypt(std::span<char> bytes) {
    auto* const data = reinterpret_cast<unsigned char*>(bytes.data());
    ::RC4(_key.get(), bytes.size(), data, data);
}

#pragma once

#include <cstddef>

// XORs bytes with the low byte of a key; a second time restores them. This only hides them from a casual look.
inline void Mask(void* bytes, std::size_t count, int key) {
    auto* const first = static_cast<unsigned char*>(bytes);
    for (std::size_t i = 0; i < count; ++i)
        first[i] ^= static_cast<unsigned char>(key);
}

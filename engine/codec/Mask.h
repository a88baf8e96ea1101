#pragma once

#include <cstddef>

// Combines bytes with the low byte of a key; twice gives them back. Keeps casual eyes out, nobody else.
inline void Mask(void* bytes, std::size_t count, int key) {
    auto* const first = static_cast<unsigned char*>(bytes);
    for (std::size_t i = 0; i < count; ++i)
        first[i] ^= static_cast<unsigned char>(key);
}

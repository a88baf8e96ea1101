#pragma once

#include <cstdlib>

// What the environment says to tests that try random things: OMNI_FUZZ_ROUNDS=1000000 looks longer, OMNI_FUZZ_SEED elsewhere.
inline int FuzzSetting(const char* name, int standard) {
    const char* const text = std::getenv(name);
    return text ? std::atoi(text) : standard;
}

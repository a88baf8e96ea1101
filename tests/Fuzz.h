#pragma once

#include <cstdlib>

// A setting from the environment for tests with random input: OMNI_FUZZ_ROUNDS=1000000 runs them longer, OMNI_FUZZ_SEED chooses other
// random numbers.
inline int FuzzSetting(const char* name, int standard) {
    const char* const text = std::getenv(name);
    return text ? std::atoi(text) : standard;
}

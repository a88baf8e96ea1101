#pragma once

// Sizes for hash tables.
class PrimeTable {
public:
    // A prime that is at least so large: one of a table, in which each is about a fifth larger than the one before, or beyond
    // its end the next one that there is. The number itself where int holds no prime above it.
    static int GetPrime(int min);

    static bool IsPrime(int candidate);
};

#pragma once

// Sizes for hash tables.
class PrimeTable {
public:
    // Returns a prime of at least this size: from a table in which each is about a fifth larger than the one before, or beyond its end
    // the next prime. Returns the number itself when int holds no prime above it.
    static int GetPrime(int min);

    static bool IsPrime(int candidate);
};

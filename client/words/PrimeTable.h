#pragma once

// Sizes for hash tables.
class PrimeTable {
public:
    // Returns a prime of at least this size, not always the smallest one. Returns the number itself when there is no prime between it and
    // the largest int.
    static int GetPrime(int min);

    static bool IsPrime(int candidate);
};

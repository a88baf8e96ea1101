#pragma once

#include <random>
#include <string>
#include <vector>

// A pack taken apart, from the bytes of its file. Close puts it together again with the right checksums, so that damage in its
// contents gets past them.
struct OpenedPack {
    std::string Contents;
    std::vector<std::string> Blocks;

    explicit OpenedPack(const std::string& file);
    std::string Close() const;
};

// Changes a few random bytes, as a fault or an attacker would.
void Damage(std::string& bytes, std::mt19937& random);

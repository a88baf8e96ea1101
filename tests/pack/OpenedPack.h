#pragma once

#include <random>
#include <string>
#include <vector>

// A pack taken apart. Close puts it together again with the right checksums, so that damage in its contents gets past them.
struct OpenedPack {
    std::string Contents;
    std::vector<std::string> Blocks;

    explicit OpenedPack(const std::string& file);
    std::string Close() const;
};

// A few wrong bytes, as a fault or a foe would leave them.
void Damage(std::string& bytes, std::mt19937& random);

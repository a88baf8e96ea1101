#pragma once

#include "engine/pack/PackFile.h"

#include <cstdint>
#include <functional>
#include <string_view>
#include <utility>

// Reads over values of a pack's data without making anything of them. For any thread.
class PackedValues {
public:
    static constexpr int MaxDepth = 64;  // deeper than any sensible record, and far from the end of the stack

    // Gets each reference as it stands in the data.
    using Visit = std::function<void(std::uint32_t reference)>;
    explicit PackedValues(const PackFile& file, Visit visit = nullptr) : m_File(file), m_Visit(std::move(visit)) {}

    void OfAsset(std::string_view data) const;
    void OfTree(std::string_view data) const;  // of a scene or a template
    // One value, by the letters of its type. Throws PackError when there is none, or more within it than can be right.
    void Skip(PackReader& in, std::string_view letters, int depth = 0) const;

private:
    void SkipFields(PackReader& in, std::uint32_t shape, int depth) const;

    const PackFile& m_File;
    Visit m_Visit;
};

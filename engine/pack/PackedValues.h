#pragma once

#include "engine/pack/PackFile.h"

#include <cstdint>
#include <functional>
#include <string_view>
#include <utility>

// Skips values in a pack's data, and tells which references are in them. Makes no objects. For any thread.
class PackedValues {
public:
    static constexpr int MaxDepth = 64;  // deeper than any sensible record, and far from the end of the stack

    // Gets each reference as the number that is in the data: see "@" in Format.h.
    using Visit = std::function<void(std::uint32_t reference)>;
    explicit PackedValues(const PackFile& file, Visit visit = nullptr) : m_File(file), m_Visit(std::move(visit)) {}

    void OfAsset(std::string_view data) const;
    void OfTree(std::string_view data) const;  // of a scene or a template
    // Skips one value of the type with these letters. Throws PackError when the data is damaged or nested too deeply.
    void Skip(PackReader& in, std::string_view letters, int depth = 0) const;

private:
    void SkipFields(PackReader& in, std::uint32_t shape, int depth) const;

    const PackFile& m_File;
    Visit m_Visit;
};

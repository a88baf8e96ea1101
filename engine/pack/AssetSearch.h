#pragma once

#include "engine/pack/PackFile.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

// Finds out from the data of one pack to which assets its assets and scenes refer. Makes nothing, and works on any thread.
class AssetSearch {
public:
    // The search leaves out the assets for which `isKnown` is true. `isKnown` has an element for each of the pack's own
    // assets, by place, and behind those one for each of the pack's links.
    AssetSearch(std::shared_ptr<PackFile> file, std::vector<bool> isKnown) : m_File(std::move(file)), m_IsKnown(std::move(isKnown)) {}

    // Whether assets of a class can refer to others.
    static bool MayRefer(std::string_view className);

    void Follow(std::uint32_t place);
    void FollowScene(const PackFile::Place& scene);

    struct Found {
        std::uint32_t Place;
        std::shared_ptr<const PackFile::Block> Block;
    };
    std::vector<Found> Referring;      // assets that can refer to others, each behind those that it refers to, except in cycles
    std::vector<std::uint32_t> Plain;  // assets that refer to no others; they aren't unpacked yet
    std::vector<std::uint32_t> Links;

private:
    std::shared_ptr<const PackFile::Block> BlockOf(const PackFile::Place& place);
    template <class Read> void FollowAll(const Read& read);

    std::shared_ptr<PackFile> m_File;
    std::vector<bool> m_IsKnown;
    std::vector<std::pair<std::uint32_t, std::shared_ptr<const PackFile::Block>>> m_Blocks;
    int m_Depth = 0;
};

#pragma once

#include "engine/object/Ref.h"
#include "engine/pack/AssetSearch.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <span>
#include <vector>

class AssetRead;
class Pack;

// Does the work for one AssetRead. Worker threads find out what the assets refer to, also in other packs, and unpack
// the data. From that, the assets are made between frames, piece by piece, so that no frame gets long. Workers also
// decode pictures, before anybody has to wait for them.
class AssetReader : public std::enable_shared_from_this<AssetReader> {
public:
    static std::shared_ptr<AssetRead> Read(Pack& pack, std::vector<std::uint32_t> places);
    // Reads the assets that a scene refers to.
    static std::shared_ptr<AssetRead> ReadFor(Pack& pack, const PackFile::Place& scene);

    AssetReader(Pack& pack, std::vector<std::uint32_t> places);

private:
    using Block = std::shared_ptr<const PackFile::Block>;
    struct Group {
        Ref<Pack> In;
        std::vector<AssetSearch::Found> Assets;
    };

    void Need(Pack& pack, const std::vector<std::uint32_t>& places);
    void Search(Pack& pack, std::function<void(AssetSearch&)> follow);
    void TakeFound(Pack& pack, AssetSearch& search);
    void ReadPlain(Pack& pack, std::vector<std::uint32_t> places);
    void Work(std::function<void()> work, std::function<void()> finish);
    void EndWork();
    void Make(const Ref<Pack>& pack, std::span<const std::uint32_t> places, const Block& block);
    void MakeReferring();
    void GiveResults();
    void Then(std::function<void()> step);
    std::vector<bool>& KnownIn(const Pack& pack);

    const std::shared_ptr<AssetRead> m_Read;
    const Ref<Pack> m_Pack;
    const std::vector<std::uint32_t> m_Asked;
    std::map<int, std::vector<bool>> m_Known;  // by the pack's Id and the asset's place; true: the asset is made, or being read
    std::vector<Group> m_Referring;            // assets that can refer to others, in groups, in the order they were found in
    int m_UnderWay = 0;
};

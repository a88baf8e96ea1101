#pragma once

#include "engine/object/Ref.h"
#include "engine/pack/Pack.h"
#include "engine/pack/PackFile.h"
#include "engine/pack/StoredObjects.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

class Scene;

// An open pack's file and the assets that were made of it.
struct Pack::Contents final : StoredObjects::AssetSource {
    using BlockPointer = std::shared_ptr<const PackFile::Block>;

    explicit Contents(std::shared_ptr<PackFile> file);
    ~Contents();

    // Places of the assets of that name and class, or of all of the class, in pack order.
    std::vector<std::uint32_t> Find(std::string_view name, const ClassInfo* type) const;
    std::vector<std::uint32_t> FindAll(const ClassInfo* type) const;

    // Makes the asset if need be. None, with a log line, when it can't be read. Its block may be unpacked already.
    Object* Get(std::uint32_t place, BlockPointer block);
    // While there is one, it lists what is made of any pack.
    struct NewAssets {
        std::vector<Ref<Object>> All;
        NewAssets() { s_NewAssets = this; }
        ~NewAssets() { s_NewAssets = nullptr; }
    };
    Object* GetAsset(std::uint32_t place) override { return Get(place, nullptr); }
    void SetAsset(std::uint32_t place, Object* asset) override { Assets[place] = asset; }

    // Those that have been made.
    std::span<const Ref<Object>> OwnAssets() const { return std::span(Assets).first(File->Assets().size()); }

    const PackFile::Scene* FindScene(std::string_view name) const;
    void MakeScene(const PackFile::Scene& scene, Scene& into);

    std::shared_ptr<PackFile> File;
    std::vector<Ref<Object>> Assets;  // by place in the file, missing until asked for; those of links behind them

    // Where a link leads: no pack when there is nothing.
    std::pair<Pack*, std::uint32_t> TargetOf(std::uint32_t link) const;

private:
    bool IsOfClass(std::uint32_t place, const ClassInfo* type) const;
    Object* FollowLink(std::uint32_t place);

    static inline NewAssets* s_NewAssets = nullptr;
    StoredObjects m_Objects;
    std::vector<bool> m_IsDamaged;  // by place. Read and told of once: others may refer to it many times
    std::vector<bool> m_ToldOfLink;  // one that leads nowhere is told of once
};

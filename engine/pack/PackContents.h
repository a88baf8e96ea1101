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

    // Return the places (indexes in Assets) of the pack's own assets that answer to a name, or of all. With `type`, only of those that
    // are of this class or a class derived from it.
    std::vector<std::uint32_t> Find(std::string_view name, const ClassInfo* type) const;
    std::vector<std::uint32_t> FindAll(const ClassInfo* type) const;

    // Returns the asset at a place, and makes it first if need be. Null when the asset can't be read, or when a link leads to none:
    // the log says so once. `block` is the unpacked block with the asset's data, or null if the caller doesn't have it.
    Object* Get(std::uint32_t place, BlockPointer block);
    // While an instance exists, it lists all assets that are made, of any pack.
    struct NewAssets {
        std::vector<Ref<Object>> All;
        NewAssets() { s_NewAssets = this; }
        ~NewAssets() { s_NewAssets = nullptr; }
    };
    Object* GetAsset(std::uint32_t place) override { return Get(place, nullptr); }
    void SetAsset(std::uint32_t place, Object* asset) override { Assets[place] = asset; }

    // The pack's own assets by place, without the targets of its links. Null where the asset wasn't made yet, or was destroyed.
    std::span<const Ref<Object>> OwnAssets() const { return std::span(Assets).first(File->Assets().size()); }

    const PackFile::Scene* FindScene(std::string_view name) const;
    void MakeScene(const PackFile::Scene& scene, Scene& into);

    std::shared_ptr<PackFile> File;
    std::vector<Ref<Object>> Assets;  // null if not made yet, or destroyed; after the pack's own assets, the targets of its links

    // Returns the pack and place that a link leads to. `link` is the link's place in Assets, behind the pack's own assets. The pack is
    // null when it isn't open or has no such asset.
    std::pair<Pack*, std::uint32_t> TargetOf(std::uint32_t link) const;

private:
    bool IsOfClass(std::uint32_t place, const ClassInfo* type) const;
    Object* FollowLink(std::uint32_t place);

    static inline NewAssets* s_NewAssets = nullptr;
    StoredObjects m_Objects;
    std::vector<bool> m_IsDamaged;  // by place: the asset can't be read. It isn't tried again for each reference to it
    std::vector<bool> m_ToldOfLink;  // by index in File->Links(): the target is missing, and the log says so already
};

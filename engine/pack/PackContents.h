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

    // Returns the asset, and makes it first if need be. Null, with a log line, when it can't be read. `block` is the
    // unpacked block that it is in, or null.
    Object* Get(std::uint32_t place, BlockPointer block);
    // While an instance exists, it lists all assets that are made, of any pack.
    struct NewAssets {
        std::vector<Ref<Object>> All;
        NewAssets() { s_NewAssets = this; }
        ~NewAssets() { s_NewAssets = nullptr; }
    };
    Object* GetAsset(std::uint32_t place) override { return Get(place, nullptr); }
    void SetAsset(std::uint32_t place, Object* asset) override { Assets[place] = asset; }

    // The pack's own assets, without those of links. Missing where none has been made yet.
    std::span<const Ref<Object>> OwnAssets() const { return std::span(Assets).first(File->Assets().size()); }

    const PackFile::Scene* FindScene(std::string_view name) const;
    void MakeScene(const PackFile::Scene& scene, Scene& into);

    std::shared_ptr<PackFile> File;
    std::vector<Ref<Object>> Assets;  // by place in the file, missing until asked for; those of links behind them

    // The pack and place that a link leads to. The pack is null when there is no such asset.
    std::pair<Pack*, std::uint32_t> TargetOf(std::uint32_t link) const;

private:
    bool IsOfClass(std::uint32_t place, const ClassInfo* type) const;
    Object* FollowLink(std::uint32_t place);

    static inline NewAssets* s_NewAssets = nullptr;
    StoredObjects m_Objects;
    std::vector<bool> m_IsDamaged;  // by place: can't be read. Not tried again, as many may refer to it
    std::vector<bool> m_ToldOfLink;  // by link: leads nowhere, which is only logged once
};

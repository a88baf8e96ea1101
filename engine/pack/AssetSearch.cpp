/*
 * Walks the references in one pack's data depth first, from an asset or a scene, and sorts the
 * places it meets into Referring, Plain and Links. Follow and FollowAll call each other for this,
 * and m_IsKnown keeps a place from being listed twice. Links end the walk, as their data is in
 * another pack.
 */
#include "engine/pack/AssetSearch.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/PackedValues.h"

#include <algorithm>

namespace {

bool HasReference(const ClassInfo& type, int depth);

// Only records add to the depth. Those at depths 0 to 8 are looked into, and one at 9 counts as
// having a reference, which at worst costs a needless search.
bool HasReference(const FieldType& type, int depth) {
    switch (type.Kind) {
    case FieldKind::Reference: return true;
    case FieldKind::List: return HasReference(*type.Element, depth);
    case FieldKind::Record: return depth > 8 || HasReference(type.GetClass(), depth + 1);  // a record may contain lists of its own class
    default: return false;
    }
}

bool HasReference(const ClassInfo& type, int depth) {
    return std::ranges::any_of(type.Fields, [depth](const StoredField& field) { return HasReference(*field.Type, depth); });
}

}  // namespace

bool AssetSearch::MayRefer(std::string_view className) {
    const ClassInfo* const type = ClassInfo::Find(className);
    return type && (type->IsA(Class<SceneObject>::Info()) || HasReference(*type, 0));
}

void AssetSearch::Follow(std::uint32_t place) {
    if (place >= m_IsKnown.size() || m_IsKnown[place])
        return;
    // Marked before its references are followed, so that a cycle ends at the test above instead of
    // going round forever.
    m_IsKnown[place] = true;
    if (place >= m_File->Assets().size())
        return Links.push_back(place);
    const PackFile::Asset& asset = m_File->Assets()[place];
    if (!MayRefer(asset.Class))
        return Plain.push_back(place);
    const auto block = BlockOf(asset.Where);
    FollowAll([&](const PackedValues& values) {
        if (asset.Class == Class<SceneObject>::Info().Name)
            values.OfTree(block->At(asset.Where));
        else
            values.OfAsset(block->At(asset.Where));
    });
    Referring.push_back({place, block});
}

void AssetSearch::FollowScene(const PackFile::Place& scene) {
    const auto block = BlockOf(scene);
    FollowAll([&](const PackedValues& values) { values.OfTree(block->At(scene)); });
}

template <class Read> void AssetSearch::FollowAll(const Read& read) {
    std::vector<std::uint32_t> places;
    read(PackedValues(*m_File, [&](std::uint32_t reference) {
        // Keeps only references to assets: 6 is place 2, while 5 is the third thing of the same
        // scene or template, and 0 is null.
        if (reference && !(reference & 1))
            places.push_back(reference / 2 - 1);
    }));
    if (++m_Depth > 100)  // a hostile pack could overflow the stack
        PackReader::Damaged();
    for (const std::uint32_t place : places)
        Follow(place);
    --m_Depth;
}

// Remembers the blocks: assets that refer to others are small, and often lie in the same one.
std::shared_ptr<const PackFile::Block> AssetSearch::BlockOf(const PackFile::Place& place) {
    const auto known = std::ranges::find(m_Blocks, place.Block, &decltype(m_Blocks)::value_type::first);
    return known != m_Blocks.end() ? known->second : m_Blocks.emplace_back(place.Block, m_File->Unpack(place.Block)).second;
}

/*
 * Makes the objects of one open pack on demand and remembers them by place. Get returns what
 * Assets already holds, follows a link into another pack, or unpacks a block and lets m_Objects
 * make the asset, which can lead back to Get for assets that it refers to. Unpacked blocks pass
 * through s_Recent, which all packs share and which has no lock, so Get and MakeScene must not run
 * on two threads at once.
 */
#include "engine/pack/PackContents.h"

#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/pack/Resources.h"

#include <algorithm>
#include <array>

namespace {

// Keeps the small blocks that were unpacked last: assets that are loaded one after another are often in the same block.
class RecentBlocks {
public:
    // The slots are filled in turn: the fifth small block replaces the first, even if that one was
    // just used. A replaced block lives on while a caller holds it.
    Pack::Contents::BlockPointer Get(PackFile& file, std::uint32_t number) {
        for (const Recent& recent : m_Blocks)
            if (recent.File == &file && recent.Number == number)
                return recent.Block;
        auto block = file.Unpack(number);
        // Limits what is held to four blocks of twice BlockSize. A larger block is unpacked again
        // at each request.
        if (block->Size <= 2 * PackFormat::BlockSize)
            m_Blocks[m_Next++ % m_Blocks.size()] = {&file, number, block};
        return block;
    }
    // Entries are found by the file's address. Once the file is gone, a new PackFile could get the
    // same address and would be given the old blocks.
    void Forget(const PackFile& file) {
        for (Recent& recent : m_Blocks)
            if (recent.File == &file)
                recent = {};
    }

private:
    struct Recent {
        const PackFile* File = nullptr;
        std::uint32_t Number = 0;
        std::shared_ptr<const PackFile::Block> Block;
    };
    std::array<Recent, 4> m_Blocks;
    std::size_t m_Next = 0;
} s_Recent;

using PackFormat::WithoutVariant;

// Returns the open pack with this name or, if there is none, the one with another variant that was opened last. Else null.
Pack* FindPack(std::string_view name) {
    Pack* variant = nullptr;
    // With variants A, B and C of a pack opened in this order, a search for B takes A, replaces it
    // with B and then keeps B, as C isn't an exact match. A search for D ends with C.
    for (Pack* pack : Pack::All())
        if (WithoutVariant(pack->Name()) == WithoutVariant(name) && !(variant && variant->Name() == name && pack->Name() != name))
            variant = pack;
    return variant;
}

}  // namespace

// File has to stay the first member: the others are sized from it, and the parameter is empty
// after the move.
Pack::Contents::Contents(std::shared_ptr<PackFile> file)
    : File(std::move(file)),
      Assets(File->Assets().size() + File->Links().size()),
      m_Objects(*File, *this),
      m_IsDamaged(File->Assets().size()),
      m_ToldOfLink(File->Links().size()) {}

Pack::Contents::~Contents() { s_Recent.Forget(*File); }

bool Pack::Contents::IsOfClass(std::uint32_t place, const ClassInfo* type) const {
    // Without a type, even assets of a class that the program doesn't know are accepted. With one,
    // those never match.
    if (!type)
        return true;
    const ClassInfo* own = ClassInfo::Find(File->Assets()[place].Class);
    return own && own->IsA(*type);
}

std::vector<std::uint32_t> Pack::Contents::Find(std::string_view name, const ClassInfo* type) const {
    std::vector<std::uint32_t> found = File->Find(name);
    std::erase_if(found, [&](std::uint32_t place) { return !IsOfClass(place, type); });
    return found;
}

std::vector<std::uint32_t> Pack::Contents::FindAll(const ClassInfo* type) const {
    std::vector<std::uint32_t> found;
    for (std::uint32_t place = 0; place < File->Assets().size(); ++place)
        if (IsOfClass(place, type))
            found.push_back(place);
    return found;
}

// With 10 assets and 3 links, places 0 to 9 are the pack's own, 10 to 12 are links, and 13 means
// damaged data.
Object* Pack::Contents::Get(std::uint32_t place, BlockPointer block) {
    if (place >= Assets.size())
        PackReader::Damaged();
    if (Object* asset = Assets[place].Get())
        return asset;
    if (place >= File->Assets().size())
        return FollowLink(place);
    if (m_IsDamaged[place])
        return nullptr;

    // An asset makes those that it refers to, recursively. A hostile pack could have a chain that overflows the stack.
    static int depth = 0;
    // The count is shared by all packs, so a chain that runs through links is limited, too. This
    // throws before the count is raised and outside the try, so the asset at this place isn't
    // marked as damaged.
    if (depth == 100)
        PackReader::Damaged();
    ++depth;
    const PackFile::Asset& asset = File->Assets()[place];
    try {
        // A block that the caller passes must be the one that asset.Where names: At checks only
        // the bounds.
        if (!block)
            block = s_Recent.Get(*File, asset.Where.Block);
        m_Objects.MakeAsset(place, block->At(asset.Where));
        if (s_NewAssets)
            s_NewAssets->All.push_back(Assets[place]);
    } catch (const std::exception& error) {
        m_IsDamaged[place] = true;
        Log::Error("can't read " + std::string(asset.Path) + " of pack " + File->Name() + ": " + error.what());
    }
    --depth;
    return Assets[place].Get();
}

// Find also answers to bare names, so IsPath has to confirm each hit: a link to "Icon" must not
// end at B/Icon.png. Only own assets are found, so a link never leads to another link. If the
// link's class is unknown, the path alone decides.
std::pair<Pack*, std::uint32_t> Pack::Contents::TargetOf(std::uint32_t link) const {
    const PackFile::Link& to = File->Links()[link - File->Assets().size()];
    if (Pack* const pack = to.Pack.empty() ? Resources::BuiltIn() : FindPack(to.Pack))
        for (const std::uint32_t place : pack->m_Contents->Find(to.Path, ClassInfo::Find(to.Class)))
            if (PackFile::IsPath(pack->m_Contents->File->Assets()[place], to.Path))
                return {pack, place};
    return {};
}

Object* Pack::Contents::FollowLink(std::uint32_t place) {
    const std::size_t number = place - File->Assets().size();
    const auto [pack, placeThere] = TargetOf(place);
    Object* const target = pack ? pack->m_Contents->GetAsset(placeThere) : nullptr;
    if (!target && !m_ToldOfLink[number]) {
        m_ToldOfLink[number] = true;
        const PackFile::Link& link = File->Links()[number];
        Log::Error("pack " + File->Name() + " refers to " + std::string(link.Path) + " of " +
                   (link.Pack.empty() ? "the built-in resources" : "pack " + std::string(link.Pack)) + ", which isn't there");
    }
    // A target that was found is returned directly by the next Get. Null makes the next Get follow
    // the link again, so it works once the other pack is open.
    Assets[place] = target;
    return target;
}

const PackFile::Scene* Pack::Contents::FindScene(std::string_view name) const {
    for (const PackFile::Scene& scene : File->Scenes())
        if (EqualsIgnoringCase(scene.Name, name))
            return &scene;
    return nullptr;
}

// Errors aren't caught here, unlike in Get, and reach the caller. The local `block` keeps the
// bytes alive while the scene is made from them.
void Pack::Contents::MakeScene(const PackFile::Scene& scene, Scene& into) {
    const BlockPointer block = s_Recent.Get(*File, scene.Where.Block);
    m_Objects.MakeScene(block->At(scene.Where), into);
}

/*
 * Turns a list of places in a pack, or a scene, into assets that exist, with the slow part on
 * workers. Need splits places into plain ones, whose blocks go to ReadPlain, and referring ones,
 * which go to an AssetSearch; TakeFound feeds what that finds back into Need, also for other
 * packs. m_UnderWay counts the work in progress, and when it falls to zero, MakeReferring queues
 * the referring assets and, last, GiveResults. The worker's part of a job touches none of the
 * reader's members, which have no lock.
 */
#include "engine/pack/AssetReader.h"

#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/Rendering.h"
#include "engine/draw/Texture2D.h"
#include "engine/pack/Pack.h"
#include "engine/pack/PackContents.h"
#include "engine/pack/PackJobs.h"

#include <algorithm>
#include <ranges>
#include <utility>

// Work and Then call shared_from_this, so a shared_ptr must own the reader before anything is
// started. The work therefore starts in Read and ReadFor, not here.
AssetReader::AssetReader(Pack& pack, std::vector<std::uint32_t> places)
    : m_Read(std::make_shared<AssetRead>()), m_Pack(&pack), m_Asked(std::move(places)) {}

std::shared_ptr<AssetRead> AssetReader::Read(Pack& pack, std::vector<std::uint32_t> places) {
    const auto reader = std::make_shared<AssetReader>(pack, std::move(places));
    for (const std::uint32_t place : reader->m_Asked)
        reader->m_Read->m_Needed.emplace_back(pack.m_Contents->Assets[place]);  // assets that exist already must not be unloaded meanwhile
    // Counts as work of its own while Need starts jobs. If all assets are known already, no job
    // starts, and EndWork below still takes the count from 1 to 0, so that GiveResults gets
    // queued.
    ++reader->m_UnderWay;
    reader->Need(pack, reader->m_Asked);
    reader->EndWork();
    return reader->m_Read;
}

std::shared_ptr<AssetRead> AssetReader::ReadFor(Pack& pack, const PackFile::Place& scene) {
    const auto reader = std::make_shared<AssetReader>(pack, std::vector<std::uint32_t>());
    // Starts one job in any case, so the count needn't be held up as in Read. Nothing was asked
    // for by place, so the results stay empty.
    reader->Search(pack, [scene](AssetSearch& search) { search.FollowScene(scene); });
    return reader->m_Read;
}

// --- What is needed ---

std::vector<bool>& AssetReader::KnownIn(const Pack& pack) {
    // Filled from the assets that exist when the pack is first met, then updated by Need and
    // TakeFound. A std::map doesn't move its elements, so callers may keep the reference while
    // other packs are added.
    std::vector<bool>& known = m_Known[pack.Id()];
    if (known.empty())
        for (const Ref<Object>& asset : pack.m_Contents->Assets)
            known.push_back(static_cast<bool>(asset));
    return known;
}

void AssetReader::Need(Pack& pack, const std::vector<std::uint32_t>& places) {
    std::vector<bool>& known = KnownIn(pack);
    std::vector<std::uint32_t> plain, referring;
    for (const std::uint32_t place : places)
        if (known[place])
            continue;
        else if (AssetSearch::MayRefer(pack.m_Contents->File->Assets()[place].Class))
            referring.push_back(place);
        else
            plain.push_back(place);
    for (const std::uint32_t place : plain)
        known[place] = true;
    ReadPlain(pack, std::move(plain));
    // The referring places are still false in `known`: the search gets a copy of it, and Follow
    // would skip a place that is true there. TakeFound marks them once they are found.
    if (!referring.empty())
        Search(pack, [referring = std::move(referring)](AssetSearch& search) {
            for (const std::uint32_t place : referring)
                search.Follow(place);
        });
}

void AssetReader::Search(Pack& pack, std::function<void(AssetSearch&)> follow) {
    const auto search = std::make_shared<AssetSearch>(pack.m_Contents->File, KnownIn(pack));
    Work([search, follow = std::move(follow)] { follow(*search); },
         [this, search, in = Ref(&pack)] {
             if (in)
                 TakeFound(*in, *search);
         });
}

void AssetReader::TakeFound(Pack& pack, AssetSearch& search) {
    std::vector<bool>& known = KnownIn(pack);
    for (const AssetSearch::Found& found : search.Referring)
        known[found.Place] = true;
    m_Referring.push_back({&pack, std::move(search.Referring)});
    Need(pack, search.Plain);

    std::vector<std::pair<Pack*, std::vector<std::uint32_t>>> others;
    for (const std::uint32_t link : search.Links) {
        known[link] = true;
        const auto [target, place] = pack.m_Contents->TargetOf(link);
        if (!target)
            continue;
        // Gathers the places by pack, so that another pack gets one call of Need, and at most one
        // search, for all links found here.
        const auto other = std::ranges::find(others, target, &decltype(others)::value_type::first);
        (other != others.end() ? *other : others.emplace_back(target, std::vector<std::uint32_t>())).second.push_back(place);
    }
    for (const auto& [other, places] : others)
        Need(*other, places);
}

// Unpacks each block once, for all assets in it.
void AssetReader::ReadPlain(Pack& pack, std::vector<std::uint32_t> places) {
    const auto file = pack.m_Contents->File;
    const auto blockOf = [&](std::uint32_t place) { return file->Assets()[place].Where.Block; };
    // Brings places of one block together if the table lists them side by side: places 7, 3 and 4
    // in blocks 1, 0 and 0 become one job for 3 and 4 and one for 7.
    std::ranges::sort(places);
    for (auto first = places.begin(); first != places.end();) {
        const std::uint32_t number = blockOf(*first);
        const auto end = std::find_if(first, places.end(), [&](std::uint32_t place) { return blockOf(place) != number; });
        const auto block = std::make_shared<Block>();
        Work([file, number, block] { *block = file->Unpack(number); },
             [this, block, in = Ref(&pack), ofBlock = std::vector(first, end)] { Make(in, ofBlock, *block); });
        first = end;
    }
}

void AssetReader::Work(std::function<void()> work, std::function<void()> finish) {
    ++m_UnderWay;
    m_Read->m_Jobs.push_back(PackJobs::Start([work = std::move(work)](PackJob&) { work(); },
                                             [self = shared_from_this(), finish = std::move(finish)](PackJob&) {
                                                 // Comes before EndWork, so that new work is counted
                                                 // first: if a search ends at a count of 1 and starts
                                                 // two unpacking jobs, the count goes to 3 and then
                                                 // 2, and doesn't reach 0 too early.
                                                 finish();
                                                 self->EndWork();
                                             }));
}

void AssetReader::EndWork() {
    if (--m_UnderWay == 0)
        MakeReferring();
}

// --- Making it ---

namespace {

void SendToDevice(const Mesh* mesh) try {
    if (mesh)
        GraphicsDevice::Get().ShapeOf(*mesh);
} catch (const GraphicsError&) {
    // There is no graphics device. Drawing fails, too, and logs that.
}

}  // namespace

// Queues a step that needs no worker. It isn't counted in m_UnderWay, so it can't set off
// MakeReferring a second time.
void AssetReader::Then(std::function<void()> step) {
    m_Read->m_Jobs.push_back(PackJobs::Start(nullptr, [self = shared_from_this(), step = std::move(step)](PackJob&) { step(); }));
}

// Makes assets that are in one block. If unpacking it has failed, `block` is null: then Get tries again, and logs the error.
void AssetReader::Make(const Ref<Pack>& pack, std::span<const std::uint32_t> places, const Block& block) {
    const Pack::Contents::NewAssets made;
    for (const std::uint32_t place : places)
        if (pack)
            m_Read->m_Needed.emplace_back(pack->m_Contents->Get(place, block));
    for (const Ref<Object>& asset : made.All) {
        if (dynamic_cast<const Mesh*>(asset.Get()) && Rendering::IsWatched())
            Then([mesh = Ref(static_cast<const Mesh*>(asset.Get()))] { SendToDevice(mesh.Get()); });
        const auto* const picture = dynamic_cast<const Texture2D*>(asset.Get());
        auto decode = picture ? picture->Preparation() : nullptr;
        if (!decode)
            continue;
        // If decoding fails, `take` stays empty. The picture is then decoded again when it is drawn, which logs the error.
        const auto take = std::make_shared<std::function<void()>>();
        m_Read->m_Jobs.push_back(PackJobs::Start([decode = std::move(decode), take](PackJob&) { *take = decode(); },
                                                 [take](PackJob&) {
                                                     if (*take)
                                                         (*take)();
                                                 }));
    }
}

// Begins with the group that was found last, as the earlier ones refer to it.
void AssetReader::MakeReferring() {
    for (Group& group : std::ranges::reverse_view(m_Referring))
        for (auto first = group.Assets.begin(); first != group.Assets.end();) {
            // Only neighbours in the same block share a step, so blocks 2, 2, 5, 2 give three
            // steps. Sorting as in ReadPlain could put an asset before those that it refers to.
            const Block block = first->Block;
            std::vector<std::uint32_t> places;
            for (; first != group.Assets.end() && first->Block == block; ++first)
                places.push_back(first->Place);
            Then([this, block, in = group.In, places = std::move(places)] { Make(in, places, block); });
        }
    m_Referring.clear();
    // Has to run after the steps above: a known asset that isn't made yet would give a null
    // result.
    Then([this] { GiveResults(); });
}

// An asset that couldn't be made stays null: its error is in the log. An asset that was never tried, because an error
// ended the search before, is made now.
void AssetReader::GiveResults() {
    if (!m_Pack)
        return;
    Pack::Contents& contents = *m_Pack->m_Contents;
    const std::vector<bool>& known = KnownIn(*m_Pack);
    for (const std::uint32_t place : m_Asked)
        m_Read->m_Results.emplace_back(known[place] ? contents.Assets[place].Get() : contents.GetAsset(place));
}

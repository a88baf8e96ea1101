/*
 * Opens and closes resource packs and answers requests for their assets and scenes. Each way of
 * opening reads a PackFile and then passes through Enlist, which refuses a second pack with the
 * same stored name and adds the new one to s_Packs. Loading looks up places in the pack's Contents
 * and makes the objects at once, or hands the places to AssetReader. Work for later goes through
 * PackJobs, and FinishReads completes it between frames. The lists here have no lock, so code on
 * worker threads must leave them alone.
 */
#include "engine/pack/Pack.h"

#include "engine/base/Files.h"
#include "engine/device/Memory.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"
#include "engine/pack/AssetReader.h"
#include "engine/pack/PackContents.h"
#include "engine/pack/PackJobs.h"
#include "engine/pack/Resources.h"
#include "engine/pack/UnusedAssets.h"

#include <algorithm>
#include <span>
#include <utility>

// Scenes of all open packs and of the built-in resources.
class PackScenes final : public Scenes::Source {
public:
    bool Has(std::string_view name) override { return Find(name).first != nullptr; }
    void Build(std::string_view name, Scene& into) override;
    std::shared_ptr<Operation> ReadAhead(std::string_view name) override;

private:
    static std::pair<Pack*, const PackFile::Scene*> Find(std::string_view name);
};

namespace {

std::vector<Pack*> s_Packs;
std::vector<Ref<Object>> s_Left;  // assets that outlived their pack
bool s_HasUnloaded = false;       // set by UnloadUnused. The next FinishReads gives the memory, free by then, back to the system
PackScenes s_Scenes;

}  // namespace

Pack::Pack(std::shared_ptr<PackFile> file) : m_Name(file->Name()), m_Contents(std::make_unique<Contents>(std::move(file))) {
    ObjectTable::Own(*this);
}

Pack::~Pack() { std::erase(s_Packs, this); }  // a script may have destroyed it instead of closing it

namespace {

void LogUnreadable(const std::string& what, const std::string& why) { Log::Error("can't open " + what + ": " + why); }

}  // namespace

// Compares the names stored in the files, not their paths and not Name(), which SetName can
// change. So a copy of an open pack under another file name is refused, too.
Pack* Pack::Enlist(const std::string& what, std::shared_ptr<PackFile> file) {
    for (const Pack* const open : s_Packs)
        if (open->m_Contents->File->Name() == file->Name()) {
            LogUnreadable(what, file->Name() + " is open already");
            return nullptr;
        }
    // The source is the same object for every pack and searches s_Packs at each call, so it
    // needn't hear of packs that open or close later.
    Scenes::SetSource(&s_Scenes);
    return s_Packs.emplace_back(new Pack(std::move(file)));
}

Pack* Pack::OpenBuiltIn(const std::string& file) {
    // Tested first, so that a missing file gives null without an error in the log. A file that
    // exists but can't be read is still logged by Open.
    if (!Files::Exists(file))
        return nullptr;
    Pack* pack = Open(file);
    std::erase(s_Packs, pack);  // All doesn't list the built-in resources, so that nobody closes them
    return pack;
}

const std::vector<Pack*>& Pack::All() { return s_Packs; }

Pack* Pack::Open(const std::string& file) {
    const std::string what = "pack " + file;
    try {
        return Enlist(what, PackFile::Open(PackFile::FileStream(file)));
    } catch (const std::exception& error) {
        LogUnreadable(what, error.what());
        return nullptr;
    }
}

Pack* Pack::OpenBytes(std::string bytes) {
    const std::string what = "a pack in memory";
    try {
        return Enlist(what, PackFile::Open(PackFile::BytesStream(std::move(bytes))));
    } catch (const std::exception& error) {
        LogUnreadable(what, error.what());
        return nullptr;
    }
}

std::shared_ptr<PackRead> Pack::OpenLater(const std::string& file) {
    // The file is opened only when the job calls this function, so a missing file becomes the
    // job's error and not an exception here.
    return OpenLater("pack " + file, [file] { return PackFile::FileStream(file); });
}

std::shared_ptr<PackRead> Pack::OpenLater(std::shared_ptr<ReadStream> stream) {
    return OpenLater("a pack from a stream", [stream = std::move(stream)] { return stream; });
}

// Starts a job with two steps that share `file`, a slot on the heap: the first step fills it, and
// the second takes the pack out of it. When the first step throws, the slot stays null and the
// second logs the job's error.
std::shared_ptr<PackRead> Pack::OpenLater(std::string what, std::function<std::shared_ptr<ReadStream>()> openStream) {
    auto read = std::make_shared<PackRead>();
    auto file = std::make_shared<std::shared_ptr<PackFile>>();
    read->m_Job = PackJobs::Start(
        [file, openStream = std::move(openStream)](PackJob& job) { *file = PackFile::Open(openStream(), &job.Progress); },
        [file, waiting = std::weak_ptr(read), what = std::move(what)](PackJob& job) {
            // Held weakly, because the PackRead holds the job: a strong pointer would keep the
            // PackRead alive, and it could no longer be seen that the caller has given up.
            const auto read = waiting.lock();
            if (!read)
                return;  // nobody waits for the pack any more, so nobody would close it
            if (*file)
                read->m_Result = Enlist(what, std::move(*file));
            else
                LogUnreadable(what, job.Error);
        });
    return read;
}

bool Pack::HoldsScenes() const { return !m_Contents->File->Scenes().empty(); }

std::vector<std::string> Pack::SceneNames() const {
    std::vector<std::string> names;
    for (const PackFile::Scene& scene : m_Contents->File->Scenes())
        names.emplace_back(scene.Name);
    return names;
}

// Asks only for the pack's own assets, not for scenes, and makes nothing. So true doesn't promise
// that Load can read the asset.
bool Pack::Contains(std::string_view name) const { return !m_Contents->File->Find(name).empty(); }

Object* Pack::Load(std::string_view name, const ClassInfo* type) {
    // Several assets can answer to one name: A/Icon.png at place 3 and B/Icon.png at place 7 both
    // answer to "Icon.png". Places come in rising order, so the one at 3 is chosen. If that one
    // can't be read, the result is null, and 7 isn't tried.
    const std::vector<std::uint32_t> found = m_Contents->Find(name, type);
    return found.empty() ? nullptr : m_Contents->GetAsset(found.front());
}

std::vector<Object*> Pack::LoadAll(const ClassInfo* type) {
    std::vector<Object*> assets;
    for (const std::uint32_t place : m_Contents->FindAll(type))
        if (Object* asset = m_Contents->GetAsset(place))
            assets.push_back(asset);
    return assets;
}

std::shared_ptr<AssetRead> Pack::LoadLater(std::string_view name, const ClassInfo* type) {
    std::vector<std::uint32_t> found = m_Contents->Find(name, type);
    // Keeps only the place that Load would choose. The minimum matters when nothing was found: a
    // plain resize to 1 would add place 0, an asset that nobody asked for.
    found.resize(std::min<std::size_t>(found.size(), 1));
    return AssetReader::Read(*this, std::move(found));
}

std::shared_ptr<AssetRead> Pack::LoadAllLater(const ClassInfo* type) { return AssetReader::Read(*this, m_Contents->FindAll(type)); }

void Pack::Unload(bool assetsToo) {
    // Targets of links aren't in this list, so assets of other packs stay untouched. Assets that
    // remain go to s_Left, since UnloadUnused can't reach them through s_Packs any more.
    for (const Ref<Object>& asset : m_Contents->OwnAssets())
        if (asset && assetsToo)
            DestroyNow(asset.Get());
        else if (asset)
            s_Left.push_back(asset);
    std::erase(s_Packs, this);
    MarkDestroyed();
}

void Pack::UnloadAll(bool assetsToo) {
    // Each Unload removes its pack from s_Packs, which ends this loop and would upset an iteration
    // over the vector.
    while (!s_Packs.empty())
        s_Packs.back()->Unload(assetsToo);
}

std::shared_ptr<Operation> Pack::UnloadUnused() {
    auto read = std::make_shared<PackRead>();
    // There is nothing to read, so the job has no first step. The PackRead only lets the caller
    // wait; its Result stays null.
    read->m_Job = PackJobs::Start(nullptr, [](PackJob&) {
        std::vector<Object*> assets;
        const auto add = [&](std::span<const Ref<Object>> some) {
            for (const Ref<Object>& asset : some)
                if (asset)
                    assets.push_back(asset.Get());
        };
        // Without this, the list would grow with each pack that is closed without its assets.
        std::erase_if(s_Left, [](const Ref<Object>& asset) { return !asset; });
        add(s_Left);
        for (const Pack* pack : s_Packs)
            add(pack->m_Contents->OwnAssets());
        // The built-in resources aren't in s_Packs, so their assets are added separately.
        if (const Pack* builtIn = Resources::BuiltIn())
            add(builtIn->m_Contents->OwnAssets());
        for (Object* asset : UnusedAssets::Among(assets))
            DestroyNow(asset);
        s_HasUnloaded = true;
    });
    return read;
}

void Pack::FinishReads() {
    if (std::exchange(s_HasUnloaded, false))
        Memory::GiveBack();
    PackJobs::Finish(Clock::FixedFrameTime() > 0);
}

void Pack::DropReads() { PackJobs::Drop(); }

bool PackRead::IsDone() const { return m_Job->IsDone; }
float PackRead::Progress() const { return m_Job->Progress; }

bool AssetRead::IsDone() const {
    return std::ranges::all_of(m_Jobs, [](const auto& job) { return job->IsDone; });
}

// With 2 of 4 jobs done this gives 0.5. If 2 more jobs are added, 2 of 6 would be 0.33, so 0.5 is
// returned until more than 3 are done. Without jobs the divisor is 1, not 0.
float AssetRead::Progress() const {
    const auto done = std::ranges::count_if(m_Jobs, [](const auto& job) { return job->IsDone; });
    // Never falls, although jobs are added: pictures that were just read have to be decoded, too.
    m_Progress = std::max(m_Progress, static_cast<float>(done) / static_cast<float>(std::max<std::size_t>(m_Jobs.size(), 1)));
    return m_Progress;
}

std::vector<Object*> AssetRead::Results() const {
    std::vector<Object*> results;
    if (!IsDone())
        return results;
    for (const Use<Object>& asset : m_Results)
        if (asset)
            results.push_back(asset.Get());
    return results;
}

// The built-in resources come before open packs, and a pack opened earlier before a later one. The
// scene pointer leads into the pack's file, so it must not be kept once the pack is gone.
std::pair<Pack*, const PackFile::Scene*> PackScenes::Find(std::string_view name) {
    if (Pack* builtIn = Resources::BuiltIn())
        if (const PackFile::Scene* scene = builtIn->m_Contents->FindScene(name))
            return {builtIn, scene};
    for (Pack* pack : s_Packs)
        if (const PackFile::Scene* scene = pack->m_Contents->FindScene(name))
            return {pack, scene};
    return {};
}

void PackScenes::Build(std::string_view name, Scene& into) {
    const auto [pack, scene] = Find(name);
    if (!scene)
        throw PackError("no open pack has the scene " + std::string(name));
    pack->m_Contents->MakeScene(*scene, into);
}

// Unlike Build, answers an unknown scene with null instead of an exception.
std::shared_ptr<Operation> PackScenes::ReadAhead(std::string_view name) {
    const auto [pack, scene] = Find(name);
    return scene ? AssetReader::ReadFor(*pack, scene->Where) : nullptr;
}

const Class<Pack> Pack::s_Class("Pack", [](Builder<Pack>& c) { c.Base<Object>(); });

/*
 * Turns a folder of content files into packs and stores them through PackStore, together with a
 * manifest and lists. Run first runs the content files to learn what each makes, then lists the
 * assets, reads the client's settings, builds the packs and writes what depends on all of them.
 * Later steps rely on m_Descriptions, m_Assets and m_Plans as the earlier ones left them. Several
 * threads share the content files and then the packs, with problems and digests kept under m_Lock.
 * A memory file holds the digests by which the next run decides what it can skip.
 */
#include "tools/omni-pack/Packing.h"

#include "client/framework/AppConst.h"
#include "client/framework/LuaConst.h"
#include "engine/audio/SoundReader.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/codec/Digest.h"
#include "engine/pack/Format.h"
#include "engine/picture/Picture.h"
#include "tools/omni-pack/Tables.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <filesystem>
#include <random>
#include <set>
#include <thread>

namespace {

constexpr std::string_view ManifestAsset = "AssetBundleManifest";
// Tells the client which pack a template is in; made here unless the content has one.
constexpr std::string_view TemplateTable = "lua/Config/client/PrefabDict.json";
// Lies in the output folder. Remember writes it at the end of a run, and the constructor of the
// next run reads it.
constexpr std::string_view MemoryFile = ".omni-pack";

// Returns the key in this file, which is created first if it is missing. Builds that run at the same time get the same key: only one of
// them can make the hard link.
std::string KeyIn(const std::string& file) {
    if (!Files::Exists(file)) {
        std::random_device random;
        // The key is written completely under a name of its own before it is linked, so no other
        // build can read a half-written file. If the link fails because another build has made the
        // file, the error is ignored on purpose, and the text read below is that build's key.
        const std::string own = file + "." + ToText(random());
        Files::WritePrivate(own, ToText(std::uniform_int_distribution(100'000, 199'999'999)(random)) + "\n");
        std::error_code someoneWasFaster;
        std::filesystem::create_hard_link(own, file, someoneWasFaster);
        Files::Delete(own);
    }
    return Files::ReadText(file);
}

// "Icon.png" is Icon, but texts only lose the ending ".bytes": "client.json.bytes" is client.json.
std::string AssetName(std::string_view path, bool isText) {
    std::string_view name = FileName(path);
    if (isText)
        return std::string(name.ends_with(".bytes") ? name.substr(0, name.size() - 6) : name);
    // Only the last ending goes: "a.b.png" becomes "a.b". Without a dot, rfind gives npos and the
    // whole name stays.
    return std::string(name.substr(0, name.rfind('.')));
}

// Cuts the last ending but keeps the folders: "UI/Icon.png" has 11 characters, its file name 8 and
// the dot is at 4, so 11 - 8 + 4 = 7 remain, "UI/Icon". Dots in folder names don't count. The file
// name has to contain a dot.
std::string WithoutEnding(std::string_view path) {
    return std::string(path.substr(0, path.size() - FileName(path).size() + FileName(path).rfind('.')));
}

bool IsMadeFrom(const ListedClass& type, std::string_view path) {
    return std::any_of(type.FileEndings.begin(), type.FileEndings.end(), [&](const std::string& ending) {
        // An empty ending would match every path, so it is skipped. The minimum keeps substr in
        // range when the path is shorter than the ending.
        return !ending.empty() && EqualsIgnoringCase(path.substr(path.size() - std::min(path.size(), ending.size())), ending);
    });
}

// Decodes the whole sound, since damage in the middle shows only then. With a Rate of 48000, up to
// 24000 missing frames are accepted and 24001 throw. FaultIn turns the exception into a text with
// the path.
void PlayThrough(std::string_view sound) {
    SoundReader reader(sound);
    std::array<std::int16_t, 1 << 16> samples;
    std::int64_t left = reader.FrameCount();
    while (const std::size_t count = reader.Read(samples))
        left -= static_cast<std::int64_t>(count);
    if (left > reader.Rate() / 2)  // some formats only estimate their length
        throw FormatError("The sound ends too early.");
}

// Checks a file that players get as it is, in a pack or beside the packs. Returns what is wrong with it, or an empty text.
std::string FaultIn(const std::string& path, const std::string& assetClass, const std::string& bytes) {
    // Only a FormatError becomes a returned text here. Other exceptions, such as a failed
    // allocation, go on to the caller.
    try {
        if (assetClass == "Texture2D")
            Picture::Decode(bytes);
        else if (assetClass == "AudioClip")
            PlayThrough(bytes);
    } catch (const FormatError& error) {
        return path + ": " + error.what();
    }
    if (path.ends_with(".lua"))
        return LuaConst::IsOfServers(path) ? path + ": scripts with such an ending are for servers; clients never read them"
                                           : ContentRunner::FaultIn(path, bytes);
    // A file that can't be parsed is reported with its line, as "path:12: ...". One that can is
    // then checked by Tables for what it contains.
    if (path.ends_with(".json") || path.ends_with(".json.bytes"))
        try {
            const std::string fault = Tables::FaultIn(path, Json::Parse(bytes));
            return fault.empty() ? fault : path + ": " + fault;
        } catch (const JsonError& error) {
            return path + ":" + ToText(error.Line) + ": " + error.what();
        }
    return {};
}

Json ListOf(const auto& texts) {
    Json list = Json::Array();
    for (const std::string& text : texts)
        list.Add(text);
    return list;
}

// Flattens nested lists, depth first: {A, {B, C}} gives A, B, C. The position in `things` is what
// ContentAsset::Item counts, so WhatIsMade, DataOf and Describe must all use this order. A false
// is skipped, while true, other values and tables with named fields set hasOthers. The pointers
// lead into `value`, which has to outlive them.
void AddThings(const ContentValue& value, std::vector<const ContentThing*>& things, bool& hasOthers) {
    if (value.What == ContentValue::Kind::Thing)
        things.push_back(value.Thing);
    else if (value.What == ContentValue::Kind::Table && value.Fields.empty())
        for (const ContentValue& item : value.Items)
            AddThings(item, things, hasOthers);
    else if (value.What != ContentValue::Kind::Bool || value.Bool)
        hasOthers = true;
}

}  // namespace

Packing::Packing(std::string content, std::string output, std::string server, const std::string& classFile, std::string keyFile)
    : m_Content(std::move(content)),
      m_Output(std::move(output)),
      m_KeyFile(std::move(keyFile)),
      m_Classes(classFile),
      m_Folder(m_Content),
      m_Runner(m_Content, m_Classes),
      m_Store(m_Output, std::move(server)) {
    // A changed program or class list can change every pack without any change in the content, so
    // both are part of the version.
    m_Version = Digest::Of(Files::ReadBytes("/proc/self/exe")) + m_Classes.Digest();
    // A missing or damaged memory isn't an error. m_Before then stays empty, and everything is run
    // and built anew.
    if (const std::string memory = Files::Join(m_Output, MemoryFile); Files::Exists(memory))
        try {
            m_Before = Json::Parse(Files::ReadBytes(memory));
        } catch (const JsonError&) {
        }
    // Taken out before the version is compared: even if the rest of the memory is dropped, Finish
    // still has to know which files earlier runs wrote.
    m_FilesBefore = m_Before["files"];
    m_BuiltIn = m_Before["builtIn"];
    if (!m_Before["version"].IsText() || m_Before["version"].Text() != m_Version)
        m_Before = {};
}

// Returns whether the run had no problems. A step that needs complete results of the ones before
// is left out as soon as there is a problem.
bool Packing::Run() {
    RunDescriptions();
    if (Problems.empty())
        ListAssets();
    // The settings have to be known before the first pack is built, since they are part of each
    // named pack's key and decide how the store writes it.
    if (Problems.empty()) {
        ReadClientSettings();
        BuildPacks();
    }
    // Runs even after other problems, so that one run reports as many mistakes as possible.
    CheckPlainFiles();
    if (Problems.empty()) {
        WriteManifest();
        CopyPlainFiles();
        NoteMissingPacks();
        NoteVersionLeftOut();
        NoteWhatNoUpdateBrings();
        GatherWarnings();
    }
    Remember();
    // Threads report in changing order, and one mistake may be found more than once. Sorting makes
    // the output the same each time and brings equal texts together for unique.
    std::sort(Problems.begin(), Problems.end());
    Problems.erase(std::unique(Problems.begin(), Problems.end()), Problems.end());
    return Problems.empty();
}

// Calls `work` once for each member of the map, from several threads. A member belongs to one
// thread, so `work` may change it without a lock; whatever members share needs one. The map must
// not lose members meanwhile.
template <class Map, class Work> void Packing::ForAll(Map& map, Work&& work) {
    std::vector<typename Map::value_type*> members;
    for (auto& member : map)
        members.push_back(&member);
    std::atomic<std::size_t> next = 0;
    const auto run = [&] {
        // Each thread takes the next free index, so one slow pack doesn't hold up the rest.
        // Exceptions are caught per member: the others still get their turn, and none of these
        // leaves a thread, which would end the program. A ContentError is reported as it is; other
        // errors get the member's name in front.
        for (std::size_t i = next++; i < members.size(); i = next++)
            try {
                work(members[i]->first, members[i]->second);
            } catch (const ContentError& error) {
                Report(error.what());
            } catch (const std::exception& error) {
                Report(members[i]->first + ": " + error.what());
            }
    };
    // Declared after all that the threads use, so it is destroyed first, and the jthreads join
    // before `next`, `members` and `run` go away. The calling thread works too: with 8 hardware
    // threads, at most 7 are started. If the number is unknown, which is reported as 0, it does
    // all the work alone.
    std::vector<std::jthread> threads;
    for (std::size_t i = 1; i < std::min<std::size_t>(members.size(), std::thread::hardware_concurrency()); ++i)
        threads.emplace_back(run);
    run();
}

void Packing::Report(const std::string& problem) {
    const std::scoped_lock lock(m_Lock);
    Problems.push_back(problem);
}

// Texts made by AddText come before files of the same path. m_Texts is read without a lock, so it
// must not change while packs are being built.
std::string Packing::BytesOf(const std::string& path) const {
    const auto made = m_Texts.find(path);
    return made == m_Texts.end() ? Files::ReadBytes(Files::Join(m_Content, path)) : made->second;
}

// Computes each digest outside the lock, so that threads don't wait for each other's files. Two
// may compute the same one, with the same result. A missing file has an empty digest: a remembered
// one stays valid while the file is missing and differs once it appears.
std::string Packing::DigestOf(const std::string& path) {
    {
        const std::scoped_lock lock(m_Lock);
        if (const auto known = m_Digests.find(path); known != m_Digests.end())
            return known->second;
    }
    const std::string file = Files::Join(m_Content, path);
    std::string digest = m_Texts.contains(path) || Files::Exists(file) ? Digest::Of(BytesOf(path)) : "";
    const std::scoped_lock lock(m_Lock);
    return m_Digests[path] = std::move(digest);
}

void Packing::RunDescriptions() {
    // All entries are made before the threads start; from then on they only look up entries and
    // fill their own.
    for (const auto& [pack, files] : m_Folder.Packs())
        for (const ContentSource& file : files)
            if (file.IsDescription)
                m_Descriptions[file.Path];
    ForAll(m_Descriptions, [this](const std::string& path, Description& description) {
        const Json& before = m_Before["descriptions"][path];
        const auto isSame = [this](const JsonMember& read) { return read.Value.Text() == DigestOf(read.Name); };
        const std::span<const JsonMember> read = before["read"].Members();
        // all_of is true for an empty list, so a file that isn't remembered has to be caught by
        // the first condition. Otherwise a new content file would count as unchanged.
        if (read.empty() || !std::all_of(read.begin(), read.end(), isSame))
            return RunDescription(path, description);
        // Result stays empty here. DataOf runs the file after all if its pack has to be built.
        for (const JsonMember& file : read)
            description.Read.push_back(file.Name);
        for (const Json& made : before["makes"].Elements())
            description.Makes.push_back({std::string(made[0].Text()), std::string(made[1].Text())});
    });
}

// Used for new and changed files, and by DataOf for a file that was skipped because nothing it
// read had changed. WhatIsMade throws if the returned value doesn't fit.
void Packing::RunDescription(const std::string& path, Description& description) {
    description.Result = m_Runner.Run(path);
    description.Makes = WhatIsMade(path, *description.Result);
    // Comes last: a file with a mistake has no Read, so it runs again the next time.
    description.Read.assign(description.Result->Read.begin(), description.Result->Read.end());
}

// A content file that returns an object makes a template, and one that returns a list of objects a scene. All others have to return an
// asset or a list of assets.
std::vector<Packing::Made> Packing::WhatIsMade(const std::string& path, const ContentFile& file) const {
    std::vector<const ContentThing*> things;
    // A file that returns just false would otherwise have neither things nor others, and things[0]
    // below would be read from an empty list.
    bool hasOthers = file.Result.What == ContentValue::Kind::Bool;  // AddThings ignores false, which a list may contain
    AddThings(file.Result, things, hasOthers);
    const bool isList = file.Result.What == ContentValue::Kind::Table;
    const auto isAsset = [this](const ContentThing* thing) {
        return !thing->IsObject && m_Classes.Find(thing->Class) && m_Classes.Find(thing->Class)->IsA("Asset");
    };
    const auto isObject = [](const ContentThing* thing) { return thing->IsObject; };

    // An empty Class marks a scene, which is named after its file: "maps/Town.lua" makes the scene
    // Town. An empty list counts too, as a scene without objects.
    if (!hasOthers && isList && std::all_of(things.begin(), things.end(), isObject))
        return {{"", AssetName(path, false)}};
    if (!hasOthers && !isList && isObject(things[0]))
        return {{"SceneObject", things[0]->Name}};
    if (hasOthers || !std::all_of(things.begin(), things.end(), isAsset))
        throw ContentError(path + ": it has to return an object (a template), a list of objects (a scene) or an asset");
    std::vector<Made> made;
    // Only an asset that is returned alone may go without a name and takes the file's. In a list,
    // even one with a single item, the name is needed to tell the assets apart.
    for (const ContentThing* thing : things) {
        if (isList && thing->Name.empty())
            throw ContentError(thing->Place, "one of several assets needs a name: " + thing->Class + " \"Name\" {...}");
        made.push_back({thing->Class, thing->Name.empty() ? AssetName(path, false) : thing->Name});
    }
    return made;
}

void Packing::ListAssets() {
    for (const auto& [pack, files] : m_Folder.Packs())
        ListAssetsOf(pack, files);
    // Both add assets, so they have to run before the index and the digest are made from m_Assets.
    AddTemplateTable();
    AddEncryptKey();

    std::string all;
    for (const ContentAsset& asset : m_Assets) {
        all += asset.Pack + "\n" + asset.Path + "\n" + asset.Class + "\n" + asset.Name + "\n";
        // Enters each asset under every path by which content may refer to it. If "ui/Box.lua"
        // makes only the asset Frame, that is found as "ui/Box.lua", "ui/Box" and "ui/Box/Frame".
        // Built-in assets get "resources/" in front. Several assets may share a path; Find then
        // chooses by class and variant.
        const std::string path = (asset.Pack.empty() ? "resources/" : "") + asset.Path;
        m_AssetsByPath[path].push_back(&asset);
        if (FileName(path).rfind('.') != std::string_view::npos)
            m_AssetsByPath[WithoutEnding(path)].push_back(&asset);
        if (m_Descriptions.contains(asset.File) && path.ends_with(".lua"))  // the file's only asset is also found as "File/Name"
            m_AssetsByPath[WithoutEnding(path) + "/" + asset.Name].push_back(&asset);
    }
    m_AssetsDigest = Digest::Of(all);
}

void Packing::ListAssetsOf(const std::string& pack, const std::vector<ContentSource>& files) {
    // Class and name of what content files describe. They are collected first, so that the second
    // loop can leave out the asset that a file would make by itself. Only the same class is
    // replaced: a described Texture2D "Icon" leaves the Sprite of Icon.png alone.
    std::set<std::pair<std::string, std::string>> described;
    std::multimap<std::string, ContentAsset> assets;  // by path in the pack
    // The map's pair copies the path into its key before the asset is moved into the value, so the
    // key isn't taken from an emptied string.
    const auto add = [&](ContentAsset asset) { assets.emplace(asset.Path, std::move(asset)); };
    for (const ContentSource& file : files) {
        if (!file.IsDescription)
            continue;
        const std::vector<Made>& makes = m_Descriptions[file.Path].Makes;
        // `item` has to be the index in Makes, as DataOf finds the thing by it again. A single
        // asset keeps the file's path; several get paths below it: "ui/Box.lua" with Frame and
        // Shadow gives "ui/Box/Frame" and "ui/Box/Shadow".
        for (std::size_t item = 0; item < makes.size(); ++item) {
            const Made& made = makes[item];
            described.insert({made.Class, made.Name});
            if (made.Class.empty())
                m_Plans[pack].Scenes.emplace_back(made.Name, file.Path);
            else
                add({pack, makes.size() == 1 ? file.PathInPack : WithoutEnding(file.PathInPack) + "/" + made.Name, made.Class, made.Name,
                     file.Path, item});
        }
    }
    for (const ContentSource& file : files) {
        if (file.IsDescription)
            continue;
        for (const ListedClass* type : ClassesMadeFrom(file)) {
            const std::string name = AssetName(file.Path, file.IsText || type->Name == "TextAsset");
            if (!described.contains({type->Name, name}))  // else a content file describes the asset
                add({pack, file.PathInPack, type->Name, name, file.Path});
        }
    }
    // The multimap sorts by path and keeps the order of insertion among equal ones, so the order
    // from ClassesMadeFrom survives. Plans and index hold pointers to the elements of m_Assets, so
    // its container must not move them when it grows.
    for (auto& [path, asset] : assets)
        m_Plans[pack].Assets.push_back(&m_Assets.emplace_back(std::move(asset)));
}

// A text file becomes a TextAsset and nothing else, whatever its ending. A file that no class
// takes is reported but doesn't stop the listing.
std::vector<const ListedClass*> Packing::ClassesMadeFrom(const ContentSource& file) {
    std::vector<const ListedClass*> classes;
    for (const auto& [name, type] : m_Classes.All())
        if (file.IsText ? name == "TextAsset" : IsMadeFrom(type, file.Path))
            classes.push_back(&type);
    if (classes.empty())
        Report(file.Path + ": no class is made from such files");
    // A class that refers to another asset of the same file, as a Sprite to its Texture2D, is mostly what content means. So it comes
    // first.
    std::sort(classes.begin(), classes.end(), [](const ListedClass* a, const ListedClass* b) {
        // The order matters in Find, which keeps the first of several assets that fit equally
        // well. Classes of the same sort go by name, so that the result doesn't vary.
        const bool aRefers = a->Find(a->FileField)->Type.Class, bRefers = b->Find(b->FileField)->Type.Class;
        return aRefers != bRefers ? aRefers : a->Name < b->Name;
    });
    return classes;
}

void Packing::AddTemplateTable() {
    Json table = Json::Object();
    std::map<std::string, const ContentAsset*> first;     // by name
    std::set<std::pair<std::string, std::string>> known;  // pack and template: variants may have the same templates
    const auto packOf = [](const ContentAsset& asset) { return std::string(PackFormat::WithoutVariant(asset.Pack)); };
    for (const ContentAsset& asset : m_Assets) {
        if (asset.Pack.empty() || asset.Class != "SceneObject")
            continue;
        const std::string name = ToLower(asset.Name);
        // Names are compared in lower case, and `other` is the first asset with this name,
        // possibly this one itself. The same name in two variants of one pack passes, since their
        // packs differ in `known`. It is reported if it comes twice in one pack, or in packs that
        // aren't variants of each other.
        const ContentAsset& other = *first.try_emplace(name, &asset).first->second;
        if (packOf(other) != packOf(asset) || !known.emplace(asset.Pack, name).second)
            Report(asset.File + ": there is a template \"" + asset.Name + "\" in " + other.File + " already");
    }
    const std::vector<const ContentAsset*>& assets = m_Plans[PackStore::ClientTables].Assets;
    const bool isWritten =
        std::any_of(assets.begin(), assets.end(), [](const ContentAsset* asset) { return EqualsIgnoringCase(asset->Path, TemplateTable); });
    // Comes after the loop, so that double names are reported even if the content brings its own
    // table.
    if (first.empty() || isWritten)
        return;
    for (const auto& [name, asset] : first)
        table.Set(name, packOf(*asset));
    AddText(PackStore::ClientTables, TemplateTable, table.Write());
}

void Packing::AddEncryptKey() {
    // Only made if there are built-in resources; the key alone doesn't bring about a pack for
    // them.
    if (m_Plans.contains(""))
        AddText("", "encrypt_key.txt", KeyIn(m_KeyFile));
}

// Reads from the ClientConfig asset how the client wants the packs that are installed with it.
void Packing::ReadClientSettings() {
    // Without built-in resources, or without a ClientConfig among them, the store keeps plain
    // packs, all of them installed.
    const auto resources = m_Plans.find("");
    if (resources == m_Plans.end())
        return;
    PackStore::Settings settings;
    for (const ContentAsset* asset : resources->second.Assets) {
        // `config` points into `run`, so `run` has to live as long as the fields are read.
        ContentFile run;
        const ContentThing* const config = asset->Class == "ClientConfig" ? Describe(*asset, run) : nullptr;
        if (!config)
            continue;
        // Once there is a ClientConfig, a missing IncludeAssetBundle means false, unlike the
        // default in Settings.
        settings.HasAll = false;
        for (const auto& [name, value] : config->Body.Fields)
            if (name == "XORKey")
                settings.MaskKey = static_cast<int>(std::clamp(value.Number, -0x1p31, 0x1p31 - 1));
            else if (name == "DESKey")
                settings.NameKey = value.Text;
            else if (name == "IncludeAssetBundle")
                settings.HasAll = value.Bool;
    }
    m_Store.Use(std::move(settings));
}

// Adds a text asset that has no file in the content.
void Packing::AddText(std::string_view pack, std::string_view path, std::string text) {
    const ContentAsset& made =
        m_Assets.emplace_back(ContentAsset{std::string(pack), std::string(path), "TextAsset", AssetName(path, true), std::string(path)});
    std::vector<const ContentAsset*>& assets = m_Plans[made.Pack].Assets;
    // Inserted before the first greater path, which keeps the order by path that ListAssetsOf
    // made: "encrypt_key.txt" goes between "a.txt" and "icon.png".
    assets.insert(std::find_if(assets.begin(), assets.end(), [&](const ContentAsset* one) { return one->Path > made.Path; }), &made);
    m_Texts[made.File] = std::move(text);
}

void Packing::BuildPacks() {
    // Looking up a plan with [] creates it, as AddTemplateTable does for the client's tables.
    // Plans that stayed empty must not become packs.
    std::erase_if(m_Plans, [](const auto& plan) { return plan.second.Assets.empty() && plan.second.Scenes.empty(); });
    PackCount = static_cast<int>(m_Plans.size());
    ForAll(m_Plans, [this](const std::string& name, Plan& plan) {
        const Json& before = m_Before["packs"][name];
        // The files baked into a pack are known only after building, so the remembered ones are
        // used to compare. If none of them changed and the store still has the pack in this size,
        // the old result is taken over with its key.
        if (before["key"] == Json(KeyOf(name, plan, before["baked"])) && m_Store.Has(name, before["size"].Integer())) {
            plan.Result = before;
            return;
        }
        BuildPack(name, plan);
        // The key is computed again with the files that were baked this time. A pack with problems
        // has no Result and so no key, and is built again next time.
        if (!plan.Result.IsNull())
            plan.Result.Set("key", KeyOf(name, plan, plan.Result["baked"]));
    });
}

// Returns a digest that is another one whenever the pack would change.
std::string Packing::KeyOf(const std::string& name, const Plan& plan, const Json& baked) {
    // The settings apply to the installed packs, not to the built-in resources, so those needn't
    // be built again for them.
    std::string all = name.empty() ? name : name + "\n" + m_Store.SettingsKey();
    std::set<std::string> files;
    // A content file counts with everything its run has read, so a change in a script it uses also
    // changes the key.
    const auto addFile = [&](const std::string& path) {
        const auto described = m_Descriptions.find(path);
        if (described == m_Descriptions.end())
            files.insert(path);
        else
            files.insert(described->second.Read.begin(), described->second.Read.end());
    };
    for (const ContentAsset* asset : plan.Assets) {
        all += "\n" + asset->Path + "\n" + asset->Class + "\n" + asset->Name;
        addFile(asset->File);
    }
    for (const auto& [scene, file] : plan.Scenes) {
        all += "\n" + scene;
        addFile(file);
    }
    for (const Json& file : baked.Elements())
        files.emplace(file.Text());
    // The set gives each file once and in a fixed order, so the key doesn't depend on the order in
    // which files were added.
    for (const std::string& file : files)
        all += "\n" + DigestOf(file);
    // Content files refer to assets by path. Which asset a path means can change when any pack gets or loses one.
    const bool refers = !plan.Scenes.empty() || std::any_of(plan.Assets.begin(), plan.Assets.end(), [this](const ContentAsset* asset) {
        return m_Descriptions.contains(asset->File);
    });
    return Digest::Of(all + (refers ? m_AssetsDigest : ""));
}

// Gathers the data of all assets and scenes before it looks at the problems, so that all mistakes
// of the pack are reported at once. With a problem nothing is written and plan.Result stays null.
void Packing::BuildPack(const std::string& name, Plan& plan) {
    PackData pack(name.empty() ? "resources" : name, plan.Assets);
    std::vector<std::string> problems;
    for (const ContentAsset* asset : plan.Assets)
        pack.AddAsset(DataOf(*asset, pack, plan, problems));
    for (const auto& [scene, file] : plan.Scenes)
        pack.AddScene(scene, DataOf(file, {}, pack, plan, problems));
    // Frees the results before the pack is put together, and also if there were problems, so that
    // memory holds only the packs being worked on.
    for (const ContentAsset* asset : plan.Assets)
        Forget(asset->File);
    for (const auto& [scene, file] : plan.Scenes)
        Forget(file);
    for (const std::string& problem : problems)
        Report(problem);
    if (!problems.empty())
        return;

    const std::string bytes = pack.Build();
    // Stored before Result is set: if writing throws, the pack isn't remembered as finished.
    m_Store.Write(name, bytes);
    plan.Result = Json::Object();
    plan.Result.Set("size", bytes.size());
    plan.Result.Set("digest", Digest::Of(bytes));
    plan.Result.Set("needs", ListOf(pack.Needs()));
    plan.Result.Set("baked", ListOf(plan.Baked));
    plan.Result.Set("warnings", ListOf(plan.Warnings));
    plan.Result.Set("texts", std::move(plan.Texts));
    ++PacksWritten;
    // A pack that was built anew may still have the same bytes, so written and changed packs are
    // counted apart. Without a usable memory, every written pack counts as changed.
    if (plan.Result["digest"] != m_Before["packs"][name]["digest"])
        ++PacksChanged;
}

std::string Packing::DataOf(const ContentAsset& asset, PackData& pack, Plan& plan, std::vector<std::string>& problems) {
    if (m_Descriptions.contains(asset.File))
        return DataOf(asset.File, asset.Item, pack, plan, problems);

    // The asset is a file as it is, or it refers to another asset of the same file, as a Sprite to its Texture2D.
    const ListedClass& type = *m_Classes.Find(asset.Class);
    const ListedField& field = *type.Find(type.FileField);
    PackWriter data;
    // The shape names just the field that takes the file, so exactly one value has to follow: the
    // bytes or a reference.
    data.Count(pack.ShapeOf(type.Name, {{field.Name, field.Type.Letters}}));
    if (!field.Type.Class) {
        const std::string bytes = BytesOf(asset.File);
        // Goes on after a fault, to find those of the other assets too. BuildPack drops the data
        // in the end.
        if (const std::string fault = FaultIn(asset.File, asset.Class, bytes); !fault.empty())
            problems.push_back(fault);
        // With an empty asking file, Find looks only from the top of the content, so it can't end
        // up at a file of the same name elsewhere.
        data.Text(bytes);
    } else if (const ContentAsset* other = Find(asset.File, *field.Type.Class, "")) {
        data.Count(pack.ReferenceTo(*other));
    } else {
        problems.push_back(asset.File + ": a " + type.Name + " needs a " + field.Type.Class->Name + " of the same file");
    }
    return data.Data;
}

// Returns the data of one of the templates or assets that a content file describes, or without `item` that of its scene.
std::string Packing::DataOf(const std::string& file, std::optional<std::size_t> item, PackData& pack, Plan& plan,
                            std::vector<std::string>& problems) {
    Description& description = m_Descriptions.at(file);
    // Empty if RunDescriptions could skip the file. No lock is needed: only the thread that builds
    // the file's pack uses its Result.
    if (!description.Result)
        RunDescription(file, description);
    std::vector<const ContentThing*> things;
    bool hasOthers = false;
    AddThings(description.Result->Result, things, hasOthers);

    DataWriter writer(m_Classes, *this, pack, m_Content, file);
    std::string data;
    if (!item)
        data = writer.Objects(things);
    else if (things[*item]->IsObject)
        data = writer.Objects({things[*item]});
    else
        data = writer.Asset(*things[*item]);
    // What the writer noted goes into the plan, from where BuildPack puts it into the remembered
    // result. So warnings and texts are still known in runs that don't build the pack.
    problems.insert(problems.end(), writer.Problems.begin(), writer.Problems.end());
    plan.Baked.merge(writer.Baked);
    plan.Warnings.insert(plan.Warnings.end(), writer.Warnings.begin(), writer.Warnings.end());
    for (const DataWriter::ShownText& text : writer.Texts)
        plan.Texts.Add(Json::Array().Add(text.Place).Add(text.Kind).Add(text.Id));
    return data;
}

// Runs the content file anew: another thread may be building its pack, and forgets the result then.
const ContentThing* Packing::Describe(const ContentAsset& asset, ContentFile& run) const {
    if (!m_Descriptions.contains(asset.File))
        return nullptr;
    run = m_Runner.Run(asset.File);
    std::vector<const ContentThing*> things;
    bool hasOthers = false;
    AddThings(run.Result, things, hasOthers);
    return things.at(asset.Item);
}

// Frees what a content file has returned. Only its own pack needs it.
void Packing::Forget(const std::string& file) {
    if (const auto description = m_Descriptions.find(file); description != m_Descriptions.end())
        description->second.Result.reset();
}

// Looks for an asset with this path as seen from the folder of the asking file, and then from each folder above. If there are several
// variants of the asset, the one that the path names or else that of the asking file comes first, then the plain asset.
const ContentAsset* Packing::Find(std::string_view path, const ListedClass& type, std::string_view fromFile) const {
    // For "icons/Coin" asked from "ui/shop/Shop.lua", the loop tries "ui/shop/icons/Coin",
    // "ui/icons/Coin" and "icons/Coin". The first cut removes the file's own name.
    const std::string own = VariantPath(fromFile).Variant;
    for (std::string folder(fromFile);;) {
        folder.resize(folder.find_last_of('/') == folder.npos ? 0 : folder.find_last_of('/'));
        const auto [place, named] = VariantPath(folder.empty() ? std::string(path) : folder + "/" + std::string(path));
        const std::string& variant = named.empty() ? own : named;
        const ContentAsset* best = nullptr;
        int bestFit = 0;
        if (const auto found = m_AssetsByPath.find(place); found != m_AssetsByPath.end())
            for (const ContentAsset* asset : found->second)
                if (m_Classes.Find(asset->Class)->IsA(type.Name)) {
                    const std::string other = VariantPath(asset->File).Variant;
                    // The wanted variant counts 3, the plain asset 2 and any other variant 1, so
                    // another variant is still better than nothing. Among equals the first listed
                    // stays, because only a greater fit replaces it.
                    const int fit = other == variant ? 3 : other.empty() ? 2 : 1;
                    if (fit > bestFit) {
                        best = asset;
                        bestFit = fit;
                    }
                }
        // A nearer folder wins even if one further up has a better variant. An empty folder was
        // the last one to try.
        if (best || folder.empty())
            return best;
    }
}

// Returns a variant of the asset's pack that lacks this asset, or an empty text. Built-in assets
// have no variants, and a file asking from the same variant as the asset's pack gets its own one.
std::string Packing::VariantWithout(const ContentAsset& asset, std::string_view fromFile) const {
    const std::string plain(PackFormat::WithoutVariant(asset.Pack)), own = VariantPath(fromFile).Variant;
    if (asset.Pack.empty() || (!own.empty() && asset.Pack == plain + own))
        return {};
    const auto isSame = [&asset](const ContentAsset* other) { return other->Path == asset.Path && other->Class == asset.Class; };
    // upper_bound starts behind the plain pack itself, so that one isn't looked at.
    for (auto plan = m_Plans.upper_bound(plain); plan != m_Plans.end() && PackFormat::WithoutVariant(plan->first) == plain; ++plan)
        if (std::ranges::none_of(plan->second.Assets, isSame))
            return plan->first;
    return {};
}

void Packing::WriteManifest() {
    std::vector<std::string> names;
    std::map<std::string, Json> packs;
    for (const auto& [name, plan] : m_Plans)
        if (!name.empty()) {
            names.push_back(name);
            packs[name] = plan.Result;
        }
    const ContentAsset manifest{PackStore::Platform, std::string(ManifestAsset), "PackManifest", std::string(ManifestAsset)};
    PackData pack(PackStore::Platform, {&manifest});
    PackWriter data;
    data.Count(pack.ShapeOf(manifest.Class, {{"m_Packs", "[t"}, {"m_Needs", "[[i"}}));
    // The values have to follow in the order of the shape: first all names, then for each pack, in
    // the same order, the list of those it needs.
    data.Count(names.size());
    for (const std::string& name : names)
        data.Text(name);
    data.Count(names.size());
    for (const std::string& name : names) {
        const Json& needs = packs[name]["needs"];
        data.Count(needs.Count());
        // Needed packs are written as positions in `names`: with a, b, d, the pack d is 2. The
        // binary search relies on the names being sorted, as they come from m_Plans, and on the
        // needed pack being among them.
        for (const Json& needed : needs.Elements())
            data.Plain(static_cast<std::int32_t>(std::lower_bound(names.begin(), names.end(), needed.Text()) - names.begin()));
    }
    pack.AddAsset(data.Data);
    const std::string bytes = pack.Build();
    m_Store.Write(PackStore::Platform, bytes);
    // Added after `names` was filled: the manifest doesn't list itself, but the file lists need
    // its size and digest as well.
    packs[PackStore::Platform] = Json::Object().Set("size", bytes.size()).Set("digest", Digest::Of(bytes));
    m_Store.WriteLists(packs);
}

void Packing::CheckPlainFiles() {
    // Passes no class, so these files are checked by their ending alone, as scripts or JSON;
    // pictures and sounds aren't decoded.
    for (const std::string& file : m_Folder.PlainFiles())
        if (const std::string fault = FaultIn(file, {}, Files::ReadBytes(Files::Join(m_Content, file))); !fault.empty())
            Report(fault);
}

// Kept apart from the check, because nothing is copied until the whole run is known to have no
// problems.
void Packing::CopyPlainFiles() {
    for (const std::string& file : m_Folder.PlainFiles())
        m_Store.WritePlain(file, Files::ReadBytes(Files::Join(m_Content, file)));
}

// Also remembers the finished packs of a run with problems, so that the next run needn't build them again. After such a run, the packs of
// earlier runs are still there, too.
void Packing::Remember() {
    Json memory = Json::Object(), descriptions = Json::Object(), packs = Json::Object();
    // Set first, so that the results of this run follow for the packs that were built. After a run
    // without problems, packs that left the content are forgotten.
    if (!Problems.empty())
        for (const JsonMember& pack : m_Before["packs"].Members())
            packs.Set(pack.Name, pack.Value);
    for (const auto& [path, description] : m_Descriptions) {
        Json read = Json::Object(), makes = Json::Array();
        for (const std::string& file : description.Read)
            read.Set(file, DigestOf(file));
        for (const Made& made : description.Makes)
            makes.Add(Json::Array().Add(made.Class).Add(made.Name));
        // A content file that failed has an empty Read. It is left out, so the next run doesn't
        // take it for unchanged.
        if (!description.Read.empty())
            descriptions.Set(path, Json::Object().Set("read", read).Set("makes", makes));
    }
    for (const auto& [name, plan] : m_Plans)
        if (!plan.Result.IsNull())
            packs.Set(name, plan.Result);
    memory.Set("version", m_Version).Set("descriptions", descriptions).Set("packs", packs).Set("builtIn", m_BuiltIn);
    // Finish is told whether the run was complete, because only then is it known which old files
    // nobody needs.
    memory.Set("files", m_Store.Finish(m_FilesBefore, Problems.empty()));
    // Written last, when the packs it speaks of have been stored.
    Files::Write(Files::Join(m_Output, MemoryFile), memory.Write());
}

// Notes and warnings about content that can be packed, but keeps players out or shows them less than its maker wants.
#include "client/config/KnownLanguages.h"
#include "client/framework/AppConst.h"
#include "engine/base/Nearest.h"
#include "engine/base/Text.h"
#include "tools/omni-pack/Packing.h"
#include "tools/omni-pack/ScriptNames.h"
#include "tools/omni-pack/Tables.h"

#include <algorithm>
#include <map>
#include <set>

namespace {

bool HasIgnoringCase(const std::vector<std::string_view>& names, std::string_view name) {
    return std::ranges::any_of(names, [name](std::string_view known) { return EqualsIgnoringCase(known, name); });
}

}  // namespace

// Notes missing packs without which the client can't start. It would only ask the player to try again, and not say why.
void Packing::NoteMissingPacks() {
    if (!m_Plans.contains(""))
        return;
    std::string missing;
    for (const char* folder :
         {"shader", "se", "lua/Config/client", "lua/Config/normal", "lua/Config/proto", "lua/Config/ui", "lua/Config/string"}) {
        const std::string pack = ToLower(Replace(folder, "/", "_")) + AppConst::ExtName;
        const auto found = m_Plans.lower_bound(pack);  // or a variant of it
        if (found == m_Plans.end() || !found->first.starts_with(pack))
            missing += (missing.empty() ? "" : ", ") + std::string(folder) + "/";
    }
    if (!missing.empty())
        Notes.push_back("missing: the game waits at its start for the packs of " + missing);
    if (!m_AssetsByPath.contains(Tables::ClientVersion))
        Notes.push_back(
            R"(missing: the game looks for its version, {"id": [1], "version": ["1.0.0"]}, in )" + std::string(Tables::ClientVersion));
}

std::string Packing::VersionOfContent() const {
    if (!m_AssetsByPath.contains(Tables::ClientVersion))
        return {};
    return std::string(Json::Parse(BytesOf(std::string(Tables::ClientVersion)))["version"][0].Text());
}

// Notes when no list of servers lets this version in: its players couldn't log in anywhere.
void Packing::NoteVersionLeftOut() {
    const std::string version = VersionOfContent();
    if (version.empty())
        return;
    std::string lists;
    for (const std::string& file : m_Folder.PlainFiles())
        if (FileName(file) == "server_list.json") {
            if (Tables::LetsIn(Json::Parse(BytesOf(file)), version))
                return;
            lists += (lists.empty() ? "" : ", ") + file;
        }
    if (!lists.empty())
        Notes.push_back("no servers let the version " + version + " of " + std::string(Tables::ClientVersion) + " in: " + lists);
}

// Notes changed built-in resources, which need a new build of the program. Their makers don't notice that: their own program has them.
void Packing::NoteWhatNoUpdateBrings() {
    const auto resources = m_Plans.find("");
    const std::string version = VersionOfContent();
    if (version.empty() || resources == m_Plans.end())
        return;
    const Json digest = resources->second.Result["digest"];
    const Json last = m_BuiltIn[m_BuiltIn["version"] == Json(version) ? "last" : "digest"];
    if (last.IsText() && !(last == digest))
        Notes.push_back("resources/ isn't as in the last version: an update doesn't bring that, only a new build of the program");
    m_BuiltIn = Json::Object().Set("version", version).Set("digest", digest).Set("last", last);
}

// Includes the warnings of packs that needn't be built again.
void Packing::GatherWarnings() {
    for (const auto& [name, plan] : m_Plans)
        for (const Json& warning : plan.Result["warnings"].Elements())
            Warnings.emplace_back(warning.Text());
    WarnOfUnknownLanguages();
    WarnOfMissingTexts();
    WarnOfUnknownTexts();
    WarnOfMissingSounds();
    WarnOfMissingPictures();
    WarnOfTablesOutOfReach();
    WarnOfUnknownSettings();
    WarnOfUnknownVariables();
    std::sort(Warnings.begin(), Warnings.end());
    Warnings.erase(std::unique(Warnings.begin(), Warnings.end()), Warnings.end());
}

// Warns of texts in languages that the client doesn't know, and of languages without texts, whose players read those of another language.
void Packing::WarnOfUnknownLanguages() {
    const auto warn = [this](const std::string& place, std::string_view written, std::string_view KnownLanguage::* form) {
        std::string known;
        std::string_view latest;
        for (const KnownLanguage& language : KnownLanguages) {
            if (language.*form == written)
                return;
            if (language.Variant != latest)  // Chinese and ChineseSimplified have the same packs
                known += (known.empty() ? "" : ", ") + std::string(language.*form);
            latest = language.Variant;
        }
        Warnings.push_back(place + ": the client knows no language " + std::string(written) + "; it has " + known);
    };
    std::map<std::string, std::string> folders;  // with texts, by their variants
    for (const auto& [path, tables] : m_AssetsByPath)
        if (path.find("StringConfig_") != path.npos)
            for (const ContentAsset* const table : tables)
                if (const std::string variant = VariantPath(table->File).Variant; !variant.empty())
                    folders[variant.substr(1)] = table->File.substr(0, table->File.rfind('/'));
    for (const auto& [variant, folder] : folders)
        warn(folder, variant, &KnownLanguage::Variant);
    const auto resources = m_Plans.find("");
    if (resources == m_Plans.end())
        return;
    for (const ContentAsset* const asset : resources->second.Assets) {
        ContentFile run;
        const ContentThing* const config = asset->Class == "ClientConfig" ? Describe(*asset, run) : nullptr;
        if (!config)
            continue;
        for (const auto& [name, value] : config->Body.Fields)
            if (name == "Languages")
                for (const ContentValue& language : value.Items) {
                    warn(asset->File, language.Text, &KnownLanguage::Name);
                    if (language.Text == "ChineseSimplified")
                        Warnings.push_back(asset->File + ": no phone asks for ChineseSimplified, but for Chinese");
                    for (const KnownLanguage& known : KnownLanguages)
                        if (known.Name == language.Text && !folders.empty() && !folders.contains(std::string(known.Variant)))
                            Warnings.push_back(asset->File + ": there are no texts in " + language.Text + ", whose folders end in ." +
                                               std::string(known.Variant));
                }
    }
}

// Returns the ids in a table, by file: a table has one file for each language.
std::map<std::string, std::set<std::int64_t>> Packing::NumbersIn(const std::vector<const ContentAsset*>& tables) const {
    std::map<std::string, std::set<std::int64_t>> numbers;
    for (const ContentAsset* table : tables) {
        if (!table->File.ends_with(".json"))
            continue;  // such as StringConfig_Hint.json.bytes: it isn't checked as a table, so it may contain anything
        const Json rows = Json::Parse(BytesOf(table->File));
        for (const Json& id : rows["id"].Elements())
            numbers[table->File].insert(ToInt64(id));
    }
    return numbers;
}

// Warns of texts that one language has and another lacks: its players would read "ERROR_TEXT".
void Packing::WarnOfMissingTexts() {
    for (const auto& [path, tables] : m_AssetsByPath) {
        if (tables.size() < 2 || path.find("StringConfig_") == path.npos)
            continue;
        const auto idsOf = NumbersIn(tables);
        std::set<std::int64_t> all;
        for (const auto& [file, ids] : idsOf)
            all.insert(ids.begin(), ids.end());
        for (const auto& [file, ids] : idsOf) {
            std::string missing;
            for (const std::int64_t id : all)
                if (!ids.contains(id))
                    missing += (missing.empty() ? "" : ", ") + ToText(id);
            if (!missing.empty())
                Warnings.push_back(file + ": other languages also have the texts " + missing);
        }
    }
}

// Warns of labels whose text is in no table: everybody would read "ERROR_TEXT".
void Packing::WarnOfUnknownTexts() {
    std::map<std::string, std::set<std::int64_t>> known;  // by the table's name in small letters
    for (const auto& [path, tables] : m_AssetsByPath)
        if (const std::size_t name = path.find("StringConfig_"); name != path.npos)
            for (const auto& [file, ids] : NumbersIn(tables))
                known[ToLower(path.substr(name))].insert(ids.begin(), ids.end());
    for (const auto& [name, plan] : m_Plans)
        for (const Json& text : plan.Result["texts"].Elements()) {
            const std::string place(text[0].Text()), kind(text[1].Text());
            const auto ids = known.find(ToLower("StringConfig_" + kind + ".json"));
            if (ids != known.end() && !ids->second.contains(text[2].Integer()))
                Warnings.push_back(place + ": no language has the text " + ToText(text[2].Integer()) + " of the kind " + kind);
        }
}

void Packing::WarnOfMissingSounds() {
    const std::string file = "lua/Config/client/AudioConfig.json";
    const auto found = m_AssetsByPath.find(file);
    // AudioConfig.json.bytes is also found by this path, but it isn't checked as a table, so it may contain anything.
    if (found == m_AssetsByPath.end() || found->second.front()->File != file)
        return;
    std::vector<std::string_view> names;
    for (const ContentAsset& asset : m_Assets)
        if (asset.Class == "AudioClip")
            names.push_back(asset.Name);
    const Json table = Json::Parse(BytesOf(file));
    for (const Json& sound : table["content"].Elements())
        for (const Json& clip : sound.Elements())
            if (const std::string_view path = clip["path"].Text(); !HasIgnoringCase(names, path))
                Warnings.push_back(file + ": there is no sound " + std::string(path) + DidYouMean(path, names));
}

// Warns of tables that name a picture and a pack without that picture: the client would only notice when it shows the picture.
void Packing::WarnOfMissingPictures() {
    for (const auto& [file, tables] : m_AssetsByPath) {
        // ABFileConfigHead.json.bytes is also listed without its ".bytes", but isn't checked as a table, and may contain anything.
        if (!file.starts_with("lua/Config/client/ABFileConfig") || tables.front()->File != file)
            continue;
        const Json table = Json::Parse(BytesOf(file)), &packs = table["ab_name"], &pictures = table["asset_name"];
        for (std::size_t row = 0; row < pictures.Count(); ++row) {
            const std::string pack = ToLower(packs[row].Text()) + AppConst::ExtName;
            std::vector<std::string_view> names;
            for (const ContentAsset& asset : m_Assets)
                if (asset.Class == "Sprite" && PackFormat::WithoutVariant(asset.Pack) == pack)
                    names.push_back(asset.Name);
            const std::string_view name = pictures[row].Text();
            if (!names.empty() && !name.empty() && !HasIgnoringCase(names, name))  // a small game needn't have the packs of each row
                Warnings.push_back(file + ": there is no picture " + std::string(name) + " in " + pack + DidYouMean(name, names));
        }
    }
}

// The client opens only certain folders of tables.
void Packing::WarnOfTablesOutOfReach() {
    const std::string tables = "lua/Config/";
    if (!m_Plans.contains(""))
        return;  // content without built-in resources is only a part of a game
    const std::vector<std::string_view> opened = {"client", "normal", "proto", "string", "ui"};
    for (const ContentAsset& asset : m_Assets)
        if (asset.File.starts_with(tables)) {
            const std::string folder = Split(VariantPath(asset.File).Path.substr(tables.size()), '/')[0];
            if (std::ranges::find(opened, folder) == opened.end())
                Warnings.push_back(tables + folder + ": the game doesn't open this" + DidYouMean(folder, opened));
        }
}

void Packing::WarnOfUnknownSettings() {
    const ListedClass* const settings = m_Classes.Find("PkgCustomCfg");
    const std::string file = "PkgCustomCfg.json";
    if (!settings || std::ranges::find(m_Folder.PlainFiles(), file) == m_Folder.PlainFiles().end())
        return;
    std::vector<std::string_view> names;
    for (const ListedField& field : settings->Fields)
        names.push_back(field.Name);
    const Json given = Json::Parse(BytesOf(file));
    for (const auto& [name, value] : given.Members())
        if (!HasIgnoringCase(names, name))
            Warnings.push_back(file + ": the client knows no " + name + DidYouMean(name, names));
}

// Warns of misspelt variables in scripts. Otherwise one would only notice when a script comes to that line.
void Packing::WarnOfUnknownVariables() {
    if (!m_AssetsByPath.contains("lua/Bridge/Vectors.lua"))
        return;  // without the base scripts, this is only a part of a game: the rest may set the variables
    ScriptNames names;
    for (const auto& [name, type] : m_Classes.All())
        names.Know(name.substr(0, name.find('.')));
    for (const ContentAsset& asset : m_Assets)
        if (asset.File.starts_with("lua/") && asset.File.ends_with(".lua"))
            names.Read(asset.File, BytesOf(asset.File));
    for (const std::string& unknown : names.Unknown())
        Warnings.push_back(unknown);
}

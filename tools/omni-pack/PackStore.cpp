/*
 * Writes packs and their lists into the installed folder and, if there is one, the folder of a
 * file server. Each folder keeps a set of the files that were written or found up to date. Has
 * tells whether a pack can be left as it is, and Write stores it otherwise; WriteLists follows,
 * and Finish comes last, as it compares the sets with those of the run before to delete what is
 * left over.
 */
#include "tools/omni-pack/PackStore.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/codec/Digest.h"
#include "engine/codec/Mask.h"
#include "engine/pack/Format.h"

#include <filesystem>
#include <stdexcept>

namespace {

std::string InPlatform(std::string_view name) { return std::string(PackStore::Platform) + "/" + std::string(name); }

}  // namespace

// The server folder's key is its absolute path, so Finish doesn't apply the files remembered for
// one server folder to another.
PackStore::PackStore(std::string installed, std::string server)
    : m_Installed{std::move(installed), "installed"}, m_Server{server, server.empty() ? "" : std::filesystem::absolute(server)} {
    Files::MakeFolder(Files::Join(m_Installed.Path, Platform));
    if (m_Server.Path.empty())
        return;
    Files::MakeFolder(Files::Join(m_Server.Path, Platform));
    // Compares the folders themselves, so two spellings of one path are caught. Both must exist
    // for this, hence the calls to MakeFolder before it.
    if (std::filesystem::equivalent(m_Installed.Path, m_Server.Path))
        throw std::runtime_error("what the file server gives out needs a folder of its own");
}

// Just the low byte of MaskKey counts, so 1 and 257 give the same text.
std::string PackStore::SettingsKey() const { return ToText(m_Settings.MaskKey & 255) + "\n" + m_Settings.NameKey + "\n" + m_Server.Key; }

bool PackStore::IsInstalled(std::string_view pack) const { return m_Settings.HasAll || m_Server.Path.empty() || pack == ClientTables; }

std::string PackStore::InstalledName(const std::string& pack) const {
    return m_Settings.NameKey.empty() ? pack : Digest::Of(m_Settings.NameKey + pack);
}

void PackStore::Write(Folder& folder, const std::string& path, std::string_view bytes) {
    Files::Write(Files::Join(folder.Path, path), bytes);
    // The lock guards the set alone, so threads can write different files at the same time.
    const std::scoped_lock lock(m_Lock);
    folder.Files.insert(path);
}

// Goes by the size, and also registers the file, without which Finish would delete it as left
// over.
bool PackStore::Has(Folder& folder, const std::string& path, std::int64_t size) {
    const std::string file = Files::Join(folder.Path, path);
    if (!Files::Exists(file) || Files::Size(file) != size)
        return false;
    const std::scoped_lock lock(m_Lock);
    folder.Files.insert(path);
    return true;
}

void PackStore::Write(const std::string& pack, const std::string& bytes) {
    if (pack.empty())
        return WritePlain(std::string(PackFormat::ResourcesFile), bytes);
    // The server gets the bytes unchanged under the pack's own name, while the installed copy is
    // masked and may have another name.
    if (!m_Server.Path.empty())
        Write(m_Server, InPlatform(pack), bytes);
    if (!IsInstalled(pack))
        return;
    std::string masked = bytes;
    Mask(masked.data(), masked.size(), m_Settings.MaskKey);
    Write(m_Installed, InPlatform(InstalledName(pack)), masked);
}

// True if each copy that Write would make is there. After false, the pack has to be written, as
// some of its files may not be registered.
bool PackStore::Has(const std::string& pack, std::int64_t size) {
    if (pack.empty())
        return Has(m_Installed, std::string(PackFormat::ResourcesFile), size);
    return (m_Server.Path.empty() || Has(m_Server, InPlatform(pack), size)) &&
           (!IsInstalled(pack) || Has(m_Installed, InPlatform(InstalledName(pack)), size));
}

void PackStore::WritePlain(const std::string& path, std::string_view bytes) {
    Files::MakeFolder(Files::FolderOf(Files::Join(m_Installed.Path, path)));
    Write(m_Installed, path, bytes);
}

void PackStore::WriteLists(const std::map<std::string, Json>& packs) {
    std::map<std::string, Json> installed;
    Json names = Json::Object();
    // The server's list names every pack, the installed one just those that are installed. Both
    // use the packs' own names; the dictionary leads from these to the installed names.
    for (const auto& [name, about] : packs)
        if (IsInstalled(name)) {
            installed[name] = about;
            names.Set(name, InstalledName(name));
        }
    WriteList(m_Installed, installed);
    if (!m_Settings.NameKey.empty())
        WritePlain(InPlatform("ABDESNameDict.json"), names.WriteIndented());
    if (!m_Server.Path.empty())
        WriteList(m_Server, packs);
}

void PackStore::WriteList(Folder& folder, const std::map<std::string, Json>& packs) {
    Json list = Json::Object();
    for (const auto& [name, about] : packs)
        list.Set(name, Json::Object().Set("name", name).Set("size", about["size"]).Set("MD5", about["digest"]));
    // The digest is taken of the same text that is written, so it matches the list.
    const std::string text = list.WriteIndented();
    Write(folder, InPlatform("FileList.json"), text);
    Write(folder, InPlatform("FileList.json.md5"), Digest::Of(text) + "\n");
}

Json PackStore::Finish(const Json& before, bool isComplete) {
    Json memory = Json::Object();
    for (Folder* const folder : {&m_Installed, &m_Server}) {
        if (folder->Path.empty())
            continue;
        // `before` is what an earlier Finish returned. After an incomplete run, its files are kept
        // in the set, so that a later complete run can still delete them. This reads the sets
        // without the lock, so writing must be over.
        for (const Json& file : before[folder->Key].Elements())
            if (!isComplete)
                folder->Files.emplace(file.Text());
            else if (!folder->Files.contains(std::string(file.Text())))
                Files::Delete(Files::Join(folder->Path, file.Text()));
        Json files = Json::Array();
        for (const std::string& file : folder->Files)
            files.Add(file);
        memory.Set(folder->Key, files);
    }
    return memory;
}

#pragma once

#include "engine/base/Json.h"

#include <cstdint>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <string_view>

// Where finished files go: into the folder that is installed with the program, and into one that the file server gives
// out, if there is to be one.
//
//     INSTALLED/Android/...   packs as the client's settings want them: masked, under other names, or one pack alone
//     SERVER/Android/...      every pack, plain and under its own name
//
// Both have a FileList.json of the packs that are there, always with the sizes and digests of plain ones, and its own
// digest in FileList.json.md5.
class PackStore {
public:
    // Packs of a platform stand in a folder of its name; the manifest has that name too.
    static constexpr char Platform[] = "Android";
    // Tables that the client reads before it has any other pack; its own version is among them.
    static constexpr char ClientTables[] = "lua_config_client.vantor3d";

    // What the client's settings say of the packs that are installed with it.
    struct Settings {
        int MaskKey = 0;      // 0: plain
        std::string NameKey;  // empty: under their own names; otherwise ABDESNameDict.json tells the others
        bool HasAll = true;   // false: all but the client's tables come from the server
    };

    // Without a server's folder, everything is installed.
    PackStore(std::string installed, std::string server);
    void Use(Settings settings) { m_Settings = std::move(settings); }
    // Changes when the installed packs have to be written anew.
    std::string SettingsKey() const;

    // Write stores a pack; Has tells whether it is there already, with this size. Built-in resources have an empty name. Usable from
    // several threads.
    void Write(const std::string& pack, const std::string& bytes);
    bool Has(const std::string& pack, std::int64_t size);
    // Writes any other file that is installed, by its path.
    void WritePlain(const std::string& path, std::string_view bytes);

    // Writes the lists of all packs, once these are there. `packs` has the size and digest of each, by name.
    void WriteLists(const std::map<std::string, Json>& packs);

    // After a complete run, deletes files that earlier runs have left. Returns what the next run has to pass as `before`.
    Json Finish(const Json& before, bool isComplete);

private:
    struct Folder {
        std::string Path;             // empty: there is no such folder
        std::string Key;              // the name of its list in what Finish returns
        std::set<std::string> Files;  // that belong there
    };

    bool IsInstalled(std::string_view pack) const;
    std::string InstalledName(const std::string& pack) const;
    void Write(Folder& folder, const std::string& path, std::string_view bytes);
    bool Has(Folder& folder, const std::string& path, std::int64_t size);
    void WriteList(Folder& folder, const std::map<std::string, Json>& packs);

    Folder m_Installed, m_Server;
    Settings m_Settings;
    std::mutex m_Lock;
};

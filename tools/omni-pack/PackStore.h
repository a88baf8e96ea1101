#pragma once

#include "engine/base/Json.h"

#include <cstdint>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <string_view>

// Writes finished files into the folder that is installed with the program, and packs also into one for the file server, if that is given.
//
//     INSTALLED/Android/...   packs as the client's settings want them: masked, under other names, or one pack alone
//     SERVER/Android/...      every pack, plain and under its own name
//
// Both have a FileList.json of the packs in them, always with the names, sizes and digests of the plain packs. FileList.json.md5 contains
// the digest of that list.
class PackStore {
public:
    // The platform's name. The folder of its packs is called like this, and so is the manifest.
    static constexpr char Platform[] = "Android";
    // The pack with the client's version, in one of its tables. Always installed, since the client reads the version first.
    static constexpr char ClientTables[] = "lua_config_client.vantor3d";

    // What the client's settings, the asset ClientConfig, say of the packs that are installed with the client.
    struct Settings {
        int MaskKey = 0;      // 0: plain
        std::string NameKey;  // empty: files have their packs' names; else ABDESNameDict.json lists the names of the files
        bool HasAll = true;   // false: all but the client's tables come from the server
    };

    // With an empty `server`, all packs are installed, whatever the settings say. Throws when both are the same folder.
    PackStore(std::string installed, std::string server);
    void Use(Settings settings) { m_Settings = std::move(settings); }
    // Returns a text to keep until the next run: if it is another one then, the packs have to be written anew.
    std::string SettingsKey() const;

    // Write stores a pack; Has tells whether it is there already, with this size. Built-in resources have an empty name. Usable from
    // several threads.
    void Write(const std::string& pack, const std::string& bytes);
    bool Has(const std::string& pack, std::int64_t size);
    // Writes any other file into the folder that is installed. `path` is relative to that folder.
    void WritePlain(const std::string& path, std::string_view bytes);

    // Writes FileList.json and the other lists, once all packs are written. `packs` has the size and digest of each, by its name.
    void WriteLists(const std::map<std::string, Json>& packs);

    // After a complete run, deletes old files that are no longer needed. Returns what the next run has to pass as `before`.
    Json Finish(const Json& before, bool isComplete);

private:
    struct Folder {
        std::string Path;             // empty: there is no such folder
        std::string Key;              // what Finish returns has the list of this folder's files under this name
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

#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// A file of the content folder, and where it goes.
struct ContentSource {
    std::string Path;        // below the content folder
    std::string PathInPack;  // the same without variants; for built-in resources, below their folder
    bool IsText = false;     // below lua/: a script or a table, which becomes a TextAsset
    bool IsDescription = false;  // a Lua file outside lua/, which returns the template, scene or assets to pack
};

// "Icon.png" of "ui/main/Icon.png".
constexpr std::string_view FileName(std::string_view path) { return path.substr(path.rfind('/') + 1); }

// "ui/main.en/Icon.png" is "ui/main/Icon.png" in the variant ".en".
struct VariantPath {
    std::string Path, Variant;

    explicit VariantPath(std::string_view path);
};

// The folders decide which pack a file is in, so that one look tells:
//
//     resources/...              resources.pack: built-in resources, which the program opens at its start
//     scenes/Town.lua            town.vantor3d: each entry is a pack of its own, named after it
//     scenes/Town/...            the same pack, with what only this scene needs
//     music/March.ogg            march.vantor3d: likewise
//     lua/Base/Game.lua          lua_base_64.vantor3d: scripts as they are, for 64-bit programs
//     lua/Config/client/...      lua_config_client.vantor3d: tables
//     ui/main/Icon.png           ui_main.vantor3d: every other folder that has files is a pack
//     ui/main.en/Icon.png        ui_main.vantor3d.en: a variant of it, to be had in its place
//     parts/...                  in no pack: functions for other content files
//     PkgCustomCfg.json          beside the packs: what stands in no folder is for the program to read as it is
//     server/...                 likewise: what the file server sends to clients
class ContentFolder {
public:
    // Throws when there is no such folder, or when the place of a file gives a pack a name that is invalid or taken.
    explicit ContentFolder(const std::string& root);

    // The files of each pack, sorted by path, under the pack's full name. Built-in resources have an empty name.
    const std::map<std::string, std::vector<ContentSource>>& Packs() const { return m_Packs; }
    // Files that are copied beside the packs.
    const std::vector<std::string>& PlainFiles() const { return m_PlainFiles; }

private:
    void AddFolder(const std::string& root, const std::string& path);
    void AddFile(const std::string& path);

    std::map<std::string, std::vector<ContentSource>> m_Packs;
    std::vector<std::string> m_PlainFiles;
    // What each pack is made of, such as "scenes/Town", by the pack's name without variant. A second source for a pack is an error.
    std::map<std::string, std::string> m_FolderOf;
};

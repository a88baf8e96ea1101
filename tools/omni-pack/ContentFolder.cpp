/*
 * Sorts the files of the content folder into packs and plain files, going by their paths alone.
 * The constructor starts AddFolder at the root; it calls itself for inner folders and hands the
 * files below them to AddFile, which derives the pack's name. m_FolderOf remembers what each pack
 * is made of, so that two sources can't share a name. Sorting comes last and makes the result
 * independent of the order in which files are listed.
 */
#include "tools/omni-pack/ContentFolder.h"

#include "client/framework/AppConst.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"

#include <algorithm>
#include <stdexcept>

VariantPath::VariantPath(std::string_view path) {
    // Only folders are cut at their first dot, so the file keeps its ending: "ui/main.en/Icon.png"
    // gives the Path "ui/main/Icon.png" and the Variant ".en".
    for (std::size_t end = path.find('/'); end != path.npos; end = path.find('/')) {
        const std::string_view folder = path.substr(0, end);
        const std::size_t dot = std::min(folder.find('.'), folder.size());
        Path.append(folder.substr(0, dot)) += '/';
        Variant += folder.substr(dot);
        path.remove_prefix(end + 1);
    }
    Path += path;
}

ContentFolder::ContentFolder(const std::string& root) {
    if (!Files::FolderExists(root))
        throw std::runtime_error("there is no folder " + root);
    AddFolder(root, "");
    std::ranges::sort(m_PlainFiles);
    for (auto& [name, files] : m_Packs)
        std::sort(files.begin(), files.end(), [](const auto& a, const auto& b) { return a.Path < b.Path; });
}

void ContentFolder::AddFolder(const std::string& root, const std::string& path) {
    const std::string start = path.empty() ? "" : path + "/";
    const auto nameOf = [](const std::string& full) { return full.substr(full.rfind('/') + 1); };
    const std::string folder = path.empty() ? root : root + "/" + path;
    // Files at the top never reach AddFile, which can therefore count on at least one folder in
    // its path.
    for (const std::string& file : Files::List(folder))
        if (const std::string name = nameOf(file); !name.starts_with('.') && !name.ends_with('~'))
            path.empty() ? m_PlainFiles.push_back(name) : AddFile(start + name);
    for (const std::string& inner : Files::ListFolders(folder))
        if (const std::string name = nameOf(inner); !name.starts_with('.') && !(path.empty() && name == "parts"))
            AddFolder(root, start + name);
}

void ContentFolder::AddFile(const std::string& path) {
    if (path.starts_with("server/"))
        return m_PlainFiles.push_back(path);
    const auto [plain, variant] = VariantPath(path);
    // A variant begins with its own dot, so the search starts behind it: ".en" passes, ".en.hd"
    // doesn't.
    if (variant.find('.', 1) != variant.npos)
        throw std::runtime_error(path + ": a pack has one variant at most");
    std::vector<std::string> folders = Split(plain, '/');
    const std::string name = folders.back();
    folders.pop_back();

    ContentSource source{path, plain};
    source.IsText = folders[0] == "lua";
    source.IsDescription = !source.IsText && name.ends_with(".lua");

    std::string pack;
    if (folders[0] == "resources") {
        source.PathInPack = plain.substr(folders[0].size() + 1);
    } else {
        std::string place = plain.substr(0, plain.rfind('/'));
        if (folders[0] == "scenes" || folders[0] == "music") {
            // "scenes/Town.lua" and "scenes/Town/Icon.png" both give the place "scenes/Town", so
            // the check below lets them share a pack.
            pack = folders.size() > 1 ? folders[1] : name.substr(0, name.find('.'));
            place = folders[0] + "/" + pack;
        } else {
            pack = Replace(place, "/", "_");
        }
        pack = ToLower(pack);
        // The game opens all packs of scripts at its start, and keeps them open.
        if (!source.IsText && pack.find("lua") != pack.npos)
            throw std::runtime_error(path + ": the game would take the pack " + pack + " for scripts, by the \"lua\" in its name");
        if (source.IsText && !pack.starts_with("lua_config"))
            pack += "_64";
        pack += AppConst::ExtName;
        // try_emplace keeps the first place: the folders "ui/main" and "ui_main" would both become
        // ui_main, so the second is refused. The variant is added only afterwards, so "ui/main.en"
        // counts as the same source as "ui/main".
        if (const auto known = m_FolderOf.try_emplace(pack, place).first; known->second != place)
            throw std::runtime_error(path + ": there is a pack " + pack + " already, made of " + known->second);
        pack += variant;
    }
    m_Packs[pack].push_back(std::move(source));
}

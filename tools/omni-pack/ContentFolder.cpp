#include "tools/omni-pack/ContentFolder.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/pack/Format.h"

#include <algorithm>
#include <stdexcept>

namespace {

std::string Joined(const std::vector<std::string>& names, std::string_view separator) {
    std::string text;
    for (const std::string& name : names)
        text += (text.empty() ? "" : std::string(separator)) + name;
    return text;
}

}  // namespace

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
    for (const std::string& file : Files::List(folder))
        if (const std::string name = nameOf(file); !name.starts_with('.') && !name.ends_with('~'))
            path.empty() ? m_PlainFiles.push_back(name) : AddFile(start + name);
    for (const std::string& inner : Files::ListFolders(folder))
        if (const std::string name = nameOf(inner); !name.starts_with('.') && !(path.empty() && name == "parts"))
            AddFolder(root, start + name);
}

void ContentFolder::AddFile(const std::string& path) {
    std::vector<std::string> folders = Split(path, '/');
    const std::string name = folders.back();
    folders.pop_back();

    // "main.en" is the variant "en" of "main".
    std::string variant;
    for (std::string& folder : folders)
        if (const std::size_t dot = folder.find('.'); dot != folder.npos) {
            if (!variant.empty())
                throw std::runtime_error(path + ": a pack has one variant at most");
            variant = folder.substr(dot);
            folder.resize(dot);
        }

    ContentSource source{path, Joined(folders, "/") + "/" + name};
    source.IsText = folders[0] == "lua";
    source.IsDescription = !source.IsText && name.ends_with(".lua");

    std::string pack, place;
    if (folders[0] == "resources") {
        source.PathInPack = source.PathInPack.substr(folders[0].size() + 1);
    } else {
        if (folders[0] == "scenes" || folders[0] == "music") {
            pack = folders.size() > 1 ? folders[1] : name.substr(0, name.find('.'));
            place = folders[0] + "/" + pack;
        } else {
            pack = place = Joined(folders, "_");
        }
        pack = ToLower(pack);
        if (source.IsText && !pack.starts_with("lua_config"))
            pack += "_64";
        pack += PackFormat::Ending;
        if (const auto known = m_FolderOf.try_emplace(pack, place).first; known->second != place)
            throw std::runtime_error(path + ": there is a pack " + pack + " already, made of " + known->second);
        pack += variant;
    }
    m_Packs[pack].push_back(std::move(source));
}

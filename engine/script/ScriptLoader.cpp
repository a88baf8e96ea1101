/*
 * Finds scripts by name in a list of folders and patterns and returns their bytes. The first path
 * at which a file exists wins, so the order of the list decides between files of the same name.
 * One loader at a time is the current one. When it is destroyed, it takes itself out of that
 * place, and Current() falls back to a plain loader.
 */
#include "engine/script/ScriptLoader.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"

#include <utility>

namespace {

ScriptLoader* s_Current = nullptr;

std::string ReplacedIn(const std::string& pattern, const std::string& name) {
    return pattern.find('?') == std::string::npos ? Files::Join(pattern, name) : Replace(pattern, "?", name);
}

}  // namespace

ScriptLoader::~ScriptLoader() {
    if (s_Current == this)
        s_Current = nullptr;
}

std::optional<std::string> ScriptLoader::ReadFile(const std::string& name) {
    // With "..", a hostile script could run files outside of the search paths.
    if (name.find("..") != std::string::npos)
        return std::nullopt;
    const std::string file = name.ends_with(".lua") ? name : name + ".lua";
    for (const std::string& pattern : m_SearchPaths)
        if (const std::string path = ReplacedIn(pattern, file); Files::Exists(path))
            return Files::ReadBytes(path);
    return std::nullopt;
}

void ScriptLoader::AddSearchPath(std::string path, bool inFront) {
    // Adding a path again moves it instead of listing it twice.
    std::erase(m_SearchPaths, path);
    m_SearchPaths.insert(inFront ? m_SearchPaths.begin() : m_SearchPaths.end(), std::move(path));
}

void ScriptLoader::Dispose() { m_SearchPaths.clear(); }

ScriptLoader& ScriptLoader::Current() {
    static ScriptLoader plain;
    return s_Current ? *s_Current : plain;
}

void ScriptLoader::SetCurrent(ScriptLoader* loader) { s_Current = loader; }

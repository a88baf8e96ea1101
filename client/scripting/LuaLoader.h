#pragma once

#include "engine/object/Ref.h"
#include "engine/script/ScriptLoader.h"

#include <map>
#include <optional>
#include <string>

class Pack;

// Where the game's scripts come from: out of packs such as "lua_base_64", one for each folder of scripts.
class LuaLoader final : public ScriptLoader {
public:
    LuaLoader();  // makes this the current ScriptLoader

    // Throws a ScriptError for the servers' own scripts, which no client may read.
    std::optional<std::string> ReadFile(const std::string& name) override;

    // Opens a pack below the folder for downloads, Util::DataPath, until Dispose. When it isn't there or is damaged, no pack
    // is opened. ReadFile doesn't read from this pack: it finds the packs of scripts by itself.
    void AddBundle(const std::string& packFile);
    void Dispose() override;

    bool ReadsPacks = true;  // else files, along the search paths

private:
    std::map<std::string, Ref<Pack>> m_Packs;
};

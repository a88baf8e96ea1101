#pragma once

#include "engine/object/Ref.h"
#include "engine/script/ScriptLoader.h"

#include <map>
#include <optional>
#include <string>

class Pack;

// Where the game's scripts come from: out of the packs whose names begin with "Lua", one for each folder of scripts.
class LuaLoader final : public ScriptLoader {
public:
    LuaLoader();  // becomes the current one

    // Throws a ScriptError for the servers' own scripts, which no client may read.
    std::optional<std::string> ReadFile(const std::string& name) override;

    // Opens a pack below the data folder. Nothing happens when it isn't there or is damaged.
    void AddBundle(const std::string& packFile);
    void Dispose() override;

    bool ReadsPacks = true;  // else files, along the search paths

private:
    std::map<std::string, Ref<Pack>> m_Packs;
};

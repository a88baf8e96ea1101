/*
 * Supplies the text of scripts by name, from packs or from files as ReadsPacks says, and holds
 * packs opened by AddBundle until Dispose. The constructor makes the loader current, and Dispose
 * takes that back before it unloads the packs.
 */
#include "client/scripting/LuaLoader.h"

#include "client/assets/ResourceManager.h"
#include "client/framework/AppConst.h"
#include "client/framework/LuaConst.h"
#include "client/scripting/Util.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/log/ScriptError.h"
#include "engine/pack/Pack.h"

LuaLoader::LuaLoader() { SetCurrent(this); }

std::optional<std::string> LuaLoader::ReadFile(const std::string& name) {
    // This comes before the choice of source, so servers' scripts are refused in packs and in
    // files alike.
    if (LuaConst::IsOfServers(name))
        throw ScriptError(Format("can't read {0}: invalid client file", name));
    return ReadsPacks ? ResourceManager::LoadLuaFile(name) : ScriptLoader::ReadFile(name);
}

void LuaLoader::AddBundle(const std::string& packFile) {
    const std::string path = Files::Below(Util::DataPath(), ToLower(packFile));
    if (!Files::Exists(path))
        return;
    // The key is the lower-case name without "lua/" and the packs' extension.
    if (Pack* const pack = Pack::OpenBytes(Files::ReadBytes(path)))
        m_Packs[ToLower(Replace(Replace(packFile, "lua/", ""), AppConst::ExtName, ""))] = pack;
}

void LuaLoader::Dispose() {
    SetCurrent(nullptr);
    ScriptLoader::Dispose();
    for (const auto& [key, pack] : m_Packs)
        if (pack)
            pack->Unload(true);
    m_Packs.clear();
}

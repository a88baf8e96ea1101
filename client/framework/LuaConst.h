#pragma once

#include "engine/base/Text.h"
#include "engine/device/Folders.h"

#include <algorithm>
#include <array>
#include <string>
#include <string_view>

// Names and settings for the scripts' host. The program only uses IsOfServers; changing the others has no effect.
class LuaConst {
public:
    static inline const std::string osDir = "Android";
    static inline bool openLuaSocket = true;     // whether the socket libraries are open
    static inline bool openLuaDebugger = false;  // whether chunks are named by their full path

    // Folders in a developer's source tree.
    static std::string luaDir1() { return Folders::Data() + "/VantorFramework/Script"; }
    static std::string luaDir2() { return Folders::Data() + "/VantorFramework/Presentation"; }
    // Folders on a device.
    static std::string luaResDir() { return Folders::Persistent() + "/" + osDir + "/Lua"; }
    static std::string zbsDir() { return luaResDir() + "/mobdebug/"; }

    // Whether a script is one of the servers', by the end of its name. Clients never load such scripts.
    static bool IsOfServers(std::string_view name) {
        if (name.ends_with(".lua"))
            name.remove_suffix(4);
        const std::string lower = ToLower(name);
        return std::ranges::any_of(
            std::array{"_gs", "_gc", "_ls", "_c2s", "_s"}, [&](const char* ending) { return lower.ends_with(ending); });
    }
};

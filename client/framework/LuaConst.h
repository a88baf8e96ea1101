#pragma once

#include "engine/device/Folders.h"

#include <string>

// Where the scripts' host looks for files, and what it opens.
class LuaConst {
public:
    static inline const std::string osDir = "Android";
    static inline bool openLuaSocket = true;     // the socket libraries are open, or come with the state
    static inline bool openLuaDebugger = false;  // chunks go by their full path

    // Of a developer's tree.
    static std::string luaDir1() { return Folders::Data() + "/VantorFramework/Script"; }
    static std::string luaDir2() { return Folders::Data() + "/VantorFramework/Presentation"; }
    // Of a device.
    static std::string luaResDir() { return Folders::Persistent() + "/" + osDir + "/Lua"; }
    static std::string zbsDir() { return luaResDir() + "/mobdebug/"; }
};

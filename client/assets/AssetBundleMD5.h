#pragma once

#include "client/assets/CallbackChain.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class LoadedAB;
template <class T> class Class;

// What the file lists of the hot update say of a pack: {"name": "ui_main.vantor3d", "size": 5120, "MD5": "..."}.
class AssetBundleMD5 {
public:
    std::string name;       // the pack's path below the folder of the platform
    std::int64_t size = 0;  // in bytes
    std::string MD5;

    // Joins `count` parts, from index `start` on, and returns the MD5 digest of the result. Throws RangeError when there are fewer.
    static std::string GenerateSrcAssetsMD5(std::span<const std::string> parts, int start, int count);
    static std::int64_t GetFileSize(const std::string& path);  // 0 if there is no such file

private:
    static const Class<AssetBundleMD5> s_Class;
};

// Callbacks that get a pack as soon as it is loaded, or null when the pack, or one that it needs, can't be loaded.
using AssetBundleLoadCallBack = CallbackChain<LoadedAB*>;

// Does nothing: lines about packs go to the log like all others.
class AssetBundleLog {
public:
    static inline std::vector<std::string> logLines;
    static void add(std::string_view) {}
    static void write() {}
};

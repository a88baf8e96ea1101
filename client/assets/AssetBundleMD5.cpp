#include "client/assets/AssetBundleMD5.h"

#include "client/assets/MD5Job.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/object/Class.h"

std::string AssetBundleMD5::GenerateSrcAssetsMD5(std::span<const std::string> parts, int start, int count) {
    std::string all;
    for (std::int64_t i = start; i < std::int64_t(start) + count; ++i) {
        if (i < 0 || i >= std::ssize(parts))
            throw RangeError("There is no part " + ToText(i) + ".");
        all += parts[static_cast<std::size_t>(i)];
    }
    return MD5Job::Md5Sum(all);
}

std::int64_t AssetBundleMD5::GetFileSize(const std::string& path) { return Files::Exists(path) ? Files::Size(path) : 0; }

const Class<AssetBundleMD5> AssetBundleMD5::s_Class("AssetBundleMD5", [](Builder<AssetBundleMD5>& c) {
    c.Saved("name", &AssetBundleMD5::name);
    c.Saved("size", &AssetBundleMD5::size);
    c.Saved("MD5", &AssetBundleMD5::MD5);
});

#include "client/assets/packs/PackPlaces.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "engine/device/Folders.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

#include <algorithm>

namespace {

bool Contains(const std::vector<std::string>& names, std::string_view name) { return std::ranges::find(names, name) != names.end(); }

}  // namespace

std::string PackPlaces::SPath_Url() { return Folders::Packaged() + "/"; }

std::string PackPlaces::GetDataReadPath(std::string_view packName) {
    const std::string platform = AssetBundleModule::PlatformName();
    if (packName == platform || packName == platform + TheNewString) {
        switch (ClientVersionType) {
        case ClientVersionNewType::DPathNew:
        case ClientVersionNewType::ServerNew_SPath:
        case ClientVersionNewType::ServerNew_DPath: return DPath_Url;
        default: return SPath_Url();
        }
    }
    const Ref packs = AssetBundleModule::GetInst();
    if (!packs || !packs->AssetBundleManifestObject()) {
        Log::Error("[AssetBundleLoad]not load manifest:" + std::string(packName));
        return "";
    }
    return !Contains(LoadFromSPathABFileList, packName) && Contains(LoadFromDPathABFileList, packName) ? DPath_Url : SPath_Url();
}

// Registers the names of the values, which logs show.
static const Class<ClientVersionNewType> s_VersionTypes("ClientVersionNewType");

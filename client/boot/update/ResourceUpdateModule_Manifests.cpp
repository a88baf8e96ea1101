// Manifests: the lists of all packs and of what they need.
#include "client/boot/update/ResourceUpdateModule.h"

#include "client/assets/MD5Job.h"
#include "client/assets/packs/BundleLoadRequest.h"
#include "client/assets/packs/PackPlaces.h"
#include "client/framework/AppConst.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"
#include "engine/pack/Pack.h"
#include "engine/pack/PackManifest.h"

namespace {

// Replaces a file by the one that was downloaded beside it, with "New" at the end of its name. The old one stays until the new one is
// complete.
void PutInPlace(const std::string& path) {
    const std::string fetched = path + PackPlaces::TheNewString;
    if (Files::Exists(fetched))
        Files::Move(fetched, path);
}

}  // namespace

PackManifest* ResourceUpdateModule::GetMainBundleManifest() {
    if (IsServerNew() || IsMiniClient())
        return nullptr;
    const bool isDownloaded = PackPlaces::ClientVersionType == ClientVersionNewType::DPathNew;
    const std::string folder = isDownloaded ? s_DPathOfPlatformWithSlash : PackPlaces::SPath_Url() + m_PlatformName + "/";
    PackManifest* manifest = nullptr;
    if (Pack* const pack = BundleLoadRequest::LoadAssetbundleSync(folder, m_PlatformName)) {
        manifest = pack->Load<PackManifest>("AssetBundleManifest");
        if (!manifest)
            Log::Error(Format("Read local AssetBundleManifest Fail!,{0}", folder));
        pack->Unload(manifest == nullptr);
    }
    if (!manifest) {
        const std::string place = isDownloaded ? "DPath" : "SPath";
        Log::Error(Format("{0} LocalManifestFile[{1}] can't find:", place, folder + m_PlatformName));
        Log::Error(Format("{0}New Set AssetBundleManifestObject Error:{0}ABManifest == null", place));
    }
    return manifest;
}

std::string ResourceUpdateModule::SaveNetAssetBundleManifestToCache(std::string_view bytes) {
    const std::string listed = ListedDigest(m_PlatformName);
    if (!IsServerNew() || (!listed.empty() && listed != MD5Job::Md5Sum(bytes)))
        return "";
    const std::string name = m_PlatformName + PackPlaces::TheNewString;
    SaveBytesToFile(name, bytes);
    m_IsNewManifestSaved = true;
    return name;
}

void ResourceUpdateModule::RefreshDPathManifestFileAndClientJson() {
    if (!m_IsNewManifestSaved)
        return;
    PutInPlace(s_DPathOfPlatformWithSlash + m_PlatformName);
    PutInPlace(s_DPathOfPlatform + AppConst::ClientVersionName);  // last: with it, the update is complete
    m_IsNewManifestSaved = false;
}

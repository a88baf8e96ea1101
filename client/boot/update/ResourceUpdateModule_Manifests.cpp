// Manifests: the lists of all packs and of what they need.
#include "client/boot/update/ResourceUpdateModule.h"

#include "client/assets/MD5Job.h"
#include "client/assets/packs/BundleLoadRequest.h"
#include "client/framework/AppConst.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"
#include "engine/pack/Pack.h"

namespace {

// In place of an older one, which stays as it is until the new one is complete.
void PutInPlace(const std::string& path) {
    const std::string fetched = path + ResourceUpdateModule::TheNewString;
    if (Files::Exists(fetched))
        Files::Move(fetched, path);
}

}  // namespace

PackManifest* ResourceUpdateModule::LoadPackManifest(const std::string& folder, const std::string& packName) {
    Pack* const pack = BundleLoadRequest::LoadAssetbundleSync(folder, packName);
    if (!pack)
        return nullptr;
    auto* const manifest = pack->Load<PackManifest>("AssetBundleManifest");
    if (!manifest)
        Log::Error(Format("Read local AssetBundleManifest Fail!,{0}", folder));
    pack->Unload(manifest == nullptr);
    return manifest;
}

bool ResourceUpdateModule::LoadSPathManifest() {
    const std::string folder = SPath_Url() + m_PlatformName + "/";
    m_SPathABManifest = LoadPackManifest(folder, m_PlatformName);
    if (!m_SPathABManifest)
        Log::Error(Format("SPath LocalManifestFile[{0}] can't find:", folder));
    return m_SPathABManifest != nullptr;
}

bool ResourceUpdateModule::LoadDPathABManifestFile() {
    m_DPathABManifest = LoadPackManifest(s_DPathOfPlatformWithSlash, m_PlatformName);
    if (!m_DPathABManifest)
        Log::Error(Format("DPath LocalManifestFile[{0}] can't find:", s_DPathOfPlatformWithSlash + m_PlatformName));
    return m_DPathABManifest != nullptr;
}

PackManifest* ResourceUpdateModule::GetMainBundleManifest() {
    if (m_ClientVersionType == ClientVersionNewType::SPathNew && !IsMiniClient()) {
        if (!m_SPathABManifest)
            Log::Error("SPathNew Set AssetBundleManifestObject Error:SPathABManifest == null");
        return m_SPathABManifest.Get();
    }
    if (m_ClientVersionType == ClientVersionNewType::DPathNew) {
        if (!m_DPathABManifest)
            Log::Error("DPathNew Set AssetBundleManifestObject Error:DPathABManifest == null");
        return m_DPathABManifest.Get();
    }
    return nullptr;
}

std::string ResourceUpdateModule::SaveNetAssetBundleManifestToCache(std::string_view bytes) {
    const std::string listed = ListedDigest(m_PlatformName);
    if (!IsServerNew() || (!listed.empty() && listed != MD5Job::Md5Sum(bytes)))
        return "";
    const std::string name = m_PlatformName + TheNewString;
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

bool ResourceUpdateModule::CheckAssetBundleManifestFileMD5(bool withNewSuffix) {
    return CheckABFileExistAndMD5(m_PlatformName, true, false, withNewSuffix, false);
}

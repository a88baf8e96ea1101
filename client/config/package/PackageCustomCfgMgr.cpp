/*
 * Overwrites settings in ClientConfig with those of two packaged JSON files, and puts packaged
 * pictures on images. The constructor reads PkgCustomCfg first and the extra file second, so where
 * both set FileServerUrl or Sdkid, the extra file wins. Both readers and the picture loader log a
 * std::exception instead of passing it on, so start-up continues with the values set so far.
 */
#include "client/config/package/PackageCustomCfgMgr.h"

#include "client/config/ClientConfig.h"
#include "client/config/package/BundleConfigLoader.h"
#include "client/config/package/PackageTextureLoader.h"
#include "client/framework/AppConst.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/draw/Texture2D.h"
#include "engine/log/Log.h"
#include "engine/ui/Image.h"

PackageCustomCfgMgr& PackageCustomCfgMgr::GetInst() {
    static PackageCustomCfgMgr instance;
    return instance;
}

PackageCustomCfgMgr::PackageCustomCfgMgr() {
    DebugLog::SetEnableState(true, false);
    FileLogDebug::SetIsEditorState(false, true);
    ReadPkgCustomCfg();
    ReadExtraJson();
}

void PackageCustomCfgMgr::ReadPkgCustomCfg() try {
    const auto config = BundleConfigLoader::LoadBundleConfig<PkgCustomCfg>(AppConst::PkgCustomCfgFileName);
    if (!config)
        return;
    m_Config = *config;
    ClientConfig& client = Client::Client_Config();
    client.FileServerUrl = m_Config.urls;
    client.Sdkid = m_Config.sdkid;
    client.AnalyticsAppID = m_Config.tdappid;
    client.LoadingGroupID = m_Config.loadingGroupId;
    client.LogoType = m_Config.splashType;
    client.LogoText = m_Config.splashCopyRight;

    // A number goes to LogoID and leaves LoginLogoImgName empty: "3" gives logo 3, and an empty
    // text gives 0. A text that is no number, such as "logo.png", gives LogoID 0 and is kept as
    // the name for SetLoginLogoImage.
    const std::optional<int> logo = m_Config.loginLogoImg.empty() ? 0 : ParseInt32(m_Config.loginLogoImg);
    client.LogoID = logo.value_or(0);
    LoginLogoImgName = logo ? "" : m_Config.loginLogoImg;
} catch (const std::exception& error) {
    Log::Error(Format("LoadConfig error,can't load PkgCustomCfgFileName form {0},{1}", AppConst::PkgCustomCfgFileName, error.what()));
}

void PackageCustomCfgMgr::ReadExtraJson() try {
    // Values stay raw Json, so each may be a text or a number, and keys that aren't looked up
    // below have no effect.
    const auto extra = BundleConfigLoader::LoadBundleConfig<OrderedMap<std::string, Json>>(AppConst::ExtraFileName);
    if (!extra)
        return;
    // A missing key and a JSON null both give nothing, which leaves the setting as it was.
    const auto textOf = [&](std::string_view key) {
        const auto value = extra->find(key);
        return value == extra->end() || value->second.IsNull() ? std::nullopt : std::optional(value->second.TextForm());
    };
    // A text without "http" in it is ignored, and the address from PkgCustomCfg stays.
    if (const auto url = textOf("FileServerUrl"); url && url->find("http") != url->npos) {
        Client::Client_Config().FileServerUrl = Trim(*url);
        DebugLog::LogFormat("Set Client_Config.FileServerUrl:[{0}]", Client::FileServerUrl());
    }
    // A value that is present but no number sets Sdkid to 0; it doesn't keep the earlier id.
    if (const auto id = textOf("SdkId")) {
        Client::Client_Config().Sdkid = ParseInt32(*id).value_or(0);
        DebugLog::LogFormat("Set SdkidFromSPath:Url[{0}]", Client::sdkid());
    }
    if (const auto url = textOf("AccountServiceBaseUrl"))
        Client::Client_Config().AccountServiceBaseUrl = Trim(*url);
    if (const auto id = textOf("ClauseModuleId"))
        Client::Client_Config().ClauseModuleId = Trim(*id);
} catch (const std::exception& error) {
    Log::Error(Format("ReadExtraJson error,can't load extra file form {0},{1}", AppConst::ExtraFileName, error.what()));
}

// The test for an empty name comes first, so a package without a picture costs no request and logs
// no error.
bool PackageCustomCfgMgr::SetLoginLogoImage(Image* image) {
    return !LoginLogoImgName.empty() && SetPackageImageSprite(image, LoginLogoImgName);
}

bool PackageCustomCfgMgr::SetReviewSetupLoadingImage(Image* image) {
    return !m_Config.reviewLoadingImg.empty() && SetPackageImageSprite(image, m_Config.reviewLoadingImg);
}

// LoadBundleTexture throws for a missing or unreadable picture. The handler turns that into false,
// which tells the caller that the image has not been given the packaged picture.
bool PackageCustomCfgMgr::SetPackageImageSprite(Image* image, const std::string& fileName) try {
    const Ref<Image> target = image;
    const Keep<Texture2D> texture = PackageTextureLoader::LoadBundleTexture(fileName);
    const Rect whole{0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    const Keep<Sprite> sprite = new Sprite(texture.Get(), whole);  // both are destroyed with the image
    target->SetOverrideSprite(sprite.Get());
    return true;
} catch (const std::exception& error) {
    Log::Error("SetImageSprite  error,can't load LoadBundleTexture form " + fileName);
    return false;
}

/*
 * Registers the settings of a package by name, which lets JsonValue::ReadRecord fill them from
 * JSON, and formats the start-up screen settings as text.
 */
#include "client/config/package/PkgCustomCfg.h"

#include "engine/base/Format.h"
#include "engine/object/Class.h"

std::string PkgCustomCfg::ToString() const {
    return Format("SplashType[{0}],SplashShowTime[{1}],SplashCopyRight[{2}],ReviewLoadingImg[{3}],LoginLogoImg[{4}]", splashType,
                  splashShowTime, splashCopyRight, reviewLoadingImg, loginLogoImg);
}

// A field that is missing here would keep its default whatever the file says. The names must match
// the file's members, except for letter case: "SdkId" also sets sdkid.
const Class<PkgCustomCfg> PkgCustomCfg::s_Class("PkgCustomCfg", [](Builder<PkgCustomCfg>& c) {
    c.Saved("urls", &PkgCustomCfg::urls);
    c.Saved("sdkid", &PkgCustomCfg::sdkid);
    c.Saved("tdappid", &PkgCustomCfg::tdappid);
    c.Saved("loadingGroupId", &PkgCustomCfg::loadingGroupId);
    c.Saved("splashType", &PkgCustomCfg::splashType);
    c.Saved("splashShowTime", &PkgCustomCfg::splashShowTime);
    c.Saved("splashCopyRight", &PkgCustomCfg::splashCopyRight);
    c.Saved("reviewLoadingImg", &PkgCustomCfg::reviewLoadingImg);
    c.Saved("loginLogoImg", &PkgCustomCfg::loginLogoImg);
});

#pragma once

#include "client/config/package/PkgCustomCfg.h"

#include <string>

class Image;

// One build is shipped as several application packages. Each has two small files with its own settings, which are read once
// and written over those of the build; what start-up screens want to know is kept here.
class PackageCustomCfgMgr {
public:
    static PackageCustomCfgMgr& GetInst();  // the first call reads the files

    float SplashShowTime() const { return m_Config.splashShowTime; }  // seconds; 0 or less: no wait
    const std::string& ReviewLoadingImgName() const { return m_Config.reviewLoadingImg; }
    std::string LoginLogoImgName;  // empty: ClientConfig::LogoID says which logo is shown

    // Show a picture from the application package. Return false when the package has none, or none that can be read.
    bool SetLoginLogoImage(Image* image);
    bool SetReviewSetupLoadingImage(Image* image);

    static void ReadExtraJson();

private:
    PackageCustomCfgMgr();
    void ReadPkgCustomCfg();
    static bool SetPackageImageSprite(Image* image, const std::string& fileName);

    PkgCustomCfg m_Config;
};

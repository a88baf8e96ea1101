#pragma once

#include <string>

template <class T> class Class;

// Settings of one application package, which replace those of its build in ClientConfig: the file "PkgCustomCfg.json" in the package.
// When the file leaves out one of these settings, its default replaces the build's.
struct PkgCustomCfg {
    std::string urls;                // addresses of file servers, each with a "/" at its end, joined by ";"
    int sdkid = 0;                   // replaces ClientConfig.Sdkid
    std::string tdappid;             // for the analytics service
    int loadingGroupId = 1;          // replaces ClientConfig::LoadingGroupID
    int splashType = 0;              // replaces ClientConfig::LogoType
    float splashShowTime = 1;        // seconds from the logo to the update screen
    std::string splashCopyRight;     // replaces ClientConfig::LogoText
    std::string reviewLoadingImg;    // the name of a picture in the package
    std::string loginLogoImg = "0";  // the name of a picture in the package, or a number for ClientConfig::LogoID

    std::string ToString() const;

private:
    static const Class<PkgCustomCfg> s_Class;
};

#pragma once

#include <string>

template <class T> class Class;

// Settings of one application package, which replace those of its build: the file "PkgCustomCfg.json" in the package.
struct PkgCustomCfg {
    std::string urls;              // file servers, joined by ";"
    int sdkid = 0;
    std::string tdappid;           // for the analytics service
    int loadingGroupId = 1;
    int splashType = 0;
    float splashShowTime = 1;      // seconds
    std::string splashCopyRight;
    std::string reviewLoadingImg;  // the name of a picture in the package
    std::string loginLogoImg = "0";  // the name of a picture in the package, or the number of a built-in logo

    std::string ToString() const;

private:
    static const Class<PkgCustomCfg> s_Class;
};

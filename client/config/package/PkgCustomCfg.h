#pragma once

#include <string>

template <class T> class Class;

// What one application package wants otherwise than the build it holds: its file "PkgCustomCfg.json".
struct PkgCustomCfg {
    std::string urls;              // file servers, joined by ";"
    int sdkid = 0;
    std::string tdappid;           // for the analytics service
    int loadingGroupId = 1;
    int splashType = 0;
    float splashShowTime = 1;      // seconds
    std::string splashCopyRight;
    std::string reviewLoadingImg;  // pictures beside this file
    std::string loginLogoImg = "0";  // or the number of a built-in logo

    std::string ToString() const;

private:
    static const Class<PkgCustomCfg> s_Class;
};

/*
 * Registers the client's shared constants and settings for scripts, under the names that they have
 * in C++.
 */
#include "client/framework/AppConst.h"

#include "engine/device/Folders.h"
#include "engine/object/Class.h"

// The slash is always added, so a data folder that ends in one would give two.
std::string AppConst::FrameworkRoot() { return Folders::Data() + "/VantorFramework"; }

const Class<AppConst> AppConst::s_Class("VantorFramework.AppConst", [](Builder<AppConst>& c) {
    c.New<>();
    // The modes go out as the numbers 0 and 1. Lua takes 0 for true, so scripts have to compare
    // them with a number.
    c.Property("DebugMode", [] { return int(DebugMode); });      // always 0
    c.Property("LuaByteMode", [] { return int(LuaByteMode); });  // always 1
    // A literal: changing LuaBundleMode in C++ doesn't change what scripts read.
    c.Property("LuaBundleMode", [] { return 0; });
    c.Variable("SceneBundleMode", &SceneBundleMode);
    c.Variable("TimerInterval", &TimerInterval);
    c.Variable("AppName", &AppName);
    c.Variable("LuaTempDir", &LuaTempDir);
    c.Variable("AppPrefix", &AppPrefix);
    c.Variable("ExtName", &ExtName);
    c.Variable("AssetDir", &AssetDir);
    c.Variable("WebUrl", &WebUrl);
    c.Variable("ABZipFileName", &ABZipFileName);  // only kept for scripts
    // Starts with a slash, as ABZipFileName does. The FileList names don't, so joining one of
    // those to a folder takes an extra slash.
    c.Variable("ClientVersionName", &ClientVersionName);
    c.Variable("FilesSizeName", &FilesSizeName);
    c.Variable("FilesTextVerifyName", &FilesTextVerifyName);
    c.Variable("FilesMD5Name", &FilesMD5Name);
    c.Variable("VersionCodeOrBuildNumber", &VersionCodeOrBuildNumber);
    c.Variable("NewSetupCheckStringKeyStr", &NewSetupCheckStringKeyStr);
    c.Variable("ZipInfoFileName", &ZipInfoFileName);
    c.Variable("IsMiniClient", &IsMiniClient);
    c.Variable("DecryptKey", &DecryptKey);
    c.Variable("ExtraFileName", &ExtraFileName);  // a file of the application package, with more settings
    c.Variable("FileServerUrlKey", &FileServerUrlKey);
    c.Variable("Sdkid", &Sdkid);
    // Not const, unlike ExtraFileName, so its value can change while the client runs.
    c.Variable("PkgCustomCfgFileName", &PkgCustomCfgFileName);
    c.Variable("FileServerUrlFileName", &FileServerUrlFileName);
    c.Variable("SdkIdFileName", &SdkIdFileName);
    c.Variable("BuildSettingPath", &BuildSettingPath);
    c.Variable("UserId", &UserId);
    c.Variable("SocketPort", &SocketPort);
    c.Variable("SocketAddress", &SocketAddress);
    c.Variable("Online", &Online);
    c.Variable("Offline", &Offline);
    c.Property("FrameworkRoot", &AppConst::FrameworkRoot);
});

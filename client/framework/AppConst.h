#pragma once

#include <string>

template <class T> class Class;

// Names and switches that the whole client and its scripts share.
class AppConst {
public:
    static constexpr bool DebugMode = false;
    static constexpr bool LuaByteMode = true;
    static constexpr bool LuaBundleMode = true;  // scripts always read 0
    static inline bool SceneBundleMode = true;   // scenes come from packs, which are unloaded with them
    static constexpr int TimerInterval = 1;

    static inline const std::string AppName = "OmniPrj";
    static inline const std::string LuaTempDir = "Lua/";
    static inline const std::string AppPrefix = AppName + "_";
    static inline const std::string ExtName = ".vantor3d";
    static inline const std::string AssetDir = "StreamingAssets";
    static inline const std::string WebUrl = "http://localhost:6688/";

    // --- Files of the hot update ---
    static inline const std::string ABZipFileName = "/ABFiles.zip";
    static inline const std::string ClientVersionName = "/client.json";
    static inline const std::string FilesSizeName = "FileList.json";
    static inline const std::string FilesTextVerifyName = "FileList_verify.json";
    static inline const std::string FilesMD5Name = "FileList.json.md5";
    static inline const std::string ZipInfoFileName = "/zipinfo.txt";

    static inline const std::string VersionCodeOrBuildNumber = "VersionCodeOrBuildNumber";    // a preference's key
    static inline const std::string NewSetupCheckStringKeyStr = "NewSetupCheckStringKeyStr";  // a preference's key
    static inline const std::string IsMiniClient = "ThisisMiniClient";                        // a preference's key
    static inline const std::string DecryptKey = "decrypt_to_dpath_finish";                   // a preference's key

    // --- Files and keys that make one application package differ from another ---
    static inline const std::string ExtraFileName = "extra.json";
    static inline const std::string FileServerUrlKey = "FileServerUrl";
    static inline const std::string Sdkid = "SdkId";
    static inline std::string PkgCustomCfgFileName = "PkgCustomCfg.json";
    static inline std::string FileServerUrlFileName = "FileServerUrl.json";
    static inline std::string SdkIdFileName = "SdkId.json";
    static inline const std::string BuildSettingPath = "/../pkgCustomCfg/BuildSetting.json";

    static inline std::string UserId;
    static inline int SocketPort = 0;
    static inline std::string SocketAddress;

    // Values of Client::OnlineState.
    static constexpr int Online = 1;
    static constexpr int Offline = 2;

    static std::string FrameworkRoot();

private:
    static const Class<AppConst> s_Class;
};

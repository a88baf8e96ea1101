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
    static constexpr int TimerInterval = 1;      // only kept for scripts

    static inline const std::string AppName = "OmniPrj";                // in lower case, the name of the folder for downloads
    static inline const std::string LuaTempDir = "Lua/";                // only kept for scripts
    static inline const std::string AppPrefix = AppName + "_";          // only kept for scripts
    static inline const std::string ExtName = ".vantor3d";              // the ending of packs
    static inline const std::string AssetDir = "StreamingAssets";       // only kept for scripts
    static inline const std::string WebUrl = "http://localhost:6688/";  // only kept for scripts

    // --- Files of the hot update ---
    static inline const std::string ABZipFileName = "/ABFiles.zip";
    static inline const std::string ClientVersionName = "/client.json";            // the file with the version of the resources
    static inline const std::string FilesSizeName = "FileList.json";               // the file server's list of packs
    static inline const std::string FilesTextVerifyName = "FileList_verify.json";  // the list of the packs that this device has
    static inline const std::string FilesMD5Name = "FileList.json.md5";            // the MD5 digest of the file server's list
    static inline const std::string ZipInfoFileName = "/zipinfo.txt";              // only kept for scripts

    static inline const std::string VersionCodeOrBuildNumber = "VersionCodeOrBuildNumber";    // a preference's key
    static inline const std::string NewSetupCheckStringKeyStr = "NewSetupCheckStringKeyStr";  // a preference's key
    static inline const std::string IsMiniClient = "ThisisMiniClient";                        // a preference's key
    static inline const std::string DecryptKey = "decrypt_to_dpath_finish";                   // a preference's key

    // --- Files and keys that make one application package differ from another ---
    static inline const std::string ExtraFileName = "extra.json";
    static inline const std::string FileServerUrlKey = "FileServerUrl";                       // only kept for scripts
    static inline const std::string Sdkid = "SdkId";                                          // only kept for scripts
    static inline std::string PkgCustomCfgFileName = "PkgCustomCfg.json";                     // has the package's PkgCustomCfg
    static inline std::string FileServerUrlFileName = "FileServerUrl.json";                   // only kept for scripts
    static inline std::string SdkIdFileName = "SdkId.json";                                   // only kept for scripts
    static inline const std::string BuildSettingPath = "/../pkgCustomCfg/BuildSetting.json";  // only kept for scripts

    static inline std::string UserId;         // only kept for scripts
    static inline int SocketPort = 0;         // only kept for scripts
    static inline std::string SocketAddress;  // only kept for scripts

    // Values of Client::OnlineState.
    static constexpr int Online = 1;
    static constexpr int Offline = 2;

    static std::string FrameworkRoot();  // only kept for scripts

private:
    static const Class<AppConst> s_Class;
};

#pragma once

#include "engine/object/Asset.h"

#include <string>
#include <vector>

// What a build of the client is made with. The asset "ClientConfig" among the built-in resources; one object for all,
// which package files overwrite in memory at start. Read a field when it is needed, not before.
class ClientConfig final : public Asset {
public:
    std::string Title;                       // the game's name, above its window on a desktop
    std::string Version = "1.0.0.1";
    std::string FileServerUrl;               // several are joined by ";"; each ends with "/"
    std::string AnalyticsAppID;
    int Sdkid = 0;
    std::string GameID = "default";
    int LoadingGroupID = 1;
    int LogoID = 0;                          // -1: no logo; above 0: a picture of the interface's table
    int LogoType = 0;
    std::string LogoText;
    std::vector<std::string> Languages;      // none: English alone
    int XORKey = 0;                          // of the packs that come with the application; 0: plain
    std::string DESKey;                      // not empty: those packs have other file names
    std::string TransportKey;                // shared with the game servers: 8 bytes
    std::string TextKey;                     // of texts that ZipHelper enciphers: 8 bytes, as Base64
    std::string TextKeyStart;                // the same for the cipher's start value: 8 bytes or more
    std::string FtpName;                     // the account of FTPTool, until scripts name another one
    std::string FtpPassword;
    std::string ReviewArtContent;
    std::string ReviewUI;
    bool IncludeAssetBundle = false;         // the application brings all packs with it
    std::string CrashAgentID;                // under which crashes are reported
    std::string BattleReplayIP;              // a web address, and a host: until the servers name others
    std::string BattleErrorUploadIP;
    std::string AccountServiceBaseUrl;       // the publisher's: scheme and host, without a "/" behind them
    std::string ClauseModuleId;              // of his page with the terms of use

    std::string ToString() const;

private:
    static const Class<ClientConfig> s_Class;
};

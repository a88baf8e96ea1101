#pragma once

#include "engine/object/Asset.h"

#include <string>
#include <vector>

// The settings of a build of the client: the asset "ClientConfig" among the built-in resources. There is only one, and files of the
// application package overwrite its fields in memory at the start. So read a field when it is needed, not before.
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
    std::vector<std::string> Languages;      // empty: English alone
    int XORKey = 0;                          // of the packs that come with the application; 0: plain
    std::string DESKey;                      // not empty: packs that come with the application have other file names
    std::string TransportKey;                // shared with the game servers: 8 bytes
    std::string TextKey;                     // of texts that ZipHelper enciphers: 8 bytes, as Base64
    std::string TextKeyStart;                // the start value of ZipHelper's cipher: 8 bytes or more, as Base64
    std::string FtpName;                     // the account of FTPTool, until scripts name another one
    std::string FtpPassword;
    std::string ReviewArtContent;
    std::string ReviewUI;
    bool IncludeAssetBundle = false;         // the application brings all packs with it
    std::string CrashAgentID;                // under which crashes are reported
    std::string BattleReplayIP;              // web address for replays of battles, unless the servers name another one
    std::string BattleErrorUploadIP;         // host for reports of errors in battles, unless the servers name another one
    std::string AccountServiceBaseUrl;       // the publisher's: scheme and host, without a "/" behind them
    std::string ClauseModuleId;              // of the publisher's page with the terms of use

    std::string ToString() const;

private:
    static const Class<ClientConfig> s_Class;
};

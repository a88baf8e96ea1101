#pragma once

#include "engine/object/Asset.h"

#include <string>
#include <vector>

// The settings of a build of the client: the asset "ClientConfig" among the built-in resources, which scripts have as
// Client.Client_Config. There is only one, and files of the application package overwrite its fields in memory at the start. So read a
// field when it is needed, not before.
class ClientConfig final : public Asset {
public:
    std::string Title;                       // the game's name, above its window on a desktop
    std::string Version = "1.0.0.1";
    std::string FileServerUrl;       // several are joined by ";"; each ends with "/"
    std::string AnalyticsAppID;      // the game's id at the analytics service
    int Sdkid = 0;                   // sent to the game servers at the login; also selects the pay_callback_url in debug.json
    std::string GameID = "default";  // only kept for scripts
    int LoadingGroupID = 1;          // only kept for scripts
    // On the login screen. -1: none; 0: the screen's own; above 0: the picture of UIConfigTypeEnum.UIOther with this id.
    int LogoID = 0;
    int LogoType = 0;                        // only kept for scripts
    std::string LogoText;                    // only kept for scripts
    // Of these: Chinese, ChineseTraditional, English, German, Korean, Thai. Empty: English alone.
    std::vector<std::string> Languages;
    int XORKey = 0;                          // masks the bytes of packs that come with the application; 0: they are plain
    // Hides the names of packs that come with the application: their files are named by a hash of this key and the pack's name.
    // Empty: by the pack's name.
    std::string DESKey;
    std::string TransportKey;                // shared with the game servers: 8 bytes
    // For ZipHelper::EncryptString, which the game doesn't use: 8 bytes, as Base64.
    std::string TextKey;
    std::string TextKeyStart;           // the initialization vector for TextKey: 8 bytes, as Base64; further ones are ignored
    std::string FtpName;                // the account of FTPTool, until scripts name another one
    std::string FtpPassword;            // the password for FtpName
    // The variant, in all builds, of packs that have none for the "config_type" in debug.json, the language or ReviewUI.
    std::string ReviewArtContent;
    // The names of screens for a store's reviewers end in this. It is also the variant, in all builds, of packs that have none for the
    // "config_type" in debug.json or the language.
    std::string ReviewUI;
    bool IncludeAssetBundle = false;    // the application brings all packs with it
    std::string CrashAgentID;           // under which crashes are reported
    std::string BattleReplayIP;         // web address for replays of battles, unless debug.json names another one
    std::string BattleErrorUploadIP;    // host for reports of errors in battles, unless debug.json names another one
    std::string AccountServiceBaseUrl;  // the publisher's: scheme and host, without a "/" behind them
    std::string ClauseModuleId;         // of the publisher's page with the terms of use

    std::string ToString() const;  // returns the most important settings as a text for the log

private:
    static const Class<ClientConfig> s_Class;
};

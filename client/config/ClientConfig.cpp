/*
 * Describes the client's settings by name, so that they can be stored as an asset, and sums up
 * some of them in one line of text. Both parts read the same members, so the text shows the values
 * at the time of the call.
 */
#include "client/config/ClientConfig.h"

#include "engine/base/Format.h"
#include "engine/object/Class.h"

std::string ClientConfig::ToString() const {
    return Format(
        "ver[{0}],url[{1}],tdappid[{2}],sdkid[{3}],gameid[{4}],LoadingGroupID[{5}],LogoID[{6}],LogoType[{7}],"
        "LogoText[{8}]",
        Version, FileServerUrl, AnalyticsAppID, Sdkid, GameID, LoadingGroupID, LogoID, LogoType, LogoText);
}

const Class<ClientConfig> ClientConfig::s_Class("ClientConfig", [](Builder<ClientConfig>& c) {
    c.Base<Asset>();
    c.Saved("Title", &ClientConfig::Title);
    c.Field("Version", &ClientConfig::Version);
    c.Field("FileServerUrl", &ClientConfig::FileServerUrl);
    c.Field("AnalyticsAppID", &ClientConfig::AnalyticsAppID);
    c.Field("Sdkid", &ClientConfig::Sdkid);
    c.Field("GameID", &ClientConfig::GameID);
    c.Field("LoadingGroupID", &ClientConfig::LoadingGroupID);
    c.Field("LogoID", &ClientConfig::LogoID);
    c.Field("LogoType", &ClientConfig::LogoType);
    c.Field("LogoText", &ClientConfig::LogoText);
    c.Field("Languages", &ClientConfig::Languages);
    c.Field("XORKey", &ClientConfig::XORKey);
    c.Field("DESKey", &ClientConfig::DESKey);
    c.Saved("TransportKey", &ClientConfig::TransportKey);
    c.Saved("TextKey", &ClientConfig::TextKey);
    c.Saved("TextKeyStart", &ClientConfig::TextKeyStart);
    c.Saved("FtpName", &ClientConfig::FtpName);
    c.Saved("FtpPassword", &ClientConfig::FtpPassword);
    c.Field("ReviewArtContent", &ClientConfig::ReviewArtContent);
    c.Field("ReviewUI", &ClientConfig::ReviewUI);
    c.Field("IncludeAssetBundle", &ClientConfig::IncludeAssetBundle);
    c.Saved("CrashAgentID", &ClientConfig::CrashAgentID);
    c.Saved("BattleReplayIP", &ClientConfig::BattleReplayIP);
    c.Saved("BattleErrorUploadIP", &ClientConfig::BattleErrorUploadIP);
    c.Function("ToString", &ClientConfig::ToString);
    // Lua's tostring() looks for this name, so print() shows the settings too.
    c.Function("__tostring", &ClientConfig::ToString);
});

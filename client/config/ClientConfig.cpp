#include "client/config/ClientConfig.h"

#include "engine/base/Format.h"
#include "engine/object/Class.h"

std::string ClientConfig::ToString() const {
    return Format("ver[{0}],url[{1}],tdappid[{2}],sdkid[{3}],gameid[{4}],LoadingGroupID[{5}],LogoID[{6}],LogoType[{7}],"
                  "LogoText[{8}]",
                  Version, FileServerUrl, AnalyticsAppID, Sdkid, GameID, LoadingGroupID, LogoID, LogoType, LogoText);
}

const Class<ClientConfig> ClientConfig::s_Class("ClientConfig", [](Builder<ClientConfig>& c) {
    c.Base<Asset>();
    const auto field = [&c](const char* name, auto member) {
        c.Saved(name, member);
        c.Variable(name, member);
    };
    field("Version", &ClientConfig::Version);
    field("FileServerUrl", &ClientConfig::FileServerUrl);
    field("AnalyticsAppID", &ClientConfig::AnalyticsAppID);
    field("Sdkid", &ClientConfig::Sdkid);
    field("GameID", &ClientConfig::GameID);
    field("LoadingGroupID", &ClientConfig::LoadingGroupID);
    field("LogoID", &ClientConfig::LogoID);
    field("LogoType", &ClientConfig::LogoType);
    field("LogoText", &ClientConfig::LogoText);
    field("Languages", &ClientConfig::Languages);
    field("XORKey", &ClientConfig::XORKey);
    field("DESKey", &ClientConfig::DESKey);
    field("ReviewArtContent", &ClientConfig::ReviewArtContent);
    field("ReviewUI", &ClientConfig::ReviewUI);
    field("IncludeAssetBundle", &ClientConfig::IncludeAssetBundle);
    c.Function("ToString", &ClientConfig::ToString);
    c.Function("__tostring", &ClientConfig::ToString);
});

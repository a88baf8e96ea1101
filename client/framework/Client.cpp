/*
 * Answers questions about the build from a ClientConfig that is loaded on first use and then kept,
 * and registers these answers for scripts. The getters for settings go through Client_Config, so
 * they share its one loaded object and its exception. Channel numbers and the version come from
 * static fields instead, and need no settings.
 */
#include "client/framework/Client.h"

#include "client/config/ClientConfig.h"
#include "engine/device/Device.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"
#include "engine/pack/Resources.h"

namespace {

// With SDKChannel 0 and groupSuffix 10, ChannelToGetGoodsId gives 50000 + 10 * 100 = 51000.
constexpr int ChannelsOfGroup = 100;

Use<ClientConfig> s_Config;

}  // namespace

ClientConfig& Client::Client_Config() {
    if (!s_Config)
        s_Config = Resources::Load<ClientConfig>("ClientConfig");
    // A failed load leaves s_Config empty, so the next call tries again before it throws.
    if (!s_Config)
        throw MissingReference("This build has no settings: there is no ClientConfig among the built-in resources.");
    return *s_Config;
}

std::string Client::FileServerUrl() { return Client_Config().FileServerUrl; }
std::string Client::TallyoAppID() { return Client_Config().AnalyticsAppID; }
int Client::sdkid() { return Client_Config().Sdkid; }
std::string Client::GameID() { return Client_Config().GameID; }
int Client::LoadingGroupID() { return Client_Config().LoadingGroupID; }
int Client::LogoID() { return Client_Config().LogoID; }
int Client::LogoType() { return Client_Config().LogoType; }
std::string Client::LogoText() { return Client_Config().LogoText; }

std::string Client::CheckOnlineUrl() {
    // No slash is put before "packages/", so the address must end with one. The settings are read
    // only while AnsweringFileServer is empty.
    return (AnsweringFileServer.empty() ? FileServerUrl() : AnsweringFileServer) + "packages/" + Device::Profile().ApplicationId;
}

// Scripts may set groupSuffix to any number: a result that is too large wraps around.
int Client::ChannelToGetGoodsId() { return static_cast<int>(Channel() + std::int64_t(groupSuffix) * ChannelsOfGroup); }

// Except for the version, these lines come from the settings, so this throws MissingReference in a
// build without them.
std::string Client::Tostring() {
    return "ver[" + Version + "]\nurl[" + FileServerUrl() + "]\ntdappid[" + TallyoAppID() + "]\nsdkid[" + std::to_string(sdkid()) +
           "]\nGameID[" + GameID() + "]\nLoadingGroupID[" + std::to_string(LoadingGroupID()) + "]\nLogoID[" + std::to_string(LogoID()) +
           "]\nLogoType[" + std::to_string(LogoType()) + "]\nLogoText[" + LogoText() + "]";
}

const Class<Client> Client::s_Class("Client", [](Builder<Client>& c) {
    c.Variable("OnlineState", &OnlineState);
    c.Variable("groupSuffix", &groupSuffix);
    c.Property("Client_Config", &Client::Client_Config);
    c.Variable("Version", &Version);
    c.Property("ChannelToGetGoodsId", &Client::ChannelToGetGoodsId);
    c.Variable("ChannelToLocateGroup", &ChannelToLocateGroup);
    c.Property("Channel", &Client::Channel);  // SDKChannel + 50000
    // Registered through a getter, unlike groupSuffix and the other variables, whose addresses are
    // handed over.
    c.Property("SDKChannel", [] { return SDKChannel; });
    c.Variable("Zone", &Zone);
    c.Variable("ZoneName", &ZoneName);
    c.Property("FileServerUrl", &Client::FileServerUrl);
    c.Property("TallyoAppID", &Client::TallyoAppID);
    c.Property("sdkid", &Client::sdkid);
    c.Property("GameID", &Client::GameID);
    c.Property("LoadingGroupID", &Client::LoadingGroupID);
    c.Property("LogoID", &Client::LogoID);
    c.Property("LogoType", &Client::LogoType);
    c.Property("LogoText", &Client::LogoText);
    c.Variable("LoginUrls", &LoginUrls);
    c.Variable("GameUrls", &GameUrls);
});

#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class ClientConfig;
template <class T> class Class;

// What this client is and where it plays: the build's settings, and what start-up and the login screen found out.
class Client {
public:
    using Urls = std::shared_ptr<std::vector<std::string>>;  // null until the player has chosen a server

    static inline int OnlineState = 1;             // AppConst::Online or Offline
    static inline int SDKChannel = 0;              // where the player got the game, by the platform's SDK; 0: it hasn't said
    static inline int groupSuffix = 10;            // sets apart the channel numbers of builds
    static inline std::string Version = "1.0.0.1"; // of the resources in use
    static inline int ChannelToLocateGroup = 0;    // finds this build's group of servers
    static inline bool IsIOSSPMode = false;        // a build for a store's reviewers, says debug.json
    static inline std::string AnsweringFileServer; // the one of FileServerUrl that answered last; empty before the first request

    // The chosen server.
    static inline int Zone = 0;
    static inline std::optional<std::string> ZoneName;
    static inline Urls LoginUrls;
    static inline Urls GameUrls;

    // The build's settings. Throws MissingReference in a build without them.
    static ClientConfig& Client_Config();
    static std::string FileServerUrl();
    static std::string CheckOnlineUrl();
    static std::string TallyoAppID();
    static int sdkid();
    static std::string GameID();
    static int LoadingGroupID();
    static int LogoID();
    static int LogoType();
    static std::string LogoText();

    static int Channel() { return SDKChannel + 50000; }
    static int ChannelToGetGoodsId();

    // Only the version: the address comes from the build's settings.
    static void SetClientVersionAndFileServerUrl(std::string_view version) { Version = version; }
    static std::string Tostring();

private:
    static const Class<Client> s_Class;
};

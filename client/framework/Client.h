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
    using Urls = std::shared_ptr<std::vector<std::string>>;  // null until the player has pressed "enter" on the login screen

    static inline int OnlineState = 1;             // AppConst::Online or Offline, as found by GameManager::CheckIAPConn
    static inline int SDKChannel = 0;              // the store from which the player has the game; always 0: nothing sets it
    static inline int groupSuffix = 10;            // ChannelToGetGoodsId is Channel plus 100 times this number
    static inline std::string Version = "1.0.0.1"; // of the resources in use
    static inline int ChannelToLocateGroup = 0;    // the channel number by which this build's group of servers is found
    static inline bool IsIOSSPMode = false;        // whether this build is for a store's reviewers; set by debug.json
    static inline std::string AnsweringFileServer; // the address in FileServerUrl that answered last, else the first; empty at start

    // The server that the player has chosen: set when "enter" is pressed on the login screen.
    static inline int Zone = 0;
    static inline std::optional<std::string> ZoneName;  // the name of the server that the player has chosen
    // The addresses of the chosen server's login servers; nothing before the player has pressed "enter".
    static inline Urls LoginUrls;
    static inline Urls GameUrls;  // the addresses of the chosen game server; nothing before the player has pressed "enter"

    // The build's settings. Throws MissingReference in a build without them.
    static ClientConfig& Client_Config();
    static std::string FileServerUrl();  // the value in ClientConfig
    static std::string CheckOnlineUrl();
    static std::string TallyoAppID();  // AnalyticsAppID in ClientConfig
    static int sdkid();                // the value in ClientConfig
    static std::string GameID();       // the value in ClientConfig
    static int LoadingGroupID();       // the value in ClientConfig
    static int LogoID();               // the value in ClientConfig
    static int LogoType();             // the value in ClientConfig
    static std::string LogoText();     // the value in ClientConfig

    static int Channel() { return SDKChannel + 50000; }
    static int ChannelToGetGoodsId();  // Channel plus 100 times groupSuffix

    // Only the version: the address comes from the build's settings.
    static void SetClientVersionAndFileServerUrl(std::string_view version) { Version = version; }
    static std::string Tostring();

private:
    static const Class<Client> s_Class;
};

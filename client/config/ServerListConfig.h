#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class JsonMembers;

// The game servers of this client's group, and the versions that they take: "server_list.json" in the group's folder.
//
//     {"id": 1, "name": "Meadow", "version_min": "1.0.0", "version_max": "1.0.4", "patch_url": "https://example.org/patches",
//      "servers": [{"id": 1, "name": "Brook", "state": 1, "urls_login": ["example.org:7000"], "urls_game": ["example.org:7001"]}]}
class ServerListConfig {
public:
    enum class ServerState : int { NEW = 1, BURST = 2, HOT = 3, MAINTAIN = 4, HIDE = 5 };  // HIDE: the login screen leaves it out

    struct ServerList {
        struct Server {
            int id = 0;
            std::optional<std::string> name;
            int state = 0;
            std::vector<std::string> urls_login;  // "host:port"
            std::vector<std::string> urls_game;
        };

        int id = 0;
        std::optional<std::string> name;
        std::optional<std::string> version_min, version_max;  // both belong to the range; without one, there is no such limit
        std::optional<std::string> patch_url;                 // none: the file server has the patches
        std::vector<Server> servers;
    };
    using Server = ServerList::Server;

    static ServerListConfig& Instance();

    // Returns false when something in the file is wrong or missing; only "name" and "patch_url" may be left out. Each fault is logged,
    // and everything that can be used is loaded.
    bool Load(const std::string& path);
    void Clear() { m_List = {}; }

    // The first server with this id, or null.
    const Server* GetServerConfig(int id) const;
    const std::vector<Server>& GetServerList() const { return m_List.servers; }  // with the hidden ones
    std::optional<std::string> GetServerNameByID(int id) const;                  // "Error" when there is no such server
    int GetServerState(int id) const;                                            // 0 when there is no such server

    std::string GetServerMinVersoin() const { return m_List.version_min.value_or(""); }
    std::string GetServerMaxVersoin() const { return m_List.version_max.value_or(""); }
    std::string GetPatchServerUrl() const { return m_List.patch_url.value_or(""); }

    // These compare the first three numbers of versions.
    bool InVersion(std::string_view client) const;
    bool IsLatestVersion(std::string_view client) const;
    bool ClientVersionNewThenServer(std::string_view client) const;

private:
    ServerListConfig() = default;

    void Read(const JsonMembers& file);

    ServerList m_List;
};

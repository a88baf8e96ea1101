#pragma once

#include <string>
#include <utility>

// One game server as the login screen lists it.
class ServerEntry {
public:
    ServerEntry(int serverId, std::string serverName, int serverState)
        : m_Id(serverId), m_Name(std::move(serverName)), m_State(serverState) {}

    int serverId() const { return m_Id; }
    const std::string& serverName() const { return m_Name; }
    int serverState() const { return m_State; }  // a ServerListConfig::ServerState

private:
    int m_Id;
    std::string m_Name;
    int m_State;
};

#include "client/config/ServerListConfig.h"

#include "client/config/json/JsonManager.h"
#include "client/config/json/JsonMembers.h"
#include "client/config/VersionText.h"
#include "engine/log/Log.h"

#include <algorithm>

namespace {

constexpr int ComparedNumbers = 3;

}  // namespace

ServerListConfig& ServerListConfig::Instance() {
    static ServerListConfig instance;
    return instance;
}

bool ServerListConfig::Load(const std::string& path) try {
    Clear();
    Read(path);
    return true;
} catch (const std::exception& error) {
    Log::Error(error.what());
    return false;
}

void ServerListConfig::Read(const std::string& path) {
    const Json file = JsonManager::DeserializeFile<Json>(path).value_or(nullptr);
    m_List.id = JsonMembers::GetInteger(file, "id");
    const auto textOrNull = [&](std::string_view name) {
        JsonMembers::Get(file, name);
        return JsonMembers::FindText(file, name);
    };
    m_List.name = textOrNull("name");
    m_List.version_min = textOrNull("version_min");
    m_List.version_max = textOrNull("version_max");
    m_List.patch_url = JsonMembers::FindText(file, "patch_url");
    for (const Json& server : JsonMembers::GetList(file, "servers"))
        m_List.servers.push_back({JsonMembers::GetInteger(server, "id"), JsonMembers::FindText(server, "name"),
                                  JsonMembers::GetInteger(server, "state"), JsonMembers::GetTexts(server, "urls_login"),
                                  JsonMembers::GetTexts(server, "urls_game")});
}

const ServerListConfig::Server* ServerListConfig::GetServerConfig(int id) const {
    const auto server = std::ranges::find(m_List.servers, id, &Server::id);
    return server == m_List.servers.end() ? nullptr : &*server;
}

std::optional<std::string> ServerListConfig::GetServerNameByID(int id) const {
    const Server* const server = GetServerConfig(id);
    return server ? server->name : "Error";
}

int ServerListConfig::GetServerState(int id) const {
    const Server* const server = GetServerConfig(id);
    return server ? server->state : 0;
}

bool ServerListConfig::InVersion(std::string_view client) const {
    return CompareVersionTexts(client, GetServerMinVersoin(), ComparedNumbers) >= 0 && !ClientVersionNewThenServer(client);
}
bool ServerListConfig::IsLatestVersion(std::string_view client) const {
    return CompareVersionTexts(client, GetServerMaxVersoin(), ComparedNumbers) >= 0;
}
bool ServerListConfig::ClientVersionNewThenServer(std::string_view client) const {
    return CompareVersionTexts(client, GetServerMaxVersoin(), ComparedNumbers) > 0;
}

/*
 * Reads the list of game servers with its version range and answers questions about both. Load
 * empties the old list before it reads, so after a failure the former servers are gone, and what
 * could be read stays. The lookups by id all go through GetServerConfig, and the version checks
 * share one comparison against the limits in the list.
 */
#include "client/config/ServerListConfig.h"

#include "client/config/json/JsonMembers.h"
#include "client/config/VersionText.h"

#include <algorithm>

namespace {

constexpr int ComparedNumbers = 3;

// Without a valid state, the server counts as HOT, so that its players still get in.
int StateOf(const JsonMembers& server) {
    using enum ServerListConfig::ServerState;
    const auto state = server.FindInteger("state");
    // A number outside 1 to 5 is reported and replaced: 7 becomes 3, which is HOT. A state that
    // wasn't found gets the same value without a report here.
    if (state && *state >= static_cast<int>(NEW) && *state <= static_cast<int>(HIDE))
        return *state;
    if (state)
        server.Report("state", "There is no such state of a server.");
    return static_cast<int>(HOT);
}

// An address without a scheme, such as "example.org/patches", is reported and dropped, and the
// list then counts as having no patch address.
std::optional<std::string> PatchUrlOf(const JsonMembers& file) {
    std::optional<std::string> url = file.FindAddress("patch_url");
    if (url && url->find("://") == url->npos) {
        file.Report("patch_url", "This is no web address: " + *url);
        url.reset();
    }
    return url;
}

}  // namespace

ServerListConfig& ServerListConfig::Instance() {
    static ServerListConfig instance;
    return instance;
}

bool ServerListConfig::Load(const std::string& path) {
    Clear();
    return JsonMembers::ReadFile(path, [this](const JsonMembers& file) { Read(file); });
}

void ServerListConfig::Read(const JsonMembers& file) {
    m_List.id = file.FindInteger("id").value_or(0);
    m_List.name = file.FindText("name");
    m_List.version_min = file.FindVersion("version_min", ComparedNumbers);
    m_List.version_max = file.FindVersion("version_max", ComparedNumbers);
    m_List.patch_url = PatchUrlOf(file);
    file.ForEach("servers", [this](const JsonMembers& server) {
        // The values follow the order of Server's members, which has to stay the same in both
        // places.
        m_List.servers.push_back({server.GetInteger("id"), server.FindText("name"), StateOf(server), server.GetTexts("urls_login"),
                                  server.GetTexts("urls_game")});
    });
}

// The pointer leads into the list, so the next Load or Clear makes it invalid.
const ServerListConfig::Server* ServerListConfig::GetServerConfig(int id) const {
    const auto server = std::ranges::find(m_List.servers, id, &Server::id);
    return server == m_List.servers.end() ? nullptr : &*server;
}

// A server that exists but has no name gives an empty result, not "Error".
std::optional<std::string> ServerListConfig::GetServerNameByID(int id) const {
    const Server* const server = GetServerConfig(id);
    return server ? server->name : "Error";
}

// No ServerState has the value 0, so it can't be mistaken for a real state.
int ServerListConfig::GetServerState(int id) const {
    const Server* const server = GetServerConfig(id);
    return server ? server->state : 0;
}

// Both limits belong to the range: with 1.0.0 and 1.0.4, client 1.0.4 is inside and 1.0.5 is not.
bool ServerListConfig::InVersion(std::string_view client) const {
    return CompareVersionTexts(client, GetServerMinVersoin(), ComparedNumbers) >= 0 && !ClientVersionNewThenServer(client);
}
// Differs from ClientVersionNewThenServer only when the versions are equal: with the limit 1.0.4,
// client 1.0.4 is the latest but not newer. Without an upper limit both return false.
bool ServerListConfig::IsLatestVersion(std::string_view client) const {
    return m_List.version_max && CompareVersionTexts(client, *m_List.version_max, ComparedNumbers) >= 0;
}
bool ServerListConfig::ClientVersionNewThenServer(std::string_view client) const {
    return m_List.version_max && CompareVersionTexts(client, *m_List.version_max, ComparedNumbers) > 0;
}

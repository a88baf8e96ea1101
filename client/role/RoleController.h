#pragma once

#include "client/framework/GameModule.h"
#include "client/net/messages/Packet.pb.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// Leads from the game server's acceptance into the game: enters the account's first role, or calls EnterGame.Enter(false), so that the
// scripts make a role. Once a role has entered, the scripts' function EnterGame.Enter(true) is called. When a role can't be made or can't
// enter, a message box tells the player, and EnterGame.Enter isn't called.
class RoleController final : public GameModule, public std::enable_shared_from_this<RoleController> {
public:
    using RoleInfo = Packet::ListRoleRep::RoleInfo;

    static RoleController& Instance();

    void ListRole();
    void OnListRoleResponse(std::vector<RoleInfo> roles);
    void CreateRole(const std::string& nickname, std::int32_t role);
    void OnCreateRoleResponse(std::uint64_t roleId);
    void RemoveRole(std::uint64_t roleId);
    void OnRemoveRoleResponse(std::uint64_t roleId);

private:
    static const Class<RoleController> s_Class;

    void EnterRole(std::uint64_t roleId);

    std::vector<RoleInfo> m_roleList;  // of the last answer, less those removed since
};

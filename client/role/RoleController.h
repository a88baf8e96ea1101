#pragma once

#include "client/framework/GameModule.h"
#include "client/net/messages/Packet.pb.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// From the game server's yes into the game: enters the account's first role, or has the scripts make one. They get
// EnterGame.Enter(false) for that, and EnterGame.Enter(true) once a role has entered. What goes wrong, the handlers of the
// server's answers tell the player.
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

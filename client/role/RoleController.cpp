#include "client/role/RoleController.h"

#include "client/net/Net.h"
#include "client/role/Player.h"
#include "client/scripting/Util.h"
#include "client/ui/boxes/UI_Waiting_Panel_Manager.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <utility>

RoleController& RoleController::Instance() {
    static const auto instance = std::make_shared<RoleController>();
    return *instance;
}

void RoleController::ListRole() {
    Log::Info("列举角色列表...");
    UI_Waiting_Panel_Manager::GetInstance()->ShowUI(FloatType::NETCONNECTING);
    Net::Instance().Send(Packet::LISTROLE_REQ, Packet::ListRoleReq(), true);
}

void RoleController::OnListRoleResponse(std::vector<RoleInfo> roles) {
    m_roleList = std::move(roles);
    if (!m_roleList.empty())
        return EnterRole(m_roleList.front().id());
    UI_Waiting_Panel_Manager::GetInstance()->HideUI(FloatType::NETCONNECTING);
    Util::CallNeeded("lua/EnterGame.lua", "EnterGame", "Enter", false);
}

void RoleController::CreateRole(const std::string& nickname, std::int32_t role) {
    Log::Info(Format("创建角色{0}...", nickname));
    UI_Waiting_Panel_Manager::GetInstance()->ShowUI(FloatType::NETCONNECTING, 0);
    Packet::CreateRoleReq request;
    request.set_nickname(nickname);
    request.set_role(role);
    Net::Instance().Send(Packet::CREATEROLE_REQ, request, true);
}

void RoleController::OnCreateRoleResponse(std::uint64_t roleId) { EnterRole(roleId); }

void RoleController::RemoveRole(std::uint64_t roleId) {
    Log::Info(Format("删除角色{0}...", roleId));
    Packet::RemoveRoleReq request;
    request.set_roleid(roleId);
    Net::Instance().Send(Packet::REMOVEROLE_REQ, request, true);
}

void RoleController::OnRemoveRoleResponse(std::uint64_t roleId) {
    if (const auto found = std::ranges::find(m_roleList, roleId, &RoleInfo::id); found != m_roleList.end())
        m_roleList.erase(found);
}

void RoleController::EnterRole(std::uint64_t roleId) {
    Player::Self().Id = roleId;
    Log::Info(Format("登陆角色{0}...", roleId));
    Packet::EnterRoleReq request;
    request.set_roleid(roleId);
    Net::Instance().Send(Packet::ENTERROLE_REQ, request, true);
}

const Class<RoleController> RoleController::s_Class("RoleController", [](Builder<RoleController>& c) {
    c.Base<GameModule>();
    c.Property("Instance", [] { return &Instance(); });
    c.Function("ListRole", &RoleController::ListRole);  // asks for the account's roles, and enters the first one if there is any
    c.Function("OnListRoleResponse", &RoleController::OnListRoleResponse);  // called with the server's answer to ListRole
    c.Function("CreateRole", &RoleController::CreateRole);  // makes a role whose class is the number `role`, and enters it
    // Called with the server's answer to CreateRole; enters the new role.
    c.Function("OnCreateRoleResponse", &RoleController::OnCreateRoleResponse);
    c.Function("RemoveRole", &RoleController::RemoveRole);                      // deletes a role of the account
    c.Function("OnRemoveRoleResponse", &RoleController::OnRemoveRoleResponse);  // called with the server's answer to RemoveRole
});

// A role in the server's list of the account's roles.
static const Class<RoleController::RoleInfo> s_RoleInfo("Packet.ListRoleRep.RoleInfo", [](Builder<RoleController::RoleInfo>& c) {
    c.Property("id", &RoleController::RoleInfo::id);
    c.Property("nickname", [](const RoleController::RoleInfo& role) { return role.nickname(); });
    c.Property("role", &RoleController::RoleInfo::role);  // the number of the character's class
});

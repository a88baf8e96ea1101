#include "client/assets/texts/LanguageService.h"
#include "client/assets/texts/TextIds.h"
#include "client/login/LoginManager.h"
#include "client/net/messages/MessageHandler.h"
#include "client/role/Player.h"
#include "client/role/RoleController.h"
#include "client/scripting/Util.h"
#include "client/sdk/SDKManager.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "client/ui/boxes/UI_Waiting_Panel_Manager.h"
#include "engine/log/Log.h"

namespace {

// When a role can't enter, the player has to log in again: if the role is new, the page that made it is still open, and would make
// another one.
void LogOut() { LoginManager::Instance()->LeaveAccount(); }

void ShowFailure(int hint, UI_MessageBox_Manager::Action ok = {}) {
    UI_MessageBox_Manager::Tell(LanguageService::Instance()->GetFromFileWithParam(TextType::HINT, hint), ok);
}

// Hides the waiting overlay, which RoleController has shown in ListRole or CreateRole.
void EndWait() { UI_Waiting_Panel_Manager::GetInstance()->HideUI(FloatType::NETCONNECTING); }

}  // namespace

static const MessageHandler PacketHandlerListRoleRep(Packet::LISTROLE_REP, [](const Packet::ListRoleRep& reply) {
    switch (reply.errcode()) {
    case Packet::ListRoleRep::SUCCESS:
        Log::Info("列举角色成功");
        RoleController::Instance().OnListRoleResponse({reply.rolelist().begin(), reply.rolelist().end()});
        break;
    case Packet::ListRoleRep::PARAM_ERROR: Log::Info("列举角色失败，参数错误"); break;
    case Packet::ListRoleRep::UNKNOWN_ERROR: Log::Info("列举角色失败，未知错误"); break;
    }
});

// After a success, the waiting overlay stays: the client enters the game with the new role at once.
static const MessageHandler PacketHandlerCreateRoleRep(Packet::CREATEROLE_REP, [](const Packet::CreateRoleRep& reply) {
    const auto refuse = [](int hint, const char* text) {
        ShowFailure(hint);
        Log::Info(text);
        EndWait();
    };
    switch (reply.errcode()) {
    case Packet::CreateRoleRep::SUCCESS:
        Log::Info("创建角色成功");
        RoleController::Instance().OnCreateRoleResponse(reply.roleid());
        SDKManager::Instance().OnRoleCreate(reply.roleid(), reply.nickname(), reply.create_time());
        break;
    case Packet::CreateRoleRep::PARAM_ERROR: refuse(HintId::BadRoleName, "创建角色失败，参数错误"); break;
    case Packet::CreateRoleRep::UNKNOWN_ERROR: refuse(HintId::RoleNotCreated, "创建角色失败，未知错误"); break;
    }
});

static const MessageHandler PacketHandlerRemoveRoleRep(Packet::REMOVEROLE_REP, [](const Packet::RemoveRoleRep& reply) {
    switch (reply.errcode()) {
    case Packet::RemoveRoleRep::SUCCESS:
        Log::Info("删除角色成功");
        RoleController::Instance().OnRemoveRoleResponse(reply.roleid());
        break;
    case Packet::RemoveRoleRep::PARAM_ERROR: Log::Info("删除角色失败，参数错误"); break;
    case Packet::RemoveRoleRep::UNKNOWN_ERROR: Log::Info("删除角色失败，未知错误"); break;
    }
});

// After a success, the scripts have to hide the waiting overlay, in EnterGame.Enter.
static const MessageHandler PacketHandlerEnterRoleRep(Packet::ENTERROLE_REP, [](const Packet::EnterRoleRep& reply) {
    const auto refuse = [](const char* text) {
        EndWait();
        Log::Info(text);
        ShowFailure(HintId::NotLetIn, LogOut);
    };
    switch (reply.errcode()) {
    case Packet::EnterRoleRep::SUCCESS:
        Log::Info("进入游戏成功");
        Util::CallNeeded("lua/EnterGame.lua", "EnterGame", "Enter", true);
        Player::Self().OnLogin();
        SDKManager::Instance().OnRoleLogin();
        break;
    case Packet::EnterRoleRep::PARAM_ERROR: refuse("进入游戏失败，参数错误"); break;
    case Packet::EnterRoleRep::UNKNOWN_ERROR: refuse("进入游戏失败，未知错误"); break;
    }
});

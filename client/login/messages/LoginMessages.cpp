/*
 * Turns the servers' answers to a login, a token login and an activation into results for
 * LoginManager. A success is reported with true. A refusal is reported with false and leaves its
 * reason in errorcode_verify or errorcode_activate, from which the login routines choose the
 * message for the player. An error code without a case reports nothing.
 */
#include "client/framework/Client.h"
#include "client/login/LoginManager.h"
#include "client/login/LoginRecord.h"
#include "client/net/messages/MessageHandler.h"
#include "client/role/Player.h"
#include "client/sdk/SDKManager.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"

using Verify = LoginManager::ErrorCodeVerify;
using Activate = LoginManager::ErrorCodeActivate;

namespace {

// Stores the account's id and name in the player before LoginManager hears of the success, so that
// whatever it sets off finds them there.
void Accept(const Packet::LoginRep& reply) {
    // An answer without a token is useless, so it is ignored: the step that waits for it times out.
    if (!reply.has_token())
        return;
    const Packet::Token& token = reply.token();
    Player::Self().Accid = token.accid();
    Player::Self().Accname = token.accname();
    Log::Info(Format("登陆成功，accid = {0}, expiretime = {1}", token.accid(), token.expirytime()));
    // The token is a part of the reply and is gone when the handler returns: whoever needs it
    // later has to copy it.
    LoginManager::Instance()->OnLoginVerifyRep(true, &token);
    SDKManager::Instance().OnSDKLoginGame(reply.userid(), reply.username(), reply.usertoken());
}

}  // namespace

// Listeners are told of a refusal before its reason is set. The steps of the login read the reason later.

static const MessageHandler PacketHandlerLoginRep(Packet::LOGIN_REP, [](const Packet::LoginRep& reply) {
    LoginManager& login = *LoginManager::Instance();
    // Takes the reason by value. For UNKNOWN_ERROR that is the value from before OnLoginVerifyRep,
    // so it is put back even if that call changes errorcode_verify.
    const auto refuse = [&](const char* text, Verify reason) {
        Log::Info(text);
        login.OnLoginVerifyRep(false, nullptr);
        login.errorcode_verify = reason;
    };
    switch (reply.errcode()) {
    case Packet::LoginRep::SUCCESS: Accept(reply); break;
    case Packet::LoginRep::PARAM_ERROR: refuse("登陆失败，参数错误", Verify::VERIFY_ERROR_LOGIN_PARAM); break;
    case Packet::LoginRep::PASSWORD_ERROR: refuse("登陆失败，密码错误", Verify::VERIFY_ERROR_LOGIN_PASSWORD); break;
    case Packet::LoginRep::ACTIVATE_ERROR: refuse("登陆失败，等待激活", Verify::VERIFY_ERROR_LOGIN_ACTIVATE); break;
    case Packet::LoginRep::FIRSTCREATE_ERROR: refuse("登陆失败，账号首创", Verify::VERIFY_ERROR_LOGIN_FIRSTCREATE); break;
    // Shares its reason with LOAD_ERROR of the token login, so the player is told the same in both
    // cases.
    case Packet::LoginRep::NUMLIMIT_ERROR: refuse("登陆失败，数量限制", Verify::VERIFY_ERROR_GAME_OVERLOAD); break;
    case Packet::LoginRep::UNKNOWN_ERROR: refuse("登陆失败，未知错误", login.errorcode_verify); break;  // keeps the last known reason
    }
});

// Answers the second half of a login, on the game server. Only an overload has a reason of its own
// here; the other three refusals share VERIFY_ERROR_GAME_VERIFY.
static const MessageHandler PacketHandlerTokenLoginRep(Packet::TOKEN_LOGIN_REP, [](const Packet::TokenLoginRep& reply) {
    LoginManager& login = *LoginManager::Instance();
    const auto refuse = [&](const char* text, Verify reason) {
        Log::Info(text);
        login.OnGameVerifyRep(false);
        login.errorcode_verify = reason;
    };
    switch (reply.errcode()) {
    case Packet::TokenLoginRep::SUCCESS:
        login.OnGameVerifyRep(true);
        // A zone is recorded here and not in Accept, because only now has the game server itself
        // accepted the player.
        LoginRecord::Add({.zone = Client::Zone, .level = 1});
        break;
    case Packet::TokenLoginRep::PARAM_ERROR: refuse("登陆失败，参数错误", Verify::VERIFY_ERROR_GAME_VERIFY); break;
    case Packet::TokenLoginRep::VERIFY_ERROR: refuse("登陆失败，验证错误", Verify::VERIFY_ERROR_GAME_VERIFY); break;
    case Packet::TokenLoginRep::LOAD_ERROR: refuse("登陆失败，超过负载", Verify::VERIFY_ERROR_GAME_OVERLOAD); break;
    case Packet::TokenLoginRep::UNKNOWN_ERROR: refuse("登陆失败，未知错误", Verify::VERIFY_ERROR_GAME_VERIFY); break;
    }
});

// After a success, ActivateRoutine goes on with a complete login. After a refusal it shows the
// reason, which is a different one for each error code.
static const MessageHandler PacketHandlerLoginActivateRep(Packet::LOGIN_ACTIVATE_REP, [](const Packet::LoginActivateRep& reply) {
    LoginManager& login = *LoginManager::Instance();
    const auto refuse = [&](const char* text, Activate reason) {
        Log::Info(text);
        login.OnLoginActivateRep(false);
        login.errorcode_activate = reason;
    };
    switch (reply.errcode()) {
    case Packet::LoginActivateRep::SUCCESS:
        Log::Info("激活成功");
        login.OnLoginActivateRep(true);
        break;
    case Packet::LoginActivateRep::PARAM_ERROR: refuse("激活失败，参数错误", Activate::ACTIVATE_ERROR_PARAM); break;
    case Packet::LoginActivateRep::REUSE_ERROR: refuse("激活失败，激活码已被使用", Activate::ACTIVATE_ERROR_REUSE); break;
    case Packet::LoginActivateRep::NOCODE_ERROR: refuse("激活失败，激活码不存在", Activate::ACTIVATE_ERROR_NOCODE); break;
    case Packet::LoginActivateRep::UNKNOWN_ERROR: refuse("激活失败，未知错误", Activate::ACTIVATE_ERROR_UNKNOWN); break;
    }
});

#include "client/login/LoginManager.h"
#include "client/net/ServerTime.h"
#include "client/net/messages/MessageHandler.h"
#include "engine/log/Log.h"

// Nothing to do: the heartbeat notices the arrival of every message.
static const MessageHandler PacketHandlerClientPingRep(Packet::CLIENT_PING, [](std::string_view) {});

static const MessageHandler PacketHandlerServerTimeSync(Packet::SERVERTIME_SYNC, [](const Packet::ServerTimeSync& now) {
    ServerTime::Init(static_cast<double>(now.time()), static_cast<double>(now.local_time()));
});

static const MessageHandler PacketHandlerQueueInfoSync(Packet::QUEUEINFO_SYNC, [](const Packet::QueueInfoSync& queue) {
    LoginManager::Instance()->QueueToEnterGame(queue.waitnum());
});

// The arrival says it all, so a body that can't be read doesn't matter.
static const MessageHandler PacketHandlerGameReadyNtf(Packet::GAMEREADY_NTF, [](std::string_view body) {
    ProtoUtil::Deserialize<Packet::GameReadyNtf>(body);  // logs the reason if the body can't be read
    LoginManager::Instance()->ReadyToEnterGame();
});

static const MessageHandler PacketHandlerLogoutNtf(Packet::LOGOUT_NTF, [](const Packet::LogoutNtf& notice) {
    switch (notice.reason()) {
    case Packet::LogoutNtf::LOGOUT_ACTIVE: Log::Info("退出游戏成功"); break;
    case Packet::LogoutNtf::LOGOUT_KICKOUT: Log::Info("您已被踢出游戏，请重新登陆"); break;
    case Packet::LogoutNtf::LOGOUT_REPLACE: Log::Info("该账号已在其它地方登陆，请重新登陆"); break;
    case Packet::LogoutNtf::LOGOUT_CLOSE: Log::Info("服务器关闭"); break;
    case Packet::LogoutNtf::LOGOUT_UNKNOWN: Log::Info("退出游戏，未知原因"); break;
    }
    LoginManager::Instance()->OnLogout(notice.reason());
});

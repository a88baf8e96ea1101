#include "client/net/ServerTime.h"
#include "client/net/handlers/PacketHandlers.h"
#include "client/net/login/LoginManager.h"
#include "engine/log/Log.h"

void PacketHandlerServerTimeSync::OnDecoded(const Packet::ServerTimeSync& now) {
    ServerTime::Init(static_cast<double>(now.time()), static_cast<double>(now.local_time()));
}

void PacketHandlerQueueInfoSync::OnDecoded(const Packet::QueueInfoSync& queue) {
    LoginManager::Instance()->QueueToEnterGame(queue.waitnum());
}

void PacketHandlerGameReadyNtf::OnMessage(std::string_view body) {
    ProtoUtil::Deserialize<Packet::GameReadyNtf>(body);  // for the log
    LoginManager::Instance()->ReadyToEnterGame();
}

void PacketHandlerLogoutNtf::OnDecoded(const Packet::LogoutNtf& notice) {
    switch (notice.reason()) {
    case Packet::LogoutNtf::LOGOUT_ACTIVE: Log::Info("退出游戏成功"); break;
    case Packet::LogoutNtf::LOGOUT_KICKOUT: Log::Info("您已被踢出游戏，请重新登陆"); break;
    case Packet::LogoutNtf::LOGOUT_REPLACE: Log::Info("该账号已在其它地方登陆，请重新登陆"); break;
    case Packet::LogoutNtf::LOGOUT_CLOSE: Log::Info("服务器关闭"); break;
    case Packet::LogoutNtf::LOGOUT_UNKNOWN: Log::Info("退出游戏，未知原因"); break;
    }
    LoginManager::Instance()->OnLogout(notice.reason());
}

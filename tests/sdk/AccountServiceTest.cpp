#include "client/net/Net.h"
#include "client/net/messages/Packet.pb.h"
#include "client/net/messages/PacketHandler.h"
#include "client/net/messages/ProtoUtil.h"
#include "client/sdk/SDKManager.h"
#include "engine/base/Files.h"
#include "engine/pack/Resources.h"
#include "engine/platform/PlatformService.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/script/ScriptFixture.h"
#include "tests/tools/ServerProcess.h"
#include "tests/web/Listener.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Notes the user id that the login server answers with, or "refused".
class Verdict : public PacketHandler {
public:
    Verdict() : PacketHandler(Packet::LOGIN_REP) {}
    void OnMessage(std::string_view body) override {
        const auto reply = ProtoUtil::Deserialize<Packet::LoginRep>(body);
        See(reply->errcode() == Packet::LoginRep::SUCCESS ? reply->userid() : "refused");
    }
};

}  // namespace

TEST(AccountService, LogsThePlayerInAndOutLikeAPlatform) {
    const PackedContent content{{{"resources/ClientConfig.lua", "return ClientConfig {TransportKey = '01234567'}"}}};
    ASSERT_TRUE(Resources::Open(content.Out()));
    Files::Write(content.Folder + "/rules",
                 "/accounts/Login times=1 answer=202\n"
                 "/accounts/Login times=1 answer=nonsense\n"
                 "/accounts/SubmitGameData delay=3 then=Logout\n");
    const ServerProcess server({"--game", "0", "--key", "01234567", "--rules", content.Folder + "/rules", content.Folder});
    PlatformService::ReachAccountsAt(server.Address() + "/accounts");
    FrameLoop loop(0.1);
    const Logged log(Log::Level::Warning);
    SDKManager& platform = SDKManager::Instance();

    platform.SetLoginFailedListener([] { See("fails"); });
    platform.Login([] { See("logs in"); });
    loop.Run(10);
    EXPECT_THAT(Happened(), ElementsAre("fails"));

    // If the reply to Login can't be read, the AccountService sends the call again. Payments are never sent twice.
    platform.Login();
    loop.Run(20);
    EXPECT_THAT(Happened(), ElementsAre("logs in"));
    EXPECT_THAT(log.Lines, ElementsAre(HasSubstr("doesn't answer to Login")));
    const std::string credentials = SDKManager::loginSDKCBInfo.value();
    EXPECT_THAT(credentials, HasSubstr(R"("data":"1","version":"1.0.0")"));

    Packet::LoginReq request;
    request.set_account("undefined");
    request.set_password(credentials);
    const Verdict verdict;
    const auto logIn = [&] {
        Net::Instance().StartRoutine(Net::Instance().Open("127.0.0.1", server.GamePort));
        loop.Run(5);
        Net::Instance().Send(Packet::LOGIN_REQ, request, false);
        loop.Run(5);
    };
    logIn();
    EXPECT_THAT(Happened(), ElementsAre("player1"));

    // Three seconds after SubmitGameData, the player logs out in the platform's own menu, as the rules above say.
    WenkSDKMgr::Inst().LogEventsByDataType(WenkSDKMgr::ENTER_GAME);
    loop.Run(20);
    EXPECT_FALSE(SDKManager::isLogoutSucc);
    loop.Run(20);
    EXPECT_TRUE(SDKManager::isLogoutSucc);
    logIn();
    EXPECT_THAT(Happened(), ElementsAre("refused"));
}

class AccountServicePayments : public ScriptFixture {};

// Of three orders at once, the first is answered late, and the connection of the last one breaks. InitSDK has left a connection open: if
// an order used it and it broke, libcurl would send the order again, and the player might pay twice.
TEST_F(AccountServicePayments, AreAskedForOnceAndEachAnswerIsForItsOwnOrder) {
    const PackedContent content{{{"resources/ClientConfig.lua", "return {}"}}};
    Files::Write(content.Folder + "/rules",
                 "/accounts/PayItem times=1 delay=100\n/accounts/PayItem times=1 answer=502\n/accounts/PayItem status=0\n");
    ServerProcess server({"--rules", content.Folder + "/rules", content.Folder});
    PlatformService::ReachAccountsAt(server.Address() + "/accounts");
    FrameLoop loop(0.5);
    SDKManager::Instance().InitSDK();
    SDKManager::currentRole.emplace();
    loop.Run(4);
    server.Asked();
    Run(R"(
        heard = {}
        for order = 1, 3 do
            LuaHelper.PayItem('{"pay_type": 3}', function(result) heard[#heard + 1] = order .. ':' .. result end)
        end)");
    loop.Run(10);
    EXPECT_EQ(Run("return table.concat(heard, ' ')"), "2:2 3:1");
    loop.Run(200);
    EXPECT_EQ(Run("return table.concat(heard, ' ')"), "2:2 3:1 1:0");
    EXPECT_THAT(server.Asked(), ElementsAre("/accounts/PayItem", "/accounts/PayItem", "/accounts/PayItem"));
}

// Behind the answer to the payment, the reply has values that should be texts.
TEST(AccountService, TellsOnceWhatBecameOfAPayment) {
    const Listener platform;
    PlatformService::ReachAccountsAt("http://127.0.0.1:" + std::to_string(platform.Port));
    FrameLoop loop;
    PlatformService::Activity().CallOnce("PayItem", {"{}"}, [](bool isAnswered) { See(isAnswered ? "answered" : "failed"); });
    const int client = accept(platform.Socket, nullptr, nullptr);
    char question[4096];
    recv(client, question, sizeof question, 0);
    const std::string reply =
        "HTTP/1.0 200 OK\r\n\r\n"
        R"({"notices": [{"object": "sdk_receiver", "method": "NotifyPayResult", "text": "{}"}, {"object": 5, "text": {}}]})";
    send(client, reply.data(), reply.size(), MSG_NOSIGNAL);
    close(client);
    loop.Run(10);
    EXPECT_THAT(Happened(), ElementsAre("answered"));
}

TEST(AccountService, HearsAnAnswerThatAlwaysTakesLong) {
    const PackedContent content{{{"resources/ClientConfig.lua", "return {}"}}};
    Files::Write(content.Folder + "/rules", "/accounts/* delay=70\n");
    const ServerProcess server({"--rules", content.Folder + "/rules", content.Folder});
    PlatformService::ReachAccountsAt(server.Address() + "/accounts");
    FrameLoop loop(0.5);
    SDKManager::Instance().InitSDK();
    loop.Run(400);
    EXPECT_TRUE(SDKManager::isInitSucc);
}

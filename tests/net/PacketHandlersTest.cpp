/*
 * Runs a game with small scripts, hands encoded server messages to PacketHandlerFactory::Process
 * and compares what follows with what is expected: log texts, printed script calls, listener
 * results, message boxes and the fields of Player, Guild and LoginManager. Receive encodes a
 * message first, so the handlers decode real bytes, and Refuse builds a reply that holds just an
 * error code. Texts empties the log as it reads, which makes an assertion cover the time since the
 * one before. The last test uses a connection to a ServerProcess instead and carries script calls
 * there and back.
 */
#include "client/net/messages/MessageHandler.h"

#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "client/net/Net.h"
#include "client/net/ServerTime.h"
#include "client/login/LoginManager.h"
#include "client/login/LoginRecord.h"
#include "client/net/messages/PacketHandlerFactory.h"
#include "client/role/Guild.h"
#include "client/role/Player.h"
#include "client/sdk/SDKManager.h"
#include "engine/base/Files.h"
#include "engine/controls/Button.h"
#include "engine/object/Class.h"
#include "engine/platform/RecordingService.h"
#include "tests/FreshProcess.h"
#include "tests/Folders.h"
#include "tests/scripting/GameWithScripts.h"
#include "tests/tools/ServerProcess.h"

#include <gmock/gmock.h>

using testing::_;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Passes messages to the packet handlers of a running game, whose scripts print what the handlers call.
class PacketHandlersTest : public GameWithScripts {
protected:
    // The function that tell returns prints its name and its arguments, with 'it' for a userdata,
    // and stops at the first nil, as ipairs does. The real Rpc.lua is at hand too, but takes the
    // place of the printing Rpc table only when callTheServer requires it. The hint ids and
    // strings belong together by position: 11 is "Replaced", 43 is "No role".
    PacketHandlersTest()
        : GameWithScripts({{"Base/Game_C.lua", R"(
              local function tell(name) return function(...)
                  local texts = {}
                  for i, value in ipairs {...} do texts[i] = type(value) == 'userdata' and 'it' or tostring(value) end
                  print('> ' .. name .. ' ' .. table.concat(texts, ' '))
              end end
              EnterGame = {Enter = tell('enter')}
              Player = {OnLogin = tell('login'), OnValueChange = tell('player')}
              Guild = {OnValueChange = tell('guild')}
              Rpc = {OnCallScript = function(bytes) print('> call ' .. #bytes .. ' ' .. bytes:gsub('%z', '0')) end}
              function callTheServer()
                  require 'Rpc'
                  Rpc.functions.Greet = tell('greet')
                  Rpc.functions.Count = function(...) print('> greet ' .. select('#', ...) .. tostring((...)) .. tostring(select(2, ...)[1].name)) end
                  Rpc.OnCallScript('["Count", null, [{"name": null}], null]')
                  Rpc.Call('Greet', 'Ada', 7)
                  Rpc.Call('Insult', 'Ada')
                  Rpc.Call('Greet', 'Bob')
              end)"},
                           {"Rpc.lua", Files::ReadText(SourceFolder + "/content/lua/Rpc.lua")},
                           {"Config/string.en/StringConfig_Hint.json",
                            R"({"id": [11, 15, 32, 38, 42, 43],
                                "string": ["Replaced", "Thrown out", "Closed", "No entry", "Bad name", "No role"]})"}}) {
        Begin();
        Logged.clear();
    }

    static void Receive(Packet::ID id, const google::protobuf::Message& message) {
        PacketHandlerFactory::Process(id, MessageCodec::Encode(message));
    }
    // The code is cast to the enum of the reply's own class, as the same number differs from reply
    // to reply: 3 waits for activation in LoginRep and means overload in TokenLoginRep. The
    // signature is the same for each Reply, so the tables below can hold pointers to it.
    template <class Reply> static void Refuse(Packet::ID id, int code) {
        Reply reply;
        reply.set_errcode(static_cast<typename Reply::ErrorCode>(code));
        Receive(id, reply);
    }
    // Takes the entries out of Logged, so a text that one check doesn't ask for can't turn up in
    // the next.
    std::vector<std::string> Texts() {
        std::vector<std::string> texts;
        for (const Log::Entry& entry : std::exchange(Logged, {}))
            texts.push_back(entry.Text);
        return texts;
    }
    // What the message box says after two frames.
    std::string Shown() {
        Loop.Run(2);
        return Asked();
    }
    LoginManager& Login() { return *LoginManager::Instance(); }
};

}  // namespace

TEST_F(PacketHandlersTest, ServeWhatTheServersSendAndNothingElse) {
    // The ids whose handlers decode a body. A new handler needs its id here, or the loop expects
    // the text for unhandled messages and fails.
    const std::vector<int> served{1, 4, 6, 8, 10, 12, 14, 16, 18, 19, 20, 22, 101, 102, 103, 104, 105, 106, 107};
    // No message begins with this byte, so decoding fails, and the message has no effect. GAMEREADY_NTF is left out, as it takes effect
    // even if it can't be decoded.
    for (int id = 0; id <= 501; ++id) {
        if (id == Packet::GAMEREADY_NTF)
            continue;
        PacketHandlerFactory::Process(static_cast<std::uint16_t>(id), "\x07");
        const std::vector<std::string> texts = Texts();
        if (id == Packet::CLIENT_PING)
            EXPECT_THAT(texts, ElementsAre());
        else if (std::ranges::count(served, id))
            EXPECT_THAT(texts, ElementsAre(HasSubstr("Protobuf deserialize error "))) << id;
        else
            EXPECT_THAT(texts, ElementsAre("[消息处理]消息未处理，消息ID = " + std::to_string(id)));
    }
}

TEST_F(PacketHandlersTest, TellWhyTheServersRefuse) {
    std::vector<std::string> heard;
    // Notes the error codes as they are during the call, verification first: "no 53" is a refusal
    // with errorcode_verify 5 and errorcode_activate 3.
    const auto hear = [&](bool ok) {
        heard.push_back((ok ? "yes " : "no ") + std::to_string(static_cast<int>(Login().errorcode_verify)) +
                        std::to_string(static_cast<int>(Login().errorcode_activate)));
    };
    // One function listens to three events, and each case expects a single entry, so a reply may
    // raise just one of them.
    Login().LoginVerifiedHandler.Add({nullptr, hear});
    Login().GameVerifiedHandler.Add({nullptr, hear});
    Login().LoginActivatedHandler.Add({nullptr, hear});
    // The rows share one LoginManager, so their order matters: Heard shows the codes that the row
    // before left behind. Login code 2 sets errorcode_verify to 2, but its listener hears "no 10",
    // with the 1 from the row above. The unknown errors of both logins keep the old code: 6 after
    // 2 leaves the 2. Other codes are translated: LoginRep 5 becomes 6, TokenLoginRep 1 and 2 both
    // become 5, and LoginActivateRep 2 and 3 change places.
    const struct {
        void (*Refuse)(Packet::ID, int);
        Packet::ID Id;
        int Code;
        std::string Text, Heard;  // listeners still see the error codes from before
        int Verify, Activate;
    } cases[] = {
        {Refuse<Packet::LoginRep>, Packet::LOGIN_REP, 6, "登陆失败，未知错误", "no 00", 0, 0},
        {Refuse<Packet::LoginRep>, Packet::LOGIN_REP, 1, "登陆失败，参数错误", "no 00", 1, 0},
        {Refuse<Packet::LoginRep>, Packet::LOGIN_REP, 2, "登陆失败，密码错误", "no 10", 2, 0},
        {Refuse<Packet::LoginRep>, Packet::LOGIN_REP, 6, "登陆失败，未知错误", "no 20", 2, 0},
        {Refuse<Packet::LoginRep>, Packet::LOGIN_REP, 3, "登陆失败，等待激活", "no 20", 3, 0},
        {Refuse<Packet::LoginRep>, Packet::LOGIN_REP, 4, "登陆失败，账号首创", "no 30", 4, 0},
        {Refuse<Packet::LoginRep>, Packet::LOGIN_REP, 5, "登陆失败，数量限制", "no 40", 6, 0},
        {Refuse<Packet::TokenLoginRep>, Packet::TOKEN_LOGIN_REP, 1, "登陆失败，参数错误", "no 60", 5, 0},
        {Refuse<Packet::TokenLoginRep>, Packet::TOKEN_LOGIN_REP, 3, "登陆失败，超过负载", "no 50", 6, 0},
        {Refuse<Packet::TokenLoginRep>, Packet::TOKEN_LOGIN_REP, 2, "登陆失败，验证错误", "no 60", 5, 0},
        {Refuse<Packet::TokenLoginRep>, Packet::TOKEN_LOGIN_REP, 4, "登陆失败，未知错误", "no 50", 5, 0},
        {Refuse<Packet::LoginActivateRep>, Packet::LOGIN_ACTIVATE_REP, 1, "激活失败，参数错误", "no 50", 5, 1},
        {Refuse<Packet::LoginActivateRep>, Packet::LOGIN_ACTIVATE_REP, 2, "激活失败，激活码已被使用", "no 51", 5, 3},
        {Refuse<Packet::LoginActivateRep>, Packet::LOGIN_ACTIVATE_REP, 3, "激活失败，激活码不存在", "no 53", 5, 2},
        {Refuse<Packet::LoginActivateRep>, Packet::LOGIN_ACTIVATE_REP, 4, "激活失败，未知错误", "no 52", 5, 4},
        {Refuse<Packet::LoginActivateRep>, Packet::LOGIN_ACTIVATE_REP, 0, "激活成功", "yes 54", 5, 4},
    };
    for (const auto& one : cases) {
        one.Refuse(one.Id, one.Code);
        EXPECT_THAT(Texts(), ElementsAre(one.Text));
        EXPECT_THAT(std::exchange(heard, {}), ElementsAre(one.Heard)) << one.Text;
        EXPECT_EQ(static_cast<int>(Login().errorcode_verify), one.Verify) << one.Text;
        EXPECT_EQ(static_cast<int>(Login().errorcode_activate), one.Activate) << one.Text;
    }
}

TEST_F(PacketHandlersTest, KeepTheAccountThatTheServersAccept) {
    std::vector<std::string> heard;
    const auto hear = [&](bool ok) {
        // Adds " late" if currentUser is already set when the listener runs. The expected "yes
        // 10001" lacks it: the account id is stored before the listeners are called, the SDK user
        // after them.
        heard.push_back((ok ? "yes " : "no ") + std::to_string(Login().Accid()) + (SDKManager::currentUser ? " late" : ""));
    };
    SDKManager::currentUser.reset();
    Login().LoginVerifiedHandler.Add({nullptr, hear});
    Receive(Packet::LOGIN_REP, Packet::LoginRep());  // ignored, as it has no token
    EXPECT_THAT(heard, ElementsAre());

    Packet::LoginRep reply;
    reply.mutable_token()->set_accid(10001);
    reply.mutable_token()->set_accname("Ada");
    reply.set_userid("7");
    reply.set_username("ada");
    reply.set_usertoken("t");
    Receive(Packet::LOGIN_REP, reply);
    // A single text is expected, so the reply without a token has logged nothing either. The
    // expiry time is 0 because the token doesn't set it.
    EXPECT_THAT(Texts(), ElementsAre("登陆成功，accid = 10001, expiretime = 0"));
    EXPECT_THAT(heard, ElementsAre("yes 10001"));
    EXPECT_EQ(Player::Self().Accname, "Ada");
    ASSERT_TRUE(SDKManager::currentUser);
    EXPECT_EQ(SDKManager::currentUser->userId + SDKManager::currentUser->userName + SDKManager::currentUser->userToken, "7adat");

    Client::Zone = 12;
    // Two accepted tokens for the same zone must leave one record, not two.
    for (int i = 0; i < 2; ++i)
        Receive(Packet::TOKEN_LOGIN_REP, Packet::TokenLoginRep());
    ASSERT_EQ(std::ranges::count(*LoginRecord::GetAll(), 12, &LoginRecord::Data::zone), 1);

    Packet::ServerTimeSync now;
    now.set_time(5'000'000);
    now.set_local_time(9'000'000);
    Receive(Packet::SERVERTIME_SYNC, now);
    EXPECT_NEAR(static_cast<double>(ServerTime::GetCurTime()), 5'000'000, 1000);
    EXPECT_NEAR(static_cast<double>(ServerTime::GetCurLocalTime()), 9'000'000, 1000);
}

TEST_F(PacketHandlersTest, FollowThePlayerAndTheGuild) {
    Player::Self().Init();
    Guild::Self().Init();
    Packet::PlayerBaseInfoSync player;
    player.set_id(77);
    player.set_role(2);
    player.set_nickname("Ada");
    player.set_autograph("Hello!");
    player.set_createtime(5);
    Receive(Packet::PLAYER_BASEINFO_SYNC, player);
    EXPECT_THAT(Texts(), ElementsAre("【玩家】基础信息同步，角色ID = 77，职业 = 2, 昵称 = Ada，创建时间 = 5", _));
    EXPECT_EQ(Player::Self().AutoGraph, "Hello!");

    // The message sets no level, and the log still tells 3. Its flag 8 isn't taken over either:
    // "We fish.914" ends in joinlimit 9, needapprove 1 and the old flag 4.
    Guild::Self().level = 3;
    Guild::Self().flag = 4;
    Packet::GuildBaseInfoSync guild;
    // The largest id would be logged as -1 if it passed through a signed type.
    guild.set_id(UINT64_MAX);
    guild.set_name("Herons");
    guild.set_declaration("We fish.");
    guild.set_joinlimit(9);
    guild.set_needapprove(1);
    guild.set_flag(8);
    Receive(Packet::GUILD_BASEINFO_SYNC, guild);
    EXPECT_THAT(Texts(), ElementsAre("【公会】基础信息同步，公会ID = 18446744073709551615，等级 = 3, 昵称 = Herons"));
    EXPECT_EQ(Guild::Self().declaration + std::to_string(Guild::Self().joinlimit) + std::to_string(Guild::Self().needapprove) +
                  std::to_string(Guild::Self().flag),
              "We fish.914");

    // Sends 10, 30 and 30, each plus the source, for key 7. Scripts hear the difference from the
    // value before, and nothing if there is none: source 0 gives 10 and 20. Source -1 stores 9, 29
    // and 29 silently, which shows in the next batch: source 4 sends 14, 34 and 34, so the changes
    // are 14 - 29 = -15 and 34 - 14 = 20.
    const auto sendValues = [&]<class Sync>(Packet::ID id, Sync batch, int source) {
        for (const int value : {10, 30, 30}) {
            auto& entry = *batch.add_values();
            entry.set_key(7);
            entry.set_value(value + source);
        }
        batch.set_source(source);
        Receive(id, batch);
    };
    for (const int source : {0, -1, 4}) {
        sendValues(Packet::PLAYER_VALUES_SYNC, Packet::PlayerValuesSync(), source);
        sendValues(Packet::GUILD_VALUES_SYNC, Packet::GuildValuesSync(), source);
    }
    EXPECT_THAT(Printed(), ElementsAre("player it 7 10 0", "player it 7 20 0", "guild it 7 10 0", "guild it 7 20 0", "player it 7 -15 4",
                                       "player it 7 20 4", "guild it 7 -15 4", "guild it 7 20 4"));

    // The key packs two numbers, the first in its upper 32 bits, so 4294967298 is read with
    // GetVar(1, 2). It comes twice in the batch, and the later value, 2, has to win.
    const auto sendVars = [&]<class Sync>(Packet::ID id, Sync batch) {
        for (const int value : {1, 2}) {
            auto& entry = *batch.add_vars();
            entry.set_key((std::uint64_t(1) << 32) + 2);
            entry.set_value(value);
        }
        Receive(id, batch);
    };
    sendVars(Packet::PLAYER_VARS_SYNC, Packet::PlayerVarsSync());
    sendVars(Packet::GUILD_VARS_SYNC, Packet::GuildVarsSync());
    EXPECT_EQ(Player::Self().GetVars().GetVar(1, 2), 2);
    EXPECT_EQ(Guild::Self().GetVars().GetVar(1, 2), 2);
}

TEST_F(PacketHandlersTest, LeadTheRoleIntoTheGame) {
    Receive(Packet::LISTROLE_REP, Packet::ListRoleRep());
    Receive(Packet::ENTERROLE_REP, Packet::EnterRoleRep());
    Packet::ScriptCallNtf call;
    // The length is given because a plain literal would end at the zero byte. The script has to
    // get 3 bytes, and prints the zero as '0'.
    call.set_buff(std::string("a\0b", 3));
    Receive(Packet::SCRIPTCALL_NTF, call);
    EXPECT_THAT(Printed(), ElementsAre("enter false", "enter true", "login it", "call 3 a0b"));

    Packet::CreateRoleRep created;
    created.set_roleid(77);
    Receive(Packet::CREATEROLE_REP, created);
    EXPECT_EQ(Player::Self().Id, 77);
    Logged.clear();

    Refuse<Packet::ListRoleRep>(Packet::LISTROLE_REP, 1);
    Refuse<Packet::ListRoleRep>(Packet::LISTROLE_REP, 2);
    Refuse<Packet::RemoveRoleRep>(Packet::REMOVEROLE_REP, 1);
    Refuse<Packet::RemoveRoleRep>(Packet::REMOVEROLE_REP, 2);
    EXPECT_THAT(
        Texts(), ElementsAre("列举角色失败，参数错误", "列举角色失败，未知错误", "删除角色失败，参数错误", "删除角色失败，未知错误"));
}

TEST_F(PacketHandlersTest, SayWhyARoleIsNotInTheGame) {
    AddMessageBox();
    const auto& platform = RecordingService::Of(PlatformService::Activity()).Calls();
    const struct {
        void (*Refuse)(Packet::ID, int);
        Packet::ID Id;
        int Code;
        std::string Text, Shown;
        // Whether a click on OK ends with a Logout call to the platform: it does after a refused
        // entry into the game, but not after a refused creation of a role.
        bool LeavesAccount;
    } cases[] = {
        {Refuse<Packet::CreateRoleRep>, Packet::CREATEROLE_REP, 1, "创建角色失败，参数错误", "Bad name", false},
        {Refuse<Packet::CreateRoleRep>, Packet::CREATEROLE_REP, 2, "创建角色失败，未知错误", "No role", false},
        {Refuse<Packet::EnterRoleRep>, Packet::ENTERROLE_REP, 1, "进入游戏失败，参数错误", "No entry", true},
        {Refuse<Packet::EnterRoleRep>, Packet::ENTERROLE_REP, 2, "进入游戏失败，未知错误", "No entry", true},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.Text);
        InFreshProcess([&] {
            for (int i = 0; i < 2; ++i) {  // a second refusal opens no second box
                one.Refuse(one.Id, one.Code);
                EXPECT_EQ(Shown(), one.Shown);
            }
            EXPECT_THAT(Texts(), Contains(one.Text).Times(2));
            const std::size_t before = platform.size();
            SceneObject::Find("OK")->GetComponent<Button>()->Click();
            EXPECT_EQ(Shown(), "");
            // The sizes are compared first, so that back() isn't called on an empty list and a
            // Logout from before the click isn't taken for a new one.
            EXPECT_EQ(platform.size() > before && platform.back() == "Logout[]", one.LeavesAccount);
        });
    }
}

TEST_F(PacketHandlersTest, SayWhyTheSessionIsOver) {
    AddMessageBox();
    // Indexed by the number of the reason: first the log text, then the text of the box, which is
    // empty where no box is expected.
    const std::pair<std::string, std::string> reasons[] = {
        {"退出游戏成功", ""},
        {"您已被踢出游戏，请重新登陆", "Thrown out"},
        {"该账号已在其它地方登陆，请重新登陆", "Replaced"},
        {"服务器关闭", "Closed"},
        {"退出游戏，未知原因", ""},
    };
    for (const int reason : {1, 2, 3, 0, 4}) {  // the last two lead back to the launcher without a message box
        Packet::LogoutNtf notice;
        notice.set_reason(static_cast<Packet::LogoutNtf::Reason>(reason));
        Receive(Packet::LOGOUT_NTF, notice);
        EXPECT_THAT(Texts(), Contains(reasons[reason].first));
        // Nobody clicks OK between the rounds, so each new text has to replace the one still
        // shown.
        if (!reasons[reason].second.empty())
            EXPECT_EQ(Shown(), reasons[reason].second);
    }
}

// The test server sends each call back.
TEST_F(PacketHandlersTest, CarryCallsBetweenTheScriptsOfBothSides) {
    const ServerProcess server({"--game", "0", "--key", "01234567", Content.Folder});
    Client::Client_Config().TransportKey = "01234567";
    Net& net = Net::Instance();
    net.StartRoutine(net.Open("127.0.0.1", server.GamePort));
    RunUntil([&] { return net.Connected(); });
    bool isVerified = false;
    // The first listener goes on to the game server's check when the login server has answered,
    // and the second notes the result. Both are added before the request is sent, or the answers
    // could pass unheard.
    Login().LoginVerifiedHandler.Add({nullptr, [&](bool) { Login().GameVerifyReq(true); }});
    Login().GameVerifiedHandler.Add({nullptr, [&](bool ok) { isVerified = ok; }});
    Packet::LoginReq login;
    login.set_account("Ada");
    login.set_mode(Packet::LoginReq::MODE_LOGIN_REGISTER);
    net.Send(Packet::LOGIN_REQ, login, false);
    RunUntil([&] { return isVerified; });
    // Count is called here without the server, from a list with nulls: three arguments arrive, the
    // first is nil and so is the name in the second, hence "3nilnil". The other calls go through
    // the server. Insult has no function, and "greet Bob" shows that such a call doesn't stop
    // those after it.
    ScriptState::Current()->Globals().Get<ScriptFunction>("callTheServer")();
    std::vector<std::string> printed;
    RunUntil([&] {
        // Answers may be spread over several frames, so the lines are gathered until there are
        // three. Those of the other printing functions, such as "enter", are left out.
        std::ranges::copy_if(Printed(), std::back_inserter(printed), [](const auto& text) { return text.starts_with("greet"); });
        return printed.size() == 3;
    });
    EXPECT_THAT(printed, ElementsAre("greet 3nilnil", "greet Ada 7", "greet Bob"));
    net.Close();
}

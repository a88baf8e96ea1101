#include "client/login/LoginManager.h"

#include "client/config/ClientConfig.h"
#include "client/config/DebugConfig.h"
#include "client/framework/Client.h"
#include "client/login/LoginRecord.h"
#include "client/net/Net.h"
#include "client/net/messages/Packet.pb.h"
#include "client/sdk/SDKManager.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "engine/base/Files.h"
#include "engine/controls/Button.h"
#include "engine/device/Preferences.h"
#include "engine/object/Class.h"
#include "tests/FreshProcess.h"
#include "tests/Fuzz.h"
#include "tests/scripting/GameWithScripts.h"
#include "tests/tools/ServerProcess.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <optional>
#include <random>
#include <stdexcept>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

using Texts = std::vector<std::string>;

// A game before the login. The texts of its hints are "hint 1", "hint 2" and so on. Serve starts a server for login and game.
class LoginManagerTest : public GameWithScripts {
protected:
    LoginManagerTest()
        : GameWithScripts({{"Base/Game_C.lua", R"(
              local function tell(name) return function() print('> ' .. name) end end
              Game = {OnInitOK = function() end, Clear = function() end}
              EnterGame = {Enter = function(hasRole) print('> ' .. (hasRole and 'plays' or 'has no role')) end}
              Player = {OnLogin = tell('comes'), OnLogout = tell('leaves'), OnRelease = tell('is gone'), OnValueChange = function() end})"},
                           {"Config/string.en/StringConfig_Hint.json", Hints()}}) {
        AddMessageBox();
        Begin();
        Client::Client_Config().TransportKey = "01234567";
        Login().Account = "Ada";
        Login().Password = "secret";
    }
    ~LoginManagerTest() override {
        Net::Instance().Close();
        Client::LoginUrls = Client::GameUrls = nullptr;
    }

    static std::string Hints() {
        std::string ids, texts;
        for (int id = 1; id <= 45; ++id) {
            const std::string comma = id == 1 ? "" : ", ";
            ids += comma + std::to_string(id);
            texts += comma + "\"hint " + std::to_string(id) + "\"";
        }
        return R"({"id": [)" + ids + R"(], "string": [)" + texts + "]}";
    }
    static LoginManager& Login() { return *LoginManager::Instance(); }

    void Serve(const std::string& rules) {
        Files::Write(Content.Folder + "/rules", rules);
        Server.emplace(Texts{"--game", "0", "--key", "01234567", "--rules", Content.Folder + "/rules", Content.Folder});
        Client::LoginUrls = Client::GameUrls = std::make_shared<Texts>(1, "127.0.0.1:" + std::to_string(Server->GamePort));
    }

    void Press(const char* button) {
        SceneObject::Find(button)->GetComponent<Button>()->Click();
        Loop.Run();
    }
    bool HasLogged(std::string_view text) const {
        return std::ranges::any_of(Logged, [text](const Log::Entry& entry) { return entry.Text == text; });
    }
    void WaitFor(std::string_view text) {
        RunUntil([&] { return HasLogged(text); });
    }

    std::optional<ServerProcess> Server;
};

}  // namespace

TEST_F(LoginManagerTest, GoesFromTheAccountToTheRolesAndThroughALostLink) {
    Serve("");
    Login().LoginSuccessHandler = [] {
        Log::Info("> is in");
        throw std::runtime_error("scripts have errors");
    };
    Login().Login();
    WaitFor("> has no role");
    EXPECT_THAT(Printed(), ElementsAre("is in", "has no role"));
    EXPECT_THAT(Asked(), IsEmpty());

    for (int round = 0; round < 2; ++round) {
        Net::Instance().Disconnect();
        WaitFor("重登结束");
        EXPECT_TRUE(Net::Instance().Connected());
        Logged.clear();
    }
    Login().UnLogin();
    Loop.Run(5);
    EXPECT_FALSE(HasLogged("重登开始")) << "what is left on purpose stays so";
    Login().Relogin();
    Login().UnLogin();
    Loop.Run(20);
    EXPECT_FALSE(Net::Instance().Connected()) << "also in the middle of a relogin";
    EXPECT_THAT(Asked(), IsEmpty());
}

// Scripts can also send a login request to the game server, which refuses it.
TEST_F(LoginManagerTest, ARefusalByTheGameServerLeavesTheSessionItsToken) {
    Serve("game/LOGIN_REQ times=1\ngame/LOGIN_REQ answer=2\n");
    Login().Login();
    WaitFor("> has no role");
    Login().LoginVerifyReq();
    WaitFor("登陆失败，密码错误");
    Net::Instance().Disconnect();
    WaitFor("重登结束");
    EXPECT_TRUE(Net::Instance().Connected());
    EXPECT_THAT(Asked(), IsEmpty());
}

// The scripts' listeners are called first, and throw. The login still gets the server's answer.
TEST_F(LoginManagerTest, EveryoneWhoWaitsHearsTheServersAnswer) {
    Serve("game/LOGIN_REQ answer=4 times=1\n");
    const auto fail = [](bool) { throw std::runtime_error("scripts have errors"); };
    for (Callbacks<bool>* const handler : {&Login().LoginVerifiedHandler, &Login().LoginActivatedHandler, &Login().GameVerifiedHandler})
        *handler = Callback<void(bool)>(fail);
    Login().Login();
    WaitFor("登录结束");
    UI_MessageBox_Manager::GetInst()->ClearAll();
    Login().ActiveCode = "egg";
    Login().Activate();
    WaitFor("> has no role");
}

// The first game server accepts the player, then its link is lost. The second one still makes players wait in a queue.
TEST_F(LoginManagerTest, AServerThatDiesTakesItsWordAlong) {
    Serve("game/TOKEN_LOGIN_REQ cut=1 times=1\ngame/TOKEN_LOGIN_REQ queue=3\n");
    Client::GameUrls = std::make_shared<Texts>(2, Client::GameUrls->front());
    Login().Login();
    WaitFor("> has no role");
    EXPECT_TRUE(HasLogged("游戏排队开始"));
}

// Each relogin sends the kept messages again: with two relogins for one lost link, the server would get them twice.
TEST_F(LoginManagerTest, RestoresALostLinkOnceHoweverOftenThePlayerHasLoggedIn) {
    Serve("");
    for (int login = 0; login < 3; ++login) {
        Logged.clear();
        Login().Login();
        WaitFor("> has no role");
    }
    for (const bool isLost : {true, false}) {  // scripts may ask for a new link at any time
        Logged.clear();
        isLost ? Net::Instance().Disconnect() : Login().Relogin();
        WaitFor("重登结束");
        Loop.Run(20);
        EXPECT_EQ(std::ranges::count(Logged, "重登开始", &Log::Entry::Text), 1);
        EXPECT_TRUE(Net::Instance().Connected());
        EXPECT_THAT(Asked(), IsEmpty());
    }
}

// Each case has a refusal or fault of the server, the text of the message box, and what its OK leads to. An empty text stands for no box:
// then no OK is needed. After that, a login works, unless OK has led to the launcher.
TEST_F(LoginManagerTest, EveryFailureLeadsBackToALogin) {
    enum class Then { Nothing, Activation, NewLogin, Launcher };
    using enum Then;
    const struct {
        std::string Rules, Text;
        Then Ok;
    } cases[] = {
        {"game/LOGIN_REQ answer=1", "hint 1", Nothing},
        {"game/LOGIN_REQ answer=2", "hint 1", Nothing},
        {"game/LOGIN_REQ answer=3", "", Activation},
        {"game/LOGIN_REQ answer=4", "hint 33", Activation},
        {"game/LOGIN_REQ answer=5", "hint 40", Nothing},
        {"game/LOGIN_REQ answer=2 cut=1", "hint 1", Nothing},
        {"game/LOGIN_REQ mute=0", "hint 10", NewLogin},
        {"game/LOGIN_REQ cut=0", "hint 10", NewLogin},
        {"game/LOGIN_REQ answer=nonsense", "hint 10", NewLogin},
        {"game/TOKEN_LOGIN_REQ answer=2", "hint 9", Launcher},
        {"game/TOKEN_LOGIN_REQ answer=3", "hint 40", Nothing},
        {"game/TOKEN_LOGIN_REQ cut=0", "hint 10", NewLogin},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.Rules);
        InFreshProcess([&] {
            Serve(one.Rules + " times=1\n");
            Logged.clear();
            Login().Login();
            WaitFor("登录结束");
            Loop.Run(2);
            EXPECT_EQ(Asked(), one.Text);
            Logged.clear();
            if (!one.Text.empty())
                Press("OK");
            EXPECT_EQ(HasLogged("登录开始"), one.Ok == NewLogin);
            if (one.Ok == Activation) {
                Login().ActiveCode = "egg";
                Login().Activate();
            } else if (one.Ok == Nothing) {
                Login().Login();
            }
            if (one.Ok == Launcher)
                WaitFor("> is gone");
            else
                WaitFor("> has no role");
            Login().UnLogin();
            Loop.Run(2);
        });
    }
}

// The server answers the first login too late, and lets the player in. For the second login, that doesn't count.
TEST_F(LoginManagerTest, EachLoginStandsInItsOwnQueue) {
    Serve("game/TOKEN_LOGIN_REQ delay=12 times=1\ngame/TOKEN_LOGIN_REQ queue=3 times=1\n");
    Login().Login();
    WaitFor("登录结束");
    EXPECT_EQ(Asked(), "hint 10");
    Loop.Run(100);
    Logged.clear();
    Press("OK");
    WaitFor("> has no role");
    EXPECT_TRUE(HasLogged("游戏排队开始"));
}

// When a relogin gets no answer, the OK of the message box tries again, even in the frame in which the box appears.
TEST_F(LoginManagerTest, ASilentReloginIsTriedAgainAtOnce) {
    Serve("game/TOKEN_LOGIN_REQ times=1\ngame/TOKEN_LOGIN_REQ mute=0 times=1\n");
    Login().Login();
    WaitFor("> has no role");
    Net::Instance().Disconnect();
    WaitFor("重登结束");
    EXPECT_EQ(Asked(), "hint 10");
    Logged.clear();
    Press("OK");
    WaitFor("重登结束");
    EXPECT_TRUE(Net::Instance().Connected());
    EXPECT_THAT(Asked(), IsEmpty());
}

// The client closes the link of the first relogin before the server answers. The link of the second relogin still has to hold.
TEST_F(LoginManagerTest, AReloginHoldsAfterOneThatTookTooLong) {
    Serve("game/TOKEN_LOGIN_REQ times=1\ngame/TOKEN_LOGIN_REQ delay=9 times=1\n");
    Login().Login();
    WaitFor("> has no role");
    Net::Instance().Disconnect();
    WaitFor("重登结束");
    Logged.clear();
    Press("OK");
    WaitFor("重登结束");
    Loop.Run(100);
    EXPECT_EQ(std::ranges::count(Logged, "重登开始", &Log::Entry::Text), 1);
}

TEST_F(LoginManagerTest, AMessageThatCutsEveryLinkLeavesThePlayerAWayOut) {
    Serve("game/QUEUEINFO_REQ cut=0\ngame/LISTROLE_REQ times=6\ngame/LISTROLE_REQ mute=0\n");
    Login().Login();
    WaitFor("> has no role");
    const auto relogins = [this] { return std::ranges::count(Logged, "重登开始", &Log::Entry::Text); };
    // The player is asked when three links in a row were restored in vain. One on which the server gets a message isn't in vain.
    for (int round = 0; round < 5; ++round) {
        Net::Instance().Disconnect();
        Loop.Run(20);
        Net::Instance().Send(Packet::LISTROLE_REQ, Packet::ListRoleReq(), true);
        Loop.Run(5);
        EXPECT_THAT(Asked(), IsEmpty());
    }
    // The same holds when the link is lost before the server has confirmed the message: the server's first message on the
    // next link confirms it.
    for (int round = 0; round < 5; ++round) {
        Net::Instance().Disconnect();
        Net::Instance().Send(Packet::LISTROLE_REQ, Packet::ListRoleReq(), true);
        Loop.Run(20);
        EXPECT_THAT(Asked(), IsEmpty());
    }
    Logged.clear();
    Net::Instance().Send(Packet::QUEUEINFO_REQ, Packet::QueueInfoReq(), true);
    Loop.Run(200);
    EXPECT_EQ(Asked(), "hint 10");
    EXPECT_EQ(relogins(), 3);
    Press("OK");
    Loop.Run(50);
    EXPECT_EQ(Asked(), "hint 10");
    EXPECT_EQ(relogins(), 4);
    Press("No");
    WaitFor("> is gone");
}

// Scripts may ask for a relogin while the client restores the link by itself. Packets that they send meanwhile arrive once.
TEST_F(LoginManagerTest, ASecondReloginJoinsTheFirst) {
    Serve("");
    Login().Login();
    WaitFor("> has no role");
    Server->Asked();
    for (int frames = 0; frames < 5; ++frames) {
        Logged.clear();
        Login().Relogin();
        Loop.Run(frames);
        Net::Instance().Send(Packet::QUEUEINFO_REQ, Packet::QueueInfoReq(), true);
        Login().Relogin();
        WaitFor("重登结束");
        Loop.Run(20);
        EXPECT_EQ(std::ranges::count(Logged, "重登开始", &Log::Entry::Text), 1) << frames;
        EXPECT_THAT(Server->Asked(), ElementsAre("TOKEN_LOGIN_REQ", "QUEUEINFO_REQ")) << frames;
    }
}

TEST_F(LoginManagerTest, ARefusedReloginEndsAtTheLauncher) {
    const struct {
        std::string Rules, Text;
        const char* Button;
    } cases[] = {
        {"game/TOKEN_LOGIN_REQ answer=2", "hint 9", "OK"},
        {"game/TOKEN_LOGIN_REQ answer=3", "hint 40", "OK"},
        {"game/TOKEN_LOGIN_REQ mute=0", "hint 10", "No"},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.Rules);
        InFreshProcess([&] {
            Serve("game/TOKEN_LOGIN_REQ times=1\n" + one.Rules + "\n");
            Login().Login();
            WaitFor("> has no role");
            Net::Instance().Disconnect();
            WaitFor("重登结束");
            Loop.Run(2);
            EXPECT_EQ(Asked(), one.Text);
            Press(one.Button);
            WaitFor("> is gone");
            Loop.Run(10);
        });
    }
}

TEST_F(LoginManagerTest, TheServerSaysWhyItLogsThePlayerOut) {
    Serve("");
    for (const auto& [reason, text] :
         std::map<int, std::string>{{0, ""}, {1, "hint 15"}, {2, "hint 11"}, {3, "hint 32"}, {4, ""}, {77, ""}}) {
        SCOPED_TRACE(reason);
        InFreshProcess([&] {
            Logged.clear();
            Login().Login();
            WaitFor("> has no role");
            Login().OnLogout(reason);
            Loop.Run(5);
            EXPECT_FALSE(HasLogged("重登开始"));
            EXPECT_EQ(Asked(), text);
            if (!text.empty())
                Press("OK");
            WaitFor("> is gone");
            Loop.Run(10);
        });
    }
}

// When the server logs the player out, the client stops a login that still waits for an answer, and closes the link. The player only gets
// the server's notice, and no message box about the login.
TEST_F(LoginManagerTest, TheServersNoticeIsAllThatIsToldOfALogin) {
    for (const std::string rules : {"game/LOGIN_REQ mute=0", "game/TOKEN_LOGIN_REQ mute=0"}) {
        SCOPED_TRACE(rules);
        InFreshProcess([&] {
            Serve(rules);
            Login().Login();
            WaitFor(rules.find("TOKEN") == rules.npos ? "登录服务器验证中..." : "游戏服务器验证中...");
            Login().OnLogout(Packet::LogoutNtf::LOGOUT_CLOSE);
            Loop.Run(5);
            EXPECT_EQ(Asked(), "hint 32");
            Press("OK");
            WaitFor("> is gone");
            Loop.Run(10);
            EXPECT_EQ(Asked(), "");
        });
    }
}

// Buttons of the login screen can still be pressed in the frame in which the screen closes.
TEST_F(LoginManagerTest, NobodyLogsInOnTheWayToTheLauncher) {
    Serve("");
    Login().JumpToCheckUpdate();
    Login().Login();
    for (int frame = 0; frame < 3; ++frame) {
        Login().ExitGame();  // shows no question: its texts are about to be unloaded
        EXPECT_EQ(Asked(), "");
        Loop.Run();
    }
    Loop.Run(20);
    EXPECT_TRUE(HasLogged("> is gone"));
    EXPECT_FALSE(HasLogged("登录开始"));
}

TEST_F(LoginManagerTest, LeavesTheAccountOnceThePlayerAgrees) {
    Serve("");
    for (const auto& [leave, text] : {std::pair(&LoginManager::SwitchAccount, "hint 12"), {&LoginManager::ForceLogOut, "hint 45"}}) {
        SCOPED_TRACE(text);
        InFreshProcess([&] {
            Login().Login();
            WaitFor("> has no role");
            (Login().*leave)();
            Loop.Run();
            EXPECT_EQ(Asked(), text);
            if (leave == &LoginManager::SwitchAccount) {
                Press("No");
                EXPECT_EQ(Asked(), "");
                EXPECT_FALSE(HasLogged("> leaves"));
                (Login().*leave)();
                Loop.Run();
            }
            Press("OK");
            WaitFor("> is gone");
            EXPECT_TRUE(HasLogged("> leaves"));
            Loop.Run(10);
        });
    }
}

TEST_F(LoginManagerTest, RemembersTheServersThatWereEntered) {
    EXPECT_THAT(*LoginRecord::GetAll(), IsEmpty());
    EXPECT_FALSE(Preferences::Has("LoginRecord"));
    const LoginRecord::List before = LoginRecord::GetAll();
    for (const int zone : {5, 2, 5})
        LoginRecord::Add({.zone = zone, .level = zone == 2 ? 1 : static_cast<int>(before->size())});
    EXPECT_EQ(before->size(), 2);
    const std::string stored = R"([{"zone":5,"level":2},{"zone":2,"level":1}])";
    EXPECT_EQ(Preferences::GetText("LoginRecord"), stored);
    LoginRecord::Load();
    EXPECT_NE(LoginRecord::GetAll(), before);
    EXPECT_EQ(LoginRecord::Get(5)->level, 2);
    EXPECT_EQ(LoginRecord::Get(3), nullptr);

    for (const char* text : {"", "[", "7", "{}", R"([{"zone":"x","level":1},{"zone":3},5,{"zone":9,"level":99999999999}])"}) {
        Preferences::SetText("LoginRecord", text);
        LoginRecord::Load();
        EXPECT_THAT(*LoginRecord::GetAll(), IsEmpty()) << text;
    }
}

// Calls functions of the login in random order, as players and scripts may, while the server often fails. After that, a login still works.
// OMNI_FUZZ_ROUNDS=1000 runs 1000 rounds.
TEST_F(LoginManagerTest, SurvivesWhateverIsDoneMeanwhile) {
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    const auto pick = [&random](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    const std::function<void()> actions[] = {
        [] { Login().Login(); },
        [] { Login().Login(); },
        [] { Login().Relogin(); },
        [] { Login().Activate(); },
        [] { Login().UnLogin(); },
        [] { Net::Instance().Disconnect(); },
        [] { Net::Instance().Close(); },
        [] { Login().QueueToEnterGame(3); },
        [] { Login().ReadyToEnterGame(); },
        [] { UI_MessageBox_Manager::GetInst()->CloseUI(); },
    };
    Login().ActiveCode = "egg";
    for (int round = 0; round < FuzzSetting("OMNI_FUZZ_ROUNDS", 5); ++round) {
        SCOPED_TRACE(round);
        Serve(
            "game/*_REQ times=3\ngame/*_REQ cut=0 times=1\ngame/LOGIN_REQ answer=2 times=1\ngame/*_REQ times=4\n"
            "game/TOKEN_LOGIN_REQ answer=3 times=1\ngame/*_REQ mute=0 times=1\n");
        for (int step = 0; step < 40; ++step) {
            actions[pick(std::size(actions))]();
            Loop.Run(pick(4));
        }
        Loop.Run(100);  // longer than any time-out of the login
        Login().UnLogin();
        UI_MessageBox_Manager::GetInst()->ClearAll();
        Serve("");
        Logged.clear();
        Login().Login();
        WaitFor("> has no role");
    }
}

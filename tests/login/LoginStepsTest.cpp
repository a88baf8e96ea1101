#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "client/login/LoginManager.h"
#include "client/login/steps/ProcessAutoReloginWait.h"
#include "client/login/steps/ProcessDataRetrans.h"
#include "client/login/steps/ProcessGameReverify.h"
#include "client/login/steps/ProcessGameVerify.h"
#include "client/login/steps/ProcessLoginActivate.h"
#include "client/login/steps/ProcessLoginVerify.h"
#include "client/net/Net.h"
#include "client/net/messages/Packet.pb.h"
#include "engine/base/Files.h"
#include "engine/object/Class.h"
#include "tests/Fuzz.h"
#include "tests/scripting/GameWithScripts.h"
#include "tests/tools/ServerProcess.h"

#include <gmock/gmock.h>

#include <functional>
#include <optional>
#include <random>

using testing::ElementsAre;

namespace {

using Result = ServerStep::ErrorCode;
using Texts = std::vector<std::string>;

// A game before the login, with an account and a password.
class LoginStepsTest : public GameWithScripts {
protected:
    // Enter prints a line, by which a test can tell from the output that the script was called.
    LoginStepsTest() : GameWithScripts({{"Base/Game_C.lua", "EnterGame = {Enter = function() print('> enter') end}"}}) {
        Begin();
        // Must be the same text as the --key that the server processes get, here and in the tests
        // that start their own.
        Client::Client_Config().TransportKey = "01234567";
        Login().Account = "Ada";
        Login().Password = "secret";
    }
    // The connection and the address lists outlive the fixture, so the next test would inherit
    // them. This body runs before the members are destroyed, so the connection is closed while the
    // server still exists.
    ~LoginStepsTest() override {
        Net::Instance().Close();
        Client::LoginUrls = Client::GameUrls = nullptr;
    }

    static LoginManager& Login() { return *LoginManager::Instance(); }

    // Starts a server for login and game that follows these rules. `times` copies of its address stand for as many servers.
    void Serve(const std::string& rules, int times = 1) {
        // Written before the process starts, because the process is given only the path.
        Files::Write(Content.Folder + "/rules", rules);
        // emplace destroys the server of the case before, with its record of requests, and then
        // starts the new one.
        Server.emplace(std::vector<std::string>{"--game", "0", "--key", "01234567", "--rules", Content.Folder + "/rules", Content.Folder});
        const std::string url = "127.0.0.1:" + std::to_string(Server->GamePort);
        // Both names share one list object. A test that wants other login servers replaces the
        // pointer, which leaves GameUrls as it was.
        Client::LoginUrls = Client::GameUrls = std::make_shared<Texts>(static_cast<std::size_t>(times), url);
        // What is still open at this point belongs to the previous server.
        Net::Instance().Close();
    }

    // Returns the step after its routine has ended, so that the caller can read errorcode or
    // Success from it. There is no time limit here: the step has to end by itself, as it does on a
    // silent server after its timeout.
    template <class Step> std::shared_ptr<Step> Run() {
        const auto step = std::make_shared<Step>();
        const RoutineHandle running = Login().StartRoutine(step->Start());
        while (!running.HasEnded())
            Loop.Run();
        return step;
    }

    // The new lines of the log that start with `about`, without that start.
    Texts Said(std::string_view about) {
        Texts texts;
        // Takes the whole log, so lines with another start are lost too. Said("") therefore serves
        // to forget all that was logged so far.
        for (const Log::Entry& entry : std::exchange(Logged, {}))
            if (entry.Text.starts_with(about))
                texts.push_back(entry.Text.substr(about.size()));
        return texts;
    }

    std::optional<ServerProcess> Server;
};

}  // namespace

// One rule shapes both steps, because the pattern LOGIN*_REQ matches the request of each. A
// refusal gives each step its own error code, while silence and a cut are ERROR_NETWORK for both.
// A connection that is cut after the answer doesn't change the result, it only adds a line to the
// log.
TEST_F(LoginStepsTest, TheLoginServerDecidesOrCannotBeHeard) {
    const struct {
        const char* Rules;
        Result Verified, Activated;
        Texts Said;
        double Seconds;  // how long the verification takes, checked to within 2
    } cases[] = {
        {"", Result::ERROR_NONE, Result::ERROR_NONE, {"成功"}, 0},
        {"game/LOGIN*_REQ answer=2\n", Result::ERROR_VERIFY, Result::ERROR_ACTIVATE, {"失败"}, 0},
        {"game/LOGIN*_REQ mute=0\n", Result::ERROR_NETWORK, Result::ERROR_NETWORK, {"超时"}, 20},
        {"game/LOGIN*_REQ cut=0\n", Result::ERROR_NETWORK, Result::ERROR_NETWORK, {"断开"}, 0},
        // The server closes the connection after its answer.
        {"game/LOGIN*_REQ cut=1\n", Result::ERROR_NONE, Result::ERROR_NONE, {"成功", "断开"}, 0},
        {"game/LOGIN*_REQ answer=2 cut=1\n", Result::ERROR_VERIFY, Result::ERROR_ACTIVATE, {"失败", "断开"}, 0},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.Rules);
        Serve(one.Rules);
        Said("");
        const double begin = Clock::Time();
        EXPECT_EQ(Run<ProcessLoginVerify>()->errorcode, one.Verified);
        EXPECT_NEAR(Clock::Time() - begin, one.Seconds, 2);
        // Both steps log the same endings after different starts, so one story serves for both.
        // With "answer=2 cut=1" it is "中...", "失败", "断开".
        Texts story = {"中..."};
        story.insert(story.end(), one.Said.begin(), one.Said.end());
        EXPECT_EQ(Said("登录服务器验证"), story);
        Login().ActiveCode = "egg";
        EXPECT_EQ(Run<ProcessLoginActivate>()->errorcode, one.Activated);
        EXPECT_EQ(Said("登录服务器激活"), story);
    }
}

// Three of the four entries are the same silent server, so picking blindly would fail in about six
// of eight tries. One failure is allowed, since the first pick may be the silent server; after it
// the step has to find the good one and stay with it.
TEST_F(LoginStepsTest, TheNextTryAfterASilentServerGoesToAnotherOne) {
    const std::string rules = Content.Folder + "/silent";
    Files::Write(rules, "game/LOGIN*_REQ mute=0\n");
    // A second process beside the one from Serve. It has a rules file of its own, because Serve
    // overwrites the file "rules".
    const ServerProcess server({"--game", "0", "--key", "01234567", "--rules", rules, Content.Folder});
    const std::string silent = "127.0.0.1:" + std::to_string(server.GamePort);
    Serve("");
    // A copy, because the list it comes from is replaced in the next line.
    const std::string good = Client::LoginUrls->front();
    Client::LoginUrls = std::make_shared<Texts>(Texts{silent, silent, silent, good});
    int failures = 0;
    for (int i = 0; i < 8; ++i)
        failures += Run<ProcessLoginVerify>()->errorcode != Result::ERROR_NONE;
    EXPECT_LE(failures, 1);
}

// Scripts can find the connection's object by its name, and destroy it.
TEST_F(LoginStepsTest, AConnectionThatIsDestroyedIsALostOne) {
    Serve("");
    // The connection is lost once in the middle of a verification and once while the relogin step
    // waits for a loss.
    for (const bool isWaiting : {false, true}) {
        const auto wait = std::make_shared<ProcessAutoReloginWait>();
        const auto verification = std::make_shared<ProcessLoginVerify>();
        const RoutineHandle running = Login().StartRoutine(isWaiting ? wait->Start() : verification->Start());
        DestroyNow(&Net::Instance().GetSceneObject());
        Loop.Run(2);
        wait->Close();
        // That the routine ends at all is the whole check; its result doesn't matter here.
        RunUntil([&] { return running.HasEnded(); });
    }
}

TEST_F(LoginStepsTest, WithoutAServerNobodyIsAsked) {
    Serve("");
    const std::string good = Client::LoginUrls->front();
    // Three ways to have no server: no list, an empty list, and entries that give no address, one
    // without a port and one whose port isn't a number.
    for (const Client::Urls& urls : {Client::Urls(), std::make_shared<Texts>(), std::make_shared<Texts>(Texts{"nowhere", "127.0.0.1:x"})}) {
        // An earlier connection that is still open doesn't count.
        Login().StartRoutine(Net::Instance().Open(Texts{good}));
        // The steps must find a live connection here, or the case wouldn't show that they refuse
        // to use it.
        RunUntil([] { return Net::Instance().Connected(); });
        Client::LoginUrls = Client::GameUrls = urls;
        EXPECT_EQ(Run<ProcessLoginVerify>()->errorcode, Result::ERROR_NETWORK);
        EXPECT_EQ(Run<ProcessLoginActivate>()->errorcode, Result::ERROR_NETWORK);
        EXPECT_EQ(Run<ProcessGameVerify>()->errorcode, Result::ERROR_NETWORK);
    }
    // Asked is called only here, so the empty answer covers all three rounds.
    EXPECT_EQ(Server->Asked(), Texts());
}

// The list holds three entries. Answer 3 sends the step on to the next one, and if all three give
// it, the log has three failures and the result is ERROR_VERIFY. Answer 2 ends the search at once.
// Silence, a cut and even a cut right after a success count as a lost server, so the next one is
// asked.
TEST_F(LoginStepsTest, AnotherGameServerIsAskedUnlessOneRefusesThePlayer) {
    using Reason = LoginManager::ErrorCodeVerify;
    const struct {
        const char* Rules;
        Result Verified;
        Texts Said;
        // The reason of an overloaded server stays although a later one accepts the player, as the
        // second case shows. Network trouble sets none.
        Reason Why = Reason::VERIFY_ERROR_NONE;
    } cases[] = {
        {"", Result::ERROR_NONE, {"成功"}},
        {"game/TOKEN_LOGIN_REQ answer=3 times=1\n", Result::ERROR_NONE, {"失败", "成功"}, Reason::VERIFY_ERROR_GAME_OVERLOAD},
        {"game/TOKEN_LOGIN_REQ answer=3\n", Result::ERROR_VERIFY, {"失败", "失败", "失败"}, Reason::VERIFY_ERROR_GAME_OVERLOAD},
        {"game/TOKEN_LOGIN_REQ answer=2\n", Result::ERROR_VERIFY, {"失败"}, Reason::VERIFY_ERROR_GAME_VERIFY},
        {"game/TOKEN_LOGIN_REQ mute=0 times=1\ngame/TOKEN_LOGIN_REQ cut=0 times=1\n", Result::ERROR_NONE, {"超时", "断开", "成功"}},
        {"game/TOKEN_LOGIN_REQ cut=1 times=1\n", Result::ERROR_NONE, {"成功", "断开", "成功"}},
        {"game/TOKEN_LOGIN_REQ answer=2 cut=1\n", Result::ERROR_VERIFY, {"失败", "断开"}, Reason::VERIFY_ERROR_GAME_VERIFY},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.Rules);
        Serve(one.Rules, 3);
        // The manager keeps this value between cases, so an old reason could pass for a new one.
        Login().errorcode_verify = Reason::VERIFY_ERROR_NONE;
        ASSERT_EQ(Run<ProcessLoginVerify>()->errorcode, Result::ERROR_NONE);
        Said("");
        EXPECT_EQ(Run<ProcessGameVerify>()->errorcode, one.Verified);
        Texts answers = Said("游戏服务器验证");
        // Only the outcomes are compared, not the lines that tell of a try under way.
        std::erase(answers, "中...");
        EXPECT_EQ(answers, one.Said);
        EXPECT_EQ(Login().errorcode_verify, one.Why);
    }
}

// After a loss the game server is asked exactly once more. Messages sent while the link is down
// are kept, and they go out only with ProcessDataRetrans, not with the new login itself.
TEST_F(LoginStepsTest, ALostLinkIsRestoredWithAllThatWasKept) {
    const struct {
        const char* Rules;  // from the second login at the game server on
        Result Verified;
        Texts Said;
    } cases[] = {
        {"", Result::ERROR_NONE, {"成功"}},
        {"game/TOKEN_LOGIN_REQ answer=2\n", Result::ERROR_VERIFY, {"失败"}},
        {"game/TOKEN_LOGIN_REQ mute=0\n", Result::ERROR_NETWORK, {"超时"}},
        {"game/TOKEN_LOGIN_REQ cut=0\n", Result::ERROR_NETWORK, {"断开"}},
        {"game/TOKEN_LOGIN_REQ cut=1\n", Result::ERROR_NETWORK, {"成功", "断开"}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.Rules);
        // The first rule changes nothing but is used up by the first login at the game server, so
        // the rules of the case begin with the second.
        Serve("game/TOKEN_LOGIN_REQ times=1\n" + std::string(one.Rules));
        ASSERT_EQ(Run<ProcessLoginVerify>()->errorcode, Result::ERROR_NONE);
        ASSERT_EQ(Run<ProcessGameVerify>()->errorcode, Result::ERROR_NONE);
        Net::Instance().Disconnect();
        RunUntil([] { return !Net::Instance().Connected(); });
        // Sent without a connection, with true as the last argument; these two have to arrive at
        // the end of the case, in this order.
        Net::Instance().Send(Packet::QUEUEINFO_REQ, Packet::QueueInfoReq(), true);
        Net::Instance().Send(Packet::CLIENT_PING, Packet::ClientPing(), true);
        // Drops the requests of the first login, so that the next call returns only those made
        // from here on.
        Server->Asked();
        Said("");
        EXPECT_EQ(Run<ProcessGameReverify>()->errorcode, one.Verified);
        Texts answers = Said("游戏服务器重新验证");
        std::erase(answers, "中...");
        EXPECT_EQ(answers, one.Said);
        Loop.Run(2);
        // A refusal leaves the link open; only the network cases end without one.
        EXPECT_EQ(Net::Instance().Connected(), one.Verified != Result::ERROR_NETWORK);
        EXPECT_THAT(Server->Asked(), ElementsAre("TOKEN_LOGIN_REQ"));
        if (one.Verified != Result::ERROR_NONE)
            continue;
        EXPECT_TRUE(Run<ProcessDataRetrans>()->Success);
        Loop.Run(2);
        EXPECT_THAT(Server->Asked(), ElementsAre("QUEUEINFO_REQ", "CLIENT_PING"));
    }
}

TEST_F(LoginStepsTest, RolesAreAskedForWhenTheQueueIsOverUnlessThePlayerLeftIt) {
    Serve("game/TOKEN_LOGIN_REQ queue=9\n");
    Printed();
    Login().Login();
    // Printed hands out each line once, so isIn remembers the sighting in case the condition is
    // evaluated again.
    RunUntil([&, isIn = false]() mutable { return isIn = isIn || Printed() == Texts{"enter"}; });
    // The place in the queue is asked for in the first frame after more than two seconds, each time.
    EXPECT_THAT(
        Server->Asked(), ElementsAre("LOGIN_REQ", "TOKEN_LOGIN_REQ", "QUEUEINFO_REQ", "QUEUEINFO_REQ", "QUEUEINFO_REQ", "LISTROLE_REQ"));
    // The first pass leaves after the roles were asked for, the second in the middle of the queue.
    // In both, no question about the place or the roles may follow from the login that was left.
    for (int i = 0; i < 2; ++i) {
        Login().UnLogin();
        Loop.Run(20);
        Login().Login();
        Loop.Run(10);
        EXPECT_THAT(Server->Asked(), ElementsAre("LOGOUT_REQ", "LOGIN_REQ", "TOKEN_LOGIN_REQ"));
    }
}

// A loss starts one relogin, also when it came before the wait. Once the wait is closed, a loss
// starts none.
TEST_F(LoginStepsTest, OnlyAnUnwantedLossLeadsToARelogin) {
    const struct {
        const char* What;
        bool IsLostBefore, IsClosed, IsLost;
        int Relogins;
    } cases[] = {
        {"lost", false, false, true, 1},
        {"lost before the wait began", true, false, false, 1},
        {"closed", false, true, false, 0},
        {"closed and lost", false, true, true, 0},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.What);
        Serve("");
        ASSERT_EQ(Run<ProcessLoginVerify>()->errorcode, Result::ERROR_NONE);
        ASSERT_EQ(Run<ProcessGameVerify>()->errorcode, Result::ERROR_NONE);
        if (one.IsLostBefore) {
            Net::Instance().Disconnect();
            RunUntil([] { return !Net::Instance().Connected(); });
        }
        Said("");
        const auto wait = std::make_shared<ProcessAutoReloginWait>();
        Login().StartRoutine(wait->Start());
        Loop.Run(2);
        // Close comes before the loss: the last case is about a loss that follows it.
        if (one.IsClosed)
            wait->Close();
        if (one.IsLost)
            Net::Instance().Disconnect();
        Loop.Run(10);
        EXPECT_EQ(Said("重登开始").size(), static_cast<std::size_t>(one.Relogins));
        // False only for "closed and lost". In the other cases the link was never cut, or the
        // relogin has restored it.
        EXPECT_EQ(Net::Instance().Connected(), !one.IsClosed || !one.IsLost);
        Login().UnLogin();
        Loop.Run(2);
    }
}

// The player may go back to the launcher in the middle of a step. A step that is stopped removes its listeners.
TEST_F(LoginStepsTest, StoppedAtAnyMomentTheyLeaveNothingBehind) {
    // The same seed gives the same steps, stops and losses, so a failed round can be approached
    // again with the same settings.
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    Serve("game/* times=30\ngame/* times=5 mute=0\ngame/* times=5 cut=1\ngame/* times=5 answer=1\n", 2);
    // Each call makes a new step. Its shared_ptr is gone when the lambda returns, so the routine
    // has to keep the step alive.
    const std::function<Routine()> steps[] = {
        [] { return std::make_shared<ProcessLoginVerify>()->Start(); },
        [] { return std::make_shared<ProcessLoginActivate>()->Start(); },
        [] { return std::make_shared<ProcessGameVerify>()->Start(); },
        [] { return std::make_shared<ProcessGameReverify>()->Start(); },
    };
    for (int round = 0, rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 300); round < rounds; ++round) {
        const RoutineHandle running = Login().StartRoutine(steps[random() % std::size(steps)]());
        // Zero to seven frames. With zero, the step is stopped right after its start.
        for (std::size_t left = random() % 8; left > 0; --left) {
            if (random() % 10 == 0)
                Net::Instance().Disconnect();
            Loop.Run();
        }
        // Also called for a step that has already ended within its frames.
        Login().StopRoutine(running);
        ASSERT_EQ(Net::Instance().OnDisconnectHandler.Count(), 0) << "in round " << round;
        ASSERT_FALSE(Login().LoginVerifiedHandler || Login().LoginActivatedHandler || Login().GameVerifiedHandler) << "in round " << round;
    }
    // After all the stops, a plain login still has to work.
    Serve("");
    EXPECT_EQ(Run<ProcessLoginVerify>()->errorcode, Result::ERROR_NONE);
}

/*
 * Runs the client's Net against a real server process and checks that calls survive lost
 * connections, that dead lines are noticed and that connecting can begin or end at any time. A
 * text of rules tells the server when to cut, delay or mute the line. The Caller component logs
 * in, sends numbered calls and compares the numbers that come back, with its counters in static
 * members that the tests read and set. Net is a single shared instance, so what one step leaves
 * behind carries over to the next. Nothing moves on unless a test runs frames.
 */
#include "client/net/Net.h"

#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "client/net/messages/Packet.pb.h"
#include "client/net/messages/PacketHandler.h"
#include "client/net/messages/PacketHandlerFactory.h"
#include "engine/base/Files.h"
#include "engine/codec/RC4.h"
#include "engine/object/Class.h"
#include "engine/pack/Resources.h"
#include "tests/FreshProcess.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/tools/ServerProcess.h"
#include "tests/web/Listener.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <random>
#include <thread>

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// Calls a function with the body of each message with this id that the server sends.
class Answers : public PacketHandler {
public:
    // The base class gets the id, and the handler serves it for as long as this object lives.
    // Tests pass functions that refer to their local variables, so an Answers must not outlive
    // these.
    Answers(Packet::ID id, std::function<void(std::string_view)> act) : PacketHandler(id), m_Act(std::move(act)) {}
    void OnMessage(std::string_view body) override { m_Act(body); }

private:
    std::function<void(std::string_view)> m_Act;
};

// Logs in, and again after each loss of the connection, as the game does. After the first login, sends CallsAFrame calls in each frame,
// with rising numbers, and expects that the server sends them back in order.
class Caller : public Behaviour {
public:
    static inline int Port = 0;
    static inline int CallsAFrame = 0;
    static inline int Links = 0;  // how often it has connected again after a loss
    static inline bool IsVerified = false;
    // The numbers of calls sent and of answers received. They are equal once each call has been
    // answered.
    static inline int Called = 0, Answered = 0;

    void OnStarted() override { StartRoutine(Play()); }
    void OnFrame() override {
        // Calls go on while the connection is down, as m_HasPlayed stays true after the first
        // login. Those calls have to arrive later.
        for (int i = 0; m_HasPlayed && i < CallsAFrame; ++i)
            Call();
    }

    static void Call() {
        ++Called;
        Packet::ScriptCallNtf call;
        // The number comes first, followed by 0 to 399 spaces that atoi ignores later. Call 100
        // gets 700 % 400 = 300 spaces. The changing sizes make cuts hit messages at different
        // points.
        call.set_buff(std::to_string(Called) + std::string(static_cast<std::size_t>(Called) * 7 % 400, ' '));
        Net::Instance().Send(Packet::SCRIPTCALL_NTF, call, true);
    }

    // Logs in to Ada's account, which the first login creates. The answer brings the token that LogIn needs.
    static void Introduce() {
        Packet::LoginReq account;
        account.set_account("Ada");
        account.set_password("Lovelace");
        account.set_mode(Packet::LoginReq::MODE_LOGIN_REGISTER);
        Net::Instance().Send(Packet::LOGIN_REQ, account, false);
    }

    static void LogIn(bool isFirst) {
        // Needs the token from the answer to Introduce. The first login passes true, and a return
        // after a loss passes false.
        Packet::TokenLoginReq login;
        *login.mutable_token() = s_Token;
        login.set_isfirst(isFirst);
        Net::Instance().Send(Packet::TOKEN_LOGIN_REQ, login, false);
    }

private:
    static const Class<Caller> s_Class;

    Routine Play() {
        Net& net = Net::Instance();
        co_await net.Open("127.0.0.1", Port);
        Introduce();
        // The token arrives in a message handler during some later frame, so the routine waits for
        // it before it uses it.
        co_await Until([] { return s_Token.has_accname(); });
        LogIn(true);
        co_await Until([] { return IsVerified; });
        m_HasPlayed = true;
        for (;;) {
            co_await Until([] { return !Net::Instance().Connected(); });
            // The order matters from here on: reset, connect, log in, and send again what was
            // under way once the server has accepted the login.
            net.ResetSeqAndWaitRestore();
            co_await net.Connect();
            ++Links;
            // Cleared before the new login, or the wait below would end at once because of the
            // previous one.
            IsVerified = false;
            // The special numbering applies to the login alone. It is switched off right after it,
            // before OnFrame can send further calls.
            net.SetUseReverifyingSeq(true);
            LogIn(false);
            net.SetUseReverifyingSeq(false);
            // The connection can be lost again before the answer comes. Waiting for the answer
            // alone would then never end. After such a loss nothing is sent again, and the loop
            // starts over with the next connection.
            co_await Until([] { return IsVerified || !Net::Instance().Connected(); });
            if (net.Connected())
                net.RetransCmd();
        }
    }

    static inline Packet::Token s_Token;
    // It is static, so the token is also stored for tests that call Introduce without creating a
    // Caller.
    static inline const Answers s_Known{
        Packet::LOGIN_REP, [](std::string_view body) { s_Token = ProtoUtil::Deserialize<Packet::LoginRep>(body)->token(); }};

    bool m_HasPlayed = false;
    Answers m_Verified{Packet::TOKEN_LOGIN_REP, [](std::string_view body) {
                           EXPECT_EQ(ProtoUtil::Deserialize<Packet::TokenLoginRep>(body)->errcode(), Packet::TokenLoginRep::SUCCESS);
                           IsVerified = true;
                       }};
    // Each answer must carry the next number. If 1, 2 and 2 arrive, the third is compared with 3
    // and fails, and so does a number that is missing or too early.
    Answers m_Called{Packet::SCRIPTCALL_NTF, [](std::string_view body) {
                         EXPECT_EQ(std::atoi(ProtoUtil::Deserialize<Packet::ScriptCallNtf>(body)->buff().c_str()), ++Answered);
                     }};
};

const Class<Caller> Caller::s_Class("Caller", [](Builder<Caller>& c) { c.Base<Behaviour>(); });

class NetTest : public testing::Test {
protected:
    NetTest() { EXPECT_TRUE(Resources::Open(Content.Out())) << Content.Messages; }

    // The rules are written before the process starts, and the key is the one in the client's
    // configuration above, as both ends have to use the same. Tests read the port from GamePort.
    ServerProcess GameServer(const std::string& rules = "") const {
        Files::Write(Content.Folder + "/rules", rules);
        return ServerProcess({"--game", "0", "--key", "01234567", "--rules", Content.Folder + "/rules", Content.Folder});
    }
    // Counts threads or open files when given a folder of /proc/self. Listing a folder opens a
    // file itself, but does so in each count, so differences stay right.
    static std::ptrdiff_t Entries(const char* folder) { return std::distance(std::filesystem::directory_iterator(folder), {}); }

    PackedContent Content{{{"resources/ClientConfig.lua", "return ClientConfig {TransportKey = '01234567'}"}}};
};

// Runs frames until the server's rules have cut the connection `cuts` times, while calls and their answers are under way. Each call has
// to be answered all the same.
void PlayWithCuts(const ServerProcess& server, int cuts, const std::function<void()>& frame) {
    Caller::Port = server.GamePort;
    // CallsAFrame isn't reset here: a test sets it before the call, and it is set to 0 further
    // below.
    Caller::Links = Caller::Called = Caller::Answered = 0;
    const Ref<SceneObject> caller = SceneObject::Create("Caller");
    caller->AddComponent<Caller>();
    // Up to 2000 frames are allowed for each cut, so a client that doesn't come back fails the
    // check instead of hanging the test.
    for (int i = 0; i < cuts * 2000 && Caller::Links < cuts; ++i)
        frame();
    EXPECT_EQ(Caller::Links, cuts);
    // No new calls from here on. The frames that follow bring in the answers still under way.
    Caller::CallsAFrame = 0;
    for (int i = 0; i < 10'000 && Caller::Answered < Caller::Called; ++i)
        frame();
    // Guards against a run in which nothing was sent, where 0 answers to 0 calls would look like a
    // success.
    EXPECT_GT(Caller::Called, cuts);
    EXPECT_EQ(Caller::Answered, Caller::Called);
    Destroy(caller.Get());
    Net::Instance().Close();
    frame();
}

std::string RandomCuts(int cuts, unsigned longest) {
    // The seed is 1 unless it is set from outside, so a failing run can be repeated.
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    std::string rules = "game times=1 cut=500\n";  // late enough that the server already knows the player
    // The loop starts at 1 because the first cut is the fixed one above. A third of the cuts come
    // below 100, which hits the time around a new login, and the others below `longest`.
    for (int i = 1; i < cuts; ++i)
        rules += "game times=1 cut=" + std::to_string(random() % (random() % 3 ? longest : 100)) + "\n";
    return rules;
}

}  // namespace

TEST_F(NetTest, NothingIsLostDoubledOrOutOfOrderHoweverOftenTheLinkIsCut) {
    const int cuts = FuzzSetting("OMNI_FUZZ_ROUNDS", 50);
    const ServerProcess server = GameServer(RandomCuts(cuts, 5000));
    FrameLoop loop;
    // One frame runs before the count, so threads and files that the loop itself needs are already
    // there.
    loop.Run();
    const auto threads = Entries("/proc/self/task"), files = Entries("/proc/self/fd");
    // Message numbers have 16 bits, and begin again at 0 during the test.
    for (int i = 0; i < 65'000; ++i)
        Net::Instance().Send(Packet::CLIENT_PING, Packet::ClientPing(), false);
    // After 65,000 pings, about 536 numbers are left before the wrap. Three calls in each frame
    // use them up while cuts are still to come.
    Caller::CallsAFrame = 3;
    PlayWithCuts(server, cuts, [&] { loop.Run(); });
    EXPECT_EQ(Entries("/proc/self/task"), threads);
    EXPECT_LE(Entries("/proc/self/fd"), files + 1) << "but for the one that tells the server the time";
}

TEST_F(NetTest, OneWordConfirmsAnyNumberOfCalls) {
    constexpr int Calls = 40'000;
    // The answers to all calls but the last are held back, so the client hears of a single one for
    // 40,000 calls.
    ServerProcess server = GameServer("game/SCRIPTCALL_NTF times=" + std::to_string(Calls - 1) + " mute=0\n");
    FrameLoop loop;
    Caller::Port = server.GamePort;
    SceneObject::Create("Caller")->AddComponent<Caller>();
    while (!Caller::IsVerified)
        loop.Run();
    // The one answer that comes carries the number 40,000 and is compared with ++Answered. This
    // fits if Called began at 0.
    Caller::Answered = Calls - 1;
    for (int i = 0; i < Calls; ++i)
        Caller::Call();
    for (int i = 0; i < 100 && Caller::Answered < Calls; ++i)
        loop.Run();
    EXPECT_EQ(Caller::Answered, Calls);
    // Drops the requests so far, so that the list at the end shows just what follows the loss.
    server.Asked();
    Net::Instance().Disconnect();
    // The Caller connects and logs in again within these frames. If the server then sees nothing
    // but the login, no call was sent a second time, and the one answer has confirmed them all.
    loop.Run(20);
    EXPECT_TRUE(Net::Instance().Connected());
    EXPECT_THAT(server.Asked(), ElementsAre("TOKEN_LOGIN_REQ"));
}

// Without a fixed frame time, the server answers at any moment, and not only between two frames.
TEST_F(NetTest, NothingIsLostInRealTimeEither) {
    const int cuts = FuzzSetting("OMNI_FUZZ_ROUNDS", 10);
    const ServerProcess server = GameServer(RandomCuts(cuts, 1000));
    FrameLoop loop(0);
    // Frames now last about 5 ms of real time, so where an answer falls within a frame differs
    // from run to run.
    Clock::SetTargetFrameRate(200);
    Caller::CallsAFrame = 1;
    PlayWithCuts(server, cuts, [&] { loop.Run(); });
}

TEST_F(NetTest, EveryRunSeesTheSameInTheSameFrame) {
    std::string stories[2];
    for (std::string& story : stories) {
        // Both runs get a new server with the same rules, which hold two cuts and one delay.
        const ServerProcess server = GameServer("game times=1 cut=3000\ngame times=1 delay=0.1 cut=4000\ngame rate=2000\n");
        const Logged log;
        FrameLoop loop;
        Caller::CallsAFrame = 1;
        PlayWithCuts(server, 2, [&] {
            loop.Run();
            // Noting both counts after each frame makes the stories differ even if the same events
            // merely happen one frame apart.
            story += std::to_string(Caller::Answered) + " " + std::to_string(log.Lines.size()) + "\n";
        });
        for (const std::string& line : log.Lines)
            story += line + "\n";
    }
    EXPECT_EQ(stories[0], stories[1]);
}

TEST_F(NetTest, AQuietLineIsKeptAliveAndADeadOneIsDropped) {
    const struct {
        std::string Rules;
        std::vector<std::string> Story, Asked;
    } cases[] = {
        {"", {"3 begins"}, {"LOGIN_REQ", "TOKEN_LOGIN_REQ", "CLIENT_PING", "CLIENT_PING", "CLIENT_PING"}},
        // Frames last a second. After more than ten silent seconds, the client sends a ping. After more than five without an
        // answer, it closes the connection, and the next frame reports the loss.
        {"game mute=0\n", {"3 begins", "21 is lost"}, {"LOGIN_REQ", "TOKEN_LOGIN_REQ"}},
    };
    for (const auto& one : cases) {
        // The stories contain frame numbers and depend on an unused Net, so each case gets a
        // process of its own.
        InFreshProcess([&] {
            ServerProcess server = GameServer(one.Rules);
            FrameLoop loop(1);
            Net& net = Net::Instance();
            net.OnDisconnectHandler.Add({nullptr, [] { See("is lost"); }});
            net.StartRoutine(net.Open("127.0.0.1", server.GamePort));
            while (!net.Connected())
                loop.Run();
            Caller::Introduce();
            // The answer with the token has to arrive within this frame, as LogIn uses it right
            // after.
            loop.Run();
            See("begins");
            Caller::LogIn(true);
            net.StartHeartBeat();
            // 40 seconds have room for three pings more than ten seconds apart, but not for a
            // fourth. On the mute line, silence from frame 3 leads to a ping at 14, the closing at
            // 20 and the report at 21.
            loop.Run(40);
            EXPECT_EQ(Seen(), one.Story);
            EXPECT_EQ(server.Asked(), one.Asked);
        });
    }
}

// The client receives a message every 5 ms, and handling one takes 10 ms. A frame that also handled the messages that arrive meanwhile
// would only end after the last message.
TEST_F(NetTest, AServerThatTalksWithoutEndHoldsUpNoFrame) {
    const Listener server;
    FrameLoop loop(0);
    int heard = 0, mostInAFrame = 0;
    const Answers slowly(Packet::SERVER_PING, [&](std::string_view) {
        ++heard;
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    });
    Net& net = Net::Instance();
    net.StartRoutine(net.Open("127.0.0.1", server.Port));
    while (!net.Connected())
        loop.Run();
    // The test plays the server itself here, on the plain socket.
    const int client = accept(server.Socket, nullptr, nullptr);
    std::string talk;
    // The length is given because the text contains zero bytes, at which a plain C string would
    // end.
    for (int i = 0; i < 200; ++i)
        talk += std::string("\6\0\0\0\0\0\0\0\0\0", 10);
    RC4 cipher;
    cipher.SetKey("01234567");
    // The cipher's state runs on from byte to byte, so the 200 messages are encrypted in one go,
    // as one stream of 2000 bytes.
    cipher.Crypt(talk);
    ASSERT_EQ(send(client, talk.data(), talk.size(), 0), std::ssize(talk));
    while (heard < 200) {
        const int before = heard;
        loop.Run();
        mostInAFrame = std::max(mostInAFrame, heard - before);
    }
    // A frame that waited for the end would count close to 200. Staying below 150 shows that the
    // messages were spread over several frames.
    EXPECT_LT(mostInAFrame, 150);
    close(client);
}

TEST_F(NetTest, TriesTheOtherServersOfAList) {
    const ServerProcess server = GameServer();
    const std::string good = "127.0.0.1:" + std::to_string(server.GamePort);
    FrameLoop loop(1);
    Net& net = Net::Instance();
    std::vector<std::string> orders;
    for (int i = 0; i < 20; ++i) {
        const Logged log;
        // Just the last address leads to the server. The others have no port, a port that isn't a
        // number, one above 65535, and one where no connection is expected. None of them may end
        // the search.
        net.StartRoutine(net.Open({"nowhere", "127.0.0.1:http", "127.0.0.1:65536", "127.0.0.1:1", good}));
        for (int frame = 0; frame < 40 && !net.Connected(); ++frame)
            loop.Run();
        EXPECT_TRUE(net.Connected());
        orders.push_back(log.Lines[0]);
    }
    // The first log line of each round tells where that round began. Over 20 rounds, each of these
    // three has to come first at least once, so the order must vary.
    EXPECT_THAT(orders, AllOf(Contains(HasSubstr("nowhere")), Contains(HasSubstr(good)), Contains(HasSubstr("65536"))));

    Client::Client_Config().TransportKey = "";
    // Collects errors only, so the one expected line is the one that names the setting.
    const Logged log(Log::Level::Error);
    net.StartRoutine(net.Open("127.0.0.1", server.GamePort));
    loop.Run(5);
    EXPECT_FALSE(net.Connected());
    EXPECT_THAT(log.Lines, ElementsAre(HasSubstr("TransportKey")));
}

TEST_F(NetTest, OnlyAKnownPlayerComesBack) {
    const ServerProcess server = GameServer();
    FrameLoop loop;
    Net& net = Net::Instance();
    const Answers verified(Packet::TOKEN_LOGIN_REP, [&](std::string_view body) {
        See(std::to_string(ProtoUtil::Deserialize<Packet::TokenLoginRep>(body)->errcode()));
    });
    // The server is new and doesn't know the player, so coming back fails at first. A first login
    // makes the player known, and after that coming back works.
    for (const bool isFirst : {false, true, false}) {
        net.StartRoutine(net.Open("127.0.0.1", server.GamePort));
        loop.Run(3);
        Caller::Introduce();
        loop.Run(3);
        Caller::LogIn(isFirst);
        loop.Run(3);
    }
    EXPECT_THAT(Happened(), ElementsAre(std::to_string(Packet::TokenLoginRep::VERIFY_ERROR), "0", "0"));
}

// Takes random steps of a login in random order, also from message handlers. No thread may be left over, and the next connection has to
// work.
TEST_F(NetTest, EndsAndBeginsAtAnyMoment) {
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    const ServerProcess server = GameServer("game times=100 cut=200\n");
    FrameLoop loop;
    loop.Run();
    const auto threads = Entries("/proc/self/task");
    // The order matters: message handlers pick from the first ten steps, and the last two run
    // frames, which must not happen inside of a handler that a frame is calling. One Open in four
    // goes to port 1, and one Destroy in five hits the Net object, while the others get a null
    // pointer.
    const std::function<void()> steps[] = {
        [&] { Net::Instance().StartRoutine(Net::Instance().Open("127.0.0.1", random() % 4 ? server.GamePort : 1)); },
        [&] { Net::Instance().StartRoutine(Net::Instance().Connect()); },
        [&] { Net::Instance().Disconnect(); },
        [&] { Net::Instance().Close(); },
        [&] { Net::Instance().StartHeartBeat(); },
        [&] { Net::Instance().ResetSeqAndWaitRestore(); },
        [&] { Net::Instance().RetransCmd(); },
        [&] { Caller::LogIn(random() % 2); },
        [&] { Caller::Call(); },
        [&] { Destroy(random() % 5 ? nullptr : &Net::Instance().GetSceneObject()); },
        [&] { loop.Run(static_cast<int>(random() % 5)); },
        [&] { loop.Run(); },
    };
    const auto any = [&](std::size_t among) { steps[random() % among](); };
    const Answers verified(Packet::TOKEN_LOGIN_REP, [&](std::string_view) { any(10); });
    const Answers called(Packet::SCRIPTCALL_NTF, [&](std::string_view) { any(10); });
    for (int i = 0; i < FuzzSetting("OMNI_FUZZ_ROUNDS", 2000); ++i)
        any(std::size(steps));
    // Two frames after closing let the last thread end before the count.
    Net::Instance().Close();
    loop.Run(2);
    EXPECT_EQ(Entries("/proc/self/task"), threads);

    // After all the disorder, a plain connection has to succeed within five frames.
    Net::Instance().StartRoutine(Net::Instance().Open("127.0.0.1", server.GamePort));
    loop.Run(5);
    EXPECT_TRUE(Net::Instance().Connected());
}

TEST(PacketHandler, TheLatestOneGetsTheMessages) {
    const Logged log;
    std::vector<std::string> got;
    const Answers first(Packet::LOGOUT_NTF, [&](std::string_view body) { got.push_back("first " + std::string(body)); });
    {
        // The newer handler takes the message "a". When it goes at the end of the block, the older
        // one doesn't get its place back: "b" reaches neither and is logged as unhandled.
        const Answers second(Packet::LOGOUT_NTF, [&](std::string_view body) { got.push_back("second " + std::string(body)); });
        PacketHandlerFactory::Process(Packet::LOGOUT_NTF, "a");
    }
    PacketHandlerFactory::Process(Packet::LOGOUT_NTF, "b");
    EXPECT_THAT(got, ElementsAre("second a"));
    // A body that can't be parsed gives an empty result and a log line, not an exception.
    EXPECT_FALSE(ProtoUtil::Deserialize<Packet::LogoutNtf>("\x08\x09"));
    EXPECT_THAT(log.Lines, ElementsAre("info: [消息处理]消息未处理，消息ID = 16", HasSubstr("info: Protobuf deserialize error ")));
}

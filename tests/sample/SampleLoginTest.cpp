#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/picture/Picture.h"
#include "tests/Folders.h"
#include "tests/Fuzz.h"
#include "tests/sample/InstalledGame.h"

#include <gmock/gmock.h>

#include <map>
#include <random>
#include <ranges>
#include <string>
#include <vector>

using testing::ContainsRegex;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Le;
using testing::Not;

namespace {

// Returns so many pixels of a picture's row, from (x, y) to the right. The lower left pixel is (0, 0).
std::vector<Color32> RowAt(const std::string& name, int x, int y, int length) {
    const Picture picture = Picture::Decode(Files::ReadBytes(BuildFolder + "/" + name + ".png"));
    const auto begin = picture.Pixels.begin() + y * picture.Width + x;
    return {begin, begin + length};
}
Color32 ColorAt(const std::string& name, int x, int y) { return RowAt(name, x, y, 1)[0]; }

// Returns the messages that the login server and the game server have received since the last call, without the pings.
std::vector<std::string> Heard(ServerProcess& server) {
    std::vector<std::string> messages;
    for (const std::string& word : server.Asked())
        if (word.find('/') == word.npos && word != "CLIENT_PING")
            messages.push_back(word);
    return messages;
}

// Returns how many frames after each of these lines the next one was logged. If they were logged several times, the last time counts.
std::vector<int> FramesBetween(const std::string& log, const std::vector<std::string>& lines) {
    std::vector<int> frames;
    std::size_t end = log.size();
    for (int later = 0; const std::string& line : lines | std::views::reverse) {
        end = log.rfind("\tinfo\t" + line, end);
        EXPECT_NE(end, log.npos) << line;
        const int frame = std::stoi(log.substr(log.rfind('\n', end) + 1));
        if (later)
            frames.insert(frames.begin(), later - frame);
        later = frame;
    }
    return frames;
}

// Input of a player who presses "OK", "enter" and "done" and types a name again and again, and never restarts the game.
std::string Patience(int frames, int from = 90) {
    std::string input;
    for (int frame = from; frame < frames; frame += 30)
        input += InstalledGame::Tap(frame, 667, 221) + InstalledGame::Tap(frame + 8, 861, 221) + InstalledGame::Tap(frame + 14, 667, 447) +
                 InstalledGame::Type(frame + 17, "A") + InstalledGame::Tap(frame + 20, 861, 299) + InstalledGame::Tap(frame + 26, 206, 122);
    return input;
}

constexpr Color32 Paper(0xff, 0xfa, 0xf0);

}  // namespace

// The player chooses another server, which is full at first, leaves its queue, waits in it once more, gives a name, and plays.
// The connection is cut while scripts call the server. Then the player logs out in the platform's own menu, and logs in again.
TEST(SampleLogin, LeadsIntoTheMeadowWhateverIsInTheWay) {
    InstalledGame game(
        "game/TOKEN_LOGIN_REQ times=1 answer=3\n"
        "game/TOKEN_LOGIN_REQ times=1 queue=30\n"
        "game/TOKEN_LOGIN_REQ times=1 queue=3\n"
        "game/SCRIPTCALL_NTF times=1 cut=0\n"
        "/accounts/SubmitGameData times=1\n"
        "/accounts/SubmitGameData times=1 delay=8 then=Logout\n");
    Files::Write(game.Content() + "/calls.lua", R"(
        function Rpc.functions.Count(number) print('The server counts ' .. number .. '.') end
        StartCoroutine(function()
            repeat WaitForSeconds(0.1) until LoginManager.Instance:IsInGame()
            WaitForSeconds(0.5)
            for i = 1, 3 do Rpc.Call('Count', i) end
        end)
    )");
    using Game = InstalledGame;
    const std::string player =
        Game::Tap(78, 887, 72) + Game::Tap(83, 1047, 437) + Game::Tap(86, 206, 122) +  // chooses the server "Clover"
        Game::Enter(90) + Game::Tap(120, 667, 204) +   // closes the message that it is full
        Game::Enter(130) + Game::Tap(210, 667, 203) +  // leaves the queue
        Game::Enter(230) + Game::Tap(320, 667, 447) + Game::Type(324, "Ada") + Game::Tap(330, 861, 299) + Game::Enter(560);
    const std::string options = " --script " + game.Content() + "/calls.lua";
    const std::string pictures = InstalledGame::PicturesOf(
        "login",
        {{77, "login"},
         {82, "servers"},
         {88, "chosen"},
         {115, "full"},
         {140, "queue"},
         {200, "queue later"},
         {327, "new"},
         {425, "meadow"},
         {615, "again"}});
    const std::string log = game.Play(620, player, "one", options + pictures);
    ExpectInOrder(
        log, {"Good morning! Day 1 begins.", "登陆失败，超过负载", "游戏排队开始", "游戏排队结束", "游戏排队开始", "游戏排队结束",
              "Ada is here.", "The meadow is there", "重登开始", "The server counts 1.", "The server counts 2.", "The server counts 3.",
              "重登结束", "Ada leaves.", "Good night!", "Good morning! Day 2 begins.", "Ada is here.", "The meadow is there"});
    EXPECT_THAT(log, Not(ContainsRegex("The server counts 1(.*\n)*.*The server counts 1")));
    EXPECT_EQ(ColorAt("login/servers", 900, 200), Paper);
    for (const char* const box : {"login/full", "login/queue", "login/new"})
        EXPECT_EQ(ColorAt(box, 400, 400), Paper) << box;
    EXPECT_NE(RowAt("login/login", 420, 72, 200), RowAt("login/chosen", 420, 72, 200)) << "another server";
    EXPECT_NE(RowAt("login/queue", 800, 334, 150), RowAt("login/queue later", 800, 334, 150)) << "another place";
    for (const char* const place : {"login/meadow", "login/again"})
        EXPECT_EQ(ColorAt(place, 1270, 690), Paper) << "his name and money";
    EXPECT_THAT(Heard(game.Server()),
                ElementsAre("LOGIN_REQ", "TOKEN_LOGIN_REQ",  // the server is full
                            "LOGIN_REQ", "TOKEN_LOGIN_REQ", "QUEUEINFO_REQ", "LOGOUT_REQ",  // leaves the queue
                            "LOGIN_REQ", "TOKEN_LOGIN_REQ", "QUEUEINFO_REQ", "LISTROLE_REQ", "CREATEROLE_REQ", "ENTERROLE_REQ",
                            "SCRIPTCALL_NTF", "TOKEN_LOGIN_REQ", "SCRIPTCALL_NTF", "SCRIPTCALL_NTF", "SCRIPTCALL_NTF",  // link is cut
                            "LOGOUT_REQ", "LOGIN_REQ", "TOKEN_LOGIN_REQ", "LISTROLE_REQ", "ENTERROLE_REQ"));
    // When the server answers at once, no step of the login takes more than three frames: connecting takes two, and each answer one.
    EXPECT_THAT(FramesBetween(log, {"SDK login game start", "登录服务器验证成功", "游戏服务器验证成功", "列举角色成功", "进入游戏成功"}),
                Each(Le(3)));
    EXPECT_EQ(game.Play(620, player, "two", options), log);
}

// The phone's platform has no accounts, so the player types name and password. The first password is wrong.
TEST(SampleLogin, AsksForNameAndPassword) {
    InstalledGame game("game/LOGIN_REQ times=1 answer=2\n");
    game.HasAccounts = false;
    using Game = InstalledGame;
    const std::string player =
        Game::Enter(90) + Game::Tap(95, 667, 412) + Game::Type(98, "Ada") + Game::Tap(101, 667, 308) + Game::Type(104, "Lovelase") +
        Game::Tap(107, 817, 201) + Game::Tap(130, 667, 204) +  // closes the message about the wrong password
        Game::Tap(140, 667, 308) + "{\"frame\": 142, \"key\": \"A\", \"with\": [\"Control\"]}\n" + Game::Type(143, "Lovelace") +
        Game::Tap(147, 817, 201) + Game::Tap(170, 667, 447) + Game::Type(174, "Ada") + Game::Tap(180, 861, 299);
    const std::string log =
        game.Play(220, player, "one", InstalledGame::PicturesOf("login", {{106, "form"}, {128, "wrong"}, {215, "with form"}}));
    ExpectInOrder(log, {"登录服务器验证失败", "登录服务器验证成功", "Ada is here.", "The meadow is there"});
    EXPECT_THAT(log, Not(HasSubstr("Lovela"))) << "a password is nobody's business";
    EXPECT_EQ(ColorAt("login/wrong", 400, 400), Paper);
    EXPECT_EQ(ColorAt("login/with form", 1270, 690), Paper);
    EXPECT_THAT(
        Heard(game.Server()), ElementsAre("LOGIN_REQ", "LOGIN_REQ", "TOKEN_LOGIN_REQ", "LISTROLE_REQ", "CREATEROLE_REQ", "ENTERROLE_REQ"));
}

// The platform's login takes a second, in which the login screen doesn't change. So the player presses "enter" three
// times, and then a script calls Login twice.
TEST(SampleLogin, LetsImpatientPlayersIn) {
    InstalledGame game("/accounts/Login delay=1\n");
    using Game = InstalledGame;
    const std::string player =
        Game::Enter(120) + Game::Tap(150, 473, 299) +  // "Not now"
        Game::Enter(180) + Game::Enter(185) + Game::Enter(190) + Game::Tap(230, 667, 447) + Game::Type(234, "Ada") +
        Game::Tap(240, 861, 299);
    const std::string again = game.Content() + "/again.lua";  // scripts may be impatient, too
    Files::Write(again,
                 "UpdateBeat:Add(function()\n"
                 "    if Clock.FrameCount == 203 or Clock.FrameCount == 204 then LuaHelper.GetLoginManager():Login() end\n"
                 "end)");
    ExpectInOrder(game.Play(280, player, "one", " --script " + again), {"列举角色成功", "列举角色成功", "Ada is here."});
    EXPECT_THAT(Heard(game.Server()), ElementsAre("LOGIN_REQ", "TOKEN_LOGIN_REQ", "LISTROLE_REQ", "LOGOUT_REQ", "LOGIN_REQ",
                                                  "TOKEN_LOGIN_REQ", "LISTROLE_REQ", "CREATEROLE_REQ", "ENTERROLE_REQ"));
}

// After a failed login, two fingers press "OK" at once, and the player presses "enter" several times. While the next login
// is under way, the waiting overlay blocks "enter", even if scripts hid the overlay at the end of the previous game.
TEST(SampleLogin, BeginsOneLoginHoweverOftenAPlayerPresses) {
    InstalledGame game(
        "/accounts/SubmitGameData times=1\n"
        "/accounts/SubmitGameData times=1 delay=3 then=Logout\n"
        "game/LOGIN_REQ times=1\n"
        "game/LOGIN_REQ times=1 cut=0\n"
        "game/LOGIN_REQ delay=1\n");
    const std::string script = game.Content() + "/overlay.lua";
    Files::Write(script, R"(
        local leave = Player.OnLogout
        function Player.OnLogout(player)
            leave(player)
            UI_Waiting_Panel_Manager.GetInstance():CheckAndHideFloatUI()
        end)");
    using Game = InstalledGame;
    std::string player = Game::EnterAsNew(90) + Game::Enter(330);
    for (const int finger : {0, 1})
        player += Game::Down(350, 861, 221, finger) + Game::Up(351, finger);
    for (int frame = 355; frame < 370; frame += 3)
        player += Game::Enter(frame);
    const std::string log = game.Play(430, player, "one", " --script " + script);
    ExpectInOrder(log, {"Good morning! Day 2 begins.", "登录开始", "登录验证失败", "登录开始", "The meadow is there"});
    EXPECT_THAT(log, Not(ContainsRegex("Day 2(.*\n)*.*登录开始(.*\n)*.*登录开始(.*\n)*.*登录开始")));
}

// The connection is cut at the first CREATEROLE_REQ, which is sent again. Then the server refuses ENTERROLE_REQ,
// although the role exists: the page that asks for a name has to close, or the player would make a second role.
TEST(SampleLogin, ANewPlayerGetsOneRoleWhenHisFirstEntryFails) {
    InstalledGame game("game/CREATEROLE_REQ times=1 cut=0\ngame/ENTERROLE_REQ times=1 answer=1\n");
    const std::string log =
        game.Play(400, InstalledGame::EnterAsNew(90) + InstalledGame::Tap(150, 667, 204) + InstalledGame::Enter(260), "one");
    ExpectInOrder(log, {"进入游戏失败，参数错误", "Good morning! Day 2 begins.", "Ada is here.", "The meadow is there"});
    EXPECT_THAT(Heard(game.Server()),
                ElementsAre("LOGIN_REQ", "TOKEN_LOGIN_REQ", "LISTROLE_REQ", "CREATEROLE_REQ", "TOKEN_LOGIN_REQ", "CREATEROLE_REQ",
                            "ENTERROLE_REQ", "LOGOUT_REQ", "LOGIN_REQ", "TOKEN_LOGIN_REQ", "LISTROLE_REQ", "ENTERROLE_REQ"));
}

// The player switches to another account of the platform on the login screen, and again while the meadow loads.
TEST(SampleLogin, NobodyComesInAsWhoHeWasBefore) {
    InstalledGame game("/accounts/Login times=1 then=SwitchAccount\n/accounts/SubmitGameData times=1 delay=0.3 then=SwitchAccount\n");
    const std::string log =
        game.Play(400, InstalledGame::EnterAsNew(100) + InstalledGame::Enter(290) + InstalledGame::EnterAsNew(310), "one");
    ExpectInOrder(log, {"Ada is here.", "Good night!", "Good morning! Day 2 begins.", "Ada is here.", "The meadow is there"});
    EXPECT_THAT(Heard(game.Server()),
                ElementsAre("LOGIN_REQ", "TOKEN_LOGIN_REQ", "LISTROLE_REQ", "CREATEROLE_REQ", "ENTERROLE_REQ", "LOGOUT_REQ", "LOGIN_REQ",
                            "TOKEN_LOGIN_REQ", "LISTROLE_REQ", "CREATEROLE_REQ", "ENTERROLE_REQ"));
}

// A store's reviewers get a login screen of their own. This reviewer first reads the privacy policy.
TEST(SampleLogin, LetsAStoresReviewersIn) {
    InstalledGame game;
    const std::string switches = game.Content() + "/server/meadow/debug.json";
    Files::Write(switches, Replace(Files::ReadText(switches), "\"config_type\": \"meadow\"", "\"config_type\": \"meadow_ios_sp\""));
    Files::Write(game.Content() + "/policy.lua", "EventManager.OnGlobalEvent('OnCallUIPrivacyFunction', 'OnHrefClick', 'privacy')");
    const std::string player = InstalledGame::Tap(85, 667, 209) + InstalledGame::EnterAsNew(90);
    const std::string log =
        game.Play(150, player, "one",
                  " --script " + game.Content() + "/policy.lua" + InstalledGame::PicturesOf("login", {{84, "policy"}, {89, "review"}}));
    ExpectInOrder(log, {"Ada is here.", "The meadow is there"});
    EXPECT_EQ(ColorAt("login/policy", 300, 200), Paper);
    EXPECT_NE(ColorAt("login/review", 300, 200), Paper);
}

// Each request on the way into the game fails in every way in turn: the connection is cut before or after the reply, no reply comes,
// the server refuses, or its reply can't be parsed. The calls of the platform fail, too, and the account has to be activated.
TEST(SampleLogin, HoldsNobodyUpWhateverAMessageMeets) {
    const std::vector<std::string> messages = {
        "LOGIN_REQ", "LOGIN_ACTIVATE_REQ", "TOKEN_LOGIN_REQ", "LISTROLE_REQ", "CREATEROLE_REQ", "ENTERROLE_REQ"};
    std::string rules;
    for (const std::string& message : messages)
        for (const std::string order : {"cut=0", "mute=0", "answer=1", "answer=nonsense", "cut=1"})
            rules += "game/" + message + " times=1 " + order + "\n";
    for (const std::string order : {"cut=0", "mute=0", "answer=202", "answer=nonsense", "status=503"})
        rules += "/accounts/InitSDK times=1 " + order + "\n/accounts/Login times=1 " + order + "\n";
    InstalledGame game(rules + "game/LOGIN_REQ times=12 answer=3\n");
    constexpr int Frames = 10'000;
    const std::string log = game.Play(Frames, Patience(Frames), "one", InstalledGame::PicturesOf("login", {{Frames - 1, "at last"}}));
    EXPECT_THAT(log, HasSubstr("The meadow is there"));
    ExpectNoError(log);
    EXPECT_EQ(ColorAt("login/at last", 1270, 690), Paper);
    std::map<std::string, int> heard;
    for (const std::string& message : Heard(game.Server()))
        ++heard[message];
    for (const std::string& message : messages)
        EXPECT_GE(heard[message], 5) << message;
}

// Requests for the player's place in the queue fail in every way in turn: the connection is cut, no reply comes, the
// server refuses, or its reply can't be parsed. The player keeps the place.
TEST(SampleLogin, KeepsThePlaceInTheQueueWhateverTheServerAnswers) {
    std::string rules = "game/TOKEN_LOGIN_REQ queue=16\n";
    for (const std::string order : {"cut=0", "mute=0", "answer=1", "answer=nonsense", "cut=1"})
        rules += "game/QUEUEINFO_REQ times=1 " + order + "\n";
    InstalledGame game(rules);
    using Game = InstalledGame;
    const std::string player = Game::Enter(90) + Game::Tap(430, 667, 447) + Game::Type(434, "Ada") + Game::Tap(440, 861, 299);
    const std::string log = game.Play(480, player, "one");
    ExpectInOrder(log, {"游戏排队开始", "重登开始", "重登结束", "重登开始", "重登结束", "游戏排队结束", "The meadow is there"});
}

// The connection is lost during the game, and attempts to restore it fail: it is cut again, no reply comes, or a reply that
// can't be parsed. What the scripts have sent still arrives. Only when the server refuses the player does the game begin anew.
TEST(SampleLogin, RestoresTheLinkWhateverTheServerAnswers) {
    InstalledGame game(
        "game/SCRIPTCALL_NTF times=1 cut=0\n"
        "game/TOKEN_LOGIN_REQ times=1\n"
        "game/TOKEN_LOGIN_REQ times=1 cut=0\n"
        "game/TOKEN_LOGIN_REQ times=1 mute=0\n"
        "game/TOKEN_LOGIN_REQ times=1 answer=nonsense\n"
        "game/TOKEN_LOGIN_REQ times=1 cut=1\n"
        "game/TOKEN_LOGIN_REQ times=1\n"
        "game/SCRIPTCALL_NTF times=1\n"
        "game/SCRIPTCALL_NTF times=1 cut=1\n"
        "game/TOKEN_LOGIN_REQ times=1 answer=3\n");
    Files::Write(game.Content() + "/calls.lua", R"(
        function Rpc.functions.Count(number) print('The server counts ' .. number .. '.') end
        StartCoroutine(function()
            repeat WaitForSeconds(0.1) until LoginManager.Instance:IsInGame()
            Rpc.Call('Count', 1)
            WaitForSeconds(60)
            Rpc.Call('Count', 2)
        end)
    )");
    constexpr int Frames = 2000;
    const std::string log =
        game.Play(Frames, Patience(Frames), "one",
                  " --script " + game.Content() + "/calls.lua" + InstalledGame::PicturesOf("login", {{Frames - 1, "restored"}}));
    ExpectInOrder(log, {"Good morning! Day 1 begins.", "The meadow is there", "重登开始", "The server counts 1.", "重登开始", "Good night!",
                        "Good morning! Day 2 begins.", "The meadow is there"});
    EXPECT_EQ(ColorAt("login/restored", 1270, 690), Paper);
}

// A server or a script has ended the player's session. The message box about this still leads back to the launcher when scripts
// have led to another place meanwhile, and when the platform refuses the logout.
TEST(SampleLogin, LeadsOutOfALostGameFromAnyPlace) {
    for (const auto& [orders, end] :
         {std::pair<std::string, std::string>("game/SCRIPTCALL_NTF answer=1\n", "Rpc.Call('Ends')"),
          {"game/SCRIPTCALL_NTF cut=0\ngame/TOKEN_LOGIN_REQ times=1\ngame/TOKEN_LOGIN_REQ answer=2\n", "Rpc.Call('Ends')"},
          {"/accounts/Logout answer=202\n", "LoginManager.Instance:ForceLogOut()"}}) {
        SCOPED_TRACE(orders);
        InstalledGame game(orders);
        Files::Write(game.Content() + "/away.lua", R"(
            StartCoroutine(function()
                repeat WaitForSeconds(0.1) until LoginManager.Instance:IsInGame()
                )" + end + R"(
                WaitForSeconds(2)
                require('Places/Places').Go(2, nil, function() print('The pond is there.') end)
            end)
        )");
        const std::string player = InstalledGame::EnterAsNew(90) + InstalledGame::Tap(280, 667, 183);
        ExpectInOrder(game.Play(340, player, "one", " --script " + game.Content() + "/away.lua"),
                      {"The meadow is there", "The pond is there.", "Good night!", "Good morning! Day 2 begins."});
    }
}

// The player taps and types at random, leaves the app for a while, and logs out on the platform, while requests to the servers fail
// at random. Whoever then goes on patiently still gets into the meadow. OMNI_FUZZ_ROUNDS=100 runs a hundred rounds instead of one.
TEST(SampleLogin, NothingLocksAPlayerOut) {
    constexpr int Wild = 2500, Frames = 6500;
    // Where there is something to press on the screens before the meadow, and in the meadow.
    const std::vector<std::pair<int, int>> places = {
        {667, 190},  {667, 221}, {861, 221},  {667, 447},  {861, 299}, {473, 299}, {887, 72}, {206, 122},
        {1047, 437}, {600, 437}, {1195, 680}, {1195, 570}, {473, 183}, {148, 692}, {666, 88}, {1000, 600}};
    const std::vector<std::string> messages = {"LOGIN_REQ",     "LOGIN_ACTIVATE_REQ", "TOKEN_LOGIN_REQ", "LISTROLE_REQ",  "CREATEROLE_REQ",
                                               "ENTERROLE_REQ", "QUEUEINFO_REQ",      "CLIENT_PING",     "SCRIPTCALL_NTF"},
                                   orders = {"cut=0",    "cut=1",           "mute=0",  "answer=1", "answer=2",
                                             "answer=3", "answer=nonsense", "delay=2", "queue=5"};
    const int seed = FuzzSetting("OMNI_FUZZ_SEED", 1);
    for (int round = 0; round < FuzzSetting("OMNI_FUZZ_ROUNDS", 1); ++round) {
        SCOPED_TRACE(seed + round);
        std::mt19937 random(static_cast<unsigned>(seed + round));
        const auto below = [&random](std::size_t count) { return random() % count; };
        std::string rules, player;
        for (int i = 0; i < 15; ++i) {
            const std::string& message = messages[below(messages.size())];
            rules += "game/" + message + " times=1 " + orders[below(orders.size())] + "\ngame/" + message +
                     " times=" + ToText(1 + below(5)) + "\n";
        }
        for (const char* const way : {"Logout", "SwitchAccount", "Logout"})
            rules += "/accounts/SubmitGameData times=1 delay=" + ToText(1 + below(20)) + " then=" + way + "\n";
        for (int frame = 30; frame < Wild; ++frame) {
            const auto [x, y] = places[below(places.size())];
            if (const std::size_t what = below(2000); what < 300)
                player += InstalledGame::Tap(frame, x, y);
            else if (what < 360)
                player += InstalledGame::Type(frame, "x");
            else if (what < 362)
                player += InstalledGame::Away(frame, what % 2 ? 30 : 700);
        }
        InstalledGame game(rules);
        const std::string servers = game.Content() + "/server/meadow/server_list.json";
        Files::Write(servers, Replace(Files::ReadText(servers), "\"state\": 4", "\"state\": 3"));  // a closed server keeps players out
        const std::string log =
            game.Play(Frames, player + Patience(Frames, Wild), "one", InstalledGame::PicturesOf("login", {{Frames - 1, "patient"}}));
        ExpectNoError(log);
        EXPECT_GT(log.rfind("The meadow is there") + 1, log.rfind("Good morning!") + 1);
    }
}

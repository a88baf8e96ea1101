#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/picture/Picture.h"
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"

#include <gmock/gmock.h>

#include <map>
#include <string>
#include <vector>

using testing::ContainsRegex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// Pictures of a run, for people to look at, too.
std::string PicturesOf(const std::string& folder, const std::map<int, std::string>& names) {
    Files::MakeFolder(BuildFolder + "/" + folder);
    std::string options;
    for (const auto& [frame, name] : names)
        options += " --picture " + ToText(frame) + "=" + Quoted(BuildFolder + "/" + folder + "/" + name + ".png");
    return options;
}

// At a place from the lower left.
Color32 ColorAt(const std::string& name, int x, int y) {
    const Picture picture = Picture::Decode(Files::ReadBytes(BuildFolder + "/" + name + ".png"));
    return picture.Pixels[static_cast<std::size_t>(y * picture.Width + x)];
}

// What the game server heard, without the pings.
std::vector<std::string> Heard(ServerProcess& server) {
    std::vector<std::string> messages;
    for (const std::string& word : server.Asked())
        if (word.find('/') == word.npos && word != "CLIENT_PING")
            messages.push_back(word);
    return messages;
}

void ExpectInOrder(const std::string& log, const std::vector<std::string>& lines) {
    std::size_t at = 0;
    for (const std::string& line : lines) {
        at = log.find("\tinfo\t" + line, at);
        ASSERT_NE(at, log.npos) << line << "\n" << log;
        ++at;
    }
}

// A player who only knows "OK", "enter" and his name, and never starts the game again.
std::string Patience(int frames) {
    std::string input;
    for (int frame = 90; frame < frames; frame += 30)
        input += InstalledGame::Tap(frame, 667, 204) + InstalledGame::Tap(frame + 8, 861, 183) + InstalledGame::Tap(frame + 14, 667, 447) +
                 InstalledGame::Type(frame + 17, "A") + InstalledGame::Tap(frame + 20, 861, 299);
    return input;
}

constexpr Color32 Paper(0xff, 0xfa, 0xf0);

}  // namespace

// A player meets a full server, leaves a queue, stands in it again, is new, and plays. The link is cut while the scripts call the
// server. He logs out in the phone's own menu, and comes back.
TEST(SampleLogin, LeadsIntoTheMeadowWhateverIsInTheWay) {
    InstalledGame game("game/TOKEN_LOGIN_REQ times=1 answer=3\n"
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
    const std::string player = Game::Enter(90) + Game::Tap(120, 667, 204) +   // the server is full
                               Game::Enter(130) + Game::Tap(210, 667, 203) +  // the queue is long
                               Game::Enter(230) + Game::Tap(320, 667, 447) + Game::Type(324, "Ada") + Game::Tap(330, 861, 299) + Game::Enter(560);
    const std::string options = " --script " + game.Content() + "/calls.lua";
    const std::string log = game.Play(620, player, "one", options + PicturesOf("login", {{88, "login"}, {115, "full"}, {200, "queue"}, {327, "new"},
                                                                                        {425, "meadow"}, {615, "again"}}));
    ExpectInOrder(log, {"Good morning! Day 1 begins.", "登陆失败，超过负载", "游戏排队开始", "游戏排队结束", "游戏排队开始", "游戏排队结束",
                        "Ada is here.", "The meadow is there", "重登开始", "The server counts 1.", "The server counts 2.", "The server counts 3.",
                        "重登结束", "Ada leaves.", "Good night!", "Good morning! Day 2 begins.", "Ada is here.", "The meadow is there"});
    EXPECT_THAT(log, Not(ContainsRegex("\t(error|exception)\t")));
    EXPECT_THAT(log, Not(ContainsRegex("The server counts 1(.*\n)*.*The server counts 1")));
    for (const char* const box : {"login/full", "login/queue", "login/new"})
        EXPECT_EQ(ColorAt(box, 400, 400), Paper) << box;
    for (const char* const place : {"login/meadow", "login/again"})
        EXPECT_EQ(ColorAt(place, 1270, 690), Paper) << "his name and money";
    EXPECT_THAT(Heard(game.Server()),
                ElementsAre("LOGIN_REQ", "TOKEN_LOGIN_REQ",                                                                  // full
                            "LOGIN_REQ", "TOKEN_LOGIN_REQ", "QUEUEINFO_REQ", "LOGOUT_REQ",                                    // left
                            "LOGIN_REQ", "TOKEN_LOGIN_REQ", "QUEUEINFO_REQ", "LISTROLE_REQ", "CREATEROLE_REQ", "ENTERROLE_REQ",
                            "SCRIPTCALL_NTF", "TOKEN_LOGIN_REQ", "SCRIPTCALL_NTF", "SCRIPTCALL_NTF", "SCRIPTCALL_NTF",        // cut
                            "LOGOUT_REQ", "LOGIN_REQ", "TOKEN_LOGIN_REQ", "LISTROLE_REQ", "ENTERROLE_REQ"));
    EXPECT_EQ(game.Play(620, player, "two", options), log);
}

// Without accounts of the platform. The first password is wrong.
TEST(SampleLogin, AsksForNameAndPassword) {
    InstalledGame game("game/LOGIN_REQ times=1 answer=2\n");
    game.HasAccounts = false;
    using Game = InstalledGame;
    const std::string player = Game::Enter(90) + Game::Tap(95, 667, 412) + Game::Type(98, "Ada") + Game::Tap(101, 667, 308) + Game::Type(104, "Lovelase") +
                               Game::Tap(107, 817, 201) + Game::Tap(130, 667, 204) +  // that was wrong
                               Game::Tap(140, 667, 308) + "{\"frame\": 142, \"key\": \"A\", \"with\": [\"Control\"]}\n" + Game::Type(143, "Lovelace") +
                               Game::Tap(147, 817, 201) + Game::Tap(170, 667, 447) + Game::Type(174, "Ada") + Game::Tap(180, 861, 299);
    const std::string log = game.Play(220, player, "one", PicturesOf("login", {{106, "form"}, {128, "wrong"}, {215, "with form"}}));
    ExpectInOrder(log, {"登录服务器验证失败", "登录服务器验证成功", "Ada is here.", "The meadow is there"});
    EXPECT_THAT(log, Not(ContainsRegex("\t(error|exception)\t")));
    EXPECT_THAT(log, Not(HasSubstr("Lovela"))) << "a password is nobody's business";
    EXPECT_EQ(ColorAt("login/wrong", 400, 400), Paper);
    EXPECT_EQ(ColorAt("login/with form", 1270, 690), Paper);
    EXPECT_THAT(Heard(game.Server()), ElementsAre("LOGIN_REQ", "LOGIN_REQ", "TOKEN_LOGIN_REQ", "LISTROLE_REQ", "CREATEROLE_REQ", "ENTERROLE_REQ"));
}

// At each message in turn the link is cut before or behind the reply, no reply comes, it is a refusal, or can't be read.
TEST(SampleLogin, HoldsNobodyUpWhateverAMessageMeets) {
    std::string rules;
    for (const std::string message : {"LOGIN_REQ", "TOKEN_LOGIN_REQ", "LISTROLE_REQ", "CREATEROLE_REQ", "ENTERROLE_REQ"})
        for (const std::string order : {"cut=0", "mute=0", "answer=1", "answer=nonsense", "cut=1"})
            rules += "game/" + message + " times=1 " + order + "\n";
    InstalledGame game(rules);
    constexpr int Frames = 12'000;
    const std::string log = game.Play(Frames, Patience(Frames), "one", PicturesOf("login", {{Frames - 1, "at last"}}));
    EXPECT_THAT(log, HasSubstr("The meadow is there"));
    EXPECT_THAT(log, Not(ContainsRegex("\t(error|exception)\t")));
    EXPECT_EQ(ColorAt("login/at last", 1270, 690), Paper);
    std::map<std::string, int> heard;
    for (const std::string& message : Heard(game.Server()))
        ++heard[message];
    for (const char* const message : {"LOGIN_REQ", "TOKEN_LOGIN_REQ", "LISTROLE_REQ", "CREATEROLE_REQ", "ENTERROLE_REQ"})
        EXPECT_GE(heard[message], 5) << message;
}

// The same while he plays, and the link has to be restored. What the scripts had to say arrives all the same; only after a refusal
// does the game begin anew.
TEST(SampleLogin, RestoresTheLinkWhateverTheServerAnswers) {
    InstalledGame game("game/SCRIPTCALL_NTF times=1 cut=0\n"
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
    const std::string log = game.Play(Frames, Patience(Frames), "one", " --script " + game.Content() + "/calls.lua" +
                                                                           PicturesOf("login", {{Frames - 1, "restored"}}));
    ExpectInOrder(log, {"Good morning! Day 1 begins.", "The meadow is there", "重登开始", "The server counts 1.", "重登开始", "Good night!",
                        "Good morning! Day 2 begins.", "The meadow is there"});
    EXPECT_THAT(log, Not(ContainsRegex("\t(error|exception)\t")));
    EXPECT_EQ(ColorAt("login/restored", 1270, 690), Paper);
}

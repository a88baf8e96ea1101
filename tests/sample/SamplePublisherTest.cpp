#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/codec/Digest.h"
#include "tests/Folders.h"
#include "tests/sample/InstalledGame.h"

#include <gmock/gmock.h>

#include <algorithm>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// Input of a player at the market stall, where the publisher's accounts and store are tried out. Each action comes some
// frames after the last one.
struct Visit {
    std::string Trace;
    int Frame;

    Visit& Tap(int x, int y, int frames = 10) {
        Trace += InstalledGame::Tap(Frame, x, y);
        Frame += frames;
        return *this;
    }
    Visit& Type(int y, const std::string& text) {
        Tap(667, y, 4);
        Trace += InstalledGame::Type(Frame, text);
        Frame += 4;
        return *this;
    }
    Visit& Press(const char* key) {
        Trace += "{\"frame\": " + ToText(Frame) + ", \"key\": \"" + key + "\"}\n";
        Frame += 10;
        return *this;
    }
    Visit& SignIn() { return Tap(1076, 421); }
    // The Return key must not press the stall's button again: the store's page covers it now.
    Visit& Pay(int icon) { return Tap(1076, 315).Press("Return").Tap(icon, 290); }
    Visit& Rate() { return Tap(1076, 209); }
    Visit& GoBack() { return Tap(186, 680, 40); }
    // On the pages for accounts, GoOn presses the large button, and SignUpOrSwitch the one below it on the left.
    Visit& SayWho(const std::string& name, const std::string& password) { return Type(543, name).Type(439, password).GoOn(); }
    Visit& GoOn() { return Tap(667, 330, 14); }
    Visit& SignUpOrSwitch() { return Tap(498, 226); }
    Visit& SignUp() { return SignUpOrSwitch().Press("Return"); }  // the key does nothing: the next page covers the button
};

std::vector<std::string> PathsOfThePublisher(ServerProcess& server) {
    auto paths = server.Asked();
    std::erase_if(paths, [](const std::string& path) {
        return path != "/init" && !path.starts_with("/user/") && (!path.starts_with("/store/") || path.starts_with("/store/icons/"));
    });
    return paths;
}

// Expects these lines in the log, in this order.
void ExpectLines(const std::string& log, const std::vector<std::string>& lines) {
    std::size_t at = 0;
    for (const std::string& line : lines) {
        const std::size_t found = log.find("\t" + line + "\n", at);
        ASSERT_NE(found, log.npos) << line << "\n" << log.substr(at);
        at = found + line.size();
    }
}

// Expects neither the passwords of these tests nor a key in the log. The keys that omni-server gives out are digests of "secret" and a
// number.
void ExpectNoSecrets(const std::string& log) {
    std::vector<std::string> secrets{"hunter2", "swordfish", "7d1f4c0b9a3e4f528c6b1e0d5a7f9c32"};
    for (int i = 1; i < 40; ++i)
        secrets.push_back(Digest::Of("secret" + ToText(i)));
    for (const std::string& secret : secrets)
        EXPECT_THAT(log, Not(HasSubstr(secret)));
}

}  // namespace

TEST(SamplePublisher, SellsAndKnowsHisPlayersAgain) {
    InstalledGame game;
    const std::string script = game.Content() + "/open.lua";
    Files::Write(script, R"(
        require('Places/Market').Open()
        StartCoroutine(function()
            local opened = VantorFramework.Util.OpenedAddresses
            while #opened == 0 do Yield() opened = VantorFramework.Util.OpenedAddresses end
            print('The browser shows ' .. opened[0]:gsub('token=%x+&Sign=%d+&', ''))
        end))");

    Visit visit{InstalledGame::EnterAsNew(90), 170};
    std::map<int, std::string> pictures;
    const auto look = [&](const char* name) { pictures[visit.Frame - 1] = name; };
    look("stall");
    visit.SignIn().SignUp().SayWho("Ada", "hunter2");
    look("signed in");
    visit.SignUpOrSwitch().SignUp().SayWho("Bo & Co", "swordfish");
    visit.SignUpOrSwitch().SayWho("Ada", "hunter2").GoOn();
    visit.Pay(412).Pay(582);
    visit.Frame += 190;  // the Microsoft Store is asked every three seconds
    visit.Rate();
    look("rated");
    visit.GoBack();
    look("meadow");
    const std::string log =
        game.Play(visit.Frame + 10, visit.Trace, "player", " --script " + script + InstalledGame::PicturesOf("market", pictures));
    ExpectLines(log, {"The market is open.", "SignIn", "userID=100001", "Sign Out Success!", "userID=100002", "Sign Out Success!",
                      "userID=100001", "进入游戏！", "pay", "Card",
                      "The browser shows SERVER/store/open?comment=tovak123456789&callback=a74d6774-5bd6-11e7-bf13-fa163e4bc9c4&"
                      "paymenttype=C&paymentcode=Card&paymentcountry=US&goodskey=2759EFBBFA30222&goodsnum=1",
                      "pay", "Microsoft", ">>>>>>MSPayBegin", "MSPurchaseSendReport>>www::success", "PayResultSuccess", "评价成功",
                      "RequestRating!!!<Rating/>"});
    EXPECT_THAT(log, Not(testing::HasSubstr("\texception\t")));
    ExpectNoSecrets(log);
    // A wrong signature would have been refused.
    EXPECT_THAT(PathsOfThePublisher(game.Server()),
                ElementsAre("/init", "/user/normalsignup", "/user/signin", "/user/signout", "/user/normalsignup", "/user/signin",
                            "/user/signout", "/user/signin", "/store/getGoodsPay", "/store/getGoodsPay", "/store/open", "/store/report",
                            "/user/isRatingReview", "/user/isRatingReview", "/user/isRatingReview", "/user/ratingReview"));

    game.IsRemembered = true;
    const std::string again = game.Play(220, Visit{InstalledGame::Enter(90), 170}.SignIn().Trace, "player", " --script " + script);
    ExpectLines(again, {"The market is open.", "SignIn", "Ada***", "Sign Out Success!", "userID=100001"});
    ExpectNoSecrets(again);
    EXPECT_THAT(PathsOfThePublisher(game.Server()), ElementsAre("/init", "/user/signout", "/user/signin"));
}

TEST(SamplePublisher, IsAskedAgainWhileHeHasNoGoodAnswer) {
    std::string rules;
    for (const char* failure : {"status=503", "answer=1", "cut=5", "answer=nonsense", "mute=0"})
        rules += std::string("/init times=1 ") + failure + "\n";
    InstalledGame game(rules);
    const std::string script = game.Content() + "/open.lua";
    Files::Write(script, "require('Places/Market').Open()");
    Visit visit{InstalledGame::EnterAsNew(90), 170};
    for (int i = 0; i < 5; ++i)
        visit.SignIn();
    visit.SignIn().SignUpOrSwitch().SayWho("Ada", "hunter2");
    const std::string log = game.Play(visit.Frame, visit.Trace, "player", " --script " + script);
    ExpectLines(log, {"The market is open.", "SignIn", "SignIn", "SignIn", "SignIn", "SignIn", "BriskSDK init Sucessed", "SignIn",
                      "userID=100001"});
    const auto asked = PathsOfThePublisher(game.Server());
    EXPECT_EQ(std::ranges::count(asked, "/init"), 6);
}

// A remembered player is signed out before she is signed in again. When the publisher doesn't answer to the first of
// these requests, she isn't signed in, but can close the page and try once more.
TEST(SamplePublisher, LetsNobodyInWhomHeDoesNotKnow) {
    InstalledGame game("/user/signout times=1 mute=0\n");
    const std::string script = game.Content() + "/open.lua", picture = BuildFolder + "/market/waiting.png";
    Files::Write(script, "require('Places/Market').Open()");
    const auto play = [&](Visit& visit, const std::string& options = "") {
        return game.Play(visit.Frame + 10, visit.Trace, "player", " --script " + script + options);
    };
    Visit first{InstalledGame::EnterAsNew(90), 170};
    EXPECT_THAT(play(first.SignIn().SignUpOrSwitch().SayWho("Ada", "hunter2")), HasSubstr("userID=100001"));

    game.IsRemembered = true;
    Visit again{InstalledGame::Enter(90), 170};
    again.SignIn().GoOn();
    const std::string look = " --picture " + ToText(again.Frame - 1) + "=" + Quoted(picture);
    again.Tap(999, 642).SignIn().GoOn();
    const std::string log = play(again, look);
    ExpectLines(log, {"SignIn", "SignIn", "Ada***", "Sign Out Success!", "userID=100001", "进入游戏！"});
    EXPECT_EQ(log.find("进入游戏！"), log.rfind("进入游戏！"));
}

// The game ends while the player pays, while the store is asked whether the goods count as consumed, or after the publisher was told and
// hasn't agreed.
TEST(SamplePublisher, HearsOfWhatWasPaidInAnEarlierRun) {
    InstalledGame game("/store/report times=1 status=503\n");
    const std::string open = game.Content() + "/open.lua", buy = game.Content() + "/buy.lua";
    Files::Write(open, "require('Places/Market').Open()");
    Files::Write(buy, R"(
        require('Places/Market').Open()
        StartCoroutine(function()
            while not BriskSDKConector.sdkInitSuccess do Yield() end
            BriskSDKConector._instance:Payment('dew', '9N', true, 1, '')
        end))");
    for (const auto& [frames, line] :
         {std::pair(240, ">>>>>>MSPayBegin"), {310, "Step_1:支付成功"}, {370, "MSPurchaseSendReport>>www::"}}) {
        game.IsRemembered = false;
        const std::string first = game.Play(frames, InstalledGame::EnterAsNew(90), ToText(frames), " --script " + buy);
        ExpectLines(first, {line});
        EXPECT_THAT(first, Not(HasSubstr("PayResultSuccess")));
        game.IsRemembered = true;
        for (const int times : {1, 0}) {
            const std::string later = game.Play(350, InstalledGame::Enter(90), ToText(frames), " --script " + open);
            EXPECT_EQ(later.find("PayResultSuccess") != later.npos, times == 1) << later;
            ExpectNoSecrets(later);
        }
        EXPECT_THAT(PathsOfThePublisher(game.Server()), testing::Contains("/store/report"));
    }

    // This time, the store says that there is nothing to consume: the player hasn't paid.
    setenv("CL_REPORT", "InsufficentQuantity", 1);
    game.IsRemembered = false;
    game.Play(240, InstalledGame::EnterAsNew(90), "thrifty", " --script " + buy);
    game.IsRemembered = true;
    for (int start = 0; start < 2; ++start) {
        game.Play(350, InstalledGame::Enter(90), "thrifty", " --script " + open);
        EXPECT_THAT(PathsOfThePublisher(game.Server()), Not(testing::Contains("/store/report")));
    }
}

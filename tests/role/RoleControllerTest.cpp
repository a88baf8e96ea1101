/*
 * Logs in to real server processes on this machine and checks which role the client enters, and
 * what a server still knows after a restart. LogIn starts the exchange, frames run until the
 * scripts print, and those lines tell whether the account has a role and who was entered. Reach
 * has to point the client at a server before each login that is meant for it.
 */
#include "client/role/RoleController.h"

#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "client/login/LoginManager.h"
#include "client/net/Net.h"
#include "client/role/Player.h"
#include "engine/base/Files.h"
#include "engine/object/Class.h"
#include "tests/scripting/GameWithScripts.h"
#include "tests/tools/ServerProcess.h"

#include <memory>
#include <set>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

class RoleControllerTest : public GameWithScripts {
protected:
    RoleControllerTest()
        : GameWithScripts({{"Base/Game_C.lua", R"(
              EnterGame, Player = {}, {}
              function EnterGame.Enter(hasRole) print('> enter ' .. tostring(hasRole)) end
              function Player.OnLogin(me) print('> ' .. me.NickName .. ' ' .. me.Id) end
              Roles = RoleController.Instance)"}}) {
        Begin();
        Printed();
        Client::Client_Config().TransportKey = "01234567";
        Reach(Server);
    }

    static void Reach(const ServerProcess& server) {
        const std::string address = "127.0.0.1:" + std::to_string(server.GamePort);
        Client::LoginUrls = Client::GameUrls = std::make_shared<std::vector<std::string>>(std::vector{address});
    }

    // Runs until the scripts have printed so many lines, and returns them.
    std::vector<std::string> Next(std::size_t count) {
        // Printed hands over each line once, so lines are gathered across frames. More than
        // `count` may come back if several arrive in the same frame.
        std::vector<std::string> printed;
        RunUntil([&] {
            std::ranges::move(Printed(), std::back_inserter(printed));
            return printed.size() >= count;
        });
        return printed;
    }
    std::vector<std::string> LogIn(const std::string& account = "ann") {
        LoginManager& login = *LoginManager::Instance();
        login.Account = account;
        login.Password = "secret";
        login.Login();
        return Next(1);
    }

    // Built after the base, whose Content.Folder it is given, and before the constructor's body,
    // which reads its GamePort.
    ServerProcess Server{{"--game", "0", "--key", "01234567", Content.Folder}};
};

}  // namespace

TEST_F(RoleControllerTest, EntersTheFirstRoleOrHasTheScriptsMakeOne) {
    EXPECT_THAT(LogIn(), ElementsAre("enter false"));
    ScriptState::Current()->DoString("Roles:CreateRole('Ann', 2)");
    const std::vector<std::string> entered = Next(2);
    const std::uint64_t first = Player::Self().Id;
    EXPECT_THAT(entered, ElementsAre("enter true", "Ann " + std::to_string(first)));
    EXPECT_EQ(Player::Self().Role, 2);
    ScriptState::Current()->DoString("Roles:CreateRole('Bea', 1)");
    EXPECT_THAT(Next(2), ElementsAre("enter true", HasSubstr("Bea")));
    EXPECT_NE(Player::Self().Id, first);

    // Listing enters the first role again, although Bea was the latest one played.
    ScriptState::Current()->DoString("Roles:ListRole()");
    EXPECT_THAT(Next(2), ElementsAre("enter true", "Ann " + std::to_string(first)));
    for (const std::uint64_t role : {first, first, first + 1})  // the second removal finds no such role
        RoleController::Instance().RemoveRole(role);
    ScriptState::Current()->DoString("Roles:ListRole()");
    EXPECT_THAT(Next(1), ElementsAre("enter false"));
    Net::Instance().Close();
}

TEST_F(RoleControllerTest, ServersWithAFileKnowEverybodyAgainAndGiveNoNumberTwice) {
    const std::string file = Content.Folder + "/kept/players.json";
    const auto serve = [&](const std::string& kept) {
        return std::make_unique<ServerProcess>(
            std::vector<std::string>{"--game", "0", "--key", "01234567", "--keep", kept, Content.Folder});
    };
    std::set<std::uint64_t> numbers;
    // Logs in, creates a role if the account has none, and tells whether it had one. A known
    // account must come back with a number seen before, and a new one with a number not yet in
    // `numbers`.
    const auto enter = [&](const ServerProcess& server, const std::string& account) {
        Reach(server);
        // Without this, the wait below could end at once on the name left by an earlier login of
        // the same account.
        Player::Self().NickName.clear();
        const bool isKnown = LogIn(account).front() == "enter true";
        if (!isKnown)
            ScriptState::Current()->DoString("Roles:CreateRole('" + account + "', 1)");
        RunUntil([&] { return Player::Self().NickName == account; });
        const bool isNew = numbers.insert(Player::Self().Id).second;
        LoginManager::Instance()->UnLogin();
        Printed();
        EXPECT_NE(isKnown, isNew) << account;
        return isKnown;
    };

    // Both share one file. Cid joins through the first server after Bea joined through the second,
    // and still must not get her number.
    auto first = serve(file), second = serve(file);  // both run at once
    EXPECT_FALSE(enter(*first, "ann"));
    EXPECT_FALSE(enter(*second, "bea"));
    EXPECT_FALSE(enter(*first, "cid"));
    // The new process starts before the old one is let go. It knows Bea, whom only the second
    // server had met, so it must have her from the file.
    first = serve(file);
    EXPECT_TRUE(enter(*first, "bea"));
    EXPECT_TRUE(enter(*first, "ann"));

    const std::string whole = Files::ReadText(file);
    EXPECT_THAT(whole, Not(HasSubstr("secret")));
    // Half a file, an empty one and one without content all count as damaged: the server sets the
    // bytes aside and starts without accounts. Ann then needs a new role, whose number must differ
    // from all earlier ones even though the list of them is lost. The next process knows her
    // again.
    for (const std::string& damaged : {whole.substr(0, whole.size() / 2), std::string(), std::string("{}")}) {
        Files::Write(file, damaged);
        EXPECT_FALSE(enter(*serve(file), "ann")) << damaged;
        EXPECT_EQ(Files::ReadText(file + ".damaged"), damaged);
        EXPECT_TRUE(enter(*serve(file), "ann")) << damaged;
    }

    const auto full = serve("/proc/none/players.json");  // nothing can be written there
    Reach(*full);
    EXPECT_THAT(LogIn("dee"), ElementsAre("enter false"));
    Net::Instance().Close();
}

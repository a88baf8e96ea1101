#include "client/role/RoleController.h"

#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "client/net/Net.h"
#include "client/net/login/LoginManager.h"
#include "client/role/Player.h"
#include "engine/object/Class.h"
#include "tests/scripting/GameWithScripts.h"
#include "tests/tools/ServerProcess.h"

using testing::ElementsAre;
using testing::HasSubstr;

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
        const std::string server = "127.0.0.1:" + std::to_string(Server.GamePort);
        Client::LoginUrls = Client::GameUrls = std::make_shared<std::vector<std::string>>(std::vector{server});
    }

    // Until the scripts have printed so much.
    std::vector<std::string> Next(std::size_t count) {
        std::vector<std::string> printed;
        RunUntil([&] {
            std::ranges::move(Printed(), std::back_inserter(printed));
            return printed.size() >= count;
        });
        return printed;
    }
    std::vector<std::string> LogIn() {
        LoginManager& login = *LoginManager::Instance();
        login.Account = "ann";
        login.Password = "secret";
        login.Login();
        return Next(1);
    }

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

    ScriptState::Current()->DoString("Roles:ListRole()");
    EXPECT_THAT(Next(2), ElementsAre("enter true", "Ann " + std::to_string(first)));
    for (const std::uint64_t role : {first, first, first + 1})  // the second time there is none
        RoleController::Instance().RemoveRole(role);
    ScriptState::Current()->DoString("Roles:ListRole()");
    EXPECT_THAT(Next(1), ElementsAre("enter false"));
    Net::Instance().Close();
}

#include "engine/base/Files.h"
#include "tests/sample/InstalledGame.h"

#include <gtest/gtest.h>

// The player leaves the queue of a full server, and the next time the page that asks for a name. The third time, the
// player first gives no name, then a forbidden one, and at last a valid one.
TEST(SampleEntry, NewPlayersMayTurnBackBeforeTheyGiveTheirName) {
    InstalledGame game("game/TOKEN_LOGIN_REQ queue=9 times=1\n");
    const auto tap = InstalledGame::Tap;
    const std::string trace =
        InstalledGame::Enter(100) + tap(140, 667, 202)    // leaves the queue
        + InstalledGame::Enter(180) + tap(220, 473, 299)  // "Not now"
        + InstalledGame::Enter(260) + tap(300, 861, 299)  // without a name, this only activates its field
        + InstalledGame::Type(304, "Stinker") + tap(310, 861, 299) + "{\"frame\": 314, \"command\": \"SelectAll\"}\n" +
        InstalledGame::Type(316, "  Ada ") + tap(320, 861, 299);
    ExpectInOrder(
        game.Play(390, trace, "one"),
        {"游戏排队开始", "游戏排队结束", "登录开始", "列举角色成功", "登录开始", "列举角色成功", "创建角色Ada...", "The meadow is there"});
}

// When a player without a role logs in once more, the client calls EnterGame.Enter again. The page that asks for a
// name is still open then, and has to stay usable.
TEST(SampleEntry, WhoLogsInOnceMoreFindsThePageForHisNameStillThere) {
    InstalledGame game;
    const std::string script = game.Content() + "/again.lua";
    Files::Write(script, R"(StartCoroutine(function()
        while not SceneObject.Find 'UI_NewRole_Panel' do Yield() end
        for frame = 1, 5 do Yield() end
        EnterGame.Enter(false)
        print('Once more')
    end))");
    ExpectInOrder(game.Play(180, InstalledGame::EnterAsNew(90), "one", " --script " + script), {"Once more", "Ada is here."});
}

// The game server accepts the player's login, but refuses the first request for the list of roles.
TEST(SampleEntry, WhoeverIsRefusedReadsSoAndTriesAgain) {
    InstalledGame game("game/LISTROLE_REQ times=1 answer=1\n");
    const std::string trace = InstalledGame::Enter(90) + InstalledGame::Tap(950, 667, 221) + InstalledGame::EnterAsNew(1050);
    const std::string log = game.Play(1120, trace, "one", InstalledGame::PicturesOf("login", {{945, "refused"}}));
    ExpectInOrder(log, {"列举角色失败，参数错误", "Good night!", "Good morning! Day 2 begins.", "Ada is here."});
}

// As soon as the page about the refusal appears, the player logs in once more, and is refused again. When the page is
// back, the Enter key leads out of the game, to the launcher.
TEST(SampleEntry, WhoeverIsRefusedTwiceGetsOutWithAKeyboard) {
    InstalledGame game("game/LISTROLE_REQ times=2 answer=1\n");
    const std::string script = game.Content() + "/again.lua";
    Files::Write(script, R"(StartCoroutine(function()
        while not SceneObject.Find 'UI_NoEntry_Panel' do Yield() end
        LoginManager.Instance:Login()
    end))");
    const std::string trace = InstalledGame::Enter(90) + InstalledGame::Key(1800, "Return");
    ExpectInOrder(
        game.Play(1850, trace, "one", " --script " + script), {"列举角色失败，参数错误", "列举角色失败，参数错误", "Good night!"});
}

// The account needs an activation code. The player first presses "Not now", then logs in again and sends a code, which
// the server refuses once.
TEST(SampleEntry, AccountsAreActivatedOnTheWay) {
    InstalledGame game("game/LOGIN_REQ answer=3 times=2\ngame/LOGIN_ACTIVATE_REQ answer=3 times=1\n");
    const auto tap = InstalledGame::Tap;
    const std::string trace =
        InstalledGame::Enter(100) + tap(130, 473, 299)  // "Not now"
        + InstalledGame::Enter(150) + tap(180, 667, 447) + InstalledGame::Type(184, "EGG-7") + tap(190, 861, 299) +
        InstalledGame::Key(220, "Return") + tap(240, 861, 299);  // closes the message; sends the code again
    ExpectInOrder(game.Play(280, trace, "one"),
                  {"登陆失败，等待激活", "登陆失败，等待激活", "激活失败，激活码不存在", "激活成功", "登陆成功", "列举角色成功"});
}

// A new player types account and password, an activation code and a name, without a touch.
TEST(SampleEntry, AKeyboardIsEnough) {
    InstalledGame game("game/LOGIN_REQ answer=3 times=1\n");
    game.HasAccounts = false;
    const auto type = InstalledGame::Type;
    const auto key = InstalledGame::Key;
    const std::string trace = key(100, "Return") + type(113, "ada") + key(116, "Tab") + type(119, "pw") + key(122, "Return") +
                              type(143, "EGG-7") + key(146, "Return") + type(183, "Ada") + key(186, "Return");
    ExpectInOrder(game.Play(230, trace, "one"), {"登陆失败，等待激活", "激活成功", "登陆成功", "创建角色Ada...", "The meadow is there"});

    // In the second run, account and password are remembered. Arrow keys don't lead out of the login form to the button
    // "Change" below it, which would open the list of servers.
    const std::string again = key(90, "Down") + key(93, "Up") + key(96, "Return") + key(100, "Down") + key(103, "Left") + key(106, "Down") +
                              key(109, "Right") + key(112, "Return");
    ExpectInOrder(game.Play(130, again, "one"), {"登录服务器验证中"});
}

// Two players log in by turns on the same phone. The name that one gives a monster doesn't change the other's.
TEST(SampleEntry, EachPlayerHasMonstersOfHisOwn) {
    InstalledGame game;
    game.HasAccounts = false;
    game.Serve();
    game.IsRemembered = true;
    const std::string script = game.Content() + "/names.lua";
    const auto play = [&](const std::string& account) {
        Files::Write(script, "local account = '" + account + R"('
            StartCoroutine(function()
                WaitForSeconds(2)
                SceneObject.Find('ui_login_panel'):GetComponent(UI_Login_Panel_Update):OnServerLoginButtonClick()
                local login, neighbors = LoginManager.Instance, require 'Neighbors/Neighbors'
                login.Account, login.Password = account, 'secret'
                login:Login()
                Yield(function() return login:IsInGame() or SceneObject.Find('UI_NewRole_Panel') end)
                if not login:IsInGame() then RoleController.Instance:CreateRole(account, 1) end
                Yield(function() return SceneObject.Find('UI_Buttons_Panel') end)
                local first = neighbors.all[1]
                print(account .. ' has ' .. first.traits.name .. '.')
                first.traits.name = first.traits.name .. ' of ' .. account
                neighbors.Remember(first)
            end))");
        return game.Play(250, "", "phone", " --script " + script);
    };
    ExpectInOrder(play("ada"), {"ada has Pip."});
    ExpectInOrder(play("bob"), {"bob has Pip."});
    ExpectInOrder(play("ada"), {"ada has Pip of ada."});
}

// The script repeats each call of EnterGame.Enter: at once, and again after 7 seconds, when the player is in the meadow.
TEST(SampleEntry, AnswersThatComeAgainHoldNobodyUp) {
    InstalledGame game;
    const std::string script = game.Content() + "/again.lua";
    Files::Write(script, R"(local enter = EnterGame.Enter
function EnterGame.Enter(hasRole)
    enter(hasRole)
    enter(hasRole)
    StartCoroutine(function()
        WaitForSeconds(7)
        enter(hasRole)
        print(SceneObject.Find('UI_NewRole_Panel') and 'Who plays?' or 'Ada plays.')
    end)
end)");
    const std::string log = game.Play(320, InstalledGame::EnterAsNew(100), "one", " --script " + script);
    ExpectInOrder(log, {"列举角色成功", "创建角色Ada...", "Ada is here.", "The meadow is there", "Ada plays.", "Ada plays."});
    ExpectNoError(log);
}

// The player presses "clear cache" on the update screen, which closes while the message box still waits for an answer.
TEST(SampleEntry, AQuestionThatComesTooLateHoldsNobodyUp) {
    InstalledGame game;
    const auto tap = InstalledGame::Tap;
    const std::string ask = tap(60, 1195, 680), yes = tap(95, 861, 182), no = tap(95, 473, 182);
    ExpectInOrder(game.Play(200, ask + no + InstalledGame::EnterAsNew(100), "one"), {"Good morning! Day 1 begins.", "Ada is here."});
    ExpectInOrder(game.Play(260, ask + yes + InstalledGame::EnterAsNew(190), "two"),
                  {"Good morning! Day 1 begins.", "Good night!", "Good morning! Day 2 begins.", "Ada is here."});
}

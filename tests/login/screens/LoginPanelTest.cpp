/*
 * Drives the game's own login screen through its controls and compares what a player would see
 * with plain lists of strings. A test first writes a server list with Serve, then Open creates the
 * panel and keeps its controller in Panel, which most of the other helpers need. Press and
 * ChooseOption act on a control and let the loop run once, after which Views, Page, Options and
 * Box read the outcome. The chosen zone, the login data and the stored preferences live outside
 * the panel, so they outlast a Reopen, and several tests build on that.
 */
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/config/ServerListConfig.h"
#include "client/framework/Client.h"
#include "client/login/LoginManager.h"
#include "client/login/LoginRecord.h"
#include "client/login/notices/NoticeMgr.h"
#include "client/login/screens/UILoginServerOption.h"
#include "client/login/screens/UI_Login_Panel_Update.h"
#include "client/net/Net.h"
#include "client/sdk/SDKManager.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "client/ui/panels/PanelManager.h"
#include "client/ui/text/TextPic.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/controls/Toggle.h"
#include "engine/device/CredentialStore.h"
#include "engine/device/Preferences.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/platform/PlatformService.h"
#include "engine/ui/Text.h"
#include "tests/Folders.h"
#include "tests/Fuzz.h"
#include "tests/scripting/GameWithScripts.h"
#include "tests/tools/ServerProcess.h"

#include <gmock/gmock.h>

#include <random>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

using Texts = std::vector<std::string>;

// Maps paths in the test's game folder to the bytes of the real files, so the tests run against
// the content that the game itself uses.
std::map<std::string, std::string> ScreensOfTheGame() {
    std::map<std::string, std::string> files;
    // Only the file name of a listed path is kept and put behind the folder: a file "x.lua" found
    // in "ui/login" gets the key "ui/login/x.lua", wherever SourceFolder lies.
    for (const std::string folder : {"parts", "ui/login", "resources/Shapes"})
        for (const std::string& file : Files::List(SourceFolder + "/content/" + folder))
            files[folder + file.substr(file.rfind('/'))] = Files::ReadBytes(file);
    for (const std::string path :
         {"lua/Config/client/ABFileConfigUI.json", "notice/UI_ServerNotice2_Panel.lua", "screens/ui_login_panel.lua",
          "screens/UI_P_Logo_01.lua", "resources/UIPrefab/Egg.png", "resources/UIPrefab/Loa_BackPage_01.png", "resources/UIPrefab/Rock.lua",
          "resources/UIPrefab/Tick.png", "resources/UIPrefab/UI_BlurBackgroundShot.lua", "resources/UIPrefab/UI_MessageBox_Local.lua"})
        files[path] = Files::ReadBytes(SourceFolder + "/content/" + path);
    return files;
}

// The game's own login screen, which Open shows. All servers are named "Brook", and the screen shows their ids in front: "1 Brook". The
// texts of the message boxes are their own ids: "32" is HintId::ServerClosed.
class LoginPanel : public GameWithScripts {
protected:
    // The small EventManager prints the arguments of each global event, joined by spaces. That is
    // how a test can see through Printed() what the screen sends to the scripts.
    LoginPanel()
        : GameWithScripts(
              {{"Base/EventManager.lua", "EventManager = {OnGlobalEvent = function(...) print('> ' .. table.concat({...}, ' ')) end}"},
               {"Config/string.en/StringConfig_Interface.json",
                R"({"id": [521, 1003, 1008, 1011, 1012, 1013, 1014, 1021, 1024],
                                "string": ["521", "{0} {1}", "{0}-{1}", "1011", "1012", "1013", "1014", "1021", "1024"]})"},
               {"Config/string.en/StringConfig_Hint.json", R"({"id": [32, 41], "string": ["32", "41"]})"},
               {"Config/normal/PrivacyConfig.json", R"({"param": [1]})"}},
              ScreensOfTheGame()) {
        Begin();
    }
    // Net::Instance() isn't part of the fixture, so a connection that a test has started would
    // otherwise outlast it.
    ~LoginPanel() override { Net::Instance().Close(); }

    // Fills the list of servers. Each of them is an id and a ServerListConfig::ServerState.
    void Serve(const std::vector<std::pair<int, int>>& servers) {
        // The id also goes into the addresses, "login:2" and "game:2" for server 2. As all names
        // are equal, these addresses show which server a login was really meant for. An empty
        // vector gives a valid list without servers.
        std::string list;
        for (const auto& [id, state] : servers)
            list += std::string(list.empty() ? "" : ", ") + R"({"id": )" + ToText(id) + R"(, "name": "Brook", "state": )" + ToText(state) +
                    R"(, "urls_login": ["login:)" + ToText(id) + R"("], "urls_game": ["game:)" + ToText(id) + R"("]})";
        Files::Write(
            Content.Folder + "/servers", R"({"id": 1, "name": "", "version_min": "1", "version_max": "1", "servers": [)" + list + "]}");
        // Loading replaces the list even while the screen is open; some tests close or open a
        // server that way between two presses.
        ASSERT_TRUE(ServerListConfig::Instance().Load(Content.Folder + "/servers"));
    }
    // Doesn't close a panel that is already open; that is what Reopen is for. Panel is set by the
    // callback, which may not come before the loads are finished, so it is checked only after
    // FinishLoads.
    void Open() {
        PanelManager::CreatePanel(
            "ui_login_panel", {nullptr, [this](SceneObject* panel) { Panel = panel->GetComponent<UI_Login_Panel_Update>(); }}, false);
        FinishLoads();
        // A failure here leaves only this helper, not the test that called it.
        ASSERT_TRUE(Panel);
        Loop.Run(3);
    }
    // The old panel gets two passes of the loop to go away before its successor is created under
    // the same name.
    void Reopen() {
        Panel->CloseUI();
        Loop.Run(2);
        Open();
    }

    // The path starts below the panel's root. Inactive objects are found too, which Views needs in
    // order to ask whether a part is hidden.
    SceneObject& At(const std::string& path) const {
        SceneObject* const found = Panel->GetSceneObject().FindChild(path);
        EXPECT_TRUE(found) << path;
        return *Ref(found);
    }
    void Press(const std::string& path) {
        At(path).GetComponent<Button>()->Click();
        Loop.Run();
    }
    std::string Chosen() const { return At("Chosen server/Select place/Select").GetComponentInChildren<Text>()->GetText(); }
    // Closes the message box and returns its text, which is empty if no box was open.
    std::string Box() {
        // The text is copied before the box closes. Closing it each time also keeps a later call
        // from reading the message of an earlier press.
        const SceneObject* const text = SceneObject::Find("UI_MessageBox_Local/Dialog/View/Content");
        const std::string said = text ? text->GetComponent<Text>()->GetText() : "";
        UI_MessageBox_Manager::GetInst()->CloseUI();
        return said;
    }
    // The parts of the screen that can be seen.
    Texts Views() const {
        // The order is that of this list, not that of appearance, so tests can compare with
        // ElementsAre.
        Texts views;
        for (const char* view : {"Chosen server", "Servers", "Form", "Platform", "News place"})
            if (At(view).IsActiveInHierarchy())
                views.push_back(view);
        return views;
    }
    // Servers on the page, the chosen ones in brackets.
    Texts Page() const {
        // Goes through both grids, first the player's own servers, then those of the group. An
        // item counts only if its parents are active as well, so the grid that is hidden adds
        // nothing.
        Texts servers;
        for (const char* grid : {"Servers/Page/View/Servers with roles", "Servers/Page/Servers of the group"})
            for (int i = 0; i < At(grid).ChildCount(); ++i)
                if (const SceneObject& item = *At(grid).Child(i); item.IsActiveInHierarchy()) {
                    // Items are named after the server's id, which is why tests press ".../2",
                    // while the visible text is "2 Brook". The mark is a child object that is
                    // switched on for the chosen server.
                    const std::string text = item.FindChild("Text_ServerItemName")->GetComponent<Text>()->GetText();
                    servers.push_back(item.FindChild("Chosen")->IsActive() ? "[" + text + "]" : text);
                }
        return servers;
    }
    // Gives the names of the active options in the order of the scene, with a star before the one
    // that is on. Option "0" holds the player's own servers, "1" the ids 1 to 8, "2" the ids 9 to
    // 16, and so on.
    Texts Options() const {
        Texts options;
        const SceneObject& all = At("Servers/Page/Pages/Options");
        for (int i = 0; i < all.ChildCount(); ++i)
            if (all.Child(i)->IsActive())
                options.push_back((all.Child(i)->GetComponent<Toggle>()->IsOn() ? "*" : "") + all.Child(i)->Name());
        return options;
    }
    // Switches the toggle on directly; the page is rebuilt by what listens to it, and the option
    // that was on before goes off.
    void ChooseOption(const char* number) {
        At(std::string("Servers/Page/Pages/Options/") + number).GetComponent<Toggle>()->SetOn(true);
        Loop.Run();
    }

    // Collects what was logged as an exception, since such an error doesn't end the test by
    // itself.
    Texts Exceptions() const {
        Texts texts;
        for (const Log::Entry& entry : Logged)
            if (entry.Kind == Log::Level::Exception)
                texts.push_back(entry.Text);
        return texts;
    }

    // Empty until Open has run for the first time. Tests that go through several lists use this to
    // choose between Open and Reopen.
    Ref<UI_Login_Panel_Update> Panel;
};

}  // namespace

// Follows one player through choosing, entering and coming back, so each part depends on the
// preferences and the choice that the part before has left.
TEST_F(LoginPanel, ListsServersInGroupsAndKeepsTheChoice) {
    std::vector<std::pair<int, int>> servers;
    for (int id = 1; id <= 20; ++id)
        servers.emplace_back(id, id == 18 ? 1 : id == 3 ? 5 : 2);  // server 18 is new, 3 is hidden
    // Twenty servers make three groups: 1 to 8, 9 to 16 and 17 to 20. Server 18 lies in the third,
    // as (18 - 1) / 8 + 1 = 3, so the page first opens with option 3.
    Serve(servers);
    Preferences::SetInt("LastServer", 3);
    // The records are added as 19, 2, 3 on purpose: the page later has to list 2 before 19 and to
    // leave out the hidden 3.
    LoginRecord::Add({.zone = 19, .level = 1});
    LoginRecord::Add({.zone = 2, .level = 1});
    LoginRecord::Add({.zone = 3, .level = 1});
    Open();
    EXPECT_EQ(Chosen(), "18 Brook") << "the hidden one can't be the last";

    Press("Chosen server/Select place/Change");
    EXPECT_THAT(Views(), ElementsAre("Servers", "News place"));
    EXPECT_THAT(Options(), ElementsAre("*3", "2", "1"));
    EXPECT_THAT(Page(), ElementsAre("17 Brook", "[18 Brook]", "19 Brook", "20 Brook"));
    ChooseOption("1");
    EXPECT_THAT(Options(), ElementsAre("3", "2", "*1"));
    EXPECT_THAT(Page(), ElementsAre("1 Brook", "2 Brook", "4 Brook", "5 Brook", "6 Brook", "7 Brook", "8 Brook"));
    Press("Servers/Page/Servers of the group/2");
    EXPECT_THAT(Page(), testing::Contains("[2 Brook]"));
    Press("Servers/Page/Done");
    EXPECT_THAT(Views(), ElementsAre("Chosen server", "News place"));
    Press("Chosen server/Enter place/Enter");
    // The zone and the addresses are set as soon as "Enter" is pressed, before any account has
    // been typed in.
    EXPECT_EQ(Client::Zone, 2);
    EXPECT_THAT(*Client::LoginUrls, ElementsAre("login:2"));
    EXPECT_THAT(*Client::GameUrls, ElementsAre("game:2"));

    // The reopened screen shows the group that was open last. The player's own servers are in the order of the server list.
    Reopen();
    Press("Chosen server/Select place/Change");
    EXPECT_THAT(Options(), ElementsAre("0", "3", "2", "*1"));
    ChooseOption("0");
    EXPECT_THAT(Page(), ElementsAre("[2 Brook]", "19 Brook"));
    Press("Servers/Page/View/Servers with roles/19");
    EXPECT_THAT(Page(), ElementsAre("2 Brook", "[19 Brook]"));
    // Going to another group and back builds the page again. The mark on 19 has to survive this,
    // although "Done" hasn't been pressed yet.
    ChooseOption("1");
    ChooseOption("0");
    EXPECT_THAT(Page(), ElementsAre("2 Brook", "[19 Brook]"));
    Press("Servers/Page/Done");
    EXPECT_EQ(Chosen(), "19 Brook");

    // The group that was chosen last may no longer exist.
    UILoginServerOption::serverOptionId = 3;
    // With only server 2 left, group 3 is gone. The page falls back to option 0, which still has a
    // server because of the record for 2.
    Serve({{2, 2}});
    Reopen();
    Press("Chosen server/Select place/Change");
    EXPECT_THAT(Options(), ElementsAre("*0", "1"));
    EXPECT_THAT(Page(), ElementsAre("[2 Brook]"));
}

// State 1 is a new server and 4 a closed one. The cases show the order: a new server wins, then
// state 3 goes before state 2, and a closed server is taken only if there is nothing else.
TEST_F(LoginPanel, RecommendsAServerThatLetsPlayersIn) {
    const struct {
        std::vector<std::pair<int, int>> Servers;
        const char* Recommended;
    } cases[] = {{{{1, 4}, {2, 3}, {3, 1}, {4, 2}}, "3 Brook"},
                 {{{1, 4}, {2, 3}, {3, 2}, {4, 2}}, "2 Brook"},
                 {{{1, 4}, {2, 2}, {3, 4}, {4, 4}}, "2 Brook"},
                 {{{1, 4}}, "1 Brook"}};
    for (const auto& [servers, recommended] : cases) {
        Serve(servers);
        // Opening the screen eight times per list shows that the recommendation stays the same
        // from one start to the next.
        for (int start = 0; start < 8; ++start) {
            Panel ? Reopen() : Open();
            EXPECT_EQ(Chosen(), recommended);
        }
    }
}

// A list with only a hidden server has to behave like an empty one: both buttons answer with the
// message, and the page of servers stays shut.
TEST_F(LoginPanel, SaysSoWhenThereIsNoServer) {
    for (const std::vector<std::pair<int, int>>& servers : {std::vector<std::pair<int, int>>(), {{1, 5}}}) {
        Serve(servers);
        Panel ? Reopen() : Open();
        EXPECT_THAT(Views(), ElementsAre("Chosen server", "News place"));
        for (const char* const button : {"Chosen server/Enter place/Enter", "Chosen server/Select place/Change"}) {
            Press(button);
            EXPECT_EQ(Box(), "32") << button;
        }
    }
    // With groups of 8, this id lies in the one from 2147483641 to 2147483648, and the last number
    // doesn't fit into an int. The page still has to list the server.
    Serve({{INT32_MAX, 2}});  // the last id of its group of 8 would be greater than INT32_MAX
    Reopen();
    Press("Chosen server/Select place/Change");
    EXPECT_THAT(Page(), ElementsAre("[2147483647 Brook]"));
}

TEST_F(LoginPanel, AsksForAccountAndPasswordWithoutAPlatform) {
    Serve({{1, 2}, {2, 4}});
    Preferences::SetInt("LastServer", 1);
    Open();
    EXPECT_THAT(Views(), ElementsAre("Chosen server", "News place"));
    // "Enter" brings up the form, so it has to be pressed before the fields are filled in. The
    // lambda does the whole way each time, also when the form is already open.
    const auto logIn = [&](const char* account, const char* password) {
        Press("Chosen server/Enter place/Enter");
        At("Form/Account").GetComponent<InputField>()->SetText(account);
        At("Form/Password").GetComponent<InputField>()->SetText(password);
        Press("Form/Log in");
    };
    LoginManager& login = *LoginManager::Instance();
    logIn("Ada", "");
    EXPECT_EQ(Box(), "1021");
    EXPECT_THAT(Views(), ElementsAre("Chosen server", "Form", "News place"));
    // The missing password is noticed before anything is handed to the LoginManager.
    EXPECT_EQ(login.Account, std::nullopt);

    logIn("Ada", "secret");
    EXPECT_EQ(login.Account, "Ada");
    EXPECT_EQ(login.Password, "secret");
    // The password belongs in the credential store alone. The check of the preferences makes sure
    // that no second copy is left there.
    EXPECT_EQ(CredentialStore::Get("Password"), "secret");
    EXPECT_EQ(Preferences::GetText("Password"), "");
    Reopen();
    EXPECT_EQ(At("Form/Account").GetComponent<InputField>()->GetText(), "Ada");
    EXPECT_EQ(At("Form/Password").GetComponent<InputField>()->GetText(), "secret");

    // Without "Remember", the new password is still used for the login, but the one stored earlier
    // is deleted, not just left as it was.
    At("Form/Remember").GetComponent<Toggle>()->SetOn(false);
    logIn("Ada", "other");
    EXPECT_EQ(login.Password, "other");
    EXPECT_EQ(CredentialStore::Get("Password"), "");
    Press("Chosen server/Select place/Change");
    ChooseOption("1");
    Press("Servers/Page/Servers of the group/2");
    Press("Servers/Page/Done");
    logIn("Ada", "third");
    EXPECT_EQ(Box(), "32");
    // Server 2 has state 4. The refusal comes before the login data is touched, so the password of
    // the last real try remains.
    EXPECT_EQ(login.Password, "other") << "the server is closed";
}

TEST_F(LoginPanel, LogsInOnThePlatformAndTriesAgain) {
    // The rule holds for one request: the first platform login is refused and the next one gets
    // through.
    Files::Write(Content.Folder + "/rules", "/accounts/Login times=1 answer=202\n");
    const ServerProcess server({"--game", "0", "--key", "01234567", "--rules", Content.Folder + "/rules", Content.Folder});
    PlatformService::ReachAccountsAt(server.Address() + "/accounts");
    LoginManager& login = *LoginManager::Instance();
    Serve({{1, 2}});
    Open();
    EXPECT_THAT(Views(), ElementsAre("Platform"));
    RunUntil([&] { return At("Platform/Again").IsActive(); });
    // Tells the panel that the app is back in front. This must not start a new try by itself, or
    // the button would vanish within the next passes.
    Panel->OnAppPaused(false);
    Loop.Run(4);
    EXPECT_TRUE(At("Platform/Again").IsActive()) << "after a failure, only the player tries again";

    Press("Platform/Again");
    EXPECT_FALSE(At("Platform/Again").IsActive());
    RunUntil([&] { return Views() == Texts{"Chosen server", "News place"}; });
    // The list changes under the open screen. "Enter" has to look at the current state of the
    // server, not at the one from when the screen was opened.
    Serve({{1, 4}});
    Press("Chosen server/Enter place/Enter");
    EXPECT_EQ(Box(), "32");
    EXPECT_EQ(login.Account, std::nullopt) << "the server is closed";
    Serve({{1, 2}});
    Press("Chosen server/Enter place/Enter");
    // With a platform, the account is just this fixed word; what identifies the player is the
    // session inside the password.
    EXPECT_EQ(login.Account, "undefined");
    EXPECT_THAT(*login.Password, HasSubstr("session1"));
    // The game's servers can't be reached. The next try needs a new session from the platform.
    Press("Chosen server/Enter place/Enter");
    RunUntil([&] { return login.Password->find("session2") != std::string::npos; });
}

// While the platform takes its time, the player chooses another server.
TEST_F(LoginPanel, LogsInOnTheServerThatIsChosenWhenThePlatformAnswers) {
    // The first login is answered at once, so the screen gets ready quickly. Later ones are
    // delayed, which leaves time to choose another server.
    Files::Write(Content.Folder + "/rules", "/accounts/Login times=1\n/accounts/Login delay=9\n");
    const ServerProcess server({"--game", "0", "--key", "01234567", "--rules", Content.Folder + "/rules", Content.Folder});
    PlatformService::ReachAccountsAt(server.Address() + "/accounts");
    Serve({{1, 2}, {2, 2}, {3, 2}});
    Preferences::SetInt("LastServer", 1);
    Open();
    // The callback is set for as long as an answer from the platform is awaited.
    const auto isAsked = [] { return SDKManager::_loginCallback; };
    RunUntil([&] { return !isAsked(); });
    const auto enterAndChoose = [&](const char* other) {
        // Without a session at hand, "Enter" has to ask the platform again instead of logging in
        // immediately.
        SDKManager::loginSDKCBInfo.reset();
        Press("Chosen server/Enter place/Enter");
        Press("Chosen server/Select place/Change");
        ChooseOption("1");
        Press(std::string("Servers/Page/Servers of the group/") + other);
        // Makes sure that the choice came before the answer; otherwise the test would prove
        // nothing.
        EXPECT_TRUE(isAsked());
    };
    enterAndChoose("2");
    Press("Servers/Page/Done");
    RunUntil([&] { return !isAsked(); });
    EXPECT_EQ(Client::Zone, 2);
    EXPECT_THAT(*LoginManager::Instance()->Password, HasSubstr("session2"));

    // This time "Done" isn't pressed, so the answer arrives while the page of servers is open. It
    // must not start a login: the password still holds session2 from the round before.
    enterAndChoose("3");
    RunUntil([&] { return !isAsked(); });
    EXPECT_THAT(Views(), ElementsAre("Servers", "News place")) << "he still looks";
    EXPECT_THAT(*LoginManager::Instance()->Password, HasSubstr("session2"));
}

TEST_F(LoginPanel, HearsOfTheAccountThatThePlayerHasTakenInstead) {
    const ServerProcess server({"--game", "0", "--key", "01234567", Content.Folder});
    PlatformService::ReachAccountsAt(server.Address() + "/accounts");
    Serve({{1, 2}});
    // Every event carries the same body with Bo's session, so the screen can tell them apart by
    // their type alone.
    const auto tell = [](WenkSDKMgr::WenkEventType type) {
        WenkSDKMgr::Inst().OnWenkSDKEvent(type, R"({"result_code": 100, "user_id": "Bo", "session_id": "of Bo"})");
    };
    // Comes before the panel exists. The screen has to find out on opening that another login is
    // under way, and wait for it.
    tell(WenkSDKMgr::WenkEventType::Relogin);
    Open();
    EXPECT_THAT(Views(), ElementsAre("Platform"));
    tell(WenkSDKMgr::WenkEventType::Logout);  // the late answer to the logout of the former account
    EXPECT_THAT(Views(), ElementsAre("Platform"));
    tell(WenkSDKMgr::WenkEventType::Login);
    EXPECT_THAT(Views(), ElementsAre("Chosen server", "News place"));
    Press("Chosen server/Enter place/Enter");
    EXPECT_THAT(*LoginManager::Instance()->Password, HasSubstr("of Bo"));
}

TEST_F(LoginPanel, HoldsItsButtonsUntilThePlayerAgrees) {
    Serve({{1, 2}});
    Open();
    const auto canEnter = [&] { return At("Chosen server/Enter place/Enter").GetComponent<Button>()->IsInteractable(); };
    EXPECT_TRUE(canEnter());
    At("Chosen server/Privacy/Agrees").GetComponent<Toggle>()->SetOn(false);
    EXPECT_FALSE(canEnter());
    At("Chosen server/Privacy/Agrees").GetComponent<Toggle>()->SetOn(true);
    EXPECT_TRUE(canEnter());
    // Throws away what was printed so far, so that the next check sees the event of the link
    // alone.
    Printed();
    At("Chosen server/Privacy/Words").GetComponent<TextPic>()->onHrefClick("privacy");
    EXPECT_THAT(Printed(), ElementsAre("OnCallUIPrivacyFunction OnHrefClick privacy"));
}

// The panel is closed inside the callback of its own creation, before the loop has run with it.
// Open can't be used here, as it expects the panel to stay.
TEST_F(LoginPanel, TakesTheUpdateScreenWithItWhenScriptsCloseItAtOnce) {
    // The update module is released through this handler, so closing the login screen has to call
    // it even this early.
    LoginManager::Instance()->LoginScreenHandler = {ResourceUpdateModule::GetInst().Get(), &ResourceUpdateModule::ReleaseModule};
    PanelManager::CreatePanel(
        "ui_login_panel", {nullptr, [](SceneObject* panel) { panel->GetComponent<UI_Login_Panel_Update>()->CloseUI(); }}, false);
    FinishLoads();
    Loop.Run(2);
    EXPECT_FALSE(SceneObject::Find("ui_login_panel"));
    EXPECT_FALSE(ResourceUpdateModule::GetInst());
}

TEST_F(LoginPanel, LetsThePlayerPastItsNews) {
    // Whether the notice has "skip" set to 0 or 1, the first button of the news has to close it.
    for (const char* skip : {"0", "1"}) {
        Files::Write(Content.Folder + "/notices",
                     std::string(R"([{"type": 3, "show": 1, "title": "Spring", "content": "is here", "skip": )") + skip + "}]");
        ASSERT_TRUE(NoticeMgr::Instance().Load(Content.Folder + "/notices"));
        Serve({{1, 2}});
        Open();
        FinishLoads();
        const SceneObject* const news = SceneObject::Find("UI_ServerNotice2_Panel");
        ASSERT_TRUE(news);
        news->GetComponentInChildren<Button>()->Click();
        Loop.Run(2);
        EXPECT_FALSE(SceneObject::Find("UI_ServerNotice2_Panel"));
        // Open doesn't close an earlier panel, so each round has to clear away its own.
        Panel->CloseUI();
        Loop.Run(2);
    }
}

// The player can press "enter" before the news panel has loaded, and later wherever the panel doesn't cover that button. The news panel
// then has to close together with the login screen.
TEST_F(LoginPanel, TakesTheNewsWithIt) {
    Files::Write(Content.Folder + "/notices", R"([{"type": 3, "show": 1, "title": "Spring", "content": "is here"}])");
    ASSERT_TRUE(NoticeMgr::Instance().Load(Content.Folder + "/notices"));
    // In the first round, the news is still loading when the login closes, and must not turn up
    // once the load is done. In the second, it is already on screen and has to be removed.
    for (const bool areThere : {false, true}) {
        NoticeMgr::Instance().ShowNoticeUI(NoticeInfoType::LoginNotice, {}, "", "", true);
        if (areThere)
            FinishLoads();
        // Confirms the starting point of the round; without it, a panel that loads sooner or later
        // than assumed would go unnoticed.
        EXPECT_EQ(SceneObject::Find("UI_ServerNotice2_Panel") != nullptr, areThere);
        LoginManager::Instance()->CloseLogin();
        FinishLoads();
        Loop.Run(2);
        EXPECT_FALSE(SceneObject::Find("UI_ServerNotice2_Panel"));
    }
}

TEST_F(LoginPanel, ShowsLongNewsInParts) {
    const auto load = [&](const std::string& content) {
        Files::Write(Content.Folder + "/notices", R"([{"type": 3, "show": 1, "content": ")" + content + "\"}]");
        ASSERT_TRUE(NoticeMgr::Instance().Load(Content.Folder + "/notices"));
    };
    // The texts of the parts in view. Each part has to lie below the one before.
    const auto parts = [] {
        Texts texts;
        // Places grow downwards here, as the sign of y is turned around. Adding 1 after each part
        // demands that the next one lies at least one unit lower, so two parts at the same place
        // fail.
        float top = 0;
        const SceneObject& entries = *SceneObject::Find("UI_ServerNotice2_Panel")->FindChild("Page/List/Entries");
        for (int i = 0; i < entries.ChildCount(); ++i)
            if (entries.Child(i)->IsActive()) {
                const float place = -RectTransform::OfOrMake(*entries.Child(i)).AnchoredPosition().y;
                EXPECT_GE(place, top);
                top = place + 1;
                texts.push_back(entries.Child(i)->GetComponent<Text>()->GetText());
            }
        return texts;
    };
    // The raw string keeps "\n" as two characters, which the JSON reader turns into a line break.
    // Splitting at "|" gives four pieces; the breaks at their ends are dropped, and the third,
    // which is nothing but a break, gets no entry.
    load(R"(A\nstill A\n|B\n|\n|C)");
    Serve({{1, 2}});
    Open();
    FinishLoads();
    EXPECT_THAT(parts(), ElementsAre("A\nstill A", "B", "C"));
    // Shorter news in the panel that is already open: the entries for "B" and "C" must not stay in
    // view.
    load("D");
    Panel->OnOpenNotice();
    Loop.Run(2);
    EXPECT_THAT(parts(), ElementsAre("D"));
}

// Uses random controls of the screen, also inactive ones, and opens the screen anew in each round.
TEST_F(LoginPanel, TakesAnyPresses) {
    // The seed is fixed unless the setting changes it, so a failing run can be repeated with the
    // same presses.
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    // Gives a number from 0 to count - 1; count must not be 0.
    const auto one = [&](std::size_t count) { return random() % count; };
    for (int round = 0, rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 12); round < rounds; ++round) {
        std::vector<std::pair<int, int>> servers;
        // Up to 19 servers with ids from 1 to 40 and states from 1 to 5. The list can thus be
        // empty, hold only hidden or closed servers, or name an id twice.
        for (std::size_t i = one(20); i > 0; --i)
            servers.emplace_back(static_cast<int>(1 + one(40)), static_cast<int>(1 + one(5)));
        Serve(servers);
        Open();
        for (int step = 0; step < 25; ++step) {
            // Collected anew in each step, as a press can show, hide or remove controls. One time
            // in four, inactive ones are included.
            auto controls = Panel->GetSceneObject().GetComponentsInChildren(Class<Selectable>::Info(), one(4) == 0);
            if (controls.empty())  // no control is active
                controls = Panel->GetSceneObject().GetComponentsInChildren(Class<Selectable>::Info(), true);
            // The second search above keeps the list from being empty here, which the choice by
            // remainder needs.
            Component* const control = controls[one(controls.size())];
            if (auto* const button = dynamic_cast<Button*>(control))
                button->OnClick();
            else if (auto* const toggle = dynamic_cast<Toggle*>(control))
                toggle->SetOn(!toggle->IsOn());
            else if (auto* const field = dynamic_cast<InputField*>(control))
                field->SetText(one(2) ? "" : "Ada");
            // The loop runs after only about a third of the steps, so several presses can fall
            // into the same pass.
            if (one(3) == 0)
                Loop.Run();
            if (one(9) == 0)
                Box();
        }
        Panel->CloseUI();
        // Half of the time, the next round opens its screen without a pass after the close, while
        // the old one may still be going away.
        if (one(2))
            Loop.Run();
    }
    Loop.Run(3);
    EXPECT_FALSE(SceneObject::Find("ui_login_panel"));
    // Odd presses may lead to messages or refusals, but not to an exception in the log.
    EXPECT_THAT(Exceptions(), testing::IsEmpty());
}

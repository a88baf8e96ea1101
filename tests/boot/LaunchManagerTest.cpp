/*
 * Runs the client's whole start against a local file server: the client finds its product and its
 * group, reads the server list, the notices and the debug settings, updates itself and starts the
 * game. The Launcher fixture installs version 1.0.1, publishes 1.0.2 and keeps the served files in
 * a folder that tests rewrite while the client runs. Start creates the server and then the
 * component that does the update; RunUntil drives frames until a state is reached, which is read
 * from the scene, from Client or from the log. The tests vary what is spoilt, missing, late or
 * pressed, up to random sequences of these.
 */
#include "client/assets/ResourceManager.h"
#include "client/boot/LaunchManager.h"
#include "client/boot/LuaHelper.h"
#include "client/boot/update/BundleLoadManager.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/boot/update/UI_ResUpdate_Panel_Update.h"
#include "client/config/ClientConfig.h"
#include "client/config/ServerListConfig.h"
#include "client/framework/Client.h"
#include "client/scripting/Util.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/app/MainLoop.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/controls/Button.h"
#include "engine/device/Device.h"
#include "engine/device/Folders.h"
#include "engine/device/OpenAddress.h"
#include "engine/frame/Clock.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Resources.h"
#include "engine/picture/Picture.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"
#include "tests/FreshProcess.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/SpoiltJson.h"
#include "tests/boot/StartScreens.h"
#include "tests/boot/VersionedGame.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/tools/ServerProcess.h"

#include <gmock/gmock.h>

#include <random>

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// merge leaves alone what the map already has, so a file of StartScreens wins over one of the same
// name in VersionedGame. Sky_1 is a single pixel: tests ask only for its name.
std::map<std::string, std::string> GameWithScreens() {
    auto files = StartScreens();
    files.merge(VersionedGame("1.0.1"));
    const Color32 pixel;
    files["resources/LoadingImg/Sky_1.png"] = Picture::EncodePng(1, 1, {&pixel, 1});
    return files;
}

// A client with the game's version 1.0.1, and a file server with 1.0.2.
class Launcher : public testing::Test {
protected:
    // Lays out the chain that the client follows. package.json lists its package under id 3,
    // package_config.json leads that package to goods.json, and group.json leads channel 51003 to
    // the group meadow, whose folder holds the server list, the notices and the debug settings. A
    // test that replaces one of these files breaks the chain at that point.
    Launcher() {
        Folders::SetPackaged(Installed.Out());
        EXPECT_TRUE(Resources::Open(Installed.Out())) << Installed.Messages;
        Files::MakeFolder(Site() + "/meadow");
        Serve("package.json", R"([{"id": 3, "packages": ["com.omni.client"]}])");
        Serve("package_config.json", R"([{"surl": "goods.json", "ids": ["com.omni.client@1"]}])");
        Serve("goods.json", R"({"egg": "store.egg"})");
        Serve("group.json", R"([{"id": 1, "name": "meadow", "version": "1.0", "group": "meadow",
                                 "channels": [{"id": 51003, "urls": ["https://example.org/get"]}]}])");
        ServeVersions("1.0.0", "1.0.2");
        Serve("meadow/notice.json", "[]");
        Serve("meadow/debug.json", "{}");
        // Without rules, the server answers each request plainly. Tests that want failures write
        // their rules before they start the server that is to follow them.
        Serve("rules", "");
    }

    std::string Site() const { return Installed.Folder + "/site"; }
    void Serve(const std::string& file, const std::string& text) { Files::Write(Site() + "/" + file, text); }
    // The versions get their quotes here, but patchUrl goes into the JSON as it stands. So it may
    // be null, a number, or a string that brings its own quotes. The doubled braces are literal
    // ones for Format.
    void ServeVersions(const std::string& lowest, const std::string& highest, const std::string& patchUrl = "null") {
        Serve("meadow/server_list.json",
              Format(R"({{"id": 1, "name": "Meadow", "version_min": "{0}", "version_max": "{1}", "patch_url": {2}, "servers": [
                         {{"id": 1, "state": 1, "urls_login": ["a:1"], "urls_game": ["a:1"]}},
                         {{"id": 2, "state": 1, "urls_login": ["a:1"], "urls_game": ["a:1"]}}]}})",
                     lowest, highest, patchUrl));
    }

    // The order matters: the server must run before its address is known, and the address must be
    // set before the module is added, which begins the update. A value for otherServer needs a ";"
    // at its end, as it is put directly in front of the real address.
    void Start(const std::string& otherServer = "") {
        // The last argument makes the published 1.0.2 appear under meadow/assets, although its
        // files lie outside the site's folder.
        Server = std::make_unique<ServerProcess>(
            std::vector<std::string>{"--rules", Site() + "/rules", Site(), "meadow/assets=" + Published.Out()});
        Client::Client_Config().FileServerUrl = otherServer + Server->Address() + "/";
        SceneObject::Create("ResourceUpdate")->AddComponent<ResourceUpdateModule>();
    }
    // Gives up after 2000 frames, which at Loop's step of 0.05 are 100 seconds of game time.
    // Giving up fails the test without ending it, so the lines after the call still run. The
    // condition is asked once more after the loop, so it has to stay true once it has come true.
    template <class F> void RunUntil(F condition) {
        for (int frame = 0; frame < 2000 && !condition(); ++frame)
            Loop.Run();
        EXPECT_TRUE(condition());
    }
    static bool IsThere(const std::string& object) { return SceneObject::Find(object) != nullptr; }
    // An object that isn't there gives "none", so that a comparison fails with a readable message.
    // One that is there must have a Text.
    static std::string TextOf(const std::string& object) {
        const SceneObject* const found = SceneObject::Find(object);
        return found ? found->GetComponent<Text>()->GetText() : "none";
    }
    // The button has to be in the scene already. Tests wait for it with RunUntil, or know that the
    // screen shows it.
    static void Click(const std::string& button) { SceneObject::Find(button)->GetComponent<Button>()->OnClick(); }
    // Whether the game has started, and nothing is asked of the player any more.
    static bool IsOver() {
        return IsGameStarted() && TextOf("Status") == "Loading..." && !IsThere("UI_MessageBox_Local") && !IsThere("UI_ServerNotice_Panel");
    }
    static bool IsGameStarted() { return IsLoaded() && IsThere("GameManager"); }
    static bool IsLoaded() { return ResourceManager::GetInst()->ResourceLoadOk(); }
    // The log is emptied first. Otherwise HasFoundServers would find the line of an earlier start,
    // and be true before the new one has done anything.
    void BeginAnew() {
        m_Log.Take();
        ResourceUpdateModule::GetInst()->ReConnectServerAndDownload();
    }
    auto HasFoundServers() {  // returns a condition: the servers were found since BeginAnew
        // Looks at the lines without taking them, as RunUntil asks this every frame.
        return [this] { return std::ranges::any_of(m_Log.Lines, [](const auto& line) { return line.find("ServerMaxVer") != line.npos; }); };
    }

    // Members are destroyed in reverse order, so the server ends before the folders that it serves
    // are gone, and Loop outlives them all.
    FrameLoop Loop{0.05};
    PackedContent Installed{GameWithScreens()}, Published{VersionedGame("1.0.2")};
    std::unique_ptr<ServerProcess> Server;

private:
    Logged m_Log{Log::Level::Info};
};

}  // namespace

// The installed 1.0.1 has to become the published 1.0.2. As patch_url is null in the list, the
// address for patches is made of the file server's own address and the group's folder. The dead
// first address mustn't leave an error in the log.
TEST_F(Launcher, FindsItsServersUpdatesAndStartsTheGame) {
    Logged errors(Log::Level::Error);
    Start("http://127.0.0.1:1/;");  // nobody answers there: all files come from the second address
    RunUntil(IsGameStarted);
    EXPECT_EQ(Client::Version, "1.0.2");
    EXPECT_EQ(Client::ChannelToLocateGroup, 51003);
    EXPECT_EQ(ResourceUpdateModule::GetInst()->Url(), Server->Address() + "/meadow/assets");
    EXPECT_THAT(errors.Take(), IsEmpty());
}

TEST_F(Launcher, ChangesItsPicturesWhenTheServersSaySo) {
    // Lets 40 frames of 0.05 pass, 2 seconds in all. That is twice the time of 1 which debug.json
    // sets below for the next picture, so a change that is due has happened by then.
    const auto shownLater = [&] {
        const Image& picture = *SceneObject::Find("Picture")->GetComponent<Image>();
        Loop.Run(40);
        return picture.GetSprite() ? picture.GetSprite()->Name() : "none";
    };
    Start();
    RunUntil(IsGameStarted);
    EXPECT_EQ(shownLater(), "none");
    Serve("meadow/debug.json", R"({"Res_loading_show_img_type": 1, "Res_loading_show_next_img_time": 1})");
    // The debug settings are read during a start, so the changed file has no effect until a new
    // start fetches it.
    ResourceUpdateModule::GetInst()->ReConnectServerAndDownload();
    RunUntil([] { return SceneObject::Find("Picture")->GetComponent<Image>()->GetSprite() != nullptr; });
    EXPECT_EQ(shownLater(), "Sky_1");
}

TEST_F(Launcher, NeedsNoRoomForASecondServerList) {
    Logged errors(Log::Level::Error);
    const std::string list = Util::DataPath() + "meadow/server_list.json";
    Files::WriteInPlace(list, "{}");
    Files::MakeFolder(list + ".new");  // in the way of the new list, which Files::Write first stores here
    Start();
    RunUntil(IsGameStarted);
    // The old "{}" must have given way to the served list, even though the usual way of writing is
    // blocked by the folder.
    EXPECT_EQ(Files::ReadText(list), Files::ReadText(Site() + "/meadow/server_list.json"));
    EXPECT_THAT(errors.Take(), IsEmpty());
}

// Each turn sees one notice and puts the next one in place before it presses the button, since the
// press makes the client ask again. The first turn sees "Closed", the second sees the notice
// without a title, and the "[]" served in the second lets the client in. The braces in "{noon}"
// have to reach the screen as they are, and not be taken for a parameter.
TEST_F(Launcher, WaitsWhileTheServersAreClosed) {
    Serve("meadow/notice.json",
          R"([{"type": 1, "show": 1, "onceoneday": 1, "title": "Closed", "content": "Back at {noon}", "btntext": "Again"}])");
    Start();
    std::vector<std::string> texts;
    for (const char* later :  // a notice of closed servers is shown each time, whatever its onceoneday
         {R"([{"type": 1, "show": 1, "onceoneday": 1, "content": "Still not", "btntext": "Again"}])", "[]"}) {
        RunUntil([] { return IsThere("UI_ServerNotice_Panel"); });
        // The notice must hold the client back for as long as it isn't pressed, not just in the
        // frame in which it appears.
        Loop.Run(40);
        EXPECT_FALSE(IsLoaded());
        texts.push_back(TextOf("Title") + "|" + TextOf("Content") + "|" + TextOf("Caption"));
        Serve("meadow/notice.json", later);
        Click("Go");
        Loop.Run();
        EXPECT_FALSE(IsThere("UI_ServerNotice_Panel"));
    }
    RunUntil(IsGameStarted);
    EXPECT_THAT(texts, ElementsAre("Closed|Back at {noon}|Again", "|Still not|Again"));
}

TEST_F(Launcher, SendsPlayersWithAnotherVersionToTheNewClient) {
    Serve("meadow/notice.json", R"([{"type": 4, "show": 1}])");
    const struct {
        const char *Lowest, *Highest;
        bool IsServed;
        const char* Result;
    } cases[] = {
        {"1.0.0", "1.0.1", true, "1.0.1"},  {"1.0.1", "1.0.2", true, "1.0.2"}, {"1.0.1.5", "1.0.1.9", true, "1.0.1"},
        {"1.0.2", "1.0.3", false, "1.0.1"}, {"0.9", "1.0.0", false, "1.0.1"},  {"", "x", true, "1.0.2"},
    };
    // Each case has a process to itself, as Client::Version and the opened addresses would
    // otherwise carry over from the case before.
    for (const auto& [lowest, highest, isServed, result] : cases)
        InFreshProcess([&] {
            ServeVersions(lowest, highest);
            Start();
            RunUntil([] { return IsThere("GameManager") || IsThere("UI_ServerNotice_Panel"); });
            EXPECT_EQ(IsThere("GameManager"), isServed) << lowest << " to " << highest;
            EXPECT_EQ(Client::Version, result) << lowest << " to " << highest;
            if (!isServed) {
                EXPECT_THAT(TextOf("Content"), HasSubstr(Format("[1.0.1],server version [{0}-{1}]", lowest, highest)));
                // The button opens the url that group.json gives for channel 51003. The client
                // must then stay out of the game, however long it runs on.
                Click("Go");
                EXPECT_THAT(OpenedAddresses(), ElementsAre("https://example.org/get"));
                Loop.Run(40);
                EXPECT_FALSE(IsThere("GameManager"));
            }
        });
}

// The range 2.0.0 to 2.0.0 excludes the installed 1.0.1. Whatever the notice says, or if there is
// none, the same default text has to appear; skip doesn't let such a client pass, and values of a
// wrong type do no harm. With messagebox set, the text comes in the message box, so it is found in
// "Question" and the button is "OK".
TEST_F(Launcher, TellsOldClientsSoUntilTheyAreReplaced) {
    const struct {
        const char *Notices, *Text, *Button;
    } cases[] = {
        {"[]", "Content", "Go"},
        {R"([{"type": 4, "show": 1, "skip": 1}])", "Content", "Go"},
        {R"([{"type": 4, "show": 1, "skip": "", "multilingual": 7}])", "Content", "Go"},
        {R"([{"type": 4, "show": 1, "messagebox": 1}])", "Question", "OK"},
        {R"([{"type": 4, "show": 1, "stringconst": 1}])", "Content", "Go"},
        {R"([{"type": 4, "show": 1, "stringconst": 1, "content": null, "messagebox": 1}])", "Question", "OK"},
    };
    ServeVersions("2.0.0", "2.0.0");
    for (const auto& [notices, text, button] : cases)
        InFreshProcess([&] {
            Serve("meadow/notice.json", notices);
            Start();
            // A press opens the address but mustn't dismiss the matter: the button has to come
            // back, and the second press opens the address once more. OpenedAddresses grows with
            // each press, hence its size equals the number of presses.
            for (const std::size_t presses : {1u, 2u}) {
                RunUntil([&] { return IsThere(button); });
                EXPECT_THAT(TextOf(text), HasSubstr("The current version is out of date")) << notices;
                Click(button);
                EXPECT_EQ(OpenedAddresses().size(), presses) << notices;
                Loop.Run(2);
            }
        });
}

// "/", a blank string and a number are no addresses, so patches come from the file server's
// meadow/assets. The last value is a real address, which is used without the spaces around it and
// without its final slash.
TEST_F(Launcher, TakesPatchesFromTheFileServerWithoutAnotherAddress) {
    Start();
    Loop.Run();
    for (const char* patchUrl : {R"("/")", R"(" ")", "7", R"(" http://127.0.0.1:1/x/ ")"}) {
        ServeVersions("1.0.0", "1.0.2", patchUrl);
        // Emptied so that the wait below ends with the address of the new start. The old one would
        // satisfy it at once.
        ResourceUpdateModule::GetInst()->SetUrl("");
        BeginAnew();
        RunUntil([] { return !ResourceUpdateModule::GetInst()->Url().empty(); });
        EXPECT_EQ(ResourceUpdateModule::GetInst()->Url(),
                  std::string_view(patchUrl).starts_with("\" ht") ? "http://127.0.0.1:1/x" : Server->Address() + "/meadow/assets");
    }
}

// The first run updates to 1.0.2. Then the downloaded client.json is replaced by valid JSON in
// which the "version" column is missing, because its name is misspelt. The second run meets that
// file and must still end with 1.0.2. The file is spoilt again after the second run, which has no
// effect on the test.
TEST_F(Launcher, PlaysOnWhenTheVersionOfItsUpdateIsDamaged) {
    const std::string version = Folders::Downloads() + "/assets/Android/client.json";
    for (const char* const start : {"first", "second"}) {
        SCOPED_TRACE(start);
        InFreshProcess([&] {
            Start();
            RunUntil([] { return IsGameStarted() && BundleLoadManager::IsBundleInitOk(); });
            EXPECT_EQ(Client::Version, "1.0.2");
            MainLoop::Shutdown();
        });
        Files::Write(version, R"({"id": [1], "varsion": ["1.0.2"]})");
    }
}

TEST_F(Launcher, ShowsStoreReviewersTheirOwnPictureAndPlaysWhateverTheVersion) {
    const Color32 pixel;
    Installed.Write("PkgCustomCfg.json", R"({"reviewLoadingImg": "Review.png"})");
    Installed.Write("Review.png", Picture::EncodePng(1, 1, {&pixel, 1}));
    // The fixture has already packed its content, so files written afterwards need another Pack.
    ASSERT_TRUE(Installed.Pack()) << Installed.Messages;
    // This range would turn the installed 1.0.1 away. The config_type served below has to let the
    // client start nevertheless.
    ServeVersions("2.0.0", "2.0.0");
    Serve("meadow/debug.json", R"({"config_type": "ios_sp_1"})");
    Logged log(Log::Level::Info);
    Start();
    RunUntil(IsGameStarted);
    EXPECT_THAT(log.Take(), Contains("info: IsIOSSPMode:True,UseBlackBG:False,m_IsShowReviewMode:False"));
    EXPECT_TRUE(IsThere("Frame"));
    EXPECT_FALSE(IsThere("Speed")) << "what other players see stays hidden";
    // Anchors at (0, 0) and (1, 1) together with a SizeDelta of zero stretch the picture over the
    // whole of its parent.
    const auto* const picture = RectTransform::Of(&SceneObject::Find("Picture")->GetTransform());
    EXPECT_EQ(picture->AnchorMin(), Vector2(0, 0));
    EXPECT_EQ(picture->AnchorMax(), Vector2(1, 1));
    EXPECT_EQ(picture->SizeDelta(), Vector2(0, 0));
}

// The questions come in the order in which the client meets the obstacles: no network, then
// package.json, then goods.json, then debug.json. Each rule spoils five answers. That has to
// outlast the client's own tries before it asks, and to be used up during the tries after OK, or
// else the same question would come twice and the order of texts would be wrong.
TEST_F(Launcher, AsksAgainForWhatDoesNotCome) {
    Serve("rules", "/package.json times=5 status=503\n/goods.json times=5 status=503\n/meadow/debug.json times=5 cut=1\n");
    Device::SetReachability(Reachability::None);
    Start();
    for (const char* text :
         {"No Internet", "Failed to load the server list", "Failed to load ProductConfig", "Failed to load the server list"}) {
        RunUntil([] { return IsThere("UI_MessageBox_Local"); });
        EXPECT_THAT(TextOf("Question"), HasSubstr(text));
        Device::SetReachability(Reachability::Mobile);
        Click("OK");
        // One frame for the answered box to go, so that the next wait finds a new box and not this
        // one.
        Loop.Run();
    }
    RunUntil(IsGameStarted);
}

// Scripts can start an update while another one runs.
TEST_F(Launcher, GoesOnlyOneWayAtATime) {
    Start();
    // The pause grows by a frame each time, from 1 to 11 frames, 66 in all. So the eleven further
    // updates cut into the running one at different stages.
    for (int frames = 1; frames < 12; ++frames) {
        Loop.Run(frames);
        if (auto* const screen = SceneObject::FindComponent<UI_ResUpdate_Panel_Update>())
            PanelManager::ClosePanelUI(&screen->GetSceneObject());  // else the next update couldn't create its screen
        SceneObject::Create("Another")->AddComponent<ResourceUpdateModule>();
    }
    RunUntil(IsGameStarted);
}

// For each file that the start needs, and each way in which its download can fail: the client takes the file from the other server,
// except for goods.json. Without another server, it asks the player to try again.
TEST_F(Launcher, TurnsToTheOtherServerOrToThePlayer) {
    Start();
    RunUntil(IsGameStarted);
    // With steps of 0.25 instead of 0.05, the 2000 frames of RunUntil cover 500 seconds instead of
    // 100. The delayed answers need this, as the client has to wait until it loses patience.
    Clock::SetFixedFrameTime(0.25);
    for (const char* file : {"package.json", "package_config.json", "goods.json", "group.json", "meadow/server_list.json",
                             "meadow/notice.json", "meadow/debug.json"})
        for (const char* manner : {"status=503", "delay=1000", "cut=1"}) {
            const std::string rule = std::string("/") + file + " " + manner;
            // A server goes by the rules that it found when it started. Server started while the
            // file was empty, so it keeps answering properly, while each process created below
            // follows the rule just written.
            Serve("rules", rule + "\n");
            const ServerProcess broken({"--rules", Site() + "/rules", Site()});
            Client::Client_Config().FileServerUrl = broken.Address() + "/;" + Server->Address() + "/";
            // For goods.json, only one address is tried.
            const bool isHelped = file != std::string_view("goods.json");
            const auto connect = [&] {
                BeginAnew();
                RunUntil([&] { return HasFoundServers()() || IsThere("UI_MessageBox_Local"); });
            };
            if (isHelped) {
                connect();
                EXPECT_FALSE(IsThere("UI_MessageBox_Local")) << rule;
            }

            // Now the only server fails five times and then recovers, so the client has to ask
            // once and succeed after OK.
            Serve("rules", rule + " times=5\n");
            const ServerProcess recovering({"--rules", Site() + "/rules", Site()});
            Client::Client_Config().FileServerUrl = recovering.Address() + "/";
            // Ends with the box only because the line that HasFoundServers looks for comes after
            // all of these files have arrived. If it were logged earlier, a failing debug.json
            // would no longer be noticed here.
            connect();
            ASSERT_TRUE(IsThere("UI_MessageBox_Local")) << rule;
            Click("OK");
            RunUntil(HasFoundServers());
        }
}

// The first server answers the request for group.json with a page of HTML. The download itself
// succeeds, so the client has to judge the content to know that it must turn to the second server.
TEST_F(Launcher, TurnsToTheOtherServerForWhatIsNoJson) {
    Start();
    Serve("welcome.html", "<html>Welcome!</html>");
    Serve("rules", "/group.json redirect=/welcome.html\n");
    const ServerProcess hotel({"--rules", Site() + "/rules", Site()});
    // Replaces the address that Start has set, before the first frame runs.
    Client::Client_Config().FileServerUrl = hotel.Address() + "/;" + Server->Address() + "/";
    RunUntil(IsGameStarted);
    EXPECT_FALSE(IsThere("UI_MessageBox_Local"));
}

// Spoils one of the start's files at a time: with a hotel's sign-in page, invalid JSON or wrong values. The client tells the player, and
// begins the start anew when OK is pressed.
TEST_F(Launcher, AsksThePlayerAboutAFileThatIsOfNoUseAndFetchesItAnew) {
    const char *const list = "Failed to load the server list", *const channel = "the channel number is not found";
    // Box is the part of the question that tells how far the client came. "nowhere.json" isn't on
    // the site, so the product's file fails. The group "heath" has no folder, so its server list
    // fails. "../meadow" is refused as a group, although it is well-formed JSON.
    const struct {
        const char *File, *Text, *Box;
    } cases[] = {
        {"package.json", "<html>Welcome!</html>", list},
        {"package.json", R"([{"id": null, "packages": ["com.omni.client"]}])", channel},
        {"package_config.json", "[,]", list},
        {"package_config.json", R"([{"surl": "nowhere.json", "ids": ["com.omni.client"]}])", "Failed to load ProductConfig"},
        {"goods.json", "[]", "Failed to load ProductConfig"},
        {"group.json", "null", list},
        {"group.json", "[]", channel},
        {"group.json", R"([{"id": 1, "version": "1.0", "group": "meadow", "channels": [{"id": "x", "urls": []}]}])", channel},
        {"group.json", R"([{"id": 1, "version": "1.0", "group": "../meadow", "channels": [{"id": 51003, "urls": []}]}])", list},
        {"group.json", R"([{"id": 1, "version": "1.0", "group": "heath", "channels": [{"id": 51003, "urls": []}]}])", list},
        {"meadow/server_list.json", R"({"id": 1, "servers": [)", list},
        {"meadow/server_list.json", R"({"servers": null})", list},
    };
    Start();
    RunUntil(IsGameStarted);
    const auto isAsked = [] { return IsThere("UI_MessageBox_Local"); };
    for (const auto& [file, text, box] : cases) {
        const std::string sound = Files::ReadText(Site() + "/" + file);
        Serve(file, text);
        BeginAnew();
        RunUntil(isAsked);
        EXPECT_THAT(TextOf("Question"), HasSubstr(box)) << file << text;
        // Asking isn't enough: the client mustn't have gone on with the spoilt file behind the
        // box.
        EXPECT_FALSE(HasFoundServers()()) << file << text;
        // The sound file has to be back before OK is pressed, as the press fetches everything
        // again.
        Serve(file, sound);
        Click("OK");
        RunUntil(HasFoundServers());
        EXPECT_FALSE(isAsked()) << file << text;
    }

    // Reset asks first, and OK confirms. The game still counts as started just after the press, so
    // the test waits for the resources to be dropped before it waits for the new start.
    Click("Reset");
    Loop.Run();
    Click("OK");
    RunUntil([] { return !IsLoaded(); });
    RunUntil(IsGameStarted);
    EXPECT_EQ(Client::Version, "1.0.2");
}

// Scripts may begin a new start, which stops the one under way. If the new start finds no valid group, the client keeps the group that it
// had found before.
TEST_F(Launcher, AStartThatFindsNoGroupTakesItFromNobody) {
    Start();
    RunUntil(IsGameStarted);
    Files::MakeFolder(Folders::Persistent() + "/elsewhere");
    // This file lies beside the folder of the real group. A client that accepted "../elsewhere" as
    // its group would hand "secret" to scripts, whereas meadow's own debug.json is "{}".
    Files::Write(Folders::Persistent() + "/elsewhere/debug.json", "secret");
    // Only the process "slow" follows this rule. It holds the first start at the notices, after
    // the server list has arrived, so that the second start meets it halfway.
    Serve("rules", "/meadow/notice.json delay=5\n");
    ServerProcess slow({"--rules", Site() + "/rules", Site()});
    const std::string sound = Files::ReadText(Site() + "/group.json");
    for (const std::string group : {"[]", R"([{"id": 1, "group": "../elsewhere", "channels": [{"id": 51003, "urls": []}]}])"}) {
        Client::Client_Config().FileServerUrl = slow.Address() + "/";
        BeginAnew();
        bool isUnderWay = false;
        // The result is kept in a variable, so that the condition stays true when RunUntil asks it
        // again after its loop.
        RunUntil([&] { return isUnderWay |= std::ranges::count(slow.Asked(), "/meadow/server_list.json") > 0; });
        Loop.Run(2);
        PanelManager::ClosePanelUI(&ResourceUpdateModule::GetInst()->UpdatePanel()->GetSceneObject(), true);
        Client::Client_Config().FileServerUrl = Server->Address() + "/";
        Serve("group.json", group);
        SceneObject::Create("Another")->AddComponent<ResourceUpdateModule>();
        RunUntil([] { return IsThere("UI_MessageBox_Local"); });
        EXPECT_EQ(LuaHelper::GetServerDebugFileContent(), "{}") << group;
        Loop.Run(200);  // the first start was stopped, and mustn't go on
        Serve("group.json", sound);
        Click("OK");
        RunUntil(HasFoundServers());
    }
}

TEST_F(Launcher, AsksTheFileServerForScripts) {
    Files::MakeFolder(Site() + "/packages");
    Files::MakeFolder(Site() + "/meadow/switch");
    Serve("meadow/switch/trade", "");
    Start();
    LaunchManager& launcher = LaunchManager::Instance();
    Witness* asker = Witness::Create("asker");
    std::vector<std::string> answers;
    // The answer may come frames later, when the caller's string is gone, so the callback has a
    // copy of the name. asker is taken by reference, and so the Witness created after the start is
    // used from then on.
    const auto ask = [&](const std::string& name) {
        asker->StartRoutine(launcher.CheckFunctionState(name, [&, name](bool isOn) { answers.push_back(name + ToText(isOn)); }));
    };
    const auto checkState = [&] { asker->StartRoutine(launcher.CheckAppState([&] { answers.push_back(ToText(Client::OnlineState)); })); };
    ask("early");
    // No frame has run and no group is known yet, so the answer has to be False, and has to come
    // at once.
    EXPECT_THAT(answers, ElementsAre("earlyFalse"));
    RunUntil(IsGameStarted);
    asker = Witness::Create("asker");
    // The order matters. A function is on if the group's switch folder has a file of its name,
    // even an empty one. The state is 2 until packages has a file named after the client's
    // package, which makes it 1. The last case ends the server, and the state falls back to 2, so
    // no case that needs the server can follow.
    const struct {
        std::function<void()> Ask;
        const char* Answer;
    } cases[] = {
        {[&] { ask("trade"); }, "tradeTrue"},
        {[&] { ask("auction"); }, "auctionFalse"},
        {checkState, "2"},
        {[&] { Serve("packages/com.omni.client", ""), checkState(); }, "1"},
        {[&] { Server = nullptr, checkState(); }, "2"},
    };
    for (const auto& [start, answer] : cases) {
        answers.clear();
        start();
        RunUntil([&] { return !answers.empty(); });
        EXPECT_THAT(answers, ElementsAre(answer));
    }
}

// All players get the files of the start. If one of these has a wrong value, the game starts all the same, or asks the player and starts
// once the file is right again. A wrong value in an entry for another game mustn't matter.
TEST_F(Launcher, AWrongValueKeepsNobodyOutForLongerThanItIsThere) {
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    // In the three files that list several games, the first entry belongs to another game and the
    // client's own comes second. The check in the loop relies on this order.
    Serve("package.json",
          R"([{"id": 9, "name": "Heath", "packages": ["com.omni.heath"]}, {"id": 3, "name": "Meadow", "packages": ["com.omni.client"]}])");
    Serve("package_config.json",
          R"([{"surl": "other.json", "ids": ["com.omni.heath"]}, {"surl": "goods.json", "ids": ["com.omni.client"]}])");
    Serve("goods.json", R"({"egg": "store.egg", "nest": "store.nest"})");
    Serve("group.json",
          R"([{"id": 2, "name": "heath", "version": "1.0", "group": "heath", "channels": [{"id": 51009, "urls": ["https://example.org"]}]},
                            {"id": 1, "name": "meadow", "version": "1.0", "group": "meadow",
                             "channels": [{"id": 51009, "urls": []}, {"id": 51003, "urls": ["https://example.org/get"]}]}])");
    Serve("meadow/notice.json",
          R"([{"type": 2, "show": 1, "messagebox": 1}, {"type": 4, "show": 1, "multilingual": {"German": {"title": "Alt"}}}])");
    Serve("meadow/debug.json",
          R"({"config_type": "", "internalpay": 0, "yomp_web_activity": 1, "languages": ["English", "German"], "log_view_flag": 0,
                                   "Res_loading_show_img_type": 1, "Res_loading_show_next_img_time": 4, "Res_loading_show_button_type": 1,
                                   "channels": [{"sdk_id": 1, "channel_id": 1, "pay_callback_url": "https://example.org"}]})");
    const char* const files[] = {"package.json",       "package_config.json", "goods.json", "group.json", "meadow/server_list.json",
                                 "meadow/notice.json", "meadow/debug.json"};
    for (int round = 0, rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 12); round < rounds; ++round) {
        // File and damage are drawn outside InFreshProcess, so that the random sequence goes on
        // from round to round. Drawn inside, the advance would be lost with the process.
        const std::string file = files[random() % std::size(files)], text = Files::ReadText(Site() + "/" + file);
        const Json sound = Json::Parse(text), spoilt = SpoiltJson(sound, random);
        InFreshProcess([&] {
            const auto isAsked = [] { return IsThere("UI_MessageBox_Local"); };
            Serve(file, spoilt.Write());
            Start();
            RunUntil([&] { return IsGameStarted() || isAsked(); });
            if (isAsked()) {
                // A question is justified only by damage that concerns this client. An unchanged
                // first entry means that the damage lies outside the other game's entry. In the
                // server list, nothing but a "servers" that is no array may stop the client.
                const bool isOwn = file == "meadow/server_list.json" ? !spoilt["servers"].IsArray() : spoilt[0] == sound[0];
                // The start can do without these three, so a wrong value in them must never lead
                // to a question.
                const bool isNeeded = file != "goods.json" && file != "meadow/notice.json" && file != "meadow/debug.json";
                EXPECT_TRUE(isOwn && isNeeded) << file << spoilt.Write();
                Serve(file, text);
                Click("OK");
                RunUntil(IsGameStarted);
            }
            EXPECT_TRUE(IsGameStarted()) << file << spoilt.Write();
        });
        // The spoilt file is on disk and outlives the process that wrote it. It is still there
        // when the game started without a question.
        Serve(file, text);
    }
}

// Servers open, close, publish and fail, the network goes and comes, and the player presses whatever there is, at any moment.
// Every hundred rounds, everything works again: then the game has to begin.
TEST_F(Launcher, BeginsTheGameWhateverHasHappened) {
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    // Gives 0 to count - 1; count must be above zero.
    const auto pick = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    // Goes through the buttons and presses each one that is there with a chance of one in three,
    // but stops after the first press, as that may take the others away.
    const auto press = [&] {
        for (const char* button : {"No", "OK", "Go", "Reset", "Picture"}) {
            const SceneObject* const found = SceneObject::Find(button);
            if (found && pick(3) == 0)
                return Click(button);
        }
    };
    const std::string sound[] = {"package.json", "package_config.json", "goods.json", "group.json", "meadow/debug.json"};
    std::map<std::string, std::string> files;
    for (const std::string& file : sound)
        files[file] = Files::ReadText(Site() + "/" + file);
    // "[]" is listed twice to make open servers more likely, as is 1.0.2 among the versions below.
    // The version 1.0.0 makes a range that excludes the installed 1.0.1.
    const char* const notices[] = {
        "[]",
        "[]",
        "{",
        R"([{"type": 1, "show": 1, "btntext": "Again"}])",
        R"([{"type": 1, "show": 1, "btntext": "Again", "skip": 1}])",
        R"([{"type": 1, "show": 1, "messagebox": 1}])",
        R"([{"type": 4, "show": 1}])",
        R"([{"type": 1, "show": 1, "skip": "x"}])"};
    const char* const versions[] = {"1.0.2", "1.0.2", "1.0.1", "1.0.0"};

    Start();
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 300);
    // The last round is included and round 0 counts as well, so 300 rounds give four checks: at 0,
    // 100, 200 and 300.
    for (int round = 0; round <= rounds; ++round) {
        const std::string& file = sound[pick(std::size(sound))];
        switch (pick(12)) {
        case 0: Serve("meadow/notice.json", notices[pick(std::size(notices))]); break;
        case 1: ServeVersions("1.0.0", versions[pick(std::size(versions))]); break;
        case 2: Serve(file, "{"); break;
        case 3: Files::Delete(Site() + "/" + file); break;
        case 4:
        case 5: Serve(file, files[file]); break;
        case 6: Device::SetReachability(pick(3) ? Reachability::Local : Reachability::None); break;
        // The values 7 to 11 come here, so 5 rounds in 12 are spent on pressing.
        default: press();
        }
        // Three times in four, 1 to 5 frames pass, so that events fall close together. Otherwise
        // it is 1 to 100 frames, which lets the client get further.
        Loop.Run(1 + pick(pick(4) ? 5 : 100));
        if (round % 100 != 0)
            continue;

        // The map holds five of the files. The notices and the server list, which are also changed
        // above, are put right separately.
        for (const auto& [name, text] : files)
            Serve(name, text);
        Serve("meadow/notice.json", "[]");
        ServeVersions("1.0.0", "1.0.2");
        Device::SetReachability(Reachability::Local);
        // Presses only every 50 frames, so that the client has time to act on one press before the
        // next.
        for (int frame = 0; frame < 4000 && !IsOver(); ++frame) {
            if (frame % 50 == 0)
                for (const char* button : {"OK", "Go"})
                    if (IsThere(button))
                        Click(button);
            if (frame % 1000 == 999 && !IsThere("OK"))
                Click("Reset");  // the only way out once the server list has excluded the client's version
            Loop.Run();
        }
        ASSERT_TRUE(IsOver()) << "round " << round;

        // The game may have started while the server list named an older version, and so without the update.
        Click("Reset");
        Loop.Run();
        Click("OK");
        // Without this wait, the next one would end at once, as the old start still counts as
        // over.
        RunUntil([] { return !IsOver(); });
        RunUntil(IsOver);
        ASSERT_EQ(Client::Version, "1.0.2") << "round " << round;
    }
}

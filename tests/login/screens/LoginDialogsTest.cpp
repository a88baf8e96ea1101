#include "client/assets/ResourceManager.h"
#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "client/login/LoginManager.h"
#include "client/login/screens/LoginQueueMgr.h"
#include "client/login/screens/UI_Activation_Controller.h"
#include "client/net/Net.h"
#include "client/net/messages/Packet.pb.h"
#include "client/net/messages/PacketHandlerFactory.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/base/Files.h"
#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"
#include "tests/Fuzz.h"
#include "tests/scripting/GameWithScripts.h"
#include "tests/tools/ServerProcess.h"

#include <algorithm>
#include <random>

using testing::ElementsAre;

namespace {

// A game with the sample game's panels for the queue and the activation code.
class LoginDialogs : public GameWithScripts {
protected:
    LoginDialogs()
        : GameWithScripts(
              {{"Base/Game_C.lua", "EnterGame = {Enter = function() print('> entered') end}"},
               {"Config/string.en/StringConfig_Hint.json", R"({"id": [39], "string": ["{0} before you"]})"}},
              FilesOfTheGame({"parts/Controls.lua", "parts/Request.lua", "parts/Smooth.lua", "resources/Shapes/Disc.png",
                              "resources/Shapes/Round.lua", "resources/Shapes/Thin.lua", "resources/UIPrefab/Egg.png",
                              "resources/UIPrefab/Rock.lua", "screens/UI_LoginQueue_Panel.lua", "screens/ui_activation_panel.lua"})) {}

    static LoginQueueMgr& Queue() { return LoginQueueMgr::Instance(); }
    void ShowQueue(const std::string& text, const std::string& heard) {
        Queue().ShowLoginQueueUI(text, {nullptr, [heard](SceneObject*) { See(heard); }});
    }
    void Click(const char* path) {
        ASSERT_TRUE(SceneObject::Find(path)) << path;
        SceneObject::Find(path)->GetComponent<Button>()->Click();
        Loop.Run();
    }
    // Returns the text on the queue's panel; empty without a panel.
    static std::string QueueText() {
        const SceneObject* const text = SceneObject::Find("UI_LoginQueue_Panel/Page/Content");
        return text ? text->GetComponent<Text>()->GetText() : "";
    }
};

}  // namespace

TEST_F(LoginDialogs, TheQueueShowsWhatItWasToldLast) {
    Queue().CloseNoticeUI();
    ShowQueue("Place 9", "left");
    Queue().UpdateContent("Place 8");  // ignored, as there is no panel yet: a newer text soon follows
    EXPECT_EQ(QueueText(), "");
    FinishLoads();
    EXPECT_EQ(QueueText(), "Place 9");
    Queue().UpdateContent("Place 7");
    EXPECT_EQ(QueueText(), "Place 7");
    Click("UI_LoginQueue_Panel/Page/Leave");
    EXPECT_THAT(Happened(), ElementsAre("left"));
    EXPECT_EQ(QueueText(), "Place 7") << "whoever leads the queue closes it";

    ShowQueue("Place 6", "left again");
    EXPECT_EQ(QueueText(), "Place 6");
    Click("UI_LoginQueue_Panel/Page/Leave");
    EXPECT_THAT(Happened(), ElementsAre("left again"));
    Queue().ShowLoginQueueUI("Place 5", {});
    Click("UI_LoginQueue_Panel/Page/Leave");
    EXPECT_EQ(QueueText(), "");
}

// Players leave a queue and enter it again faster than its panel loads. In the end, the panel shows the text of the last queue, and its
// button calls that queue's callback. If the player has left the last queue, there is no panel.
TEST_F(LoginDialogs, AQueueThatIsOverLeavesNoPanel) {
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    for (int round = 0, rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 60); round < rounds; ++round) {
        std::string shown;
        for (int step = 0; step < 6; ++step) {
            if (random() % 2) {
                shown = "Place " + std::to_string(step);
                ShowQueue(shown, shown);
            } else {
                Queue().CloseNoticeUI();
                shown = "";
            }
            Loop.Run(static_cast<int>(random() % 3));
        }
        FinishLoads();
        Loop.Run();
        ASSERT_EQ(QueueText(), shown) << "in round " << round;
        if (!shown.empty()) {
            Click("UI_LoginQueue_Panel/Page/Leave");
            ASSERT_THAT(Happened(), ElementsAre(shown)) << "in round " << round;
        }
        // Back to the launcher. The next time, the panel has to be loaded again.
        Queue().CloseNoticeUI();
        PanelManager::Clear();
        ResourceManager::Reset();
        Start();
    }
}

// Runs with an omni-server as login and game server.
TEST_F(LoginDialogs, LeadFromARefusalThroughTheQueueIntoTheGame) {
    Begin();
    Files::Write(Content.Folder + "/rules", "game/LOGIN_REQ answer=3 times=2\ngame/TOKEN_LOGIN_REQ queue=7\n");
    const ServerProcess server({"--game", "0", "--key", "01234567", "--rules", Content.Folder + "/rules", Content.Folder});
    Client::Client_Config().TransportKey = "01234567";
    Client::LoginUrls = Client::GameUrls =
        std::make_shared<std::vector<std::string>>(std::vector{"127.0.0.1:" + std::to_string(server.GamePort)});
    const auto isAsked = [] { return SceneObject::Find("ui_activation_panel") != nullptr; };

    LoginManager& login = *LoginManager::Instance();
    login.Account = "Ada";
    login.Password = "secret";
    login.Login();
    RunUntil(isAsked);
    UI_Activation_Controller& dialog = UI_Activation_Controller::instance();
    for (const char* way : {"ui_activation_panel/Page/Quiet", "ui_activation_panel/Shade"}) {
        Click(way);
        EXPECT_FALSE(isAsked()) << way;
        EXPECT_FALSE(login.ActiveCode);
        dialog.OpenUI(true);
    }
    auto& field = *SceneObject::Find("ui_activation_panel/Page/Field")->GetComponent<InputField>();
    field.SetText(" EGG-7 ");
    Click("ui_activation_panel/Page/Go");
    EXPECT_FALSE(isAsked());
    EXPECT_EQ(login.ActiveCode, " EGG-7 ");
    RunUntil(isAsked);  // the code is accepted, but the next login is refused as well
    EXPECT_EQ(field.GetText(), " EGG-7 ");
    field.SetText("EGG-8");
    Click("ui_activation_panel/Page/Go");

    RunUntil([] { return !QueueText().empty(); });
    Click("UI_LoginQueue_Panel/Page/Leave");
    Loop.Run();
    EXPECT_EQ(QueueText(), "");
    EXPECT_FALSE(Net::Instance().Connected());
    login.Login();

    std::vector<std::string> places;
    for (Printed(); Printed().empty(); Loop.Run()) {
        ASSERT_LT(places.size(), 100u);
        places.push_back(QueueText());
    }
    std::erase(places, "");  // before the queue, and after it
    places.erase(std::ranges::unique(places).begin(), places.end());
    EXPECT_THAT(places, ElementsAre("7 before you", "4 before you", "2 before you")) << "asked for after more than 2 s each";
    EXPECT_EQ(QueueText(), "");
    Net::Instance().Close();
}

// The game server also sends the place in the queue without being asked.
TEST_F(LoginDialogs, TheServersWordMovesTheQueueAndEndsIt) {
    Begin();
    Files::Write(Content.Folder + "/rules", "game/TOKEN_LOGIN_REQ queue=1000\n");
    const ServerProcess server({"--game", "0", "--key", "01234567", "--rules", Content.Folder + "/rules", Content.Folder});
    Client::Client_Config().TransportKey = "01234567";
    Client::LoginUrls = Client::GameUrls =
        std::make_shared<std::vector<std::string>>(std::vector{"127.0.0.1:" + std::to_string(server.GamePort)});
    const auto place = [](int count) {
        Packet::QueueInfoSync queue;
        queue.set_waitnum(count);
        PacketHandlerFactory::Process(Packet::QUEUEINFO_SYNC, MessageCodec::Encode(queue));
    };
    place(7);  // comes before the login has begun, and doesn't count for it
    LoginManager::Instance()->Account = "Ada";
    LoginManager::Instance()->Password = "secret";
    LoginManager::Instance()->Login();
    RunUntil([] { return QueueText() == "1000 before you"; });
    place(5);
    place(4);
    RunUntil([] { return QueueText() == "4 before you"; });
    EXPECT_THAT(Printed(), testing::IsEmpty());
    PacketHandlerFactory::Process(Packet::GAMEREADY_NTF, "\xff");  // the body can't be read, but the message still lets the player in
    RunUntil([this, isIn = false]() mutable { return isIn = isIn || !Printed().empty(); });
    EXPECT_EQ(QueueText(), "");
    Net::Instance().Close();
}

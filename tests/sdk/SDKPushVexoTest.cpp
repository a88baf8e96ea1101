/*
 * Runs the game with SDKPushVexo as its push manager and checks what reaches the platform's push
 * service, the scripts, the log and the manager's own log file. The fixture supplies a table of
 * push accounts in a pack, and registration waits until LoadPacks is called. Scripts then plan
 * notifications through the manager, and the token travels back from a platform answer to the
 * script table MessagePush. The derived fixtures change the table so that no account fits or the
 * fitting one is broken.
 */
#include "client/sdk/SDKPushVexo.h"

#include "client/assets/ResourceManager.h"
#include "client/framework/AppFacade.h"
#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/device/Folders.h"
#include "engine/device/MainThread.h"
#include "engine/platform/RecordingService.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::MatchesRegex;

namespace {

// The game runs with its push manager, which waits until LoadPacks reports that the packs are loaded.
class GameWithPush : public GameWithPacks {
protected:
    // The lists are columns: values at the same position make one account. The second and third
    // rows both have the game's package, and the first match counts, which gives "b", null and
    // "h". The appId is JSON source, so the quotes belong to the argument.
    explicit GameWithPush(const std::string& appId = "\"12345678901234567\"", const std::string& package = "com.omni.client")
        : GameWithPacks(
              {{"lua/Config/normal/VexoPushChannel.json",
                R"({"id": [1, 2, 3], "package_name": ["com.other", ")" + package + "\", \"" + package + R"("], "vexo_app_id": ["1", )" +
                    appId + R"(, "3"], "vexo_app_key": ["a", "b", "c"], "vexo_channel_id": ["d", null, "f"],
                              "vexo_channel_key": ["g", "h", "i"]})"}}) {
        // The manager has to remove the file of an earlier run when it starts, which the check
        // after three frames confirms.
        Files::Write(LogFile, "of the last run");
        AppFacade::Instance().AddManager<SDKPushVexo>("PushMgr");
        Run("push = LuaHelper.GetPushManager()");
        Loop.Run(3);
        EXPECT_FALSE(Files::Exists(LogFile));
        EXPECT_THAT(Told(), IsEmpty()) << "there are no packs";
    }
    void LoadPacks() {
        // This only sets a flag. The manager notices it in the frame that follows.
        ResourceManager::GetInst()->SetResourceLoadOk(true);
        Loop.Run();
    }
    std::vector<std::string> Told() {
        std::vector<std::string> texts;
        // Takes the entries out of Logged, so each call returns only what is new. Errors count
        // even if they don't mention "push".
        for (const Log::Entry& entry : std::exchange(Logged, {}))
            if (entry.Text.find("push") != entry.Text.npos || entry.Kind >= Log::Level::Error)
                texts.push_back(entry.Text);
        return texts;
    }

    const std::string LogFile = Folders::Persistent() + "/push_log.txt";
    RecordingService& Service = RecordingService::Of(PlatformService::Push());
};

struct GameWithoutAccount : GameWithPush {
    // "com.omni" is only the beginning of the game's package, "com.omni.client". Names have to
    // match as a whole, so no account is found.
    GameWithoutAccount() : GameWithPush("\"2\"", "com.omni") {}
};
struct GameWithBrokenAccount : GameWithPush {
    GameWithBrokenAccount() : GameWithPush("\"\"") {}
};

}  // namespace

TEST_F(GameWithPush, PlansNotificationsWithThePlatform) {
    // Has to be set before the packs are loaded, because registration follows in the next frame.
    // Without a class name, it ends with "no activity", as a test below shows.
    SDKPushVexo::PushJavaClassName = "com.omni.Push";
    LoadPacks();
    // After DisableDebug(true), the last CancelNotify still reaches the platform but leaves no
    // line in the log file. The braces in the text must arrive as they are and not be taken for a
    // format.
    Run(R"(
        push:ShowNotifyDelay(7, 3600, 8, 22, 'Eggs', 'One {0} hatches')
        push:ShowNotifyWhenRepeat(7, 'Come back', 10, 20)
        push:CancelNotify(7)
        push:TogglePushSets(3, true)
        push:ToggleOnBootUpAuto()
        push:DisableDebug(true)
        push:CancelNotify(8)
    )");
    // The id is a text in the table and a number here. It is odd and above 2 to the power of 53,
    // so a double would change its last digit.
    EXPECT_THAT(Service.Calls(),
                ElementsAre(R"(WenkPushSetup[12345678901234567,"b",null,"h"])", R"(ShowNotifyDelay[7,3600,8,22,"Eggs","One {0} hatches"])",
                            R"(ShowNotifyWhenRepeat["Come back",10,20])", "CancelNotify[7]", "TogglePushSets[3,true]",
                            "ToggleOnBootUpAuto[]", "CancelNotify[8]"));
    const std::string date = "[0-9]+-[0-9]+-[0-9]+ [0-9]+:[0-9]+:[0-9]+ : ,";
    EXPECT_THAT(
        Files::ReadText(LogFile),
        MatchesRegex(date + "\\+\\+Add one:uid:7,second:3600,accept_from:8, accept_to22, title:Eggs, content:One \\{0\\} hatches\n" + date +
                     "--Remove one:uid:7\n"));
    EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(GameWithPush, GivesScriptsTheTokenAndNobodyElse) {
    const auto answer = [](const char* method) {
        PlatformService::Answer("GameManager", method, "t0ken");
        MainThread::RunPosted();
    };
    // No script table takes the token yet. The answer must do no harm, and the token isn't
    // delivered later either.
    answer("CallbackVexo_SUC");
    Run("MessagePush = {RequestSubmitTokenAndPhone = function(self, token, kind) heard = tostring(self == MessagePush) .. token .. kind end}");
    answer("CallbackVexo_FAIL");
    EXPECT_EQ(Run("return tostring(heard)"), "nil");
    answer("CallbackVexo_SUC");
    EXPECT_EQ(Run("return heard"), "truet0ken1");
    for (const Log::Entry& entry : Logged)
        EXPECT_THAT(entry.Text, testing::Not(HasSubstr("t0ken")));

    DeviceProfile editor;
    editor.IsEditor = true;
    // In the editor, scripts get no token and the platform gets no calls, but the log file is
    // still written.
    Device::SetProfile(editor);
    Run("heard = nil push:CancelNotify(1)");
    answer("CallbackVexo_SUC");
    EXPECT_EQ(Run("return tostring(heard)"), "nil");
    EXPECT_THAT(Files::ReadText(LogFile), HasSubstr("--Remove one:uid:1"));
    EXPECT_THAT(Service.Calls(), IsEmpty());
}

TEST_F(GameWithPush, SaysThatThisBuildHasNoPushService) {
    LoadPacks();
    EXPECT_THAT(Told(), ElementsAre("vexo push not register,no activity", "vexo push not register,no ajo"));
    // Registration didn't succeed, so this call tries it again and gives the same two messages.
    Run("push:ToggleOnBootUpAuto()");
    EXPECT_THAT(Told(), ElementsAre("vexo push not register,no activity", "vexo push not register,no ajo"));
}

TEST_F(GameWithoutAccount, PlansNothing) {
    LoadPacks();
    EXPECT_THAT(Told(), ElementsAre("vexo push not register,no config"));
    // Without an account, the call isn't complained about again. It is noted in the log file but
    // goes no further.
    Run("push:ShowNotifyDelay(7, 3600, 8, 22, 'Eggs', 'One hatches')");
    EXPECT_THAT(Told(), IsEmpty());
    EXPECT_THAT(Files::ReadText(LogFile), HasSubstr("++Add one:uid:7"));
    EXPECT_THAT(Service.Calls(), IsEmpty());
}

TEST_F(GameWithBrokenAccount, IsToldOnce) {
    LoadPacks();
    EXPECT_THAT(Told(), ElementsAre(HasSubstr("no id of an application")));
    // The manager runs on for three frames and must not repeat the error in each of them.
    Loop.Run(3);
    EXPECT_THAT(Told(), IsEmpty());
}

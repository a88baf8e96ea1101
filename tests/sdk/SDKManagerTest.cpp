/*
 * Plays the platform's part towards SDKManager: the tests post answers such as NotifyLogin and
 * then check the manager's static state, its callbacks and the calls that the RecordingService
 * noted. A login leads from InitSDK over NotifyInitFinish to Login and NotifyLogin, which fills
 * loginSDKCBInfo. Much of the state is static, so the order of the answers within a test matters.
 * The last test follows payment results into a script function.
 */
#include "client/sdk/SDKManager.h"

#include "client/config/DebugConfig.h"
#include "client/sdk/SDKEventController.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/device/MainThread.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/platform/RecordingService.h"
#include "tests/Logged.h"
#include "tests/script/ScriptFixture.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

class SDKManagerTest : public testing::Test {
protected:
    // Answers as the platform does: between two frames.
    static void Answer(const char* method, const std::string& text) {
        // This only queues the answer, and RunPosted delivers it. Without that second step, the
        // manager would hear nothing yet.
        PlatformService::Answer("sdk_receiver", method, text);
        MainThread::RunPosted();
    }
    // What the platform was asked since the last call.
    std::vector<std::string> Calls() {
        const auto& calls = Platform.Calls();
        const std::vector<std::string> news(calls.begin() + static_cast<std::ptrdiff_t>(m_Seen), calls.end());
        m_Seen = calls.size();
        return news;
    }

    RecordingService& Platform = RecordingService::Of(PlatformService::Activity());
    // The comma operator makes DescribeAll run before the manager is first asked for.
    SDKManager& Manager = (ClassInfo::DescribeAll(), SDKManager::Instance());

private:
    std::size_t m_Seen = 0;
};

}  // namespace

TEST_F(SDKManagerTest, ALoginStartsThePlatformFirstAndGoesOnByItself) {
    EXPECT_EQ(&SDKManager::Instance(), &Manager);
    EXPECT_EQ(SceneObject::FindComponents(Class<SDKEventController>::Info()).size(), 1u);
    EXPECT_EQ(SceneObject::Find("sdk_receiver")->GetScene(), nullptr) << "it outlives every scene";

    std::vector<std::string> got;
    // The platform hasn't started yet, so the manager asks for InitSDK first and keeps the
    // callback until NotifyLogin. The callback finds the credentials already set, and it may start
    // another login while it runs.
    Manager.Login([&] {
        got.push_back(SDKManager::loginSDKCBInfo.value());
        Manager.Login([&] { got.push_back("second"); });
    });
    EXPECT_THAT(Calls(), ElementsAre("InitSDK[]"));
    Answer("NotifyInitFinish", R"({"result_code":"100","app_id":"7","extra_params":"http://pay"})");
    EXPECT_THAT(Calls(), ElementsAre("Login[]"));
    EXPECT_EQ(SDKManager::platformConfig.GetData("app_id"), "7");
    EXPECT_EQ(SDKManager::platformConfig.GetData("extra_params"), "http://pay");
    EXPECT_THAT(SDKManager::platformConfig.DataToString(), HasSubstr(R"("channel_id":"")"));

    // The channel becomes "data" in the credentials. No result is set for GetVersion, so "version"
    // is null.
    Platform.SetResult("GetChannel", "7");
    // The result code is a number here and a text elsewhere, and both are understood.
    Answer("NotifyLogin", R"({"result_code":100,"user_id":"abc","session_id":"xyz"})");
    EXPECT_THAT(got, ElementsAre(R"({"id":"abc","token":"xyz","data":"7","version":null})"));
    EXPECT_THAT(Calls(), ElementsAre("GetChannel[]", "GetVersion[]", "Login[]")) << "the platform runs already";
    // The first of these answers belongs to the inner login. The second finds no callback left.
    Answer("NotifyLogin", R"({"result_code":"100"})");
    Answer("NotifyLogin", R"({"result_code":"100"})");
    EXPECT_EQ(got.size(), 2u) << "the login that began inside the first one has its own, and it runs once";

    // If no login waits for the platform's start, none begins after it.
    Calls();
    Answer("NotifyInitFinish", R"({"result_code":"100"})");
    EXPECT_THAT(Calls(), IsEmpty());
}

TEST_F(SDKManagerTest, AFailedLoginIsToldOnceAndTheNextOneStillGoesOn) {
    std::string told;
    const auto listen = [&](const char* name) { Manager.SetLoginFailedListener([&told, name] { told += name; }); };
    listen("a");
    Manager.Login([&] { told += "in "; });
    // The start fails, and then so does the login, but the listener is used up by the first
    // failure that it hears of.
    Answer("NotifyInitFinish", R"({"result_code":"101"})");
    Answer("NotifyLogin", R"({"result_code":"202"})");
    EXPECT_EQ(told, "a");

    Manager.SetLoginFailedListener([&] {
        told += "b";
        listen("c");
    });
    // This login has no callback of its own. The one from the failed login above is still kept and
    // runs now, which adds "in ".
    Manager.Login();
    Answer("NotifyInitFinish", R"({"result_code":"100"})");
    Answer("NotifyLogin", R"({"result_code":"100"})");
    EXPECT_EQ(told, "ain ");
    const auto credentials = SDKManager::loginSDKCBInfo;
    // The first failure calls "b", which sets "c" while it is being called, and the second failure
    // calls "c". The new listener must not be lost when the old one is dropped.
    Answer("NotifyLogin", R"({"result_code":"201"})");
    Answer("NotifyLogin", R"({"result_code":"201"})");
    EXPECT_EQ(told, "ain bc") << "a listener may listen anew";
    listen("d");
    Manager.Initialize();
    EXPECT_EQ(told, "ain bc") << "nobody waits for a login";
    Manager.Login([&] { told += "never"; });
    // Initialize ends the waiting login: it tells the listener and drops the callback, so the late
    // answer below has nothing to call.
    Manager.Initialize();
    Answer("NotifyLogin", R"({"result_code":"100"})");
    EXPECT_EQ(told, "ain bcd") << "the player left the account meanwhile";
    EXPECT_TRUE(credentials && credentials == SDKManager::loginSDKCBInfo);
}

TEST_F(SDKManagerTest, TheGameLeavesOnlyAfterALogoutThatItHasToAnswer) {
    // Writes the flags that are set in a fixed order, each with a space behind it, so one
    // comparison also shows that no other flag is set.
    const auto flags = [] {
        return std::string(SDKManager::hasLogout ? "out " : "") + (SDKManager::isLogoutSucc ? "leave " : "") +
               (SDKManager::isSwitchAcc ? "switch " : "") + (SDKManager::hasReceiveRelogin ? "relogin " : "") +
               (SDKManager::hasCallInitialize ? "reset " : "") + (SDKManager::loginSDKCBInfo ? "credentials" : "");
    };
    Answer("NotifyLogin", R"({"result_code":"100"})");
    EXPECT_EQ(flags(), "credentials");
    Manager.Logout();
    Answer("NotifyLogout", R"({"result_code":"100"})");
    EXPECT_EQ(flags(), "out leave ");
    // A code other than 100 takes back both flags of the logout.
    Answer("NotifyLogout", R"({"result_code":"501"})");
    EXPECT_EQ(flags(), "");

    Answer("NotifyRelogin", R"({"result_code":"100"})");
    EXPECT_EQ(flags(), "switch relogin ");
    // The failed change of account takes back isSwitchAcc but not hasReceiveRelogin.
    Answer("NotifyRelogin", R"({"result_code":"301"})");
    EXPECT_EQ(flags(), "relogin ");

    Answer("NotifyLogin", R"({"result_code":"100"})");
    // After this kind of logout, the platform's answer sets only hasCallInitialize, and neither
    // hasLogout nor isLogoutSucc tells the game to leave.
    Manager.LogoutDoNotNeedRep();
    Answer("NotifyLogout", R"({"result_code":"100"})");
    EXPECT_EQ(flags(), "reset ");
    // Each successful login asks for channel and version, and both kinds of logout reach the
    // platform as the same call.
    EXPECT_THAT(Calls(), ElementsAre("GetChannel[]", "GetVersion[]", "Logout[]", "GetChannel[]", "GetVersion[]", "Logout[]"));

    Manager.Login([] {});
    Answer("NotifyLogout", R"({"result_code":"100"})");
    EXPECT_EQ(flags(), "reset ") << "a late answer says nothing of the new login";
}

TEST_F(SDKManagerTest, ABrokenAnswerChangesNothingAndStaysOutOfTheLog) {
    Answer("NotifyLogin", R"({"result_code":"100","user_id":"abc"})");
    const auto credentials = SDKManager::loginSDKCBInfo;
    // The texts are empty, lack the code, aren't objects, break off, or have a code that is no
    // number or doesn't fit in 32 bits. Several contain "secret", to show that nothing of the
    // answer gets into the log.
    for (const char* text : {"", "{}", "null", R"({"result_code":"all","session_id":"secret"})", R"(["secret"])", R"("secret")",
                             R"({"session_id":"secret")", R"({"result_code":"99999999999","session_id":"secret"})"}) {
        Logged log;
        Answer("NotifyLogout", text);
        const std::vector<std::string> lines = log.Take();
        // Stops the test here if lines are missing, because front and back need a vector that
        // isn't empty.
        ASSERT_GE(lines.size(), 2u) << text;
        EXPECT_EQ(lines.front(), "info: OnWenkSDKEvent--->eventType:Logout");
        EXPECT_THAT(lines.back(), testing::StartsWith("exception: ")) << text;
        EXPECT_THAT(lines, testing::Each(Not(HasSubstr("secret")))) << text;
        EXPECT_EQ(SDKManager::loginSDKCBInfo, credentials) << text;

        for (const char* const method : {"NotifyInitFinish", "NotifyLogin"}) {
            bool isTold = false;
            // Set anew each time, since a listener is told only once.
            Manager.SetLoginFailedListener([&] { isTold = true; });
            Manager.Login();
            Answer(method, text);
            EXPECT_TRUE(isTold) << method << text << ": who waits for a login waits no longer";
        }
    }
}

TEST_F(SDKManagerTest, TheGamesServersEndThePlatformsPart) {
    // Sets by hand what a login through the platform would leave behind, so that OnSDKLoginGame
    // has something to clear.
    SDKManager::hasCallSDKLogin = SDKManager::hasReceiveRelogin = true;
    Answer("NotifyLogin", R"({"result_code":"100"})");
    Manager.OnSDKLoginGame("7", "Ann", "token");
    EXPECT_FALSE(SDKManager::hasCallSDKLogin || SDKManager::hasReceiveRelogin || SDKManager::loginSDKCBInfo);
    EXPECT_EQ(SDKManager::currentUser->userName, "Ann");
    EXPECT_EQ(SDKManager::currentUser->userToken, "token");

    // Each login sets SupportWebActivity anew, from the DebugConfig.
    const std::string switches = Folders::Persistent() + "/debug.json";
    // The open case comes first, so the second round shows that the switch is also turned off
    // again.
    for (const bool isOpen : {true, false}) {
        Files::Write(switches, isOpen ? R"({"yomp_web_activity":1})" : "{}");
        ASSERT_TRUE(DebugConfig::Instance().Load(switches));
        Manager.OnSDKLoginGame("7", "Ann", "token");
        EXPECT_EQ(SDKManager::SupportWebActivity, isOpen);
    }
}

using PayResult = ScriptFixture;

TEST_F(PayResult, ReachesTheScriptThatPays) {
    // Makes sure that the manager exists before the first answer, since it is the manager that
    // receives it.
    SDKManager::Instance();
    Run("got = '' function Paid(result) got = got .. result end");
    SDKManager::payCallback = State->Find("Paid").As<ScriptFunction>();
    // The script gets 0 for code 100, 2 for 502 and 1 for the other two, in the order of the
    // answers. The callback stays in place after a result, so one function hears all five.
    for (const char* code : {"100", "502", "501", "503", "100"})
        PlatformService::Answer("sdk_receiver", "NotifyPayResult", std::string(R"({"result_code":")") + code + "\"}");
    MainThread::RunPosted();
    EXPECT_EQ(Run("return got"), "02110");

    // When the scripts have ended, no function gets the payment's result any more. Only the type of the platform's answer is logged.
    State = nullptr;
    Logged.clear();
    PlatformService::Answer("sdk_receiver", "NotifyPayResult", R"({"result_code":"100"})");
    MainThread::RunPosted();
    EXPECT_EQ(Logged.size(), 1u);
}

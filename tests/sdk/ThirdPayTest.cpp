/*
 * Checks how SDKManager::SupportThirdPay follows the answer of a payment service, which a local
 * ServerProcess plays. A login or a direct check sends the request to the address in extra_params,
 * and the answer comes in while the frame loop runs. The flag therefore has to be looked at twice,
 * right after the login and again some frames later.
 */
#include "client/config/DebugConfig.h"
#include "client/sdk/SDKManager.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/object/Class.h"
#include "tests/scripting/GameWithScripts.h"
#include "tests/tools/ServerProcess.h"

class ThirdPayTest : public GameWithScripts {
protected:
    // The server redirects to these two files, so they hold its answers: the number 100000 counts
    // as a yes, and another code as a no.
    ThirdPayTest() : GameWithScripts({}) {
        Begin();
        Files::Write(Content.Folder + "/yes", R"({"code": 100000})");
        Files::Write(Content.Folder + "/no", R"({"code": "7"})");
    }
};

TEST_F(ThirdPayTest, IsUpToThePaymentServiceAtEachLogin) {
    ServerProcess server({Content.Folder});
    const std::string switches = Folders::Persistent() + "/debug.json";
    // The rows run in this order on the same SDKManager. The no in the second row follows a yes,
    // so a flag that was merely left alone would be noticed.
    const struct {
        const char *Switches, *Service;
        bool IsAsked, Result;
    } cases[] = {
        {R"({"yompnovapay": 1})", "/pay?redirect=/yes", true, true},
        {R"({"yompnovapay": 1})", "/pay?redirect=/no", true, false},
        {R"({"yompnovapay": 1})", "/pay?redirect=/yes", true, true},
        {R"({"yompnovapay": 1})", "/pay?status=500", true, false},
        {R"({"yompnovapay": 1})", "", false, false},
        {"{}", "/pay?redirect=/yes", false, false},
    };
    for (const auto& one : cases) {
        Files::Write(switches, one.Switches);
        // The switches have to be loaded before the login, which decides by them whether to ask.
        ASSERT_TRUE(DebugConfig::Instance().Load(switches));
        SDKManager::platformConfig.SetData("extra_params", *one.Service ? server.Address() + one.Service : "");
        SDKManager::Instance().OnSDKLoginGame("7", "Ann", "token");
        EXPECT_FALSE(SDKManager::SupportThirdPay) << "what held for the last account doesn't hold for this one";
        Loop.Run(20);
        EXPECT_EQ(SDKManager::SupportThirdPay, one.Result) << one.Switches << one.Service;
        // The fifth row expects no request after four rows that made one, so this relies on Asked
        // handing out only what is new.
        EXPECT_EQ(!server.Asked().empty(), one.IsAsked) << one.Switches << one.Service;
    }
}

TEST_F(ThirdPayTest, AnAnswerForTheLastAccountThatComesLateSaysNothingOfThisOne) {
    ServerProcess server({Content.Folder});
    // The yes is asked for first but delayed, and both requests are under way before a frame runs.
    // The flag must stay false even if the yes arrives last.
    for (const std::string answer : {"/pay?redirect=/yes&delay=3", "/pay?redirect=/no"}) {
        SDKManager::platformConfig.SetData("extra_params", server.Address() + answer);
        SDKManager::Instance().CheckIsSupportThirdPay("7");
    }
    Loop.Run(20);
    EXPECT_FALSE(SDKManager::SupportThirdPay);
}

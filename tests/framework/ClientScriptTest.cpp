/*
 * Runs short scripts against the client's settings, constants and daily flags and compares the
 * text they return. Values set from a script must be seen by later reads, and stored flags must
 * follow the date of the wall clock, which the test sets itself.
 */
#include "engine/device/Preferences.h"
#include "engine/frame/WallClock.h"
#include "engine/pack/Resources.h"
#include "tests/pack/PackedContent.h"
#include "tests/script/ScriptFixture.h"

namespace {

class ClientScriptTest : public ScriptFixture {};

TEST_F(ClientScriptTest, ChannelsFollowTheSuffixAndConstantsAreWhatScriptsWereToldEver) {
    // A suffix of 3 turns 50000 into 50300 for goods, while Channel itself stays as it is.
    EXPECT_EQ(Run("Client.groupSuffix = 3 return Client.Channel .. ' ' .. Client.ChannelToGetGoodsId"), "50000 50300");
    EXPECT_EQ(Run("AppConst = VantorFramework.AppConst "
                  "return AppConst.LuaBundleMode .. AppConst.LuaByteMode .. AppConst.DebugMode .. AppConst.Offline"),
              "0102");
    EXPECT_EQ(Run("Client.LoginUrls = {'a', 'b'} return Client.LoginUrls.Count"), "2");
    EXPECT_EQ(Run("local before = Client.ZoneName Client.ZoneName = 'Cloud' return before == nil and Client.ZoneName"), "Cloud");
    // Constants can't be assigned: the script fails with an error that names the field.
    EXPECT_THAT(Run("AppConst.AppName = 'x'"), testing::HasSubstr("AppName"));
}

TEST_F(ClientScriptTest, SettingsOfTheBuildAreOneObjectForAll) {
    const PackedContent content({{"resources/ClientConfig.lua", "return ClientConfig {Sdkid = 5, Languages = {'German'}}"}});
    Resources::Open(content.Out());
    // The changes are made through one read of Client_Config and printed through another, so both
    // must give the same object.
    EXPECT_EQ(Run("local config = Client.Client_Config config.LogoText = 'Omni' config.LoadingGroupID = Client.sdkid "
                  "return config.Languages[0] .. ' ' .. tostring(Client.Client_Config)"),
              "German ver[1.0.0.1],url[],tdappid[],sdkid[5],gameid[default],LoadingGroupID[5],LogoID[0],LogoType[0],LogoText[Omni]");
}

TEST_F(ClientScriptTest, AFlagLastsUntilMidnight) {
    WallClock::StartAt("2024-03-09T23:59:00");
    EXPECT_EQ(Run("return DailyFlag.HasFlag('seen')"), "False");
    EXPECT_EQ(Run("DailyFlag.SetFlag('seen') return DailyFlag.HasFlag('seen')"), "True");
    EXPECT_EQ(Preferences::GetText("seen"), "2024-03-09");
    // From 23:59:00 there are 60 seconds left until midnight.
    EXPECT_EQ(Run("return math.ceil(DailyFlag.ZeroClickRemained)"), "60");
    EXPECT_EQ(Run("return DailyFlag.BeginTime.Year"), "1970");
    WallClock::StartAt("2024-03-10T00:00:00");
    EXPECT_EQ(Run("return DailyFlag.HasFlag('seen')"), "False");
    // A stored date that doesn't exist counts as no flag instead of raising an error.
    Preferences::SetText("seen", "2024-02-31");
    EXPECT_EQ(Run("return DailyFlag.HasFlag('seen')"), "False");
}

}  // namespace

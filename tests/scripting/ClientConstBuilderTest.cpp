/*
 * Loads small debug settings and checks the Lua constants that are built from them, both with
 * nothing switched on and with several flags set.
 */
#include "client/scripting/ClientConstBuilder.h"

#include "client/config/DebugConfig.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"

#include <gmock/gmock.h>

#include <algorithm>

using testing::AllOf;
using testing::HasSubstr;

TEST(ClientConstBuilder, TellsScriptsWhatTheServersHaveSwitchedOn) {
    // Goes through the shared DebugConfig, so each call replaces what the previous one loaded
    // before the text is built.
    const auto flags = [](const std::string& debug) {
        const std::string file = Folders::Persistent() + "/debug.json";
        Files::Write(file, debug);
        EXPECT_TRUE(DebugConfig::Instance().Load(file));
        return ClientConstBuilder::SetClientConst();
    };
    const std::string plain = flags("{}");
    EXPECT_EQ(std::ranges::count(plain, '\n'), 13);
    EXPECT_THAT(plain, AllOf(testing::StartsWith("MODULE_GAMECLIENT = true\n"), HasSubstr("\nGM_GAMECLIENT = false\n"),
                             testing::EndsWith("\nVERSION_2_0_1_OR_NEWER = true\n")));
    // Values that merely look like consent, such as 2, "true" or "yes", must give the same text as
    // no settings.
    for (const char* off : {R"({"gm_view_flag": 2, "internalpay": "true"})",
                            R"({"gm_view_flag": "yes", "internalpay": null, "yomp_giftcenter_activity": null})"})
        EXPECT_EQ(flags(off), plain) << off;
    // Both 1 and "1" switch a flag on. The line breaks around the names check whole lines and
    // their order.
    EXPECT_THAT(flags(R"({"gm_view_flag": 1, "internalpay": "1", "yomp_giftcenter_activity": 1})"),
                AllOf(HasSubstr("\nGM_GAMECLIENT = true\nINTERNAL_PAY = true\nGAMECLIENT_OVERSEA = true\n"),
                      HasSubstr("\nGAMECENTER_NEWCLIENTMARK = true\nGAMECENTER_OPEN = true\nGAMECLIENT_WINDOWS = false\n")));
}

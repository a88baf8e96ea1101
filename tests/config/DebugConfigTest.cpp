#include "client/config/DebugConfig.h"

#include "client/config/LanguageMgr.h"
#include "client/framework/Client.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/pack/Resources.h"
#include "tests/pack/PackedContent.h"
#include "tests/script/ScriptFixture.h"

using testing::HasSubstr;

namespace {

class DebugSwitches : public ScriptFixture {
protected:
    DebugSwitches() { EXPECT_TRUE(Resources::Open(Content.Out())) << Content.Messages; }

    std::string Load(const std::string& json) {
        Files::MakeFolder(Folders::Downloads());
        Files::Write(File, json);
        return Run("return DebugConfig.Instance:Load('" + File + "')");
    }
    std::string Get(const std::string& getter) { return Run("return DebugConfig.Instance:" + getter + "()"); }

    const PackedContent Content{
        {{"resources/ClientConfig.lua", R"(return ClientConfig {BattleReplayIP = "http://replays", BattleErrorUploadIP = "errors"})"}}};
    const std::string File = Folders::Downloads() + "/debug.json";
};

}  // namespace

TEST_F(DebugSwitches, HaveAnAnswerForEveryValue) {
    const struct {
        const char *Key, *Getter, *Missing;
        std::vector<std::pair<const char*, const char*>> Answers;  // JSON value and result; after "...": a part of the error
    } cases[] = {
        {"config_type", "GetConfigType", "", {{R"("cn")", "cn"}, {"null", ""}, {"1", "...not a text"}}},
        {"default_ui_config_type", "GetDefaultUIConfigType", "", {{R"("x")", "x"}}},
        {"login_scene_type",
         "LoginSceneType",
         "1",
         {{"2", "2"},
          {"2.5", "2"},
          {"3.5", "4"},
          {"true", "1"},
          {R"(" 7 ")", "7"},
          {"null", "0"},
          {R"("x")", "...no integer"},
          {"3000000000", "...too large"},
          {"[]", "...this kind"}}},
        {"show_login_scene_2dbg",
         "ShowLoginScene2DBG",
         "False",
         {{"1", "True"}, {R"("1")", "True"}, {"true", "False"}, {"1.5", "False"}, {"null", "...is null"}}},
        {"has_language_type", "HasLanguageType", "True", {{"0", "False"}, {R"("0")", "False"}, {"2", "True"}}},
        {"gm_view_flag", "GMViewFlag", "0", {{"1", "1"}}},
        {"log_view_flag", "LogViewFlag", "0", {{"2", "2"}}},
        {"pay_debug_flag", "PayDebugFlag", "False", {{"true", "True"}, {R"("1")", "True"}, {"2", "False"}, {R"("yes")", "...no integer"}}},
        {"pay_debug_flag_value", "GetPayDebugValue", "1", {{"0.5", "0.5"}, {"1.0", "1"}, {"true", "True"}, {"null", "...is null"}}},
        {"internalpay", "IsOpenInternalPay", "False", {{"1", "True"}, {R"("x")", "False"}}},
        {"yompnovapay", "IsThirdPayOpen", "False", {{"1", "True"}}},
        {"yomp_web_activity", "IsWebActivityOpen", "False", {{"1", "True"}}},
        {"yomp_giftcenter_activity", "IsGiftCenterActivityOpen", "False", {{"1", "True"}}},
        {"brisk_pay_open_level", "GetBriskPayOpenLevel", "2147483647", {{"30", "30"}, {R"("x")", "0"}}},
        {"cw_requesturl", "GetCWRequestUrl", "", {{R"("http://a")", "http://a"}}},
        {"battle_replay_ip", "BattleReplayIP", "http://replays", {{R"("http://b")", "http://b"}}},
        {"battle_error_upload_ip", "BattleErrorUploadIP", "errors", {{R"("c")", "c"}}},
        {"Res_loading_show_img_type", "IsResLoadingShow", "False", {{"1", "True"}}},
        {"Res_loading_show_next_img_time", "GetResLoadingShowNextImgTime", "4", {{"9", "9"}}},
    };
    for (const auto& [key, getter, missing, answers] : cases) {
        EXPECT_EQ(Load("{}"), "True");
        EXPECT_EQ(Get(getter), missing) << getter;
        for (const auto& [json, answer] : answers) {
            Load("{\"" + std::string(key) + "\": " + json + "}");
            if (std::string_view(answer).starts_with("..."))
                EXPECT_THAT(Get(getter), HasSubstr(answer + 3)) << getter << " " << json;
            else
                EXPECT_EQ(Get(getter), answer) << getter << " " << json;
        }
    }
    EXPECT_EQ(Run("return DebugConfig.New():GetResLoadingShowNextImgTime()"), "4") << "has values of its own";
    const std::string buttons =
        "local is, kind, one, two = DebugConfig.Instance:GetResLoadingShowBtnState() "
        "return table.concat({tostring(is), kind, one, two}, ' ')";
    EXPECT_EQ(Run(buttons), "false 0  ");
    Load(R"({"Res_loading_show_button_type": 2, "Res_loading_show_button_url_2": "b"})");
    EXPECT_EQ(Run(buttons), "true 2  b");
}

TEST_F(DebugSwitches, TakeEffectWhenTheyAreRead) {
    EXPECT_EQ(Load(R"({"config_type": "ios_SP", "languages": []})"), "True");
    EXPECT_FALSE(Client::IsIOSSPMode);
    EXPECT_EQ(Load(R"({"config_type": "my_ios_sp_1", "languages": "en"})"), "False") << "the languages are no list";
    EXPECT_TRUE(Client::IsIOSSPMode) << "but what stood before them counts";
    EXPECT_EQ(Get("GetConfigType"), "my_ios_sp_1");
    Files::Delete(File);
    for (const char* missing : {"", "no JSON", "[1]"}) {
        EXPECT_EQ(*missing ? Load(missing) : Run("return DebugConfig.Instance:Load('" + File + "')"), "True") << missing;
        EXPECT_EQ(Get("GetConfigType"), "");
    }

    const std::string own =
        "\"sdk_id\": " + std::to_string(Client::sdkid()) + ", \"channel_id\": \"" + std::to_string(Client::Channel()) + "\"";
    EXPECT_EQ(Get("GetPayCallbackUrl"), "");
    EXPECT_EQ(Load(R"({"channels": {}})"), "True");
    EXPECT_THAT(Get("GetPayCallbackUrl"), HasSubstr("channels"));
    Load(R"({"channels": [{"sdk_id": -7, "channel_id": 1, "pay_callback_url": "x"}, {"pay_callback_url": "y"}]})");
    EXPECT_EQ(Get("GetPayCallbackUrl"), "");
    Load("{\"channels\": [{" + own + ", \"pay_callback_url\": \"a\"}, {" + own +
         ", \"pay_callback_url\": \"b\"}, 5, {\"sdk_id\": \"tw\"}]}");
    EXPECT_EQ(Get("GetPayCallbackUrl"), "b");
    Load("{}");
    EXPECT_EQ(Get("GetPayCallbackUrl"), "b") << "it stays for good";
}

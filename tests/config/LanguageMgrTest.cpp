#include "client/config/LanguageMgr.h"
#include "client/config/StringConst.h"
#include "engine/device/Device.h"
#include "engine/pack/Resources.h"
#include "tests/Logged.h"
#include "tests/pack/PackedContent.h"
#include "tests/script/ScriptFixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

void SetDevice(const std::string& language) {
    DeviceProfile profile;
    profile.Language = language;
    Device::SetProfile(profile);
}

// Opens packs with the settings of a build that supports these languages.
struct Build {
    explicit Build(const std::string& languages)
        : Content({{"resources/ClientConfig.lua", "return ClientConfig {Languages = {" + languages + "}}"}}) {
        EXPECT_TRUE(Resources::Open(Content.Out())) << Content.Messages;
    }
    PackedContent Content;
};

TEST(LanguageMgr, SpeaksTheDevicesLanguageWhereItCan) {
    Logged errors(Log::Level::Warning);
    SetDevice("Korean");
    const Build build("'French', 'English'");
    LanguageMgr& languages = LanguageMgr::Instance();
    // The build doesn't support Korean, the device's language, and the game doesn't know French, the build's first one.
    // So the first of all languages that the game knows is taken, even though the build doesn't support it.
    EXPECT_EQ(languages.LanguageName(), "Chinese");
    EXPECT_THAT(errors.Take(), ElementsAre("error: 【Language】配置了不支持的语言：French"));

    const struct {
        const char* Device;
        std::vector<std::string> Supported;
        const char* Variant;
    } cases[] = {
        {"German", {"Thai", "German"}, "de"},   // the current language isn't supported: the device's replaces it
        {"Thai", {"Thai", "German"}, "de"},     // the current language is supported: it stays
        {"French", {"Thai", "English"}, "de"},  // neither is supported: the current language stays
        {"ChineseSimplified", {"English", "Chinese"}, "cn"},
        {"English", {}, "cn"},
        {"English", {"English"}, "en"},
    };
    for (const auto& [device, supported, variant] : cases) {
        SetDevice(device);
        languages.SetSupport(supported, false);
        EXPECT_EQ(languages.Variant(), variant) << device;
    }

    languages.SetSavedLanguage("English");
    languages.SetSavedLanguage("Thai");
    EXPECT_EQ(languages.Variant(), "th");
    EXPECT_THAT(errors.Take(), IsEmpty());
    languages.SetSavedLanguage("thai");
    languages.SetSavedLanguage(std::nullopt);
    EXPECT_EQ(languages.Variant(), "th");
    EXPECT_THAT(errors.Take(), ElementsAre("error: 找不到有效的语言配置：thai", "error: 找不到有效的语言配置："));
}

class LanguageScriptTest : public ScriptFixture {};

TEST_F(LanguageScriptTest, ScriptsOfferTheLanguagesThatTheBuildSupports) {
    const Build build("'English', 'Korean'");
    EXPECT_EQ(Run("return LanguageMgr.Instance.SupportList[1].Display"), "한국어");
    EXPECT_EQ(Run("return LanguageMgr.Instance:IsSupport(DeviceLanguage.Korean)"), "1");
    EXPECT_EQ(Run("return LanguageMgr.Instance:IsSupport(DeviceLanguage.Thai)"), "-1");
    EXPECT_EQ(Run("return LanguageMgr.Instance:FindVariant('ChineseSimplified', true)"), "cn");
    EXPECT_EQ(Run("return LanguageMgr.Instance:FindVariant('english', false) == nil"), "True");
    EXPECT_EQ(Run("LanguageMgr.Instance:SetSavedLanguage('Korean') return LanguageMgr.Instance.LanguageName"), "Korean");
    EXPECT_EQ(Run("LanguageMgr.Instance:SetSupport(nil, true) return LanguageMgr.Instance.SupportList.Count"), "2");
    EXPECT_EQ(Run("LanguageMgr.Instance:SetSupport({'Thai'}, true) return LanguageMgr.Instance.Variant"), "th");
    EXPECT_EQ(Run("local codes = {} local unused = LanguageMgr.Instance:GetUnusedVariant('Chinese') "
                  "for i = 0, unused.Count - 1 do codes[i + 1] = unused[i] end return table.concat(codes, ' ')"),
              "tw en de kr th");
    EXPECT_THAT(Run("LanguageMgr.Instance:GetUnusedVariant('French')"), testing::HasSubstr("French"));
    EXPECT_EQ(Run("local row = LanguageMgr.Config.New() row.Variant = 'fr' return row.VariantName .. row.LanguageName"), "frUnknown");
}

TEST(StringConst, SaysEveryMessageInTheCurrentLanguage) {
    const Build build("'English'");
    LanguageMgr& languages = LanguageMgr::Instance();
    const auto text = [](int id) { return StringConst::GetText(id).value_or("none"); };
    EXPECT_EQ(text(BootTextId::OtherDownloads), "Other\nDownloads");
    for (const int id : {100, 112, 200, 211, 300, 305})
        EXPECT_EQ(text(id), "none");
    const std::pair<const char*, const char*> cases[] = {
        {"Chinese", "确定"}, {"ChineseTraditional", "確定"}, {"German", "Bestätigen"}, {"Korean", "확인"}, {"Thai", "ยืนยัน"}};
    for (const auto& [language, confirm] : cases) {
        languages.SetSavedLanguage(language);
        EXPECT_EQ(text(BootTextId::Confirm), confirm);
    }

    // The program's messages have no French texts: GetText returns the English ones.
    languages.SupportList()[0]->Variant = "fr";
    languages.SetSavedLanguage("English");
    Logged warnings(Log::Level::Warning);
    EXPECT_EQ(text(BootTextId::Connecting), "Connecting...");
    EXPECT_THAT(warnings.Take(), ElementsAre("warning: 找不到语言配置：fr"));
}

}  // namespace

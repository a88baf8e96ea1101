/*
 * Checks how the settings of an installed package are layered. The build's ClientConfig.lua comes
 * first, PkgCustomCfg.json replaces its values, and extra.json has the last word. The fixture
 * packs a small build, Start writes the two files and fetches the manager, and the tests read the
 * merged result through Client and the manager's own accessors. The files have to be written
 * before the manager is first fetched. Pictures are loaded later, when a screen asks for them.
 */
#include "client/config/package/PackageCustomCfgMgr.h"

#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/draw/Texture2D.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Image.h"
#include "tests/FreshProcess.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

// An installed program. Start adds two settings files to its package, leaves out those whose text is empty, and reads them.
class Package : public testing::Test {
protected:
    // Points the folder of the package and Resources at the same output, so that settings,
    // resources and loose files come from one place.
    Package() {
        Folders::SetPackaged(m_Content.Out());
        Resources::Open(m_Content.Out());
    }
    PackageCustomCfgMgr& Start(const std::string& custom, const std::string& extra) {
        for (const auto& [name, text] : {std::pair("PkgCustomCfg.json", custom), std::pair("extra.json", extra)})
            if (!text.empty())
                Files::Write(m_Content.Out() + "/" + name, text);
        return PackageCustomCfgMgr::GetInst();
    }

    // Declared before the content, so it already listens while that is packed.
    Logged Log;

private:
    PackedContent m_Content{
        {{"resources/ClientConfig.lua", R"(return ClientConfig {FileServerUrl = "http://build/", Sdkid = 5, LogoID = 3})"},
         {"note.txt", "as it is"}}};
};

}  // namespace

TEST_F(Package, ItsOwnSettingsWinOverThoseOfTheBuild) {
    // The address and the SDK number stand in both files, and those of extra.json win: the address
    // is trimmed and the text "42" becomes a number. The logo "12" is a number, so it becomes the
    // LogoID and leaves the name of the picture empty.
    const PackageCustomCfgMgr& manager = Start(
        R"({"urls": "http://package/;http://second/", "sdkid": 7, "tdappid": "td", "LoadingGroupId": 4, "splashType": 2,
            "splashShowTime": 0.5, "splashCopyRight": "Omni", "reviewLoadingImg": "Review.png", "loginLogoImg": "12"})",
        R"({"FileServerUrl": "  http://extra/ ", "SdkId": "42", "AccountServiceBaseUrl": " https://accounts", "other": []})");
    const ClientConfig& client = Client::Client_Config();
    EXPECT_EQ(client.ToString(),
              "ver[1.0.0.1],url[http://extra/],tdappid[td],sdkid[42],gameid[default],LoadingGroupID[4],"
              "LogoID[12],LogoType[2],LogoText[Omni]");
    EXPECT_EQ(Client::Client_Config().AccountServiceBaseUrl, "https://accounts");
    EXPECT_EQ(manager.SplashShowTime(), 0.5f);
    EXPECT_EQ(manager.ReviewLoadingImgName(), "Review.png");
    EXPECT_EQ(manager.LoginLogoImgName, "");
    EXPECT_THAT(Log.Lines, Contains("info: Set Client_Config.FileServerUrl:[http://extra/]"));
    EXPECT_THAT(Log.Lines, Contains("info: Set SdkidFromSPath:Url[42]"));
}

TEST_F(Package, WithoutFilesTheBuildsSettingsStay) {
    PackageCustomCfgMgr& manager = Start("", "");
    // Missing files are logged, one line for each, and don't stop the start.
    EXPECT_THAT(Log.Take(), ElementsAre(StartsWith("error: LoadConfig error,can't load PkgCustomCfgFileName form PkgCustomCfg.json,"
                                                   "加载包体配置失败，路径：" +
                                                   Folders::Packaged() + "/PkgCustomCfg.json，错误：404"),
                                        StartsWith("error: ReadExtraJson error,can't load extra file form extra.json,")));
    EXPECT_EQ(Client::FileServerUrl(), "http://build/");
    EXPECT_EQ(Client::LogoID(), 3);
    // The default time, as no file sets one.
    EXPECT_EQ(manager.SplashShowTime(), 1);
    EXPECT_FALSE(manager.SetLoginLogoImage(nullptr));
    EXPECT_EQ(Files::ReadText(Folders::Packaged() + "/note.txt"), "as it is") << "files in no folder come along unchanged";
}

TEST_F(Package, OddValuesAreTakenForWhatTheyMean) {
    // A readable PkgCustomCfg.json replaces the build's values even where it is silent: with "{}"
    // the address is empty and both numbers are 0. If it is null, broken or has a list for urls,
    // the build's values stay. A null in extra.json leaves the 7 from the first file, and the text
    // "x" gives 0. In loginLogoImg, " -1 " is a number, while Logo.png is the name of a picture.
    const struct {
        const char *Custom, *Extra, *Url;
        int SdkId, Logo;
        const char* LogoImage;
    } cases[] = {
        {"{}", "{}", "", 0, 0, ""},
        {R"({"loginLogoImg": "Logo.png"})", R"({"FileServerUrl": "HTTP://extra/", "SdkId": "x"})", "", 0, 0, "Logo.png"},
        {R"({"loginLogoImg": "", "sdkid": 7})", R"({"FileServerUrl": null, "SdkId": null})", "", 7, 0, ""},
        {R"({"loginLogoImg": " -1 ", "sdkid": 7})", "null", "", 7, -1, ""},
        {"null", R"({"SdkId": 42})", "http://build/", 42, 3, ""},
        {"{", "[]", "http://build/", 5, 3, ""},
        {R"({"urls": ["http://one/", "http://two/"]})", "{}", "http://build/", 5, 3, ""},
    };
    // The manager is a single instance that keeps what it has read, so each row needs a process of
    // its own.
    for (const auto& [custom, extra, url, sdkId, logo, logoImage] : cases)
        InFreshProcess([&] {
            EXPECT_EQ(Start(custom, extra).LoginLogoImgName, logoImage) << custom;
            EXPECT_EQ(Client::FileServerUrl(), url) << custom << extra;
            EXPECT_EQ(Client::sdkid(), sdkId) << custom << extra;
            EXPECT_EQ(Client::LogoID(), logo) << custom;
        });
}

TEST_F(Package, PicturesReplaceThoseOfTheScreens) {
    FrameLoop loop;
    // The picture is written to the folder of the package, where the manager looks up the names
    // from the settings.
    Files::Write(Folders::Packaged() + "/Logo.png", Texture2D(20, 10).EncodeToPng());
    PackageCustomCfgMgr& manager = Start(R"({"loginLogoImg": "Logo.png", "reviewLoadingImg": "None.png"})", "{}");
    Image* const image = SceneObject::Create("Logo")->AddComponent<Image>();
    EXPECT_TRUE(manager.SetLoginLogoImage(image));
    EXPECT_EQ(image->OverrideSprite()->PixelRect().Size(), Vector2(20, 10));
    // Clears what the start and the first picture logged, so that the missing picture's line
    // stands alone.
    Log.Take();
    EXPECT_FALSE(manager.SetReviewSetupLoadingImage(image));
    EXPECT_THAT(Log.Take(), ElementsAre("error: SetImageSprite  error,can't load LoadBundleTexture form None.png"));
    // The file exists but can't be decoded. The call reports failure, and the image keeps the
    // earlier sprite of 20 x 10.
    manager.LoginLogoImgName = "note.txt";
    EXPECT_FALSE(manager.SetLoginLogoImage(image)) << "it is no picture";
    EXPECT_EQ(image->OverrideSprite()->PixelRect().Size(), Vector2(20, 10));
    // Watches the old sprite without relying on a plain pointer, which would dangle after the
    // sprite is destroyed.
    const Ref<Sprite> first = image->OverrideSprite();
    Files::Write(Folders::Packaged() + "/Other.png", Texture2D(1, 1).EncodeToPng());
    manager.LoginLogoImgName = "Other.png";
    EXPECT_TRUE(manager.SetLoginLogoImage(image));
    EXPECT_EQ(image->OverrideSprite()->PixelRect().Size(), Vector2(1, 1));
    // The replaced sprite is gone once a frame has run. Without its removal, every change of
    // picture would leave one behind.
    loop.Run();
    EXPECT_FALSE(first);
}

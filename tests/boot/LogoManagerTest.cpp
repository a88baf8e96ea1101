/*
 * Checks the first scene of the client: it shows a logo for a set time, switches on the object
 * that does the update, and brings back the stored language and graphics. The fixture packs a
 * small scene and a logo panel, and Enter loads that scene and runs one frame. After that, the
 * tests count frames of 0.1 against the splashShowTime of 0.5.
 */
#include "client/boot/LogoManager.h"
#include "client/config/LanguageMgr.h"
#include "client/login/screens/UI_Logo_Panel.h"
#include "engine/device/Folders.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Resources.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

namespace {

class LogoManagerTest : public testing::Test {
protected:
    LogoManagerTest() {
        Folders::SetPackaged(Content.Out());
        EXPECT_TRUE(Resources::Open(Content.Out())) << Content.Messages;
    }

    void Enter() {
        Scenes::Replace(LogoManager::FirstScene);
        Loop.Run();
    }
    // The scene holds "Update" switched off, and Find doesn't return it in that state. It is found
    // once LogoManager has switched it on.
    static bool IsUpdating() { return SceneObject::Find("Update") != nullptr; }

    FrameLoop Loop{0.1};
    PackedContent Content{
        {{"PkgCustomCfg.json", R"({"splashShowTime": 0.5, "splashType": 2})"},
         {"extra.json", "{}"},
         {"resources/ClientConfig.lua", "return ClientConfig {}"},
         {"resources/Scenes_Launcher.lua",
          "return {Object 'Launcher' {LogoManager {m_ResourceUpdate = 'Update'}}, Object 'Update' {Active = false}}"},
         {"resources/UIPrefab/UI_Logo_Panel.lua", R"(return Object "Logo" {
                                UI_Logo_Panel {m_NodeType1 = "One", m_NodeType2 = "Two", m_TextInfoB = "Text"},
                                Object "One", Object "Two", Object "Text" {Text}, Object "Black",
                            })"}}};
};

TEST_F(LogoManagerTest, ShowsTheLogoOnceAndThenUpdates) {
    Logged errors(Log::Level::Warning);
    Enter();
    EXPECT_TRUE(SceneObject::Find("UI_Logo_Panel"));
    // The panel's object is there after the first frame, but its instance is known only from the
    // next one.
    EXPECT_FALSE(UI_Logo_Panel::GetInst());
    Loop.Run();
    UI_Logo_Panel* const logo = UI_Logo_Panel::GetInst();
    ASSERT_TRUE(logo);
    EXPECT_TRUE(SceneObject::Find("Black"));
    for (const char* hidden : {"One", "Two", "Text"})
        EXPECT_FALSE(SceneObject::Find(hidden)) << hidden;
    // Five frames have run by the end of this, and the logo's time isn't up yet. After three more,
    // 0.8 seconds in all, it must be.
    Loop.Run(3);
    EXPECT_FALSE(IsUpdating());
    Loop.Run(3);
    EXPECT_TRUE(IsUpdating());
    // The logo stays when the update begins, until something closes it.
    EXPECT_EQ(UI_Logo_Panel::GetInst(), logo);
    logo->CloseUI();
    Loop.Run();
    EXPECT_FALSE(UI_Logo_Panel::GetInst());

    Enter();  // back to it
    EXPECT_TRUE(IsUpdating());
    EXPECT_FALSE(SceneObject::Find("UI_Logo_Panel"));
    EXPECT_THAT(errors.Take(), testing::IsEmpty());
}

TEST_F(LogoManagerTest, BringsBackLanguageAndGraphicsAndStartsWhateverIsStored) {
    // The stored text is JSON within a JSON string, hence the escaped quotes. A level that is no
    // number gives the same width as level 3, and doesn't spoil the language beside it. Text that
    // can't be read at all leads to Korean and the full width of 1334.
    const struct {
        const char* Stored;
        const char* Language;
        int ScreenWidth;
    } cases[] = {
        {R"("{\"LanguageType\":\"German\",\"GraphicLevel\":3}")", "German", 1041},
        {R"("{\"LanguageType\":\"Thai\",\"GraphicLevel\":\"low\"}")", "Thai", 1041},
        {R"("{\"LanguageType\":\"Korean\"}")", "Korean", 1334},
        {R"("{")", "Korean", 1334},
        {"7", "Korean", 1334},
        {"", "Korean", 1334},
    };
    for (const auto& [stored, language, width] : cases) {
        Preferences::SetText("GameSetting", stored);
        Enter();
        EXPECT_EQ(LanguageMgr::Instance().LanguageName(), language) << stored;
        EXPECT_EQ(Screen::Width(), width) << stored;
        Loop.Run(8);
        EXPECT_TRUE(IsUpdating()) << stored;
    }
}

TEST_F(LogoManagerTest, StartsWithoutALogoToo) {
    Content.Remove("resources/UIPrefab/UI_Logo_Panel.lua");
    ASSERT_TRUE(Content.Pack());
    // The content is opened anew after packing, so that the panel is really missing. The update
    // then has to begin within the same nine frames as with a logo.
    ASSERT_TRUE(Resources::Open(Content.Out()));
    Enter();
    Loop.Run(8);
    EXPECT_TRUE(IsUpdating());
}

}  // namespace

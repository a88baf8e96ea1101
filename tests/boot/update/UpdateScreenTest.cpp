/*
 * Checks the panel that is shown while resources are updated: the pictures it cycles through, the
 * lines and the bar that go with each state, and the link buttons. The fixture packs a small set
 * of files, opens the pack, creates the panel from its prefab and runs one frame. The tests then
 * call the panel's methods, press its buttons and read the result from the scene objects, with
 * Loop deciding how much time has passed.
 */
#include "client/boot/update/UI_ResUpdate_Panel_Update.h"

#include "client/scripting/UtilityHelp.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/controls/Button.h"
#include "engine/device/Folders.h"
#include "engine/device/OpenAddress.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Resources.h"
#include "engine/picture/Picture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "tests/boot/StartScreens.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using enum UIResUpdateStateEnum;

namespace {

class UpdateScreen : public testing::Test {
protected:
    UpdateScreen() {
        // The pack has to be open before the panel is created from it. The callback fills Screen,
        // which the tests use without a check. EXPECT stands here because googletest's ASSERT
        // macros can't be used in a constructor.
        Folders::SetPackaged(Content.Out());
        EXPECT_TRUE(Resources::Open(Content.Out())) << Content.Messages;
        PanelManager::CreatePanel(
            "UIPrefab/UI_ResUpdate_Panel", [this](SceneObject* panel) { Screen = panel->GetComponent<UI_ResUpdate_Panel_Update>(); }, true);
        Loop.Run();
    }

    static std::map<std::string, std::string> Files() {
        auto files = StartScreens();
        files["resources/ClientConfig.lua"] = "return ClientConfig {}";
        const Color32 pixel;
        // The names try out how pictures are put in order: the test expects b_x and f_2_hd
        // nowhere, and c_0 just as the first picture.
        for (const char* name : {"a_2", "b_x", "c_0", "d_1", "e_30", "f_2_hd", "7"})
            files["resources/LoadingImg/" + std::string(name) + ".png"] = Picture::EncodePng(1, 1, {&pixel, 1});
        return files;
    }

    static SceneObject& Find(const char* name) {
        return *UtilityHelp::FindObjectInChildren(&SceneObject::Find("UI_ResUpdate_Panel")->GetTransform(), name);
    }
    static std::string TextOf(const char* name) { return Find(name).GetComponent<Text>()->GetText(); }
    static void Press(const char* name) { Find(name).GetComponent<Button>()->OnClick(); }
    static std::string Shown() { return Find("Picture").GetComponent<Image>()->GetSprite()->Name(); }

    FrameLoop Loop{0.5};
    PackedContent Content{Files()};
    Ref<UI_ResUpdate_Panel_Update> Screen;
};

}  // namespace

TEST_F(UpdateScreen, ChangesItsPicturesByTheirNumbers) {
    // An interval of 4 needs nine frames of 0.5. Eight make exactly 4.0, which isn't enough, as
    // the check after the tap shows. Four pictures take turns, so the fifth look finds d_1 again.
    Screen->SetLoadingImageState(0, "", "", 4);
    Screen->StartPlayLoadingImage(false);
    std::vector<std::string> shown;
    for (int i = 0; i < 5; ++i) {
        Loop.Run(9);
        shown.push_back(Shown());
    }
    EXPECT_THAT(shown, ElementsAre("d_1", "7", "a_2", "e_30", "d_1"));
    Press("Picture");
    EXPECT_EQ(Shown(), "7");
    Loop.Run(8);
    EXPECT_EQ(Shown(), "7") << "a tap begins the time anew";

    Screen->PausePlayLoadingImage();
    Loop.Run(20);
    Press("Picture");
    EXPECT_EQ(Shown(), "7");
    Screen->StartPlayLoadingImage(true);
    // One frame is enough: the eight frames after the tap made 4.0, and this one makes 4.5.
    // Counting from zero would give 0.5 and leave 7 in place.
    Loop.Run();
    EXPECT_EQ(Shown(), "a_2") << "the time has run on";
    Screen->ShowFirstLoadingImage();
    EXPECT_EQ(Shown(), "c_0");
}

TEST_F(UpdateScreen, EachStateHasItsLines) {
    const struct {
        UIResUpdateStateEnum State;
        const char* Visible;  // status, speed, file, bar
        const char* Written;  // the texts of status, speed and file; "-": not written
    } cases[] = {
        {ConnectServer, "1001", "A--"}, {FirstRunUnzip, "1011", "A-B"}, {VerifyFiles, "1011", "A-B"},
        {ResTryUpdate, "1001", "A-B"},  {ResUpdating, "1101", "AB-"},   {LoadResource, "1000", "A-B"},
        {ForceUpdate, "0000", "---"},   {CloseServer, "0000", "A-B"},   {None, "0000", "A-B"},
    };
    for (const auto& [state, visible, written] : cases) {
        for (const char* line : {"Status", "Speed", "File"})
            Find(line).GetComponent<Text>()->SetText("-");
        Screen->ChangeState(state);
        // The second text goes to the speed line in ResUpdating, but to the file line in
        // VerifyFiles, for example. LoadResource writes the file line although it is hidden. The
        // third text is expected nowhere.
        Screen->SetText("A", "B", "C");
        std::string nowVisible;
        for (const char* line : {"Status", "Speed", "File", "Bar"})
            nowVisible += Find(line).IsActive() ? "1" : "0";
        EXPECT_EQ(nowVisible, visible) << static_cast<int>(state);
        EXPECT_EQ(TextOf("Status") + TextOf("Speed") + TextOf("File"), written) << static_cast<int>(state);
    }
    // ReviewMode writes its texts into the lines of the state before it.
    Screen->ChangeState(ResUpdating);
    Screen->ChangeState(ReviewMode);
    EXPECT_EQ(TextOf("Status") + "|" + TextOf("Speed"), "Connecting...|");
    EXPECT_TRUE(Find("Status").IsActive());
    EXPECT_FALSE(Find("Bar").IsActive());
    EXPECT_FALSE(Find("Reset").IsActive());
}

TEST_F(UpdateScreen, LinksOpenWebPages) {
    EXPECT_FALSE(Find("Link 1").IsActive());
    Screen->SetShowJumpButton(true);
    EXPECT_FALSE(Find("Link 1").IsActive()) << "the servers want none";
    Screen->SetLoadingImageState(1, "", "https://example.org/new", 0);
    Screen->SetShowJumpButton(true);
    EXPECT_TRUE(Find("Link 2").IsActive());
    Press("Link 1");
    Press("Link 2");
    Screen->SetLoadingImageState(1, "file:///etc/passwd", "", 0);
    // Three presses leave two opened pages, because a file address isn't passed on.
    Press("Link 1");
    EXPECT_THAT(OpenedAddresses(), ElementsAre("https://example.org/1", "https://example.org/new"));
}

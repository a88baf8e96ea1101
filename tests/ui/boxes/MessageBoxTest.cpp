#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "engine/controls/Button.h"
#include "engine/object/Class.h"
#include "engine/pack/Resources.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class MessageBoxTest : public testing::Test {
protected:
    static auto Box() { return UI_MessageBox_Manager::GetInst(); }

    // Shows a box. For the text "A", its buttons note "ok A" or "cancel A". By default, the present box comes back when this one is
    // closed, and nothing happens if there is already a box with this text.
    static void Ask(const std::string& text, bool needUnique = true, bool keepPrevious = true) {
        Box()->ShowMessageBox_OKCancel(
            "Title", text, [=] { See("ok " + text); }, [=] { See("cancel " + text); }, {}, {}, true, "", "No", false, needUnique,
            keepPrevious);
    }

    // Returns the texts that the player sees on the box, in the order of the scene's tree: "A|CONFIRM|No". Empty without a box.
    std::string Shown() {
        Loop.Run();
        std::string texts;
        if (const SceneObject* const panel = SceneObject::Find("UI_MessageBox_Local"))
            for (Component* const text : panel->GetComponentsInChildren(Class<Text>::Info()))
                texts += (texts.empty() ? "" : "|") + static_cast<Text*>(text)->GetText();
        return texts;
    }
    // Clicks the button with this name, if there is an active one. Returns what was noted meanwhile.
    std::vector<std::string> Press(const char* name) {
        Seen();
        if (const SceneObject* const button = SceneObject::Find(name))
            button->GetComponent<Button>()->Click();
        return Happened();
    }

    FrameLoop Loop;
    const PackedContent Content{
        {{"resources/ClientConfig.lua", "return ClientConfig {}"}, {"resources/UIPrefab/UI_MessageBox_Local.lua", R"(
        local function button(name, text) return Object(name) {Image, Button, Object("Label of " .. name) {Text {Text = text}}} end
        return Object "Box" {
            UI_MessageBox_Update {
                btn_bg = "Anywhere", btn_close = "Close", btn_ok = "OK", text_btn_ok = "Label of OK", image_btn_icon_obj = "Icon",
                btn_cancel = "Cancel", text_btn_cancel = "Label of Cancel", text_title_obj = "Title", text_title = "Title",
                text_content = "View/Content",
            },
            Object "Title" {Text},
            Object "View" {RectTransform {SizeDelta = {300, 100}}, ScrollRect {Content = "Content"}, Object "Content" {RectTransform, Text {FontSize = 20}}},
            button "OK" {Object "Icon" {Text {Text = "*"}}}, button "Cancel",
            button("Close", "x"), button("Anywhere", "..."),
        })"}}};
    const bool IsOpen = Resources::Open(Content.Out());
};

TEST_F(MessageBoxTest, CoveredBoxesComeBackAsTheyWere) {
    ASSERT_TRUE(IsOpen) << Content.Messages;
    Ask("A");
    EXPECT_EQ(Shown(), "A|CONFIRM|No");
    Box()->ShowMessageBox_Tips("Tap", [] {
        See("tapped");
        Box()->CloseUI();
    });
    EXPECT_EQ(Shown(), "Tap|...");
    Box()->ShowMessageBox_OK("", "B", [] { See("ok B"); }, "Yes", "No", true, true, true);
    EXPECT_EQ(Shown(), "B|Yes|*");
    EXPECT_THAT(Press("Cancel"), IsEmpty());
    EXPECT_THAT(Press("OK"), ElementsAre("ok B"));
    EXPECT_EQ(Shown(), "B|Yes|*");  // the callback would have to close the box

    Box()->CloseUI();
    EXPECT_EQ(Shown(), "Tap|...");
    EXPECT_THAT(Press("Anywhere"), ElementsAre("tapped"));
    EXPECT_EQ(Shown(), "A|CONFIRM|No");
    EXPECT_THAT(Press("Cancel"), ElementsAre("cancel A"));
    Box()->CloseUI();
    EXPECT_EQ(Shown(), "");
}

TEST_F(MessageBoxTest, OneWhoseOwnerIsGoneClosesItself) {
    ASSERT_TRUE(IsOpen) << Content.Messages;
    Ask("A");
    SceneObject* const owner = SceneObject::Create("Owner");
    Box()->ShowMessageBox_OK("", "B", {owner, [] { See("too late"); }}, "", "", true, true, true);
    Destroy(owner);
    EXPECT_EQ(Shown(), "B|CONFIRM|*");
    EXPECT_THAT(Press("OK"), IsEmpty());
    EXPECT_EQ(Shown(), "A|CONFIRM|No");
}

TEST_F(MessageBoxTest, ATextIsNotAskedTwiceAtATime) {
    ASSERT_TRUE(IsOpen) << Content.Messages;
    Ask("A");
    Ask("A");
    Ask("B");
    Ask("A");
    EXPECT_EQ(Shown(), "B|CONFIRM|No");
    Ask("C", true, false);  // B is gone for good, and may be asked again
    Ask("B");
    EXPECT_EQ(Shown(), "B|CONFIRM|No");
    Ask("B", false);
    for (const char* left : {"B", "C", "A"}) {
        Box()->CloseUI();
        EXPECT_EQ(Shown(), std::string(left) + "|CONFIRM|No");
    }
    Ask("B");
    Box()->ClearAll();
    EXPECT_EQ(Shown(), "");
    Ask("A");
    EXPECT_EQ(Shown(), "A|CONFIRM|No");
    Box()->CloseUI();
    Box()->CloseUI();
    EXPECT_EQ(Shown(), "");
}

TEST_F(MessageBoxTest, ALongTextCanBeScrolledToItsEnd) {
    ASSERT_TRUE(IsOpen) << Content.Messages;
    const auto heightFor = [](const std::string& text) {
        UI_MessageBox_Manager::Tell(text);
        return SceneObject::Find("Content")->GetComponent<Text>()->GetRectTransform().Size().y;
    };
    EXPECT_EQ(heightFor("Short"), 100);
    EXPECT_GT(heightFor("1\n2\n3\n4\n5\n6\n7\n8\n9\n10\n11\n12"), 12 * 20);
}

}  // namespace

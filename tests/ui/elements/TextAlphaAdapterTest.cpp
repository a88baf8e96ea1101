#include "client/ui/elements/TextAlphaAdapter.h"

#include "engine/ui/Text.h"
#include "tests/ui/elements/ElementPanel.h"

using TextAlphaAdapterTest = ElementPanel;

TEST_F(TextAlphaAdapterTest, ColouredWordsFadeWithTheirText) {
    Text* const text = Add<Text>("words");
    text->SetText("<color=#ff8800>a</color>");
    auto* const adapter = text->GetSceneObject().AddComponent<TextAlphaAdapter>();
    Loop.Run(2);
    EXPECT_EQ(text->GetText(), "<color=#ff8800>a</color>") << "nothing has changed since the beginning";
    const struct {
        float Alpha;
        const char *Text, *Shown;
    } cases[] = {
        {1, "<color=#ff8800>a</color><color=#ff8800>b</color>", "<color=#ff8800ff>a</color><color=#ff8800ff>b</color>"},
        {0.5f, "COLOR=#FF8800 is <color=#ff880040>orange</color>", "COLOR=#FF88007f is <color=#ff88007f>orange</color>"},
        {0.05f, "<color=#ff88001>x</color>", "<color=#ff8800c>x</color>"},
        {0.003f, "color=#123456789", "color=#123456009"},
        {0, "<color=#abcdef>ü</color>", "<color=#abcdef00>ü</color>"},
        {7, "<color=#abcdef>ü</color>", "<color=#abcdefff>ü</color>"},
        {0.5f, "<color=red>a</color><color=#fff>b</color>", "<color=red>a</color><color=#fff>b</color>"},
    };
    for (const auto& c : cases) {
        text->SetText("");
        text->SetColor({1, 1, 1, c.Alpha});
        text->SetText(c.Text);
        EXPECT_EQ(text->GetText(), c.Shown);
    }
    text->SetText("<color=#ff8800>a</color>");
    text->SetColor({1, 1, 1, 1});
    EXPECT_EQ(text->GetText(), "<color=#ff8800ff>a</color>");

    // An inactive text doesn't report its changes. Its tags are adapted when it becomes active again.
    text->GetSceneObject().SetActive(false);
    text->SetColor({1, 1, 1, 0});
    EXPECT_EQ(text->GetText(), "<color=#ff8800ff>a</color>");
    text->GetSceneObject().SetActive(true);
    EXPECT_EQ(text->GetText(), "<color=#ff880000>a</color>");
    DestroyNow(adapter);
    Loop.Run();
    text->SetText("<color=#ff8800>a</color>");
    EXPECT_EQ(text->GetText(), "<color=#ff8800>a</color>");
}

TEST_F(TextAlphaAdapterTest, LeavesPlainTextsAlone) {
    Text* const text = Add<Text>("words");
    text->SetRichText(false);
    auto* const adapter = text->GetSceneObject().AddComponent<TextAlphaAdapter>();
    Loop.Run(2);
    text->SetRichText(true);
    text->SetText("color=#ff8800");
    adapter->SetEnabled(false);
    adapter->SetEnabled(true);
    EXPECT_EQ(text->GetText(), "color=#ff8800");
    AddRect("nothing").GetSceneObject().AddComponent<TextAlphaAdapter>();
    Loop.Run(2);
    EXPECT_TRUE(Logged().empty() || Logged().back().Kind < Log::Level::Error);
}

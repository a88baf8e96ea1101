/*
 * Checks a text control by its marks, listeners, measured sizes and vertices, without looking at
 * pixels. A change only marks the text, and UiUpdate::Run makes the mesh, so the tests change
 * something, run the update and then look at Drawn(). TrimmedText overrides both steps and notes
 * them in its log, where their order can be compared.
 */
#include "engine/ui/Text.h"

#include "engine/object/Class.h"
#include "engine/ui/LayoutSource.h"
#include "engine/ui/UiUpdate.h"
#include "engine/ui/VertexBuffer.h"
#include "tests/ui/Screen.h"

using testing::ElementsAre;

namespace {

// Shows "short" in place of its own text. Notes in Log when its vertices are marked dirty and when its mesh is made.
class TrimmedText : public Text {
public:
    std::vector<std::string> Log;
    // While this is true, FillMesh throws after it has filled the mesh.
    bool Fails = false;

    void SetVerticesDirty() override {
        Text::SetVerticesDirty();
        // Noted after the base's call, which tells the listeners. What they log therefore comes
        // before this entry.
        Log.push_back("dirty");
    }
    float PreferredWidth() override { return WidthOf("short"); }

protected:
    void FillMesh(VertexBuffer& mesh) override {
        Log.push_back("fill");
        FillWith(mesh, "short");
        if (Fails)
            throw std::runtime_error("no");
    }

private:
    static const Class<TrimmedText> s_Class;
};

class Text_ : public UiTest {};

int VisibleQuads(const Text& text) {
    int count = 0;
    // A quad counts if its first vertex is higher than its fourth. Quads without height add
    // nothing.
    for (std::size_t i = 0; i < text.Drawn()->Vertices().size(); i += 4)
        count += text.Drawn()->Vertices()[i].Position.y > text.Drawn()->Vertices()[i + 3].Position.y;
    return count;
}

}  // namespace

const Class<TrimmedText> TrimmedText::s_Class("TrimmedText", [](Builder<TrimmedText>& c) { c.Base<Text>(); });

TEST_F(Text_, TellsOfEveryChangeAtOnceButListenersOnlyWhileActive) {
    auto* text = Add<TrimmedText>("text");
    UiUpdate::Run();
    text->Log.clear();
    text->OnVerticesDirty.Add([text] {
        text->Log.push_back("heard " + text->GetText());
        text->SetText("changed again");  // no endless recursion: setting the same text again is no change
    });
    text->SetText("new");
    // The listener runs inside the base's SetVerticesDirty. It notes "heard new" and sets another
    // text, which brings it in again for "heard changed again", where SetText changes nothing.
    // Then the inner call notes its "dirty", and after it the outer one.
    EXPECT_THAT(text->Log, ElementsAre("heard new", "heard changed again", "dirty", "dirty"));

    text->Log.clear();
    text->SetText("changed again");
    text->SetFontSize(14);
    EXPECT_THAT(text->Log, ElementsAre());

    text->GetSceneObject().SetActive(false);
    text->SetText("hidden");
    text->SetColor({1, 0, 0});
    // Without a listener's "heard": the text is marked, but nobody is told while it is inactive.
    // The update after this doesn't make its mesh either, or there would be a "fill".
    EXPECT_THAT(text->Log, ElementsAre("dirty", "dirty"));
    UiUpdate::Run();
    EXPECT_THAT(text->Log, ElementsAre("dirty", "dirty"));
}

TEST_F(Text_, AClassBelowShowsAnotherStringThanItsText) {
    auto* text = Add<TrimmedText>("text", {}, {300, 100});
    text->SetText("a long text [with brackets]");
    text->Fails = true;
    // The exception from FillMesh doesn't leave UiUpdate::Run. Its message goes to the standard
    // output, which is caught here.
    testing::internal::CaptureStdout();
    UiUpdate::Run();
    EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("no"));
    EXPECT_EQ(text->GetText(), "a long text [with brackets]");
    text->Fails = false;
    text->SetVerticesDirty();
    UiUpdate::Run();
    // Five letters of "short" with four vertices each, whatever the length of the text itself.
    EXPECT_EQ(text->Drawn()->Vertices().size(), 4u * 5);
    text->Log.clear();
    UiUpdate::Run();
    EXPECT_THAT(text->Log, ElementsAre()) << "making the mesh marks nothing";
    // The layout asks the overridden method, so it reserves room for what is shown.
    EXPECT_EQ(LayoutSizes::Preferred(text->GetRectTransform(), RectAxis::Horizontal), text->PreferredWidth());
}

TEST_F(Text_, MeasuringLeavesWhatIsDrawn) {
    Text* text = Add<Text>("text", {}, {100, 300});
    text->SetText("Some words, 好几行");
    text->SetFontSize(30);
    UiUpdate::Run();
    const int lines = text->Generator().LineCount();
    EXPECT_EQ(lines, 3);
    // The width is that of the words without wrapping, so it can exceed the control's 100; the
    // height is that of the wrapped lines. Measuring lays the text out in another way, and the
    // line count below shows that the drawn layout has survived it.
    EXPECT_GT(text->PreferredWidth(), 200);
    EXPECT_GT(text->PreferredHeight(), 3 * 30);
    EXPECT_EQ(text->Generator().LineCount(), lines);
    // Vertices are in the control's units, relative to its pivot.
    EXPECT_EQ(text->Drawn()->Vertices()[0].Position.x, -50);
    EXPECT_NEAR(text->Drawn()->Vertices()[0].Position.y, 150, 10) << "above the letter is some room";
}

TEST_F(Text_, WithoutAFontNothingIsDrawn) {
    Text* text = Add<Text>("text");
    text->SetText("abc");
    UiUpdate::Run();
    EXPECT_EQ(VisibleQuads(*text), 3);
    text->SetFont(nullptr);
    UiUpdate::Run();
    EXPECT_TRUE(text->Drawn()->Vertices().empty());
}

TEST_F(Text_, NewGlyphsOfOneTextLeaveTheOthersRight) {
    Text* still = Add<Text>("still", {}, {300, 100});
    still->SetText("abc");
    UiUpdate::Run();
    Text* growing = Add<Text>("growing", {}, {1300, 700});
    growing->SetText("The quick brown fox jumps over the lazy dog 0123456789 THE QUICK BROWN FOX");
    // Ninety sizes of many letters need ever more room for glyphs, so the texture has to change on
    // the way. The unchanged text must have a texture right after such a change, and the same one
    // as the growing text after another update.
    for (int size = 10; size < 100; ++size) {
        growing->SetFontSize(size);
        UiUpdate::Run();
        const Ref<Texture> shown = still->MainTexture();
        ASSERT_TRUE(shown);
        UiUpdate::Run();
        ASSERT_EQ(still->MainTexture(), growing->MainTexture()) << "a frame later they share one again";
    }
    EXPECT_EQ(VisibleQuads(*still), 3);
}

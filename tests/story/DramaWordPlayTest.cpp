/*
 * Follows DramaWordPlay frame by frame as it writes a line into a TextPic, and notes when it
 * reports that the line is complete. The text of the label after each frame is joined into one
 * string, so a whole run can be written as a single expected value. That value also sets how many
 * frames run: one for each "|" in it.
 */
#include "client/story/DramaWordPlay.h"

#include "client/ui/text/TextPic.h"
#include "engine/object/Class.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

#include <algorithm>

namespace {

// A TextPic with a DramaWordPlay. Each frame lasts `frameSeconds`; the first one has passed.
struct Line : ScriptFixture {
    // The frame length is fixed when the loop is made, so cases with different lengths each need a
    // Line of their own.
    explicit Line(double frameSeconds = 0.1) : Loop(frameSeconds) {
        Label = SceneObject::Create("Line")->AddComponent<TextPic>();
        State->Globals().Set("label", Label);
        State->Globals().Set("line", Label->GetSceneObject().AddComponent<DramaWordPlay>());
        Run("calls = 0 line.onPlayFinishedLua = function() calls = calls + 1 end");
        Loop.Run();
    }
    using ScriptFixture::Run;
    // Having a body makes this fixture an ordinary class, of which the tests below can create
    // objects themselves.
    void TestBody() override {}
    // Returns "|" and the label's text after each frame, and how often onPlayFinishedLua had been called by then: "|a|ab|ab 1".
    std::string Watch(int frames) {
        std::string seen;
        for (; frames > 0; --frames) {
            Loop.Run();
            seen += "|" + Label->GetText() + Run("return calls > 0 and ' ' .. calls or ''");
        }
        return seen;
    }

    FrameLoop Loop;
    TextPic* Label;
};

}  // namespace

TEST(DramaWordPlay, WritesALineInItsTime) {
    // The callback comes half a second after the last character, five frames of 0.1 s or one of
    // 0.5 s. An empty line doesn't replace the one being written, and speeds below 1 are raised to
    // 1. In the last row a frame passes without change, because half of the emoji's two units is
    // not shown.
    const struct {
        double FrameSeconds;
        const char* Script;
        std::string_view Seen;  // what Watch returns
    } cases[] = {
        {0.1, "line:PlayDrama('a', 10)", "||a|a|a|a|a|a 1|a 1"},
        {0.1, "line:PlayDrama('abcd', 20)", "||a|abc|abcd|abcd|abcd|abcd|abcd|abcd 1"},
        {1.0 / 30, "line:PlayDrama('abc', 100)", "||||a|abc|abc"},
        {0.5, "line:PlayDrama('abc', 3.9) line:PlayDrama('', 1)", "||a|ab|abc|abc 1|abc 1"},
        {0.5, "line:PlayDrama('ab', 0.5) assert(line.speed == 1)", "||a|a|ab|ab 1"},
        {0.1, "line:PlayDrama('abc', 10000)", "||a|ab|abc"},
        {0.5, "label.Text = '> ' line:PlayDrama('é😀ข', 2)", "|> |> é|> é|> é😀|> é😀ข"},  // the emoji is two UTF-16 code units
    };
    for (const auto& [frameSeconds, script, seen] : cases) {
        Line line(frameSeconds);
        EXPECT_EQ(line.Run(script), "");
        EXPECT_EQ(line.Watch(static_cast<int>(std::ranges::count(seen, '|'))), seen) << script;
    }
}

TEST(DramaWordPlay, ShowsALineAtOnceAndTellsOfEachThatIsThere) {
    // All steps share one Line, so text and count carry over. Calling ShowAllText twice brings one
    // callback, but a new PlayDrama doesn't cancel the one pending. The callback also comes for an
    // inactive object, and one that raises an error doesn't keep the next line from being shown.
    const struct {
        const char* What;
        std::string_view Seen;
    } steps[] = {
        {"line:PlayDrama('abc', 2)", "||a"},
        {"line:ShowAllText() line:ShowAllText()", "|abc|abc|abc|abc|abc 1"},
        {"line:ShowAllText() label.Text = '' line:PlayDrama('de', 10)",
         "| 1|d 1|de 1|de 1|de 2|de 2|de 2|de 3"},  // onPlayFinishedLua is called for both lines
        {"line:ShowAllText() label.SceneObject:SetActive(false)", "|de 3|de 3|de 3|de 3|de 4"},
        {"label.SceneObject:SetActive(true) line.onPlayFinishedLua = function() error() end line:ShowAllText()",
         "|de 4|de 4|de 4|de 4|de 4|de 4"},
        {"line:PlayDrama('fg', 1) line:ShowAllText()", "|fg 4"},
    };
    Line line;
    for (const auto& [what, seen] : steps) {
        EXPECT_EQ(line.Run(what), "");
        EXPECT_EQ(line.Watch(static_cast<int>(std::ranges::count(seen, '|'))), seen) << what;
    }
}

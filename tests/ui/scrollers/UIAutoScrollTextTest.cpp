/*
 * Watches a ticker whose texts rise from one point through the middle to another, by reading the
 * texts and their heights with look(). Each test opens the layout with its own fields, lets time
 * pass and compares what is shown. A new text comes about every 3 s, and the waits are chosen to
 * look when one stands at height 0.
 */
#include "client/ui/scrollers/UIAutoScrollText.h"

#include "engine/frame/Clock.h"
#include "tests/Logged.h"
#include "tests/ui/controls/ControlScreen.h"

using testing::IsEmpty;

namespace {

class Ticker : public ControlScreen {
protected:
    // The fields are put behind a comma in the table. If they are empty, that comma ends the
    // table, which Lua allows.
    void Open(const std::string& fields) {
        ControlScreen::Open(R"(Object "news" {
            RectTransform, UIAutoScrollText {chatText = "line", content = "lines", bornPoint = "below", gonePoint = "above", )" +
                            fields + R"(},
            Object "lines" {RectTransform}, Object "line" {Active = false, RectTransform {LocalScale = {3, 3, 3}}, Text},
            Object "below" {RectTransform {AnchoredPosition = {0, -200}}}, Object "above" {RectTransform {AnchoredPosition = {0, 200}}},
        })");
        // look() returns all texts from the oldest on, each followed by its y coordinate.
        Run(R"(function look()
                   local texts = {}
                   for i = 0, lines.Transform.ChildCount - 1 do
                       local line = lines.Transform:Child(i)
                       texts[#texts + 1] = line:GetComponent(Text).Text .. ('%.0f'):format(line.AnchoredPosition.y)
                   end
                   return table.concat(texts, ' ')
               end)");
    }
};

}  // namespace

TEST_F(Ticker, ShowsOneTextAfterTheOther) {
    const ::Logged log(Log::Level::Error);
    Open("tempText = {'a', 'b', 'c'}");
    // The ticker has to go on although the game's time stands still.
    Clock::SetTimeScale(0);
    Wait(2.9);
    EXPECT_EQ(See("look()"), "");
    Wait(0.5);
    EXPECT_EQ(See("look():sub(1, 2)"), "a-");
    EXPECT_EQ(See("lines.Transform:Child(0).LocalScale.x"), "1");
    std::string shown;
    // A round lasts 1 + 2 = 3 s, the time from one text to the next. Seven rounds go through the
    // three texts twice and begin anew.
    for (int i = 0; i < 7; ++i) {
        Wait(1);
        shown += See("look()") + " ";
        Wait(2);
    }
    EXPECT_EQ(shown, "a0 b0 c0 a0 b0 c0 a0 ") << "each alone";

    // While the ticker is inactive, its texts wait.
    Run("news:SetActive(false)");
    Wait(10);
    Run("news:SetActive(true)");
    Wait(1.2);
    EXPECT_EQ(See("look()"), "b0");
    Run("Object.DestroyNow(lines.Transform:Child(0).SceneObject)");
    Wait(3);
    EXPECT_EQ(See("look()"), "c0");
    EXPECT_THAT(log.Lines, IsEmpty());
}

// A phone hangs for seconds: then only the next text comes, and not all that were due.
TEST_F(Ticker, ShowsOneTextAfterALongFrame) {
    Open("tempText = {'a', 'b', 'c'}");
    Wait(4.5);
    // The waits of 1.2 s and 1.8 s make up one period, so another text starts before the next long
    // frame, which brings its successor: b is seen, c is passed over, then a is seen, b is passed
    // over, and c is seen.
    for (const char* const next : {"b0", "a0", "c0"}) {
        Clock::SetFixedFrameTime(10);
        Loop.Run();
        Clock::SetFixedFrameTime(0.05);
        Wait(1.2);
        EXPECT_EQ(See("look()"), next);
        Wait(1.8);
    }
}

TEST_F(Ticker, SaysNothingWithoutTexts) {
    const ::Logged log(Log::Level::Error);
    Open("");
    Wait(7);
    EXPECT_EQ(See("look()"), "");
    Open("tempText = {'a'}");
    Run("Object.DestroyNow(above)");
    Wait(7);
    EXPECT_EQ(See("look()"), "");
    EXPECT_THAT(log.Lines, IsEmpty());
}

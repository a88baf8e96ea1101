/*
 * Checks a countdown that follows the server's clock: the text it shows, the time it saves and its
 * callbacks for progress and the end. The fixture puts the timer on a text element and makes the
 * callbacks report to a list, which Heard() returns and empties. The tests set the clock or let
 * frames pass, then compare text and list, so each step builds on the time the step before it has
 * left.
 */
#include "client/ui/elements/CountDownTimer.h"

#include "client/net/ServerTime.h"
#include "engine/frame/WallClock.h"
#include "engine/ui/Text.h"
#include "tests/ui/elements/ElementPanel.h"

using testing::HasSubstr;

namespace {

class Countdown : public ElementPanel {
protected:
    Countdown() {
        Shown = Add<Text>("timer");
        Timer_ = PlaceOn<CountDownTimer>(Shown->GetRectTransform());
        // PlaceOn gives scripts the component under its object's name, here timer. The last
        // argument of progress is a fraction; it is rounded to whole percent, so 0.15 is heard as
        // 15.
        Run(R"(timer.OnTimerFinished = function(...) hear('over', ...) end
               function progress(...)
                   local words = {...}
                   words[#words] = math.floor(words[#words] * 100 + 0.5)
                   hear(unpack(words))
               end)");
        WallClock::StartAt("2024-03-09T12:00:00");
        SetServerClock(1000);
    }
    static void SetServerClock(double seconds) { ServerTime::Init(seconds * 1000, seconds * 1000); }
    std::string Text_() const { return Shown->GetText(); }

    Text* Shown;
    CountDownTimer* Timer_;
};

}  // namespace

TEST_F(Countdown, FollowsTheServersClock) {
    // The end is reckoned from the whole second in which the timer starts: 1000.5 counts as 1000,
    // so three seconds end at 1003. At 1000.9 the text still says 3, at 1001.05 it says 2.
    SetServerClock(1000.5);
    Run("timer:StartTimer(3, 42)");
    EXPECT_EQ(Text_(), "0:00:03");
    Wait(0.4);
    EXPECT_EQ(Text_(), "0:00:03");
    Wait(0.15);
    EXPECT_EQ(Text_(), "0:00:02") << "the first second was half over";
    EXPECT_EQ(Run("return timer:GetSavedTime()"), "2");

    // While the object is inactive, its text doesn't change, but the time goes on.
    Shown->GetSceneObject().SetActive(false);
    Wait(1);
    EXPECT_EQ(Text_(), "0:00:02");
    Shown->GetSceneObject().SetActive(true);
    Loop.Run();
    EXPECT_EQ(Text_(), "0:00:01");
    // The rest is worked out anew from the clock, so setting it back to 1000 gives 1003 - 1000 = 3
    // again.
    SetServerClock(1000);
    Loop.Run();
    EXPECT_EQ(Text_(), "0:00:03");
    EXPECT_EQ(Heard(), "");
    SetServerClock(5000);
    Loop.Run();
    EXPECT_EQ(Text_(), "0:00:00");
    EXPECT_EQ(Heard(), "over 42");
    Wait(2);
    EXPECT_EQ(Heard(), "");

    // SetTime ends the countdown: the 61 seconds stand still.
    Run("timer:StartTimer(5) timer:SetTime(61)");
    Wait(2);
    EXPECT_EQ(Text_(), "0:01:01");
    EXPECT_EQ(Run("return timer:GetSavedTime()"), "61");
    Run("timer:StartTimer(5) timer:PauseTimer()");
    Wait(2);
    EXPECT_EQ(Text_(), "0:00:05");
    EXPECT_EQ(Heard(), "");
    // A negative time shows as zero at once, but the callback comes with the next frame, and the
    // argument left out arrives as 0.
    Run("timer:StartTimer(-5)");
    EXPECT_EQ(Text_(), "0:00:00");
    Loop.Run();
    EXPECT_EQ(Heard(), "over 0");
}

TEST_F(Countdown, TellsHowFarItIs) {
    Run("timer.OnTimerProgressUpdated = progress timer:SetSelf({name = 'box'}) timer:StartTimer(1, 5)");
    Wait(1);
    // The end is told before the final progress of 100. The table given to SetSelf comes first
    // among the arguments.
    EXPECT_EQ(Heard(), "box 15, box 30, box 45, box 60, box 75, box 90, over box 5, box 100");
    // OnTimerFinished may start the timer again.
    Run("timer:SetSelf(nil) timer.OnTimerFinished = function() timer:StartTimer(10) end timer:StartTimer(0)");
    Loop.Run();
    EXPECT_EQ(Heard(), "100");
    EXPECT_EQ(Text_(), "0:00:10");
    Wait(1);
    EXPECT_EQ(Text_(), "0:00:09");
    Heard();
    // If OnTimerProgressUpdated pauses the timer, OnTimerFinished isn't called.
    Run("timer.OnTimerFinished = hear timer.OnTimerProgressUpdated = function() timer:PauseTimer() end timer:StartTimer(1)");
    Wait(3);
    EXPECT_EQ(Heard(), "");
    Run("timer.OnTimerProgressUpdated = function() Object.DestroyNow(timer.SceneObject) end timer:StartTimer(0)");
    Wait(1);
    EXPECT_FALSE(SceneObject::Find("timer"));
    EXPECT_TRUE(Logged().empty() || Logged().back().Kind < Log::Level::Error);
}

TEST_F(Countdown, WantsToKnowHowLongItTakes) {
    EXPECT_THAT(Run("timer:StartTimer()"), HasSubstr("invalid arguments to method: CountDownTimer.StartTimer"));
}

TEST_F(Countdown, ShowsTheUnitsOfItsFormat) {
    // This is 3725 seconds. The largest unit of a format takes all that is above it, so
    // SecondMinute gives 62:05. What is below the smallest unit is dropped, so Minute gives 62.
    constexpr int Time = 3600 + 2 * 60 + 5;
    const struct {
        TimerFormat Format;
        int Seconds;
        const char* Text;
    } cases[] = {
        {TimerFormat::Second, Time, "3725"},
        {TimerFormat::SecondMinute, Time, "62:05"},
        {TimerFormat::SecondHour, Time, "1:02:05"},
        {TimerFormat::SecondHour, 360000, "100:00:00"},
        {TimerFormat::SecondDay, Time, "0:01:02:05"},
        {TimerFormat::Minute, Time, "62"},
        {TimerFormat::MinuteHour, Time, "1:02"},
        {TimerFormat::MinuteDay, 86400 + Time, "1:01:02"},
        {TimerFormat::Hour, Time, "1"},
        {TimerFormat::HourDay, Time, "0:01"},
        {TimerFormat::Day, Time, "0"},
        {TimerFormat::SecondDayShort, Time, "1:02"},
        {TimerFormat::SecondDayShort, 86399, "23:59"},
        {TimerFormat::SecondDayShort, 3600, "1:00"},
        {TimerFormat::SecondDayShort, 3599, "59:59"},
        {TimerFormat::SecondDayShort, 5, "0:05"},
        {TimerFormat(12), Time, ""},
    };
    for (const auto& c : cases) {
        FieldJson::Read(Json::Parse(R"({"timeFormat": )" + ToText(static_cast<int>(c.Format)) + "}"), *Timer_);
        Timer_->SetTime(c.Seconds);
        EXPECT_EQ(Text_(), c.Text) << static_cast<int>(c.Format) << ' ' << c.Seconds;
    }
    Place<CountDownTimer>("blind");
    EXPECT_NE(Run("blind:StartTimer(7)"), "") << "there is no text";
    EXPECT_EQ(Run("return blind:GetSavedTime()"), "7");
}

/*
 * Counts down to a fixed end on the server's clock and writes the time that is left into a Text.
 * StartTimer sets this end; OnFrame works the rest out anew from it instead of adding up frame
 * lengths, then reports progress, renews the text and finally calls Finish. The text goes from
 * Show through FormatTime to Append, which builds it unit by unit in the shared textBuilder.
 * Script callbacks run in the middle of this and may stop or restart the countdown, so the state
 * is settled before they are called.
 */
#include "client/ui/elements/CountDownTimer.h"

#include "client/assets/texts/LanguageService.h"
#include "client/assets/texts/TextIds.h"
#include "client/net/ServerTime.h"
#include "client/scripting/CallWithSelf.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"

#include <algorithm>

void CountDownTimer::StartTimer(int seconds, int finishValue) {
    savedTime = totalTime = seconds;
    finishParam = finishValue;
    Show(seconds);
    // Show has just written this second, so OnFrame leaves the text alone until the clock reaches
    // the next one.
    lastShownTime = ServerTime::GetCurTime() / 1000;
    lastProgressTick = ServerTime::GetCurTime();
    // Widened with its sign first, so that a negative count still works in unsigned arithmetic: -5
    // at second 1000 gives 995, and the next frame finishes the countdown.
    endTime = lastShownTime + static_cast<std::uint64_t>(std::int64_t{seconds});
    isRunning = true;
}

void CountDownTimer::SetTime(int seconds) {
    savedTime = seconds;
    Show(seconds);
    isRunning = false;
}

void CountDownTimer::OnFrame() {
    if (!isRunning)
        return;
    const std::uint64_t now = ServerTime::GetCurTime() / 1000;
    // Past the end, the unsigned difference wraps, and the cast makes it negative again: end 100
    // and now 103 give -3. It is set before ReportProgress, so that a callback that asks
    // GetSavedTime gets the current value.
    savedTime = static_cast<int>(endTime - now);
    ReportProgress();
    if (!isRunning)
        return;  // OnTimerProgressUpdated has stopped the countdown
    if (now != lastShownTime) {
        lastShownTime = now;
        Show(savedTime);
    }
    if (savedTime <= 0)
        Finish();
}

void CountDownTimer::ReportProgress() {
    const std::uint64_t tick = ServerTime::GetCurTime();
    // Reports come more than 100 ms apart. If the clock was set back, the unsigned difference
    // wraps to a huge number, so the next report comes at once and lastProgressTick follows the
    // new time.
    if (static_cast<float>(tick - lastProgressTick) / 1000 <= 0.1f)
        return;
    lastProgressTick = tick;
    const auto left = static_cast<float>(static_cast<std::int64_t>(endTime * 1000 - tick));
    // With a total of 90 s and 45000 ms left, this is 1 - 45 / 90 = 0.5. A total of 0 or less
    // counts as over, which also avoids the division by 0.
    CallWithSelf(selfTable, OnTimerProgressUpdated, totalTime > 0 ? 1 + left / -1000 / static_cast<float>(totalTime) : 1.0f);
}

void CountDownTimer::Finish() {
    savedTime = 0;
    // Cleared before the callbacks, so that a StartTimer inside OnTimerFinished stays in force.
    // The progress call with 1 still follows it.
    isRunning = false;
    Show(0);
    CallWithSelf(selfTable, OnTimerFinished, finishParam);
    CallWithSelf(selfTable, OnTimerProgressUpdated, 1);
}

// --- The text ---

void CountDownTimer::Show(int seconds) { GetTextLabel().SetText(FormatTime(seconds)); }

// Looks the label up at its first use and keeps it. The Text has to be on the same object as the
// timer.
Text& CountDownTimer::GetTextLabel() {
    if (!timerText)
        timerText = GetSceneObject().GetComponent<Text>();
    return *timerText;
}

// The result refers to textBuilder, so the next call overwrites it. Negative times show as 0.
const std::string& CountDownTimer::FormatTime(int seconds) {
    using enum TimeType;
    seconds = std::max(seconds, 0);
    textBuilder.clear();
    switch (timeFormat) {
    case TimerFormat::Second: Append(seconds, Second, Second); break;
    case TimerFormat::SecondMinute: Append(seconds, Minute, Second); break;
    case TimerFormat::SecondHour: Append(seconds, Hour, Second); break;
    case TimerFormat::SecondDay: Append(seconds, Day, Second); break;
    case TimerFormat::Minute: Append(seconds, Minute, Minute); break;
    case TimerFormat::MinuteHour: Append(seconds, Hour, Minute); break;
    case TimerFormat::MinuteDay: Append(seconds, Day, Minute); break;
    case TimerFormat::Hour: Append(seconds, Hour, Hour); break;
    case TimerFormat::HourDay: Append(seconds, Day, Hour); break;
    case TimerFormat::Day: Append(seconds, Day, Day); break;
    case TimerFormat::SecondDayChinese: Append(seconds, DayChinese, Second); break;
    case TimerFormat::SecondDayShort:
        // Exactly 86400 seconds already count as one day, and exactly 3600 as one hour.
        if (seconds >= 86400)
            Append(seconds, DayChinese, Hour);
        else if (seconds >= 3600)
            Append(seconds, Hour, Minute);
        else
            Append(seconds, Minute, Second);
        break;
    }
    return textBuilder;
}

// The largest unit can have any number of digits; the others have two.
void CountDownTimer::Append(int seconds, TimeType largest, TimeType smallest) {
    // Indexed by TimeType, so both must keep the same order; the two kinds of day have the same
    // length.
    constexpr int Length[] = {1, 60, 3600, 86400, 86400};
    for (TimeType unit = largest;;) {
        // With 3725 seconds from Hour to Second, the counts are 1, 2 and 5, which gives "1:02:05".
        // From Minute on, it is "62:05", as the largest unit takes all that is above it.
        const int length = Length[static_cast<int>(unit)], count = seconds / length;
        if (unit != largest && count < 10)
            textBuilder += '0';
        textBuilder += ToText(count);
        textBuilder += GetUnitText(unit, unit == smallest);
        if (unit == smallest)
            return;
        seconds %= length;
        // One below DayChinese is Day, which would show the days twice; so this step goes straight
        // to the hours.
        unit = unit == TimeType::DayChinese ? TimeType::Hour : static_cast<TimeType>(static_cast<int>(unit) - 1);
    }
}

// A word also follows the last unit, but a colon only stands between two numbers. DayChinese has
// its word even when isChinese is off.
std::string CountDownTimer::GetUnitText(TimeType unit, bool last) const {
    if (!isChinese && unit != TimeType::DayChinese)
        return last ? "" : ":";
    constexpr int Words[] = {
        InterfaceTextId::Seconds, InterfaceTextId::Minutes, InterfaceTextId::Hours, InterfaceTextId::Days, InterfaceTextId::Days};
    return LanguageService::Instance()->GetFromFile(TextType::INTERFACE, Words[static_cast<int>(unit)]);
}

const Class<CountDownTimer> CountDownTimer::s_Class("CountDownTimer", [](Builder<CountDownTimer>& c) {
    c.Base<Behaviour>();
    c.Saved("timeFormat", &CountDownTimer::timeFormat);
    c.Saved("isChinese", &CountDownTimer::isChinese);  // a word behind each number, in the player's language; else colons
    c.Variable("OnTimerFinished", &CountDownTimer::OnTimerFinished);  // gets StartTimer's finishValue
    // Gets how much of the time is over: 1 is all of it. When the time is up, a call may get more than 1, but the last one gets 1.
    c.Variable("OnTimerProgressUpdated", &CountDownTimer::OnTimerProgressUpdated);
    // A script may leave out finishValue, which is then 0.
    c.Function("StartTimer", &CountDownTimer::StartTimer, Defaults(0));
    c.OneErrorText("StartTimer");
    c.Function("SetTime", &CountDownTimer::SetTime);
    c.Function("GetSavedTime", &CountDownTimer::GetSavedTime);
    c.Function("PauseTimer", &CountDownTimer::PauseTimer);
    c.Function("SetSelf", &CountDownTimer::SetSelf);
});

namespace {
const Class<TimerFormat> s_Formats("TimerFormat");
}  // namespace

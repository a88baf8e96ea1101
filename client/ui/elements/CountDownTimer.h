#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/ScriptReference.h"

#include <cstdint>
#include <string>

class Text;
template <class T> class Class;

// The smallest and the largest unit that a countdown shows.
enum class TimerFormat : int {
    Second,
    SecondMinute,
    SecondHour,
    SecondDay,
    Minute,
    MinuteHour,
    MinuteDay,
    Hour,
    HourDay,
    Day,
    SecondDayChinese,  // like SecondDay, but with a word behind the number of days
    SecondDayShort,    // two units, as large as the time is: days (with a word) and hours, hours and minutes, or minutes and seconds
};

// Makes a countdown of the text on its object. It runs by the server's clock, so the time is also correct after long
// frames, after the object was inactive for a while, and when the clock is corrected:
//
//     timer.OnTimerFinished = function(box) OpenBox(box) end
//     timer:StartTimer(90, box)
class CountDownTimer final : public Behaviour {
public:
    // Sets a table that the callbacks get as their first argument. Without one, they don't have this argument.
    void SetSelf(ScriptTable self) { selfTable = std::move(self); }

    void StartTimer(int seconds, int finishValue);  // begins a countdown of so many seconds
    void SetTime(int seconds);                      // shows this time, and stops the countdown
    void PauseTimer() { isRunning = false; }        // stops the countdown
    int GetSavedTime() const { return savedTime; }  // seconds that are left; not updated while the object is inactive

    void OnFrame() override;

private:
    static const Class<CountDownTimer> s_Class;

    enum class TimeType : int { Second, Minute, Hour, Day, DayChinese };

    void ReportProgress();
    void Finish();

    void Show(int seconds);
    Text& GetTextLabel();
    const std::string& FormatTime(int seconds);
    void Append(int seconds, TimeType largest, TimeType smallest);
    std::string GetUnitText(TimeType unit, bool last) const;

    bool isChinese = false;
    ScriptFunction OnTimerFinished, OnTimerProgressUpdated;
    TimerFormat timeFormat = TimerFormat::SecondHour;

    int finishParam = 0;
    int totalTime = 3600;
    std::uint64_t endTime = 0;  // in seconds of the server's clock
    int savedTime = 0;
    bool isRunning = false;
    Ref<Text> timerText;
    ScriptTable selfTable;
    std::uint64_t lastShownTime = 0;     // in seconds
    std::uint64_t lastProgressTick = 0;  // in milliseconds
    std::string textBuilder;
};

#pragma once

#include "client/anim/Timer.h"

#include <cstddef>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

// The timers of one owner, who advances them, usually once a frame:
//
//     m_Timers.Wait(0.5f, {this, &TalkPanel::ShowNext});            // once, after half a second
//     m_Timers.Wait(0, -1, 1, {this, &TalkPanel::CountDown});       // now and every second
//     void TalkPanel::OnFrame() { m_Timers.OnUpdate(Clock::DeltaTime()); }
//
// The timers end with their TimerMgr. Callbacks may do anything with the TimerMgr, and destroy its owner.
class TimerMgr {
public:
    using EventHandler = Timer::EventHandler;
    using EventHandlerPara = Timer::EventHandlerPara;
    using Handle = std::shared_ptr<Timer>;
    using ForeachFunc = std::function<void(Timer&)>;

    TimerMgr() = default;
    ~TimerMgr() { Clear(); }
    TimerMgr(const TimerMgr&) = delete;
    TimerMgr& operator=(const TimerMgr&) = delete;

    // Makes a timer that calls back once, after the trigger time. With a hold time, it goes on calling back until that is over:
    // in every update, or every step time if there is one. A hold time of -1 lasts until the timer is stopped or cleared.
    Handle Wait(float triggerTime, EventHandler callback) { return Wait(triggerTime, 0, -1, std::move(callback)); }
    Handle Wait(float triggerTime, float holdTime, EventHandler callback) { return Wait(triggerTime, holdTime, -1, std::move(callback)); }
    Handle Wait(float triggerTime, float holdTime, float stepTime, EventHandler callback);
    // The same, with an object for the callback.
    Handle Wait(float triggerTime, Object* para, EventHandlerPara callback) { return Wait(triggerTime, 0, -1, para, std::move(callback)); }
    Handle Wait(float triggerTime, float holdTime, Object* para, EventHandlerPara callback) {
        return Wait(triggerTime, holdTime, -1, para, std::move(callback));
    }
    Handle Wait(float triggerTime, float holdTime, float stepTime, Object* para, EventHandlerPara callback);

    // Adds a timer that was made elsewhere. Ignores null.
    void AddTimer(Handle timer);

    // Removes all timers, or one, without calling their EventEnd.
    void Clear();
    void Clear(const Handle& timer);
    // Stops and removes the timers that still have to wait at least this many seconds for their first step.
    void Clear(float minDelay);

    void Foreach(const ForeachFunc& func);
    // Runs one step of each timer now. Their trigger and hold times go on as before: a timer that waits still calls back in its time.
    void ForceExecuteNow();

    // Updates the timers in the order in which they were added. Also updates those that are added meanwhile, up to a limit. Removes
    // stopped ones.
    void OnUpdate(float deltaTime);

    bool IsEmpty() const { return m_List->Timers.empty(); }

private:
    struct List {
        std::vector<Handle> Timers;
        std::vector<Handle> Dropped;  // kept until no loop runs over the timers: one of these may be in the middle of its step
        int Walks = 0;

        void Drop(std::size_t first, std::size_t count);
    };
    class Walk;

    std::shared_ptr<List> m_List = std::make_shared<List>();
};

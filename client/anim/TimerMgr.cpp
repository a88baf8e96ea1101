#include "client/anim/TimerMgr.h"

#include "engine/object/Class.h"

#include <algorithm>
#include <iterator>
#include <memory_resource>

namespace {

// Allocates timers side by side in memory: so thousands of them are updated quickly.
std::pmr::polymorphic_allocator<Timer> SideBySide() {
    static auto& pool = *new std::pmr::unsynchronized_pool_resource;  // never destroyed: timers may outlive everything
    return &pool;
}

}  // namespace

// Guards a loop over the timers, since callbacks may change the list and destroy the TimerMgr: keeps the list, and all timers that were
// in it, until the end. The loops use indices and read the size anew each time.
class TimerMgr::Walk {
public:
    explicit Walk(const TimerMgr& manager) : m_List(manager.m_List) { ++m_List->Walks; }
    ~Walk() {
        if (--m_List->Walks == 0)
            std::exchange(m_List->Dropped, {}).clear();  // moved out first: destroying their callbacks may use the list again
    }
    Walk(const Walk&) = delete;
    Walk& operator=(const Walk&) = delete;

    List* operator->() const { return m_List.get(); }

private:
    const std::shared_ptr<List> m_List;
};

void TimerMgr::List::Drop(std::size_t first, std::size_t count) {
    const auto begin = Timers.begin() + static_cast<std::ptrdiff_t>(first);
    const auto end = begin + static_cast<std::ptrdiff_t>(count);
    Dropped.insert(Dropped.end(), std::make_move_iterator(begin), std::make_move_iterator(end));
    Timers.erase(begin, end);
}

TimerMgr::Handle TimerMgr::Wait(float triggerTime, float holdTime, float stepTime, EventHandler callback) {
    auto timer = std::allocate_shared<Timer>(SideBySide(), triggerTime, holdTime, stepTime);
    timer->EventUpdate = std::move(callback);
    AddTimer(timer);
    return timer;
}

TimerMgr::Handle TimerMgr::Wait(float triggerTime, float holdTime, float stepTime, Object* para, EventHandlerPara callback) {
    auto timer = std::allocate_shared<Timer>(SideBySide(), triggerTime, holdTime, stepTime);
    timer->ParaObject = para;
    timer->EventUpdatePara = std::move(callback);
    AddTimer(timer);
    return timer;
}

void TimerMgr::AddTimer(Handle timer) {
    if (timer)
        m_List->Timers.push_back(std::move(timer));
}

void TimerMgr::Clear() {
    const Walk list(*this);
    list->Drop(0, list->Timers.size());
}

void TimerMgr::Clear(const Handle& timer) {
    const Walk list(*this);
    const auto found = std::ranges::find(list->Timers, timer);
    if (found != list->Timers.end())
        list->Drop(static_cast<std::size_t>(found - list->Timers.begin()), 1);
}

void TimerMgr::Clear(float minDelay) {
    const Walk list(*this);
    for (std::size_t i = list->Timers.size(); i-- > 0;) {
        if (i >= list->Timers.size())
            continue;  // stopping the previous timer has removed others
        const Handle timer = list->Timers[i];
        if (!(timer->GetTriggerReleaseTime() >= minDelay))
            continue;
        timer->Stop();
        if (i < list->Timers.size() && list->Timers[i] == timer)
            list->Drop(i, 1);
    }
}

void TimerMgr::Foreach(const ForeachFunc& func) {
    if (!func)
        return;
    const Walk list(*this);
    // Leaves out timers that are added meanwhile: a callback that always adds another one would never let this end.
    const std::size_t count = list->Timers.size();
    for (std::size_t i = 0; i < count && i < list->Timers.size(); ++i)
        func(*list->Timers[i]);
}

void TimerMgr::ForceExecuteNow() {
    Foreach([](Timer& timer) { timer.Do(9999); });
}

void TimerMgr::OnUpdate(float deltaTime) {
    constexpr std::size_t MostAdded = 1000;  // without a limit, a callback that always adds another timer would never let this end
    if (m_List->Timers.empty())
        return;
    const Walk list(*this);
    const std::vector<Handle>& timers = list->Timers;
    const auto onlyCounts = [deltaTime](const Handle& timer) { return timer->Count(deltaTime); };
    std::size_t turns = timers.size() + MostAdded;
    for (std::size_t i = 0; i < timers.size() && turns > 0; --turns) {
        const auto next = std::find_if_not(timers.begin() + static_cast<std::ptrdiff_t>(i), timers.end(), onlyCounts);
        i = static_cast<std::size_t>(next - timers.begin());
        if (next == timers.end())
            return;
        if (!(*next)->IsFinish()) {
            (*next)->Update(deltaTime);
            ++i;
            continue;
        }
        // Often many timers end together. Removing them one by one would move the rest of the list each time.
        const auto end = std::find_if_not(next, timers.end(), [](const Handle& timer) { return timer->IsFinish(); });
        list->Drop(i, static_cast<std::size_t>(end - next));
    }
}

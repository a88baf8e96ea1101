/*
 * Limits the processor time of a search with a system timer: Begin starts it anew, End stops it,
 * and when it runs out before that, the given function is called.
 */
#include "tools/omni-pack/SearchWatch.h"

#include <system_error>
#include <utility>

#include <csignal>

namespace {

constexpr int MostSeconds = 2;

}  // namespace

SearchWatch::SearchWatch(std::function<void()> giveUp) : m_GiveUp(std::move(giveUp)) {
    sigevent event{};
    event.sigev_notify = SIGEV_THREAD;
    event.sigev_value.sival_ptr = this;
    event.sigev_notify_function = [](sigval value) { static_cast<SearchWatch*>(value.sival_ptr)->m_GiveUp(); };
    // Time that other programs take doesn't count.
    if (::timer_create(CLOCK_THREAD_CPUTIME_ID, &event, &m_Timer) != 0)
        throw std::system_error(errno, std::generic_category(), "No timer");
}

SearchWatch::~SearchWatch() { ::timer_delete(m_Timer); }

void SearchWatch::Begin() {
    SetSeconds(MostSeconds);
    m_IsRunning = true;
}

void SearchWatch::End() {
    // Without a Begin before it, End leaves the timer alone.
    if (std::exchange(m_IsRunning, false))
        SetSeconds(0);
}

void SearchWatch::SetSeconds(int seconds) {
    itimerspec time{};
    // The interval stays zero, so the timer fires only once; zero seconds stop it.
    time.it_value.tv_sec = seconds;
    ::timer_settime(m_Timer, 0, &time, nullptr);
}

#pragma once

#include <functional>

#include <ctime>

// A watchdog for searches with text patterns. Lua does each search in one call, which nothing can interrupt, and a badly written
// pattern keeps it busy for ever. Watches the thread that made this object.
class SearchWatch {
public:
    // The function is called on another thread, when a search has taken some seconds; it has to end the program.
    explicit SearchWatch(std::function<void()> giveUp);
    ~SearchWatch();
    SearchWatch(const SearchWatch&) = delete;

    void Begin();
    void End();

private:
    void SetSeconds(int seconds);

    std::function<void()> m_GiveUp;
    timer_t m_Timer{};
    bool m_IsRunning = false;
};

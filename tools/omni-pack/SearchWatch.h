#pragma once

#include <functional>

#include <ctime>

// Looks after searches for text patterns. The script library does each in one go, which nothing can interrupt, and a
// badly written pattern keeps it busy for ever. Watches the thread that made it.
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

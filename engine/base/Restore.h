#pragma once

#include <utility>

// Gives a variable another value until the end of the scope, also when an exception ends it.
template <class T>
class Restore {
public:
    Restore(T& setting, T value) : m_Setting(setting), m_Before(std::exchange(setting, std::move(value))) {}
    ~Restore() { m_Setting = std::move(m_Before); }
    Restore(const Restore&) = delete;
    Restore& operator=(const Restore&) = delete;

private:
    T& m_Setting;
    T m_Before;
};

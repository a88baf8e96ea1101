#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

// A script raised an error that nobody inside the scripts caught. The text is the script's own, unchanged.
class ScriptError : public std::runtime_error {
public:
    explicit ScriptError(const std::string& text, std::string stack = {}) : std::runtime_error(text), m_Stack(std::move(stack)) {}

    // Where it happened, one line a call; may be empty.
    const std::string& Stack() const { return m_Stack; }

private:
    std::string m_Stack;
};

// The stack of a script's error; empty for all others.
std::string StackOf(const std::exception& error);

// Logs an error that ended a callback: its text, its stack if it is a script's, and where it was caught.
void LogException(const std::exception& error, std::string_view where = {});

// Runs a step on which nothing else depends: an error ends only that step, with a line in the log.
template <class F> void Attempt(F&& step) try { step(); } catch (const std::exception& error) {
    LogException(error);
}

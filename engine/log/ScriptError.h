#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

// An error of a script that no script caught: the text is the script's own, unchanged. Native code throws it, too, for
// example when a script calls a function with wrong arguments: that script gets it as a Lua error.
class ScriptError : public std::runtime_error {
public:
    explicit ScriptError(const std::string& text, std::string stack = {}) : std::runtime_error(text), m_Stack(std::move(stack)) {}

    // Lua's stack trace, below a hint at the error's cause if there is one. May be empty.
    const std::string& Stack() const { return m_Stack; }

private:
    std::string m_Stack;
};

// The stack of a script's error; empty for all others.
std::string StackOf(const std::exception& error);

// Logs an error that ended a callback or another step: its text, its stack if it is a script's, and where it was caught.
void LogException(const std::exception& error, std::string_view where = {});

// Runs a step on which nothing else depends: an error ends only that step, with a line in the log.
template <class F> void Attempt(F&& step) try { step(); } catch (const std::exception& error) {
    LogException(error);
}

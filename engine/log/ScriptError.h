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

// A script error's, or none.
std::string StackOf(const std::exception& error);

// For errors that ended a callback: logs what it said, a script's with its stack, and where it was caught.
void LogException(const std::exception& error, std::string_view where = {});

// For a step that nothing else waits for: an error ends it alone, with a line in the log.
template <class F> void Attempt(F&& step) try { step(); } catch (const std::exception& error) {
    LogException(error);
}

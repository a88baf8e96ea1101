/*
 * Turns a caught exception into one log entry: only a ScriptError contributes a stack, and the
 * place of the catch follows it on a line of its own.
 */
#include "engine/log/ScriptError.h"

#include "engine/log/Log.h"

std::string StackOf(const std::exception& error) {
    const auto* inScript = dynamic_cast<const ScriptError*>(&error);
    return inScript ? inScript->Stack() : std::string();
}

void LogException(const std::exception& error, std::string_view where) {
    std::string stack = StackOf(error);
    if (!stack.empty() && !where.empty())
        stack += '\n';
    Log::Exception(error.what(), stack.append(where));
}

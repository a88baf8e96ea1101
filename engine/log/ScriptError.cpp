#include "engine/log/ScriptError.h"

#include "engine/log/Log.h"

void LogException(const std::exception& error, std::string_view where) {
    const auto* inScript = dynamic_cast<const ScriptError*>(&error);
    std::string stack = inScript ? inScript->Stack() : std::string();
    if (!stack.empty() && !where.empty())
        stack += '\n';
    Log::Exception(error.what(), stack.append(where));
}

#pragma once

#include "engine/log/ScriptError.h"

#include <exception>

// Where several steps must be done although one of them fails, such as a script: what is left to do is done, then the first
// error comes out. The others are logged.
//
//     FirstError error;
//     error.Hold([&] { onHistoryAddLua(); });
//     error.Hold([&] { Refresh(); });
//     error.LetOut();
class FirstError {
public:
    template <class F> void Hold(F&& action) {
        try {
            action();
        } catch (const std::exception& error) {
            if (m_Error)
                LogException(error);
            else
                m_Error = std::current_exception();
        }
    }
    void LetOut() const {
        if (m_Error)
            std::rethrow_exception(m_Error);
    }

private:
    std::exception_ptr m_Error;
};

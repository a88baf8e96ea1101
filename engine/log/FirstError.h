#pragma once

#include "engine/log/ScriptError.h"

#include <exception>

// For several steps that must all be done, even if one of them throws, such as a script's callback. Hold runs a step and
// keeps the first exception; later ones are logged. LetOut throws the one that was kept.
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

#pragma once

#include <exception>

// Where several steps must be done although one of them fails, such as a script: what is left to do is done, then the first
// error comes out.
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
        } catch (...) {
            if (!m_Error)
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

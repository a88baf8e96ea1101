#include "engine/frame/Routine.h"

#include <stdexcept>

void RoutineState::Reset() {
    throw std::logic_error("Not supported: a routine can't begin again. Make a new one for each run");
}

bool detail::CoroutineState::Advance() {
    if (!m_Frame)
        return false;
    if (m_IsRunning)
        throw std::logic_error("A routine can't advance itself");
    m_IsRunning = true;
    m_Frame.resume();
    m_IsRunning = false;
    if (!m_Frame.done())
        return true;
    const std::exception_ptr error = std::move(m_Promise.Error);
    Release();
    if (error)
        std::rethrow_exception(error);
    return false;
}

void detail::CoroutineState::Release() {
    if (const std::coroutine_handle<> frame = std::exchange(m_Frame, {}))
        frame.destroy();
}

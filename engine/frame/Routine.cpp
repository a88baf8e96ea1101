/*
 * Drives the coroutine frame behind a routine: Step resumes it to its next wait, and Release
 * destroys it.
 */
#include "engine/frame/Routine.h"

#include "engine/frame/RoutineRunner.h"

#include <stdexcept>

bool RoutineState::Advance() { return Routines::Runner::AdvanceByHand(*this); }

void RoutineState::Reset() { throw std::logic_error("Not supported: a routine can't begin again. Make a new one for each run"); }

bool detail::CoroutineState::Step() {
    m_Frame.resume();
    if (m_Promise.Error)
        std::rethrow_exception(m_Promise.Error);
    return !m_Frame.done();
}

void detail::CoroutineState::Release() {
    // Emptied before the destroy, so that the destructor's Release after an earlier one does
    // nothing.
    if (const std::coroutine_handle<> frame = std::exchange(m_Frame, {}))
        frame.destroy();
}

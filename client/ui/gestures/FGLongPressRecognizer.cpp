/*
 * Starts a timer when a finger lands and recognizes the press if the finger is still near that
 * place when the time is up. The timer is a routine that looks at waitingForPress once per frame,
 * and the touch handlers stop it by clearing that flag. Lifting and moving too far both go through
 * EndPress.
 */
#include "client/ui/gestures/FGLongPressRecognizer.h"

#include "client/ui/gestures/Fingrid.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"

using enum FGGestureRecognizerState;

bool FGLongPressRecognizer::onTouchesStarted(const FGTouches& touches) {
    const bool isCountRight = requiredTouchesCount == AnyTouchesCount || std::ssize(touches) == requiredTouchesCount;
    if (waitingForPress || state() != Possible || !isCountRight) {
        // With a fixed number, a further finger stops the wait: if 1 is required, a second one
        // makes 2. With AnyTouchesCount it changes nothing.
        if (requiredTouchesCount != AnyTouchesCount)
            waitingForPress = false;
        return false;
    }
    Track(FirstNew(touches));
    beginLocation = touchLocation();
    // Has to be true before the routine reads it for the first time.
    waitingForPress = true;
    Fingrid::instance().StopRoutine(m_Timer);  // the timer of a press that has ended in this very frame
    m_Timer = Fingrid::instance().StartRoutine(WaitForPress());
    SetState(Began);
    return false;
}

Routine FGLongPressRecognizer::WaitForPress() {
    // Fixed at the start: a press from 10.0 with 0.5 seconds is recognized in the first frame at
    // 10.5 or later.
    const float pressEndTime = Clock::Time() + minimumPressDuration;
    while (waitingForPress && Clock::Time() < pressEndTime)
        co_await NextFrame();
    waitingForPress = false;
    // The loop also ends when the flag was cleared, so time and state are checked once more.
    if (Clock::Time() >= pressEndTime && state() == Began)
        SetState(RecognizedAndStillRecognizing);
}

void FGLongPressRecognizer::onTouchesMoved(const FGTouches&) {
    const bool isUnderWay = state() == Began || state() == RecognizedAndStillRecognizing;
    const float way = (trackedTouches.front()->position - beginLocation).Length();
    if (isUnderWay && way / Fingrid::ScreenPixelsPerCm() > allowableMovementCm)
        EndPress();
}

void FGLongPressRecognizer::onTouchesFinished(const FGTouches&) { EndPress(); }

void FGLongPressRecognizer::EndPress() {
    // Runs when the method is left, so the listeners still see the recognized state.
    const Finally end{[this] {
        waitingForPress = false;
        SetState(FailedOrEnded);
    }};
    if (state() == RecognizedAndStillRecognizing)
        gestureCompleteEvent(this);
}

void FGLongPressRecognizer::raiseRecognizedEvent() { gestureRecognizedEvent(this); }

const Class<FGLongPressRecognizer> FGLongPressRecognizer::s_Class("FGLongPressRecognizer", [](Builder<FGLongPressRecognizer>& c) {
    c.Base<FGAbstractGestureRecognizer>();
});

/*
 * Turns the direction from targetPosition to a single finger into steps of rotation. Landing
 * stores the first angle, and each movement passes the new one to TurnTo of the base class, which
 * takes the difference and sets the state.
 */
#include "client/ui/gestures/FGOneFingerRotationRecognizer.h"

#include "engine/object/Class.h"

using enum FGGestureRecognizerState;

bool FGOneFingerRotationRecognizer::onTouchesStarted(const FGTouches& touches) {
    if (state() != Possible)
        return false;
    Track(FirstNew(touches));
    deltaRotation = 0;
    // Needs the tracked finger, so Track comes first. It is what the first movement is compared
    // with: from 90 to 80 degrees is a turn of 10.
    previousAngle = AngleOfFinger();
    SetState(Began);
    return false;
}

void FGOneFingerRotationRecognizer::onTouchesMoved(const FGTouches&) { TurnTo(AngleOfFinger()); }

void FGOneFingerRotationRecognizer::onTouchesFinished(const FGTouches&) {
    // Ends the gesture only after the listeners were called.
    const Finally end{[this] { SetState(FailedOrEnded); }};
    if (state() == RecognizedAndStillRecognizing)
        gestureCompleteEvent(this);
}

void FGOneFingerRotationRecognizer::raiseRecognizedEvent() { gestureRecognizedEvent(this); }

const Class<FGOneFingerRotationRecognizer> FGOneFingerRotationRecognizer::s_Class(
    "FGOneFingerRotationRecognizer", [](Builder<FGOneFingerRotationRecognizer>& c) { c.Base<FGRotationRecognizer>(); });

/*
 * Turns the place of the fingers within a rectangle into a value on two axes. A landing finger
 * goes through the same steps as a moving one, so the value is there at once, and a lift sets it
 * back to zero.
 */
#include "client/ui/gestures/FGTouchPadRecognizer.h"

#include "engine/base/Format.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <cmath>

using enum FGGestureRecognizerState;

bool FGTouchPadRecognizer::onTouchesStarted(const FGTouches& touches) {
    if (state() != Possible)
        return false;
    TrackNew(touches);
    SetState(Began);
    onTouchesMoved(touches);
    return false;
}

void FGTouchPadRecognizer::onTouchesMoved(const FGTouches&) {
    if ((state() != Began && state() != RecognizedAndStillRecognizing) || !boundaryFrame)
        return;
    const Vector2 offset = touchLocation() - boundaryFrame->center();
    value = {ValueOf(offset.x, boundaryFrame->width), ValueOf(offset.y, boundaryFrame->height)};
    SetState(RecognizedAndStillRecognizing);
}

float FGTouchPadRecognizer::ValueOf(float offset, float size) const {
    // With a size of 200, an offset of 50 gives 0.5 and one of -150 is held at -1. The curve gets
    // the distance without its sign, so both sides respond alike.
    const float part = std::clamp(offset / (size * 0.5f), -1.0f, 1.0f);
    return inputCurve.Evaluate(std::abs(part)) * (part < 0 ? -1.0f : 1.0f);
}

void FGTouchPadRecognizer::onTouchesFinished(const FGTouches& touches) {
    ForgetLifted();
    // Runs on leaving the method, so listeners of gestureCompleteEvent can still read the last
    // value.
    const Finally end{[this] {
        value = {};
        SetState(FailedOrEnded);
    }};
    if (state() == RecognizedAndStillRecognizing)
        gestureCompleteEvent(this);
}

std::string FGTouchPadRecognizer::ToString() const { return Format("[{0}] state: {1}, value: {2}", ClassName(), state(), value); }

void FGTouchPadRecognizer::raiseRecognizedEvent() { gestureRecognizedEvent(this); }

const Class<FGTouchPadRecognizer> FGTouchPadRecognizer::s_Class("FGTouchPadRecognizer", [](Builder<FGTouchPadRecognizer>& c) {
    c.Base<FGAbstractGestureRecognizer>();
});

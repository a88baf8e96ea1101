/*
 * Watches the direction from the first tracked finger to the second and reports by how much each
 * movement turns it. Without a minimum, the gesture begins on landing. With one, it waits in
 * Possible until the fingers have turned far enough from startAngle. TurnTo makes the single step,
 * here and in FGOneFingerRotationRecognizer.
 */
#include "client/ui/gestures/FGRotationRecognizer.h"

#include "engine/base/Format.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"

#include <cmath>

using enum FGGestureRecognizerState;

bool FGRotationRecognizer::onTouchesStarted(const FGTouches& touches) {
    if (state() != Possible || !TrackNew(touches, 2))
        return false;
    if (minimumRotationToRecognize != 0) {
        // The state stays Possible, which tells onTouchesMoved that it still has to compare with
        // startAngle.
        startAngle = AngleOfPair();
        return false;
    }
    deltaRotation = 0;
    previousAngle = AngleOfPair();
    SetState(Began);
    return false;
}

void FGRotationRecognizer::onTouchesMoved(const FGTouches&) {
    if (trackedTouches.size() != 2)
        return;
    const float angle = AngleOfPair();
    if (state() != Possible)
        return TurnTo(angle);
    // Turns in both directions count, and exactly the minimum isn't enough. From 355 degrees with
    // a minimum of 10, an angle of 4 is a turn of 9 and waits, while 6 is a turn of 11 and begins.
    if (std::fabs(Math::AngleDifference(angle, startAngle)) <= minimumRotationToRecognize)
        return;
    // Both start here, so the turn made up to this point isn't reported.
    referenceAngle = previousAngle = angle;
    deltaRotation = 0;
    SetState(Began);
}

void FGRotationRecognizer::TurnTo(float angle) {
    // Relative to the movement before, so previousAngle must be set before the first call and is
    // only replaced after the difference is taken.
    deltaRotation = Math::AngleDifference(angle, previousAngle);
    previousAngle = angle;
    SetState(RecognizedAndStillRecognizing);
}

void FGRotationRecognizer::onTouchesFinished(const FGTouches&) {
    ForgetLifted();
    // Runs after the listeners, who still see the last deltaRotation. accumulatedRotation() is 0
    // for them already if only one finger is left.
    const Finally end{[this] {
        // The other finger waits for a new second one.
        const bool goesOn = trackedTouches.size() == 1;
        (goesOn ? deltaRotation : referenceAngle) = 0;
        SetState(goesOn ? Possible : FailedOrEnded);
    }};
    if (state() == RecognizedAndStillRecognizing)
        gestureCompleteEvent(this);
}

float FGRotationRecognizer::accumulatedRotation() const {
    return trackedTouches.size() == 2 ? Math::AngleDifference(AngleOfPair(), referenceAngle) : 0;
}

float FGRotationRecognizer::AngleOfPair() const { return angleBetweenPoints(trackedTouches[0]->position, trackedTouches[1]->position); }

float FGRotationRecognizer::angleBetweenPoints(Vector2 a, Vector2 b) {
    const Vector2 way = b - a;
    const float angle = Angle(way, {1, 0});
    // Angle doesn't tell up from down, so ways that point down are mirrored: straight down is 90
    // and becomes 270. Repeat turns a result of 360 into 0.
    return way.y < 0 ? Math::Repeat(360 - angle, 360) : angle;
}

std::string FGRotationRecognizer::ToString() const {
    return Format("[{0}] state: {1}, location: {2}, rotation: {3}", ClassName(), state(), touchLocation(), deltaRotation);
}

void FGRotationRecognizer::raiseRecognizedEvent() { gestureRecognizedEvent(this); }

const Class<FGRotationRecognizer> FGRotationRecognizer::s_Class("FGRotationRecognizer", [](Builder<FGRotationRecognizer>& c) {
    c.Base<FGAbstractGestureRecognizer>();
});

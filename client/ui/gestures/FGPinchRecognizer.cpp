/*
 * Measures the distance between two fingers and reports how each movement changes it. In Possible
 * it is compared with the distance at landing, the movement that changes it enough sets the base
 * for all scales, and later ones are reported relative to that base. When one finger lifts, the
 * other stays tracked for the next pinch.
 */
#include "client/ui/gestures/FGPinchRecognizer.h"

#include "client/ui/gestures/Fingrid.h"
#include "engine/base/Format.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <cmath>

using enum FGGestureRecognizerState;

bool FGPinchRecognizer::onTouchesStarted(const FGTouches& touches) {
    if (state() == Possible && TrackNew(touches, 2))
        touchDownDistanceCm = distanceBetweenTouchesCm();
    return false;
}

void FGPinchRecognizer::onTouchesMoved(const FGTouches&) {
    if (trackedTouches.size() != 2)
        return;
    const float distance = distanceBetweenTouchesCm();
    if (state() == Possible) {
        // Counts in both directions. With a minimum of 0 nothing is smaller, so the first movement
        // begins the gesture.
        if (std::fabs(distance - touchDownDistanceCm) < minimumScaleDistanceToRecognize)
            return;
        deltaScale = 0;
        // The base is the distance now, not the one at landing, so the scale starts at 1 without a
        // jump.
        initialDistanceCm = previousDistanceCm = distance;
        return SetState(Began);
    }
    // Divided by the initial distance, so that the steps add up: from 4 over 5 to 6 cm gives 0.25
    // + 0.25, and accumulatedScale() is 1.5.
    deltaScale = (distance - previousDistanceCm) / initialDistanceCm;
    previousDistanceCm = distance;
    SetState(RecognizedAndStillRecognizing);
}

void FGPinchRecognizer::onTouchesFinished(const FGTouches&) {
    ForgetLifted();
    // Runs after the listeners, who still see the last deltaScale.
    const Finally end{[this] {
        // The other finger waits for a new second one.
        const bool goesOn = trackedTouches.size() == 1;
        if (goesOn)
            deltaScale = 0;
        SetState(goesOn ? Possible : FailedOrEnded);
    }};
    if (state() == RecognizedAndStillRecognizing)
        gestureCompleteEvent(this);
}

// Never 0: scales are computed by dividing by this.
float FGPinchRecognizer::distanceBetweenTouchesCm() const {
    // The lower limit is in pixels and applies before the conversion to centimetres.
    return std::max(0.0001f, Distance(trackedTouches[0]->position, trackedTouches[1]->position)) / Fingrid::ScreenPixelsPerCm();
}

std::string FGPinchRecognizer::ToString() const { return Format("[{0}] state: {1}, deltaScale: {2}", ClassName(), state(), deltaScale); }

void FGPinchRecognizer::raiseRecognizedEvent() { gestureRecognizedEvent(this); }

const Class<FGPinchRecognizer> FGPinchRecognizer::s_Class("FGPinchRecognizer", [](Builder<FGPinchRecognizer>& c) {
    c.Base<FGAbstractGestureRecognizer>();
});

/*
 * Turns movements of the fingers' common location into the steps of a drag. While the state is
 * Began, the steps are only added up; from minDistanceToPanCm on, they are reported. Whenever the
 * set of fingers changes, previousLocation has to be taken anew, because the location then jumps
 * although no finger has moved.
 */
#include "client/ui/gestures/FGPanRecognizer.h"

#include "client/ui/gestures/Fingrid.h"
#include "engine/base/Format.h"
#include "engine/object/Class.h"

using enum FGGestureRecognizerState;

bool FGPanRecognizer::HasRightNumber() const {
    const auto count = std::ssize(trackedTouches);
    return count >= minimumNumberOfTouches && count <= maximumNumberOfTouches;
}

bool FGPanRecognizer::onTouchesStarted(const FGTouches& touches) {
    if (followsOneTouch && !trackedTouches.empty())
        return false;
    // `touches` has all fingers on the screen, so those that are followed already count twice: a second finger that lands later ends
    // the drag of the first.
    if (!followsOneTouch && std::ssize(trackedTouches) + std::ssize(touches) > maximumNumberOfTouches) {
        // With one finger followed and a second one landing, 1 + 2 is more than the default 2. Two
        // that land together give 0 + 2 and go on.
        SetState(FailedOrEnded);
        return false;
    }
    TrackNew(touches, followsOneTouch ? 1 : maximumNumberOfTouches);
    m_StartPoint = trackedTouches.front()->position;
    if (!HasRightNumber())
        return false;
    // Without this, a finger at x = 100 that is joined by one at 300 would seem to move by 100, as
    // the middle is now at 200.
    previousLocation = touchLocation();
    // A drag that is under way goes on with the new finger and doesn't have to cover the distance
    // again.
    if (state() != RecognizedAndStillRecognizing) {
        totalDeltaMovementInCm = 0;
        SetState(Began);
    }
    return false;
}

void FGPanRecognizer::onTouchesMoved(const FGTouches&) {
    if (!HasRightNumber())
        return;
    const Vector2 location = touchLocation();
    deltaTranslation = location - previousLocation;
    deltaTranslationCm = deltaTranslation.Length() / Fingrid::ScreenPixelsPerCm();
    previousLocation = location;
    if (state() == Began) {
        // Lengths are added, not vectors: 0.3 cm to the right and 0.3 back make 0.6, which is
        // enough for a minimum of 0.5.
        totalDeltaMovementInCm += deltaTranslationCm;
        if (totalDeltaMovementInCm < minDistanceToPanCm)
            return;
    }
    SetState(RecognizedAndStillRecognizing);
}

void FGPanRecognizer::onTouchesFinished(const FGTouches&) {
    // Taken before ForgetLifted, so the lifted finger still counts.
    m_EndPoint = touchLocation();
    ForgetLifted();
    if (std::ssize(trackedTouches) >= minimumNumberOfTouches) {
        previousLocation = touchLocation();
        return SetState(RecognizedAndStillRecognizing);
    }
    const Finally end{[this] { SetState(FailedOrEnded); }};
    if (state() == RecognizedAndStillRecognizing)
        gestureCompleteEvent(this);
}

std::string FGPanRecognizer::ToString() const {
    return Format("[{0}] state: {1}, location: {2}, deltaTranslation: {3}", ClassName(), state(), touchLocation(), deltaTranslation);
}

void FGPanRecognizer::raiseRecognizedEvent() { gestureRecognizedEvent(this); }

const Class<FGPanRecognizer> FGPanRecognizer::s_Class("FGPanRecognizer", [](Builder<FGPanRecognizer>& c) {
    c.Base<FGAbstractGestureRecognizer>();
});

/*
 * Collects positions from landing to lifting and accepts them as a swipe if they were quick, far
 * enough and nearly straight. onTouchesStarted begins the list and the clock, and the other
 * handlers append to the list. checkSwipeCriteria judges it, after each movement if
 * triggerWhenCriteriaMet is set, and on lifting if nothing was recognized before. It stores speed
 * and direction before the state changes to Recognized.
 */
#include "client/ui/gestures/FGSwipeRecognizer.h"

#include "client/ui/gestures/Fingrid.h"
#include "engine/base/Format.h"
#include "engine/frame/Clock.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"

#include <cmath>

using enum FGGestureRecognizerState;

namespace {

// An angle exactly between two directions belongs to the later one in the list.
FGSwipeDirection DirectionOf(Vector2 way) {
    using enum FGSwipeDirection;
    // Each entry covers 45 degrees: DownRight reaches from 22.5 to 67.5, Down from there to 112.5.
    constexpr FGSwipeDirection Clockwise[] = {DownRight, Down, DownLeft, Left, UpLeft, Up, UpRight};  // the first from 22.5 degrees on
    const float angle = std::atan2(way.y, way.x) * Math::RadiansToDegrees;
    // atan2 counts against the clock, the list with it. A way of (1, -1) gives -45, then 315, and
    // finally 45, which is DownRight.
    const float clockwise = 360 - (angle < 0 ? angle + 360 : angle);
    // Goes backwards, so that 67.5, which fits two entries, yields Down.
    for (int i = 6; i >= 0; --i)
        if (const float from = 22.5f + 45 * static_cast<float>(i); clockwise >= from && clockwise <= from + 45)
            return Clockwise[i];
    // Below 22.5 or above 337.5. A way straight to the right arrives here as 360.
    return Right;
}

}  // namespace

bool FGSwipeRecognizer::IsTooSlow() const { return timeToSwipe > 0 && Clock::Time() - startTime > timeToSwipe; }

bool FGSwipeRecognizer::onTouchesStarted(const FGTouches& touches) {
    if (state() == Began && IsTooSlow())  // the finger that was followed has been down for too long to swipe
        SetState(FailedOrEnded);
    if (state() != Possible)
        return false;
    TrackNew(touches, maximumNumberOfTouches);
    if (std::ssize(trackedTouches) < minimumNumberOfTouches)
        trackedTouches = touches;  // also takes fingers that rested on the screen before
    // The state stays Possible, so the next landing tries again. If two fingers are needed, the
    // first is dropped here, and when the second lands, the assignment above takes both.
    if (std::ssize(trackedTouches) < minimumNumberOfTouches || std::ssize(trackedTouches) > maximumNumberOfTouches) {
        trackedTouches.clear();
        return false;
    }
    // Replaces the points of the swipe before.
    samplePoints = {trackedTouches.front()->position};
    startTime = Clock::Time();
    SetState(Began);
    return false;
}

void FGSwipeRecognizer::onTouchesMoved(const FGTouches& touches) {
    if (state() != Began)
        return;
    samplePoints.push_back(touches.front()->position);
    // Failing the check doesn't end the swipe: the next movement is judged again with one more
    // point.
    if (triggerWhenCriteriaMet && checkSwipeCriteria())
        SetState(Recognized);
}

void FGSwipeRecognizer::onTouchesFinished(const FGTouches& touches) {
    // A swipe that was recognized during the movement must not be judged a second time.
    if (state() != Began)
        return;
    samplePoints.push_back(touches.front()->position);
    SetState(checkSwipeCriteria() ? Recognized : FailedOrEnded);
}

// Writes the speed and the direction only on success, so after a failed attempt they are still
// those of the last swipe.
bool FGSwipeRecognizer::checkSwipeCriteria() {
    if (IsTooSlow())
        return false;
    const float distance = Distance(startPoint(), endPoint());
    const float distanceCm = distance / Fingrid::ScreenPixelsPerCm();
    if (distanceCm < minDistanceToSwipeCm)
        return false;
    float way = 0;
    for (std::size_t i = 1; i < samplePoints.size(); ++i)
        way += Distance(samplePoints[i - 1], samplePoints[i]);
    // The path may be at most a tenth longer than the straight line. 100 pixels to the right and
    // then 100 up make 200, but the line is about 141 and allows 155, so this corner is no swipe.
    if (way > 1.1f * distance)
        return false;
    // Centimetres per second, averaged since the landing: 3 cm in 0.2 seconds are 15.
    m_SwipeVelocity = distanceCm / (Clock::Time() - startTime);
    m_CompletedSwipeDirection = DirectionOf(endPoint() - startPoint());
    return true;
}

std::string FGSwipeRecognizer::ToString() const {
    return Format("{0}, swipe direction: {1}, swipe velocity: {2}, start point: {3}, end point: {4}",
                  FGAbstractGestureRecognizer::ToString(), m_CompletedSwipeDirection, m_SwipeVelocity, startPoint(), endPoint());
}

void FGSwipeRecognizer::raiseRecognizedEvent() { gestureRecognizedEvent(this); }

// The list is kept by hand: a direction that is added to the enumeration needs its own entry here.
static const Class<FGSwipeDirection> s_Directions("FGSwipeDirection", [](Builder<FGSwipeDirection>& c) {
    using enum FGSwipeDirection;
    c.Value("Left", Left);
    c.Value("Right", Right);
    c.Value("Up", Up);
    c.Value("Down", Down);
    c.Value("UpLeft", UpLeft);
    c.Value("DownLeft", DownLeft);
    c.Value("UpRight", UpRight);
    c.Value("DownRight", DownRight);
});

const Class<FGSwipeRecognizer> FGSwipeRecognizer::s_Class("FGSwipeRecognizer", [](Builder<FGSwipeRecognizer>& c) {
    c.Base<FGAbstractGestureRecognizer>();
});

/*
 * Follows one finger from where it lands and recognizes the stroke as soon as the finger is
 * farther than minimumDistance from there. onTouchesStarted keeps the start point and the start
 * time, and each movement is measured against both. A finger that lifts or runs out of time before
 * that has failed. The vector that IsStroke stored last then decides which of the direction
 * listeners are called.
 */
#include "client/ui/gestures/FGAngleSwipeRecognizer.h"

#include "client/ui/gestures/Fingrid.h"
#include "engine/base/Format.h"
#include "engine/frame/Clock.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"

#include <cmath>
#include <utility>

using enum FGGestureRecognizerState;

// Exactly timeToSwipe is still in time. With 0 or less there is no limit.
bool FGAngleSwipeRecognizer::IsTooSlow() const { return timeToSwipe > 0 && Clock::Time() - swipeStartTime > timeToSwipe; }

bool FGAngleSwipeRecognizer::onTouchesStarted(const FGTouches& touches) {
    if (state() == Began && IsTooSlow())  // the finger that was followed is only resting by now
        SetState(FailedOrEnded);
    // The state is read again, so after the failure above the new finger is followed only if the
    // recognizer is back at Possible.
    if (state() != Possible)
        return false;
    Track(FirstNew(touches));
    m_StartPoint = touchLocation();
    swipeStartTime = Clock::Time();
    SetState(Began);
    return false;
}

void FGAngleSwipeRecognizer::onTouchesMoved(const FGTouches&) {
    if (state() != Began)
        return;
    // Comes before the distance, so a finger that gets far enough too late fails.
    if (IsTooSlow())
        return SetState(FailedOrEnded);
    if (IsStroke(trackedTouches.front()->position))
        SetState(Recognized);
}

void FGAngleSwipeRecognizer::onTouchesFinished(const FGTouches&) { SetState(FailedOrEnded); }

// Measures the straight way from the start, not the path: a finger that turns back gets nearer
// again. The fields are written before the test, so they also change when the result is false.
bool FGAngleSwipeRecognizer::IsStroke(Vector2 position) {
    m_EndPoint = position;
    m_SwipeVelVector = position - m_StartPoint;
    m_SwipeVelocity = (m_SwipeVelVector / Fingrid::ScreenPixelsPerCm()).Length();
    m_SwipeAngle = std::atan2(m_SwipeVelVector.y, m_SwipeVelVector.x) * Math::RadiansToDegrees;
    // atan2 gives -180 to 180. A stroke straight down gives -90, which becomes 270.
    if (m_SwipeAngle < 0)
        m_SwipeAngle += 360;
    return minimumDistance < m_SwipeVelocity;
}

// --- Listeners ---

void FGAngleSwipeRecognizer::raiseRecognizedEvent() {
    gestureRecognizedEvent(this);
    fireAngleRecognizedEvents();
}

void FGAngleSwipeRecognizer::fireAngleRecognizedEvents() {
    // Because of the copy, a listener that is removed during this round is still called, and one
    // that is added waits for the next stroke.
    const std::vector<AngleSubscription> subscriptions = angleSubscriptions;  // listeners may add and remove some
    for (const AngleSubscription& each : subscriptions)
        if (Angle(each.Direction, m_SwipeVelVector) < each.Varience)
            each.Action(this);
}

void FGAngleSwipeRecognizer::addAngleRecogizedEvents(Action action, Vector2 direction, float variance) {
    angleSubscriptions.push_back({variance, direction, std::move(action)});
}

void FGAngleSwipeRecognizer::removeAngleRecognizedEvents(const Action& action) {
    std::erase_if(angleSubscriptions, [&action](const AngleSubscription& each) { return each.Action == action; });
}

std::string FGAngleSwipeRecognizer::ToString() const {
    return Format("{0}, velocity: {1}, angle: {2}, start point: {3}, end point: {4}", FGAbstractGestureRecognizer::ToString(),
                  m_SwipeVelocity, m_SwipeAngle, m_StartPoint, m_EndPoint);
}

const Class<FGAngleSwipeRecognizer> FGAngleSwipeRecognizer::s_Class("FGAngleSwipeRecognizer", [](Builder<FGAngleSwipeRecognizer>& c) {
    c.Base<FGAbstractGestureRecognizer>();
});

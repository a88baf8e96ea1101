#include "client/ui/gestures/FGTapRecognizer.h"

#include "client/ui/gestures/Fingrid.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"

#include <cmath>

using enum FGGestureRecognizerState;

// Each finger can tap by itself, whatever others do: a thumb may rest on the screen, or be on the joystick meanwhile. Only those that
// have to be down together wait for each other.
bool FGTapRecognizer::onTouchesStarted(const FGTouches& touches) {
    if (numberOfTouchesRequired <= 1)
        TrackNew(touches);
    else if (state() != Possible || !TrackNew(touches, numberOfTouchesRequired))
        return false;
    SetState(Began);
    return true;
}

void FGTapRecognizer::onTouchesMoved(const FGTouches&) {
    const float limit = maxTapMovementCm * Fingrid::ScreenPixelsPerCm();
    const auto hasMoved = [limit](const auto& touch) {
        const Vector2 way = touch->position - touch->startPosition;
        return std::abs(way.x) > limit || std::abs(way.y) > limit;
    };
    if (std::erase_if(trackedTouches, hasMoved) && (trackedTouches.empty() || numberOfTouchesRequired > 1))
        SetState(FailedOrEnded);
}

void FGTapRecognizer::onTouchesFinished(const FGTouches&) {
    if (numberOfTouchesRequired > 1)
        return SetState(state() == Began && EndsTaps(*trackedTouches.back()) ? Recognized : FailedOrEnded);
    const FGTouches fingers = trackedTouches;
    const Finally goOn{[&] {
        trackedTouches = fingers;
        ForgetLifted();
        SetState(trackedTouches.empty() ? Possible : Began);
    }};
    for (const auto& finger : fingers)
        if (finger->phase == TouchPhase::Ended && EndsTaps(*finger)) {
            trackedTouches = {finger};
            NoteWhereItLanded(*finger);
            SetState(Recognized);
        }
}

// Counts a tap of this finger. Returns whether it is the last one that is needed: all taps have to fit into maxTapDuration, one after
// the other.
bool FGTapRecognizer::EndsTaps(const FGTouch& finger) {
    const float now = Clock::Time();
    if (now - finger.startTime > maxTapDuration)
        return false;
    if (tapsCompleted == 0 || finger.startTime < lastTapTime || now - tapStartTime > maxTapDuration) {
        tapsCompleted = 0;
        tapStartTime = finger.startTime;
    }
    lastTapTime = now;
    if (++tapsCompleted < numberOfTapsRequired)
        return false;
    tapsCompleted = 0;
    return true;
}

void FGTapRecognizer::raiseRecognizedEvent() { gestureRecognizedEvent(this); }

const Class<FGTapRecognizer> FGTapRecognizer::s_Class("FGTapRecognizer", [](Builder<FGTapRecognizer>& c) {
    c.Base<FGAbstractGestureRecognizer>();
});

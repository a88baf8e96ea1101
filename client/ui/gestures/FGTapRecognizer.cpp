#include "client/ui/gestures/FGTapRecognizer.h"

#include "client/ui/gestures/Fingrid.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"

#include <cmath>

using enum FGGestureRecognizerState;

bool FGTapRecognizer::IsTooLate() const { return Clock::Time() - tapStartTime > maxTapDuration; }

bool FGTapRecognizer::onTouchesStarted(const FGTouches& touches) {
    if (IsTooLate() && tapsCompleted != 0 && tapsCompleted < numberOfTapsRequired)
        SetState(FailedOrEnded);
    if (state() != Possible || !TrackNew(touches, numberOfTouchesRequired))
        return false;
    tapStartTime = Clock::Time();
    tapsCompleted = 0;
    SetState(Began);
    return true;
}

void FGTapRecognizer::onTouchesMoved(const FGTouches& touches) {
    if (state() != Began)
        return;
    const float limit = maxTapMovementCm * Fingrid::ScreenPixelsPerCm();
    for (const auto& touch : touches)
        if (const Vector2 way = touch->position - touch->startPosition; std::abs(way.x) > limit || std::abs(way.y) > limit)
            return SetState(FailedOrEnded);
}

void FGTapRecognizer::onTouchesFinished(const FGTouches&) {
    if (state() != Began || IsTooLate())
        return SetState(FailedOrEnded);
    if (++tapsCompleted == numberOfTapsRequired)
        SetState(Recognized);
}

const Class<FGTapRecognizer> FGTapRecognizer::s_Class("FGTapRecognizer", [](Builder<FGTapRecognizer>& c) {
    c.Base<FGAbstractGestureRecognizer>();
});

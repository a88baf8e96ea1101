/*
 * Compares for each finger whether it is inside boundaryFrame with whether it is tracked, and acts
 * where the two differ. Enter and Exit change the state and raise the events themselves, so
 * raiseRecognizedEvent has nothing to do.
 */
#include "client/ui/gestures/FGAnyTouchRecognizer.h"

#include "engine/object/Class.h"

using enum FGGestureRecognizerState;

FGAnyTouchRecognizer::FGAnyTouchRecognizer(const FGRect& frame) {
    boundaryFrame = frame;
    // onTouchesMoved also has to see fingers that aren't tracked yet, as they may slide in.
    receivesAllTouches = true;
}

bool FGAnyTouchRecognizer::onTouchesStarted(const FGTouches& touches) {
    if (state() != Possible)
        return false;
    Enter(FirstNew(touches));
    return true;
}

void FGAnyTouchRecognizer::onTouchesMoved(const FGTouches& touches) {
    for (const auto& touch : touches) {
        // Read anew for each finger, since an Exit earlier in this loop changes what is tracked.
        const bool isInside = touchInBoundary(*touch), isTracked = isTrackingTouch(touch);
        // A finger that lifts in this frame doesn't enter any more: nothing would report that it leaves.
        if (isInside && !isTracked && touch->phase != TouchPhase::Ended)
            Enter(touch);
        else if (!isInside && isTracked)
            Exit();
    }
}

void FGAnyTouchRecognizer::onTouchesFinished(const FGTouches& touches) {
    for (const auto& touch : touches)
        if (touch->phase == TouchPhase::Ended && isTrackingTouch(touch))
            Exit();
}

void FGAnyTouchRecognizer::Enter(const std::shared_ptr<FGTouch>& touch) {
    Track(touch);
    SetState(RecognizedAndStillRecognizing);
    // Track comes first, so the new finger is counted: 1 means that no other one was there.
    if (trackedTouches.size() == 1)
        onEnteredEvent(this);
}

// The state has already ended when the listeners are called.
void FGAnyTouchRecognizer::Exit() {
    SetState(FailedOrEnded);
    onExitedEvent(this);
}

const Class<FGAnyTouchRecognizer> FGAnyTouchRecognizer::s_Class("FGAnyTouchRecognizer", [](Builder<FGAnyTouchRecognizer>& c) {
    c.Base<FGAbstractGestureRecognizer>();
});

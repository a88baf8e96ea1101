#include "client/ui/gestures/FGPanRecognizer.h"

#include "client/ui/gestures/Fingrid.h"
#include "engine/base/Format.h"
#include "engine/object/Class.h"

#include <algorithm>

using enum FGGestureRecognizerState;

bool FGPanRecognizer::HasRightNumber() const {
    const auto count = std::ssize(trackedTouches);
    return count >= minimumNumberOfTouches && count <= maximumNumberOfTouches;
}

static bool IsLifted(const std::shared_ptr<FGTouch>& touch) { return touch->phase == TouchPhase::Ended; }

bool FGPanRecognizer::onTouchesStarted(const FGTouches& touches) {
    // A finger may land in the frame in which the last one lifts: that drag ends first.
    if (!trackedTouches.empty() && std::ranges::all_of(trackedTouches, IsLifted))
        onTouchesFinished(touches);
    // Fingers that it follows count twice: a second one that lands later ends the drag of the first.
    if (std::ssize(trackedTouches) + std::ssize(touches) > maximumNumberOfTouches) {
        SetState(FailedOrEnded);
        return false;
    }
    for (const auto& touch : touches)
        if (touch->phase == TouchPhase::Began && touchInBoundary(*touch) && std::ssize(trackedTouches) < maximumNumberOfTouches) {
            Track(touch);
            m_StartPoint = trackedTouches.front()->position;
        }
    if (!HasRightNumber())
        return false;
    previousLocation = touchLocation();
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
        totalDeltaMovementInCm += deltaTranslationCm;
        if (totalDeltaMovementInCm < minDistanceToPanCm)
            return;
    }
    SetState(RecognizedAndStillRecognizing);
}

void FGPanRecognizer::onTouchesFinished(const FGTouches&) {
    if (std::ranges::none_of(trackedTouches, IsLifted))  // but some other finger
        return;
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

const Class<FGPanRecognizer> FGPanRecognizer::s_Class("FGPanRecognizer", [](Builder<FGPanRecognizer>& c) {
    c.Base<FGAbstractGestureRecognizer>();
});

#pragma once

#include "client/ui/gestures/FGRotationRecognizer.h"

// One finger that circles a point of the screen. Every movement is reported: minimumRotationToRecognize has no effect.
class FGOneFingerRotationRecognizer final : public FGRotationRecognizer {
public:
    // These are raised instead of the events of the base class.
    Event<FGOneFingerRotationRecognizer*> gestureRecognizedEvent;
    Event<FGOneFingerRotationRecognizer*> gestureCompleteEvent;

    Vector2 targetPosition;  // the point that the finger circles, in pixels

protected:
    bool onTouchesStarted(const FGTouches& touches) override;
    void onTouchesMoved(const FGTouches& touches) override;
    void onTouchesFinished(const FGTouches& touches) override;
    void raiseRecognizedEvent() override;

private:
    static const Class<FGOneFingerRotationRecognizer> s_Class;

    float AngleOfFinger() const { return angleBetweenPoints(targetPosition, trackedTouches.front()->position); }
};

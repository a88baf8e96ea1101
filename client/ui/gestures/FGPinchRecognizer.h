#pragma once

#include "client/ui/gestures/FGAbstractGestureRecognizer.h"

// Two fingers that move apart or together.
class FGPinchRecognizer final : public FGAbstractGestureRecognizer {
public:
    Event<FGPinchRecognizer*> gestureRecognizedEvent;  // for each movement after the one that begins the gesture
    Event<FGPinchRecognizer*> gestureCompleteEvent;    // one of the two has lifted

    float minimumScaleDistanceToRecognize = 0;  // centimetres that their distance has to change by

    float deltaScale = 0;          // how much the latest movement changed the distance, as a part of initialDistanceCm
    float initialDistanceCm = 0;   // the fingers' distance when it had changed by minimumScaleDistanceToRecognize
    float touchDownDistanceCm = 0;
    float previousDistanceCm = 0;  // after the latest movement
    float accumulatedScale() const { return previousDistanceCm / initialDistanceCm; }  // 1 at the beginning

    std::string ToString() const override;

protected:
    bool onTouchesStarted(const FGTouches& touches) override;
    void onTouchesMoved(const FGTouches& touches) override;
    void onTouchesFinished(const FGTouches& touches) override;
    void raiseRecognizedEvent() override;

private:
    static const Class<FGPinchRecognizer> s_Class;

    float distanceBetweenTouchesCm() const;
};

#pragma once

#include "client/ui/gestures/FGAbstractGestureRecognizer.h"

// Two fingers that turn around each other. Angles are degrees; clockwise turns count as positive.
class FGRotationRecognizer : public FGAbstractGestureRecognizer {
public:
    Event<FGRotationRecognizer*> gestureRecognizedEvent;  // for each movement after the gesture has begun
    Event<FGRotationRecognizer*> gestureCompleteEvent;    // one of the two has lifted

    float deltaRotation = 0;  // of the latest movement
    // How far the fingers have to turn. With 0, the gesture begins when the second finger lands.
    float minimumRotationToRecognize = 0;
    // The turn since the gesture was recognized, from -180 to 180; 0 without both fingers. Wrong if minimumRotationToRecognize is 0.
    float accumulatedRotation() const;

    // The direction from a to b, from 0 up to 360: 0 is to the right, 90 is up.
    static float angleBetweenPoints(Vector2 a, Vector2 b);

    std::string ToString() const override;

protected:
    bool onTouchesStarted(const FGTouches& touches) override;
    void onTouchesMoved(const FGTouches& touches) override;
    void onTouchesFinished(const FGTouches& touches) override;
    void raiseRecognizedEvent() override;

    void TurnTo(float angle);

    float previousAngle = 0;   // after the latest movement
    float startAngle = 0;      // when the second finger landed
    float referenceAngle = 0;  // when the fingers had turned far enough

private:
    static const Class<FGRotationRecognizer> s_Class;

    float AngleOfPair() const;
};

#pragma once

#include "client/ui/gestures/FGAbstractGestureRecognizer.h"
#include "engine/math/Curve.h"

// Makes a part of the screen a joystick: its value is how far the fingers' middle is from the middle of that part.
class FGTouchPadRecognizer final : public FGAbstractGestureRecognizer {
public:
    explicit FGTouchPadRecognizer(const FGRect& frame) { boundaryFrame = frame; }

    Event<FGTouchPadRecognizer*> gestureRecognizedEvent;  // when the first finger lands, and for each movement
    Event<FGTouchPadRecognizer*> gestureCompleteEvent;    // as soon as one finger lifts

    Curve inputCurve;  // turns the distance from the middle, 0 to 1, into the value
    Vector2 value;     // from -1 to 1 on each axis; 0 without fingers

    std::string ToString() const override;

protected:
    bool onTouchesStarted(const FGTouches& touches) override;
    void onTouchesMoved(const FGTouches& touches) override;
    void onTouchesFinished(const FGTouches& touches) override;
    void raiseRecognizedEvent() override;

private:
    static const Class<FGTouchPadRecognizer> s_Class;

    float ValueOf(float offset, float size) const;
};

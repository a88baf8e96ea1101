#pragma once

#include "client/ui/gestures/FGAbstractGestureRecognizer.h"
#include "engine/math/Curve.h"

// Makes a part of the screen a joystick: the fingers' middle against its own.
class FGTouchPadRecognizer final : public FGAbstractGestureRecognizer {
public:
    explicit FGTouchPadRecognizer(const FGRect& frame) { boundaryFrame = frame; }

    Event<FGTouchPadRecognizer*> gestureRecognizedEvent;  // when a finger lands or moves
    Event<FGTouchPadRecognizer*> gestureCompleteEvent;    // with the first lift

    Curve inputCurve;  // from how far out the fingers are, 0 to 1, to the value
    Vector2 value;     // -1 to 1 each; 0 without fingers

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

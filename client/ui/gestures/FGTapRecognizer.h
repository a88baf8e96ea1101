#pragma once

#include "client/ui/gestures/FGAbstractGestureRecognizer.h"

// One or more quick taps. All of them, from the first touch to the last lift, have to fit into the duration.
class FGTapRecognizer final : public FGAbstractGestureRecognizer {
public:
    explicit FGTapRecognizer(float maxDurationSeconds = 0.5f, float maxMovementCm = 1)
        : maxTapDuration(maxDurationSeconds), maxTapMovementCm(maxMovementCm) {}

    Event<FGTapRecognizer*> gestureRecognizedEvent;

    int numberOfTapsRequired = 1;
    int numberOfTouchesRequired = 1;  // fingers that have to be down together; the first lift of any ends the tap
    float maxTapDuration;             // seconds of game time
    float maxTapMovementCm;           // sideways, and as much up or down

protected:
    bool onTouchesStarted(const FGTouches& touches) override;
    void onTouchesMoved(const FGTouches& touches) override;
    void onTouchesFinished(const FGTouches& touches) override;
    void raiseRecognizedEvent() override;

private:
    static const Class<FGTapRecognizer> s_Class;

    bool EndsTaps(const FGTouch& finger);

    float tapStartTime = 0, lastTapTime = 0;
    int tapsCompleted = 0;
};

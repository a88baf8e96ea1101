#pragma once

#include "client/ui/gestures/FGAbstractGestureRecognizer.h"
#include "engine/frame/Routine.h"

// Recognizes a finger that stays where it landed, while the finger is still down.
class FGLongPressRecognizer final : public FGAbstractGestureRecognizer {
public:
    static constexpr int AnyTouchesCount = -1;

    explicit FGLongPressRecognizer(float minimumPressSeconds = 0.5f, float allowableMovementCm = 1,
                                   int requiredTouchesCount = AnyTouchesCount)
        : minimumPressDuration(minimumPressSeconds), requiredTouchesCount(requiredTouchesCount), allowableMovementCm(allowableMovementCm) {}

    Event<FGLongPressRecognizer*> gestureRecognizedEvent;
    Event<FGLongPressRecognizer*> gestureCompleteEvent;  // a recognized press has ended

    float minimumPressDuration;  // seconds of game time, above 0
    int requiredTouchesCount;    // how many fingers have to be on the screen, no more and no less, or AnyTouchesCount
    float allowableMovementCm;

protected:
    bool onTouchesStarted(const FGTouches& touches) override;
    void onTouchesMoved(const FGTouches& touches) override;
    void onTouchesFinished(const FGTouches& touches) override;
    void raiseRecognizedEvent() override;

private:
    static const Class<FGLongPressRecognizer> s_Class;

    Routine WaitForPress();
    void EndPress();

    Vector2 beginLocation;
    bool waitingForPress = false;
    RoutineHandle m_Timer;
};

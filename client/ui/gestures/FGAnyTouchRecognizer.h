#pragma once

#include "client/ui/gestures/FGAbstractGestureRecognizer.h"

// Reports when fingers enter a part of the screen, by landing or by sliding in, and when they leave it. When the first of several
// leaves, all of them count as gone; those that remain enter anew with the next movement.
class FGAnyTouchRecognizer final : public FGAbstractGestureRecognizer {
public:
    explicit FGAnyTouchRecognizer(const FGRect& frame);

    Event<FGAnyTouchRecognizer*> onEnteredEvent;
    Event<FGAnyTouchRecognizer*> onExitedEvent;

protected:
    bool onTouchesStarted(const FGTouches& touches) override;
    void onTouchesMoved(const FGTouches& touches) override;
    void onTouchesFinished(const FGTouches& touches) override;
    void raiseRecognizedEvent() override {}

private:
    static const Class<FGAnyTouchRecognizer> s_Class;

    void Enter(const std::shared_ptr<FGTouch>& touch);
    void Exit();
};

#pragma once

#include "client/ui/gestures/FGAbstractGestureRecognizer.h"

// Follows the fingers in a part of the screen. Reports when the first one enters, by landing or by sliding in, and when one of them leaves
// that part or lifts. Then all count as gone, and those that remain enter anew as soon as any finger moves. A finger that lands while
// another one is there only counts once any finger moves.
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

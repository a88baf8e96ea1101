#include "client/ui/gestures/FGTouch.h"

#include "engine/base/Format.h"

FGTouch& FGTouch::populateWithTouch(const Touch& touch) {
    position = touch.Position;
    deltaPosition = touch.DeltaPosition;
    deltaTime = touch.DeltaTime;
    tapCount = touch.TapCount;
    if (touch.Phase == TouchPhase::Began)
        startPosition = position;
    phase = touch.Phase == TouchPhase::Canceled ? TouchPhase::Ended : touch.Phase;
    return *this;
}

std::string ToText(const FGTouch& touch) {
    return Format("[FGTouch] fingerId: {0}, phase: {1}, position: {2}", touch.fingerId, touch.phase, touch.position);
}

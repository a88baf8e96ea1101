#pragma once

#include "client/ui/gestures/FGAbstractGestureRecognizer.h"

// A drag with one finger, or with two that land together. Once they have moved far enough, or one of two has lifted, each movement of the
// point between them is reported. A finger that lands later ends the drag without gestureCompleteEvent, unless followsOneTouch is true or
// maximumNumberOfTouches is large enough: 3 for a second finger, 5 for a third.
class FGPanRecognizer final : public FGAbstractGestureRecognizer {
public:
    explicit FGPanRecognizer(float minDistanceCm = 0.5f) : minDistanceToPanCm(minDistanceCm) {}

    Event<FGPanRecognizer*> gestureRecognizedEvent;
    Event<FGPanRecognizer*> gestureCompleteEvent;

    float minDistanceToPanCm;  // how far the fingers have to move, there and back included
    int minimumNumberOfTouches = 1;
    int maximumNumberOfTouches = 2;
    bool followsOneTouch = false;  // ignores all fingers but the first: no other one ends the drag

    // Of the latest movement, in pixels and in centimetres.
    Vector2 deltaTranslation;
    float deltaTranslationCm = 0;
    float totalDeltaMovementInCm = 0;  // how far the fingers had moved when the drag was recognized

    // Where the first finger landed, and where the fingers' middle was when one lifted last. Touches that don't become a drag change
    // them, too.
    Vector2 startPoint() const { return m_StartPoint; }
    Vector2 endPoint() const { return m_EndPoint; }

    std::string ToString() const override;

protected:
    bool onTouchesStarted(const FGTouches& touches) override;
    void onTouchesMoved(const FGTouches& touches) override;
    void onTouchesFinished(const FGTouches& touches) override;
    void raiseRecognizedEvent() override;

private:
    static const Class<FGPanRecognizer> s_Class;

    bool HasRightNumber() const;

    Vector2 previousLocation;
    Vector2 m_StartPoint, m_EndPoint;
};

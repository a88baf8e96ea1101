#pragma once

#include "client/ui/gestures/FGAbstractGestureRecognizer.h"

// A drag with one or two fingers. Tells each movement of their middle once they have come far enough. A further finger than
// the most allowed ends it without a word.
class FGPanRecognizer final : public FGAbstractGestureRecognizer {
public:
    explicit FGPanRecognizer(float minDistanceCm = 0.5f) : minDistanceToPanCm(minDistanceCm) {}

    Event<FGPanRecognizer*> gestureRecognizedEvent;
    Event<FGPanRecognizer*> gestureCompleteEvent;

    float minDistanceToPanCm;  // of the way, there and back included
    int minimumNumberOfTouches = 1;
    int maximumNumberOfTouches = 2;
    bool followsOneTouch = false;  // whatever others do; none ends it

    // Of the latest movement, in pixels and in centimetres.
    Vector2 deltaTranslation;
    float deltaTranslationCm = 0;
    float totalDeltaMovementInCm = 0;  // until it was recognized

    // Where the fingers landed, and where they were when one lifted last. They hold until the next drag.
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

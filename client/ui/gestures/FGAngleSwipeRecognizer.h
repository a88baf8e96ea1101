#pragma once

#include "client/ui/gestures/FGAbstractGestureRecognizer.h"

#include <vector>

class FGAngleSwipeRecognizer;

// A listener for strokes in one direction only.
struct AngleSubscription {
    float Varience = 0;  // degrees that a stroke may be off to either side, exclusive
    Vector2 Direction;   // of any length
    Callback<void(FGAngleSwipeRecognizer*)> Action;
};

// A quick stroke of one finger, in any direction. It is recognized while the finger still moves, as soon as it has come far
// enough.
class FGAngleSwipeRecognizer final : public FGAbstractGestureRecognizer {
public:
    using Action = Callback<void(FGAngleSwipeRecognizer*)>;

    explicit FGAngleSwipeRecognizer(float minimumDistanceCm = 2) : minimumDistance(minimumDistanceCm) {}

    Event<FGAngleSwipeRecognizer*> gestureRecognizedEvent;

    // Adds a listener for one direction, which is called after gestureRecognizedEvent. The same action may be added for several
    // directions; removing it removes it from all of them.
    void addAngleRecogizedEvents(Action action, Vector2 direction, float variance);
    void removeAngleRecognizedEvents(const Action& action);
    void removeAllAngleRecongnizedEvents() { angleSubscriptions.clear(); }

    float timeToSwipe = 0.5f;  // seconds of game time in which it has to be done; 0: any
    float minimumDistance;     // centimetres it has to be longer than

    // Of the latest stroke, recognized or not.
    float swipeVelocity() const { return m_SwipeVelocity; }        // its length in centimetres
    float swipeAngle() const { return m_SwipeAngle; }              // from 0 to 360: 0 is to the right, 90 is up
    Vector2 swipeVelVector() const { return m_SwipeVelVector; }    // in pixels
    Vector2 startPoint() const { return m_StartPoint; }
    Vector2 endPoint() const { return m_EndPoint; }

    std::string ToString() const override;

protected:
    bool onTouchesStarted(const FGTouches& touches) override;
    void onTouchesMoved(const FGTouches& touches) override;
    void onTouchesFinished(const FGTouches& touches) override;
    void raiseRecognizedEvent() override;

private:
    static const Class<FGAngleSwipeRecognizer> s_Class;

    bool IsTooSlow() const;
    bool IsStroke(Vector2 position);
    void fireAngleRecognizedEvents();

    std::vector<AngleSubscription> angleSubscriptions;
    float swipeStartTime = 0;
    float m_SwipeVelocity = 0, m_SwipeAngle = 0;
    Vector2 m_SwipeVelVector, m_StartPoint, m_EndPoint;
};

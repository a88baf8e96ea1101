#pragma once

#include "client/ui/gestures/FGAbstractGestureRecognizer.h"

#include <vector>

// A swipe has one of the first eight directions. The others are bit masks of several, to test it with.
enum class FGSwipeDirection : int {
    Left = 1,
    Right = 2,
    Up = 4,
    Down = 8,
    UpLeft = 16,
    DownLeft = 32,
    UpRight = 64,
    DownRight = 128,

    Horizontal = Left | Right,
    Vertical = Up | Down,
    Cardinal = Horizontal | Vertical,
    DiagonalUp = UpLeft | UpRight,
    DiagonalDown = DownLeft | DownRight,
    DiagonalLeft = UpLeft | DownLeft,
    DiagonalRight = UpRight | DownRight,
    Diagonal = DiagonalUp | DiagonalDown,
    RightSide = Right | DiagonalRight,
    LeftSide = Left | DiagonalLeft,
    TopSide = Up | DiagonalUp,
    BottomSide = Down | DiagonalDown,
    All = Cardinal | Diagonal,
};

// A quick, long and straight stroke in one of eight directions.
class FGSwipeRecognizer final : public FGAbstractGestureRecognizer {
public:
    explicit FGSwipeRecognizer(float minDistanceCm = 2) : minDistanceToSwipeCm(minDistanceCm) {}

    Event<FGSwipeRecognizer*> gestureRecognizedEvent;

    float timeToSwipe = 0.5f;  // seconds of game time in which it has to be done; 0: any
    int minimumNumberOfTouches = 1;
    int maximumNumberOfTouches = 2;
    bool triggerWhenCriteriaMet = true;  // false: a swipe is only recognized when the finger lifts

    // Of the latest swipe. Touches that don't become a swipe change the points, but not the velocity and the direction.
    float swipeVelocity() const { return m_SwipeVelocity; }  // centimetres a second
    FGSwipeDirection completedSwipeDirection() const { return m_CompletedSwipeDirection; }
    Vector2 startPoint() const { return samplePoints.empty() ? Vector2{} : samplePoints.front(); }
    Vector2 endPoint() const { return samplePoints.empty() ? Vector2{} : samplePoints.back(); }

    std::string ToString() const override;

protected:
    bool onTouchesStarted(const FGTouches& touches) override;
    void onTouchesMoved(const FGTouches& touches) override;
    void onTouchesFinished(const FGTouches& touches) override;
    void raiseRecognizedEvent() override;

private:
    static const Class<FGSwipeRecognizer> s_Class;

    bool IsTooSlow() const;
    bool checkSwipeCriteria();

    const float minDistanceToSwipeCm;
    std::vector<Vector2> samplePoints;
    float startTime = 0;
    float m_SwipeVelocity = 0;
    FGSwipeDirection m_CompletedSwipeDirection{};
};

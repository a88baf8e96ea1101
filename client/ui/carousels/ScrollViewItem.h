#pragma once

#include "client/ui/carousels/ItemPose.h"
#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"
#include "engine/tween/Tween.h"

#include <vector>

template <class T> class Class;

// How an EnhancedScrollView turns. Left and Right: each page goes to the place of its left or right neighbour. Up and Down: in the
// direction of the last turn, if there was one.
enum class SlideType : int { Left = 0, Right = 1, Up = 2, Down = 3 };

// A page of an EnhancedScrollView, which adds this component to pages without one. In each turn, the page glides to the place, rotation
// and colour that a neighbour has when the turn begins.
class ScrollViewItem final : public Behaviour {
public:
    struct Neighbor {
        Ref<SceneObject> left, right;
    };
    Neighbor neighbor;

    // Starts a move of 0.3 seconds of game time. Does nothing while one is under way.
    void StartMove(SlideType direction);
    // Puts the page where its present move would end.
    void EndMove();

private:
    static const Class<ScrollViewItem> s_Class;

    bool IsUnderWay() const { return isMoving && m_Tweens.back()->IsRunning(); }
    void OnColorTweenDone(Tween::Handle) { isMoving = false; }

    Ref<SceneObject> target;
    bool isMoving = false;
    ItemPose targetPose;
    std::vector<Tween::Handle> m_Tweens;  // the last one ends the move
};

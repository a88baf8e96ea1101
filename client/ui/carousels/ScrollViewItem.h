#pragma once

#include "client/ui/carousels/ItemPose.h"
#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"
#include "engine/tween/Tween.h"

#include <vector>

template <class T> class Class;

// Where the pages of a ring go. Left and Right: each to the place of that neighbour. Up and Down: to that of the neighbour whose place
// it took last.
enum class SlideType : int { Left = 0, Right = 1, Up = 2, Down = 3 };

// A page of an EnhancedScrollView, which adds this component to pages without one. It glides to the place, rotation and colour that a
// neighbour has at that moment.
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

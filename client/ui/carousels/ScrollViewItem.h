#pragma once

#include "client/ui/carousels/ItemPose.h"
#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"
#include "engine/tween/Tween.h"

#include <vector>

template <class T> class Class;

// Where the pages of a ring go: each to the place of its left or right neighbour, or once more to that of the one it took last.
enum class SlideType : int { Left = 0, Right = 1, Up = 2, Down = 3 };

// A page of an EnhancedScrollView, which adds it where it is missing. Glides into the place, rotation and colour that a
// neighbour has at that moment.
class ScrollViewItem final : public Behaviour {
public:
    struct Neighbor {
        Ref<SceneObject> left, right;
    };
    Neighbor neighbor;

    // Takes 0.3 s of game time. Asked again meanwhile it just goes on.
    void StartMove(SlideType direction);
    // It is there now.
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

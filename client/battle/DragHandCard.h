#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <optional>

class ScrollRect;
class Transform;
template <class T> class Class;

// A card in the player's hand that can be dragged onto a DropHandCard. A copy of it goes with the finger, in front of everything in the
// node that was given to SetParent: without one the copy lies below the card, where the mask of a list would cut it off.
//
// Cards in a list have it three levels above them, and hasScroll. Then a drag along isDragX or isDragY takes a card out, and any other one
// scrolls. With both, each drag takes one.
class DragHandCard final
    : public Behaviour,
      public BeginDragHandler,
      public DragHandler,
      public EndDragHandler,
      public PointerDownHandler,
      public PointerUpHandler {
public:
    Ref<SceneObject> m_DraggingIcon;  // what follows the finger, while it does. Scripts that take it away in DragEndFun keep it
    bool hasScroll = false;
    bool isDragX = true, isDragY = true;
    float minDragOffset = 1;        // pixels along the one of these that is set, from which on the card goes with the finger
    float maxConstraintOffset = 2;  // pixels across it, from which on it doesn't
    bool isSelf = false;            // the card itself goes along, and is gone when it is let go. Needs SetParent
    float timeDelay = 0.5f;         // for scripts
    int DragParam = 0, DropParam = 0;  // what all functions get, also those of a DropHandCard

    Callback<void(int, int, SceneObject*)> DragBeginFun;  // with what follows the finger
    Callback<void(int, int)> OnDragStay;                  // it has moved
    Callback<void(int, int)> DragEndFun;                  // it was let go; GetDropFun of a DropHandCard comes before

    void SetParent(Transform* parent);
    bool IsDraggedBy(const PointerEvent& event) const;

    void OnEnabled() override {}
    void OnDisabled() override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnPointerDown(PointerEvent& event) override {}
    void OnPointerUp(PointerEvent& event) override {}

private:
    static const Class<DragHandCard> s_Class;

    // A second finger on the card changes nothing.
    bool IsFirst(const PointerEvent& event) const;
    bool CanStartDrag(const PointerEvent& event) const;
    void CreateDragIcon(const PointerEvent& event);
    void MoveIconToPointer(const PointerEvent& event);
    void RemoveIcon();
    void HandToScrollView(void (ScrollRect::*step)(PointerEvent&), PointerEvent& event);
    ScrollRect* GetParentScrollView();

    std::optional<int> m_Finger;
    Vector2 dragStartPos;
    bool isDragStarted = false;  // and not only the list
    Ref<Transform> iconParent;
    Ref<ScrollRect> parentScrollView;
};

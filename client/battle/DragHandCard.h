#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <optional>

class ScrollRect;
class Transform;
template <class T> class Class;

// A card in the player's hand that can be dragged onto a DropHandCard. A copy of the card follows the finger. It becomes the last child of
// the object that was given to SetParent. Without SetParent, it becomes a child of the card, where the mask of a list would cut it off.
// With isSelf, the card itself follows the finger, and without SetParent stays below its own parent.
//
// Cards in a list need hasScroll, and the ScrollRect three levels above them. Then a drag takes a card out if it goes at least
// minDragOffset along the axis of isDragX or isDragY, and less than maxConstraintOffset across that axis. Other drags scroll the list. If
// both axes are set, each drag takes a card out.
class DragHandCard final
    : public Behaviour,
      public BeginDragHandler,
      public DragHandler,
      public EndDragHandler,
      public PointerDownHandler,
      public PointerUpHandler {
public:
    Ref<SceneObject> m_DraggingIcon;  // what follows the finger; destroyed after the drag unless DragEndFun sets this to nil
    bool hasScroll = false;           // true: the card is in a list that drags can scroll
    bool isDragX = true, isDragY = true;
    float minDragOffset = 1;        // pixels along the axis of isDragX or isDragY, from which on the card follows the finger
    float maxConstraintOffset = 2;  // pixels across the axis of isDragX or isDragY, from which on the drag doesn't take the card
    bool isSelf = false;            // drags the card, not a copy, and then destroys it unless DragEndFun sets m_DraggingIcon to nil
    float timeDelay = 0.5f;         // changes nothing: scripts may use it
    int DragParam = 0, DropParam = 0;  // what all functions get, also those of a DropHandCard

    Callback<void(int, int, SceneObject*)> DragBeginFun;  // also gets what follows the finger
    Callback<void(int, int)> OnDragStay;                  // after each move
    Callback<void(int, int)> DragEndFun;                  // at the end, after GetDropFun of a DropHandCard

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

    // Whether the event comes from the finger that drags the card, or no finger drags it yet.
    bool IsFirst(const PointerEvent& event) const;
    bool CanStartDrag(const PointerEvent& event) const;
    void CreateDragIcon(const PointerEvent& event);
    void MoveIconToPointer(const PointerEvent& event);
    void RemoveIcon();
    void HandToScrollView(void (ScrollRect::*step)(PointerEvent&), PointerEvent& event);
    ScrollRect* GetParentScrollView();

    std::optional<int> m_Finger;
    Vector2 dragStartPos;
    bool isDragStarted = false;  // the card follows the finger; else the drag scrolls the list
    Ref<Transform> iconParent;
    Ref<ScrollRect> parentScrollView;
};

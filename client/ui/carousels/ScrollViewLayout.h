#pragma once

#include "client/ui/lists/ContentMotion.h"
#include "engine/events/EventHandlers.h"
#include "engine/math/Vector.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptValue.h"

// Stands on the object of a scroll view. With CanLerp, the item nearest to an anchor glides there when the player lets go of the list:
//
//     layout:SetRefreshFunc(function() Show(layout.anchorIndex) end)    -- called when an item has come to rest there
//     layout:Create(function(item) ... end)                             -- adds an item, a copy of the template
//     layout:LerpToIndex(3)
//
// The items are the children of the scroll view's content, counted from 0. Each has its own object, also while it is out of view.
// Unless the scroll view's Movement is Unrestricted, its content can't stay scrolled beyond an end. Then the content may need empty
// room before the first item and behind the last one, so that these items can reach the anchor.
class ScrollViewLayout final : public Behaviour, public BeginDragHandler, public DragHandler, public EndDragHandler {
public:
    enum class LerpType : int { Horizontal = 0, Vertical = 1, Grid = 2 };

    void SetRefreshFunc(ScriptFunction function) { refreshFunc = std::move(function); }
    int getClosestIndex() const { return FindNearest().Index; }
    void LerpToIndex(int index);  // moves the list at once, so that this item is at the anchor

    void Create(const ScriptFunction& fill);
    // Adds a copy of another template as the first item. Then the list goes to its top, and from there to the index of the last
    // LerpToIndex.
    void CreateWithGameobject(const SceneObject& original, const ScriptFunction& fill);
    Routine Reposition();  // returns a routine for StartRoutine, which scrolls to the top, then to the index of the last LerpToIndex

    void OnStarted() override;
    void OnLateFrame() override;
    void OnDisabled() override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override {}
    void OnEndDrag(PointerEvent& event) override;

private:
    static const Class<ScrollViewLayout> s_Class;

    NearestChild FindNearest() const;  // to the anchor
    SceneObject& AddItem(const SceneObject& original) const;
    void Settle(const Vector3& way);

    Use<SceneObject> itemPrefab;
    Ref<Transform> LayoutParent;
    Ref<ScrollRect> scroll;
    Ref<SceneObject> anchorObject;
    bool CanLerp = false;
    LerpType lerpType = LerpType::Grid;
    int anchorIndex = 0;
    int targetIndex = 0;
    int currentSelectIndex = 0;
    Vector3 currentPosition, lastPosition;
    bool isDragging = false;
    bool needsSettle = false;
    ScriptFunction startDragFunc, onDraggingFunc, refreshFunc;
};

#pragma once

#include "client/framework/values/AngleBounds.h"
#include "client/ui/lists/Turn.h"
#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"
#include "engine/script/Callback.h"
#include "engine/ui/RectTransform.h"

#include <optional>
#include <vector>

template <class T> class Class;

// Items on an arc that a finger turns. They stay upright. Only those in view, and the one before them, have objects: copies of the
// template. Scripts fill them:
//
//     ring.onInitializeItemLua = function(self, item, index) ... end    -- the first item has the index 0
//     ring:InitItem(#cards)
//
// The content turns about its pivot. Angles are in degrees, counterclockwise from the right.
//
// Fingers turn the ring about the pivot of m_Viewport, which has to be where the content's pivot is. The ring follows fingers that are to
// the left of this pivot, and turns against those to its right. For an arc at the top, rotate m_Viewport by -90 degrees: then the ring
// follows fingers above the pivot.
class UIRingWrapContent final : public Behaviour, public BeginDragHandler, public DragHandler, public EndDragHandler {
public:
    enum class RingRotateDirection : int { clockwise = 0, contraclockwise = 1 };
    enum class RingLayoutMode : int { Normal = 0, Loop = 1 };

    Callback<void(SceneObject*, int)> onInitializeItem;

    void SetDirection(RingRotateDirection direction) { m_Direction = direction; }
    // Normal: a ring that was turned too far goes back until the first item is at the start, or the last one at the end. This only
    // works if the direction is clockwise. Loop: it doesn't go back.
    void SetShowType(RingLayoutMode mode) { m_LayoutMode = mode; }

    void InitItem(int count);
    void ReCreateAll();
    void AddItem();           // at the end
    // Removes an item. Until the ring turns next, only the first items have objects, even if they are out of view.
    void DelItem(int index);
    void RemoveItem(int index);  // removes an item; the gap only closes when the ring turns next, and the limits stay as they are
    void ClearItems();
    // Fills an item again if it is in view, with this function or, without one, with onInitializeItemLua. Here, the first item has the
    // number 1, but the function still gets the index 0 for it.
    void UpdateItemData(int number, const ScriptFunction& fill) const;

    // Computes the limits anew. Call after angles or the number of items in view have changed.
    void SetDirtyCaching();
    // Turns the content to its present angle now, instead of late in this frame.
    void UpdateItemPostion();
    bool IsActive() const { return static_cast<bool>(m_Content); }

    void OnLateFrame() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    static const Class<UIRingWrapContent> s_Class;

    struct ItemData {
        Ref<SceneObject> ItemObj;  // null for items that aren't shown
        bool DirtyFlag = true;     // to be filled
        void ReleaseItem();
    };

    void RefreshVisible(int first);
    void ShowItem(int index);
    void Fill(int index) const;
    int GetFirstIndex() const;
    Vector3 GetItemPosition(int index) const;

    float Step() const { return m_OneItemAngle + m_ItemOffsetAngle; }
    float SpanOf(int items) const;
    void RebuildBounds();
    void ApplyLimits();

    const RectTransform& GetViewRect();
    std::optional<Vector2> PlaceOf(const PointerEvent& event, Vector2 onScreen);
    void Follow(const PointerEvent& event, Vector2 onScreen);

    ScriptFunction onInitializeItemLua;
    ScriptTable onInitializeItemLuaSelf;
    Ref<RectTransform> m_Content;
    Use<SceneObject> m_ItemPrefab;
    float m_Radius = 10, m_ItemRadius = 10;
    float m_StartAngle = 0, m_StartOffsetAngle = 0, m_EndOffsetAngle = 0;
    float m_OneItemAngle = 0, m_ItemOffsetAngle = 0;
    int m_ViewItemNum = 4;
    float m_Elasticity = 0.1f;
    Ref<RectTransform> m_Viewport;

    Ref<RectTransform> m_ViewRect;
    RingRotateDirection m_Direction = RingRotateDirection::clockwise;
    RingLayoutMode m_LayoutMode = RingLayoutMode::Normal;
    int m_ItemCount = 0;
    std::vector<ItemData> m_Items;
    int m_ShownBegin = 0, m_ShownEnd = 0;  // the items that have an object
    Turn m_Turn;
    std::optional<Vector2> m_DragStartPoint;
    std::optional<int> m_Finger;  // the finger that turns the ring; another one that begins a drag takes over
    float m_CurrentAngle = 0, m_AppliedAngle = 0, m_TargetAngle = 0;
    float m_AngularVelocity = 0;
    std::optional<AngleBounds> m_ViewBounds, m_ContentBounds;
    float m_DragStartAngle = 0;
};

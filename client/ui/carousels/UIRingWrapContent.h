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

// Items on an arc that a finger turns. They stay upright, and only those in view have objects: copies of the template, which
// scripts fill when they come into view:
//
//     ring.onInitializeItemLua = function(self, item, index) ... end
//     ring:InitItem(#cards)
//
// The content turns about its pivot. Angles are in degrees, against the clock from the right.
//
// Fingers turn it about the pivot of another element, in the same place. A finger that crosses the line above and below that pivot
// turns the ring back again: where that is in the way, such as over an arc, the element has to lie on its side.
class UIRingWrapContent final : public Behaviour, public BeginDragHandler, public DragHandler, public EndDragHandler {
public:
    enum class RingRotateDirection : int { clockwise = 0, contraclockwise = 1 };
    enum class RingLayoutMode : int { Normal = 0, Loop = 1 };

    Callback<void(SceneObject*, int)> onInitializeItem;

    void SetDirection(RingRotateDirection direction) { m_Direction = direction; }
    // Normal: the first item returns to the start and the last one to the end when they were turned past it. Only clockwise.
    void SetShowType(RingLayoutMode mode) { m_LayoutMode = mode; }

    void InitItem(int count);
    void ReCreateAll();
    void AddItem();           // at the end
    void DelItem(int index);
    void RemoveItem(int index);  // leaves the count as it is
    void ClearItems();
    // Fills an item that is in view again. Counts from 1 here.
    void UpdateItemData(int number, const ScriptFunction& fill) const;

    // What follows from changed measures, at once instead of with the next movement.
    void SetDirtyCaching();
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
        Ref<SceneObject> ItemObj;  // none while it is out of view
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
    int m_ShownBegin = 0, m_ShownEnd = 0;  // nothing else has an object
    Turn m_Turn;
    std::optional<Vector2> m_DragStartPoint;
    std::optional<int> m_Finger;  // that turns it: the newest
    float m_CurrentAngle = 0, m_AppliedAngle = 0, m_TargetAngle = 0;
    float m_AngularVelocity = 0;
    std::optional<AngleBounds> m_ViewBounds, m_ContentBounds;
    float m_DragStartAngle = 0;
};

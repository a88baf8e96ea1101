#pragma once

#include "engine/object/Behaviour.h"
#include "engine/ui/LayoutSource.h"

#include <vector>

template <class T> class Class;

// Where the children lie when there is room left.
enum class ChildAlignment : int {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};

// What stays free at the edges, in units.
struct LayoutPadding {
    int Left = 0, Right = 0, Top = 0, Bottom = 0;

    bool operator==(const LayoutPadding&) const = default;

private:
    static const Class<LayoutPadding> s_Class;
};

// Base of components that place the children of their object: the active ones, in sibling order. After a change, they do so once
// all updates of the frame have run, or in Canvas.UpdateAll. While disabled, they leave the children where they are.
class LayoutGroup : public Behaviour, public LayoutSource, public RectListener {
public:
    const LayoutPadding& Padding() const { return m_Padding; }
    void SetPadding(const LayoutPadding& padding);
    ChildAlignment Alignment() const { return m_Alignment; }  // where the children are if they don't need all of the room
    void SetAlignment(ChildAlignment alignment);

    // To be called when something changed that the places of the children depend on.
    void SetLayoutDirty();
    // Calls SetLayoutDirty on the group that places this child, if there is one.
    static void MarkAbove(const RectTransform& child);

    void OnEnabled() override;
    void OnDisabled() override;
    void OnRectChanged() override;

protected:
    // Places the children.
    virtual void Arrange() = 0;

    RectTransform& GetRectTransform() const;
    // The active children that have a RectTransform, except those with an enabled LayoutElement that ignores the layout.
    std::vector<RectTransform*> Children() const;
    float PaddingAlong(RectAxis axis) const;  // of both edges
    // How far from the left or upper edge the children begin, padding included, if all of them together need this size.
    float StartOf(RectAxis axis, float neededSize) const;
    // Places a child along one axis, at this distance from the parent's left or upper edge.
    static void Place(RectTransform& child, RectAxis axis, float distance, float size);

    template <class T> void Set(T& value, T wanted) {
        if (value == wanted)
            return;
        value = wanted;
        SetLayoutDirty();
    }

    LayoutPadding m_Padding;
    ChildAlignment m_Alignment = ChildAlignment::UpperLeft;

private:
    friend class UiUpdate;

    static const Class<LayoutGroup> s_Class;

    bool m_IsListed = false;
};

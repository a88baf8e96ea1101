/*
 * Keeps track of when a group must place its children again, and gives derived groups the tools to
 * do so. Enabling registers the group on its RectTransform, as m_Layout for children that look
 * upwards and as a listener for changes of the rectangle. Changes then meet in SetLayoutDirty,
 * which only queues the group with UiUpdate.
 */
#include "engine/ui/LayoutGroup.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/UiUpdate.h"

void LayoutGroup::OnEnabled() {
    RectTransform& rect = GetRectTransform();
    rect.m_Layout = this;
    rect.AddListener(*this);
    SetLayoutDirty();
}

void LayoutGroup::OnDisabled() {
    RectTransform& rect = GetRectTransform();
    rect.m_Layout = nullptr;
    rect.RemoveListener(*this);
}

void LayoutGroup::OnRectChanged() { SetLayoutDirty(); }

void LayoutGroup::SetLayoutDirty() {
    // The flag lets one call through until it is cleared again, so a burst of changes queues the
    // group once.
    if (IsActiveAndEnabled() && !m_IsListed) {
        m_IsListed = true;
        UiUpdate::Add(*this);
    }
}

void LayoutGroup::MarkAbove(const RectTransform& child) {
    // Looks at the direct parent only. Of accepts null, so a child without a parent is simply
    // ignored.
    if (const RectTransform* parent = RectTransform::Of(child.Parent()); parent && parent->m_Layout)
        parent->m_Layout->SetLayoutDirty();
}

RectTransform& LayoutGroup::GetRectTransform() const { return RectTransform::OfOrMake(GetSceneObject()); }

std::vector<RectTransform*> LayoutGroup::Children() const {
    std::vector<RectTransform*> children;
    const SceneObject& object = GetSceneObject();
    children.reserve(object.ChildCount());
    for (int i = 0; i < object.ChildCount(); ++i) {
        const SceneObject& child = *object.Child(i);
        RectTransform* const rect = RectTransform::Of(&child.GetTransform());
        if (!rect || !child.IsActive())
            continue;
        const auto* element = child.GetComponent<LayoutElement>();
        // The flag counts only while its LayoutElement is enabled. A child without that component
        // takes part.
        if (!element || !element->IsEnabled() || !element->IgnoresLayout())
            children.push_back(rect);
    }
    return children;
}

float LayoutGroup::PaddingAlong(RectAxis axis) const {
    const bool isHorizontal = axis == RectAxis::Horizontal;
    // Each side becomes a float before the sum, so large paddings can't overflow an int.
    return static_cast<float>(isHorizontal ? m_Padding.Left : m_Padding.Top) +
           static_cast<float>(isHorizontal ? m_Padding.Right : m_Padding.Bottom);
}

float LayoutGroup::StartOf(RectAxis axis, float neededSize) const {
    const bool isHorizontal = axis == RectAxis::Horizontal;
    // Negative when the children need more than there is; centered or far alignments then begin
    // before the padding.
    const float room = Along(axis, GetRectTransform().Size()) - neededSize - PaddingAlong(axis);
    const int place = static_cast<int>(m_Alignment);
    // Relies on ChildAlignment listing three rows of three: place % 3 is the column, place / 3 the
    // row. MiddleCenter is 4, so both are 1, half of the room. With width 200, paddings 10 and 20
    // and a needed size of 100, room is 70 and the start is 10 + 35 = 45.
    return static_cast<float>(isHorizontal ? m_Padding.Left : m_Padding.Top) +
           room * 0.5f * static_cast<float>(isHorizontal ? place % 3 : place / 3);
}

// Also overwrites the child's anchors on this axis, pinning both to the left or top edge.
void LayoutGroup::Place(RectTransform& child, RectAxis axis, float distance, float size) {
    child.SetInsetAndSizeFromEdge(axis == RectAxis::Horizontal ? RectEdge::Left : RectEdge::Top, distance, size);
}

void LayoutGroup::SetPadding(const LayoutPadding& padding) { Set(m_Padding, padding); }
void LayoutGroup::SetAlignment(ChildAlignment alignment) { Set(m_Alignment, alignment); }

const Class<LayoutPadding> LayoutPadding::s_Class("LayoutPadding", [](Builder<LayoutPadding>& c) {
    c.Field("Left", &LayoutPadding::Left);
    c.Field("Right", &LayoutPadding::Right);
    c.Field("Top", &LayoutPadding::Top);
    c.Field("Bottom", &LayoutPadding::Bottom);
});
const Class<ChildAlignment> s_AlignmentClass("ChildAlignment");
const Class<LayoutGroup> LayoutGroup::s_Class("LayoutGroup", [](Builder<LayoutGroup>& c) {
    c.Base<Behaviour>();
    c.Field("Padding", &LayoutGroup::m_Padding, &LayoutGroup::SetPadding);
    c.Field("Alignment", &LayoutGroup::m_Alignment, &LayoutGroup::SetAlignment);
});

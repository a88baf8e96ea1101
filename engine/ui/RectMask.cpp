/*
 * Registers a clipping rectangle on the object's RectTransform and reports to CanvasTree when it
 * appears, disappears or changes. CanvasRect computes the rectangle anew at each call, so no copy
 * can become outdated.
 */
#include "engine/ui/RectMask.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasTree.h"

void RectMask::OnEnabled() {
    RectTransform& rect = RectTransform::OfOrMake(GetSceneObject());
    rect.m_Mask = this;
    rect.AddListener(*this);
    CanvasTree::NoteRulesChange(rect);
}

void RectMask::OnDisabled() {
    RectTransform& rect = RectTransform::OfOrMake(GetSceneObject());
    // Cleared before the note, so that whoever reads m_Mask from then on no longer finds this
    // mask.
    rect.m_Mask = nullptr;
    rect.RemoveListener(*this);
    CanvasTree::NoteRulesChange(rect);
}

void RectMask::OnRectChanged() { CanvasTree::NoteRulesChange(RectTransform::OfOrMake(GetSceneObject())); }

Rect RectMask::CanvasRect() const {
    const RectTransform& rect = RectTransform::OfOrMake(GetSceneObject());
    const Canvas* canvas = GetSceneObject().GetComponentInParent<Canvas>(true);
    // Without a canvas there is no common space, so the result stays in the object's own space.
    if (!canvas)
        return rect.GetRect();
    const Transform& root = canvas->Root()->GetTransform();
    // Starts empty so that the first corner opens the box; a default box would wrongly pull in the
    // origin. A square with side 2, turned by 45 degrees, gives a box about 2.83 wide.
    std::optional<Bounds> box;
    for (const Vector3& corner : rect.WorldCorners()) {
        const Vector3 point = root.InverseTransformPoint(corner);
        if (box)
            box->Include(point);
        else
            box = Bounds{point, {}};
    }
    return Rect::FromCorners(static_cast<Vector2>(box->Min()), static_cast<Vector2>(box->Max()));
}

const Class<RectMask> RectMask::s_Class("RectMask", [](Builder<RectMask>& c) {
    c.Base<Behaviour>();
    c.Property("CanvasRect", &RectMask::CanvasRect);
});

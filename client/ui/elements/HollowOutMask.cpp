/*
 * Draws a rectangle with a hole and can let touches through there. RefreshHole works out the hole
 * from the target, SetHoleRect asks for a new mesh if it differs, and FillMesh builds it. OnFrame
 * repeats this when the target has changed.
 */
#include "client/ui/elements/HollowOutMask.h"

#include "engine/object/Class.h"
#include "engine/ui/VertexBuffer.h"

void HollowOutMask::SetTarget(RectTransform* target) {
    m_bAutoRefresh = target != nullptr;
    m_Target = target;
    RefreshHole();
}

void HollowOutMask::RefreshHole() {
    if (m_Target && m_Target->LocalScale() != Vector3::Zero) {
        Rect hole = m_Target->GetRect();
        // Only the position is added; the target's scale and rotation don't affect the hole.
        hole.x += m_Target->LocalPosition().x;
        hole.y += m_Target->LocalPosition().y;
        SetHoleRect(hole);
    } else {
        SetHoleRect({});
        SetAllDirty();
    }
}

void HollowOutMask::SetHoleRect(const Rect& hole) {
    // An unchanged hole needs no new mesh.
    if (hole.Position() == m_Hole.Position() && hole.Size() == m_Hole.Size())
        return;
    m_Hole = hole;
    SetAllDirty();
}

// Four bands around the hole.
void HollowOutMask::FillMesh(VertexBuffer& mesh) {
    if (m_Hole == Rect())
        return MaskableGraphic::FillMesh(mesh);
    mesh.Clear();
    const auto addCorners = [&](const Rect& rect) {
        for (const Vector2 corner : {Vector2(rect.x, rect.Top()), {rect.Right(), rect.Top()}, {rect.Right(), rect.y}, {rect.x, rect.y}})
            mesh.AddVertex({corner.x, corner.y, 0}, m_Color);
    };
    // Vertices 0 to 3 are the outer corners and 4 to 7 those of the hole, in the same order, so
    // that corner n faces 4 + n.
    addCorners(GetRectTransform().GetRect());
    addCorners(m_Hole);
    for (int corner = 0; corner < 4; ++corner) {
        const int next = (corner + 1) % 4, inner = 4 + corner;
        // For corner 0, the triangles 4-0-1 and 4-1-5 make the top band; for corner 3, `next`
        // wraps to 0 and closes the ring.
        mesh.AddTriangle(inner, corner, next);
        mesh.AddTriangle(inner, next, 4 + next);
    }
}

bool HollowOutMask::IsRaycastLocationValid(Vector2 screenPoint, Camera* camera) {
    return !IsHollowEvent || !m_Target || !m_Target->ContainsScreenPoint(screenPoint, camera);
}

void HollowOutMask::OnFrame() {
    if (!m_bAutoRefresh || !m_Target || !m_Target->HasChanged())
        return;
    // Without this reset, the hole would be worked out again in each frame.
    m_Target->SetHasChanged(false);
    RefreshHole();
}

const Class<HollowOutMask> HollowOutMask::s_Class("VantorEngine.UI.HollowOutMask", [](Builder<HollowOutMask>& c) {
    c.Base<MaskableGraphic>();
    c.Field("IsHollowEvent", &HollowOutMask::IsHollowEvent);
    c.Saved("m_Target", &HollowOutMask::m_Target);
    c.Saved("m_bAutoRefresh", &HollowOutMask::m_bAutoRefresh);
    c.Function("SetTarget", &HollowOutMask::SetTarget);
});

#pragma once

#include "engine/ui/Graphic.h"

// Fills its rectangle with one colour, except for a hole over another element, the target. The target's local position
// is taken for one in the mask's own space: so the target has to be a child of the mask, or beside a mask whose own
// position is 0. Usually, the target is a proxy that was laid over the real element. Scripts set the target with SetTarget.
// If content sets m_Target, it has to set m_bAutoRefresh, too: else there is no hole.
class HollowOutMask final : public MaskableGraphic, public RaycastFilter {
public:
    bool IsHollowEvent = false;  // touches go through the hole

    // Sets the element at which the hole is. The hole moves along with the element, but when only the element's size changes, this
    // function has to be called again. With nothing, there is no hole.
    void SetTarget(RectTransform* target);

    bool IsRaycastLocationValid(Vector2 screenPoint, Camera* camera) override;
    void OnFrame() override;

protected:
    void FillMesh(VertexBuffer& mesh) override;

private:
    static const Class<HollowOutMask> s_Class;

    void RefreshHole();
    void SetHoleRect(const Rect& hole);

    Ref<RectTransform> m_Target;
    bool m_bAutoRefresh = false;  // moves the hole along with the target
    Rect m_Hole;                  // in the mask's own space; all 0: no hole
};

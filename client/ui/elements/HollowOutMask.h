#pragma once

#include "engine/ui/Graphic.h"

// One colour over its whole rectangle, but for a hole as large as another element. That one has to stand in the same frame as the mask,
// with its place from the mask's pivot, as a proxy that somebody has laid over the real thing.
class HollowOutMask final : public MaskableGraphic, public RaycastFilter {
public:
    bool IsHollowEvent = false;  // fingers reach through the hole

    // Follows it from now on. None: there is no hole.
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
    bool m_bAutoRefresh = false;
    Rect m_Hole;  // in the own space; all 0: none
};

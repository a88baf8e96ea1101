/*
 * Corrects a camera once, at creation, by comparing its design aspect with the screen's.
 */
#include "client/camera/AdjustSplitCamera.h"

#include "client/camera/CameraFovAdapter.h"
#include "engine/draw/Camera.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <cmath>

void AdjustSplitCamera::OnCreated() {
    auto* const camera = GetSceneObject().GetComponent<Camera>();
    if (m_IsAdjusted || !camera)
        return;
    const float designAspect = DefaultWidth / DefaultHeight, screenAspect = CameraFovAdapter::ScreenAspect();
    // On a 4:3 screen, the default 1334 x 750 gives a factor of about 1.334, so 60 degrees become
    // about 75.2.
    if (designAspect > screenAspect) {
        const float halfTangent = std::tan(camera->FieldOfView() * 0.5f * Math::DegreesToRadians);
        camera->SetFieldOfView(std::atan(designAspect * halfTangent / screenAspect) * Math::RadiansToDegrees * 2);
    } else {
        Rect part = camera->Viewport();
        part.width = designAspect * part.width / screenAspect;
        // With an aspect of 2, two halves at x 0 and 0.5 become about 0.445 wide and start at
        // about 0.055 and 0.5, so they still meet in the middle.
        part.x = (1 - designAspect / screenAspect) * 0.5f + designAspect * part.x / screenAspect;
        camera->SetViewport(part);
    }
    m_IsAdjusted = true;
}

const Class<AdjustSplitCamera> AdjustSplitCamera::s_Class("AdjustSplitCamera", [](Builder<AdjustSplitCamera>& c) {
    c.Base<Behaviour>();
    c.Saved("DefaultWidth", &AdjustSplitCamera::DefaultWidth);
    c.Saved("DefaultHeight", &AdjustSplitCamera::DefaultHeight);
    c.Saved("m_IsAdjusted", &AdjustSplitCamera::m_IsAdjusted);
});

/*
 * Turns taps and drags into calls for scripts and into movements of a map's camera. Begin
 * registers the two recognizers with Fingrid, which then call the handlers here until End. A drag
 * changes m_CameraLookOffset in the configuration of m_HeadLookObj, the offset from Target to the
 * point looked at. That reference has to be set before Begin, which reads the yaw through it.
 */
#include "client/scenes/maps/MapCameraCtrl.h"

#include "client/camera/paths/HeadLookCameraConfigObj.h"
#include "client/scenes/SceneTouch.h"
#include "client/ui/gestures/FGPanRecognizer.h"
#include "client/ui/gestures/FGTapRecognizer.h"
#include "client/ui/gestures/Fingrid.h"
#include "engine/base/Errors.h"
#include "engine/draw/Camera.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

// This is a reference into the component's own configuration, so assignments through it change
// that configuration directly.
HeadLookCameraConfig& MapCameraCtrl::HeadLook() const { return *m_HeadLookObj->m_Config; }

void MapCameraCtrl::Begin() {
    // Drags are turned by the camera's yaw so that they follow the view rather than the world's
    // axes. The yaw is read once here: a later change of it counts from the next Begin.
    m_DragRot = Quaternion::Euler(0, HeadLook().m_YawAngle, 0);
    // The recognizers are kept after End, so a second Begin registers the same ones and doesn't
    // add the handlers twice.
    if (!m_TapRecognizer) {
        m_TapRecognizer = std::make_shared<FGTapRecognizer>();
        m_TapRecognizer->gestureRecognizedEvent.Add(this, &MapCameraCtrl::OnTapRecognized);
        m_PanRecognizer = std::make_shared<FGPanRecognizer>();
        m_PanRecognizer->gestureRecognizedEvent.Add(this, &MapCameraCtrl::OnPanRecognized);
    }
    m_Zoom.emplace();
    Fingrid::addGestureRecognizer(m_TapRecognizer);
    Fingrid::addGestureRecognizer(m_PanRecognizer);
}

void MapCameraCtrl::End() {
    Fingrid::removeGestureRecognizer(m_TapRecognizer);
    Fingrid::removeGestureRecognizer(m_PanRecognizer);
    m_Zoom.reset();
}

void MapCameraCtrl::CameraFollowTarget(Transform* target) {
    Target = target;
    m_CamFollow->GlideTo(target);
    // This drops whatever earlier drags have added: the view starts again from the stored look
    // point.
    HeadLook().m_CameraLookOffset = m_PlayerLookPoint;
    m_CamFollow->tempCameraChangeSpeed = HeadLook().m_CameraSpeed;
}

void MapCameraCtrl::MoveCameraOffset(const Vector3& offset, float duration, const Tween::DoneHandler& onComplete) const {
    // The end of the movement is computed now, from the current offset plus the given one.
    Tween::Property(m_HeadLookObj->m_Config, "CameraLookOffset", HeadLook().m_CameraLookOffset + offset, duration)
        ->OnDone(onComplete)
        ->Start();
}

void MapCameraCtrl::InitSceneBound(const std::vector<float>& points) {
    // This is checked before anything changes, so a bad list leaves the former rectangle in place.
    // So does an empty list, which passes the check but has no places.
    if (points.size() % 2 != 0)
        throw RangeError("Each place of a map's edge has two numbers, x and z.");
    for (std::size_t i = 0; i < points.size(); i += 2) {
        const Vector3 point = Vector3(points[i], 0, points[i + 1]) + Vector3(BoundsOffset.x, 0, BoundsOffset.z);
        // The first place replaces the former corners, and later ones widen the rectangle. With no
        // BoundsOffset, {0, 0, -40, 30} gives x from -40 to 0 and z from 0 to 30.
        m_MinCorner = i == 0 ? point : Vector3(std::min(m_MinCorner.x, point.x), 0, std::min(m_MinCorner.z, point.z));
        m_MaxCorner = i == 0 ? point : Vector3(std::max(m_MaxCorner.x, point.x), 0, std::max(m_MaxCorner.z, point.z));
    }
}

void MapCameraCtrl::OnPanRecognized(FGPanRecognizer* pan) {
    if (pan->isOnVGUI)
        return;
    // The signs are reversed so that the map seems to follow the finger. At yaw 0 and a DragSpeed
    // of 0.008, dragging 100 pixels towards positive x gives a step of -0.8 along x.
    const Vector3 step = m_DragRot * (Vector3(-pan->deltaTranslation.x, 0, -pan->deltaTranslation.y) * DragSpeed);
    if (Target) {
        // The rectangle is in world coordinates but the offset is relative to Target, so the sum
        // is clamped and Target's position is taken off again. With Target at x = 10, an offset of
        // 1, a step of 3 and an edge at 12, the point 14 becomes 12 and the new offset is 2. The
        // height isn't clamped.
        const Vector3 lookPoint = Target->Position() + HeadLook().m_CameraLookOffset + step;
        HeadLook().m_CameraLookOffset =
            Vector3(Math::Clamp(lookPoint.x, m_MinCorner.x, m_MaxCorner.x), lookPoint.y,
                    Math::Clamp(lookPoint.z, m_MinCorner.z, m_MaxCorner.z)) -
            Target->Position();
    }
    OnPanAction(step.x, step.z);
}

void MapCameraCtrl::OnTapRecognized(FGTapRecognizer* tap) {
    // A tap on the UI is treated like a missing camera, and OnTapAction isn't called. A tap on the
    // map that hits nothing does call it, with null.
    const Camera* const camera = tap->isOnVGUI ? nullptr : Camera::Main();
    if (!camera)
        return;
    constexpr float Farthest = 1000;
    const auto hit = SceneTouch::At(tap->touchLocation(), *camera, Farthest, EventLayer);
    OnTapAction(hit ? hit->Object.Get() : nullptr);
}

const Class<MapCameraSettings> MapCameraSettings::s_Class("MapCameraSettings", [](Builder<MapCameraSettings>& c) {
    c.Saved("EventLayer", &MapCameraSettings::EventLayer);
    c.Saved("DragSpeed", &MapCameraSettings::DragSpeed);
    c.Saved("_playerLookPoint", &MapCameraSettings::m_PlayerLookPoint);  // from Target to where the camera looks, before any drag
    c.Saved("_headLookObj", &MapCameraSettings::m_HeadLookObj);          // on the same object as _camFollow
    c.Saved("_camFollow", &MapCameraSettings::m_CamFollow);
    c.Saved("Target", &MapCameraSettings::Target);                       // set by CameraFollowTarget: content needs no target
    c.Saved("BoundsOffset", &MapCameraSettings::BoundsOffset);           // how far InitSceneBound moves its rectangle
});

const Class<MapCameraCtrl> MapCameraCtrl::s_Class("MapCameraCtrl", [](Builder<MapCameraCtrl>& c) {
    c.Base<MapCameraSettings>();
    c.New<>();
    c.Function("Begin", &MapCameraCtrl::Begin);
    c.Function("End", &MapCameraCtrl::End);
    c.Function("CameraFollowTarget", &MapCameraCtrl::CameraFollowTarget);
    c.Function("MoveCameraOffset", &MapCameraCtrl::MoveCameraOffset);
    c.Function("InitSceneBound", &MapCameraCtrl::InitSceneBound);
    c.Variable("OnTapAction", &MapCameraCtrl::OnTapAction);  // called at each tap, with the tapped object or nothing
    // Called at each movement of a drag, with how far it would move the view along x and z if the map had no end.
    c.Variable("OnPanAction", &MapCameraCtrl::OnPanAction);
});

#include "client/camera/LerpMoveCamera.h"

#include "client/camera/CameraModule.h"
#include "client/ui/gestures/FGPanRecognizer.h"
#include "client/ui/gestures/Fingrid.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/Transform.h"

#include <cmath>

void LerpMoveCamera::OnCreated() {
    m_PanRecognizer = std::make_shared<FGPanRecognizer>();
    m_PanRecognizer->gestureCompleteEvent.Add(this, &LerpMoveCamera::OnPanComplete);
}

void LerpMoveCamera::OnEnabled() { Fingrid::addGestureRecognizer(m_PanRecognizer); }
void LerpMoveCamera::OnDisabled() { Fingrid::removeGestureRecognizer(m_PanRecognizer); }

void LerpMoveCamera::MoveTo(const Transform* target) {
    if (target)
        MoveTo(target->Position(), target->Rotation());
}

void LerpMoveCamera::MoveTo(const Vector3& position, const Quaternion& rotation) {
    m_TargetPos = position;
    m_TargetRot = rotation;
    m_CurSpeed = m_fSpeed;
    m_IsMoving = true;
}

void LerpMoveCamera::SetTarget(const Transform* target) {
    const auto hub = CameraModule::Instance();
    if (!hub || !target)
        return;
    hub->SetPos(target->Position());
    hub->SetRot(target->Rotation());
    StopMove();
}

void LerpMoveCamera::OnLateFrame() {
    const auto hub = m_IsMoving ? CameraModule::Instance() : nullptr;
    if (!hub)
        return;
    hub->SetPos(Slerp(hub->Pos(), m_TargetPos, m_CurSpeed));
    hub->SetRot(Slerp(hub->Rot(), m_TargetRot, m_CurSpeed));
    const Vector3 rest = hub->Pos() - m_TargetPos;
    const auto isWithin = [&rest](float distance) {
        return std::abs(rest.x) <= distance && std::abs(rest.y) <= distance && std::abs(rest.z) <= distance;
    };
    if (isWithin(m_fFinishEpsilon)) {
        StopMove();  // before the callback: even if that throws, it must only be called once
        OnMoveFinished();
        StopMove();
    } else if (isWithin(m_fSpeedUpEpsilon)) {
        m_CurSpeed += Clock::DeltaTime();
    }
}

void LerpMoveCamera::OnPanComplete(FGPanRecognizer* pan) {
    if (!pan->isOnVGUI)
        OnPanFinished(pan->endPoint() - pan->startPoint());
}

const Class<LerpMoveCamera> LerpMoveCamera::s_Class("LerpMoveCamera", [](Builder<LerpMoveCamera>& c) {
    c.Base<Behaviour>();
    c.LateOrder(-150);                                                  // before the game manager gives the camera its place
    c.Saved("m_fSpeed", &LerpMoveCamera::m_fSpeed);                     // the part of the remaining way in each frame
    c.Saved("m_fFinishEpsilon", &LerpMoveCamera::m_fFinishEpsilon);     // distance along each axis at which the camera has arrived
    c.Saved("m_fSpeedUpEpsilon", &LerpMoveCamera::m_fSpeedUpEpsilon);   // distance along each axis from which the camera gets faster
    c.Function("MoveTo", Overload<const Transform*>(&LerpMoveCamera::MoveTo));
    c.Function("MoveTo", Overload<const Vector3&, const Quaternion&>(&LerpMoveCamera::MoveTo));
    c.OneErrorText("MoveTo");
    c.Function("SetTarget", &LerpMoveCamera::SetTarget);
    c.Function("StopMove", &LerpMoveCamera::StopMove);
    c.Variable("OnMoveFinished", &LerpMoveCamera::OnMoveFinished);
    c.Variable("OnPanFinished", &LerpMoveCamera::OnPanFinished);
    // False leaves the camera to something that moves it without the CameraModule.
    c.Property("EnableCameraModule", nullptr, [](LerpMoveCamera&, bool enable) {
        if (const auto hub = CameraModule::Instance())
            hub->Enable = enable;
    });
});

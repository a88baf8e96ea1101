/*
 * Slides the camera along a Bezier curve as a finger drags, and passes the names of tapped objects
 * to a script. A drag changes only CurvePect, the wanted place on the curve; OnFrame lets
 * m_fCurrentPect follow it and moves the camera there, which makes the view glide. Drags and taps
 * both do nothing during the countdown of DelayLuaFun. Whoever else wants to move the camera must
 * first disable this component or clear IsCanMoveCamera.
 */
#include "client/scenes/maps/AdventureMapCtrl.h"

#include "client/actors/BubbleInfo.h"
#include "client/camera/CameraModule.h"
#include "client/camera/paths/BezierCurve.h"
#include "client/scenes/SceneTouch.h"
#include "client/scripting/timers/DelayLuaFun.h"
#include "client/ui/gestures/FGPanRecognizer.h"
#include "client/ui/gestures/FGTapRecognizer.h"
#include "client/ui/gestures/Fingrid.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

// Creates the recognizers here, and not in OnCreated: EnableTap may be called before that.
AdventureMapCtrl::AdventureMapCtrl()
    : m_kPanRecognizer(std::make_shared<FGPanRecognizer>()), m_kTapRecognizer(std::make_shared<FGTapRecognizer>()) {}

void AdventureMapCtrl::OnCreated() {
    BubbleInfo::SetUICanvas3DObjShow(true);
    // The handlers are added once, here. OnEnabled and OnDisabled only put the recognizers into
    // Fingrid and take them out, so handlers don't pile up.
    m_kPanRecognizer->gestureRecognizedEvent.Add(this, &AdventureMapCtrl::OnMapPan);
    m_kTapRecognizer->gestureRecognizedEvent.Add(this, &AdventureMapCtrl::OnMapTap);
    if (!m_Curve)
        m_Curve = SceneObject::FindComponent<BezierCurve>();
}

void AdventureMapCtrl::OnEnabled() {
    EnableTap(true);
    Fingrid::addGestureRecognizer(m_kPanRecognizer);
}

void AdventureMapCtrl::OnDisabled() {
    EnableTap(false);
    Fingrid::removeGestureRecognizer(m_kPanRecognizer);
}

void AdventureMapCtrl::EnableTap(bool on) {
    // The first test keeps the recognizer from being added or removed twice. Switching on needs an
    // active component; switching off doesn't, because OnDisabled has to get through.
    if (on == m_bTapEnabled || (on && !IsActiveAndEnabled()))
        return;
    m_bTapEnabled = on;
    if (on)
        Fingrid::addGestureRecognizer(m_kTapRecognizer);
    else
        Fingrid::removeGestureRecognizer(m_kTapRecognizer);
}

// --- The camera ---

float AdventureMapCtrl::FollowPart() { return Clock::DeltaTime() * m_fFollowSpeed; }

// Not a plain getter: each call moves m_fCurrentPect closer to CurvePect. With a FollowPart of
// 0.1, 0.2 on the way to 0.7 becomes 0.25, then 0.295. Further calls within a frame, from scripts
// or AdvChallengeCtrl, therefore speed up the glide. Needs m_Curve.
void AdventureMapCtrl::GetCurrentCamPosAndRot(Vector3& position, Quaternion& rotation) {
    m_fCurrentPect = Math::Lerp(m_fCurrentPect, CurvePect, FollowPart());
    const BezierCurve::View view = m_Curve->GetPointAt(m_fCurrentPect);
    position = view.Position;
    rotation = Quaternion::Euler(view.Direction);
}

void AdventureMapCtrl::OnFrame() {
    if (!IsCanMoveCamera || !m_Curve)
        return;
    Vector3 position;
    Quaternion rotation;
    GetCurrentCamPosAndRot(position, rotation);
    if (const auto hub = CameraModule::Instance()) {
        // Once the camera has arrived, the hub is left alone.
        if (hub->Pos() == position && hub->Rot() == rotation)
            return;
        hub->SetPos(position);
        hub->SetRot(rotation);
        hub->OnLateUpdate();
    } else if (const Camera* const camera = Camera::Main()) {
        Transform& eye = camera->GetTransform();
        // Without a hub the camera is smoothed twice: position already lags behind CurvePect, and
        // the camera goes only a part of the way to it.
        eye.SetPosition(Lerp(eye.Position(), position, FollowPart()));
        eye.SetRotation(Lerp(eye.Rotation(), rotation, FollowPart()));
    }
}

// --- Fingers ---

void AdventureMapCtrl::OnMapPan(FGPanRecognizer* pan) {
    // A drag to the right goes back along the curve. If m_fPanPixelsPerCurve were 1000, 100 pixels
    // would take 0.5 to 0.4; the clamp stops the view at both ends.
    if (!DelayLuaFun::IsInCountDown() && !pan->isOnVGUI)
        CurvePect = Math::Clamp01(CurvePect - pan->deltaTranslation.x / m_fPanPixelsPerCurve);
}

void AdventureMapCtrl::InitCallback(ScriptFunction callback, ScriptTable self) {
    m_kTapCallback = std::move(callback);
    m_kTapCallbackSelf = std::move(self);
}

void AdventureMapCtrl::OnMapTap(FGTapRecognizer* tap) {
    if (DelayLuaFun::IsInCountDown())
        return;
    // Comes before the checks below, so taps on the GUI or on nothing call it too.
    DelayLuaFun::SetNow();
    const Camera* const camera = tap->isOnVGUI ? nullptr : Camera::Main();
    if (!camera)
        return;
    // Passes no layers, unlike the tap of AdvChallengeCtrl, which asks for MapObjects alone.
    if (const auto hit = SceneTouch::At(tap->touchLocation(), *camera))
        m_kTapCallback(m_kTapCallbackSelf, hit->Object->Name());
}

const Class<AdventureMapCtrl> AdventureMapCtrl::s_Class("AdventureMapCtrl", [](Builder<AdventureMapCtrl>& c) {
    c.Base<Behaviour>();
    c.Field("IsCanMoveCamera", &AdventureMapCtrl::IsCanMoveCamera);
    c.Saved("m_Curve", &AdventureMapCtrl::m_Curve);  // without it, the first BezierCurve that is found in any scene
    // A value that scripts set isn't clamped as in OnMapPan, and the camera glides to it instead
    // of jumping.
    c.Variable("CurvePect", &AdventureMapCtrl::CurvePect);
    c.Function("InitCallback", &AdventureMapCtrl::InitCallback);
    c.Function("GetCurrentCamPosAndRot", &AdventureMapCtrl::GetCurrentCamPosAndRot);
});

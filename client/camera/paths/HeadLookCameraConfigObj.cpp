/*
 * Keeps a view on a scene object, together with an optional Bezier path for the camera and an
 * optional sound. The live view is a shared object; loading and storing go through a separate
 * plain copy of it. The flag m_HasCurve in the view and the reference m_Curve together decide
 * whether there is a path, and SetHasCurve brings them into step. Paths travel as flat lists in
 * which each place is followed by its handle.
 */
#include "client/camera/paths/HeadLookCameraConfigObj.h"

#include "client/audio/AudioManager.h"
#include "client/camera/paths/BezierCurve.h"
#include "client/camera/paths/BezierPoint.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

// Replaces a name that came with the view. A view that SetConfig brings in later keeps its own
// name.
void HeadLookCameraConfigObj::OnCreated() { m_Config->m_Name = GetSceneObject().Name(); }

void HeadLookCameraConfigObj::SetConfig(std::shared_ptr<HeadLookCameraConfig> config) {
    // HasCurve and other methods use m_Config without a check, so null must be stopped here.
    if (!config)
        throw TypeError("A view can't be nil.");
    m_Config = std::move(config);
}

// --- The path ---

void HeadLookCameraConfigObj::SetHasCurve(bool has) {
    // The flag must be set first, since RefreshCurve reads it to choose between making and
    // destroying.
    m_Config->m_HasCurve = has;
    RefreshCurve();
}

BezierCurve* HeadLookCameraConfigObj::Curve() const { return m_Curve.Get(); }

SceneObject& HeadLookCameraConfigObj::CurveRootObj() {
    if (m_CurveRootObj)
        return *m_CurveRootObj;
    // A child that already exists is taken before a new one is made, so a path that came with the
    // object is found again by its name.
    m_CurveRootObj = GetSceneObject().FindChild("CurveRoot");
    if (!m_CurveRootObj) {
        m_CurveRootObj = SceneObject::Create("CurveRoot");
        m_CurveRootObj->SetParent(&GetSceneObject(), false);
    }
    m_CurveRootObj->SetAsFirstSibling();
    return *m_CurveRootObj;
}

void HeadLookCameraConfigObj::RefreshCurve() {
    if (!HasCurve()) {
        // This destroys only the child. A path that content placed on another object is merely let
        // go of.
        DestroyNow(m_CurveRootObj.Get());
        m_Curve = nullptr;
        return;
    }
    // A path that is already known, such as one from content, stays as it is, and no child is made
    // for it.
    if (m_Curve)
        return;
    m_Curve = CurveRootObj().GetOrAddComponent<BezierCurve>();
    // Points that are already there are kept; only an empty path gets the default shape below.
    if (m_Curve->PointCount() > 0)
        return;
    m_Curve->drawColor = {1, 0, 0, 1};
    // Six vectors make three points: {0, 0, 0}, {0, -3, -18} and {0, 0, -30}, each followed by its
    // handle.
    constexpr Vector3 Away[] = {{0, 0, 0}, {0, 3, 4}, {0, -3, -18}, {0, 0, 2}, {0, 0, -30}, {0, -2, 0}};
    AddPoints(Away);
    // The root is turned once, when the default points are made. Later changes of the two angles
    // don't reach it through this method.
    CurveRootObj().GetTransform().SetLocalRotation(Quaternion::Euler(m_Config->m_PitchAngle, m_Config->m_YawAngle, 0));
}

// The number of vectors must be even, because each step also reads points[i + 1]. LoadToCurve
// checks this beforehand.
void HeadLookCameraConfigObj::AddPoints(std::span<const Vector3> points) {
    for (std::size_t i = 0; i < points.size(); i += m_PointStride)
        m_Curve->AddPointAt(points[i], true)->SetHandle1(points[i + 1]);
}

// Asking has a side effect: a "true" is also logged as an error, so this is meant for callers that
// need a path.
bool HeadLookCameraConfigObj::IsWithoutCurve() const {
    if (HasCurve() && m_Curve)
        return false;
    Log::Error("m_HasCurve[" + ToText(HasCurve()) + "],m_Curve == " + ToText(m_Curve));
    return true;
}

// Three points give six vectors. Without a path the list is empty, and nothing is logged.
std::vector<Vector3> HeadLookCameraConfigObj::PointsOfCurve() const {
    std::vector<Vector3> points;
    for (int i = 0; m_Curve && i < m_Curve->PointCount(); ++i)
        if (const BezierPoint* const point = m_Curve->Item(i))
            points.insert(points.end(), {point->LocalPosition(), point->Handle1()});
    return points;
}

void HeadLookCameraConfigObj::LerpToNewCurve(std::span<const Vector3> points, float t) {
    // The sizes must match exactly: a path of three points accepts six vectors and ignores any
    // other number.
    if (IsWithoutCurve() || points.size() != static_cast<std::size_t>(m_Curve->PointCount()) * m_PointStride)
        return;
    for (int i = 0; i < m_Curve->PointCount(); ++i) {
        BezierPoint* const point = m_Curve->Item(i);
        if (!point)
            continue;
        const std::span<const Vector3> goal = points.subspan(static_cast<std::size_t>(i) * m_PointStride);
        // Each call starts from the present place, not from the original one. With t = 0.5, a z of
        // -30 on its way to -20 becomes -25, then -22.5.
        point->SetLocalPosition(Lerp(point->LocalPosition(), goal[0], t));
        point->SetHandle1(Lerp(point->Handle1(), goal[1], t));
    }
}

void HeadLookCameraConfigObj::LoadToCurve(std::span<const Vector3> points) {
    // Unlike LerpToNewCurve, this may change the number of points, but it needs whole pairs: seven
    // vectors are ignored. So is an empty list, which therefore can't be used to clear the path.
    if (IsWithoutCurve() || points.empty() || points.size() % m_PointStride != 0)
        return;
    m_Curve->ClearPoint();
    AddPoints(points);
}

// --- The sound ---

void HeadLookCameraConfigObj::PlaySound() {
    AudioManager* const audio = AudioManager::Instance();
    if (m_Config->m_AudioID < 0 || m_AudioSource || !audio)
        return;
    m_AudioSource = audio->Play(SoundType::SE, m_Config->m_AudioID, GetTransform().Position(), m_Config->m_MaxDis);
    m_Sound = audio->SoundOf(m_AudioSource.Get());
}

void HeadLookCameraConfigObj::StopSound() {
    AudioManager* const audio = AudioManager::Instance();
    // Both references are dropped below even when nothing needs stopping; otherwise PlaySound
    // would go on refusing to start.
    if (audio && !m_Sound.expired())
        audio->Stop(m_AudioSource.Get());
    m_AudioSource = nullptr;
    m_Sound.reset();
}

const Class<HeadLookCameraConfigObj> HeadLookCameraConfigObj::s_Class("HeadLookCameraConfigObj", [](Builder<HeadLookCameraConfigObj>& c) {
    c.Base<Behaviour>();
    c.Field("m_IsSetConfigToTarget", &HeadLookCameraConfigObj::m_IsSetConfigToTarget);
    c.Saved("m_Config", &HeadLookCameraConfigObj::m_StoredConfig);  // the view
    c.Property("m_Config", [](HeadLookCameraConfigObj& self) { return self.m_Config; }, &HeadLookCameraConfigObj::SetConfig);
    // A path on another object, in place of one on the child "CurveRoot". It doesn't move along with the target.
    c.Saved("m_Curve", &HeadLookCameraConfigObj::m_Curve);
    // The stored view is assigned into the existing shared object, so whoever already holds
    // m_Config sees the loaded values.
    c.AfterRead<&HeadLookCameraConfigObj::TakeStoredConfig>();
    // Brings the stored copy up to date, so that changes made to the live view are written too.
    c.BeforeWrite<&HeadLookCameraConfigObj::StoreConfig>();
});

#include "client/camera/paths/HeadLookCamera.h"

#include "client/camera/CameraModule.h"
#include "client/camera/paths/BezierCurve.h"
#include "client/camera/paths/HeadLookCameraConfigObj.h"
#include "client/framework/values/RayHitComparer.h"
#include "engine/base/Errors.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <cmath>
#include <utility>

void HeadLookCamera::OnCreated() {
    if (Patch_DistancePect == 0)
        Patch_DistancePect = m_DistancePect_Init;
    m_ConfigObj = &GetSceneObject().Need<HeadLookCameraConfigObj>();
    m_ConfigObj->SetHasCurve(true);
    m_OwnPath = m_ConfigObj->PointsOfCurve();
}

HeadLookCamera::OwnZoom::~OwnZoom() {
    OwnZoom** link = &s_Latest;
    float* zoom = &Patch_DistancePect;
    for (; *link != this; link = &(*link)->m_Older)
        zoom = &(*link)->m_Before;  // a map that began later restores this zoom when it ends
    *link = m_Older;
    *zoom = m_Before;
}

CameraModule* HeadLookCamera::GetCameraModule() {
    if (!m_CameraModule)
        m_CameraModule = CameraModule::Instance();
    return m_CameraModule.get();
}

// --- What others ask for ---

void HeadLookCamera::SetTarget(Transform* target, std::shared_ptr<HeadLookCameraConfig> config, bool isArea) {
    m_Target = target;
    if (config && !isArea) {
        m_CameraType = HeadLookCameraType::Point;
    } else {
        if (m_CameraType == HeadLookCameraType::Point)
            m_ResetNowConfig = m_IsBackFromPoint = true;
        m_CameraType = config ? HeadLookCameraType::Area : HeadLookCameraType::Player;
        if (!config)
            config = m_ConfigObj->m_Config;
    }
    m_TargetConfig = std::move(config);
    if (!m_NowConfig)
        m_NowConfig = std::make_unique<HeadLookCameraConfig>(*m_TargetConfig);
}

void HeadLookCamera::GlideTo(Transform* target) {
    SetTarget(target, nullptr, false);
    CameraAniState(true, false);  // gives the camera away and takes it back, so that it glides from where it is
    CameraAniState(false, false);
}

void HeadLookCamera::CameraAniState(bool isAniPlaying, bool immediately) {
    CameraModule* const hub = GetCameraModule();
    if (!hub)
        return;
    Camera* const camera = hub->GetCamera();
    if (!isAniPlaying && !hub->Enable && camera) {
        m_Camera = camera;
        m_ResumePending = true;
        if (!immediately)
            hub->GoOnFromAnimation();
        m_ResumeStartPos = hub->Pos();
        if (immediately)
            UpdateCamera(Clock::DeltaTime(), true);
    }
    hub->Enable = !isAniPlaying;
}

void HeadLookCamera::ChangeCameraDistanceByOffset(float offset) {
    const float nearest = m_TargetConfig ? m_TargetConfig->m_DistancePectMin : -Physics::Endless;
    Patch_DistancePect = std::min(std::max(Patch_DistancePect + m_ZoomScale * offset, nearest), 100.0f);
}

// --- Once a frame ---

void HeadLookCamera::OnFrame() { UpdateCamera(Clock::DeltaTime(), false); }

void HeadLookCamera::UpdateCamera(float seconds, bool force) {
    CameraModule* const hub = GetCameraModule();
    if (seconds <= 0 || !m_Target || !m_TargetConfig || !hub || !(force || hub->Enable))
        return;
    if (const Vector3 place = hub->Pos(); !std::isfinite(place.x + place.y + place.z))
        BeginAnew(*hub);
    // A new scene's camera only becomes the main one when that of the last scene is gone. It is then where its scene has placed it,
    // so it jumps to its target instead of gliding there.
    if (std::exchange(m_Camera, hub->GetCamera()).Get() != hub->GetCamera() && (m_ResumePending || tempCameraChangeSpeed > 0))
        ChangeCameraImmediately = true;
    const float part = m_TargetConfig->m_ChangeSpeed * seconds;
    BlendConfig(part);
    const Vector3 target = m_Target->Position(), lookAt = target + m_NowConfig->m_CameraLookOffset;

    if (m_CameraType == HeadLookCameraType::Point) {
        m_SmoothedPos = PlaceAroundTarget(part);
    } else {
        const Vector3 onPath = PlaceOnPath(lookAt, part);
        if (std::exchange(ChangeCameraImmediately, false)) {
            hub->SetPos(onPath);
            hub->SetRot(Quaternion::Look(lookAt - onPath));
            hub->SetFov(m_NowConfig->m_CameraFOV);
            m_SmoothedPos = m_ResumeStartPos = onPath;
            m_CurveOffset = {};
            m_IsBackFromPoint = false;
            return;
        }
        if (std::exchange(m_IsBackFromPoint, false))
            m_CurveOffset = m_SmoothedPos - onPath;
        m_CurveOffset = Lerp(m_CurveOffset, {}, part);
        m_SmoothedPos = onPath + m_CurveOffset;
    }

    Vector3 place = m_SmoothedPos, lookDirection = lookAt - place;
    bool isBlocked = false;
    if (IsUseCameraBlock) {
        isBlocked = IsBlocked(lookDirection, place);
        if (!isBlocked)
            place = Lerp(hub->Pos(), place, m_NowConfig->m_CameraSpeed * seconds);
    }
    place.y = std::max(place.y, target.y);

    if (std::exchange(m_ResumePending, false))
        StartResume(place);
    if (!m_UseTempSpeed)
        tempCameraChangeSpeed = m_NowConfig->m_CameraSpeed;
    m_ResumeOffset = Lerp(m_ResumeOffset, {}, part);
    hub->SetPos(Lerp(hub->Pos(), place + m_ResumeOffset, tempCameraChangeSpeed * seconds));
    hub->SetFov(m_NowConfig->m_CameraFOV);
    // Not while an obstacle is in between: the camera would turn to and fro in front of it.
    if (!isBlocked && lookDirection != Vector3::Zero)
        hub->SetRot(Lerp(hub->Rot(), Quaternion::Look(lookDirection), tempCameraChangeSpeed * seconds));
}

// Scripts may have set a position that is NaN, such as 0 / 0. No glide would ever come back from there.
void HeadLookCamera::BeginAnew(CameraModule& hub) {
    *m_NowConfig = *m_TargetConfig;
    m_SmoothedPos = m_CurveOffset = m_ResumeOffset = m_ResumeStartPos = {};
    hub.SetPos(m_Target->Position());
    hub.SetRot(Quaternion::Identity);
    ChangeCameraImmediately = true;
}

void HeadLookCamera::BlendConfig(float part) {
    HeadLookCameraConfig& now = *m_NowConfig;
    const HeadLookCameraConfig& target = *m_TargetConfig;
    if (std::exchange(m_ResetNowConfig, false) || ChangeCameraImmediately) {
        now.m_ChangeSpeed = target.m_ChangeSpeed;
        now.m_DistancePectMin = target.m_DistancePectMin;
        part = 1;
    }
    for (float HeadLookCameraConfig::* const value :
         {&HeadLookCameraConfig::m_CameraSpeed, &HeadLookCameraConfig::m_CameraFOV, &HeadLookCameraConfig::m_Distance,
          &HeadLookCameraConfig::m_YawAngle, &HeadLookCameraConfig::m_PitchAngle, &HeadLookCameraConfig::m_DistancePect})
        now.*value = Math::Lerp(now.*value, target.*value, part);
    now.m_CameraLookOffset = Lerp(now.m_CameraLookOffset, target.m_CameraLookOffset, part);
}

// Moves the path to what the camera looks at, and bends it towards the shape that the target view wants. Returns the camera's position
// on the path.
Vector3 HeadLookCamera::PlaceOnPath(const Vector3& lookAt, float part) {
    Transform& root = m_ConfigObj->CurveRootObj().GetTransform();
    root.SetPosition(lookAt);
    root.SetRotation(Quaternion::Euler(m_NowConfig->m_PitchAngle, m_NowConfig->m_YawAngle, 0));
    m_ConfigObj->LerpToNewCurve(m_TargetConfig->CurvePoints.empty() ? m_OwnPath : m_TargetConfig->CurvePoints, part);

    if (Patch_DistancePect < m_TargetConfig->m_DistancePectMin)
        Patch_DistancePect = Math::Lerp(Patch_DistancePect, m_TargetConfig->m_DistancePectMin, part);
    m_NowConfig->m_DistancePect = Patch_DistancePect;
    BezierCurve* const curve = m_ConfigObj->Curve();
    Vector3 place = curve ? curve->GetPointAt(Patch_DistancePect / 100).Position : Vector3();
    place.y = std::max(place.y, lookAt.y);
    return place;
}

Vector3 HeadLookCamera::PlaceAroundTarget(float part) const {
    const HeadLookCameraConfig& view = *m_TargetConfig;
    const Vector3 back = Quaternion::Euler(view.m_PitchAngle, view.m_YawAngle, 0) * -Vector3::Forward;
    return Lerp(m_SmoothedPos, m_Target->Position() + back * (view.m_Distance * view.m_DistancePect / 100), part);
}

// Whether there is an obstacle between target and camera. Then `place` becomes the point where it is hit.
bool HeadLookCamera::IsBlocked(const Vector3& lookDirection, Vector3& place) const {
    const Vector3 target = m_Target->Position();
    constexpr std::uint32_t AllLayers = ~0u;
    std::vector<RayHit> hits = Physics::RaycastAll({target, -lookDirection}, Distance(target, place), AllLayers);
    std::erase_if(hits, [](const RayHit& hit) { return hit.Object->Tag() != "Block_01"; });
    const auto nearest = std::ranges::min_element(hits, RayHitComparer::Comparer);
    if (nearest == hits.end())
        return false;
    place = nearest->Point;
    return true;
}

void HeadLookCamera::StartResume(const Vector3& place) {
    m_ResumeOffset = m_ResumeStartPos - place;
    tempCameraChangeSpeed = 1;
    m_UseTempSpeed = true;
    if (m_SpeedTween)
        m_SpeedTween->Stop();
    m_SpeedTween =
        Tween::Property(*this, "tempCameraChangeSpeed", 10, 1)->OnDone({this, [this](const Tween::Handle&) { OnTempSpeedTweenDone(); }});
    m_SpeedTween->Start();
}

Vector3 HeadLookCamera::getPoint(const std::vector<Vector3>& points, float t) {
    if (points.size() < 4)
        throw RangeError("A curve needs four points.");
    const std::size_t count = (points.size() - 1) / 3;
    if (t >= 1)
        return points[count * 3];
    const float along = (t > 0 ? t : 0) * static_cast<float>(count);
    const std::size_t segment = std::min(static_cast<std::size_t>(along), count - 1);
    const Vector3* const p = &points[segment * 3];
    return BezierCurve::GetCubicCurvePoint(p[0], p[1], p[2], p[3], along - static_cast<float>(segment));
}

const Class<HeadLookCamera> HeadLookCamera::s_Class("HeadLookCamera", [](Builder<HeadLookCamera>& c) {
    c.Base<Behaviour>();
    // The first zoom, in percent of the path. A town that is entered again keeps the player's zoom, and a GenericMapSceneCtrl begins
    // at 0.
    c.Saved("m_DistancePect_Init", &HeadLookCamera::m_DistancePect_Init);
    c.Saved("m_ZoomScale", &HeadLookCamera::m_ZoomScale);            // percent of the path for each pixel of a drag
    c.Saved("IsUseCameraBlock", &HeadLookCamera::IsUseCameraBlock);  // keeps the camera in front of colliders tagged "Block_01"
    c.Variable("tempCameraChangeSpeed", &HeadLookCamera::tempCameraChangeSpeed);
});

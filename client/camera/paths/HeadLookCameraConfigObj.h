#pragma once

#include "client/camera/paths/HeadLookCameraConfig.h"
#include "engine/object/Behaviour.h"

#include <memory>
#include <span>

class AudioSource;
class BezierCurve;

// A view of the place's HeadLookCamera, on what it belongs to: the camera itself, an area, or something to be tapped.
class HeadLookCameraConfigObj final : public Behaviour {
public:
    bool m_IsSetConfigToTarget = true;  // a tap on this object turns the camera to it
    // Cameras and scripts share it, and may have it for longer than this object lives. Never none.
    std::shared_ptr<HeadLookCameraConfig> m_Config = std::make_shared<HeadLookCameraConfig>();

    // The path of a camera, on the child "CurveRoot", which is made where it is missing. One that content has laid there stays as it
    // is; else it leads 30 units away from here. Without a path, that child goes, too.
    bool HasCurve() const { return m_Config->m_HasCurve; }
    void SetHasCurve(bool has);
    BezierCurve* Curve() const;
    SceneObject& CurveRootObj();

    // As in CurvePoints: what it is made of. It goes a part of the way to other ones, or becomes them.
    std::vector<Vector3> PointsOfCurve() const;
    void LerpToNewCurve(std::span<const Vector3> points, float t);
    void LoadToCurve(std::span<const Vector3> points);

    // What is heard here. At most once at a time, and no longer than this object lives.
    void PlaySound();
    void StopSound();

    void OnCreated() override;
    void OnDestroyed() override { StopSound(); }

private:
    static const Class<HeadLookCameraConfigObj> s_Class;
    static constexpr std::size_t m_PointStride = 2;  // place and first handle

    void RefreshCurve();
    bool IsWithoutCurve() const;
    void AddPoints(std::span<const Vector3> points);

    void SetConfig(std::shared_ptr<HeadLookCameraConfig> config);
    void TakeStoredConfig() { *m_Config = m_StoredConfig; }
    void StoreConfig() { m_StoredConfig = *m_Config; }

    // Content and copies of the object come by a record of its own, since stored fields can't be shared.
    HeadLookCameraConfig m_StoredConfig;
    Ref<BezierCurve> m_Curve;
    Ref<SceneObject> m_CurveRootObj;
    Ref<AudioSource> m_AudioSource;
    std::weak_ptr<const void> m_Sound;  // once it has ended, the source may play something else
};

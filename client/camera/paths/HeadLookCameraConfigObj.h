#pragma once

#include "client/camera/paths/HeadLookCameraConfig.h"
#include "engine/object/Behaviour.h"

#include <memory>
#include <span>

class AudioSource;
class BezierCurve;

// A view for the scene's HeadLookCamera, on the object that it belongs to: the camera itself, an area, or something to be tapped. An area
// needs the m_HeadLookCameraType "Area" and a trigger, such as that of a NodeRange. Something to be tapped needs the type "Point" and a
// collider.
class HeadLookCameraConfigObj final : public Behaviour {
public:
    bool m_IsSetConfigToTarget = true;  // when the player arrives at this object, the camera turns to it
    // Shared with cameras and scripts, which may keep it for longer than this object exists. Never null.
    std::shared_ptr<HeadLookCameraConfig> m_Config = std::make_shared<HeadLookCameraConfig>();

    // Whether there is a path for a camera, on the child "CurveRoot". SetHasCurve(true) makes the child and the path where they are
    // missing; a new path leads 30 units away from here. SetHasCurve(false) destroys the child again.
    bool HasCurve() const { return m_Config->m_HasCurve; }
    void SetHasCurve(bool has);
    BezierCurve* Curve() const;
    SceneObject& CurveRootObj();

    // The path's points, as in HeadLookCameraConfig::CurvePoints. LerpToNewCurve moves them a part of the way to other ones, and
    // LoadToCurve replaces them.
    std::vector<Vector3> PointsOfCurve() const;
    void LerpToNewCurve(std::span<const Vector3> points, float t);
    void LoadToCurve(std::span<const Vector3> points);

    // Plays the sound that is heard here. Further calls do nothing until StopSound. The sound ends with this object.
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

    // The view as content stores it and as copies of the object get it: stored fields can't be shared.
    HeadLookCameraConfig m_StoredConfig;
    Ref<BezierCurve> m_Curve;
    Ref<SceneObject> m_CurveRootObj;
    Ref<AudioSource> m_AudioSource;
    std::weak_ptr<const void> m_Sound;  // expires when the sound has ended: then m_AudioSource may play something else
};

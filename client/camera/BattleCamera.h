#pragma once

#include "client/camera/offset_cfg.h"
#include "engine/math/Quaternion.h"
#include "engine/object/Behaviour.h"

#include <memory>

class CameraModule;
class Transform;

// Keeps the battle's camera on what is looked at, by way of the CameraModule. Switched off, it leaves the camera to others.
class BattleCamera final : public Behaviour {
public:
    // From now on the camera glides there, or jumps and stays. What is looked at may have a view of its own, a CamCfg, which
    // doesn't count for an evolution.
    void CameraLook(Transform* target, bool forEvolution, bool immediately);

    void OnLateFrame() override;

private:
    static const Class<BattleCamera> s_Class;

    struct Pose {
        Vector3 Eye, LookPoint;
    };

    void CameraLookNow();
    Pose TargetPose() const;
    CameraModule* Hub();  // none before the start
    void DrawMarks() const;

    offset_cfg PelokinDefaultOffset_, PelokinEvolutionOffset_;
    Vector3 PlayerTargetOffset;  // from the target, as it is turned, to the point that is looked at

    // For the present target.
    float m_VectorSmooth = 0.6f, m_RotationSmooth = 8;
    Ref<Transform> m_Target;
    Vector3 m_VectorOffset, m_Velocity, m_RotationOffset, m_TargetOffset;
    std::shared_ptr<CameraModule> CamModule;
};

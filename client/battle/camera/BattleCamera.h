#pragma once

#include "client/battle/camera/offset_cfg.h"
#include "engine/math/Quaternion.h"
#include "engine/object/Behaviour.h"

#include <memory>

class CameraModule;
class Transform;
class VantorActorCtrl;

// Follows a target with the main camera, by way of the CameraModule. While disabled, it leaves the camera to others, except that
// VantorBattleEngine.CameraLookAtPos with `immediately` still moves the camera.
//
// A scene with a battle has these objects. The main camera may also be on another object, but then skills that move it don't disable the
// BattleCamera, and both move the camera at once. VantorBattleEngine.CameraLookAtPos goes to the views, of which a scene has as many as its
// scripts need:
//
//     Object "BattleCamera" {
//         Object "CameraNode" {Object "Camera" {
//             Camera {IsMain = true},
//             BattleCamera {PelokinDefaultOffset_ = {vectorOffset = {0, 0, 6}, rotationOffset = {15, 180, 0}, vectorSmooth = 1, rotationSmooth = 1}},
//             TouchCamera,
//         }},
//         Object "Force1" {                        -- Force2: what player 2 sees, see VantorBattleFormation.SetPlayerForce
//             Object "Node2_Default" {LocalRotation = {17, 0, 0}, CamCfg {offset_config = {0, 0, 9}, rotationSmooth = 0.5}},
//             -- and Node1_EnemyFront, Node3_SelfRangeAttack, Node4_WinSelfFront, Node5_BattleTactics
//         },
//     },
class BattleCamera final : public Behaviour {
public:
    // Follows this target from now on. With `immediately`, the camera jumps there, even while this component is disabled; else it glides
    // there. A CamCfg on the target gives it a view of its own, except for an evolution.
    void CameraLook(Transform* target, bool forEvolution, bool immediately);

    void OnLateFrame() override;

private:
    static const Class<BattleCamera> s_Class;

    struct Pose {
        Vector3 Eye, LookPoint;
    };

    void CameraLookNow();
    bool IsTargetThere() const;
    Pose TargetPose() const;
    CameraModule* Hub();  // null until there is a game manager
    void DrawMarks() const;

    offset_cfg PelokinDefaultOffset_, PelokinEvolutionOffset_;
    Vector3 PlayerTargetOffset;  // from the target to the point that is looked at, in the target's own directions

    // For the present target.
    float m_VectorSmooth = 0.6f, m_RotationSmooth = 8;
    Ref<Transform> m_Target;
    Ref<VantorActorCtrl> m_TargetActor;
    int m_TargetTurn = 0;
    Vector3 m_VectorOffset, m_Velocity, m_RotationOffset, m_TargetOffset;
    std::shared_ptr<CameraModule> CamModule;
};

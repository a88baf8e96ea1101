#pragma once

#include "engine/math/Quaternion.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <memory>

class FGPanRecognizer;
class Transform;

// Glides the main camera from one view to another, by way of the CameraModule. In each frame, the camera moves by a part of the remaining
// way, so it takes longer at a lower frame rate. The way bends round the world's origin. While the component is disabled, the camera
// waits.
class LerpMoveCamera final : public Behaviour {
public:
    // Starts to move the camera to where the target is now, without following it. Does nothing without a target.
    void MoveTo(const Transform* target);
    void MoveTo(const Vector3& position, const Quaternion& rotation);
    void SetTarget(const Transform* target);  // jumps to the target, without OnMoveFinished
    void StopMove() { m_IsMoving = false; }   // stops where the camera is, without OnMoveFinished

    // Called when the camera has arrived. A MoveTo in this function has no effect: it has to wait for the next frame.
    Callback<void()> OnMoveFinished;
    // Called when a finger has dragged somewhere else than on the user interface. Gets the offset from the drag's start to its
    // end, in pixels.
    Callback<void(Vector3)> OnPanFinished;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;

private:
    static const Class<LerpMoveCamera> s_Class;

    void OnPanComplete(FGPanRecognizer* pan);

    float m_fSpeed = 0.01f;
    float m_fFinishEpsilon = 0.005f;
    float m_fSpeedUpEpsilon = 0.1f;
    std::shared_ptr<FGPanRecognizer> m_PanRecognizer;
    bool m_IsMoving = false;
    Vector3 m_TargetPos;
    Quaternion m_TargetRot;
    float m_CurSpeed = 0;
};

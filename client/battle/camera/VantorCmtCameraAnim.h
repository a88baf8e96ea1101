#pragma once

#include "client/battle/camera/VantorCmtCameraMove.h"

class Animation;
class AnimationClip;

// Plays a clip on the main camera. The clip's positions are those around a character: x is in front of the character, z to the left,
// or to the right if MirrorCamera mirrors the clip. The larger the owner, the further away is the camera.
//
// Only one VantorCmtCameraAnim plays at a time: the next one takes the camera from it.
class VantorCmtCameraAnim final : public VantorCmtCameraMove {
public:
    enum class CameraStartPos : int { SELF = 0, TARGET = 1, SELF_CENTER = 2, TARGET_CENTER = 3, SELF_NO_ROTATE = 4 };

    void Stop(bool immediately) override;
    void Play() override;
    void OnPause(bool pause) override;

protected:
    void Begin(CameraModule& hub, Camera& camera) override;
    void Move(CameraModule& hub) override;
    void PutBack(CameraModule& hub) override;

private:
    static const Class<VantorCmtCameraAnim> s_Class;

    bool IsMirrored() const;
    void PlaceRig(CameraModule& hub, float yaw);
    static Vector3 GetApproachOffset(const Vector3& toTarget);
    void OnCameraAnimEnd();

    // Around whom or what the clip plays. With SELF, that is the owner, as if looking at the target. If the target is further away
    // than VantorBattleFormation.DefaultDis, the camera also moves towards it, from FirstTime until ThirdTime before the end. With
    // SELF_CENTER and TARGET_CENTER, the clip plays around the middle of a side, in the directions of the camera's parent object.
    CameraStartPos StartPos = CameraStartPos::SELF;
    Use<AnimationClip> m_kAnimClip;
    bool MirrorCamera = true;  // in PlayTimeLineMode.DEFAULT_MODE, mirrors the clip when the owner isn't on side 1

    Ref<Animation> CamAnimation;
    Vector3 MoveFromPos, MoveToPos;
};

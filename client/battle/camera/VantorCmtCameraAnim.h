#pragma once

#include "client/battle/camera/VantorCmtCameraMove.h"

class Animation;
class AnimationClip;

// Plays a clip on the camera, which sees it as if it stood on a character: x is before him, z to his left. For those of the other side
// it is mirrored. Larger ones are seen from further away.
//
// Only one at a time: the next one takes the camera.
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

    // SELF turns to the target. When that stands further away than usual, it goes there after FirstTime, until ThirdTime before the end.
    CameraStartPos StartPos = CameraStartPos::SELF;
    Use<AnimationClip> m_kAnimClip;
    bool MirrorCamera = true;  // for those of the other side

    Ref<Animation> CamAnimation;
    Vector3 MoveFromPos, MoveToPos;
};

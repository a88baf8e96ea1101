#pragma once

#include "client/battle/commands/VantorCmtBase.h"
#include "engine/math/Quaternion.h"

#include <optional>
#include <vector>

class Camera;
class CameraModule;

// Base of commands that move the main camera, and put it back in the end. Meanwhile, they disable the BattleCamera. They enable it when
// they end and, except for VantorCmtCameraAnim, in a pause of the battle, even if scripts had disabled it before.
class VantorCmtCameraMove : public VantorCmtBase {
public:
    void Init(VantorCmtTimeLineCtrl& ctrl) override;
    void Stop(bool immediately) override;
    void Play() override;
    void OnPause(bool pause) override;

    void OnFrame() override;

protected:
    // Starts the move. Origin is set already.
    virtual void Begin(CameraModule& hub, Camera& camera) = 0;
    virtual void Move(CameraModule& hub) = 0;  // once a frame
    virtual void PutBack(CameraModule& hub) = 0;

    // The camera's position without the offset of a shake, which may go on at the same time and end later.
    static Vector3 EyePos(CameraModule& hub);
    static void SetEyePos(CameraModule& hub, const Vector3& place);

    void GiveBack();
    // Null unless this command has the camera, and also once another camera is the main one.
    std::shared_ptr<CameraModule> Hub() const;
    void LetBattleCameraFollow(bool on) const;

    // How far the camera is on its way, from 0 to 1: it goes there within FirstTime, and back within ThirdTime. Null when it isn't to
    // be moved.
    std::optional<float> PartOfWay() const;
    float TimeOfReturn() const { return End - Start - ThirdTime; }

    // Returns the skill's target or, if it has none, its owner.
    const Ref<VantorActorCtrl>& Target() const;

    float FirstTime = 0;    // seconds for the way there
    float ThirdTime = 0;    // seconds for the way back, before the end
    float ElapsedTime = 0;  // seconds that it has played since the timeline began; goes on when a loop plays it again

    struct Pose {
        Vector3 Pos, ParentPos;
        Quaternion Rot, ParentRot;
    };
    Pose Origin;

private:
    static const Class<VantorCmtCameraMove> s_Class;

    static bool IsLed(const Camera& camera);
    void PutBackLeftCamera() const;

    // The commands that have taken the camera since it was last free, also those that have ended. The second one begins where the
    // first has moved the camera: so the last one that ends puts the camera back to where it was before all of them.
    static inline std::vector<Ref<VantorCmtCameraMove>> s_AtOnce;
    static inline Pose s_BeforeAll;

    Ref<Camera> m_Camera;  // while this command has it
    Vector3 m_PausedPos;  // where the camera was before a pause, in which the BattleCamera moves it
    Quaternion m_PausedRot;
};

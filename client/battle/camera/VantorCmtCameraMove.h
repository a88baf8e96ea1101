#pragma once

#include "client/battle/commands/VantorCmtBase.h"
#include "engine/math/Quaternion.h"

#include <optional>
#include <vector>

class Camera;
class CameraModule;

// A command that has the main camera to itself: it leads it somewhere and puts it back in the end. Meanwhile, the BattleCamera doesn't
// follow; in a pause of the battle it does, and afterwards, too, even if scripts had switched it off before.
class VantorCmtCameraMove : public VantorCmtBase {
public:
    void Init(VantorCmtTimeLineCtrl& ctrl) override;
    void Stop(bool immediately) override;
    void Play() override;
    void OnPause(bool pause) override;

    void OnFrame() override;

protected:
    // How everything stands has been noted in Origin.
    virtual void Begin(CameraModule& hub, Camera& camera) = 0;
    virtual void Move(CameraModule& hub) = 0;  // once a frame
    virtual void PutBack(CameraModule& hub) = 0;

    // The camera's place without a shake, which goes on meanwhile, and may end at another time.
    static Vector3 EyePos(CameraModule& hub);
    static void SetEyePos(CameraModule& hub, const Vector3& place);

    void GiveBack();
    // None unless this command has it, and once another camera is the main one.
    std::shared_ptr<CameraModule> Hub() const;
    void LetBattleCameraFollow(bool on) const;

    // Of the way there, for a command that goes there in FirstTime and back in ThirdTime. None while nothing moves.
    std::optional<float> PartOfWay() const;
    float TimeOfReturn() const { return End - Start - ThirdTime; }

    // A skill without a target is for its owner.
    const Ref<VantorActorCtrl>& Target() const;

    float FirstTime = 0;    // seconds for the way there
    float ThirdTime = 0;    // seconds for the way back, before the end
    float ElapsedTime = 0;  // in all of this run; a second beginning goes on with it

    struct Pose {
        Vector3 Pos, ParentPos;
        Quaternion Rot, ParentRot;
    };
    Pose Origin;

private:
    static const Class<VantorCmtCameraMove> s_Class;

    static bool IsLed(const Camera& camera);
    void PutBackLeftCamera() const;

    // Skills that play at once begin where another one has led the camera. So the last of them puts it back to where it was before all.
    static inline std::vector<Ref<VantorCmtCameraMove>> s_AtOnce;
    static inline Pose s_BeforeAll;

    Ref<Camera> m_Camera;  // while this command has it
    Vector3 m_PausedPos;  // the BattleCamera leads it elsewhere
    Quaternion m_PausedRot;
};

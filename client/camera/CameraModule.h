#pragma once

#include "client/camera/CameraFovAdapter.h"
#include "client/camera/CameraGravityTilt.h"
#include "client/framework/GameModule.h"
#include "engine/math/Matrix.h"
#include "engine/math/Quaternion.h"
#include "engine/object/Ref.h"
#include "engine/script/Callback.h"

#include <cstdint>
#include <memory>
#include <vector>

class Camera;
class SubCamera;
class Transform;

// Places the main camera, whichever that is. To move the camera, set the values here: once a frame, after all updates, they go to the
// camera and to its rig, its parent object. So the last one to set a value wins, and what is set on the camera itself is lost. Without a
// parent, there is no rig, and its values do nothing. Scripts get the module from the game manager, not by New:
//
//     local cameras = LuaHelper.GetGameManager():GetGameModule('CameraModule')
//     cameras.Pos = Vector3(0, 5, -10)
//
// A camera that becomes the main one begins as it stands in its scene. So set values for a new scene only when that scene is visible, in
// the second function of SceneSchedulerNative.Goto.
//
// When the camera or its rig gets another parent, it stays where SetParent has left it. The camera's new parent becomes its rig.
//
// To set the rig and then a place for the camera in the same frame, call OnLateUpdate in between.
class CameraModule final : public GameModule {
public:
    static std::shared_ptr<CameraModule> Create();  // for the game manager, who drives it
    static std::shared_ptr<CameraModule> Instance() { return s_Instance.lock(); }  // null without a game manager
    // Returns the module if the given camera is the main one, else null: for code that moves one camera over several frames, and
    // mustn't move the next main camera.
    static std::shared_ptr<CameraModule> InstanceFor(const Ref<Camera>& camera);

    Camera* GetCamera();  // the main camera, or nothing

    // The camera in the world; Fov is its vertical field of view, in degrees.
    Vector3 Pos();
    void SetPos(const Vector3& position);
    Quaternion Rot();
    void SetRot(const Quaternion& rotation);
    float Fov() { return OfMainCamera(m_Fov); }
    void SetFov(float degrees) { OfMainCamera(m_Fov) = degrees; }
    // The camera's rig: its position in the world, and its rotation and scale relative to its own parent. The scale changes at once.
    // Without a rig, these setters do nothing.
    Vector3 ParentPos();
    void SetParentPos(const Vector3& position);
    Quaternion ParentRot();
    void SetParentRot(const Quaternion& rotation);
    Vector3 ParentScale();
    void SetParentScale(const Vector3& scale);

    // Moves the rig away from ParentPos, along the axes of the rig's own parent, for shaking. RotOffset and FovOffset are added to
    // Rot and Fov, for turning and zooming. A camera that becomes the main one begins without these offsets.
    Vector3 ParentPosOffset() { return OfMainCamera(m_ParentPosOffset); }
    void SetParentPosOffset(const Vector3& offset) { OfMainCamera(m_ParentPosOffset) = offset; }
    Quaternion RotOffset() { return OfMainCamera(m_RotOffset); }
    void SetRotOffset(const Quaternion& offset) { OfMainCamera(m_RotOffset) = offset; }
    float FovOffset() { return OfMainCamera(m_FovOffset); }
    void SetFovOffset(float degrees) { OfMainCamera(m_FovOffset) = degrees; }
    // How far the camera is out of its place now because of ParentPosOffset, in the world. Pos includes that.
    Vector3 Shake() const;

    // While false, only the rig is placed: an animation moves the camera.
    bool Enable = true;
    // Pos and Rot become where an animation has left the camera. Without one, they stay as they were set last.
    void GoOnFromAnimation();
    // Returns how the camera will be turned relative to its rig, with RotOffset and with the swing of a tilted phone.
    Quaternion GetFinalRot() const;

    // Remembers the present field of view with its offset, for who wants to zoom back later.
    void SaveFov();
    float LoadFov() const { return m_SavedFov; }

    void ActiveCamera(bool active);  // false: the main camera draws nothing, until true

    // Makes a camera that draws only characters and their effects, for skills with a VantorCmtHideScene. Scripts call this in each
    // scene where such skills are used.
    void CreateBlackCamera();
    void ShowBlackCamera(bool show);

    // One animation at a time moves the camera. `onStop` is called when the animation is stopped or another one starts, and has to put
    // back what the animation has changed.
    void StartCameraAnim(std::int32_t animId, Callback<void()> onStop);
    void StopCameraAnim(std::int32_t animId);

    void OnStart() override;  // copies position, rotation and field of view from the main camera, and resets the offsets
    void OnLateUpdate() override;
    void ResetModule() { m_MaskCache = 0; }

private:
    static const Class<CameraModule> s_Class;

    // The position, rotation and scale of an object relative to its parent.
    struct Placement {
        Vector3 Pos;
        Quaternion Rot;
        Vector3 Scale{1, 1, 1};

        static Placement Of(const Transform& transform);
        Matrix ToParent() const { return Matrix::Placement(Pos, Rot, Scale); }
    };

    bool EnsureMainCamera();
    // Checks for a new main camera before the value is read or set. Otherwise, OnStart would later overwrite a value that was set right
    // after a change of scenes.
    template <class T> T& OfMainCamera(T& value) {
        EnsureMainCamera();
        return value;
    }
    void LeaveCamera();
    void FollowRig();
    void LeaveShakeBehind();
    static Matrix Rehang(const Transform& hung, Placement& shown, Vector3& position, Quaternion& rotation);
    void TakeRig(Transform* rig);
    static bool StandsOnMainCamera(const Ref<SubCamera>& camera);
    Transform* Rig() const;
    void EndCameraAnim();

    static inline std::weak_ptr<CameraModule> s_Instance;

    Ref<Camera> m_Camera;
    std::vector<Ref<SubCamera>> m_BlackCameras;  // one for each scene: a scene that was left may stay loaded
    CameraGravityTilt m_GravityTilt;
    CameraFovAdapter m_FovAdapter;
    std::int32_t m_CameraAnimId = 0;  // 0: none
    Callback<void()> m_CameraAnimStop;
    std::uint32_t m_MaskCache = 0;  // the layers of a camera that is told to draw nothing
    Ref<Transform> m_Rig, m_AboveRig;  // the rig and its parent, as they were when last checked
    Vector3 m_ParentPos;  // relative to the rig's parent
    Quaternion m_ParentRot;
    Vector3 m_Pos;  // relative to the rig
    Quaternion m_Rot;
    Placement m_Shown, m_ShownRig;  // as camera and rig were placed last
    float m_Fov = 0;
    Vector3 m_ParentPosOffset, m_ShownParentPosOffset;
    Quaternion m_RotOffset;
    float m_FovOffset = 0;
    float m_SavedFov = 0;
};

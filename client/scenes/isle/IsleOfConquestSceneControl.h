#pragma once

#include "client/camera/CameraNearPlane.h"
#include "client/camera/paths/HeadLookCamera.h"
#include "client/scenes/hub/SceneCharCtrl.h"
#include "engine/script/Event.h"

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

class Camera;
class FGPanRecognizer;
class FGTapRecognizer;
enum class AnimType : int;

// An isle, seen from above, on which scripts lead players along paths. A finger moves the view, which ends where the map does, and at
// the edge of the screen pointers can show who is out of view.
//
//     Object "Isle" {
//         IsleOfConquestSceneControl {m_dollRoot = "Players"},  -- before the camera, which begins with a zoom of its own then
//         HeadLookCamera, HeadLookCameraConfigObj {m_Config = {m_CameraLookOffset = {0, 1, 0}, m_ChangeSpeed = 10}},
//     },
//     Object "Players",
class IsleOfConquestSceneControl final : public SceneCharCtrl {
public:
    IsleOfConquestSceneControl();

    static inline Ref<IsleOfConquestSceneControl> Instance;  // the latest one, for what begins with Lua_; may be none

    // --- Players ---

    // The callback gets the model, to place it. For a player who is there already nothing changes, and the callback isn't called.
    void CreatePlayer(const std::string& id, const std::string& modelName, float scale, const Callback<void(SceneObject*)>& onCreated);
    // Straight from point to point, three numbers each, in place of the way that he is on. The callback comes at the last one, or at once
    // when there is no such player. His model stays wherever that ends.
    void MovePlayer(const std::string& id, const std::vector<float>& path, const Callback<void()>& onFinish);
    void PlayPlayerAnime(int id, AnimType animation, bool stopDying);
    void Clear() override;
    // One of the heights that the scene gives; 0 without any.
    static float Lua_GetRandomHeight();

    // --- What is in view ---

    // Glides there, and looks at it as in the beginning.
    static void Lua_CameraFollowTarget(Transform* target);
    // Fingers can move the view within the rectangle around these points, x and z of each, as the camera looks now. Before the first
    // call, they can't move it.
    static void Lua_InitSceneBound(const std::vector<float>& points);
    // Also true for some places behind the camera: those that its projection mirrors into the picture.
    bool IsInFrustum(const Transform& target) const;
    // Puts the pointer on the line from the target to the middle of the screen, where that first meets a Collider2D in the layer "UI",
    // and turns its first child, an arrow that points down, to the target.
    void SetPointerRot(const Transform& target, Transform& pointer);
    Camera* UiCamera() const;

    // --- Fingers ---

    using PlaceFunc = Callback<void(float, float)>;
    // The function onTap gets the parent of the touched collider's object, or nothing. onPan gets how far the view moves, x and z, and
    // onPanComplete where the drag ends on the screen. They are added to the handlers that are there.
    static void Lua_RegisterGestureEventHandlers(const Callback<void(SceneObject*)>& onTap, const PlaceFunc& onPan,
                                                 const PlaceFunc& onPanComplete);
    static void Lua_ClearGestureEventHandlers();  // the latest ones

    Callback<void()> UpdateFun;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroyed() override;

private:
    static const Class<IsleOfConquestSceneControl> s_Class;

    // In the axes of the camera: x to its right, z the way it looks.
    struct SceneBound {
        Vector3 TopLeft, BottomRight;
    };

    // A player's walk. Its path begins with the point that he walks to now.
    struct Way {
        std::vector<float> Path;
        Callback<void()> OnFinish;
        RoutineHandle Routine;
    };

    Routine Walk(std::string id);
    void ForgetWay(const std::string& id);
    HeadLookCameraConfig& HeadLook() const;
    static SceneBound BoundOf(const std::vector<float>& points);
    static Vector3 LookPoint(const Camera& camera);
    void OnTap(FGTapRecognizer* tap);
    void OnPan(FGPanRecognizer* pan);
    void OnPanComplete(FGPanRecognizer* pan);

    Ref<Transform> m_dollRoot;
    float WalkSpeed = 8;
    float DragSpeed = 0.008f;
    std::vector<float> RandomHeightList;  // for Lua_GetRandomHeight

    std::map<std::string, Way> m_Ways;
    std::set<std::string> m_Coming;  // whose models scripts haven't placed yet

    std::optional<HeadLookCamera::OwnZoom> m_Zoom;
    Vector3 m_DefaultLookOffset{0, 1, 0};
    SceneBound m_Bound;
    std::vector<float> m_BoundPoints;
    Vector3 m_PanOffset;  // the latest step
    CameraNearPlane m_nearPlane;

    const std::shared_ptr<FGTapRecognizer> m_TapRecognizer;
    const std::shared_ptr<FGPanRecognizer> m_PanRecognizer;
    Event<SceneObject*> OnGestureTapCallback;
    Event<float, float> OnGesturePanCallback, OnGesturePanCompleteCallback;
    static inline Callback<void(SceneObject*)> s_ScriptTapHandler;
    static inline PlaceFunc s_ScriptPanHandler, s_ScriptPanCompleteHandler;
};

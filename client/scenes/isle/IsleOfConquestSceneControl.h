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

// An isle, seen from above, on which scripts move players along paths. A finger moves the view, within a bound that
// scripts set. Pointers at the edge of the screen can show who is out of view.
//
//     Object "Isle" {
//         IsleOfConquestSceneControl {m_dollRoot = "Players"},  -- before HeadLookCamera, which then sets the isle's first zoom
//         HeadLookCamera, HeadLookCameraConfigObj {m_Config = {m_CameraLookOffset = {0, 1, 0}, m_ChangeSpeed = 10}},
//     },
//     Object "Players",
class IsleOfConquestSceneControl final : public SceneCharCtrl {
public:
    IsleOfConquestSceneControl();

    static inline Ref<IsleOfConquestSceneControl> Instance;  // the latest isle, which the functions Lua_... use; may be nothing

    // --- Players ---

    // Creates a player; at a scale of 1, the model has its own size. The callback gets the model as soon as it is loaded, and should
    // place it. If a player with this id is there already, nothing changes, and the callback isn't called.
    void CreatePlayer(const std::string& id, const std::string& modelName, float scale, const Callback<void(SceneObject*)>& onCreated);
    // Lets the player walk in straight lines through the points of the path, three numbers each. Replaces an earlier
    // walk, whose callback is then never called. Calls back at the last point, or at once when there is no such player.
    // After the walk, the model stays where it is until scripts move it.
    void MovePlayer(const std::string& id, const std::vector<float>& path, const Callback<void()>& onFinish);
    // Plays a clip of the player; with stopDying, first ends the clip DIE.
    void PlayPlayerAnime(int id, AnimType animation, bool stopDying);
    void Clear() override;
    // Returns a random number out of RandomHeightList, or 0 when the list is empty.
    static float Lua_GetRandomHeight();

    // --- What is in view ---

    // Lets the camera glide to the target and follow it. Takes back how far fingers have moved the view.
    static void Lua_CameraFollowTarget(Transform* target);
    // Sets the bound within which fingers can move the view: the rectangle around these points, x and z of each, with
    // sides that are parallel to those of the picture as the camera is turned now. Fingers can't move the view before
    // this and Lua_CameraFollowTarget were called.
    static void Lua_InitSceneBound(const std::vector<float>& points);
    // Returns whether the target is in the camera's picture. Also true for some places behind the camera, which its
    // projection mirrors into the picture.
    bool IsInFrustum(const Transform& target) const;
    // Puts the pointer on the line from the target to the middle of the screen, where that first meets a Collider2D in the layer "UI",
    // and turns its first child, an arrow that points down, to the target.
    void SetPointerRot(const Transform& target, Transform& pointer);
    Camera* UiCamera() const;

    // --- Fingers ---

    using PlaceFunc = Callback<void(float, float)>;
    // The function onTap gets the parent of the touched collider's object, or nothing; only colliders in the layer
    // "Default" count. onPan gets how far the view moves, x and z, and onPanComplete where the drag ends on the screen,
    // in pixels. They are added to functions that were registered before.
    static void Lua_RegisterGestureEventHandlers(const Callback<void(SceneObject*)>& onTap, const PlaceFunc& onPan,
                                                 const PlaceFunc& onPanComplete);
    static void Lua_ClearGestureEventHandlers();  // removes the functions that were registered last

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

    // A player's walk. Its path begins with the point that the player walks to now.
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
    std::set<std::string> m_Coming;  // players whose models scripts haven't placed yet

    std::optional<HeadLookCamera::OwnZoom> m_Zoom;
    Vector3 m_DefaultLookOffset{0, 1, 0};
    SceneBound m_Bound;
    std::vector<float> m_BoundPoints;
    Vector3 m_PanOffset;  // how far the latest movement of a finger has moved the view
    CameraNearPlane m_nearPlane;

    const std::shared_ptr<FGTapRecognizer> m_TapRecognizer;
    const std::shared_ptr<FGPanRecognizer> m_PanRecognizer;
    Event<SceneObject*> OnGestureTapCallback;
    Event<float, float> OnGesturePanCallback, OnGesturePanCompleteCallback;
    static inline Callback<void(SceneObject*)> s_ScriptTapHandler;
    static inline PlaceFunc s_ScriptPanHandler, s_ScriptPanCompleteHandler;
};

/*
 * Runs the isle: creates players, walks them along paths, and passes taps and drags to scripts.
 * CreatePlayer loads a doll and marks its id in m_Coming until the model is there. MovePlayer
 * stores the path in m_Ways and starts the routine Walk, which waits for the model, uses up the
 * path and calls back at the end. While a player walks, the model follows the doll; otherwise the
 * script places the model and the doll follows. The static functions for scripts work on Instance,
 * so they need a living scene.
 */
#include "client/scenes/isle/IsleOfConquestSceneControl.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/camera/paths/HeadLookCameraConfigObj.h"
#include "client/scenes/SceneTouch.h"
#include "client/ui/gestures/FGPanRecognizer.h"
#include "client/ui/gestures/FGTapRecognizer.h"
#include "client/ui/gestures/Fingrid.h"
#include "client/ui/panels/UIManager.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Routines.h"
#include "engine/log/Log.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"

#include <utility>

// --- Its life ---

IsleOfConquestSceneControl::IsleOfConquestSceneControl()
    : m_TapRecognizer(std::make_shared<FGTapRecognizer>()), m_PanRecognizer(std::make_shared<FGPanRecognizer>()) {}

void IsleOfConquestSceneControl::OnCreated() {
    Instance = this;
    m_Zoom.emplace();
    m_TapRecognizer->gestureRecognizedEvent.Add(this, &IsleOfConquestSceneControl::OnTap);
    m_PanRecognizer->gestureCompleteEvent.Add(this, &IsleOfConquestSceneControl::OnPanComplete);
    m_PanRecognizer->gestureRecognizedEvent.Add(this, &IsleOfConquestSceneControl::OnPan);
    m_DefaultLookOffset = HeadLook().m_CameraLookOffset;
}

// The loop needs a copy, because MovePlayer removes and adds entries of m_Ways. Walk erases the
// points already reached, so the stored path is just what is left, and the player goes on from
// where it stopped.
void IsleOfConquestSceneControl::OnEnabled() {
    Fingrid::addGestureRecognizer(m_TapRecognizer);
    Fingrid::addGestureRecognizer(m_PanRecognizer);
    // Starts the rest of each walk: the walks' routines ended when the isle was hidden.
    for (const auto& [id, way] : std::map(m_Ways))
        if (GetSceneDoll(id))
            MovePlayer(id, way.Path, way.OnFinish);
}

void IsleOfConquestSceneControl::OnDisabled() {
    Fingrid::removeGestureRecognizer(m_TapRecognizer);
    Fingrid::removeGestureRecognizer(m_PanRecognizer);
}

void IsleOfConquestSceneControl::OnFrame() {
    // Timers and waiting releases come first, so the script's function sees their results in the
    // same frame.
    SceneCharCtrl::OnFrame();
    UpdateFun();
}

void IsleOfConquestSceneControl::OnDestroyed() {
    Instance = nullptr;
    SceneCharCtrl::OnDestroyed();
    m_Zoom.reset();
}

void IsleOfConquestSceneControl::Clear() {
    // The walks end without their callbacks. They are stopped before the dolls they move are
    // released.
    for (const auto& [id, way] : std::exchange(m_Ways, {}))
        StopRoutine(way.Routine);
    m_Coming.clear();
    SceneCharCtrl::Clear();
}

// --- Players ---

void IsleOfConquestSceneControl::CreatePlayer(const std::string& id, const std::string& modelName, float scale,
                                              const Callback<void(SceneObject*)>& onCreated) {
    // If the id already has a doll, AddDoll changes nothing and drops the callback, so the doll's
    // walk must go on untouched, and an id put into m_Coming would never leave it.
    if (!GetSceneDoll(id)) {
        ForgetWay(id);  // the walk of a former player with this id
        m_Coming.insert(id);
    }
    // The doll takes its scale as a whole number of hundredths: 1.25 becomes 125, and so does
    // 1.259.
    AddDoll(modelName, Math::TruncateToInt(scale * 100), id, m_dollRoot.Get(), DollTypeEnum::Player, false, false, false, {},
            {this, [this, id, scale, onCreated](DollControl* player) {
                 // Removed before onCreated runs, so that a walk begun inside that callback
                 // doesn't wait for it.
                 m_Coming.erase(id);
                 if (!player->ModelObj())
                     return;
                 player->GetTransform().SetLocalScale({scale, scale, scale});
                 player->ModelObj()->GetTransform().SetLocalRotation(Quaternion::Identity);
                 onCreated(player->ModelObj());
                 player->SetCustomCtrlModel(false, true);  // moves the doll to where the script has placed the model
                 // MovePlayer may have been called during loading. Then the model has to follow
                 // the doll on its walk; without a walk, the script keeps control of the model.
                 player->IsCustomCtrlModel = !m_Ways.contains(id);
             }});
}

void IsleOfConquestSceneControl::MovePlayer(const std::string& id, const std::vector<float>& path, const Callback<void()>& onFinish) {
    DollControl* const player = GetSceneDoll(id);
    // A walk hands the model back only when it reaches its end. As this one is about to be stopped
    // midway, that is done here.
    if (player && m_Ways.contains(id))
        player->IsCustomCtrlModel = true;
    ForgetWay(id);
    if (!player) {
        // Calls back even though nobody walks, so that a script waiting for the end of the walk
        // goes on.
        onFinish();
        return Log::Error("【冒险岛】找不到PlayerDoll：" + id);
    }
    // The entry has to exist before Walk starts, as Walk reads its path from there.
    m_Ways[id] = {path, onFinish, {}};
    if (!GetSceneObject().IsActiveInHierarchy())
        return;  // the player sets out when the isle is shown again
    // The walk may be over already, or have failed, and its callback may have begun another walk.
    if (const RoutineHandle walk = StartRoutine(Walk(id)); walk && Routines::IsUnderWay(*walk.State()))
        m_Ways[id].Routine = walk;
}

// Stops a walk without calling its OnFinish; an id without a walk is ignored.
void IsleOfConquestSceneControl::ForgetWay(const std::string& id) {
    if (const auto way = m_Ways.extract(id))
        StopRoutine(way.mapped().Routine);
}

// Takes the id by value: the routine outlives the call that started it, and a reference could
// dangle after the first wait.
Routine IsleOfConquestSceneControl::Walk(std::string id) {
    constexpr float BlendSeconds = 0.12f, TurnSeconds = 0.2f;
    const Ref<DollControl> player = GetSceneDoll(id);
    while (player && (m_Coming.contains(id) || !player->ActorCtrl()))  // until CreatePlayer's callback has placed the model
        co_await NextFrame();
    if (!player)
        co_return;
    player->ActorCtrl()->PlayAnim(AnimType::WALK, BlendSeconds);
    player->SetCustomCtrlModel(false, true);

    std::vector<float>& path = m_Ways.at(id).Path;  // whoever removes the entry also stops this routine
    // The path is a flat list of x, y and z. Seven numbers make two goals, and the seventh is
    // ignored. A goal is erased only after it is reached, so a walk interrupted on the way heads
    // for the same goal again.
    for (; path.size() >= 3; path.erase(path.begin(), path.begin() + 3)) {
        const Vector3 goal{path[0], path[1], path[2]}, way = goal - player->GetTransform().Position();
        // At a WalkSpeed of 5, a way of 10 units takes 2 seconds.
        const float seconds = way.Length() / WalkSpeed;
        const Tween::Handle step = Tween::WorldPosition(player->GetTransform(), goal, seconds)->SetEasing(Easing::Linear)->Start();
        // A way too short for the turn is walked without turning; at a WalkSpeed of 5, that is one
        // below 1 unit. This also keeps a way of length 0, which has no direction, from
        // Quaternion::Look.
        if (seconds >= TurnSeconds)
            Tween::WorldRotation(player->GetTransform(), Quaternion::Look(way), TurnSeconds)->Start();
        co_await Until([step] { return !step->IsRunning(); });
        // The doll or its model may have been released during the wait.
        if (!player || !player->ActorCtrl())
            co_return;
    }
    player->SetCustomCtrlModel(true, true);  // moves the model now: it only follows the doll at the end of a frame
    player->ActorCtrl()->PlayAnim(AnimType::NONE, BlendSeconds);
    // The entry is removed before the callback, which may call MovePlayer for the same id:
    // ForgetWay then finds no entry and doesn't stop the routine that is still running here. From
    // this line on, `path` refers to nothing.
    const Callback<void()> onFinish = m_Ways.extract(id).mapped().OnFinish;
    onFinish();
}

void IsleOfConquestSceneControl::PlayPlayerAnime(int id, AnimType animation, bool stopDying) {
    DollControl* const player = GetSceneDoll(ToText(id));
    if (!player)
        return Log::Warning("Can't find player Doll for id=" + ToText(id));
    const Ref<VantorActorCtrl> actor = player->ActorCtrl();
    if (stopDying)
        actor->StopAnim(AnimType::DIE);
    actor->PlayAnim(animation);
}

float IsleOfConquestSceneControl::Lua_GetRandomHeight() {
    const std::vector<float>& heights = Instance->RandomHeightList;
    return heights.empty() ? 0 : heights[static_cast<std::size_t>(Random::Integer(0, static_cast<int>(heights.size())))];
}

// --- Taps ---

void IsleOfConquestSceneControl::Lua_RegisterGestureEventHandlers(const Callback<void(SceneObject*)>& onTap, const PlaceFunc& onPan,
                                                                  const PlaceFunc& onPanComplete) {
    // Keeps a copy of what was added, so that Lua_ClearGestureEventHandlers can remove exactly
    // that and leave other listeners alone. There is room for one handler of each kind, so clear
    // the old ones before registering again.
    const auto add = [](auto& event, auto& known, const auto& callback) {
        if (callback)
            event.Add(known = callback);
    };
    add(Instance->OnGestureTapCallback, s_ScriptTapHandler, onTap);
    add(Instance->OnGesturePanCallback, s_ScriptPanHandler, onPan);
    add(Instance->OnGesturePanCompleteCallback, s_ScriptPanCompleteHandler, onPanComplete);
}

void IsleOfConquestSceneControl::Lua_ClearGestureEventHandlers() {
    const auto remove = [](auto& event, auto& known) {
        if (known)
            event.Remove(std::exchange(known, {}));
    };
    remove(Instance->OnGestureTapCallback, s_ScriptTapHandler);
    remove(Instance->OnGesturePanCallback, s_ScriptPanHandler);
    remove(Instance->OnGesturePanCompleteCallback, s_ScriptPanCompleteHandler);
}

void IsleOfConquestSceneControl::OnTap(FGTapRecognizer* tap) {
    const Camera* const camera = Camera::Main();
    if (tap->isOnVGUI || !camera)
        return;
    constexpr float Farthest = 1000;
    const auto hit = SceneTouch::At(tap->touchLocation(), *camera, Farthest, Layers::BitOf(Layers::Default));
    // Reports the parent of the object that was hit. A tap that hits nothing is reported too, with
    // null.
    OnGestureTapCallback(hit ? hit->Object->Parent() : nullptr);
}

void IsleOfConquestSceneControl::OnPanComplete(FGPanRecognizer* pan) {
    if (!pan->isOnVGUI)
        OnGesturePanCompleteCallback(pan->endPoint().x, pan->endPoint().y);
}

const Class<IsleOfConquestSceneControl> IsleOfConquestSceneControl::s_Class(
    "IsleOfConquestSceneControl", [](Builder<IsleOfConquestSceneControl>& c) {
        using Isle = IsleOfConquestSceneControl;
        c.Base<SceneCharCtrl>();
        c.Needed("m_dollRoot", &Isle::m_dollRoot);  // the object below which all players stand
        c.Saved("WalkSpeed", &Isle::WalkSpeed);     // units a second
        // How many units the view moves for each pixel of a drag to the side. For a drag up or down, this is multiplied by the cosine
        // of the camera's pitch.
        c.Field("DragSpeed", &Isle::DragSpeed);
        c.Saved("RandomHeightList", &Isle::RandomHeightList);
        c.Variable("Instance", &Isle::Instance);
        c.Variable("UpdateFun", &Isle::UpdateFun);  // called once a frame
        c.Property("UiCamera", &Isle::UiCamera);
        c.Function("CreatePlayer", &Isle::CreatePlayer);
        c.Function("MovePlayer", &Isle::MovePlayer);
        // Scripts may leave out stopDying, which is then false.
        c.Function("PlayPlayerAnime", &Isle::PlayPlayerAnime, Defaults(false));
        c.OneErrorText("PlayPlayerAnime");
        c.Function("Lua_GetRandomHeight", &Isle::Lua_GetRandomHeight);
        c.Function("Lua_CameraFollowTarget", &Isle::Lua_CameraFollowTarget);
        c.Function("Lua_InitSceneBound", &Isle::Lua_InitSceneBound);
        c.Function("IsInFrustum", &Isle::IsInFrustum);
        c.Function("SetPointerRot", &Isle::SetPointerRot);
        c.Function("Lua_RegisterGestureEventHandlers", &Isle::Lua_RegisterGestureEventHandlers);
        c.Function("Lua_ClearGestureEventHandlers", &Isle::Lua_ClearGestureEventHandlers);
    });

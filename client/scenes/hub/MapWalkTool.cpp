/*
 * Walks dolls through lists of world points. MovePlayer looks up a doll that AddDoll has
 * registered, ends the walk it may still be on, and starts WalkPath as a routine, which runs one
 * position tween for each leg. The map and the routine share a Walk record, so that a later call
 * can stop the routine and its tweens.
 */
#include "client/scenes/hub/MapWalkTool.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/actors/dolls/DollControl.h"
#include "client/framework/AppFacade.h"
#include "client/framework/messages/Manager.h"
#include "engine/log/Log.h"

Manager* MapWalkTool::GameMgr() { return AppFacade::Instance().GetManager<Manager>("GameManager"); }

void MapWalkTool::AddDoll(int dollId, DollControl* doll) { DollById[dollId] = doll; }

DollControl* MapWalkTool::FindDoll(int dollId) const {
    const auto found = DollById.find(dollId);
    if (found != DollById.end() && found->second)
        return found->second.Get();
    Log::Warning("找不到DollControl ：" + std::to_string(dollId));
    return nullptr;
}

void MapWalkTool::MovePlayer(int dollId, const std::vector<float>& path, const Callback<void()>& onFinish) {
    DollControl* const doll = FindDoll(dollId);
    if (!doll)
        return;
    std::shared_ptr<Walk>& present = WalkById[dollId];
    if (present) {
        GameMgr()->StopRoutine(present->Run);
        for (const Tween::Handle& tween : {present->Move, present->Turn})
            if (tween)
                tween->Stop();  // or it would pull the doll away again, later
        // The stopped routine never reaches its own SetCustomCtrlModel(true, true).
        doll->IsCustomCtrlModel = true;
    }
    std::vector<Vector3> waypoints;
    // Leftover numbers are dropped: 7 numbers make 2 points. An empty path makes none, and
    // WalkPath goes straight to its end.
    for (std::size_t i = 0; i + 2 < path.size(); i += 3)
        waypoints.emplace_back(path[i], path[i + 1], path[i + 2]);
    const auto walk = present = std::make_shared<Walk>();
    walk->Run = GameMgr()->StartRoutine(WalkPath(walk, dollId, doll, std::move(waypoints), onFinish));
}

Routine MapWalkTool::WalkPath(std::shared_ptr<Walk> walk, int dollId, Ref<DollControl> doll, std::vector<Vector3> waypoints,
                              Callback<void()> onFinish) {
    doll->SetCustomCtrlModel(false, true);
    for (const Vector3& waypoint : waypoints) {
        if (!doll)
            break;
        VantorActorCtrl* const actor = doll->ActorCtrl();
        if (actor && !actor->IsPlayingAnim(AnimType::WALK))  // also for a model that has loaded during the walk
            actor->PlayAnim(AnimType::WALK, AniFadeTime);
        Transform& place = doll->GetTransform();
        const Vector3 way = waypoint - place.Position();
        const float seconds = way.Length() / WalkSpeed;
        walk->Move = Tween::WorldPosition(place, waypoint, seconds)->SetEasing(Easing::Linear)->Start();
        // At a speed of 8, legs under 1.6 units bring no turn. This also leaves out a leg of
        // length 0, which has no direction.
        if (seconds >= MinTurnaroundTime)
            walk->Turn = Tween::WorldRotation(place, Quaternion::Look(way), MinTurnaroundTime)->Start();
        co_await Until([walk] { return !walk->Move->IsRunning(); });
    }
    if (doll) {
        doll->SetCustomCtrlModel(true, true);
        if (VantorActorCtrl* const actor = doll->ActorCtrl())
            actor->PlayAnim(AnimType::NONE, AniFadeTime);
    }
    // Erased before the callback, which may send the doll on a new walk: that walk's entry must
    // stay.
    WalkById.erase(dollId);
    onFinish();
}

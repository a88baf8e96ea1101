#pragma once

#include "client/assets/pools/PoolRootType.h"
#include "engine/math/Quaternion.h"
#include "engine/object/Behaviour.h"

#include <map>
#include <memory>
#include <optional>
#include <string>

class GameObjectPool;
class VantorActorCtrl;
class VantorCmtTimeLineCtrl;
template <class T> class Class;

// One thing that happens in a timeline, from one second to another: a sound, an effect, a move. It stands on the timeline's
// object or below it.
//
// What goes on between start and stop belongs into OnFrame, while it IsPlaying and not IsPause.
class VantorCmtBase : public Behaviour {
public:
    float Start = 0, End = 1;  // seconds since the timeline began

    Ref<VantorActorCtrl> OwnerCtrl, TargetCtrl;  // who acts, and on whom
    Ref<VantorCmtTimeLineCtrl> TimeLineCtrl;

    bool IsPlaying() const { return Playing; }
    bool IsPause() const { return Paused; }

    // The timeline calls these, and logs exceptions. Overrides call the functions here first.

    // The name of the template that the command needs, if any.
    virtual std::optional<std::string> GetPrefabName() const { return std::nullopt; }
    virtual void Show(bool visible) {}
    // Each time that the timeline begins. Copies are used again: what isn't set here is as it was the last time.
    virtual void Init(VantorCmtTimeLineCtrl& ctrl);
    // Called in the end, even if it has never played. If it stops immediately, nothing may remain of it, not even particles that run out.
    virtual void Stop(bool immediately) { Playing = false; }
    // Called from Start on, in each frame until it IsPlaying.
    virtual void Play() { Playing = true; }
    virtual void OnPause(bool pause) { Paused = pause; }
    // Once for each copy of the timeline that is prepared before a battle: the place to make pools.
    virtual void PreloadSync() {}

protected:
    // The owner's object. Null when it was destroyed, or was released and is used for somebody else.
    SceneObject* Owner() const;
    bool IsSomebodyElse(const VantorActorCtrl& actor) const;
    // The position of a character or a part of its model; for a hidden one, where it would be seen.
    static Vector3 PlaceOf(const SceneObject& part);
    // The rotation with which somebody who looks `forward` turns to look along `way`: first round, and then up or down. The shortest
    // rotation may lead over his head.
    static Quaternion TurnTo(const Vector3& way, const Vector3& forward);
    static Quaternion TurnRoundTo(const Vector3& way, const Vector3& forward);  // only round: he looks up or down as before

    // Makes a pool for this command alone, which has to clear it in the end. Null when there is no such template.
    std::shared_ptr<GameObjectPool> CreateCmtPool(const std::string& prefix, PoolRootType rootType, SceneObject* original);
    static void ClearCmtPool(const std::shared_ptr<GameObjectPool>& pool);
    // Pauses all clips, animators, particles and trails on this object and below it, or lets them go on at their normal speed. Two
    // pauses in a row would lose how long the trails are.
    void PauseEffects(const SceneObject& root, bool pause);

private:
    static const Class<VantorCmtBase> s_Class;

    bool Playing = false;
    bool Paused = false;
    int m_OwnerTurn = 0, m_TargetTurn = 0;  // their Turn() when the timeline began
    std::map<int, float> TrailTimes;  // of paused trails, by their Id
};

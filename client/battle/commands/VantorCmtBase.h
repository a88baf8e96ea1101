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

    // The timeline calls these, and logs what they throw. Those that a command overrides call the ones here first.

    // Of the template that it needs; none when it needs none.
    virtual std::optional<std::string> GetPrefabName() const { return std::nullopt; }
    virtual void Show(bool visible) {}
    // Each time that the timeline begins. Copies are used again: what isn't set here is as it was the last time.
    virtual void Init(VantorCmtTimeLineCtrl& ctrl);
    // In the end, though it may never have played. Immediately: nothing of it may stay, not even to run out.
    virtual void Stop(bool immediately) { Playing = false; }
    // Comes again in each frame until it plays.
    virtual void Play() { Playing = true; }
    virtual void OnPause(bool pause) { Paused = pause; }
    // Once for each copy of the timeline that is prepared before a battle: the place to make pools.
    virtual void PreloadSync() {}

protected:
    // The owner's object; none when it is gone, or out of its pool again as somebody else.
    SceneObject* Owner() const;
    bool IsSomebodyElse(const VantorActorCtrl& actor) const;
    // Where somebody or a part of him stands, also while he is hidden.
    static Vector3 PlaceOf(const SceneObject& part);
    // By which somebody who looks forward turns to what lies there: round, and then up or down. The shortest way may lead over his head.
    static Quaternion TurnTo(const Vector3& way, const Vector3& forward);
    static Quaternion TurnRoundTo(const Vector3& way, const Vector3& forward);  // only the first half: he looks up or down as before

    // A pool of this command's own, for as long as it lives. None when there is no such template.
    std::shared_ptr<GameObjectPool> CreateCmtPool(const std::string& prefix, PoolRootType rootType, SceneObject* original);
    static void ClearCmtPool(const std::shared_ptr<GameObjectPool>& pool);
    // Everything that moves there stands still, and goes on at its normal speed. Not twice the same, or trails get lost.
    void PauseEffects(const SceneObject& root, bool pause);

private:
    static const Class<VantorCmtBase> s_Class;

    bool Playing = false;
    bool Paused = false;
    int m_OwnerTurn = 0, m_TargetTurn = 0;  // when the timeline began
    std::map<int, float> TrailTimes;  // of paused trails, by their identity
};

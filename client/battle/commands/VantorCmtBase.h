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

// Base of a timeline's commands, such as a sound, an effect or a move. A command is a component of the timeline's
// object or of one below that.
//
// Commands that go on between Play and Stop do their work in OnFrame, if IsPlaying and not IsPause.
class VantorCmtBase : public Behaviour {
public:
    float Start = 0, End = 1;  // seconds since the timeline began

    Ref<VantorActorCtrl> OwnerCtrl, TargetCtrl;  // who acts, and on whom
    Ref<VantorCmtTimeLineCtrl> TimeLineCtrl;

    bool IsPlaying() const { return Playing; }
    bool IsPause() const { return Paused; }

    // The timeline calls these, and logs exceptions. Overrides of Init, Stop, Play and OnPause also call the base function, unless they do
    // nothing.

    // The name of the template that the command needs, if any.
    virtual std::optional<std::string> GetPrefabName() const { return std::nullopt; }
    virtual void Show(bool visible) {}
    // Called each time that the timeline begins. Timelines are used again: members that aren't reset here keep their
    // values from the last time.
    virtual void Init(VantorCmtTimeLineCtrl& ctrl);
    // Called at End, even if the command has never played, or when the timeline stops while the command plays. With
    // `immediately`, nothing may remain of the command, not even particles that run out.
    virtual void Stop(bool immediately) { Playing = false; }
    // Called in each of the timeline's frames from Start on, until the command IsPlaying or End is reached.
    virtual void Play() { Playing = true; }
    virtual void OnPause(bool pause) { Paused = pause; }
    // Called once for each copy of a preloaded timeline, also for copies that its pool only makes during the battle. Commands
    // create their pools here.
    virtual void PreloadSync() {}

protected:
    // The owner's object. Null when it was destroyed, or was released and is used for somebody else.
    SceneObject* Owner() const;
    bool IsSomebodyElse(const VantorActorCtrl& actor) const;
    // The position of a character or a part of its model. Hidden characters are far below the ground: for them, the position that they
    // would have if they were shown.
    static Vector3 PlaceOf(const SceneObject& part);
    // The rotation with which somebody who looks `forward` turns to look along `way`: first round, and then up or down. The shortest
    // rotation could turn the character upside down.
    static Quaternion TurnTo(const Vector3& way, const Vector3& forward);
    static Quaternion TurnRoundTo(const Vector3& way, const Vector3& forward);  // only round: the pitch stays as it was

    // Makes a pool for this command alone, which has to clear it in the end. Null when `original` is null.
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

#pragma once

#include "engine/math/Vector.h"
#include "engine/object/SceneObject.h"
#include "engine/script/Event.h"

#include <string>

class BattleCamera;
class TouchCamera;
class VantorActorCtrl;
class VantorCmtTimeLineCtrl;
enum class CameraAnimMode : int;
enum class PlayTimeLineMode : int;
template <class T> class Class;

// What scripts and native code need of a battle in its scene: the objects below which its characters and effects are, its timelines and
// its camera, and functions that pause or stop everything.
class VantorBattleEngine {
public:
    // Plays a timeline. Returns nothing, and logs an error, when there is no such template. A timeline's effects are only seen if it
    // was preloaded.
    static VantorCmtTimeLineCtrl* PlayTimeLine(const std::string& name, SceneObject* owner, SceneObject* target, PlayTimeLineMode mode,
                                               bool hiddenStart, CameraAnimMode cameraMode);

    // --- The camera. Only in scenes with an object "BattleCamera" ---

    static SceneObject* GetBattleCameraRoot();  // nothing, and an error in the log, in scenes without a battle's camera
    static void ActiveBattleCamera(bool on);  // whether the camera follows what it was told to look at
    static void ActiveTouchCamera(bool on);  // whether the player's fingers move the camera
    // Looks at one of the views 1 to 5 of the player's side: the enemy, all, an attack, the winners, the whole field. See BattleCamera
    // for the objects that the scene needs for them.
    static void CameraLookAtPos(int pos, bool immediately);
    // Lets the camera follow a character. Does nothing after ActiveBattleCamera(false).
    static void CameraLookAtActor(VantorActorCtrl* actor, bool useEvolutionOffset);

    // --- All at once ---

    using PauseEvent = Callback<void(bool)>;
    using StopEvent = Callback<void()>;
    static inline Event<bool> OnPause;
    static inline Event<> OnStop;

    static void Pause(bool paused);
    static void StopAllTimeLine() { OnStop(); }
    static void Clear();  // stops all timelines, and destroys everything that came out of a pool
    static void Release();  // stops all timelines, and takes back everything that came out of a pool

    static inline int PlayerForce = 0;  // for scripts

private:
    static const Class<VantorBattleEngine> s_Class;

    static void GetBattleCamera();
    template <class T> static T* Find(const Ref<T>& camera);

    static inline Ref<SceneObject> BattleCameraRootNode;
    static inline Ref<BattleCamera> BattleCameraComp;
    static inline Ref<TouchCamera> TouchCameraComp;
};

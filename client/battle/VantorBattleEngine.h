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

// The battle's place in the scene, for scripts and all that plays there: below which objects its characters and effects stand,
// where its camera looks, and one word to stop or pause everything.
class VantorBattleEngine {
public:
    // None when there is no such template, which is logged. Effects of a timeline are only seen once it was preloaded.
    static VantorCmtTimeLineCtrl* PlayTimeLine(const std::string& name, SceneObject* owner, SceneObject* target, PlayTimeLineMode mode,
                                               bool hiddenStart, CameraAnimMode cameraMode);

    // --- The camera. Only in scenes with an object "BattleCamera" ---

    static SceneObject* GetBattleCameraRoot();  // none, and an error line, in scenes without a battle's camera
    static void ActiveBattleCamera(bool on);  // whether it follows what it is told to look at
    static void ActiveTouchCamera(bool on);  // whether the player's fingers move it
    // One of the views 1 to 5 of the player's side: the enemy, all, an attack, the winners, the whole field. BattleCamera says what the
    // scene has to have for it.
    static void CameraLookAtPos(int pos, bool immediately);
    // Only while the camera follows.
    static void CameraLookAtActor(VantorActorCtrl* actor, bool useEvolutionOffset);

    // --- All at once ---

    using PauseEvent = Callback<void(bool)>;
    using StopEvent = Callback<void()>;
    static inline Event<bool> OnPause;
    static inline Event<> OnStop;

    static void Pause(bool paused);
    static void StopAllTimeLine() { OnStop(); }
    static void Clear();  // stops them, and destroys everything that came out of a pool
    static void Release();  // stops them, and takes back everything that came out of a pool

    static inline int PlayerForce = 0;  // for scripts

private:
    static const Class<VantorBattleEngine> s_Class;

    static void GetBattleCamera();
    template <class T> static T* Find(const Ref<T>& camera);

    static inline Ref<SceneObject> BattleCameraRootNode;
    static inline Ref<BattleCamera> BattleCameraComp;
    static inline Ref<TouchCamera> TouchCameraComp;
};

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
// its camera, and functions that pause or stop all timelines.
class VantorBattleEngine {
public:
    // Plays the timeline with this name. Scripts have to load it before, by PreloadPrefabListAsync of the ResourceManager: else its
    // effects are missing or, if nothing else of its pack is loaded, this logs an error and returns nothing. With hiddenStart, the
    // timeline begins at its loop if it has one. In DEFAULT_MODE, the effects on characters with which it begins are then hidden until its
    // Show(true).
    static VantorCmtTimeLineCtrl* PlayTimeLine(const std::string& name, SceneObject* owner, SceneObject* target, PlayTimeLineMode mode,
                                               bool hiddenStart, CameraAnimMode cameraMode);

    // --- The camera. Only in scenes with an object "BattleCamera" ---

    static SceneObject* GetBattleCameraRoot();  // the scene's object "BattleCamera"; nothing, and an error in the log, without one
    static void ActiveBattleCamera(bool on);  // whether the camera follows what it was told to look at
    // Whether the player's fingers move the camera. Call ActiveBattleCamera(false) before, or the BattleCamera moves it back.
    static void ActiveTouchCamera(bool on);
    // Looks at one of the views 1 to 5 of the player's side: the enemy, all, an attack, the winners, the whole field. See BattleCamera
    // for the objects that the scene needs for them. After ActiveBattleCamera(false), the camera only goes there with `immediately`, or
    // once ActiveBattleCamera(true) is called.
    static void CameraLookAtPos(int pos, bool immediately);
    // Lets the camera follow a character. Does nothing after ActiveBattleCamera(false).
    static void CameraLookAtActor(VantorActorCtrl* actor, bool useEvolutionOffset);

    // --- All at once ---

    using PauseEvent = Callback<void(bool)>;
    using StopEvent = Callback<void()>;
    static inline Event<bool> OnPause;
    static inline Event<> OnStop;

    // Pauses all timelines with IsCanPause, and their effects. Effects that CreateEffect has made with canPause play on,
    // but aren't released meanwhile. With false, lets everything go on.
    static void Pause(bool paused);
    static void StopAllTimeLine() { OnStop(); }
    static void Clear();  // stops all timelines, and destroys all characters, effects and other objects of the shared pools
    static void Release();  // stops all timelines, and takes all active characters, effects and other objects back into the shared pools

    static inline int PlayerForce = 0;  // only a number for scripts: VantorBattleFormation.SetPlayerForce sets the player's side

private:
    static const Class<VantorBattleEngine> s_Class;

    static void GetBattleCamera();
    template <class T> static T* Find(const Ref<T>& camera);

    static inline Ref<SceneObject> BattleCameraRootNode;
    static inline Ref<BattleCamera> BattleCameraComp;
    static inline Ref<TouchCamera> TouchCameraComp;
};

#pragma once

#include "client/assets/pools/PoolCtrl.h"
#include "client/battle/commands/VantorCmtBase.h"

#include <string>
#include <type_traits>
#include <vector>

// In DEFAULT_MODE, a timeline plays its first frame as soon as it starts; in DUNGEON_MODE, with the next of the 30 ticks in each second
// of game time. Only DEFAULT_MODE mirrors camera clips for owners who aren't on side 1 (VantorCmtCameraAnim).
enum class PlayTimeLineMode : int { DEFAULT_MODE = 0, DUNGEON_MODE = 1 };
// Whether a timeline's camera clips (VantorCmtCameraAnim) play. RANDOM becomes SKIP in four of five cases, else the clips play.
enum class CameraAnimMode : int { PLAY = 0, RANDOM = 1, SKIP = 2 };

// A skill or a cut-scene: starts and stops the commands on its object and below it, in frames of its own, 30 for each second of game
// time. VantorBattleEngine.PlayTimeLine takes it out of a pool and starts it. When it ends, it goes back there.
//
// An exception of a command is logged, and delays the other commands by one such frame at most. The timeline still ends.
class VantorCmtTimeLineCtrl final : public PoolCtrl {
public:
    static inline float FRAME_RATE = 30;  // frames of a timeline in a second

    int Length = 30;  // the timeline's last frame
    bool IsCanPause = true;  // pauses together with the battle
    // With IsLoop, the frames from LoopStart to LoopEnd come again and again until StopLoop. LoopEnd has to be below Length, at which
    // the timeline ends.
    bool IsLoop = false;
    int LoopStart = 0, LoopEnd = 0;
    bool CtrlBgmVolume = false;  // fades the music to half its volume while the timeline plays

    Ref<SceneObject> OwnerActor, TargetActor;
    // The commands, in the order in which they get their turn. An empty list is filled with all commands on the object and below it.
    std::vector<Ref<VantorCmtBase>> TimeLines;
    double TimeStartedPlaying = 0;  // only set and read by scripts
    // Called when the timeline has ended and is back in its pool. Its object is used again and keeps the function, so set it each
    // time.
    Callback<void()> CompleteCallFunc;

    // Starts the timeline. With skipIntro, it starts at its loop if it has one. In DEFAULT_MODE, the effects on characters with which it
    // starts are then hidden until Show(true).
    void Initialize(SceneObject* owner, SceneObject* target, PlayTimeLineMode playMode, bool skipIntro, CameraAnimMode cameraMode);
    using PoolCtrl::Initialize;
    void UpdateFrame();  // plays the timeline's next frame: the client calls it 30 times a second of game time
    void Stop() { Stop(false); }
    // Ends the timeline and its commands. If immediately, their effects disappear at once, else particles may run out.
    void Stop(bool immediately);
    // Puts the timeline back into its pool. If it still plays, calls Stop first.
    void Release() override;
    using PoolCtrl::Release;
    void OnTakenBack() override;

    // Shows or hides the effects on characters that play now. While they are hidden, VantorCmtPauseAnimation lets the owner move.
    void Show(bool visible);
    void StopLoop() { LoopActive = false; }  // lets the timeline play on from its loop to its end
    bool IsStopLoop() const { return !LoopActive; }
    bool IsPlaying() const { return Playing; }
    int GetCurrentFrame() const { return CurFrame; }  // returns the timeline's own frame, from 0 to Length
    CameraAnimMode CameraMode() const { return m_CameraMode; }
    PlayTimeLineMode PlayMode() const { return m_PlayMode; }
    float PersistTime() const;  // the length in seconds, without repetitions of the loop

    void CollectTimeLines();
    void PreloadSync() override;  // lets the commands create their pools
    // Returns the names of the templates that the commands need.
    std::vector<std::string> GetTimelineSubPrefabList();

    void OnCreated() override { FindCommands(); }
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    static const Class<VantorCmtTimeLineCtrl> s_Class;

    void FindCommands();
    void Subscribe();
    void Unsubscribe();
    void OnBattlePause(bool pause);
    void CutOff();
    bool IsOn(int run) const { return Playing && m_Run == run; }

    // Calls a function of the command. False when that threw an exception, which is logged.
    template <class... P>
    bool Tell(VantorCmtBase& command, void (VantorCmtBase::*what)(P...), std::type_identity_t<P>... values);
    // Calls a function of the commands that are due, one after another. Stops and returns false when a command fails or ends the
    // timeline.
    template <class IsDue, class... P>
    bool StepDue(IsDue isDue, void (VantorCmtBase::*what)(P...), std::type_identity_t<P>... values);
    template <class... P> void TellPlaying(void (VantorCmtBase::*what)(P...), std::type_identity_t<P>... values);
    void LogFailure(const char* tag, const std::exception& error, const std::string& where) const;

    int CurFrame = 0;
    bool LoopActive = true;
    bool Playing = false;
    bool Paused = false;
    bool m_IsCutOff = false;  // CutOff has ended the run. If that happened within Stop, Stop still has to call CompleteCallFunc
    CameraAnimMode m_CameraMode = CameraAnimMode::PLAY;
    PlayTimeLineMode m_PlayMode = PlayTimeLineMode::DEFAULT_MODE;
    Callback<void()> UpdateAction;
    int m_Run = 0;  // counts the runs, as a command or callback may end one run and begin another
    std::vector<Ref<VantorCmtBase>> m_FailedNow;  // commands that have failed in this frame
};

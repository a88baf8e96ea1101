#pragma once

#include "client/assets/pools/PoolCtrl.h"
#include "client/battle/commands/VantorCmtBase.h"

#include <string>
#include <type_traits>
#include <vector>

// DUNGEON_MODE: the first frame waits for the timeline's first tick.
enum class PlayTimeLineMode : int { DEFAULT_MODE = 0, DUNGEON_MODE = 1 };
// What a timeline's commands may do with the camera. RANDOM becomes SKIP in four of five cases.
enum class CameraAnimMode : int { PLAY = 0, RANDOM = 1, SKIP = 2 };

// A skill or a cut-scene: starts and stops the commands on its object and below it, 30 frames a second of game time. It comes out of a
// pool, and goes back there when it ends.
//
// A command that fails is logged and delays the others by a frame at most; the timeline still ends.
class VantorCmtTimeLineCtrl final : public PoolCtrl {
public:
    static inline float FRAME_RATE = 30;

    int Length = 30;  // its last frame
    bool IsCanPause = true;  // stands still while the battle does
    // Until StopLoop, the frames from LoopStart to LoopEnd come again and again.
    bool IsLoop = false;
    int LoopStart = 0, LoopEnd = 0;
    bool CtrlBgmVolume = false;  // the music is half as loud meanwhile

    Ref<SceneObject> OwnerActor, TargetActor;
    std::vector<Ref<VantorCmtBase>> TimeLines;  // the commands, in the order in which they get their turn
    double TimeStartedPlaying = 0;  // for scripts
    // Called when it has ended and is back in its pool. Its object is used again and keeps the function, so set it for each run.
    Callback<void()> CompleteCallFunc;

    // Begins. With skipIntro, it is hidden at first, and starts with its loop if it has one.
    void Initialize(SceneObject* owner, SceneObject* target, PlayTimeLineMode playMode, bool skipIntro, CameraAnimMode cameraMode);
    using PoolCtrl::Initialize;
    void UpdateFrame();
    // Ends it, with its commands. Immediately: nothing of them may run out.
    void Stop() { Stop(false); }
    void Stop(bool immediately);
    // One that plays stops first.
    void Release() override;
    using PoolCtrl::Release;
    void OnTakenBack() override;

    void Show(bool visible);  // shows or hides the commands that play now
    void StopLoop() { LoopActive = false; }
    bool IsStopLoop() const { return !LoopActive; }
    bool IsPlaying() const { return Playing; }
    int GetCurrentFrame() const { return CurFrame; }
    CameraAnimMode CameraMode() const { return m_CameraMode; }
    PlayTimeLineMode PlayMode() const { return m_PlayMode; }
    float PersistTime() const;  // seconds without any loop

    void CollectTimeLines();
    void PreloadSync() override;  // what its commands need
    // The templates that the commands need.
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

    // False when it failed, which is logged.
    template <class... P>
    bool Tell(VantorCmtBase& command, void (VantorCmtBase::*what)(P...), std::type_identity_t<P>... values);
    // Calls a function of all commands that are due. False as soon as one of them fails or ends the run: the others aren't called.
    template <class IsDue, class... P>
    bool StepDue(IsDue isDue, void (VantorCmtBase::*what)(P...), std::type_identity_t<P>... values);
    template <class... P> void TellPlaying(void (VantorCmtBase::*what)(P...), std::type_identity_t<P>... values);
    void LogFailure(const char* tag, const std::exception& error, const std::string& where) const;

    int CurFrame = 0;
    bool LoopActive = true;
    bool Playing = false;
    bool Paused = false;
    bool m_IsCutOff = false;  // CutOff has ended the run, and a Stop that is under way still has to call CompleteCallFunc
    CameraAnimMode m_CameraMode = CameraAnimMode::PLAY;
    PlayTimeLineMode m_PlayMode = PlayTimeLineMode::DEFAULT_MODE;
    Callback<void()> UpdateAction;
    int m_Run = 0;  // a command or callback may end one run and begin another
    std::vector<Ref<VantorCmtBase>> m_FailedNow;  // in this frame
};

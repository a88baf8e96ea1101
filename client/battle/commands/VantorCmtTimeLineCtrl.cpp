#include "client/battle/commands/VantorCmtTimeLineCtrl.h"

#include "client/audio/AudioManager.h"
#include "client/battle/TimelineModule.h"
#include "client/battle/VantorBattleEngine.h"
#include "engine/base/Random.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

int FrameOf(float seconds) { return Math::RoundToInt(seconds * VantorCmtTimeLineCtrl::FRAME_RATE); }

// Each command is checked in each frame, and is hardly ever due. So Ends and Begins compare first, and only round if the command may be
// due.
float FramesUntil(float seconds, int frame) { return seconds * VantorCmtTimeLineCtrl::FRAME_RATE - static_cast<float>(frame); }
constexpr auto Ends = [](const VantorCmtBase& command, int frame) {
    return std::abs(FramesUntil(command.End, frame)) < 1 && FrameOf(command.End) == frame;
};
constexpr auto Begins = [](const VantorCmtBase& command, int frame) {
    return !command.IsPlaying() && FramesUntil(command.Start, frame) < 1 && FramesUntil(command.End, frame) > -1 &&
           FrameOf(command.Start) <= frame && frame < FrameOf(command.End);
};

void FadeMusic(float volume) {
    if (AudioManager* const audio = AudioManager::Instance())
        audio->FadeBGMTo(volume, true, {});
}

}  // namespace

void VantorCmtTimeLineCtrl::Initialize(SceneObject* owner, SceneObject* target, PlayTimeLineMode playMode, bool skipIntro,
                                       CameraAnimMode cameraMode) {
    if (Playing) {
        const int before = m_Run;
        TellPlaying(&VantorCmtBase::Stop, true);
        if (!IsOn(before))  // scripts that a command called have ended the timeline, which is back in its pool
            return;
    }
    Initialize(false);
    const int run = ++m_Run;
    m_IsCutOff = false;
    OwnerActor = owner;
    TargetActor = target;
    CurFrame = 0;
    m_FailedNow.clear();
    for (std::size_t i = 0; i < TimeLines.size(); ++i) {
        VantorCmtBase* const command = TimeLines[i].Get();
        try {
            if (command)
                command->Init(*this);
        } catch (const std::exception& error) {  // other commands must be initialized, too: else they would act for the last run's owner
            LogFailure("[VantorCmtTimeLineCtrl.Initialize]", error, ToText(command));
        }
    }
    if (IsDestroyed() || !IsInitialized())  // scripts that a command called have ended the battle
        return;

    Playing = true;
    Paused = false;
    m_PlayMode = playMode;
    LoopActive = true;
    Unsubscribe();
    Subscribe();
    if (skipIntro && IsLoop)
        CurFrame = LoopStart;
    m_CameraMode = cameraMode == CameraAnimMode::RANDOM && Random::Integer(1, 100) > 20 ? CameraAnimMode::SKIP : cameraMode;
    // A timeline that starts at its last frame waits for a tick, too: else it would end before its caller can set CompleteCallFunc.
    if (playMode != PlayTimeLineMode::DUNGEON_MODE && CurFrame < Length)
        UpdateFrame();
    if (!IsOn(run))
        return;
    if (skipIntro)
        Show(false);
    if (CtrlBgmVolume)
        FadeMusic(0.5f);
}

void VantorCmtTimeLineCtrl::UpdateFrame() {
    if (!IsInitialized() || Paused || !Playing)
        return;
    const int run = m_Run;
    if (!StepDue(Ends, &VantorCmtBase::Stop, false) || !StepDue(Begins, &VantorCmtBase::Play))
        return;  // after a failure, the next tick tries this frame again
    if (CurFrame >= Length)
        Stop(false);
    if (m_Run != run)
        return;
    if (IsLoop && LoopActive && CurFrame >= LoopEnd)
        CurFrame = std::min(LoopStart, Length);
    else
        CurFrame = CurFrame < Length ? CurFrame + 1 : Length;
    m_FailedNow.clear();
}

template <class... P>
bool VantorCmtTimeLineCtrl::Tell(VantorCmtBase& command, void (VantorCmtBase::*what)(P...), std::type_identity_t<P>... values) {
    try {
        (command.*what)(values...);
        return true;
    } catch (const std::exception& error) {
        LogFailure("[VantorCmtTimeLineCtrl]", error, ToText(&command));
        return false;
    }
}

template <class IsDue, class... P>
bool VantorCmtTimeLineCtrl::StepDue(IsDue isDue, void (VantorCmtBase::*what)(P...), std::type_identity_t<P>... values) {
    const int run = m_Run;
    for (std::size_t i = 0; i < TimeLines.size(); ++i) {
        VantorCmtBase* const command = TimeLines[i].Get();
        // A command that has failed in this frame would fail again, and the timeline would never get any further.
        if (!command || !isDue(*command, CurFrame) || std::ranges::find(m_FailedNow, Ref(command)) != m_FailedNow.end())
            continue;
        if (!Tell(*command, what, values...)) {
            m_FailedNow.emplace_back(command);
            return false;
        }
        if (!IsOn(run))
            return false;
    }
    return true;
}

template <class... P>
void VantorCmtTimeLineCtrl::TellPlaying(void (VantorCmtBase::*what)(P...), std::type_identity_t<P>... values) {
    const int run = m_Run;
    for (std::size_t i = 0; i < TimeLines.size() && IsOn(run); ++i)
        if (VantorCmtBase* const command = TimeLines[i].Get(); command && command->IsPlaying())
            Tell(*command, what, values...);
}

void VantorCmtTimeLineCtrl::LogFailure(const char* tag, const std::exception& error, const std::string& where) const {
    const auto* const inScript = dynamic_cast<const ScriptError*>(&error);
    Log::Error(tag + (HasSceneObject() ? Name() : std::string()) + " error");
    Log::Error(error.what());
    Log::Error((inScript && !inScript->Stack().empty() ? inScript->Stack() + '\n' : std::string()) + "in " + where);
}

void VantorCmtTimeLineCtrl::Stop(bool immediately) {
    Unsubscribe();
    if (!Playing)
        return;
    const int run = m_Run;
    TellPlaying(&VantorCmtBase::Stop, immediately);
    if (!IsOn(run) && !std::exchange(m_IsCutOff, false))
        return;  // a command has ended the timeline already
    Playing = false;
    if (!IsDestroyed() && IsInitialized())  // a command may have cleared the battle
        PoolCtrl::Release();
    try {
        if (CompleteCallFunc)  // also false once the scripts have ended
            CompleteCallFunc();
    } catch (const std::exception& error) {
        LogFailure("[VantorCmtTimeLineCtrl]", error, "CompleteCallFunc");
    }
    if (CtrlBgmVolume && m_Run == run)
        FadeMusic(1);
}

void VantorCmtTimeLineCtrl::Release() {
    if (Playing)
        Stop();
    else
        PoolCtrl::Release();
}

void VantorCmtTimeLineCtrl::Show(bool visible) { TellPlaying(&VantorCmtBase::Show, visible); }

float VantorCmtTimeLineCtrl::PersistTime() const {
    constexpr float PERSIST_FRAME_RATE = 30;
    return static_cast<float>(Length) / PERSIST_FRAME_RATE;
}

// --- The battle ---

void VantorCmtTimeLineCtrl::Subscribe() {
    if (IsCanPause)
        VantorBattleEngine::OnPause.Add(this, &VantorCmtTimeLineCtrl::OnBattlePause);
    VantorBattleEngine::OnStop.Add(this, Overload<>(&VantorCmtTimeLineCtrl::Stop));
}

void VantorCmtTimeLineCtrl::Unsubscribe() {
    VantorBattleEngine::OnPause.Remove(this, &VantorCmtTimeLineCtrl::OnBattlePause);
    VantorBattleEngine::OnStop.Remove(this, Overload<>(&VantorCmtTimeLineCtrl::Stop));
}

void VantorCmtTimeLineCtrl::OnBattlePause(bool pause) {
    TellPlaying(&VantorCmtBase::OnPause, pause);
    Paused = pause;
}

// --- The commands ---

void VantorCmtTimeLineCtrl::FindCommands() {
    if (TimeLines.empty())
        CollectTimeLines();
}

void VantorCmtTimeLineCtrl::CollectTimeLines() {
    TimeLines.clear();
    for (Component* const command : GetSceneObject().GetComponentsInChildren(Class<VantorCmtBase>::Info(), true))
        TimeLines.emplace_back(static_cast<VantorCmtBase*>(command));
}

void VantorCmtTimeLineCtrl::PreloadSync() {
    FindCommands();
    for (const Ref<VantorCmtBase>& command : std::vector(TimeLines))
        if (command)
            Tell(*command, &VantorCmtBase::PreloadSync);
}

std::vector<std::string> VantorCmtTimeLineCtrl::GetTimelineSubPrefabList() {
    FindCommands();  // OnCreated doesn't run in a template
    std::vector<std::string> names;
    for (const Ref<VantorCmtBase>& command : TimeLines)
        if (auto name = command ? command->GetPrefabName() : std::nullopt)
            names.push_back(*std::move(name));
    return names;
}

// --- Its life ---

void VantorCmtTimeLineCtrl::OnEnabled() {
    if (!UpdateAction)
        UpdateAction = {this, &VantorCmtTimeLineCtrl::UpdateFrame};
    if (const auto ticks = TimelineModule::Instance())
        ticks->RegisterUpdate(UpdateAction);
}

void VantorCmtTimeLineCtrl::OnDisabled() {
    if (const auto ticks = TimelineModule::Instance())
        ticks->UnRegisterUpdate(UpdateAction);
}

void VantorCmtTimeLineCtrl::OnDestroyed() { CutOff(); }

// The timeline may still play: the end of a battle stops all timelines first, but the CompleteCallFunc of one of them may
// have started this one.
void VantorCmtTimeLineCtrl::OnTakenBack() {
    CutOff();
    PoolCtrl::OnTakenBack();
}

// Ends the timeline in the middle. Stops its commands, or a looping sound would never end, and gives the music its normal volume again.
void VantorCmtTimeLineCtrl::CutOff() {
    Unsubscribe();
    if (!Playing)
        return;
    TellPlaying(&VantorCmtBase::Stop, true);
    m_IsCutOff = Playing;
    Playing = false;
    if (CtrlBgmVolume)
        FadeMusic(1);
}

static const Class<PlayTimeLineMode> s_PlayTimeLineMode("PlayTimeLineMode");

static const Class<CameraAnimMode> s_CameraAnimMode("CameraAnimMode");

const Class<VantorCmtTimeLineCtrl> VantorCmtTimeLineCtrl::s_Class("VantorCmtTimeLineCtrl", [](Builder<VantorCmtTimeLineCtrl>& c) {
    c.Base<PoolCtrl>();
    c.Function("Initialize", Overload<bool>(&VantorCmtTimeLineCtrl::Initialize), Defaults(false));  // only marks the timeline as in use
    c.Function(
        "Initialize", Overload<SceneObject*, SceneObject*, PlayTimeLineMode, bool, CameraAnimMode>(&VantorCmtTimeLineCtrl::Initialize));
    c.OneErrorText("Initialize");
    c.Function("GetCurrentFrame", &VantorCmtTimeLineCtrl::GetCurrentFrame);
    c.Function("UpdateFrame", &VantorCmtTimeLineCtrl::UpdateFrame);
    c.Function("StopLoop", &VantorCmtTimeLineCtrl::StopLoop);
    c.Function("IsStopLoop", &VantorCmtTimeLineCtrl::IsStopLoop);  // whether StopLoop was called in this run
    c.Function("IsPlaying", &VantorCmtTimeLineCtrl::IsPlaying);
    c.Function("Stop", Overload<bool>(&VantorCmtTimeLineCtrl::Stop), Defaults(false));
    c.Function("Show", &VantorCmtTimeLineCtrl::Show);
    c.Function("GetTimelineSubPrefabList", &VantorCmtTimeLineCtrl::GetTimelineSubPrefabList);
    c.Variable("FRAME_RATE", &VantorCmtTimeLineCtrl::FRAME_RATE);
    c.Field("Length", &VantorCmtTimeLineCtrl::Length);
    c.Field("IsCanPause", &VantorCmtTimeLineCtrl::IsCanPause);
    c.Field("IsLoop", &VantorCmtTimeLineCtrl::IsLoop);
    c.Field("LoopStart", &VantorCmtTimeLineCtrl::LoopStart);
    c.Field("LoopEnd", &VantorCmtTimeLineCtrl::LoopEnd);
    c.Field("CtrlBgmVolume", &VantorCmtTimeLineCtrl::CtrlBgmVolume);
    c.Variable("OwnerActor", &VantorCmtTimeLineCtrl::OwnerActor);    // the character who uses the skill
    c.Variable("TargetActor", &VantorCmtTimeLineCtrl::TargetActor);  // the character at whom the skill is aimed; may be nothing
    c.Field("TimeLines", &VantorCmtTimeLineCtrl::TimeLines);
    c.Variable("TimeStartedPlaying", &VantorCmtTimeLineCtrl::TimeStartedPlaying);
    c.Variable("CompleteCallFunc", &VantorCmtTimeLineCtrl::CompleteCallFunc);
    c.Property("CameraMode", &VantorCmtTimeLineCtrl::CameraMode);
    c.Property("PlayMode", &VantorCmtTimeLineCtrl::PlayMode);
    c.Property("PersistTime", &VantorCmtTimeLineCtrl::PersistTime);
});

/*
 * Drives the scale of the game clock for as long as the command plays. Play resets the elapsed
 * time, OnFrame derives the scale from it, and Stop returns the clock to GameSpeed::timeScale.
 * OnPause keeps the scale over a pause, in which OnFrame does nothing.
 */
#include "client/battle/commands/VantorCmtTimeScale.h"

#include "client/framework/GameSpeed.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

namespace {

// Whether scripts have stopped the time: only they may let it go on.
bool IsStopped() { return Clock::TimeScale() == 0; }

}  // namespace

void VantorCmtTimeScale::Play() {
    VantorCmtBase::Play();
    ElapsedTime = 0;
    if (TimeScaleRate <= 0)
        Log::Error("VantorCmtTimeScale needs a TimeScaleRate above 0: " + ToText(this));
}

void VantorCmtTimeScale::Stop(bool immediately) {
    VantorCmtBase::Stop(immediately);
    Clock::SetTimeScale(GameSpeed::timeScale);
}

void VantorCmtTimeScale::OnPause(bool pause) {
    // A repeated pause would otherwise save the 1 that the first one has set.
    if (pause == IsPause())
        return;
    VantorCmtBase::OnPause(pause);
    if (pause)
        m_SavedTimeScale = Clock::TimeScale();
    // A saved 0 means that time stood still when the pause began. If it runs again by now, the
    // normal speed applies.
    const float before = m_SavedTimeScale == 0 ? GameSpeed::timeScale : m_SavedTimeScale;
    if (!IsStopped())
        Clock::SetTimeScale(pause ? 1 : before);
}

void VantorCmtTimeScale::OnFrame() {
    if (!IsPlaying() || IsPause() || TimeScaleRate <= 0 || IsStopped())
        return;
    const float normal = GameSpeed::timeScale, changed = normal * TimeScaleRate;
    const float wayBack = End - Start - ThirdTime;  // seconds after which the speed begins to return to normal
    // With a length of 2, FirstTime and ThirdTime 0.5, TimeScaleRate 0.2 and a normal speed of 1,
    // wayBack is 1.5: the scale is 0.6 at 0.25 seconds, 0.2 at 1 and 0.6 again at 1.75.
    if (FirstTime != 0 && ElapsedTime <= FirstTime)
        Clock::SetTimeScale(Math::Lerp(normal, changed, ElapsedTime / FirstTime));
    else if (ElapsedTime > FirstTime && ElapsedTime < wayBack)
        Clock::SetTimeScale(changed);
    else if (ThirdTime != 0 && ElapsedTime > wayBack)
        Clock::SetTimeScale(Math::Lerp(changed, normal, (ElapsedTime - wayBack) / ThirdTime));
    ElapsedTime += Clock::DeltaTime();
}

const Class<VantorCmtTimeScale> VantorCmtTimeScale::s_Class("VantorCmtTimeScale", [](Builder<VantorCmtTimeScale>& c) {
    c.Base<VantorCmtBase>();
    c.Saved("TimeScaleRate", &VantorCmtTimeScale::TimeScaleRate);
    c.Saved("FirstTime", &VantorCmtTimeScale::FirstTime);
    c.Saved("ThirdTime", &VantorCmtTimeScale::ThirdTime);
});

/*
 * Measures the frame rate and moves a wanted resolution up or down between two limits. OnFrame
 * supplies the rates, a delayed call that renews itself judges them, and DeviceTool receives the
 * resulting size. SceneChange restarts the measuring and the steps, and by default it is also the
 * moment when a step from the previous scene reaches the screen. Limits and wanted size are
 * static, so they can be set before an instance exists and outlive it.
 */
#include "client/config/device/DynamicResolution.h"

#include "client/config/device/DeviceTool.h"
#include "engine/base/Format.h"
#include "engine/device/Screen.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"

#include <algorithm>
#include <cmath>

namespace {

// ScheduleStep and Stop have to use the same name, or the pending call could not be cancelled.
constexpr char StepCall[] = "EvaluateRegime";

// Converts to an integer. What fits no integer, such as infinity, counts as 0: scripts can set any ratio and period, also 0.
int Truncated(float value) { return std::fabs(value) < 1e9f ? static_cast<int>(value) : 0; }

struct Size {
    int Width = 0, Height = 0;

    Size Times(float ratio) const { return {Truncated(ratio * static_cast<float>(Width)), Truncated(ratio * static_cast<float>(Height))}; }
};
// All zero until SetMaxSize is called. TakeStep then finds the height neither above the minimum
// nor below the maximum and changes nothing.
Size s_Max, s_Min;
Size s_Current;           // the wanted resolution; by default, the next scene applies it
// Outlives the scene in which it was measured, and TakeStep prefers it to the running average. 0
// means that there is none.
int s_SceneAverageFps = 0;

Ref<DynamicResolution> s_Inst;

}  // namespace

DynamicResolution* DynamicResolution::Inst() { return s_Inst.Get(); }

// For 1920 x 1080 and a ScaleRatio of 0.69, the minimum is 1324 x 745, as fractions are cut off.
// Clearing s_Resized makes the starting ratio and the larger first step apply again.
void DynamicResolution::SetMaxSize(int width, int height) {
    s_Max = s_Current = {width, height};
    s_Min = s_Max.Times(ScaleRatio);
    s_Resized = false;
}

void DynamicResolution::OnCreated() {
    s_Inst = this;
    GetSceneObject().KeepAcrossLoads();
}

void DynamicResolution::OnStarted() {
    GetSceneObject().SetActive(!DisableResolutionChangesAndEvaluation);
    m_StatsText = GetSceneObject().GetComponent<Text>();
    ShowStats();
    SceneChange();
}

void DynamicResolution::OnDestroyed() {
    // An older instance that goes away must not clear the entry of a newer one.
    if (s_Inst == this)
        s_Inst = nullptr;
}

void DynamicResolution::Destroy() {
    s_Inst = nullptr;
    SceneObject& object = GetSceneObject();
    ::Destroy(object.Parent() ? object.Parent() : &object);
}

// Has to run after each scene change: it discards the old measurements and refills the number of
// allowed steps.
void DynamicResolution::SceneChange() {
    m_FramesInPeriod = m_CurrentFps = m_FramesForAverage = m_AverageFps = 0;
    m_ElapsedTime = 0;
    m_FpsDropped = false;
    m_RemainingChanges = InvokeRecursively;
    m_NextMeasureTime = Clock::RealTime() + fpsMeasurePeriod;

    // The starting ratio affects the drawn size but not s_Current. With 0.5 and 1920 x 1080, the
    // scene is drawn at 960 x 540, while steps still count from 1920 x 1080. ApplyResolution sets
    // s_Resized, so the next scene uses s_Current itself.
    if (const float ratio = Ratio(); ratio != 1) {
        const Size start = s_Current.Times(ratio);
        ApplyResolution(start.Width, start.Height);
    } else if (s_Resized && OnlyOnSceneChange) {
        ApplyResolution(s_Current.Width, s_Current.Height);
        // The average belongs to the old size and would mislead the next step.
        s_SceneAverageFps = 0;
    }
    if (!StaticResolution && MayChange()) {
        // Removes a step still pending from the previous scene; otherwise two chains of calls
        // would run side by side.
        Stop();
        ScheduleStep();
    }
    // Must follow the call of Stop above, which sets the flag. It also resumes measuring after a
    // script has called Stop.
    m_Stopped = false;
}

// Ends both the steps and the measuring, since OnFrame returns early while the flag is set.
void DynamicResolution::Stop() {
    m_Stopped = true;
    CancelCalls(StepCall);
}

void DynamicResolution::OnFrame() {
    if (m_Stopped)
        return;
    ++m_FramesInPeriod;
    ++m_FramesForAverage;
    m_ElapsedTime += Clock::UnscaledDeltaTime();
    if (Clock::RealTime() <= m_NextMeasureTime)
        return;

    // 20 frames in a period of 0.5 seconds give 40. A period of 0 gives infinity, which Truncated
    // turns into 0.
    const int fps = Truncated(static_cast<float>(m_FramesInPeriod) / fpsMeasurePeriod);
    // Needs the previous rate, so it comes before the assignment. The first rate is compared with
    // 0 and can't count as a drop.
    m_FpsDropped |= fps < m_CurrentFps;
    m_CurrentFps = fps;
    m_FramesInPeriod = 0;
    // Counts on from the planned time, so a late frame doesn't shift the periods after it.
    m_NextMeasureTime += fpsMeasurePeriod;
    if (BasedOnSceneAvg)
        MeasureAverage();
    ShowStats();
}

// While a scene begins, the frame rate is low and then rises. So the latest rate stands in for the average until
// AvgFpsStartPeriod is over and the rate has fallen for the first time.
void DynamicResolution::MeasureAverage() {
    if (m_FpsDropped && m_ElapsedTime > AvgFpsStartPeriod) {
        m_AverageFps = Truncated(static_cast<float>(m_FramesForAverage) / m_ElapsedTime);
        s_SceneAverageFps = m_AverageFps;
    } else {
        // Pretends that the latest rate has held since the scene began, which removes the slow
        // start from the average. At 2 seconds and 50 FPS this sets 100 frames; if 20 more follow
        // in the next half second, the rate drops to 40 and the average is 120 / 2.5 = 48.
        m_FramesForAverage = Truncated(m_ElapsedTime * static_cast<float>(m_CurrentFps));
        m_AverageFps = m_CurrentFps;
    }
}

void DynamicResolution::ScheduleStep() {
    CallLater(StepCall, RegimePeriod, [this] { EvaluateRegime(); });
}

void DynamicResolution::EvaluateRegime() {
    // Changes only s_Current. By default it waits there for SceneChange to apply it.
    const bool isChanged = TakeStep();
    if (isChanged && !OnlyOnSceneChange)
        ApplyResolution(s_Current.Width, s_Current.Height);
    // Set even if nothing changed, but only after TakeStep, which still needs the old value to
    // choose its first step.
    s_Resized = true;
    // A judgement without a change uses up nothing, so with one allowed step the checks go on
    // until a step is taken. The value -1 is not counted down.
    if (isChanged && m_RemainingChanges > 0)
        --m_RemainingChanges;
    if (MayChange())
        ScheduleStep();
}

// Compares only the heights with the limits, since the width changes in proportion.
bool DynamicResolution::TakeStep() {
    const int fps = !BasedOnSceneAvg ? m_CurrentFps : s_SceneAverageFps > 0 ? s_SceneAverageFps : m_AverageFps;
    // A rate of 0 means that nothing has been measured yet. From 1920 x 1080, the first step gives
    // 1574 x 885 and the next 1448 x 814; the minimum stops further ones.
    if (fps >= 1 && fps < InferiorFpsLimit && s_Current.Height > s_Min.Height) {
        // The step is larger if the resolution was neither judged nor changed since SetMaxSize.
        const Size smaller = s_Current.Times(s_Resized ? 0.92f : 0.82f);
        s_Current = {std::max(smaller.Width, s_Min.Width), std::max(smaller.Height, s_Min.Height)};
        return true;
    }
    // Rates between the two limits, by default 29 to 48, change nothing, which keeps the size from
    // swinging back and forth. Before the first judgement there is no raise.
    if (s_Resized && fps >= SuperiorFpsLimit && s_Current.Height < s_Max.Height) {
        const Size larger = s_Current.Times(1.1f);
        s_Current = {std::min(larger.Width, s_Max.Width), std::min(larger.Height, s_Max.Height)};
        return true;
    }
    return false;
}

void DynamicResolution::ApplyResolution(int width, int height) {
    DeviceTool::SetResolution(width, height);
    s_Resized = true;
}

void DynamicResolution::ShowStats() {
    // The empty text clears old statistics from the screen after EnableText has been turned off.
    const std::string stats = EnableText ? Stats() : "";
    if (m_StatsText)
        m_StatsText->SetText(stats);
    if (EnableText && PrintLog)
        Log::Info(stats);
}

std::string DynamicResolution::Stats() const {
    const std::string limit =
        m_RemainingChanges == -1 ? "recursively"
                                 : ToText(m_RemainingChanges) + " times\n      " + (BasedOnSceneAvg ? "based on scene average" : "");
    // The placeholders go by argument number, not by position in the text: {8} is the average,
    // although it is shown second. Adding an argument in the middle shifts the later numbers.
    return Format(
        "{0} FPS - {8} Avg FPS\nResolution at next refresh: {1}x{2}\nOriginal resolution: {3}x{4}\n"
        "Current res and modifier: {5}x{6} * {7}\nMode: {9} {10}",
        m_CurrentFps, s_Current.Width, s_Current.Height, s_Max.Width, s_Max.Height, Screen::Width(), Screen::Height(), Ratio(),
        m_AverageFps, OnlyOnSceneChange ? "only at scene change" : "can change during scene", limit);
}

const Class<DynamicResolution> DynamicResolution::s_Class("DynamicResolution", [](Builder<DynamicResolution>& c) {
    c.Base<Behaviour>();
    c.Field("EnableText", &DynamicResolution::EnableText);
    c.Field("DisableResolutionChangesAndEvaluation", &DynamicResolution::DisableResolutionChangesAndEvaluation);
    c.Field("StartingRatioOverride", &DynamicResolution::StartingRatioOverride);
    c.Field("StaticResolution", &DynamicResolution::StaticResolution);
    c.Field("BasedOnSceneAvg", &DynamicResolution::BasedOnSceneAvg);
    c.Field("InvokeRecursively", &DynamicResolution::InvokeRecursively);
    c.Field("OnlyOnSceneChange", &DynamicResolution::OnlyOnSceneChange);
    c.Field("InferiorFpsLimit", &DynamicResolution::InferiorFpsLimit);
    c.Field("SuperiorFpsLimit", &DynamicResolution::SuperiorFpsLimit);
    c.Field("PrintLog", &DynamicResolution::PrintLog);
    c.Field("RegimePeriod", &DynamicResolution::RegimePeriod);
    c.Field("AvgFpsStartPeriod", &DynamicResolution::AvgFpsStartPeriod);
    c.Field("fpsMeasurePeriod", &DynamicResolution::fpsMeasurePeriod);
    c.Variable("ScaleRatio", &ScaleRatio);
    c.Property("resized", &DynamicResolution::IsResized);
    c.Property("Inst", &DynamicResolution::Inst);
    c.Function("SceneChange", &DynamicResolution::SceneChange);
    c.Function("SetMaxSize", &DynamicResolution::SetMaxSize);
    c.Function("Stop", &DynamicResolution::Stop);
    c.Function("Destroy", &DynamicResolution::Destroy);
});

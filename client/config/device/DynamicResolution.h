#pragma once

#include "engine/object/Behaviour.h"

#include <string>

class Text;

// Watches how fast pictures come, and draws fewer pixels when they come too slowly. Between the size that the graphic level
// has chosen and a part of it; by default at most one step for each scene, taken when the next one comes. There is one,
// which outlives scene loads.
class DynamicResolution : public Behaviour {
public:
    // --- Set in the scene, and by scripts at any time ---
    bool EnableText = false;                    // figures on the text beside it
    bool DisableResolutionChangesAndEvaluation = false;
    float StartingRatioOverride = 1;            // of the size, until the first step
    bool StaticResolution = false;              // no steps
    bool BasedOnSceneAvg = true;                // judges by the scene so far, not by the last moment
    int InvokeRecursively = 1;                  // steps in a scene; -1: no limit
    bool OnlyOnSceneChange = true;              // the next scene shows what was decided in this one
    int InferiorFpsLimit = 29;                  // below it: fewer pixels
    int SuperiorFpsLimit = 49;                  // from it on: more
    bool PrintLog = false;
    float RegimePeriod = 2;                     // seconds between steps
    float AvgFpsStartPeriod = 2;                // seconds until the average counts
    float fpsMeasurePeriod = 0.5f;
    static inline float ScaleRatio = 0.69f;     // the smallest size, as a part of the largest

    static DynamicResolution* Inst();
    static bool IsResized() { return s_Resized; }  // there was a step since the size was chosen

    static void SetMaxSize(int width, int height);
    void SceneChange();
    void Stop();     // until the next scene
    void Destroy();  // with the object that it lives on

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    static const Class<DynamicResolution> s_Class;
    static inline bool s_Resized = false;

    static void ApplyResolution(int width, int height);
    bool MayChange() const { return m_RemainingChanges == -1 || m_RemainingChanges > 0; }
    float Ratio() const { return s_Resized ? 1 : StartingRatioOverride; }
    void MeasureAverage();
    void EvaluateRegime();
    bool TakeStep();
    void ScheduleStep();
    void ShowStats();
    std::string Stats() const;

    Ref<Text> m_StatsText;
    bool m_FpsDropped = false;       // since the scene came
    int m_FramesInPeriod = 0;
    float m_NextMeasureTime = 0;
    int m_CurrentFps = 0;
    int m_FramesForAverage = 0;
    int m_AverageFps = 0;
    float m_ElapsedTime = 0;
    int m_RemainingChanges = 0;
    bool m_Stopped = false;
};

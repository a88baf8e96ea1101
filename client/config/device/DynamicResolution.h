#pragma once

#include "engine/object/Behaviour.h"

#include <string>

class Text;

// Lowers the resolution when the frame rate is too low, and raises it again when that is high enough. The resolution stays between the
// size that the graphic level has set and ScaleRatio of that size. By default there is at most one step for each scene, which takes effect
// when the next scene comes. An instance survives changes of scenes: scripts have to call SceneChange after each. Without a call of
// DeviceTool.ApplyGraphicLevel, DeviceTool.ResolutionLevel or SetMaxSize before, nothing changes.
class DynamicResolution : public Behaviour {
public:
    // --- Set in the scene, and by scripts ---
    bool EnableText = false;                             // shows statistics in the Text of the same object
    bool DisableResolutionChangesAndEvaluation = false;  // makes the object inactive when the component starts; later changes do nothing
    float StartingRatioOverride = 1;                     // a factor for the size when a scene begins, while `resized` is false
    bool StaticResolution = false;                       // no steps
    bool BasedOnSceneAvg = true;                         // decides by the scene's average frame rate, not by the latest one
    int InvokeRecursively = 1;                           // steps in a scene; -1: no limit
    bool OnlyOnSceneChange = true;                       // a step takes effect when the next scene comes
    int InferiorFpsLimit = 29;                           // below this frame rate, the resolution is lowered
    int SuperiorFpsLimit = 49;                           // from this frame rate on, the resolution is raised
    bool PrintLog = false;                               // also logs the statistics of EnableText
    float RegimePeriod = 2;                              // seconds between steps
    // For at least so many seconds from the start of a scene, the latest frame rate stands in for the average.
    float AvgFpsStartPeriod = 2;
    float fpsMeasurePeriod = 0.5f;           // seconds over which the frame rate is measured
    static inline float ScaleRatio = 0.69f;  // the smallest size, as a part of the largest; takes effect at the next SetMaxSize

    static DynamicResolution* Inst();
    static bool IsResized() { return s_Resized; }  // whether the resolution was judged or changed since SetMaxSize

    static void SetMaxSize(int width, int height);  // sets the largest resolution
    void SceneChange();
    void Stop();     // takes no steps until the next scene
    void Destroy();  // destroys its object, with the parent if there is one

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

#pragma once

#include "engine/frame/Routine.h"
#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"
#include "engine/tween/Tween.h"

#include <array>

class SceneObject;
class Transform;
template <class T> class Class;

// Plays three effects one after another: the first is shown together with an icon, the second flies along a curve to
// where the icon belongs, and the third is shown there. Then the object is inactive again, and back at its start.
//
// If the component is disabled before that, for instance because its panel closes, the object stays inactive until the
// next PlayEffect. An Animator on the object plays while the icon is shown. The object needs a child "Image_Icon".
class EffectPlayer final : public Behaviour {
public:
    // Plays all three effects: the icon is shown for delayTime seconds, the flight takes playTime seconds, and the last
    // effect is shown for highlightTime seconds. An earlier run that is still under way ends. The flight takes at least
    // 20 frames. Its curve is computed only once: moving `toTrans` later has no effect. Neither have x, y and z.
    void PlayEffect(float x, float y, float z, float playTime, float delayTime, float highlightTime = 0.5f);

    void OnCreated() override;
    void OnStarted() override;
    void OnDisabled() override;

private:
    static const Class<EffectPlayer> s_Class;

    static constexpr int PointCount = 20;

    Routine PlayRoutine(float playTime, float delayTime);
    void EndEarlierRun();
    void ResetEffects();
    void StopHold();
    void SetAnimated(bool on);

    void BuildPath();
    void MoveToPoint(int point, float seconds);
    void OnPointReached(int point, float seconds);
    void Highlight();
    void FinishHighlight();
    void GoHome();
    void GoHomeAfterStop();

    Ref<SceneObject> holdEffect;       // shown together with the icon
    Ref<SceneObject> moveEffect;       // shown during the flight
    Ref<SceneObject> highlightEffect;  // needs a DelayTimeRemove
    Ref<Transform> intervalTrans;      // the control point of the flight's curve
    Ref<Transform> toTrans;            // the end of the flight

    bool m_HasPath = false;
    Vector3 m_Home;
    std::array<Vector3, PointCount> m_Path;  // without its start
    float m_HighlightTime = 0.5f;
    bool m_HasFinished = false;              // the last run came to its end by itself
    bool m_IsStopped = false;
    bool m_IsAway = false;                   // in flight or at its end
    int m_Run = 0;
    RoutineHandle m_Hold;
    Tween::Handle m_Leg;                     // the present part of the flight, from one point to the next
};

#pragma once

#include "engine/frame/Routine.h"
#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"
#include "engine/tween/Tween.h"

#include <array>

class SceneObject;
class Transform;
template <class T> class Class;

// Lets an icon appear and fly to where it belongs: an effect holds it for a while, another one carries it along a curve, a third
// one shines at the end. Then all is hidden again, and back at its start.
//
// It hides its object whenever it is switched off, until the next PlayEffect. On the object stand an Animator, which moves while
// the icon is held, and a child "Image_Icon".
class EffectPlayer final : public Behaviour {
public:
    // Seconds of flight, before it, and after it. The flight goes from point to point, at most one each frame, and so takes at
    // least 20 frames. A run that is under way ends. The position changes nothing: the way is
    // that from the object's first place to `toTrans`.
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

    Ref<SceneObject> holdEffect;
    Ref<SceneObject> moveEffect;
    Ref<SceneObject> highlightEffect;  // with a DelayTimeRemove
    Ref<Transform> intervalTrans;      // draws the way towards itself
    Ref<Transform> toTrans;            // its end

    bool m_HasPath = false;
    Vector3 m_Home;
    std::array<Vector3, PointCount> m_Path;  // without its start
    float m_HighlightTime = 0.5f;
    bool m_HasFinished = false;              // the last run, by itself
    bool m_IsStopped = false;
    bool m_IsAway = false;                   // in flight or at its end
    int m_Run = 0;
    RoutineHandle m_Hold;
    Tween::Handle m_Leg;                     // of the flight, from point to point
};

#pragma once

#include "client/anim/tweens/uTween.h"
#include "engine/object/SceneObject.h"

#include <optional>

// Base of tweens that move their object from where one object is to where another one is. While one of these is missing, it
// stays where it is.
class TweenBetweenObjects : public uTween<Ref<SceneObject>> {
public:
    // Of its own object, in the world. Scripts know it as the value.
    Vector3 Position() const { return GetTransform().Position(); }
    void SetPosition(const Vector3& position) { GetTransform().SetPosition(position); }

protected:
    // Begin, as all these classes have it: its object is at the start at once, and with no duration at the end.
    template <class Member>
    static Member* BeginBetween(SceneObject& object, SceneObject& from, SceneObject& to, float duration, float delay) {
        Member* const tween = uTweener::Begin<Member>(object, duration);
        if (!tween)
            return nullptr;
        tween->SetPosition(from.GetTransform().Position());
        tween->from = &from;
        tween->m_FirstStart = from.GetTransform().Position();
        tween->to = &to;
        tween->delay = delay;
        tween->EndIfInstant();
        return tween;
    }

    // The ends of the way at this moment.
    virtual std::optional<Vector3> Start() { return PositionOf(from); }
    virtual std::optional<Vector3> End() = 0;

    static std::optional<Vector3> PositionOf(const Ref<SceneObject>& object);
    // Where in the user interface one sees the point a unit above an object of the scene.
    static std::optional<Vector3> OnScreenAbove(const Ref<SceneObject>& object);

    void OnTweenUpdate(float factor, bool isFinished) override;

    std::optional<Vector3> m_FirstStart;  // where the way began; none before the first step of one that a layout brought along
};

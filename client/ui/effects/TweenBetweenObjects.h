#pragma once

#include "client/anim/tweens/uTween.h"
#include "engine/object/SceneObject.h"

#include <optional>

// Base of tweens that move their object from where one object is to where another one is. While Start or End has no
// value, because an object or the scene's camera is missing, the moved object stays where it is.
class TweenBetweenObjects : public uTween<Ref<SceneObject>> {
public:
    // The position of the tween's own object in world space. Registered as `value` in the derived classes that scripts use.
    Vector3 Position() const { return GetTransform().Position(); }
    void SetPosition(const Vector3& position) { GetTransform().SetPosition(position); }

protected:
    // Implements Begin for the derived classes. The object is at the start at once; if the duration is 0, at the end.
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
    // The position in the user interface at which the player sees the point one unit above an object of the scene.
    static std::optional<Vector3> OnScreenAbove(const Ref<SceneObject>& object);

    void OnTweenUpdate(float factor, bool isFinished) override;

    std::optional<Vector3> m_FirstStart;  // where `from` was when the way began; in tweens from content, no value until Start needs it
};

#pragma once

#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"
#include "engine/object/Class.h"
#include "engine/object/Ref.h"
#include "engine/script/Callback.h"
#include "engine/tween/Easing.h"

#include <memory>
#include <optional>
#include <string_view>

class AudioSource;
class Material;
class RectTransform;
class Transform;
class TweenTarget;

// Moves a value of an object, such as its position, to a target value, over some seconds:
//
//     Tween::WorldPosition(doll, goal, 1.5f)->SetEasing(Easing::Linear)->OnDone({this, &Walker::Arrive})->Start();
//
// Each frame writes the value through its setter, so a slider sends its events. All tweens run once a frame, in the
// order in which they were started: of two on one value the newer wins. When the object is destroyed, the tween ends
// without calling its handler; when the object is only inactive or disabled, the tween goes on.
class Tween : public std::enable_shared_from_this<Tween> {
public:
    using Handle = std::shared_ptr<Tween>;
    using DoneHandler = Callback<void(Handle)>;

    static Handle WorldPosition(Transform& transform, const Vector3& target, float seconds);
    static Handle WorldRotation(Transform& transform, const Quaternion& target, float seconds);  // the shorter way round
    static Handle LocalScale(Transform& transform, const Vector3& target, float seconds);
    static Handle AnchoredPosition(RectTransform& transform, Vector2 target, float seconds);
    static Handle MaterialColor(Material& material, std::string_view property, const Color& target, float seconds);
    static Handle Volume(AudioSource& source, float target, float seconds);

    // Moves a property by the name under which its class registered it, such as "Value" of a slider: a float or a Vector3.
    // Throws KeyError when the class has none of this name, TypeError when it is of another kind or can't be written.
    static Handle Property(Object& object, std::string_view name, float target, float seconds);
    static Handle Property(Object& object, std::string_view name, const Vector3& target, float seconds);
    // Moves a property of a record: an instance of a registered class that doesn't derive from Object. The tween keeps the
    // record alive.
    template <class T> static Handle Property(std::shared_ptr<T> record, std::string_view name, float target, float seconds) {
        return OfRecord(Class<T>::Info(), std::move(record), name, target, seconds);
    }
    template <class T>
    static Handle Property(std::shared_ptr<T> record, std::string_view name, const Vector3& target, float seconds) {
        return OfRecord(Class<T>::Info(), std::move(record), name, target, seconds);
    }

    // Without this call, the tween uses the DefaultEasing of the moment at which it is first started.
    Handle SetEasing(Easing easing);
    // Sets the handler, which is called with the tween when the target is reached. The handler may start this tween again,
    // or others: they make their first step in the next frame.
    Handle OnDone(DoneHandler handler);
    // Lets the tween run on unscaled time: at the same speed when game time is scaled or stands still.
    Handle SetUnscaled();

    // Takes the present value as the start and changes nothing yet, whatever the duration. Nobody has to keep the handle: a
    // running tween stays in memory until it ends. Started again, it begins anew from where the value is.
    Handle Start();
    // Leaves the value where it is, and doesn't call the handler. Does nothing for a tween that has ended.
    void Stop();
    bool IsRunning() const { return m_Run != 0; }

    // QuarticIn, until SetDefaultEasing is called.
    static Easing DefaultEasing();
    static void SetDefaultEasing(Easing easing);

    // Calls back once, from RunFrame, after so many seconds of game time, give or take a frame; never inside this call.
    static void CallLater(float delaySeconds, Callback<void()> callback);

    // Called by the main loop in every frame: makes one step of each running tween.
    static void RunFrame();

    explicit Tween(std::unique_ptr<TweenTarget> target, float seconds);
    ~Tween();

private:
    static const Class<Tween> s_Class;

    static Handle OfRecord(const ClassInfo& type, std::shared_ptr<void> record, std::string_view name, float target, float seconds);
    static Handle OfRecord(const ClassInfo& type, std::shared_ptr<void> record, std::string_view name, const Vector3& target,
                           float seconds);

    void Step();

    std::unique_ptr<TweenTarget> m_Target;
    float m_Duration;
    float m_Elapsed = 0;
    std::optional<Easing> m_Easing;
    bool m_Unscaled = false;
    DoneHandler m_Done;
    std::uint64_t m_Run = 0;  // number of the start that is under way, 0 when none is
};

#include "engine/base/Text.h"
#include "engine/frame/WallClock.h"
#include "engine/log/Log.h"
#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/script/ErrorHints.h"
#include "engine/script/ScriptValue.h"

// What the base scripts take from native code, except for the waits (ScriptState_Waits.cpp): the log, layers, the clock, and
// the arithmetic of vectors and rotations, so that both sides get the same numbers. Also the class Curve, for all scripts.

namespace {

struct Debug {};

const Class<Debug> s_DebugClass("Debug", [](Builder<Debug>& c) {
    c.Function("Log", [](ScriptValue text) { Log::Info(ToText(text)); });  // writes any value into the log, as text
    c.Function("LogWarning", [](ScriptValue text) { Log::Warning(ToText(text)); });
    c.Function("LogError", [](ScriptValue text) { Log::Error(ToText(text)); });
    // Writes an error into the log, together with the stack, as from debug.traceback().
    c.Function(
        "LogException",
        [](ScriptValue text, std::string stack) {
            const std::string error = ToText(text), hint = ErrorHints::About(error);
            Log::Exception(error, hint.empty() ? stack : hint + '\n' + stack);
        },
        Defaults(""));
});

struct VectorMath {};

const Class<VectorMath> s_MathClass("VectorMath", [](Builder<VectorMath>& c) {
    c.Function("Angle2", Overload<Vector2, Vector2>(&Angle));
    c.Function("Angle3", Overload<const Vector3&, const Vector3&>(&Angle));
    c.Function("Slerp3", Overload<const Vector3&, const Vector3&, float>(&Slerp));
    // Takes the value, its target, its velocity, the seconds in which a value at rest comes about 60 % of the way, and the seconds
    // since the last step. Returns the new value and velocity.
    c.Function("SmoothDamp", [](float value, float target, float velocity, float smoothTime, float deltaTime) {
        value = Math::SmoothDamp(value, target, velocity, smoothTime, deltaTime);
        return std::pair(value, velocity);
    });
    c.Function("SmoothDampAngle", [](float value, float target, float velocity, float smoothTime, float deltaTime) {
        value = Math::SmoothDampAngle(value, target, velocity, smoothTime, deltaTime);
        return std::pair(value, velocity);
    });
    c.Function("SmoothDamp2", [](Vector2 value, Vector2 target, Vector2 velocity, float smoothTime, float deltaTime) {
        value = SmoothDamp(value, target, velocity, smoothTime, deltaTime);
        return std::pair(value, velocity);
    });
    c.Function("SmoothDamp3", [](Vector3 value, Vector3 target, Vector3 velocity, float smoothTime, float deltaTime) {
        value = SmoothDamp(value, target, velocity, smoothTime, deltaTime);
        return std::pair(value, velocity);
    });
    c.Function("Repeat", &Math::Repeat);
    c.Function("PingPong", &Math::PingPong);
    c.Function("AngleDifference", &Math::AngleDifference);

    c.Function("Euler", Overload<float, float, float>(&Quaternion::Euler));
    c.Function("EulerAngles", [](Quaternion q) noexcept { return q.EulerAngles(); });
    c.Function("Inverse", [](Quaternion q) noexcept { return q.Inverse(); });
    c.Function("AngleAxis", &Quaternion::AngleAxis);
    c.Function("FromTo", &Quaternion::FromTo);
    c.Function("Look", &Quaternion::Look, Defaults(Vector3::Up));
    c.Function("SlerpRotation", Overload<const Quaternion&, const Quaternion&, float>(&Slerp));
    c.Function("LerpRotation", Overload<const Quaternion&, const Quaternion&, float>(&Lerp));
    c.Function("AngleBetween", Overload<const Quaternion&, const Quaternion&>(&Angle));
    c.Function("Combine", [](Quaternion a, Quaternion b) noexcept { return a * b; });
    c.Function("Turn", [](Quaternion q, Vector3 v) noexcept { return q * v; });

    c.Function("BoundsContain", [](Bounds box, Vector3 point) { return box.Contains(point); });
    c.Function("BoundsIntersect", [](Bounds a, Bounds b) { return a.Intersects(b); });
    c.Function("BoundsWithPoint", [](Bounds box, Vector3 point) { return box.Include(point), box; });
    c.Function("BoundsWithBounds", [](Bounds box, Bounds other) { return box.Include(other), box; });
    c.Function("PlaneHit", [](Plane plane, Ray ray) { return plane.Hit(ray); });

    c.Function("LayerNumber", [](std::string name) { return Layers::Number(name); });
    c.Function("LayerName", [](int number) { return std::string(Layers::Name(number)); });
    c.Function("LayerMask", [](OpenArguments names) {
        std::uint32_t mask = 0;
        for (const ScriptValue& name : names)
            mask |= Layers::MaskOfNames({name.As<std::string>()});
        return mask;
    });
    c.Function("UnixSeconds", [] { return WallClock::UnixMilliseconds() / 1000; });

    c.Function("Text2", [](Vector2 value) { return ToText(value); });
    c.Function("Text3", [](Vector3 value) { return ToText(value); });
    c.Function("Text4", [](Vector4 value) { return ToText(value); });
    c.Function("TextOfRotation", [](Quaternion value) { return ToText(value); });
    c.Function("TextOfColor", [](Color value) { return ToText(value); });
    c.Function("TextOfRect", [](Rect value) { return ToText(value); });
    c.Function("TextOfRay", [](Ray value) { return ToText(value); });
    c.Function("TextOfBounds", [](Bounds value) { return ToText(value); });
});

const Class<CurveKey> s_KeyClass("CurveKey", [](Builder<CurveKey>& c) {
    c.Function(
        "New", [](float time, float value, float inTangent, float outTangent) { return CurveKey{time, value, inTangent, outTangent}; },
        Defaults(0, 0));
    c.Variable("Time", &CurveKey::Time);
    c.Variable("Value", &CurveKey::Value);
    c.Variable("InTangent", &CurveKey::InTangent);
    c.Variable("OutTangent", &CurveKey::OutTangent);
});

// A curve that scripts read from a field is a copy. To change the field, they have to assign the changed copy to it.
const Class<Curve> s_CurveClass("Curve", [](Builder<Curve>& c) {
    c.New<>();
    c.New<std::vector<CurveKey>>();
    c.Function("Evaluate", &Curve::Evaluate);
    c.Property("Keys", &Curve::Keys, &Curve::SetKeys);
    c.Variable("Before", &Curve::Before);
    c.Variable("After", &Curve::After);
});

}  // namespace

#include "engine/tween/Tween.h"

#include "engine/audio/AudioSource.h"
#include "engine/draw/Material.h"
#include "engine/frame/Clock.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/tween/NamedProperty.h"
#include "engine/tween/TweenTarget.h"
#include "engine/ui/RectTransform.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace {

struct Run {
    Tween::Handle What;
    std::uint64_t Number;
};

// The running tweens, in the order of starting. The list is never destroyed: the handlers in it may refer to things
// that are destroyed before, at the end of the program.
std::vector<Run>& Runs() {
    static auto& runs = *new std::vector<Run>;
    return runs;
}
std::uint64_t s_LastRun = 0;
Easing s_DefaultEasing = Easing::QuarticIn;

float Eased(Easing easing, float part) { return easing == Easing::QuarticIn ? part * part * part * part : part; }

// Logs an error in a setter, a listener or a handler: the other tweens still run.
template <class F> void Try(F&& action) {
    try {
        action();
    } catch (const std::exception& error) {
        LogException(error, "in a tween");
    }
}

template <class V, class Access> Tween::Handle Make(Access access, const V& target, float seconds) {
    return std::make_shared<Tween>(std::make_unique<TweenValue<V, Access>>(std::move(access), target), seconds);
}

template <class T, class Get, class Set> struct ObjectAccess {
    Ref<T> Of;
    Get Getter;
    Set Setter;

    bool Exists() const { return bool(Of); }
    auto Read() const { return Getter(*Of); }
    template <class V> void Write(const V& value) const { Setter(*Of, value); }
};
template <class T, class V, class Get, class Set>
Tween::Handle Move(T& object, const V& target, float seconds, Get get, Set set) {
    return Make(ObjectAccess<T, Get, Set>{&object, get, set}, target, seconds);
}

// Refers to an Object without keeping it alive, but keeps any other record alive.
template <class V> struct PropertyAccess {
    NamedProperty What;
    Ref<Object> OfObject;
    std::shared_ptr<void> OfRecord;

    void* Instance() const { return OfRecord ? OfRecord.get() : OfObject.Get(); }
    bool Exists() const { return Instance() != nullptr; }
    V Read() const {
        V value{};
        What.Read(Instance(), &value);
        return value;
    }
    void Write(const V& value) const { What.Write(Instance(), value); }
};

// Only waits.
struct Delay : TweenTarget {};

}  // namespace

Tween::Tween(std::unique_ptr<TweenTarget> target, float seconds) : m_Target(std::move(target)), m_Duration(seconds) {}
Tween::~Tween() = default;

Tween::Handle Tween::Start() {
    m_Run = 0;
    if (!m_Target->Exists())
        return shared_from_this();
    m_Target->TakeStart();
    m_Elapsed = 0;
    if (!m_Easing)
        m_Easing = s_DefaultEasing;
    m_Run = ++s_LastRun;
    Runs().push_back({shared_from_this(), m_Run});
    return shared_from_this();
}

void Tween::Stop() { m_Run = 0; }

void Tween::RunFrame() {
    std::vector<Run>& runs = Runs();
    // Tweens that are started from here on, by handlers or by listeners of the values, wait for the next frame.
    const std::size_t count = runs.size();
    for (std::size_t i = 0; i < count; ++i) {
        const auto [tween, number] = runs[i];  // a copy: the list may grow
        if (tween->m_Run == number)
            tween->Step();
    }
    const auto goesOn = [](const Run& run) { return run.What->m_Run == run.Number; };
    if (std::ranges::all_of(runs, goesOn))
        return;
    const auto ended = std::stable_partition(runs.begin(), runs.end(), goesOn);
    // Ended tweens are destroyed when the list is whole again: what they hold may start others as it is destroyed.
    const std::vector<Run> gone(std::make_move_iterator(ended), std::make_move_iterator(runs.end()));
    runs.erase(ended, runs.end());
}

void Tween::Step() {
    if (!m_Target->Exists())
        return Stop();
    const std::uint64_t run = m_Run;
    m_Elapsed += m_Unscaled ? Clock::UnscaledDeltaTime() : Clock::DeltaTime();
    const bool isDone = !(m_Elapsed < m_Duration);
    Try([&] { m_Target->Write(isDone ? 1 : Eased(*m_Easing, m_Elapsed / m_Duration)); });
    // A listener of the value may have stopped this tween, started it anew or destroyed the object.
    if (!isDone || m_Run != run)
        return;
    Stop();
    if (m_Target->Exists())
        Try([&] { m_Done(shared_from_this()); });
}

Tween::Handle Tween::SetEasing(Easing easing) {
    m_Easing = easing;
    return shared_from_this();
}

Tween::Handle Tween::OnDone(DoneHandler handler) {
    m_Done = std::move(handler);
    return shared_from_this();
}

Tween::Handle Tween::SetUnscaled() {
    m_Unscaled = true;
    return shared_from_this();
}

Easing Tween::DefaultEasing() { return s_DefaultEasing; }
void Tween::SetDefaultEasing(Easing easing) { s_DefaultEasing = easing; }

void Tween::CallLater(float delaySeconds, Callback<void()> callback) {
    std::make_shared<Tween>(std::make_unique<Delay>(), delaySeconds)
        ->OnDone({nullptr, [callback = std::move(callback)](const Handle&) { callback(); }})
        ->Start();
}

// --- What can be moved ---

Tween::Handle Tween::WorldPosition(Transform& transform, const Vector3& target, float seconds) {
    return Move(
        transform, target, seconds, [](const Transform& of) { return of.Position(); },
        [](Transform& of, const Vector3& value) { of.SetPosition(value); });
}

Tween::Handle Tween::WorldRotation(Transform& transform, const Quaternion& target, float seconds) {
    return Move(
        transform, target, seconds, [](const Transform& of) { return of.Rotation(); },
        [](Transform& of, const Quaternion& value) { of.SetRotation(value); });
}

Tween::Handle Tween::LocalScale(Transform& transform, const Vector3& target, float seconds) {
    return Move(
        transform, target, seconds, [](const Transform& of) { return of.LocalScale(); },
        [](Transform& of, const Vector3& value) { of.SetLocalScale(value); });
}

Tween::Handle Tween::AnchoredPosition(RectTransform& transform, Vector2 target, float seconds) {
    return Move(
        transform, target, seconds, [](const RectTransform& of) { return of.AnchoredPosition(); },
        [](RectTransform& of, Vector2 value) { of.SetAnchoredPosition(value); });
}

Tween::Handle Tween::MaterialColor(Material& material, std::string_view property, const Color& target, float seconds) {
    const std::string name(property);
    return Move(
        material, target, seconds, [name](const Material& of) { return of.GetColor(name); },
        [name](Material& of, const Color& value) { of.SetColor(name, value); });
}

Tween::Handle Tween::Volume(AudioSource& source, float target, float seconds) {
    return Move(
        source, target, seconds, [](const AudioSource& of) { return of.Volume(); },
        [](AudioSource& of, float value) { of.SetVolume(value); });
}

Tween::Handle Tween::Property(Object& object, std::string_view name, float target, float seconds) {
    return Make(PropertyAccess<float>{NamedProperty::OfNumber(object.GetClass(), name), &object, nullptr}, target, seconds);
}

Tween::Handle Tween::Property(Object& object, std::string_view name, const Vector3& target, float seconds) {
    return Make(PropertyAccess<Vector3>{NamedProperty::OfVector3(object.GetClass(), name), &object, nullptr}, target, seconds);
}

Tween::Handle Tween::OfRecord(const ClassInfo& type, std::shared_ptr<void> record, std::string_view name, float target, float seconds) {
    return Make(PropertyAccess<float>{NamedProperty::OfNumber(type, name), nullptr, std::move(record)}, target, seconds);
}

Tween::Handle Tween::OfRecord(const ClassInfo& type, std::shared_ptr<void> record, std::string_view name, const Vector3& target,
                              float seconds) {
    return Make(PropertyAccess<Vector3>{NamedProperty::OfVector3(type, name), nullptr, std::move(record)}, target, seconds);
}

// Scripts can't do anything with a tween: they only get it as the argument of a handler.
const Class<Tween> Tween::s_Class("Tween", [](Builder<Tween>&) {});

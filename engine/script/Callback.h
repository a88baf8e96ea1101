#pragma once

#include "engine/base/Stack.h"
#include "engine/script/ScriptReference.h"

#include <array>
#include <concepts>
#include <cstring>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

class CallbackIdentity;
namespace Bind {
struct CallbackType;
void PushCallback(lua_State* state, const CallbackType& type, const CallbackIdentity& callback);
}  // namespace Bind

// What tells callbacks apart, whatever their signature.
class CallbackIdentity {
public:
    // Equal are callbacks with the same method of the same owner, or with the same script function and the same table as
    // its first argument, and copies of one callback.
    bool operator==(const CallbackIdentity& other) const;

    // Gets references of its own to the script's function and owner, so that a Release of former copies no longer
    // affects this one.
    void HoldAnew();

    // Whether the owner is an Object that was destroyed: then the callback never does anything again.
    bool IsOver() const { return m_Owner.Id() != 0 && !m_Owner.GetObject(); }

protected:
    bool IsEmpty() const;

    friend void Bind::PushCallback(lua_State*, const Bind::CallbackType&, const CallbackIdentity&);

    RefBase m_Owner;
    const void* m_Record = nullptr;  // an owner that is no Object
    std::array<std::byte, 16> m_Method{};
    ScriptFunction m_Script;
    ScriptTable m_ScriptOwner;  // the first argument for m_Script, if there is one
};

template <class Signature> class Callback;

namespace Bind {

// How scripts call the callbacks of one signature.
struct CallbackType {
    int (*Call)(lua_State* state, const CallbackIdentity& callback, const Argument* arguments);
    std::shared_ptr<CallbackIdentity> (*Copy)(const CallbackIdentity& callback);
    const ValueType* const* Parameters;
    int ParameterCount;
};

// Scripts see a callback as a function, and an empty one as nil. If it holds just a function of the scripts, they get that
// function back; else a function that calls the callback. When they pass such a function to native code, FindCallback returns
// the callback behind it; null for all other functions, and for callbacks of another type.
void PushCallback(lua_State* state, const CallbackType& type, const CallbackIdentity& callback);
const CallbackIdentity* FindCallback(const Argument& argument, const CallbackType& type);

std::uint64_t NextCallbackNumber();

}  // namespace Bind

// A function to be called back: native code or a script's. Components keep them as fields and scripts assign them.
// An empty one does nothing when called.
//
//     Callback<void(SceneObject*)> OnInit;
//     list->OnInit = {this, &ShopPanel::Fill};
//     list->OnInit = {this, [this, row](SceneObject* item) { Fill(item, row); }};
//
// Once its owner (an Object, or a class with std::enable_shared_from_this) is destroyed, it does nothing. A lambda that
// captures something needs an owner; or `nullptr` in its place, which promises that all that it captured will still exist.
template <class R, class... A>
class Callback<R(A...)> : public CallbackIdentity {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class F>
        requires(std::is_invocable_r_v<R, F&, A...> && !std::derived_from<std::remove_cvref_t<F>, CallbackIdentity> &&
                 !std::derived_from<std::remove_cvref_t<F>, ScriptReference>)
    Callback(F&& function) : Callback(nullptr, std::forward<F>(function)) {
#ifndef OMNI_CALLBACKS_CAPTURE_FREELY  // defined by tests, whose local variables outlive their callbacks
        static_assert(!std::is_class_v<std::remove_cvref_t<F>> || std::is_empty_v<std::remove_cvref_t<F>>,
                      "A callback outlives the call that made it, but not what it captures. Say whose it is, so that it "
                      "does nothing once that is destroyed: {this, &Panel::Show} or {this, [this, id] { Show(id); }}. "
                      "What captures nothing that can go says {nullptr, [id] { Show(id); }}.");
#endif
    }
    template <class F>
        requires std::is_invocable_r_v<R, F&, A...>
    Callback(std::nullptr_t, F&& function) : m_Native(std::forward<F>(function)) {
        if (m_Native)
            SetMethod(Bind::NextCallbackNumber());
    }
    // A method of the owner, or any function.
    template <class T, class F> Callback(T* owner, F function) {
        if constexpr (std::is_member_function_pointer_v<F>)
            SetMethod(function);
        else
            SetMethod(Bind::NextCallbackNumber());
        // Refers to the owner weakly. Most callbacks are kept by something that outlives the owner, or by the owner
        // itself: then, a strong reference would be a cycle.
        if constexpr (std::is_base_of_v<Object, T>) {
            m_Owner.SetObject(owner);
            SetGuarded([held = Ref<T>(owner)] { return held.Get(); }, std::move(function));
        } else {
            m_Record = owner;
            SetGuarded([held = owner->weak_from_this()] { return std::static_pointer_cast<T>(held.lock()); }, std::move(function));
        }
    }

    Callback(ScriptFunction function, ScriptTable owner = {}) {
        m_Script = std::move(function);
        m_ScriptOwner = std::move(owner);
        m_CallScript = [](const Callback& self, A... arguments) -> R {
            if (self.m_ScriptOwner)
                return self.m_Script.template Call<R>(self.m_ScriptOwner, arguments...);
            return self.m_Script.template Call<R>(arguments...);
        };
    }

    explicit operator bool() const { return m_Native || m_Script; }

    R operator()(A... arguments) const {
        if (m_Native) {
            RequireStack();  // a script may have added this callback to the very event that the callback raises
            const auto function = m_Native;  // a copy, as the call may replace this callback
            return function(std::forward<A>(arguments)...);
        }
        return m_CallScript ? m_CallScript(*this, std::forward<A>(arguments)...) : R();
    }

    // Empties this callback. A script's function is released for all copies.
    void Release() {
        m_Script.Release();
        *this = {};
    }

private:
    template <class M> void SetMethod(const M& method) {
        static_assert(sizeof method <= sizeof m_Method);
        std::memcpy(m_Method.data(), &method, sizeof method);
    }
    template <class G, class F> void SetGuarded(G getOwner, F function) {
        m_Native = [getOwner, function = std::move(function)](A... arguments) mutable -> R {
            const auto owner = getOwner();
            if (!owner)
                return R();
            if constexpr (std::is_member_function_pointer_v<F>)
                return ((*owner).*function)(std::forward<A>(arguments)...);
            else
                return function(std::forward<A>(arguments)...);
        };
    }

    std::function<R(A...)> m_Native;
    // Set by the constructor that takes a script's function. Only if that is used, the types of the arguments have to
    // be known to scripts.
    R (*m_CallScript)(const Callback&, A...) = nullptr;
};

// Turns a script's function into a callback. If there is an owner, it is passed to the function as its first argument. For
// scripts that make callbacks of a named type: c.Function("ReleaseFunc", CallbackOf<bool(SceneObject*)>, Defaults(nullptr)).
template <class Signature> Callback<Signature> CallbackOf(ScriptFunction function, ScriptTable owner) {
    return {std::move(function), std::move(owner)};
}

namespace Bind {

template <class Signature> struct CallbackTraits;
template <class R, class... A> struct CallbackTraits<R(A...)> {
    using Type = Callback<R(A...)>;

    static int Call(lua_State* state, const CallbackIdentity& callback, const Argument* arguments) {
        return CallEach(state, static_cast<const Type&>(callback), arguments, std::index_sequence_for<A...>());
    }
    template <std::size_t... I>
    static int CallEach(lua_State* state, const Type& callback, const Argument* arguments, std::index_sequence<I...>) {
        if constexpr (std::is_void_v<R>) {
            callback(Convert<std::remove_cvref_t<A>>::Take(arguments[I])...);
            return 0;
        } else {
            Bind::Push(state, callback(Convert<std::remove_cvref_t<A>>::Take(arguments[I])...));
            return 1;
        }
    }
    static constexpr std::array<const ValueType*, sizeof...(A)> Parameters{&Convert<std::remove_cvref_t<A>>::Type...};
};
template <class Signature> inline constexpr CallbackType CallbackTypeOf{
    .Call = CallbackTraits<Signature>::Call,
    .Copy = [](const CallbackIdentity& callback) -> std::shared_ptr<CallbackIdentity> {
        return std::make_shared<Callback<Signature>>(static_cast<const Callback<Signature>&>(callback));
    },
    .Parameters = CallbackTraits<Signature>::Parameters.data(),
    .ParameterCount = static_cast<int>(CallbackTraits<Signature>::Parameters.size())};

template <class S> struct Convert<Callback<S>> {
    static constexpr ValueType Type{
        .Kind = ValueKind::Function, .MayBeMissing = true, .Push = PushValue<Callback<S>>, .Assign = AssignValue<Callback<S>>};
    static Callback<S> Take(const Argument& argument) {
        if (argument.IsMissing)
            return {};
        if (const CallbackIdentity* native = FindCallback(argument, CallbackTypeOf<S>)) {
            Callback<S> callback = static_cast<const Callback<S>&>(*native);
            callback.HoldAnew();
            return callback;
        }
        return Convert<ScriptFunction>::Take(argument);
    }
    static void Push(lua_State* state, const Callback<S>& callback) { PushCallback(state, CallbackTypeOf<S>, callback); }
};

}  // namespace Bind

#pragma once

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
}

// What tells callbacks apart, whatever their signature.
class CallbackIdentity {
public:
    // The same method of the same owner, the same function of the scripts with the same table, or copies of one
    // callback.
    bool operator==(const CallbackIdentity& other) const;

    // Released by those it was copied from, it lives on.
    void HoldAnew();

protected:
    bool IsEmpty() const;

    friend void Bind::PushCallback(lua_State*, const Bind::CallbackType&, const CallbackIdentity&);

    const void* m_Owner = nullptr;
    std::array<std::byte, 16> m_Method{};
    ScriptFunction m_Script;
    ScriptTable m_ScriptOwner;  // passed first, if there is one
};

template <class Signature> class Callback;

namespace Bind {

// One kind of callback, as scripts call it.
struct CallbackType {
    int (*Call)(lua_State* state, const CallbackIdentity& callback, const Argument* arguments);
    std::shared_ptr<CallbackIdentity> (*Copy)(const CallbackIdentity& callback);
    const ValueType* const* Parameters;
    int ParameterCount;
};

// Scripts see a callback as a function. One of theirs comes back as the very same; a native one as a function that
// calls it, and that becomes the same callback again when it is handed back.
void PushCallback(lua_State* state, const CallbackType& type, const CallbackIdentity& callback);
const CallbackIdentity* FindCallback(const Argument& argument, const CallbackType& type);

std::uint64_t NextCallbackNumber();

}  // namespace Bind

// A function to be called back: native code or a script's. Components keep them as fields and scripts assign them.
// An empty one does nothing when called.
//
//     Callback<void(SceneObject*)> OnInit;
//     list->OnInit = [this](SceneObject* item) { Fill(item); };
template <class R, class... A>
class Callback<R(A...)> : public CallbackIdentity {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}

    template <class F>
        requires(std::is_invocable_r_v<R, F&, A...> && !std::derived_from<std::remove_cvref_t<F>, CallbackIdentity> &&
                 !std::derived_from<std::remove_cvref_t<F>, ScriptReference>)
    Callback(F&& function) : m_Native(std::forward<F>(function)) {
        if (m_Native) {
            const std::uint64_t number = Bind::NextCallbackNumber();
            std::memcpy(m_Method.data(), &number, sizeof number);
        }
    }

    // A method of an object. The callback keeps the object's memory, so that it may still act once destroyed; for an
    // event of the object itself that would be a cycle: use Own there.
    template <class T, class M> Callback(T* owner, M method) : Callback(Own(owner, method)) {
        if constexpr (std::is_base_of_v<Object, T>)
            m_Native = [kept = Keep<T>(owner), method](A... arguments) -> R {
                return (kept.Get()->*method)(std::forward<A>(arguments)...);
            };
        else
            m_Native = [kept = owner->shared_from_this(), owner, method](A... arguments) -> R {
                return (owner->*method)(std::forward<A>(arguments)...);
            };
    }
    template <class T, class M> static Callback Own(T* owner, M method) {
        Callback callback;
        callback.m_Owner = owner;
        static_assert(sizeof method <= sizeof callback.m_Method);
        std::memcpy(callback.m_Method.data(), &method, sizeof method);
        callback.m_Native = [owner, method](A... arguments) -> R {
            return (owner->*method)(std::forward<A>(arguments)...);
        };
        return callback;
    }

    Callback(ScriptFunction function, ScriptTable owner = {}) {
        m_Script = std::move(function);
        m_ScriptOwner = std::move(owner);
    }

    explicit operator bool() const { return m_Native || m_Script; }

    R operator()(A... arguments) const {
        if (m_Native) {
            const auto function = m_Native;  // it may be replaced while it runs
            return function(std::forward<A>(arguments)...);
        }
        if (m_ScriptOwner)
            return m_Script.template Call<R>(m_ScriptOwner, arguments...);
        return m_Script.template Call<R>(arguments...);
    }

    // Releases the script's function, for all who share it; a native one is let go.
    void Release() {
        m_Script.Release();
        *this = {};
    }

private:
    std::function<R(A...)> m_Native;
};

// Makes the function that scripts call to turn one of theirs, with or without an owner that is passed first, into a
// callback of a named type: c.Function("ReleaseFunc", CallbackOf<bool(SceneObject*)>, Defaults(nullptr)).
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
    static constexpr ValueType Type{.Kind = ValueKind::Function, .MayBeMissing = true, .Push = PushValue<Callback<S>>,
                                    .Assign = AssignValue<Callback<S>>};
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
    static void Push(lua_State* state, const Callback<S>& callback) {
        PushCallback(state, CallbackTypeOf<S>, callback);
    }
};

}  // namespace Bind

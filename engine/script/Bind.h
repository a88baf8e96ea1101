#pragma once

#include "engine/script/Callback.h"
#include "engine/script/Convert.h"
#include "engine/script/ScriptValue.h"

#include <array>
#include <bit>
#include <cstddef>
#include <cstring>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

// How registered functions look to scripts. The types of the parameters say what a script may pass:
//
//     int, float, any enum        a number, or a text that reads as one
//     bool                        a boolean
//     const std::string&          a text; every byte is kept
//     SceneObject&, Player&       an object or record that is there
//     SceneObject*, Ref<T>        an object, or nil: check it, or use a Ref, which checks itself
//     std::shared_ptr<Player>     a record, or nil; scripts and native code share it
//     Vector3, Color, Ray ...     the scripts' own value of that name
//     std::vector<T>              a table, or a list that came from native code. Both are copied, but a std::shared_ptr to a
//                                 vector shares the list
//     ScriptTable, ScriptFunction, Callback<void(int)>, ScriptValue, const ClassInfo&
//     std::optional<T>            any of these, or nil
//     OpenArguments               all further arguments
//     Vector3&, int&, T*&         anything or nothing: an output parameter, whose value comes back as a further result.
//                                 If overloads differ only here, the type of the passed value chooses among them
//
// Results are converted back in the same way, but a std::vector becomes a list, not a table: scripts count its elements from 0.
// A pair or tuple gives several results.

// Values of the trailing arguments that scripts may leave out: c.Function("Play", &Effect::Play, Defaults(true)).
template <class... D>
struct Defaults {
    explicit(sizeof...(D) != 0) Defaults(D... values) : Values(std::move(values)...) {}
    std::tuple<D...> Values;
};

// Picks one of several C++ functions of a name by its parameters: Overload<float, bool>(&Effect::Play).
template <class... A>
struct OverloadOf {
    template <class C, class R> constexpr auto operator()(R (C::*function)(A...)) const { return function; }
    template <class C, class R> constexpr auto operator()(R (C::*function)(A...) const) const { return function; }
    template <class R> constexpr auto operator()(R (*function)(A...)) const { return function; }
};
template <class... A> inline constexpr OverloadOf<A...> Overload{};

namespace Bind {

// A type as it is written in C++, for build/reference.md.
template <class T> constexpr std::string_view WrittenType() {
    constexpr std::string_view name = __PRETTY_FUNCTION__, start = "[T = ";
    constexpr std::size_t at = name.find(start) + start.size();
    return name.substr(at, name.size() - at - 1);
}

// A form: one overload of a native function, with its parameters and how to call it.
struct Form {
    // Calls the function with checked arguments, pushes the results on the Lua stack, and returns how many. No results
    // when `state` is null.
    int (*Call)(lua_State* state, const Form& form, const Argument* arguments) = nullptr;
    const ValueType* const* Parameters = nullptr;  // the object included
    int ParameterCount = 0;
    bool OfObject = false;                         // the first parameter is the object itself
    Shape Leaves = Shape::None;                    // the result's shape, if it is pushed as separate numbers
    alignas(void*) std::array<std::byte, 16> Target{};
    std::vector<ScriptValue> Defaults;             // of the last parameters
    std::string_view Written;                      // result and parameters without the object: "bool (float, int)"

    // Like Call, but without a Lua state: stores the result, of type `Gives`, at `value`. Only for getters of a float
    // or a Vector3: NamedProperty reads them by name, to animate them.
    void (*Compute)(const Form& form, const Argument* object, void* value) = nullptr;
    const ValueType* Gives = nullptr;

    explicit operator bool() const { return Call != nullptr; }
    template <class F> void SetTarget(F function) {
        static_assert(sizeof function <= sizeof Target);
        std::memcpy(Target.data(), &function, sizeof function);
    }
    template <class F> F GetTarget() const {
        F function;
        std::memcpy(&function, Target.data(), sizeof function);
        return function;
    }
};

}  // namespace Bind

// One function form, variable or constructor as scripts see it.
struct ScriptMember {
    std::string Name;             // "New" for constructors
    bool IsVariable = false;
    bool OfObject = false;        // the first argument is the object
    bool OneErrorText = false;
    Bind::Form Call;              // for a variable: how it is read, unless it is a plain field
    Bind::Form Set;

    std::string_view Written;     // the type of a variable that is a plain field
    // Only given for a variable that is a plain field, which is read directly. A member field lies at Offset from the Object base
    // of an object or from the start of a record, a static one at Address. The variable is also written directly, unless it is
    // ReadOnly or `Set` is given.
    const Bind::ValueType* Field = nullptr;
    std::ptrdiff_t Offset = 0;
    void* Address = nullptr;
    bool ReadOnly = false;
};

namespace Bind {

// Calls a registered function by name with at most one argument. Returns false when the object's class has no such
// function, or only one that needs more arguments. Exceptions of the function reach the caller.
bool CallByName(Object& object, std::string_view function, const ScriptValue& argument = {});

// --- How C++ functions become forms. One lambda for each signature, shared by all functions that have it. ---

template <class T> struct Output {
    static constexpr ValueType Type{.Kind = ValueKind::Output, .MayBeMissing = true, .Element = &Convert<T>::Type};
};

template <class T> inline constexpr bool IsInstance = [] {
    if constexpr (std::is_base_of_v<Object, T>)
        return true;
    else if constexpr (std::is_class_v<T>)
        return std::is_base_of_v<RecordByValue, Convert<std::remove_const_t<T>>>;
    else
        return false;
}();

// How a parameter is filled: an object or record by reference, a value, or an output parameter.
template <class P> struct Parameter : Convert<std::remove_cvref_t<P>> {
    static constexpr bool IsOutput = false;
};
template <class T>
    requires IsInstance<T>
struct Parameter<T&> : Instance<T> {
    static constexpr bool IsOutput = false;
};
template <class T>
    requires(!IsInstance<T> && !std::is_const_v<T>)
struct Parameter<T&> : Output<T> {
    static constexpr bool IsOutput = true;
};

template <class P> struct Held {
    const Argument& Given;
    explicit Held(const Argument& argument) : Given(argument) {}
    decltype(auto) Get() { return Parameter<P>::Take(Given); }
    int PushResult(lua_State*) { return 0; }
};
template <class P>
    requires Parameter<P>::IsOutput
struct Held<P> {
    std::remove_reference_t<P> Value{};
    explicit Held(const Argument&) {}
    P Get() { return Value; }
    int PushResult(lua_State* state) {
        Push(state, Value);
        return 1;
    }
};

template <class R> int PushResult(lua_State* state, R&& result) {
    using T = std::remove_cvref_t<R>;
    if (!state)
        return 0;
    if constexpr (std::is_base_of_v<Object, T>) {
        PushObject(state, &result);
        return 1;
    } else if constexpr (requires { std::tuple_size<T>::value; }) {
        std::apply([state](const auto&... part) { (Push(state, part), ...); }, result);
        return std::tuple_size_v<T>;
    } else {
        Push(state, result);
        return 1;
    }
}

template <class R, class... A, class F, std::size_t... I>
int CallWith(lua_State* state, const Argument* arguments, F&& function, std::index_sequence<I...>) {
    if constexpr ((Parameter<A>::IsOutput || ...)) {
        std::tuple<Held<A>...> held{Held<A>(arguments[I])...};
        int results = 0;
        if constexpr (std::is_void_v<R>)
            function(std::get<I>(held).Get()...);
        else
            results = PushResult(state, function(std::get<I>(held).Get()...));
        if (state)
            ((results += std::get<I>(held).PushResult(state)), ...);
        return results;
    } else if constexpr (std::is_void_v<R>) {
        function(Parameter<A>::Take(arguments[I])...);
        return 0;
    } else if constexpr (IsPlain(ShapeOf<std::remove_cvref_t<R>>)) {
        const auto& value = function(Parameter<A>::Take(arguments[I])...);
        return state ? PushNumbers(state, reinterpret_cast<const float*>(&value), sizeof value / sizeof(float)) : 0;
    } else {
        return PushResult(state, function(Parameter<A>::Take(arguments[I])...));
    }
}
template <class R, class... A> inline constexpr Shape LeftBy =
    (Parameter<A>::IsOutput || ...) || !IsPlain(ShapeOf<std::remove_cvref_t<R>>) ? Shape::None : ShapeOf<std::remove_cvref_t<R>>;

template <class... A> inline constexpr std::array<const ValueType*, sizeof...(A)> ParametersOf{&Parameter<A>::Type...};

// Whether a form has Compute.
template <class R, class... A> inline constexpr bool IsComputed =
    sizeof...(A) == 1 && (IsInstance<std::remove_reference_t<A>> && ...) &&
    (std::is_same_v<std::remove_cvref_t<R>, float> || std::is_same_v<std::remove_cvref_t<R>, Vector3>);

template <class R> void SetCompute(Form& form, void (*compute)(const Form&, const Argument*, void*)) {
    form.Compute = compute;
    form.Gives = &Convert<std::remove_cvref_t<R>>::Type;
}

template <class R, class... A> Form FormOf(R (*function)(A...)) {
    Form form;
    form.Call = [](lua_State* state, const Form& self, const Argument* arguments) {
        return CallWith<R, A...>(state, arguments, self.GetTarget<R (*)(A...)>(), std::index_sequence_for<A...>());
    };
    form.SetTarget(function);
    form.Written = WrittenType<R(A...)>();
    form.Parameters = ParametersOf<A...>.data();
    form.ParameterCount = sizeof...(A);
    form.Leaves = LeftBy<R, A...>;
    if constexpr (IsComputed<R, A...>)
        SetCompute<R>(form, [](const Form& self, const Argument* object, void* value) {
            *static_cast<std::remove_cvref_t<R>*>(value) = self.GetTarget<R (*)(A...)>()(Parameter<A>::Take(*object)...);
        });
    return form;
}
template <class T, class M, class R, class... A> Form MethodFormOf(M method) {
    static constexpr auto bound = [](const Form& form, const Argument& object) {
        return [&target = Instance<T>::Take(object), method = form.GetTarget<M>()](auto&&... values) -> R {
            return (target.*method)(std::forward<decltype(values)>(values)...);
        };
    };
    Form form;
    form.Call = [](lua_State* state, const Form& self, const Argument* arguments) {
        return CallWith<R, A...>(state, arguments + 1, bound(self, arguments[0]), std::index_sequence_for<A...>());
    };
    form.SetTarget(method);
    form.Written = WrittenType<R(A...)>();
    form.Parameters = ParametersOf<T&, A...>.data();
    form.ParameterCount = sizeof...(A) + 1;
    form.OfObject = true;
    form.Leaves = LeftBy<R, A...>;
    if constexpr (IsComputed<R, T&, A...>)
        SetCompute<R>(form, [](const Form& self, const Argument* object, void* value) {
            *static_cast<std::remove_cvref_t<R>*>(value) = bound(self, *object)();
        });
    return form;
}

// A free function whose first parameter is the object counts as a member function.
template <class T, class R, class... A> struct OwnFunction {
    static constexpr bool IsOne = false;
};
template <class T, class R, class First, class... A>
    requires std::is_base_of_v<First, T>
struct OwnFunction<T, R, First&, A...> {
    static constexpr bool IsOne = true;
    static constexpr std::string_view Written = WrittenType<R(A...)>();
};

template <class T, class R, class... A> Form FormFor(R (*function)(A...)) {
    Form form = FormOf(function);
    if constexpr (OwnFunction<T, R, A...>::IsOne) {
        form.OfObject = true;
        form.Written = OwnFunction<T, R, A...>::Written;
    }
    return form;
}
template <class T, class C, class R, class... A> Form FormFor(R (C::*method)(A...)) {
    return MethodFormOf<T, R (T::*)(A...), R, A...>(method);
}
template <class T, class C, class R, class... A> Form FormFor(R (C::*method)(A...) const) {
    return MethodFormOf<T, R (T::*)(A...) const, R, A...>(method);
}
template <class T, class F>
    requires std::is_class_v<F>
Form FormFor(F function) {
    return FormFor<T>(+function);  // a lambda without captures
}

template <class T, class... A> ScriptMember Constructor() {
    ScriptMember member{.Name = "New"};
    if constexpr (std::is_base_of_v<Object, T>)
        member.Call = FormOf(+[](A... arguments) -> T* { return new T(std::forward<A>(arguments)...); });
    else
        member.Call = FormOf(+[](A... arguments) { return std::make_shared<T>(std::forward<A>(arguments)...); });
    return member;
}

template <class T, class F, class... D> ScriptMember Function(std::string name, F function, Defaults<D...> defaults) {
    ScriptMember member{.Name = std::move(name)};
    member.Call = FormFor<T>(function);
    member.OfObject = member.Call.OfObject;
    std::apply([&](const auto&... values) { (member.Call.Defaults.push_back(ScriptValue(values)), ...); }, defaults.Values);
    return member;
}

// The offset of the Object base in a T. Needs no instance, as there are no virtual bases.
template <class T> std::ptrdiff_t OffsetOfObject() {
    T* const anywhere = reinterpret_cast<T*>(0x10000);
    return reinterpret_cast<char*>(static_cast<Object*>(anywhere)) - reinterpret_cast<char*>(anywhere);
}

template <class T, class C, class V> ScriptMember Variable(std::string name, V C::* field) {
    V T::* const own = field;
    std::ptrdiff_t offset = std::bit_cast<std::ptrdiff_t>(own);
    if constexpr (std::is_base_of_v<Object, T>)
        offset -= OffsetOfObject<T>();
    return {.Name = std::move(name),
            .IsVariable = true,
            .OfObject = true,
            .Written = WrittenType<V>(),
            .Field = &Convert<std::remove_const_t<V>>::Type,
            .Offset = offset,
            .ReadOnly = std::is_const_v<V>};
}
template <class T, class C, class V, class S> ScriptMember Variable(std::string name, V C::* field, S setter) {
    ScriptMember member = Variable<T>(std::move(name), field);
    if constexpr (std::is_same_v<S, std::nullptr_t>)
        member.ReadOnly = true;
    else
        member.Set = FormFor<T>(setter);
    return member;
}
template <class T, class V> ScriptMember Variable(std::string name, V* variable) {
    return {.Name = std::move(name),
            .IsVariable = true,
            .Written = WrittenType<V>(),
            .Field = &Convert<std::remove_const_t<V>>::Type,
            .Address = const_cast<std::remove_const_t<V>*>(variable),
            .ReadOnly = std::is_const_v<V>};
}

template <class T, class G, class S> ScriptMember Property(std::string name, G getter, S setter) {
    ScriptMember member{.Name = std::move(name), .IsVariable = true};
    if constexpr (!std::is_same_v<G, std::nullptr_t>)
        member.Call = FormFor<T>(getter);
    if constexpr (!std::is_same_v<S, std::nullptr_t>)
        member.Set = FormFor<T>(setter);
    member.OfObject = (member.Call ? member.Call : member.Set).OfObject;
    return member;
}

// Gives all errors about arguments of this function the same text. With an empty name, does so for all members so far.
void OneErrorText(std::vector<ScriptMember>& members, std::string_view function);

}  // namespace Bind

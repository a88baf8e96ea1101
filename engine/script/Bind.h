#pragma once

#include <string>
#include <string_view>
#include <tuple>
#include <utility>
#include <vector>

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

// One function form, variable or constructor as scripts see it.
struct ScriptMember {
    std::string Name;
};

namespace Bind {

template <class T, class... A> ScriptMember Constructor() { return {"New"}; }
template <class T, class F, class... D> ScriptMember Function(std::string name, F, Defaults<D...>) { return {std::move(name)}; }
template <class T, class V> ScriptMember Variable(std::string name, V) { return {std::move(name)}; }
template <class T, class G, class S> ScriptMember Property(std::string name, G, S) { return {std::move(name)}; }
inline void OneErrorText(std::vector<ScriptMember>&, std::string_view) {}

}  // namespace Bind

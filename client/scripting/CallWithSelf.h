#pragma once

#include "engine/script/ScriptReference.h"

// Calls a script function of a component that has a SetSelf. The function gets the table that was set there as its first argument, if
// there is one.
template <class... A> void CallWithSelf(const ScriptTable& self, const ScriptFunction& function, const A&... arguments) {
    self ? function(self, arguments...) : function(arguments...);
}

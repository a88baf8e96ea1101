#pragma once

#include "engine/script/ScriptReference.h"

// For components with a SetSelf: their script functions get that table first, if there is one.
template <class... A> void CallWithSelf(const ScriptTable& self, const ScriptFunction& function, const A&... arguments) {
    self ? function(self, arguments...) : function(arguments...);
}

#pragma once

#include "engine/script/ScriptReference.h"

#include <set>
#include <string>
#include <vector>

class ScriptState;

// A fuzzer for all that scripts can reach: it calls random functions and sets random variables. Most values have the expected type, but
// may be extreme, or a destroyed object; others have any type. The script functions that it gives native code to call, such as callbacks,
// make more random calls, or destroy, move and deactivate objects.
class ScriptStorm {
public:
    // Tries the members of the `wanted` classes, or of all classes if there are none; OMNI_FUZZ_CLASSES="Text Image" in the environment
    // replaces them. Apart from extremes such as 2^63, no number is larger than `most`. `content` has the names of objects, templates
    // and other things that can be found or loaded.
    explicit ScriptStorm(ScriptState& state, std::set<std::string> wanted = {}, int most = 100'000,
                         const std::vector<std::string>& content = {});
    ~ScriptStorm();
    ScriptStorm(const ScriptStorm&) = delete;
    ScriptStorm& operator=(const ScriptStorm&) = delete;

    void Call(int times) const { m_Calls(times); }
    bool IsOver() const { return !m_Calls; }  // the ScriptState was closed, perhaps by one of the calls

private:
    ScriptFunction m_Calls;
};

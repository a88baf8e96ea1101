#pragma once

#include "engine/script/ScriptReference.h"

#include <set>
#include <string>
#include <vector>

class ScriptState;

// Calls random functions of everything that scripts can reach, and sets its variables, with random values: most are of the kind that is
// asked for, but extreme, or destroyed; some are anything. Functions that it hands over do the same when they are called, or destroy,
// replace and switch off what is there. So do hooks of components, and the scripts of content.
class ScriptStorm {
public:
    // Of the classes with these names; none: of all. OMNI_FUZZ_CLASSES ("Text Image") names others. No ordinary number is larger than
    // `most`. `content` names templates and other things that can be loaded.
    explicit ScriptStorm(ScriptState& state, std::set<std::string> wanted = {}, int most = 100'000,
                         const std::vector<std::string>& content = {});
    ~ScriptStorm();
    ScriptStorm(const ScriptStorm&) = delete;
    ScriptStorm& operator=(const ScriptStorm&) = delete;

    void Call(int times) const { m_Calls(times); }
    bool IsOver() const { return !m_Calls; }  // the scripts have ended, perhaps by such a call

private:
    ScriptFunction m_Calls;
};

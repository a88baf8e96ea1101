/*
 * Lists function names by the same conditions that Bind::CallByName checks; change both together.
 */
#include "engine/script/CallableNames.h"

#include "engine/object/Class.h"

#include <set>

std::vector<std::string_view> CallableNames() {
    // Sorts the names, and keeps one of each for overloads and overrides.
    std::set<std::string_view> names;
    for (const ClassInfo* type : ClassInfo::All())
        for (const ScriptMember& member : type->Members)
            if (type->IsA(Class<Object>::Info()) && !member.IsVariable && member.OfObject &&
                member.Call.ParameterCount - static_cast<int>(member.Call.Defaults.size()) <= 2)
                names.insert(member.Name);
    return {names.begin(), names.end()};
}

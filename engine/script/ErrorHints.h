#pragma once

#include <string>
#include <string_view>

class ClassInfo;
class Component;
class SceneObject;

// Hints at the reason for an error in a script, which the error's own text doesn't say. The log has them above the error's stack.
namespace ErrorHints {

// Notes that scripts got nil for something that doesn't exist: "There is no table normal/Goods." If that leads to an
// error, a few lines later, its text only speaks of nil.
void NotFound(std::string what);
// Returns the object's component of this class for a script. Null when it has none, which is noted, too.
Component* FindComponent(SceneObject& object, const ClassInfo& type);

// Notes the probable reason for an error with this text, which is about to be raised.
void Because(std::string error, std::string why);

// Returns what was noted in this frame for an error with this text; empty when there is nothing.
std::string About(std::string_view error);

}  // namespace ErrorHints

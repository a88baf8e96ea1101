#pragma once

#include <string>
#include <string_view>

class ClassInfo;
class Component;
class SceneObject;

// What a script's error doesn't say itself. It stands in the log above the error's stack.
namespace ErrorHints {

// Scripts asked for something and didn't get it: "There is no table normal/Goods." Some lines later, that is an error which
// only speaks of nil.
void NotFound(std::string what);
// The component of this object for a script, or nothing and a note of that kind.
Component* FindComponent(SceneObject& object, const ClassInfo& type);

// Why the error that is about to be raised, with this text, probably happened.
void Because(std::string error, std::string why);

// Empty when there is nothing to say.
std::string About(std::string_view error);

}  // namespace ErrorHints

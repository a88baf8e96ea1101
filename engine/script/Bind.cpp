/*
 * Calls registered functions by name from native code, without a Lua state, so their results are
 * dropped.
 */
#include "engine/script/Bind.h"

#include "engine/base/FreedLater.h"
#include "engine/base/Stack.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"
#include "engine/script/ScriptValue.h"

namespace Bind {

void OneErrorText(std::vector<ScriptMember>& members, std::string_view function) {
    for (ScriptMember& member : members)
        if (function.empty() || member.Name == function)
            member.OneErrorText = true;
}

bool CallByName(Object& object, std::string_view function, const ScriptValue& argument) {
    if (!HasStack())
        throw ScriptError("stack overflow: \"" + std::string(function) + "\" calls itself without end");
    // Goes from the object's own class up to its bases: the first form that fits is called, and
    // hides those further up.
    for (const ClassInfo* type = &object.GetClass(); type; type = type->Base)
        for (const ScriptMember& member : type->Members) {
            if (member.Name != function || member.IsVariable || !member.OfObject)
                continue;
            const Form& form = member.Call;
            // Counts the parameters without a default, the object included: 3 parameters with 1
            // default give 2, the object and one argument.
            const int standard = form.ParameterCount - static_cast<int>(form.Defaults.size());
            if (standard > 2)
                continue;
            std::vector<Argument> arguments(form.ParameterCount);
            arguments[0].Instance.Target = &object;
            // Keeps the converted values alive until the call is over, as `arguments` is filled
            // from them.
            std::vector<std::unique_ptr<ScriptArgument>> held;
            for (int i = 1; i < form.ParameterCount; ++i) {
                // With 3 parameters and 2 defaults, `standard` is 1: a nil argument gives
                // Defaults[0] for i = 1, and i = 2 takes Defaults[1]. If the object is the only
                // parameter, the argument is ignored.
                held.push_back(std::make_unique<ScriptArgument>(
                    i == 1 && (standard == 2 || !argument.IsNil()) ? argument : form.Defaults[i - standard], *form.Parameters[i]));
                arguments[i] = held.back()->Get();
            }
            const FreedLater freedLater;  // the function may free memory that its caller still uses
            try {
                form.Call(nullptr, form, arguments.data());
            } catch (const UnnamedReference& error) {
                throw error.NamedFor(object);  // with this object's unset references; a handler further out would name the caller's
            }
            return true;
        }
    return false;
}

}  // namespace Bind

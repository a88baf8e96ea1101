/*
 * Collects entries in pendingOptions until a call of AddOption with `apply` hands them to the
 * Dropdown on the same object, which is added if it is missing. Changes of the chosen entry go on
 * to the script.
 */
#include "client/ui/elements/DropDownHelper.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

Dropdown& DropDownHelper::GetDropdown() {
    if (!dropdown)
        dropdown = GetSceneObject().GetOrAddComponent<Dropdown>();
    return *dropdown;
}

void DropDownHelper::OnStarted() {
    // Reads OnOptionsChanged at each change, so scripts can set or replace it after the start.
    GetDropdown().OnValueChanged.Add({this, [this](int index) { OnOptionsChanged(index); }});
}

void DropDownHelper::AddOption(std::string caption, bool clear, bool apply) {
    if (clear)
        pendingOptions.clear();
    pendingOptions.push_back({std::move(caption), {}});
    if (!apply)
        return;
    // The pending entries aren't emptied here: a new list has to begin with `clear`.
    GetDropdown().Append(pendingOptions);
    GetDropdown().RefreshCaption();
}

const Class<DropDownHelper> DropDownHelper::s_Class("DropDownHelper", [](Builder<DropDownHelper>& c) {
    c.Base<Behaviour>();
    c.Function("AddOption", &DropDownHelper::AddOption);
    c.Function("GetDropDownValue", &DropDownHelper::GetDropDownValue);
    c.Function("SetValue", &DropDownHelper::SetValue);
    c.Variable("OnOptionsChanged", &DropDownHelper::OnOptionsChanged);  // called when another entry is chosen, with its index (from 0)
});

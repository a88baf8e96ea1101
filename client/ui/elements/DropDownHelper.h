#pragma once

#include "engine/controls/Dropdown.h"
#include "engine/script/ScriptReference.h"

#include <string>
#include <vector>

// How scripts fill the drop-down on its object, and hear what is chosen:
//
//     for i, name in ipairs(names) do helper:AddOption(name, i == 1, i == #names) end
//     helper.OnOptionsChanged = function(index) ... end
class DropDownHelper final : public Behaviour {
public:
    // Collects entries. With `clear`, it forgets those that it has; with `apply`, all that it has then come after those of the
    // drop-down, which keeps its own until its Clear().
    void AddOption(std::string caption, bool clear, bool apply);

    int GetDropDownValue() { return GetDropdown().Value(); }  // index of the chosen entry
    void SetValue(int index) { GetDropdown().SetValue(index); }

    void OnCreated() override { GetDropdown(); }
    void OnStarted() override;

private:
    static const Class<DropDownHelper> s_Class;

    Dropdown& GetDropdown();

    std::vector<DropdownEntry> pendingOptions;
    ScriptFunction OnOptionsChanged;
    Ref<Dropdown> dropdown;
};
